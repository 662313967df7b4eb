/*
 * Checks what the reader makes of map files and map texts: layers, tilesets, objects, properties
 * and the messages about what it cannot take over. Most tests wrap a piece of XML with read(),
 * which gives it a tileset and a map around it, and compare the resulting lists. Others go on to
 * build the map nodes from the text, where the reading shows in tiles, in printed lines or in a
 * drawn frame. Damaged input has to end in a usable map or in null.
 */
#include "engine/content2d/tilemap/TMXMapInfo.h"

#include "engine/content2d/fastmap/TMXLayer.h"
#include "engine/content2d/fastmap/TMXTiledMap.h"
#include "engine/content2d/tilemap/TMXLayer.h"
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
  // Half of 255 is 127.5, and the fraction is cut off.
  EXPECT_EQ(127, map->getLayers()[2]->opacity);
  EXPECT_EQ(map->getLayers()[0]->tiles, map->getLayers()[1]->tiles) << "packed and plain";
  // The number of a tile keeps its flags in the highest bits: this is tile 1 with the top bit set.
  EXPECT_EQ(0x80000001, map->getLayers()[0]->tiles[1]);

  ASSERT_EQ(2, map->getTilesets().size());
  EXPECT_EQ(9u, map->getTilesets()[1]->firstGid) << "the map numbers an external tileset";
  EXPECT_TRUE(map->getTilesets()[0]->sourceImage.ends_with("maps/tiles.png")) << "image layers have no say in this";
  // The size of the picture is put in by hand, as no picture has been loaded here. 128 / 32 gives
  // 4 columns; tile 6 in a set that starts at 1 has index 5, which is column 1, row 1, hence (32,
  // 32). The flag must be taken off before this is reckoned.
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

TEST_F(TMXMapInfoTest, APropertyOfSeveralLinesIsItsElementsText) {
  // The first string opens the properties element and the second closes it, so they have to be
  // used together and in this order.
  const std::string lines = "<properties><property name='sign'>Beware\n of &lt;trolls&gt;</property>",
                    fields =
                        "<property name='size' type='class'>\n <properties><property name='w' value='3'/>"
                        "</properties></property><property name='none'/></properties>";
  TMXMapInfo* map = read(lines + fields + "<tileset><tile id='2'>" + lines + fields +
                         "</tile></tileset><layer width='1' height='1'>" + lines + fields +
                         "<data encoding='base64'>AQAAAA==</data></layer><objectgroup>" + lines + fields + "<object>" +
                         lines + fields + "</object></objectgroup>");
  const TMXObjectGroup* group = map->getObjectGroups()[0];
  // The same properties stand in the map, a tile, a layer, an object group and an object, and each
  // owner must get its own. A property of a class type has no value itself, and the fields inside
  // it land beside it in the same owner.
  for (const ValueMap& properties :
       {map->getProperties(), map->getTileProperties().begin()->second.asValueMap(), map->getLayers()[0]->properties,
        group->getProperties(), group->getObjects()[0].asValueMap()}) {
    EXPECT_EQ("Beware\n of <trolls>", properties.at("sign").asString());
    EXPECT_TRUE(properties.at("size").isNull());
    EXPECT_EQ("3", properties.at("w").asString());
    EXPECT_TRUE(properties.at("none").isNull());
  }
  // The text of the properties stood before the data in the same layer and must not get mixed into
  // its tiles.
  EXPECT_EQ(Tiles{1}, map->getLayers()[0]->tiles);
}

TEST_F(TMXMapInfoTest, LayersOfAHiddenGroupAreHidden) {
  // The digits follow the layers in the order of the text: shown, then three inside the hidden
  // group, then two behind it. The third lies in a shown group within the hidden one and stays
  // hidden, so the reader has to remember the outer groups and not just the innermost.
  const std::string layer = "<layer/>", hidden = "<group visible='0'>", shown = "<group>", end = "</group>";
  TMXMapInfo* map = read(shown + layer + hidden + layer + shown + layer + end + layer + end + layer + end + layer);
  std::string visible;
  for (const TMXLayerInfo* each : map->getLayers()) visible += each->visible ? '1' : '0';
  EXPECT_EQ("100011", visible);
}

TEST_F(TMXMapInfoTest, LayerDataFillsExactlyTheLayer) {
  const std::string layer = "<layer name='a' width='2' height='2'>", end = "</layer>";
  const std::string base64 = "<data encoding='base64'", csv = "<data encoding='csv'>";
  struct Case {
    const char* name;
    std::string data;
    Tiles tiles;
  };
  // The layer has 4 cells. Data that is too short leaves the rest at 0 and data that is too long
  // is cut, but data that cannot be understood leaves all four at 0, even where its beginning was
  // readable, as in "1,2,tree,4". 2147483649 is 0x80000001, a tile with a flag, and so still a
  // good number, while 4294967296 is 2 to the power of 32 and no longer fits.
  for (const Case& c : {
           Case{"elements, one too many",
                "<data><tile gid='2147483649'/><tile gid='2'/><tile/><tile gid='4'/><tile gid='5'/></data>",
                {0x80000001, 2, 0, 4}},
           Case{"base64 in lines", base64 + ">\n  AQAAAAIA\n  AAADAAAABAAAAA==\n </data>", {1, 2, 3, 4}},
           Case{"too short", base64 + ">AQAAAAIAAAA=</data>", {1, 2, 0, 0}},
           Case{"too long", base64 + ">AQAAAAIAAAADAAAABAAAAAUAAAA=</data>", {1, 2, 3, 4}},
           Case{"damaged", base64 + " compression='zlib'>AQAAAAIAAAA=</data>", {0, 0, 0, 0}},
           Case{"unknown packing", base64 + " compression='zstd'>AQAAAAIAAAA=</data>", {0, 0, 0, 0}},
           Case{"a list in lines", csv + "\r\n 1, 2147483650,\r\n\t3 ,4\r\n</data>", {1, 0x80000002, 3, 4}},
           Case{"a list too short", csv + "1,2,</data>", {1, 2, 0, 0}},
           Case{"a list too long", csv + "1,2,3,4,5</data>", {1, 2, 3, 4}},
           Case{"a list with a word", csv + "1,2,tree,4</data>", {0, 0, 0, 0}},
           Case{"a list with a hole", csv + "1,,3,4</data>", {0, 0, 0, 0}},
           Case{"a list without a comma", csv + "1,2 3,4</data>", {0, 0, 0, 0}},
           Case{"a list with a number beyond all tiles", csv + "1,2,3,4294967296</data>", {0, 0, 0, 0}},
           Case{"unknown encoding", "<data encoding='hex'>01</data>", {0, 0, 0, 0}},
           Case{"endless map", base64 + "><chunk>AQAAAAIAAAA=</chunk></data>", {0, 0, 0, 0}},
       }) {
    // A plain layer behind it must not suffer from what came before.
    TMXMapInfo* map = read(layer + c.data + end + layer + "<data><tile gid='7'/></data>" + end);
    ASSERT_NE(nullptr, map) << c.name;
    ASSERT_EQ(2, map->getLayers().size()) << c.name;
    EXPECT_EQ(c.tiles, map->getLayers()[0]->tiles) << c.name;
    EXPECT_EQ((Tiles{7, 0, 0, 0}), map->getLayers()[1]->tiles) << c.name;
  }
  // None of these sizes gives cells, yet the layer itself stays in the list. Two negative sides
  // would multiply to 9, so the product alone does not tell a good size, and 1e9 x 1e9 is far more
  // than could be held.
  for (const char* size : {"width='0' height='2'", "width='-3' height='-3'", "width='1e9' height='1e9'", ""})
    EXPECT_TRUE(read(std::string("<layer name='a' ") + size + "><data><tile gid='1'/></data></layer>")
                    ->getLayers()[0]
                    ->tiles.empty())
        << size;
}

TEST_F(TMXMapInfoTest, OnlyLayersWithDataTakeRoomAndAllOfThemShareOneLimit) {
  const std::string layer = "<layer width='3000' height='3000'>", filled = "<data><tile gid='1'/></data></layer>";
  TMXMapInfo* map = read(layer + "</layer>" + layer + "<data/></layer>" + layer + filled + layer + filled);
  // The capacity is compared and not the size, because the memory taken is what counts. One layer
  // has 3000 x 3000 = 9,000,000 cells. The first two have no tiles to store and take nothing, the
  // third gets its room, and the fourth would bring the sum to 18,000,000, which is over the
  // common limit.
  std::vector<std::size_t> room;
  for (TMXLayerInfo* each : map->getLayers()) room.push_back(each->tiles.capacity());
  EXPECT_EQ((std::vector<std::size_t>{0, 0, 9'000'000, 0}), room);
}

TEST_F(TMXMapInfoTest, AGameCanFillALayerWithoutData) {
  // The two kinds of layers are different classes, so the function is generic. A layer read
  // without data has no stored tiles yet, and setting the first one has to make the cells for it.
  const auto fill = [](auto* layer) {
    layer->setTileGID(3, {1, 1});
    EXPECT_EQ(3u, layer->getTileGIDAt({1, 1}));
  };
  const std::string text =
      "<map tilewidth='32' tileheight='32'><tileset firstgid='1' tilewidth='32' tileheight='32'>"
      "<image source='tiles.png'/></tileset><layer name='a' width='2' height='2'/></map>";
  fill(TMXTiledMap::createWithXML(text, "maps")->getLayer("a"));
  fill(experimental::TMXTiledMap::createWithXML(text, "maps")->getLayer("a"));
}

TEST_F(TMXMapInfoTest, WhatWillLookDifferentIsToldOnceAMap) {
  const std::string tileset = "<tileset firstgid='1' tilewidth='32' tileheight='32'>";
  const std::string pictured = tileset + "<image source='tiles.png'/>", layer = "<layer width='1' height='1'";
  const std::string tile = "<tile><image source='tiles.png'/></tile>";
  // Each entry is a piece of a map and a word its message must contain; an empty word means
  // silence. An offset of 0 changes nothing and is not told. 536870913 is tile 1 with bit 29 set,
  // which asks for a turned tile in a map of hexagons.
  const std::pair<std::string, std::string> cases[] = {
      {pictured + "<tileoffset x='0' y='0'/></tileset>" + layer + "><data><tile gid='1'/></data></layer>", ""},
      {pictured + "<tileoffset x='0' y='8'/></tileset>", "tileoffset"},
      {tileset + "<image source='tiles.png' trans='ff00ff'/></tileset>", "trans"},
      {tileset + tile + tile + "</tileset>", "a picture for each tile"},
      {layer + " opacity='0.5'/>", "opacity"},
      {"<objectgroup><object template='a.tx'/><object template='b.tx'/></objectgroup>", "templates"},
      {pictured + "</tileset>" + layer + "><data><tile gid='536870913'/></data></layer>", "turned hexagons"},
      {layer + "><data encoding='csv'><chunk width='1' height='1'>1</chunk><chunk/></data></layer>", "infinite"},
      {pictured +
           "</tileset><tileset firstgid='5' tilewidth='32' tileheight='32'><image source='tiles.png'/></tileset>" +
           "<layer width='2' height='1'><data encoding='csv'>5,1</data></layer>",
       "one tileset"},
  };
  for (const auto& [content, told] : cases) {
    testing::internal::CaptureStdout();
    // The content is put in twice, so a message given for each occurrence would show up as two
    // lines.
    experimental::TMXTiledMap::createWithXML("<map orientation='hexagonal'>" + content + content + "</map>", "maps");
    const std::string said = testing::internal::GetCapturedStdout();
    // The bool counts as 1 or 0 here: one line where something is to be told, none otherwise. An
    // empty word is found in any text, so the next check then passes by itself.
    EXPECT_EQ(!told.empty(), std::ranges::count(said, '\n')) << content << said;
    EXPECT_NE(said.npos, said.find(told)) << content;
  }
}

TEST_F(TMXMapInfoTest, BrokenTextAndListsOfAnotherLengthAreTold) {
  const std::string begin = "<map>\n<layer name='ground' width='2' height='2'><data encoding='csv'>\n";
  const std::string end = "</data></layer>\n</map>", ground = "TMXMapInfo: a map: the layer ground has ";
  const std::pair<std::string, std::string> cases[] = {
      {begin + "1,2,\n3,4,\n" + end, ""},
      {begin + "1,2,\n" + end, ground + "2 tiles in place of 4\n"},
      {begin + "1,2,\n3,4,\n5" + end, ground + "5 tiles in place of 4\n"},
      {"<map><layer name='ground' width='2' height='2'><data encoding='base64'>AQAAAAIAAAA=</data></layer></map>",
       ground + "2 tiles in place of 4\n"},
      {"<map><layer name='ground'><data encoding='csv'>1,2</data></layer></map>",
       "TMXMapInfo: a map: the layer ground cannot be 0 x 0 tiles large\n"},
      {"<map>\n<layer/>\n<layer name=ground/>\n</map>", "TMXMapInfo: the text of a map is damaged in line 3\n"},
  };
  for (const auto& [text, told] : cases) {
    testing::internal::CaptureStdout();
    TMXMapInfo::createWithXML(text, "");
    EXPECT_EQ(told, testing::internal::GetCapturedStdout()) << text;
  }
}

TEST_F(TMXMapInfoTest, PointsBeyondAllNumbersStopAtTheLast) {
  TMXMapInfo* map = read(
      "<objectgroup x='1' y='-1'><object name='far'><polygon "
      "points='2147483647,-99999999999'/></object></objectgroup>");
  // The points lie at or beyond the ends of int already, and the group's offset of (1, -1) leads
  // further out in both directions. A plain sum or conversion would overflow, so the result has to
  // stop at the limits.
  ValueMap point = map->getObjectGroups()[0]->getObject("far")["points"].asValueVector()[0].asValueMap();
  EXPECT_EQ(INT_MAX, point["x"].asInt());
  EXPECT_EQ(INT_MIN, point["y"].asInt());
}

TEST_F(TMXMapInfoTest, ElementsWithoutTheirOwnerAreIgnored) {
  // Here an image and a tile stand outside a tileset, data outside a layer, a polygon and a
  // polyline outside an object. The reader must not reach for the last tileset, layer or object of
  // a list that is empty.
  TMXMapInfo* map = TMXMapInfo::createWithXML(
      "<map><image source='a'/><tile id='1'/><data encoding='base64'>AAAA</data><object x='1'/><polygon points='1,1'/>"
      "<objectgroup><polyline points='1,1'/></objectgroup><property name='late'/></map>",
      "");
  ASSERT_NE(nullptr, map);
  EXPECT_TRUE(map->getObjectGroups()[0]->getObjects().empty());
  EXPECT_TRUE(map->getTileProperties().empty());
  // Text without a map, a map that never closes and a file that does not exist give null, unlike
  // the stray elements above.
  EXPECT_EQ(nullptr, TMXMapInfo::createWithXML("", ""));
  EXPECT_EQ(nullptr, TMXMapInfo::createWithXML("<map>", ""));
  EXPECT_EQ(nullptr, TMXMapInfo::create("maps/missing.tmx"));
}

TEST_F(TMXMapInfoTest, ATilesetFileThatNamesItselfEnds) {
  // Following the reference again and again would never come to an end. The reader has to give up
  // on the tileset and still return the map.
  TMXMapInfo* map = TMXMapInfo::create("maps/sets/circle.tmx");
  ASSERT_NE(nullptr, map);
  EXPECT_TRUE(map->getTilesets().empty());
}

TEST_F(TMXMapInfoTest, DamagedMapsAreMapsOrNothing) {
  const Data file = FileUtils::getInstance()->getDataFromFile("maps/orthogonal.tmx");
  int maps = 0;
  // The function is called for each damaged copy. Those that still make a map are also drawn for a
  // frame, since damage may show only there; null is a fair answer too. After 200 maps the
  // remaining calls return at once.
  damage({file.getBytes(), file.getBytes() + file.getSize()}, [&](const std::vector<std::uint8_t>& bytes) {
    if (maps == 200) return;  // each has pictures to load
    Node* map = TMXTiledMap::createWithXML(std::string(bytes.begin(), bytes.end()), "maps");
    if (!map) return;
    ++maps;
    scene->addChild(map);
    frame();
    map->removeFromParent();
  });
  // Fewer than 200 would mean that nearly all copies were refused and little was tested behind the
  // reader.
  EXPECT_EQ(200, maps);
}
