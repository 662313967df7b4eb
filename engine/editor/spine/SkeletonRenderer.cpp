/*
 * Loads a skeleton with its atlas and draws it slot by slot through a PolygonBatch. `draw` only
 * queues a command; when the renderer executes it, drawSkeleton computes the vertices of each slot
 * in drawing order and adds them to the batch, flushing where the blending changes. The outlines
 * follow on top if they are enabled. Drawing, measuring and outlining share one scratch buffer,
 * worldVertices, so the result of computeVertices has to be used up before the next slot is
 * computed. Nearly everything here needs initWithFile to have succeeded, as the skeleton does not
 * exist before.
 */
#include "engine/editor/spine/SkeletonRenderer.h"

#include "engine/director/Director.h"
#include "engine/editor/spine/PolygonBatch.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/math/Bounds.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/gl/DrawPrimitives.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/LastingUpdate.h"

namespace spine {

using namespace engine;
using kit::skeleton::Attachment;
using kit::skeleton::Host;
using kit::skeleton::Slot;

namespace {

// In vertices; the least size of a batch, so that a skeleton of small attachments can still gather
// many of them in one call.
constexpr std::size_t usualCapacity = 2000;

Vec2 toVec2(kit::skeleton::Point point) { return {point.x, point.y}; }

// Lends the loader the engine's files and textures through a set of callbacks. Null when loading
// fails.
std::unique_ptr<const kit::skeleton::SkeletonData> loadData(const std::string& skeletonFile,
                                                            const std::string& atlasFile, float scale) {
  // Set when the texture cache has already reported a picture, so that one failure does not give
  // two log lines. createTexture holds it by reference and is therefore usable only while this
  // function runs; disposeTexture captures nothing and has no such limit.
  bool logged = false;
  const Host host{
      .readFile =
          [](const std::string& path) {
            const Data file = FileUtils::getInstance()->getDataFromFile(path);
            return std::string(file.getBytes(), file.getBytes() + file.getSize());
          },
      .createTexture = [&logged](const std::string& path) -> Host::Page {
        Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(path);
        logged = !texture;  // the cache has named the picture
        if (!texture) return {};
        // The page holds a plain pointer, so the reference is counted by hand; disposeTexture
        // gives it back with release.
        texture->retain();
        return {texture, texture->getPixelsWide(), texture->getPixelsHigh()};
      },
      .disposeTexture = [](void* texture) { static_cast<Texture2D*>(texture)->release(); },
  };
  kit::skeleton::Loaded loaded = kit::skeleton::load(skeletonFile, atlasFile, scale, host);
  if (!loaded.data && !logged) tellMistake("Spine: " + loaded.failure);
  return std::move(loaded.data);
}

}  // namespace

SkeletonRenderer* SkeletonRenderer::createWithFile(const std::string& skeletonFile, const std::string& atlasFile,
                                                   float scale) {
  return make<SkeletonRenderer, &SkeletonRenderer::initWithFile>(skeletonFile, atlasFile, scale);
}
// Constructor and destructor are defined here, where PolygonBatch is a complete type; the header
// only declares it.
SkeletonRenderer::SkeletonRenderer() = default;
SkeletonRenderer::~SkeletonRenderer() = default;

// Stops at the first failure with the skeleton still empty, so a node for which this returned
// false must not be used. On success the node also starts its own updates.
bool SkeletonRenderer::initWithFile(const std::string& skeletonFile, const std::string& atlasFile, float scale) {
  data = loadData(skeletonFile, atlasFile, scale);
  if (!data) return false;
  skeleton.emplace(*data);
  // Sized once for the largest attachment, so that no drawing has to allocate.
  worldVertices.resize(data->mostVertices);
  // A batch takes three indices for each vertex of its capacity, so the indices count as a third:
  // an attachment with 9000 of them needs 3000, even if it has only 100 vertices.
  batch = PolygonBatch::createWithCapacity(std::max({usualCapacity, data->mostVertices, data->mostIndices / 3}));
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor"));
  scheduleUpdate();
  return true;
}

// ---- Pose and skin ----

void SkeletonRenderer::setToSetupPose() {
  setBonesToSetupPose();
  setSlotsToSetupPose();
}

// The bones are posed again at once, so that their world positions fit the setup values without
// waiting for an update.
void SkeletonRenderer::setBonesToSetupPose() {
  skeleton->setBonesToSetupPose();
  skeleton->pose();
}

void SkeletonRenderer::setSlotsToSetupPose() { skeleton->setSlotsToSetupPose(); }

bool SkeletonRenderer::setSkin(const std::string& name) { return skeleton->setSkin(name); }

// The smallest upright rectangle around all drawn attachments in the present pose, computed afresh
// at each call.
Rect SkeletonRenderer::getFigure() const {
  Bounds bounds;
  for (const Slot& slot : skeleton->slots)
    if (slot.attachment && slot.attachment->isDrawn())
      for (const auto [x, y] : skeleton->computeVertices(slot, worldVertices)) bounds.add({x, y, 0});
  // Low above high means that no point was added, as when no slot shows anything; the answer is
  // then an empty rectangle.
  if (bounds.low.x > bounds.high.x || bounds.low.y > bounds.high.y) return {};
  return {bounds.low.x, bounds.low.y, bounds.high.x - bounds.low.x, bounds.high.y - bounds.low.y};
}

Rect SkeletonRenderer::getBoundingBox() const {
  const Vec2& origin = getPosition();
  // The matrix holds only scale and position. A figure from x 10 with width 20, at scale 2 and
  // position 100, gives x 120 and width 40.
  return RectApplyAffineTransform(getFigure(), {getScaleX(), 0, 0, getScaleY(), origin.x, origin.y});
}

Rect SkeletonRenderer::getBoxInWorld() const {
  return RectApplyAffineTransform(getFigure(), getNodeToWorldAffineTransform());
}

// ---- Time ----

void SkeletonRenderer::cleanup() {
  const LastingUpdate clock(this);
  Node::cleanup();
}

// Advances only the skeleton's clock; the pose is left to derived classes.
void SkeletonRenderer::update(float delta) { skeleton->time += delta * timeScale; }

// ---- Outlines ----

void SkeletonRenderer::outlineSlots() const {
  DrawPrimitives::drawColor4B(0, 0, 255, 255);
  glLineWidth(1);
  for (int number : skeleton->drawOrder) {
    const Slot& slot = skeleton->slots[number];
    // Only regions are outlined: they have four corners, which is what the array below has room
    // for. Meshes are passed over.
    if (!slot.attachment || slot.attachment->kind != Attachment::Kind::REGION) continue;
    Vec2 corners[4];
    std::ranges::transform(skeleton->computeVertices(slot, worldVertices), corners, toVec2);
    DrawPrimitives::drawPoly(corners, 4, true);
  }
}

void SkeletonRenderer::outlineBones() const {
  glLineWidth(2);
  DrawPrimitives::drawColor4B(255, 0, 0, 255);
  // Each line runs from the bone's position along its x axis for the bone's length, so a bone of
  // length 0 shows only its point.
  for (const auto& bone : skeleton->bones)
    DrawPrimitives::drawLine(toVec2(bone.world.position),
                             toVec2(bone.world.position + bone.matrix.xAxis * bone.data->length));
  DrawPrimitives::setPointSize(4);
  DrawPrimitives::drawColor4B(0, 0, 255, 255);
  // The colour changes after a point is drawn, so the first bone is blue and the later ones are
  // green. This relies on the root being first in the list.
  for (const auto& bone : skeleton->bones) {
    DrawPrimitives::drawPoint(toVec2(bone.world.position));
    DrawPrimitives::drawColor4B(0, 255, 0, 255);  // all but the root
  }
}

// ---- Drawing ----

void SkeletonRenderer::Command::init(float globalOrder, const Mat4& modelView, unsigned transformFlags) {
  start(globalOrder);
  transform = modelView;
  flags = transformFlags;
}

// The renderer gets a pointer to a member of this node, not a command of its own, so the node must
// still exist when the command is executed.
void SkeletonRenderer::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  drawCommand.init(getGlobalZOrder(), transform, flags);
  renderer->addCommand(&drawCommand);
}

void SkeletonRenderer::drawSkeleton(const Mat4& transform, unsigned) {
  GLProgramState* state = getGLProgramState();
  if (!state) return;
  state->apply(transform);
  const Color3B& tint = getColor();
  // Node colour and opacity go from bytes to the range 0 to 1 here, before the loop, since colorOf
  // multiplies them into each slot.
  skeleton->color = {tint.r / 255.f, tint.g / 255.f, tint.b / 255.f, getDisplayedOpacity() / 255.f};

  batch->begin(state->getGLProgram(), transform);
  // Starts empty, which equals neither true nor false, so the first drawn slot always sets the
  // blending.
  std::optional<bool> additive;
  for (int number : skeleton->drawOrder) {
    const Slot& slot = skeleton->slots[number];
    const Attachment* attachment = slot.attachment;
    const Texture2D* texture = attachment && attachment->isDrawn() ? getTexture(*attachment) : nullptr;
    if (!texture) continue;
    if (additive != slot.data->additive) {
      // The batch draws with the blending in force at its flush, so what was gathered under the
      // old one has to go out before the change.
      batch->flush();
      additive = slot.data->additive;
      GL::blendFunc(blendFunc.src, *additive ? GL_ONE : blendFunc.dst);
    }
    // The batch copies the positions, which lets the next slot overwrite worldVertices.
    batch->add(texture, skeleton->computeVertices(slot, worldVertices), attachment->texCoords, attachment->triangles,
               colorOf(slot));
  }
  batch->flush();

  if (!debugSlots && !debugBones) return;
  Director* director = Director::getInstance();
  // The outlines are given in the skeleton's own coordinates, so the node's matrix is loaded for
  // them; the push and the pop leave the stack as it was.
  director->pushMatrix(Director::MatrixStackType::MODELVIEW);
  director->loadMatrix(Director::MatrixStackType::MODELVIEW, transform);
  GL::blendFunc(blendFunc.src, blendFunc.dst);  // the last slot may have been additive
  if (debugSlots) outlineSlots();
  if (debugBones) outlineBones();
  director->popMatrix(Director::MatrixStackType::MODELVIEW);
}

Texture2D* SkeletonRenderer::getTexture(const Attachment& attachment) const {
  return static_cast<Texture2D*>(attachment.texture);
}

// Multiplies the colours of node, slot and attachment. With premultiplied alpha the channels are
// scaled by the resulting alpha too: if all are white and only the slot has alpha 0.2, alpha is 51
// and so is each channel; without it each channel stays 255.
Color4B SkeletonRenderer::colorOf(const Slot& slot) const {
  const kit::skeleton::Color &all = skeleton->color, &own = slot.attachment->color;
  const std::uint8_t alpha = toByte(all.a * slot.color.a * own.a * 255);
  const float full = premultipliedAlpha ? alpha : 255;
  return {toByte(full * (own.r * (all.r * slot.color.r))), toByte(full * (own.g * (all.g * slot.color.g))),
          toByte(full * (own.b * (all.b * slot.color.b))), alpha};
}

}  // namespace spine
