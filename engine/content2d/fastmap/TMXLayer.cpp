#include "engine/content2d/fastmap/TMXLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/content2d/tilemap/TMXMapInfo.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/GuardBand.h"
#include "engine/renderer/gl/VertexStream.h"
#include "engine/renderer/queue/CustomCommand.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::experimental {

// ---- Creation ----

TMXLayer* TMXLayer::create(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map) {
  return make<TMXLayer, &TMXLayer::initWithTilesetInfo>(tileset, layer, map);
}

TMXLayer::TMXLayer() = default;
TMXLayer::~TMXLayer() = default;

bool TMXLayer::initWithTilesetInfo(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map) {
  static const std::string program = "ShaderPositionTextureColor";
  if (!layer || !map) return false;
  grid.read(tileset, *layer, *map);
  setOpacity(layer->opacity);
  if (layer->opacity < 255) map->tellOfDifference("the fast kind of map draws layers without their opacity");
  setPosition(grid.offset(layer->offset));
  setContentSize(grid.contentSize());
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
  return true;
}

std::string TMXLayer::getDescription() const {
  return StringUtils::format("<FastTMXLayer | tag = %d, size = %d,%d>", tag, toInt(grid.mapTileSize.width),
                             toInt(grid.mapTileSize.height));
}

void TMXLayer::setupTiles() {
  grid.applyEngineProperties(this);
  if (grid.orientation == TMXOrientation::Staggered) grid.autoVertexZ = false;  // all rows are equally near
  gridChanged();
}

void TMXLayer::gridChanged() {
  ++version;
  texture = nullptr;  // the tileset may be another one
}

bool TMXLayer::useTexture() {
  if (!texture) texture = grid.loadTexture();
  return texture;
}

// ---- Cells ----

std::uint32_t TMXLayer::getTileGIDAt(const Vec2& cell, std::uint32_t* flags) const {
  const int index = grid.indexOf(cell);
  auto found = spriteCells.find(index);
  const std::uint32_t gid = found == spriteCells.end() ? grid.at(index) : found->second.gid;
  if (flags) *flags = gid & TMXTileFlag::FlagsMask;
  return gid & TMXTileFlag::GidMask;
}

void TMXLayer::setTileGID(std::uint32_t gid, const Vec2& cell, std::uint32_t flags) {
  const int index = grid.indexOf(cell);
  if (index < 0) return;
  gid |= flags & TMXTileFlag::FlagsMask;
  auto found = spriteCells.find(index);
  if (!(gid & TMXTileFlag::GidMask)) {
    if (found != spriteCells.end()) return removeChild(found->second.sprite);
    return setCell(index, 0);
  }
  if (!grid.tileSet) grid.chooseTileset(gid);
  if (!useTexture() || !grid.draws(gid)) return;
  if (found == spriteCells.end()) return setCell(index, gid);
  auto& [sprite, former] = found->second;
  if (gid == former) return;
  const Rect rect = grid.textureRect(gid);
  sprite->setTextureRect(rect, false, rect.size);
  // A sprite that the game has moved stays there, unless it must be turned or turned back.
  if ((gid | former) & TMXTileFlag::FlagsMask) setupTileSprite(sprite, cell, gid);
  former = gid;
}

void TMXLayer::setCell(int index, std::uint32_t gid) {
  if (grid.at(index) == gid) return;
  grid.set(index, gid);
  ++version;
}

// ---- Sprites ----

Sprite* TMXLayer::getTileAt(const Vec2& cell) {
  const int index = grid.indexOf(cell);
  auto found = spriteCells.find(index);
  if (found != spriteCells.end()) return found->second.sprite;
  const std::uint32_t gid = grid.at(index);
  if (!gid || !useTexture() || !grid.draws(gid)) return nullptr;
  Sprite* sprite = Sprite::createWithTexture(texture, grid.textureRect(gid));
  if (!sprite) return nullptr;
  setupTileSprite(sprite, cell, gid & TMXTileFlag::GidMask);
  spriteCells[index] = {sprite, gid};
  setCell(index, 0);
  addChild(sprite, index, index);
  return sprite;
}

void TMXLayer::setupTileSprite(Sprite* sprite, const Vec2& cell, std::uint32_t gid) const {
  grid.placeSprite(sprite, cell, gid, getOpacity());
}

void TMXLayer::removeChild(Node* child, bool cleanup) {
  auto found = std::ranges::find(spriteCells, child, [](const auto& entry) { return entry.second.sprite; });
  if (found != spriteCells.end()) spriteCells.erase(found);
  Node::removeChild(child, cleanup);
}

void TMXLayer::removeAllChildrenWithCleanup(bool cleanup) {
  spriteCells.clear();
  Node::removeAllChildrenWithCleanup(cleanup);
}

// ---- What is in the window ----

// In maps with straight rows and columns a window is a range of both. In isometric ones it is a range of x - y (from
// left to right) and one of x + y (from top to bottom).
TMXLayer::Window TMXLayer::wholeLayer() const {
  const int columns = grid.columns(), rows = grid.rows();
  if (grid.orientation == TMXOrientation::Isometric) return {1 - rows, 0, columns, columns + rows - 1};
  return {0, 0, columns, rows};
}

TMXLayer::Window TMXLayer::visibleCells(const Mat4& transform) const {
  const Window whole = wholeLayer();
  const float* m = transform.m;
  const bool leans = m[2] != 0 || m[6] != 0 || m[14] != 0;  // then the window does not cut out a rectangle
  Mat4 toLayer = transform;
  if (!Camera::cullsByWindow() || leans || !toLayer.inverse()) return whole;

  Director* director = Director::getInstance();
  const Rect seen = RectApplyTransform(Rect(Vec2(), director->getWinSize()), toLayer);
  const float scale = director->getContentScaleFactor();
  // How far a tile reaches from its lower left corner, upright or turned.
  const float reach = std::max(grid.tileSet->tileSize.width, grid.tileSet->tileSize.height) / scale;
  const float left = seen.getMinX() - reach, right = seen.getMaxX();
  const float bottom = seen.getMinY() - reach, top = seen.getMaxY();
  const float width = grid.mapTileSize.width / scale, height = grid.mapTileSize.height / scale;
  const float columns = grid.layerSize.width, rows = grid.layerSize.height;

  // Steps from one column to the next and from one row to the next, counted from column 0 and from the lowest row.
  float stepX = width, stepY = height, firstX = 0, lowest = rows - 1;
  float shiftX = 0, shiftY = 0;  // of every other row to the right, of every other column downwards
  switch (grid.orientation) {
    case TMXOrientation::Isometric:
      stepX = width / 2;
      stepY = height / 2;
      firstX = 1 - columns;
      lowest = rows * 2 - 2;
      break;
    case TMXOrientation::Hexagonal:
      stepX = width * 3 / 4;
      shiftY = height / 2;
      break;
    case TMXOrientation::Staggered:
      stepY = height / 2;
      shiftX = width / 2;
      break;
    default:
      break;
  }
  auto between = [](float value, int from, int to) { return std::clamp(toInt(value), from, to); };
  return {between(std::floor((left - shiftX) / stepX + firstX), whole.left, whole.right),
          between(std::floor(lowest - (top + shiftY) / stepY), whole.top, whole.bottom),
          between(std::ceil(right / stepX + firstX) + 1, whole.left, whole.right),
          between(std::ceil(lowest - bottom / stepY) + 1, whole.top, whole.bottom)};
}

template <class Function>  // called with the place and the gid of each tile in the window, row by row
void TMXLayer::forEachTile(const Window& window, Function function) const {
  const bool isometric = grid.orientation == TMXOrientation::Isometric;
  const int columns = grid.columns(), rows = grid.rows();
  int firstRow = window.top, endRow = window.bottom;
  if (isometric) {
    firstRow = std::max((window.top - window.right) / 2, 0);
    endRow = std::min((window.bottom - window.left) / 2 + 1, rows);
  }
  for (int y = firstRow; y < endRow; ++y) {
    const int first = isometric ? std::max({window.left + y, window.top - y, 0}) : window.left;
    const int end = isometric ? std::min({window.right + y, window.bottom - y, columns}) : window.right;
    for (int x = first; x < end; ++x) {
      const Vec2 cell = Vec2(float(x), float(y));
      const std::uint32_t gid = grid.at(grid.indexOf(cell));
      if (gid && grid.draws(gid)) function(cell, gid);
    }
  }
}

// ---- Drawing ----

// The tiles of one window, and the commands that draw them: one for each depth, since the depth is their order among
// everything that is drawn.
class TMXLayer::View {
 public:
  void show(const TMXLayer& layer, const Window& newWindow) {
    if (version == layer.version && window == newWindow) return;
    version = layer.version;
    window = newWindow;
    std::map<int, std::ptrdiff_t> next;  // by depth: first the number of quads, then where the next one goes
    layer.forEachTile(window, [&](const Vec2& cell, std::uint32_t) { ++next[layer.grid.vertexZAt(cell)]; });
    parts.resize(next.size());
    std::ptrdiff_t first = 0;
    auto part = parts.begin();
    for (auto& [depth, count] : next) {
      if (!*part) *part = std::make_unique<Part>();
      (*part)->depth = depth;
      (*part)->first = first;
      (*part)->count = count;
      first += std::exchange(count, first);
      ++part;
    }
    quads.resize(std::size_t(first));
    layer.forEachTile(window, [&](const Vec2& cell, std::uint32_t gid) {
      std::ptrdiff_t& place = next[layer.grid.vertexZAt(cell)];
      layer.grid.writeQuad(gid, cell, Color4B::WHITE, &quads[std::size_t(place++)]);
    });
    stream.setDirty();
  }

  void queue(Renderer* renderer, const TMXLayer& layer, const Mat4& transform) {
    grid = &layer.grid;
    texture = layer.texture;
    state = layer.glProgramState;
    modelView = transform;
    for (auto& part : parts) {
      part->command.init(float(part->depth));
      part->command.func = [this, &quads = *part] { draw(quads); };
      renderer->addCommand(&part->command);
    }
  }

 private:
  struct Part {
    int depth;
    std::ptrdiff_t first, count;
    CustomCommand command;
  };
  void draw(const Part& part) {
    const BlendFunc& blend = BlendFunc::alpha(texture->hasPremultipliedAlpha());
    GuardBand band(state->getGLProgram());
    state->apply(modelView);
    grid->sendAlphaLimit(state->getGLProgram());
    GL::blendFunc(blend.src, blend.dst);
    GL::bindTexture2D(texture->getName());
    stream.update(quads.data(), std::ptrdiff_t(quads.size()) * 4);
    stream.drawQuads(part.first, part.count);
  }

  Window window;
  unsigned version = 0;                     // of the layer, when the quads were written
  std::vector<PositionColorTexQuad> quads;  // by depth
  VertexStream stream = VertexStream(3);
  std::vector<std::unique_ptr<Part>> parts;  // queued commands must not move
  const TileGrid* grid = nullptr;            // of the layer, whose part this view is
  RefPtr<Texture2D> texture;
  RefPtr<GLProgramState> state;
  Mat4 modelView;
};

void TMXLayer::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  if (!useTexture()) return;
  const unsigned frame = Director::getInstance()->getTotalFrames();
  if (frame != lastFrame) nextView = 0;
  lastFrame = frame;
  if (nextView == views.size()) views.push_back(std::make_unique<View>());
  View& view = *views[nextView++];
  view.show(*this, visibleCells(transform));
  view.queue(renderer, *this, transform);
}

}  // namespace engine::experimental
