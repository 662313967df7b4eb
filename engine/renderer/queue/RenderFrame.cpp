#include "engine/renderer/queue/RenderFrame.h"

#include <algorithm>
#include <cmath>

#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/GroupCommand.h"
#include "engine/renderer/queue/QuadCommand.h"
#include "engine/renderer/queue/TrianglesCommand.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

namespace {

Vec3 transformed(const Vec3& p, const Mat4& t) {
  return {p.x * t.m[0] + p.y * t.m[4] + p.z * t.m[8] + t.m[12], p.x * t.m[1] + p.y * t.m[5] + p.z * t.m[9] + t.m[13],
          p.x * t.m[2] + p.y * t.m[6] + p.z * t.m[10] + t.m[14]};
}

}  // namespace

RenderFrame::Material::Material(GLProgramState* state, unsigned textureName, const BlendFunc& blend,
                                const Mat4& modelView)
    : state(state),
      plain(state->getUniformCount() == 0 && !state->getGLProgram()->asksForModelView()),
      textureName(textureName),
      blend(blend),
      modelView(modelView) {}

bool RenderFrame::Material::equals(const Material& other) const {
  if (textureName != other.textureName || blend != other.blend) return false;
  if (plain && other.plain) return state->getGLProgram() == other.state->getGLProgram();
  return state == other.state && modelView == other.modelView;
}

void RenderFrame::Vertices::grow(std::ptrdiff_t needed) {
  capacity = std::max(needed, capacity * 2);
  auto grown = std::make_unique_for_overwrite<PositionColorTexVertex[]>(std::size_t(capacity));
  std::copy_n(data.get(), used, grown.get());
  data = std::move(grown);
}

RenderFrame::RenderFrame() : queues(2), queuesTaken(2) {}
RenderFrame::~RenderFrame() { clear(); }

// ---- Filling ----

int RenderFrame::takeQueue() {
  if (std::size_t(queuesTaken) == queues.size()) queues.resize(queues.size() + 2);
  queuesTaken += 2;
  return queuesTaken - 2;
}

PositionColorTexVertex* RenderFrame::addVertices(int queue, float order, bool triangles, GLProgramState* state,
                                                 unsigned textureName, const BlendFunc& blend, const Mat4& transform,
                                                 std::ptrdiff_t count, Texture2D* texture) {
  if (!state || !state->getGLProgram() || count <= 0) return nullptr;
  // Nodes are drawn together wherever they stand, unless the program wants to know.
  const Mat4& modelView = state->getGLProgram()->asksForModelView() ? transform : Mat4::IDENTITY;
  Vertices& vertices = triangles ? this->triangles : quads;
  Queue& entries = queues[std::size_t(queue)];
  if (!entries.empty()) {
    Entry& last = entries.back();
    if (last.material >= 0 && last.order == order && last.triangles == triangles &&
        last.first + last.count == vertices.used) {
      const Material& material = materials[std::size_t(last.material)];
      // The usual case needs no look at the uniforms.
      if (material.state == state && material.textureName == textureName && material.blend == blend &&
          (material.plain || material.modelView == modelView)) {
        last.count += count;
        return vertices.add(count);
      }
    }
  }
  if (texture) textures.emplace_back(texture);
  Material material(state, textureName, blend, modelView);
  if (materials.empty() || !materials.back().equals(material)) materials.push_back(std::move(material));
  entries.push_back({.order = order,
                     .arrival = int(entries.size()),
                     .material = int(materials.size()) - 1,
                     .triangles = triangles,
                     .first = vertices.used,
                     .count = count});
  return vertices.add(count);
}

void RenderFrame::add(RenderCommand* command, int queue) {
  if (!hasQueue(queue)) queue = ROOT;
  if (command->isTransparent()) queue = transparentOf(queue);
  if (command->getType() == RenderCommand::Type::QUAD) return addQuads(static_cast<QuadCommand&>(*command), queue);
  if (command->getType() == RenderCommand::Type::TRIANGLES)
    return addTriangles(static_cast<TrianglesCommand&>(*command), queue);

  if (command->getType() == RenderCommand::Type::GROUP) {
    int children = static_cast<GroupCommand*>(command)->getQueueId();
    if (children == ROOT || !hasQueue(children) || children == queue) return;  // not initialised
  }

  if (command->queuedIn) command->leaveCopy();  // queued twice without an init in between
  Queue& entries = queues[std::size_t(queue)];
  command->queuedIn = this;
  command->queue = queue;
  command->place = int(entries.size());
  entries.push_back({.order = command->getGlobalOrder(), .arrival = command->place, .command = command});
}

void RenderFrame::addQuads(const QuadCommand& command, int queue) {
  static_assert(sizeof(PositionColorTexQuad) == 4 * sizeof(PositionColorTexVertex));
  if (!command.quads) return;
  auto out = addVertices(queue, command.getGlobalOrder(), false, command.state, command.textureName, command.blend,
                         command.modelView, command.count * 4);
  if (!out) return;
  const PositionColorTexVertex* in = &command.quads->topLeft;
  for (const auto* end = in + command.count * 4; in != end; ++in, ++out)
    *out = {transformed(in->position, command.modelView), in->color, in->texCoords};
}

// They go without their indices, and so join any neighbour.
void RenderFrame::addTriangles(const TrianglesCommand& command, int queue) {
  auto& [vertices, indices, vertexCount, indexCount] = command.triangles;
  if (!vertices || !indices) return;
  for (std::ptrdiff_t i = 0; i < indexCount; ++i)
    if (indices[i] >= vertexCount) return;
  auto out = addVertices(queue, command.getGlobalOrder(), true, command.state, command.textureName, command.blend,
                         command.modelView, indexCount - indexCount % 3);
  if (!out) return;
  for (std::ptrdiff_t i = 0; i < indexCount - indexCount % 3; ++i, ++out) {
    auto& in = vertices[indices[i]];
    *out = {transformed(in.position, command.modelView), in.color, in.texCoords};
  }
}

void RenderFrame::remove(RenderCommand* command) {
  queues[std::size_t(command->queue)][std::size_t(command->place)].command = nullptr;
  command->queuedIn = nullptr;
}

void RenderFrame::replaceByCopy(RenderCommand* command, std::unique_ptr<RenderCommand> copy) {
  copy->queuedIn = this;
  copy->queue = command->queue;
  copy->place = command->place;
  queues[std::size_t(copy->queue)][std::size_t(copy->place)].command = copy.get();
  command->queuedIn = nullptr;
  copies.push_back(std::move(copy));
}

void RenderFrame::clear() {
  for (int i = 0; i < queuesTaken; ++i) {
    for (Entry& entry : queues[std::size_t(i)])
      if (entry.command) entry.command->queuedIn = nullptr;
    queues[std::size_t(i)].clear();
  }
  queuesTaken = 2;
  materials.clear();
  textures.clear();
  quads.used = triangles.used = 0;
  copies.clear();
}

void RenderCommand::leaveQueue() { queuedIn->remove(this); }

void RenderCommand::leaveCopy() {
  auto left = copy();
  left->original = this;
  left->next = copies;
  copies = left.get();
  queuedIn->replaceByCopy(this, std::move(left));
}

// What a copy calls may have ended with the original's owner.
void RenderCommand::dropCopies() {
  if (original) {  // this is a copy
    RenderCommand** link = &original->copies;
    while (*link != this) link = &(*link)->next;
    *link = next;
  }
  for (RenderCommand* left = copies; left; left = left->next) {
    left->original = nullptr;
    if (left->queuedIn) left->leaveQueue();
  }
}

// ---- Drawing ----

void RenderFrame::sort() {
  for (int i = 0; i < queuesTaken; ++i) {
    Queue& queue = queues[std::size_t(i)];
    auto before = [descending = isTransparent(i)](const Entry& a, const Entry& b) {
      bool lastA = std::isnan(a.order), lastB = std::isnan(b.order);
      if (lastA != lastB) return lastB;
      if (!lastA && a.order != b.order) return descending ? a.order > b.order : a.order < b.order;
      return a.arrival < b.arrival;
    };
    if (std::is_sorted(queue.begin(), queue.end(), before)) continue;
    std::sort(queue.begin(), queue.end(), before);
    for (std::size_t place = 0; place < queue.size(); ++place)
      if (queue[place].command) queue[place].command->place = int(place);
  }
  arrange(quads, false);
  arrange(triangles, true);
}

template <class Function>
void RenderFrame::eachDrawn(int queue, bool triangles, Function function) {
  for (Entry& entry : queues[std::size_t(queue)])
    if (entry.material >= 0) {
      if (entry.triangles == triangles) function(entry);
    } else if (entry.command && entry.command->getType() == RenderCommand::Type::GROUP) {
      eachDrawn(static_cast<GroupCommand*>(entry.command)->getQueueId(), triangles, function);
    }
  if (!isTransparent(queue)) eachDrawn(transparentOf(queue), triangles, function);
}

// Neighbours of one material go out in one draw call only when their vertices stand side by side.
void RenderFrame::arrange(Vertices& vertices, bool triangles) {
  if (!vertices.used) return;
  std::ptrdiff_t end = 0;
  bool ascending = true;
  auto check = [&](Entry& entry) {
    if (entry.first < end) ascending = false;
    end = entry.first + entry.count;
  };
  eachDrawn(ROOT, triangles, check);
  if (ascending) return;

  arranged.used = 0;
  auto move = [&](Entry& entry) {
    std::copy_n(vertices.data.get() + entry.first, entry.count, arranged.add(entry.count));
    entry.first = arranged.used - entry.count;
  };
  eachDrawn(ROOT, triangles, move);
  std::swap(vertices, arranged);
}

}  // namespace engine
