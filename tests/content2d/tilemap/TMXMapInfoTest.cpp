#include "engine/content2d/tilemap/TMXMapInfo.h"

#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"
#include "tests/support/damage.h"

using namespace engine;

class TMXMapInfoTest : public EngineTest {
 protected:
  // A map of one tileset and the given rest.
  static TMXMapInfo* read(const std::string& rest) {
    return TMXMapInfo::createWithXML(
        "<map orientation='orthogonal' width='2' height='2' tilewidth='32' tileheight='32'>"
        "<tileset firstgid='1' tilewidth='32' tileheight='32'><image source='a.png'/></tileset>" +
            rest + "</map>",
        "folder");
  }
  using Tiles = std::vector<std::uint32_t>;
};

TEST_F(TMXMapInfoTest, ReadsAMapAsAnEditorSavesIt) {
  TMXMapInfo* map = TMXMapInfo::create("maps/orthogonal.tmx");
  ASSERT_NE(nullptr, map);
  EXPECT_EQ(Size(8, 4), map->getMapSize());
  EXPECT_EQ("walk.ogg", map->getProperties().at("song").asString());

  ASSERT_EQ(3, map->getLayers().size());
  EXPECT_FALSE(map->getLayers()[1]->visible);
  EXPECT_EQ(127, map->getLayers()[2]->opacity);
  EXPECT_EQ(map->getLayers()[0]->tiles, map->getLayers()[1]->tiles) << "packed and plain";
  EXPECT_EQ(0x80000001, map->getLayers()[0]->tiles[1]);

  ASSERT_EQ(2, map->getTilesets().size());
  EXPECT_EQ(9u, map->getTilesets()[1]->firstGid) << "the map numbers an external tileset";
  EXPECT_TRUE(map->getTilesets()[0]->sourceImage.ends_with("maps/tiles.png")) << "image layers have no say in this";
  map->getTilesets()[0]->imageSize = {128, 64};
  EXPECT_EQ(Rect(32, 32, 32, 32), map->getTilesets()[0]->getRectForGID(6 | TMXTileFlag::FlipVertical));
  EXPECT_TRUE(map->getTileProperties().at(3).asValueMap().at("wet").asBool());

  ASSERT_EQ(1, map->getObjectGroups().size()) << "shapes of tiles are no objects of the map";
  const TMXObjectGroup* places = map->getObjectGroups()[0];
  EXPECT_EQ("red", places->getProperty("team").asString());
  ValueMap door = places->getObject("door");
  EXPECT_EQ("cave exit", door["to"].asString() + " " + door["type"].asString());
  EXPECT_EQ(Vec2(64, 80), Vec2(door["x"].asFloat(), door["y"].asFloat()));
  ValueMap path = places->getObject("path");
  ASSERT_EQ(3u, path["polylinePoints"].asValueVector().size());
  EXPECT_EQ(-16, path["polylinePoints"].asValueVector()[2].asValueMap()["y"].asInt());
  EXPECT_TRUE(places->getObject("nowhere").empty());
}

TEST_F(TMXMapInfoTest, LayerDataFillsExactlyTheLayer) {
  const std::string layer = "<layer name='a' width='2' height='2'>", end = "</layer>";
  const std::string base64 = "<data encoding='base64'";
  struct Case {
    const char* name;
    std::string data;
    Tiles tiles;
  };
  for (const Case& c : {
           Case{"elements, one too many",
                "<data><tile gid='2147483649'/><tile gid='2'/><tile/><tile gid='4'/><tile gid='5'/></data>",
                {0x80000001, 2, 0, 4}},
           Case{"base64 in lines", base64 + ">\n  AQAAAAIA\n  AAADAAAABAAAAA==\n </data>", {1, 2, 3, 4}},
           Case{"too short", base64 + ">AQAAAAIAAAA=</data>", {1, 2, 0, 0}},
           Case{"too long", base64 + ">AQAAAAIAAAADAAAABAAAAAUAAAA=</data>", {1, 2, 3, 4}},
           Case{"damaged", base64 + " compression='zlib'>AQAAAAIAAAA=</data>", {0, 0, 0, 0}},
           Case{"unknown packing", base64 + " compression='zstd'>AQAAAAIAAAA=</data>", {0, 0, 0, 0}},
           Case{"unknown encoding", "<data encoding='csv'>1,2,3,4</data>", {0, 0, 0, 0}},
           Case{"endless map", base64 + "><chunk>AQAAAAIAAAA=</chunk></data>", {0, 0, 0, 0}},
       }) {
    // A plain layer behind it must not suffer from what came before.
    TMXMapInfo* map = read(layer + c.data + end + layer + "<data><tile gid='7'/></data>" + end);
    ASSERT_NE(nullptr, map) << c.name;
    ASSERT_EQ(2, map->getLayers().size()) << c.name;
    EXPECT_EQ(c.tiles, map->getLayers()[0]->tiles) << c.name;
    EXPECT_EQ((Tiles{7, 0, 0, 0}), map->getLayers()[1]->tiles) << c.name;
  }
  for (const char* size : {"width='0' height='2'", "width='-3' height='-3'", "width='1e9' height='1e9'", ""})
    EXPECT_TRUE(read(std::string("<layer name='a' ") + size + "><data><tile gid='1'/></data></layer>")
                    ->getLayers()[0]
                    ->tiles.empty())
        << size;
}

TEST_F(TMXMapInfoTest, ElementsWithoutTheirOwnerAreIgnored) {
  TMXMapInfo* map = TMXMapInfo::createWithXML(
      "<map><image source='a'/><tile id='1'/><data encoding='base64'>AAAA</data><object x='1'/><polygon points='1,1'/>"
      "<objectgroup><polyline points='1,1'/></objectgroup><property name='late'/></map>",
      "");
  ASSERT_NE(nullptr, map);
  EXPECT_TRUE(map->getObjectGroups()[0]->getObjects().empty());
  EXPECT_TRUE(map->getTileProperties().empty());
  EXPECT_EQ(nullptr, TMXMapInfo::createWithXML("", ""));
  EXPECT_EQ(nullptr, TMXMapInfo::createWithXML("<map>", ""));
  EXPECT_EQ(nullptr, TMXMapInfo::create("maps/missing.tmx"));
}

TEST_F(TMXMapInfoTest, ATilesetFileThatNamesItselfEnds) {
  TMXMapInfo* map = TMXMapInfo::create("maps/sets/circle.tmx");
  ASSERT_NE(nullptr, map);
  EXPECT_TRUE(map->getTilesets().empty());
}

TEST_F(TMXMapInfoTest, DamagedMapsAreMapsOrNothing) {
  const Data file = FileUtils::getInstance()->getDataFromFile("maps/orthogonal.tmx");
  int maps = 0;
  damage({file.getBytes(), file.getBytes() + file.getSize()}, [&](const std::vector<std::uint8_t>& bytes) {
    if (maps == 200) return;  // each has pictures to load
    Node* map = TMXTiledMap::createWithXML(std::string(bytes.begin(), bytes.end()), "maps");
    if (!map) return;
    ++maps;
    scene->addChild(map);
    frame();
    map->removeFromParent();
  });
  EXPECT_EQ(200, maps);
}
