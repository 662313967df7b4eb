// Maps as both kinds of map nodes draw them, and what games do with their tiles.
#include "engine/content2d/tilemap/TiledMap.h"

#include <algorithm>
#include <random>

#include "engine/content2d/fastmap/TMXLayer.h"
#include "engine/content2d/fastmap/TMXTiledMap.h"
#include "engine/content2d/tilemap/TMXLayer.h"
#include "engine/content2d/tilemap/TMXMapInfo.h"
#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

// The tiles of the test's tilesets; each has a white mark in its upper left corner, 20 points wide and 8 high.
const Color4B RED(220, 40, 40, 255), GREEN(40, 180, 60, 255), BLUE(50, 90, 220, 255), YELLOW(230, 210, 50, 255);
// The index is the number of a tile, so 0, the empty cell, shows the black background.
const Color4B colors[] = {Color4B::BLACK, RED, GREEN, BLUE, YELLOW};
constexpr std::uint32_t H = TMXTileFlag::FlipHorizontal, V = TMXTileFlag::FlipVertical, D = TMXTileFlag::FlipDiagonal;

// The tests run once for each kind of map node. Both kinds must offer the same methods, and
// members of this class are reached through this-> in the typed tests, because the base class
// depends on the type.
template <class Map>
class TiledMapTest : public EngineTest {
 protected:
  // Null is passed on, so that a test can check for it itself.
  Map* show(Map* map) {
    if (map) scene->addChild(map);
    return map;
  }
  Map* open(const std::string& name) { return show(Map::create("maps/" + name + ".tmx")); }
  // One layer of the tileset with the marks.
  auto* layer(int columns, int rows, const std::string& tiles, const std::string& properties = "") {
    // The same attributes end the opening tags of both the map and its layer, which makes them
    // equally large. When fewer tiles are given than there are cells, the others stay empty.
    const std::string size =
        " width='" + std::to_string(columns) + "' height='" + std::to_string(rows) + "' name='one'>";
    Map* map = show(Map::createWithXML(
        "<map orientation='orthogonal' tilewidth='32' tileheight='32'" + size +
            "<tileset firstgid='1' tilewidth='32' tileheight='32'><image source='tiles.png'/></tileset><layer" + size +
            properties + "<data>" + tiles + "</data></layer></map>",
        "maps"));
    return map->getLayer("one");
  }
  // x and y are the lower left corner of the tile. The probe at (26, 10) keeps clear of the white
  // mark, which covers x from 0 to 20 and y from 24 to 32, so it sees the plain colour.
  void expectTile(int tile, float x, float y, const std::string& what) {
    EXPECT_COLOR(colors[tile], pixel(x + 26, y + 10)) << what;
  }
  int drawCalls() { return int(director->getRenderer()->getBatchCount()); }
};
using BothKinds = testing::Types<TMXTiledMap, experimental::TMXTiledMap>;
TYPED_TEST_SUITE(TiledMapTest, BothKinds);

TYPED_TEST(TiledMapTest, EachTileOfEachOrientationStandsInItsPlace) {
  struct Case {
    const char* name;
    Vec2 middle;  // of a tile
    int columns, rows;
  };
  for (const Case& c : {Case{"orthogonal", {26, 10}, 8, 4}, Case{"isometric", {40, 16}, 6, 6},
                        Case{"staggered", {40, 16}, 6, 12}, Case{"hexagonal", {18, 16}, 10, 7}}) {
    auto* map = this->open(c.name);
    ASSERT_NE(nullptr, map) << c.name;
    auto* ground = map->getLayer("ground");
    ASSERT_NE(nullptr, ground) << c.name;
    // The upper layer would cover some of the probed tiles.
    if (auto* top = map->getLayer("top")) top->setVisible(false);
    for (Vec2 at : {Vec2(), Vec2(100, 50), Vec2(-70, -40)}) {  // also partly outside the window
      map->setPosition(at);
      this->frame();
      for (int y = 1; y < c.rows; ++y)
        for (int x = 0; x < c.columns; ++x) {
          const std::uint32_t gid = ground->getTileGIDAt({float(x), float(y)});
          const Vec2 place = at + ground->getPositionAt({float(x), float(y)}) + c.middle;
          // Cells outside the window cannot be probed, and a number above 4, also one with flags,
          // has no entry in the colours. Empty cells are 0 and are checked for black.
          if (gid > 4 || place.x < 0 || place.y < 0 || place.x >= 480 || place.y >= 320) continue;
          ASSERT_TRUE(isColor(colors[gid], this->pixel(place.x, place.y))) << c.name << " " << x << " " << y;
        }
    }
    EXPECT_EQ(1, this->drawCalls()) << c.name;
    map->removeFromParent();
  }
}

TYPED_TEST(TiledMapTest, WhatLiesBesideATileInThePictureNeverShows) {
  // Forty green tiles are 1280 wide, so they still fill the window after the last shift of 31.5.
  // In half steps the edges of tiles fall between pixels, where the red or blue neighbour in the
  // picture could bleed in. Black fails as well, as green must be strictly larger, so gaps between
  // tiles are also found.
  std::string tiles;
  for (int i = 0; i < 40; ++i) tiles += "<tile gid='2'/>";
  auto* layer = this->layer(40, 1, tiles);
  for (int step = 0; step < 64; ++step) {
    layer->setPosition(-0.5f * float(step), 0);
    this->frame();
    for (float x = 0.5f; x < 480; ++x) {
      const Color4B seen = this->pixel(x, 10);
      ASSERT_TRUE(seen.g > seen.r && seen.g > seen.b) << "at " << x << " after " << step << " steps";  // green or dark
    }
  }
}

TYPED_TEST(TiledMapTest, TilesAndTheirSpritesTurnAlike) {
  auto* layer = this->layer(8, 1, "");
  struct Case {
    std::uint32_t flags;
    Vec2 mark;  // only this one of the probes is white
  };
  const Vec2 probes[] = {{16, 28}, {16, 4}, {4, 16}, {28, 16}};  // the middles of the upper, lower, left, right side
  // The mark is 20 long on a side of 32 and reaches past the middle, even when mirrored along its
  // side: with H it covers 12 to 32, which still holds 16. V brings it down to the lower side. D
  // swaps the axes, so it stands upright on the left side, and H on top of that moves it to the
  // right.
  const Case cases[] = {{0, probes[0]}, {H, probes[0]},     {V, probes[1]},     {H | V, probes[1]},
                        {D, probes[2]}, {D | V, probes[2]}, {D | H, probes[3]}, {D | H | V, probes[3]}};
  // The first round writes the flags straight into the layer. The second sets plain tiles, turns
  // them into sprites with getTileAt, and only then sets the flags, so the sprites have to do the
  // turning.
  for (bool sprites : {false, true}) {
    for (int i = 0; i < 8; ++i) {
      const Vec2 cell(float(i), 0);
      layer->setTileGID(1, cell, sprites ? 0 : cases[i].flags);
      if (!sprites) continue;
      ASSERT_NE(nullptr, layer->getTileAt(cell));
      layer->setTileGID(1, cell, cases[i].flags);
    }
    this->frame();
    for (int i = 0; i < 8; ++i)
      for (const Vec2& probe : probes)
        EXPECT_COLOR(probe == cases[i].mark ? Color4B::WHITE : RED, this->pixel(float(i) * 32 + probe.x, probe.y))
            << "tile " << i << ", sprites " << sprites << ", at " << probe.x << " " << probe.y;
  }
  // Without flags the sprite must lose the turn it got before.
  layer->setTileGID(2, {7, 0});
  this->frame();
  EXPECT_COLOR(Color4B::WHITE, this->pixel(7 * 32 + 16, 28)) << "and turn back";
}

TYPED_TEST(TiledMapTest, TilesChangeWhetherTheyAreSpritesOrNot) {
  auto* layer = this->layer(4, 1, "<tile gid='1'/><tile gid='2'/><tile/><tile gid='4'/>");
  // Asking for a tile turns it into a sprite, and asking again must give the same one. An empty
  // cell has none.
  Sprite* second = layer->getTileAt({1, 0});
  ASSERT_NE(nullptr, second);
  EXPECT_EQ(second, layer->getTileAt({1, 0}));
  EXPECT_EQ(nullptr, layer->getTileAt({2, 0}));
  EXPECT_EQ(2u, layer->getTileGIDAt({1, 0}));
  Sprite* fourth = layer->getTileAt({3, 0});
  fourth->setPosition(96, 100);
  // The sprites now sort differently from their cells, and the new tile in between is no sprite.
  // The layer may not count on the order of its children to find the place of a tile.
  fourth->setLocalZOrder(1);
  second->setLocalZOrder(9);
  layer->setTileGID(3, {2, 0});  // between them
  auto expect = [&](std::initializer_list<int> tiles, const char* when) {
    this->frame();
    float x = 0;
    for (int tile : tiles) {
      // The fourth tile was moved up to y = 100, the others stand at 0.
      this->expectTile(tile, x, x < 96 ? 0 : 100, when);
      x += 32;
    }
  };
  expect({1, 2, 3, 4}, "inserted");
  layer->removeTileAt({0, 0});
  expect({0, 2, 3, 4}, "removed");
  layer->setTileGID(1, {1, 0});
  expect({0, 1, 3, 4}, "changed");
  // Removing the sprite from outside must empty its cell too, or the cell would name a tile that
  // is no longer drawn.
  layer->removeChild(second);
  EXPECT_EQ(0u, layer->getTileGIDAt({1, 0}));
  expect({0, 0, 3, 4}, "sprite removed");
  layer->removeAllChildren();
  EXPECT_EQ(0u, layer->getTileGIDAt({3, 0}));
  expect({0, 0, 3, 0}, "all sprites removed");
  layer->setTileGID(4, {3, 0});
  this->frame();
  // The new tile stands in its cell and not where the removed sprite had been moved to.
  this->expectTile(4, 96, 0, "set anew");

  // Besides cells just past the edges there is one whose numbers fit no integer. Converting those
  // is undefined in C++, so they have to be refused before any conversion.
  for (const Vec2& outside : {Vec2(-1, 0), Vec2(4, 0), Vec2(0, 1), Vec2(1e20f, NAN)}) {
    layer->setTileGID(1, outside);
    layer->removeTileAt(outside);
    EXPECT_EQ(0u, layer->getTileGIDAt(outside));
    EXPECT_EQ(nullptr, layer->getTileAt(outside));
  }
  layer->setTileGID(100, {2, 0});  // the tileset has no such tile
  EXPECT_EQ(3u, layer->getTileGIDAt({2, 0}));
  // The layer now claims 10,000 cells while its tiles were made for 4, and then loses its tileset.
  // No result is checked; these calls and the frame just have to come through.
  layer->setLayerSize({100, 100});
  layer->setTileGID(1, {99, 99});
  layer->setTileSet(nullptr);
  layer->setupTiles();
  layer->setTileGID(2, {0, 0});
  this->frame();
}

TYPED_TEST(TiledMapTest, AnyOrderOfChangesLeavesTheRightPicture) {
  constexpr int columns = 10, rows = 6;
  auto* layer = this->layer(columns, rows, "");
  std::uint32_t expected[columns * rows] = {};
  // The fixed seed gives the same steps in each run, so a failure can be repeated. The array holds
  // what each cell should be, and the layer is compared with it.
  std::mt19937 random(3);
  for (int step = 1; step <= 2000; ++step) {
    const unsigned index = random() % (columns * rows), gid = random() % 5;
    const Vec2 cell(float(index % columns), float(index / columns));
    std::uint32_t& tile = expected[index];
    // Of eight equal chances, two turn a tile into a sprite, one removes the sprite, one the tile,
    // and four set a number from 0 to 4, where 0 empties the cell.
    switch (random() % 8) {
      case 0:
      case 1:
        ASSERT_EQ(tile != 0, layer->getTileAt(cell) != nullptr);
        break;
      case 2:
        if (Sprite* sprite = layer->getTileAt(cell)) sprite->removeFromParent();
        tile = 0;
        break;
      case 3:
        layer->removeTileAt(cell);
        tile = 0;
        break;
      default:
        layer->setTileGID(gid, cell);
        tile = gid;
    }
    if (step % 100) continue;
    this->frame();
    for (int i = 0; i < columns * rows; ++i) {
      const Vec2 at(float(i % columns), float(i / columns));
      ASSERT_EQ(expected[i], layer->getTileGIDAt(at)) << step;
      // Rows count from the top and pixels from the bottom, so row 0 of 6 stands at (6 - 1 - 0) *
      // 32 = 160.
      this->expectTile(int(expected[i]), at.x * 32, (rows - 1 - at.y) * 32, "step " + std::to_string(step));
    }
    // After a wrong picture the later ones would most likely only repeat the same failure.
    if (this->HasFailure()) return;
  }
}

TYPED_TEST(TiledMapTest, TwoPixelsForEachPointHalveTheMap) {
  this->director->setContentScaleFactor(2);
  auto* layer = this->layer(3, 2, "<tile gid='1'/><tile gid='2'/><tile gid='3'/><tile gid='4'/>");
  EXPECT_EQ(Size(48, 32), layer->getContentSize());
  // One tile becomes a sprite, so that both ways of drawing are measured at this scale.
  layer->getTileAt({2, 0});
  this->frame();
  // All lengths are halved: tiles are 16 points wide and the probe (26, 10) becomes (13, 5). The
  // first three tiles are in the upper row, at 16 + 5 = 21, and the fourth is in the lower one.
  for (int i = 0; i < 4; ++i) EXPECT_COLOR(colors[i + 1], this->pixel(float(i % 3) * 16 + 13, i < 3 ? 21 : 5)) << i;
}

TYPED_TEST(TiledMapTest, AnEmptyLayerTakesTheTilesetOfItsFirstTile) {
  auto* layer = this->layer(2, 1, "");
  // Without tiles nothing tells which tileset the layer belongs to, so it has none and draws
  // nothing until the first tile is set.
  EXPECT_EQ(nullptr, layer->getTileSet());
  this->frame();
  EXPECT_EQ(0, this->drawCalls());
  layer->setTileGID(3, {1, 0});
  this->frame();
  this->expectTile(3, 32, 0, "first tile");
}

TYPED_TEST(TiledMapTest, APictureIsAlsoFoundBesideItsTilesetFile) {
  auto* map = this->open("orthogonal");
  EXPECT_EQ(2, map->getChildrenCount()) << "without the hidden layer";
  EXPECT_EQ(nullptr, map->getLayer("hidden"));
  EXPECT_NE(nullptr, map->getObjectGroup("places"));
  EXPECT_EQ(Value::Type::MAP, map->getPropertiesForGID(3).getType());
  EXPECT_TRUE(map->getPropertiesForGID(4).isNull());
  // With the ground hidden, the one draw call left belongs to the other layer, which shows that
  // its picture was found.
  map->getLayer("ground")->setVisible(false);
  this->frame();
  EXPECT_EQ(1, this->drawCalls());

  auto* broken = this->show(TypeParam::createWithXML(
      "<map orientation='orthogonal'><tileset firstgid='1'><image source='none.png'/></tileset>"
      "<layer name='a' width='1' height='1'><data><tile gid='1'/></data></layer></map>",
      ""));
  // A missing picture costs the tiles but not the map, and drawing it has to work.
  ASSERT_NE(nullptr, broken);
  this->frame();
}

TYPED_TEST(TiledMapTest, ALargeMapIsWholeAndCheap) {
  std::string tiles;
  // As 150 is 149 + 1, the red tile moves one column to the left with each row. A row that is
  // missing or drawn in another's place therefore shows up. The 22,500 tiles have 90,000 corners,
  // more than 16-bit indices can tell apart.
  for (int i = 0; i < 150 * 150; ++i) tiles += i % 149 ? "<tile gid='3'/>" : "<tile gid='1'/>";
  auto* layer = this->layer(150, 150, tiles);
  Node* map = layer->getParent();
  // At this scale the map is 300 x 300 points and fits the window whole. The probes lie in the
  // lower right quarter of each tile, beside the mark.
  map->setScale(0.0625f);  // 2 points a tile
  this->frame();
  EXPECT_LE(this->drawCalls(), 2);
  for (int y = 0; y < 150; ++y)
    for (int x = 0; x < 150; x += 7)
      ASSERT_TRUE(
          isColor((y * 150 + x) % 149 ? BLUE : RED, this->pixel(float(x) * 2 + 1.5f, float(149 - y) * 2 + 0.5f)))
          << x << " " << y;
}

// ---- What only one kind does ----

using FastMapTest = TiledMapTest<experimental::TMXTiledMap>;

TEST_F(FastMapTest, OnlyTilesInTheWindowAreDrawn) {
  std::string tiles;
  for (int i = 0; i < 100 * 100; ++i) tiles += "<tile gid='3'/>";
  auto* layer = this->layer(100, 100, tiles);
  for (Vec2 at : {Vec2(), Vec2(-1000, -1500), Vec2(-3200 + 480, -3200 + 320)}) {
    layer->setPosition(at);
    frame();
    // The window holds 15 x 10 tiles, and the limit leaves a margin of three columns and four rows
    // for partly visible ones, with 6 vertices a tile. Drawing the whole layer would take 60,000.
    EXPECT_LE(director->getRenderer()->getVertexCount(), 18 * 14 * 6);
    for (float x = 26; x < 480; x += 32)
      for (float y = 10; y < 320; y += 32) ASSERT_TRUE(isColor(BLUE, pixel(x, y))) << x << " " << y;
  }
}

TEST_F(FastMapTest, BothKindsLookTheSameWhereverTheWindowIs) {
  struct Case {
    const char *orientation, *tileset, *size;
  };
  for (const Case& c : {Case{"orthogonal", "tiles.png", "width='32' height='32'"},
                        Case{"isometric", "diamonds.png", "width='64' height='32'"},
                        Case{"staggered", "diamonds.png", "width='64' height='32'"},
                        Case{"hexagonal", "hexagons.png", "width='36' height='32'"}}) {
    std::string tile = c.size;
    // Changes "width='32' height='32'" into "tilewidth='32' tileheight='32'", which the map and
    // the tileset both use.
    tile.replace(tile.find("height"), 6, "tileheight").replace(0, 5, "tilewidth");
    std::string text = std::string("<map width='40' height='50' ") + tile + " orientation='" + c.orientation +
                       "'><tileset firstgid='1' " + tile + "><image source='" + c.tileset +
                       "'/></tileset><layer name='a' width='40' height='50'><data>";
    // The numbers repeat as 1, 4, 3, 2, so neighbours in a row differ and a shift by one tile is
    // seen.
    for (int i = 0; i < 40 * 50; ++i) text += "<tile gid='" + std::to_string(1 + i * 7 % 4) + "'/>";
    text += "</data></layer></map>";
    Node* maps[] = {TMXTiledMap::createWithXML(text, "maps"), experimental::TMXTiledMap::createWithXML(text, "maps")};
    // Turning and scaling this node happens around the middle of the window, so the layer has to
    // work out its visible part through the transforms of its parents.
    Node* middle = Node::create();  // of the window; the maps move behind it
    middle->setPosition(240, 160);
    scene->addChild(middle);
    for (Node* map : maps) middle->addChild(map);
    for (int view = 0; view < 8; ++view) {
      middle->setRotation(view % 2 ? 33 : 0);
      middle->setScale(view % 3 ? 1 : 0.4f);
      std::vector<Color4B> pictures[2];
      for (int kind = 0; kind < 2; ++kind) {
        maps[1 - kind]->setVisible(false);
        maps[kind]->setVisible(true);
        maps[kind]->setPosition(float(-300 - view * 117), float(-700 + view * 47));
        frame();
        for (float x = 3; x < 480; x += 9)
          for (float y = 2; y < 320; y += 9) pictures[kind].push_back(pixel(x, y));
      }
      // Two black pictures would be equal too, so enough of the map has to be in view for the
      // comparison to mean something.
      EXPECT_LT(std::ranges::count(pictures[0], Color4B::BLACK), 1500) << "of 1908 pixels";
      EXPECT_TRUE(pictures[0] == pictures[1]) << c.orientation << " " << view;
    }
    middle->removeFromParent();
  }
}

TEST_F(FastMapTest, OtherCamerasSeeTheirOwnPartOfTheLayer) {
  std::string tiles;
  for (int i = 0; i < 40; ++i) tiles += i < 20 ? "<tile gid='3'/>" : "<tile gid='1'/>";
  layer(40, 1, tiles);
  frame();
  expectTile(3, 0, 0, "at first");
  Camera* camera = Camera::create();
  camera->setPosition3D(camera->getPosition3D() + Vec3(640, 0, 0));
  camera->setCameraFlag(2);
  scene->addChild(camera);
  // The mask 3 shows the scene to both cameras. Tiles 0 to 19 are blue and fill the first 640
  // points, the red ones follow, so the new camera sees red and the default one blue. If the part
  // chosen for one camera were kept for the other, the last one drawn would lack its tiles.
  scene->setCameraMask(3);
  frame();
  expectTile(3, 64, 0, "the default camera, drawn last");
  Camera* standard = scene->getDefaultCamera();
  standard->setPosition3D(standard->getPosition3D() + Vec3(640, 0, 0));
  frame();
  expectTile(1, 64, 0, "the default camera, moved");
}

TEST_F(FastMapTest, RowsOfDifferentDepthAreOrderedAmongOtherNodes) {
  auto* rows = layer(1, 2, "<tile gid='1'/><tile gid='2'/>",
                     "<properties><property name='cc_vertexz' value='automatic'/></properties>");
  Sprite* between = Sprite::create("maps/tiles.png", Rect(64, 0, 32, 32));
  between->setAnchorPoint({0, 0});
  between->setPosition(0, 16);
  // The sprite covers y from 16 to 48 and lies between the rows in depth. At y = 20 the lower row,
  // at -1, hides it; at y = 38 it hides the upper row, at -2. So the rows cannot share a draw
  // call, and with the sprite there are three.
  between->setGlobalZOrder(-1.5f);  // the rows have -2 and -1
  scene->addChild(between);
  frame();
  EXPECT_COLOR(GREEN, pixel(26, 20));
  EXPECT_COLOR(BLUE, pixel(26, 38));
  EXPECT_EQ(3, drawCalls());
  EXPECT_EQ(-2, rows->getTileAt({0, 0})->getPositionZ());
}

using SlowMapTest = TiledMapTest<TMXTiledMap>;

TEST_F(SlowMapTest, EachLayerKeepsItsOwnAlphaLimit) {
  auto properties = [](const char* alpha) {
    return std::string(
               "<properties><property name='cc_vertexz' value='automatic'/><property name='cc_alpha_func' value='") +
           alpha + "'/></properties>";
  };
  layer(1, 1, "<tile gid='1'/>", properties("0.5"));
  // An alpha has to be above the limit to show, and a limit of 1 leaves nothing. If the layers
  // shared one limit, both tiles would show or both would vanish.
  layer(1, 1, "<tile gid='2'/>", properties("1"))->getParent()->setPosition(100, 0);
  frame();
  expectTile(1, 0, 0, "opaque enough");
  expectTile(0, 100, 0, "nothing is more than opaque");
}

TEST_F(SlowMapTest, TilesRemovedInOneGoLeaveTheOthersTheirQuads) {
  TMXLayer* tiles = layer(5, 1, "<tile gid='1'/><tile gid='2'/><tile gid='3'/><tile gid='4'/><tile gid='1'/>");
  Sprite *first = tiles->getTileAt({0, 0}), *last = tiles->getTileAt({4, 0});
  // The tag is now the index of the last cell. A layer that looked up a sprite's cell by its tag
  // would empty the wrong one.
  first->setTag(4);
  tiles->removeTileAt({3, 0});
  first->removeFromParent();
  // The cell is empty already, and removing it again must not take another tile's quad.
  tiles->removeTileAt({3, 0});
  last->setPositionX(200);
  frame();
  const int expected[] = {0, 2, 3, 0, 0};
  for (int x = 0; x < 5; ++x) expectTile(expected[x], float(x) * 32, 0, std::to_string(x));
  expectTile(1, 200, 0, "moved");
  tiles->removeTileAt({1, 0});
  // Only the third and the last tile are left, with quads 0 and 1, so the sprite's index has to
  // move down with each removal before it.
  EXPECT_EQ(1, last->getAtlasIndex());
  EXPECT_EQ(1u, tiles->getDescendants().size());
  tiles->removeTileAt({2, 0});
  tiles->setTileGID(4, {2, 0});
  frame();
  expectTile(4, 64, 0, "set again");
}

TEST_F(SlowMapTest, CellsCanBeReplacedAndReleased) {
  TMXLayer* tiles = layer(2, 1, "<tile gid='1'/>");
  RefPtr<Sprite> kept = tiles->getTileAt({0, 0});
  // A tile takes no children, and the count stays 0.
  kept->addChild(Sprite::createWithTexture(kept->getTexture(), Rect(0, 0, 8, 8)));
  EXPECT_EQ(0, kept->getChildrenCount());
  // There is one number for two cells, so the second cell has no entry, and removing it must not
  // reach past the end of the list.
  tiles->setTiles({2});  // fewer than cells
  tiles->removeTileAt({1, 0});
  tiles->setupTiles();
  // Setting the tiles up again lets go of the old sprites; the reference held here keeps this one
  // alive to be asked.
  EXPECT_EQ(nullptr, kept->getParent());
  frame();
  expectTile(2, 0, 0, "replaced");
  tiles->releaseMap();
  // The cells are gone, so this changes nothing, but the quads made before stay in the picture.
  tiles->setTileGID(1, {0, 0});
  EXPECT_EQ(nullptr, tiles->getTileAt({0, 0}));
  frame();
  expectTile(2, 0, 0, "released, but still drawn");
  EXPECT_EQ(nullptr, TMXLayer::create(nullptr, nullptr, nullptr));
}
