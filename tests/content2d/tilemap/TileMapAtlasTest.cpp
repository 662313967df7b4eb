/*
 * Checks maps whose cells are the pixels of a small TGA picture, with the red part of a pixel as
 * the number of its tile. Each test map is written to a temporary file, loaded, drawn and compared
 * by colour, then changed and drawn again. The file's name holds the process number, so test runs
 * side by side do not overwrite each other's.
 */
#include "engine/content2d/tilemap/TileMapAtlas.h"

#include <filesystem>
#include <fstream>

#include "engine/scene/core/Scene.h"
#include "tests/renderer/image/samples.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class TileMapAtlasTest : public EngineTest {
 protected:
  ~TileMapAtlasTest() override { std::filesystem::remove(path); }
  TileMapAtlas* map(int depth) {  // 3 x 2 cells: tile 5 at (1, 0), tile 2 at (0, 1)
    samples::Bytes pixels;
    for (int red : {0, 5, 0, 2, 0, 0}) {
      for (int byte : {9, 9, red}) pixels.push_back(std::uint8_t(byte));  // blue, green, red
      if (depth == 32) pixels.push_back(255);
    }
    // One byte for each of the 3 x 2 pixels makes a grey picture, which has no red part and is
    // refused.
    if (depth == 8) pixels.resize(6);
    samples::Bytes file = samples::tga({depth == 8 ? 3 : 2, depth, 3, 2, pixels});
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<char*>(file.data()), std::streamsize(file.size()));
    return TileMapAtlas::create("maps/tiles.png", path, 32, 32);
  }

  std::string path = std::filesystem::temp_directory_path() / ("map" + std::to_string(getpid()) + ".tga");
};

TEST_F(TileMapAtlasTest, RedPixelsAreTilesFromTheLowestRowUp) {
  for (int depth : {24, 32}) {
    TileMapAtlas* atlas = map(depth);
    ASSERT_NE(nullptr, atlas) << depth;
    scene->addChild(atlas);
    EXPECT_EQ(Size(96, 64), atlas->getContentSize());
    // The file stores blue first, the colour read back has red first.
    EXPECT_EQ(Color3B(5, 9, 9), atlas->getTileAt({1, 0}));
    frame();
    EXPECT_COLOR(Color4B(200, 60, 200, 255), pixel(32 + 26, 10)) << "tiles are counted from 0";
    EXPECT_COLOR(Color4B(50, 90, 220, 255), pixel(26, 32 + 10));
    EXPECT_COLOR(Color4B::BLACK, pixel(26, 10));

    atlas->setTile({1, 0, 0}, {1, 0});
    atlas->setTile({1, 0, 0}, {0, 0});  // empty cells stay so
    // The map ends at column 2 and row 1, so this has to be ignored.
    atlas->setTile({1, 0, 0}, {3, 7});
    frame();
    EXPECT_COLOR(Color4B(40, 180, 60, 255), pixel(32 + 26, 10));
    EXPECT_COLOR(Color4B::BLACK, pixel(26, 10));
    atlas->releaseMap();
    // Once the map is released there are no cells to change, and reading one gives 0 for all
    // parts.
    atlas->setTile({3, 0, 0}, {1, 0});
    EXPECT_EQ(Color3B(), atlas->getTileAt({1, 0}));
    atlas->removeFromParent();
  }
  EXPECT_EQ(nullptr, map(8));
  EXPECT_EQ(nullptr, TileMapAtlas::create("maps/tiles.png", "missing.tga", 32, 32));
}
