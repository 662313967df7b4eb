/*
 * Keeps the gids of one map layer and works out where a tile lies, which part of the tileset's
 * picture it shows and how it is turned. read() fills the grid, chooseTileset() finds a tileset
 * when none was given, and loadTexture() then stores the picture's size, on which draws(),
 * textureRect() and writeQuad() depend. Places are reckoned in pixels and divided by the content
 * scale factor last.
 */
#include "engine/content2d/tilemap/TileGrid.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/content2d/tilemap/TMXMapInfo.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

namespace {

float pixelsPerPoint() { return Director::getInstance()->getContentScaleFactor(); }
// Comparing with 1 would miss negative odd numbers, for which % gives -1; offset() may be handed
// such rows.
bool isOdd(float number) { return toInt(number) % 2 != 0; }

}  // namespace

void TileGrid::read(TMXTilesetInfo* tileset, const TMXLayerInfo& layer, const TMXMapInfo& map) {
  layerName = layer.name;
  layerSize = layer.layerSize;
  mapTileSize = map.getTileSize();
  tiles = layer.tiles;
  // A layer without gids still counts its cells, 100 for 10 by 10, though no room is made for them
  // until set() changes one.
  cellCount = tiles.empty() ? toUint(double(columns()) * rows()) : tiles.size();
  tileSet = tileset;
  mapTilesets = map.getTilesets();
  orientation = map.getOrientation();
  properties = layer.properties;
}

int TileGrid::indexOf(const Vec2& cell) const {
  const float x = std::floor(cell.x), y = std::floor(cell.y);
  // Written as a negated test so that NaN is refused too. Cell (2.7, 1) in a layer 10 wide gives
  // index 12.
  if (!(x >= 0 && y >= 0 && x < layerSize.width && y < layerSize.height)) return -1;
  // Scripts can set size and cells apart from each other.
  const double index = double(x) + double(y) * columns();
  return index < double(cellCount) ? int(index) : -1;
}

void TileGrid::set(int index, std::uint32_t gid) {
  // An index of -1, as indexOf() gives for a cell outside, turns into a huge number here and is
  // refused. Writing the gid that is already there stops before the grid is given its full size.
  if (std::size_t(index) >= cellCount || at(index) == gid) return;
  tiles.resize(cellCount);
  tiles[std::size_t(index)] = gid;
}

void TileGrid::setAll(std::vector<std::uint32_t> gids) {
  tiles = std::move(gids);
  cellCount = tiles.size();
}

// ---- Places ----

Vec2 TileGrid::positionAt(const Vec2& cell) const {
  const float wide = layerSize.width, high = layerSize.height, tw = mapTileSize.width, th = mapTileSize.height;
  // Row 0 is the top one while y grows upwards: of 10 rows, row 0 lies 9 tile heights up.
  const float fromBelow = high - cell.y - 1;
  Vec2 pixels;
  switch (orientation) {
    case TMXOrientation::Orthogonal:
      pixels = {cell.x * tw, fromBelow * th};
      break;
    case TMXOrientation::Isometric:
      // On a 4 by 4 map of 64 by 32 tiles, cell (0, 0) lands at pixel (96, 96), the top, and cell
      // (3, 3) at (96, 0), the bottom.
      pixels = {tw / 2 * (wide + cell.x - cell.y - 1), th / 2 * (high * 2 - cell.x - cell.y - 2)};
      break;
    case TMXOrientation::Hexagonal:
      pixels = {cell.x * tw * 3 / 4, fromBelow * th - (isOdd(cell.x) ? th / 2 : 0)};
      break;
    case TMXOrientation::Staggered:
      pixels = {cell.x * tw + (isOdd(cell.y) ? tw / 2 : 0), fromBelow * th / 2};
      break;
    default:
      break;
  }
  return pixels / pixelsPerPoint();
}

int TileGrid::vertexZAt(const Vec2& cell) const {
  if (!autoVertexZ) return fixedVertexZ;
  switch (orientation) {
    case TMXOrientation::Orthogonal:
    case TMXOrientation::Staggered:
      // Negative and rising with the row, so lower rows come out in front: of 10 rows the first
      // gets -10, the last -1.
      return toInt(cell.y - layerSize.height);
    case TMXOrientation::Isometric:
      return toInt(cell.x + cell.y - layerSize.width - layerSize.height);
    default:
      return 0;
  }
}

Vec2 TileGrid::offset(const Vec2& by) const {
  const float tw = mapTileSize.width, th = mapTileSize.height;
  Vec2 pixels;
  switch (orientation) {
    case TMXOrientation::Orthogonal:
      pixels = {by.x * tw, -by.y * th};
      break;
    case TMXOrientation::Isometric:
      pixels = {tw / 2 * (by.x - by.y), th / 2 * (-by.x - by.y)};
      break;
    case TMXOrientation::Staggered:
      pixels = {by.x * tw + (isOdd(by.y) ? tw / 2 : 0), by.y * th / -2};
      break;
    default:
      break;
  }
  return pixels / pixelsPerPoint();
}

Size TileGrid::contentSize() const {
  return Size(layerSize.width * mapTileSize.width, layerSize.height * mapTileSize.height) / pixelsPerPoint();
}

// ---- Drawing ----

Texture2D* TileGrid::loadTexture() {
  if (!tileSet) return nullptr;
  FileUtils* files = FileUtils::getInstance();
  const bool elsewhere = !tileSet->alternativeImage.empty() && !files->isFileExist(tileSet->sourceImage);
  const std::string& image = elsewhere ? tileSet->alternativeImage : tileSet->sourceImage;
  Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(image);
  if (!texture) {
    tellMistake("Tile map: the layer " + layerName + " is not drawn without its tileset's picture");
    tileSet = nullptr;
    return nullptr;
  }
  tileSet->imageSize = texture->getContentSizeInPixels();
  texture->setAliasTexParameters();  // no neighbours shine through at the edges
  return texture;
}

bool TileGrid::chooseTileset(std::uint32_t gid) {
  // holds() knows no upper end, so the search starts at the last tileset: with first gids 1 and
  // 101, both hold gid 150 and the second is right. A tileset that is set already stays.
  for (std::ptrdiff_t i = mapTilesets.size() - 1; i >= 0 && !tileSet; --i)
    if (mapTilesets[i]->holds(gid)) tileSet = mapTilesets[i];
  return tileSet;
}

bool TileGrid::draws(std::uint32_t gid) const {
  if (!tileSet || !tileSet->holds(gid)) return false;
  // A number that runs past the picture's last row gets a rectangle starting at or below its lower
  // edge, which is how it is told apart.
  return tileSet->getRectForGID(gid).origin.y < tileSet->imageSize.height;
}

Rect TileGrid::textureRect(std::uint32_t gid) const {
  const Rect pixels = tileSet->getRectForGID(gid);
  return {pixels.origin / pixelsPerPoint(), pixels.size / pixelsPerPoint()};
}

void TileGrid::writeQuad(std::uint32_t gid, const Vec2& cell, const Color4B& color, PositionColorTexQuad* quad) const {
  const Rect rect = tileSet->getRectForGID(gid);
  const Size& image = tileSet->imageSize;
  // A pixel right on a tile's edge, as half a point of scrolling gives, must not fetch what lies beside the tile.
  constexpr float inset = 1.0f / 64;
  const float texLeft = (rect.getMinX() + inset) / image.width, texRight = (rect.getMaxX() - inset) / image.width;
  const float texTop = (rect.getMinY() + inset) / image.height, texBottom = (rect.getMaxY() - inset) / image.height;
  quad->topLeft.texCoords = {texLeft, texTop};
  quad->topRight.texCoords = {texRight, texTop};
  quad->bottomLeft.texCoords = {texLeft, texBottom};
  quad->bottomRight.texCoords = {texRight, texBottom};

  const bool diagonal = gid & TMXTileFlag::FlipDiagonal;
  const Size size = tileSet->tileSize / pixelsPerPoint();
  const Vec2 at = positionAt(cell);
  float left = at.x, right = at.x + (diagonal ? size.height : size.width);
  float bottom = at.y, top = at.y + (diagonal ? size.width : size.height);
  // Swapping the edges mirrors the tile within its box. The corners are set from them afterwards,
  // so the diagonal flip counts as done first.
  if (gid & TMXTileFlag::FlipHorizontal) std::swap(left, right);
  if (gid & TMXTileFlag::FlipVertical) std::swap(bottom, top);
  const float z = float(vertexZAt(cell));
  quad->topLeft.position = {left, top, z};
  quad->bottomRight.position = {right, bottom, z};
  // The diagonal flip exchanges these two corners and leaves the others: the picture's upper right
  // goes to the lower left.
  quad->topRight.position = diagonal ? Vec3(left, bottom, z) : Vec3(right, top, z);
  quad->bottomLeft.position = diagonal ? Vec3(right, top, z) : Vec3(left, bottom, z);
  quad->topLeft.color = quad->topRight.color = quad->bottomLeft.color = quad->bottomRight.color = color;
}

void TileGrid::placeSprite(Sprite* sprite, const Vec2& cell, std::uint32_t gid, std::uint8_t opacity) const {
  if (!sprite) return;
  const bool horizontal = gid & TMXTileFlag::FlipHorizontal, vertical = gid & TMXTileFlag::FlipVertical;
  const bool diagonal = gid & TMXTileFlag::FlipDiagonal;
  Vec2 place = positionAt(cell);
  // The turn goes around the anchor, here the centre. A 64 by 32 sprite stands 32 wide once
  // turned, so its centre lies 16 right and 32 up from the cell's corner.
  if (diagonal) place += Vec2(sprite->getContentSize().height, sprite->getContentSize().width) / 2;
  sprite->setAnchorPoint(diagonal ? Vec2(0.5f, 0.5f) : Vec2());
  sprite->setPosition(place);
  sprite->setPositionZ(float(vertexZAt(cell)));
  sprite->setOpacity(opacity);
  // Rows become columns by a quarter turn of the mirrored tile.
  sprite->setRotation(!diagonal ? 0 : horizontal ? 90 : 270);
  sprite->setFlippedX(diagonal ? horizontal == vertical : horizontal);
  sprite->setFlippedY(!diagonal && vertical);
}

void TileGrid::applyEngineProperties(Node* node) {
  auto text = [this](const char* name) { return valueOf(properties, name).asString(); };
  const std::string z = text("cc_vertexz");
  autoVertexZ = z == "automatic";
  fixedVertexZ = autoVertexZ ? 0 : std::atoi(z.c_str());
  if (!autoVertexZ) return;
  static const std::string name = "ShaderPositionTextureColorAlphaTest";
  GLProgramState* state = GLProgramState::getOrCreateWithGLProgramName(name);
  if (!state) return;
  node->setGLProgramState(state);
  // Kept so that sendAlphaLimit() can tell whether it is handed this same program; the uniform's
  // location holds for no other.
  alphaProgram = state->getGLProgram();
  alphaLocation = alphaProgram->getUniformLocation("CC_alpha_value");
  alphaLimit = float(std::atof(text("cc_alpha_func").c_str()));
}

void TileGrid::sendAlphaLimit(GLProgram* program) const {
  if (!program || program != alphaProgram) return;
  // A uniform is set on the program in use, so this has to come first.
  program->use();
  program->setUniformLocationWith1f(alphaLocation, alphaLimit);
}

}  // namespace engine
