/*
 * Draws a tile layer from one atlas that holds a quad for each shown cell, in ascending order of
 * cells. quadCells names the cell of each quad, so a binary search leads from a cell to its place.
 * Changes go to the grid first and then to the atlas; removed tiles are merely noted in
 * hiddenCells until closeGaps takes their quads out in one pass. Sprites from getTileAt share
 * these quads, so their atlas indices must be renumbered whenever quads before them come or go.
 */
#include "engine/content2d/tilemap/TMXLayer.h"

#include <algorithm>

#include "engine/content2d/tilemap/TMXMapInfo.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/CustomCommand.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

// ---- Creation ----

TMXLayer* TMXLayer::create(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map) {
  return make<TMXLayer, &TMXLayer::initWithTilesetInfo>(tileset, layer, map);
}

TMXLayer::TMXLayer() = default;
TMXLayer::~TMXLayer() { closeGaps(); }  // sprites that have left may be in another batch by now

bool TMXLayer::initWithTilesetInfo(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map) {
  if (!layer || !map || !SpriteBatchNode::init()) return false;
  grid.read(tileset, *layer, *map);
  tileOpacity = layer->opacity;
  setPosition(grid.offset(layer->offset));
  setContentSize(grid.contentSize());
  // Failure is no reason to refuse the layer: without a tileset it stays empty until setTileGID
  // chooses one.
  useTexture();
  return true;
}

std::string TMXLayer::getDescription() const {
  return StringUtils::format("<TMXLayer | tag = %d, size = %d,%d>", tag, toInt(grid.mapTileSize.width),
                             toInt(grid.mapTileSize.height));
}

bool TMXLayer::useTexture() {
  if (!textureAtlas && !SpriteBatchNode::init()) return false;  // a script made the layer without initialising it
  Texture2D* texture = grid.loadTexture();
  if (texture && texture != getTexture()) setTexture(texture);
  return texture;
}

// ---- Quads ----

void TMXLayer::setupTiles() {
  closeGaps();
  // The sprites are cut loose from the batch before they are removed, as the game may keep them
  // and they must no longer reach into this atlas.
  for (auto [cell, sprite] : sprites) sprite->setBatchNode(nullptr);
  sprites.clear();
  descendants.clear();
  Node::removeAllChildrenWithCleanup(true);
  if (textureAtlas) textureAtlas->removeAllQuads();
  quadCells.clear();
  hiddenCells.clear();  // handlers of the sprites may have hidden more
  if (!useTexture()) return;
  grid.applyEngineProperties(this);

  const int columns = grid.columns(), rows = grid.rows();
  for (int y = 0; y < rows; ++y)
    for (int x = 0; x < columns; ++x) {
      const int index = grid.indexOf(Vec2(float(x), float(y)));
      // Going row by row makes the list ascending, which the binary search in quadOf relies on.
      if (grid.draws(grid.at(index))) quadCells.push_back(index);
    }
  // Each entry must have a quad. If the atlas cannot grow, the list has to be empty as well.
  if (!makeRoom(std::ptrdiff_t(quadCells.size()))) return quadCells.clear();
  textureAtlas->increaseTotalQuadsWith(std::ptrdiff_t(quadCells.size()));
  PositionColorTexQuad* quad = textureAtlas->getQuads();
  for (int cell : quadCells) writeQuad(cell, quad++);
}

void TMXLayer::writeQuad(int cell, PositionColorTexQuad* quad) const {
  // An opacity of 128 gives the colour 128, 128, 128 for a premultiplied texture and 255, 255, 255
  // for another; alpha is 128 in both.
  const std::uint8_t strength = getTexture()->hasPremultipliedAlpha() ? tileOpacity : 255;
  // Cells are numbered row by row: with 10 columns, cell 23 is column 3 of row 2.
  const Vec2 at(float(cell % grid.columns()), float(cell / grid.columns()));
  grid.writeQuad(grid.at(cell), at, Color4B(strength, strength, strength, tileOpacity), quad);
}

std::ptrdiff_t TMXLayer::quadOf(int cell) const {
  auto found = std::ranges::lower_bound(quadCells, cell);
  return found != quadCells.end() && *found == cell ? found - quadCells.begin() : -1;
}

void TMXLayer::showTile(int cell) {
  // If this same cell was hidden a moment ago, its old quad would be found and updated here, and
  // the next closeGaps would take it away again.
  closeGaps();
  PositionColorTexQuad quad;
  writeQuad(cell, &quad);
  std::ptrdiff_t place = quadOf(cell);
  if (place >= 0) return textureAtlas->updateQuad(&quad, place);
  if (!makeRoom(textureAtlas->getTotalQuads() + 1)) return;
  // The first larger cell marks the place: 7 goes into 2, 5, 9 at index 2, and the sprite of cell
  // 9, if there is one, moves up from 2 to 3.
  place = std::ranges::lower_bound(quadCells, cell) - quadCells.begin();
  textureAtlas->insertQuad(&quad, place);
  quadCells.insert(quadCells.begin() + place, cell);
  for (auto later = sprites.upper_bound(cell); later != sprites.end(); ++later)
    later->second->setAtlasIndex(later->second->getAtlasIndex() + 1);
}

void TMXLayer::hideTile(int cell) {
  grid.set(cell, 0);
  // Noting a cell twice does no harm, since closeGaps just looks cells up in the list. Cells
  // without a quad must stay out, because closeGaps begins at the quad of the lowest one.
  if (quadOf(cell) >= 0) hiddenCells.push_back(cell);
}

void TMXLayer::closeGaps() const {
  SpriteBatchNode::closeGaps();
  if (hiddenCells.empty()) return;
  std::ranges::sort(hiddenCells);
  PositionColorTexQuad* quads = textureAtlas->getQuads();
  const auto capacity = std::size_t(textureAtlas->getCapacity());  // a script may have cut it down
  // Quads before the first hidden one stay put. With cells 2, 5, 7, 9 and 5 hidden, kept starts at
  // 1, 7 and 9 move to places 1 and 2, and 3 quads remain.
  auto kept = std::size_t(quadOf(hiddenCells.front()));
  for (std::size_t i = kept; i < quadCells.size(); ++i) {
    if (std::ranges::binary_search(hiddenCells, quadCells[i])) continue;
    if (i < capacity) quads[kept] = quads[i];
    quadCells[kept++] = quadCells[i];
  }
  textureAtlas->removeQuadsAtIndex(std::ptrdiff_t(kept), textureAtlas->getTotalQuads());
  quadCells.resize(kept);
  hiddenCells.clear();
  for (auto [cell, sprite] : sprites) sprite->setAtlasIndex(quadOf(cell));
  // dropSprite has taken the batch node from sprites that left, which is how they are told apart
  // here.
  std::erase_if(descendants, [this](const Sprite* sprite) { return sprite->getBatchNode() != this; });
}

// ---- Cells ----

std::uint32_t TMXLayer::getTileGIDAt(const Vec2& cell, std::uint32_t* flags) const {
  const std::uint32_t gid = grid.at(grid.indexOf(cell));
  if (flags) *flags = gid & TMXTileFlag::FlagsMask;
  return gid & TMXTileFlag::GidMask;
}

void TMXLayer::setTileGID(std::uint32_t gid, const Vec2& cell, std::uint32_t flags) {
  const int index = grid.indexOf(cell);
  if (index < 0) return;
  gid |= flags & TMXTileFlag::FlagsMask;
  const std::uint32_t former = grid.at(index);
  auto found = sprites.find(index);
  if (!(gid & TMXTileFlag::GidMask)) return found != sprites.end() ? removeChild(found->second) : hideTile(index);
  // The first tile of a layer without a tileset chooses one. When that fails, or the grid does not
  // draw the gid, the cell keeps its former content.
  if (gid == former || ((!textureAtlas || !grid.tileSet) && (!grid.chooseTileset(gid) || !useTexture())) ||
      !grid.draws(gid))
    return;
  // The grid comes first, as showTile reads the gid from there.
  grid.set(index, gid);
  if (found == sprites.end()) return showTile(index);
  const Rect rect = grid.textureRect(gid);
  found->second->setTextureRect(rect, false, rect.size);
  // A sprite that the game has moved stays there, unless it must be turned or turned back.
  if ((gid | former) & TMXTileFlag::FlagsMask) setupTileSprite(found->second, cell, gid);
}

void TMXLayer::setTiles(std::vector<std::uint32_t> tiles) { grid.setAll(std::move(tiles)); }

void TMXLayer::releaseMap() { grid.setAll({}); }

// ---- Sprites ----

Sprite* TMXLayer::getTileAt(const Vec2& cell) {
  const int index = grid.indexOf(cell);
  const std::uint32_t gid = grid.at(index);
  auto found = sprites.find(index);
  if (gid && found != sprites.end()) return found->second;
  if (!textureAtlas || !grid.draws(gid)) return nullptr;
  showTile(index);
  // The place is looked up after showTile, which may have moved quads. It is -1 when the atlas had
  // no room for a new one.
  const std::ptrdiff_t place = quadOf(index);
  Sprite* sprite = place < 0 ? nullptr : Sprite::createWithTexture(getTexture(), grid.textureRect(gid));
  if (!sprite) return nullptr;
  setupTileSprite(sprite, cell, gid & TMXTileFlag::GidMask);
  sprite->setBatchNode(this);
  sprite->setAtlasIndex(place);
  sprite->setDirty(true);
  sprites[index] = sprite;
  descendants.push_back(sprite);
  // The layer's own addChild does nothing, so the base is called directly. The tag is the cell, by
  // which removeChild finds the sprite quickly.
  Node::addChild(sprite, int(place), index);
  return sprite;
}

void TMXLayer::setupTileSprite(Sprite* sprite, const Vec2& cell, std::uint32_t gid) const {
  grid.placeSprite(sprite, cell, gid, tileOpacity);
}

bool TMXLayer::accepts(const Node*) const {
  log("TMXLayer: tiles have no children; add them to another node");
  return false;
}

void TMXLayer::dropSprite(int cell) {
  // The cell must have a sprite, since an empty handle from extract has no mapped value.
  sprites.extract(cell).mapped()->setBatchNode(nullptr);
  hideTile(cell);
}

void TMXLayer::removeChild(Node* child, bool cleanup) {
  auto found = child ? sprites.find(child->getTag()) : sprites.end();
  if (found == sprites.end() || found->second != child)  // the game gave it another tag
    found = std::ranges::find(sprites, child, [](const auto& entry) { return entry.second; });
  if (found == sprites.end()) return;
  dropSprite(found->first);
  Node::removeChild(child, cleanup);
}

void TMXLayer::removeAllChildrenWithCleanup(bool cleanup) {
  while (!sprites.empty()) dropSprite(sprites.begin()->first);
  closeGaps();
  Node::removeAllChildrenWithCleanup(cleanup);
}

// ---- Drawing ----

void TMXLayer::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  if (grid.alphaProgram) {
    // This command is queued ahead of the tiles so that the program has its alpha limit when they
    // are drawn. The function runs when the renderer reaches it, not here.
    alphaCommand.init(globalZOrder);
    alphaCommand.func = [this] { grid.sendAlphaLimit(getGLProgram()); };
    renderer->addCommand(&alphaCommand);
  }
  SpriteBatchNode::draw(renderer, transform, flags);
}

}  // namespace engine
