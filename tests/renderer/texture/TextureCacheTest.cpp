#include "engine/renderer/texture/TextureCache.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/director/Director.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "tests/renderer/image/samples.h"
#include "tests/support/EngineTest.h"

using engine::RefPtr;
using engine::Texture2D;
using samples::Bytes;

class TextureCacheTest : public EngineTest {
 protected:
  TextureCacheTest() : folder(std::filesystem::temp_directory_path() / "textures-XXXXXX") {
    mkdtemp(folder.data());
    folder += '/';
    engine::FileUtils::getInstance()->addSearchPath(folder);
    cache = director->getTextureCache();
    write("red.png", 2);
    write("wide.png", 7);
    std::ofstream(folder + "broken.png") << "\x89PNG\r\n\x1A\nand no more";
  }
  ~TextureCacheTest() override { std::filesystem::remove_all(folder); }

  void write(const char* name, int width) {
    Bytes file = samples::png({width, 1, 8, samples::RGB, Bytes(std::size_t(3 * width), 200)});
    std::ofstream(folder + name, std::ios::binary)
        .write(reinterpret_cast<char*>(file.data()), std::streamsize(file.size()));
  }

  // Frames until so many answers have come; the loader has a clock of its own.
  void waitFor(std::size_t count) {
    for (int i = 0; answers.size() < count && i < 5000; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      frame();
    }
    ASSERT_EQ(answers.size(), count);
  }
  engine::TextureCache::Callback answer = [this](Texture2D* texture) { answers.push_back(texture); };

  std::string folder;
  engine::TextureCache* cache;
  std::vector<Texture2D*> answers;
};

TEST_F(TextureCacheTest, OneFileIsOneTextureUnderAllItsNames) {
  Texture2D* texture = cache->addImage("red.png");
  ASSERT_TRUE(texture);
  EXPECT_EQ(cache->addImage(folder + "red.png"), texture);
  EXPECT_EQ(cache->getTextureForKey("red.png"), texture);
  EXPECT_EQ(texture->getReferenceCount(), 1u);
  EXPECT_FALSE(cache->addImage("missing.png"));
  EXPECT_FALSE(cache->addImage("broken.png"));
  EXPECT_FALSE(cache->addImage(""));
  EXPECT_FALSE(cache->addImage(nullptr, "nothing"));
  cache->removeTextureForKey("red.png");
  EXPECT_FALSE(cache->getTextureForKey("red.png"));
}

TEST_F(TextureCacheTest, AnImageIsKeptUnderAnyKeyAndReported) {
  auto image = RefPtr<engine::Image>::adopt(new engine::Image);
  Bytes pixels(256 * 256 * 4);
  image->initWithRawData(pixels.data(), std::ptrdiff_t(pixels.size()), 256, 256);
  Texture2D* texture = cache->addImage(image, "/made here");
  ASSERT_TRUE(texture);
  EXPECT_EQ(cache->addImage(image, "/made here"), texture);
  EXPECT_EQ(cache->getTextureForKey("/made here"), texture);
  std::string info = cache->getCachedTextureInfo();
  EXPECT_NE(info.find("\"/made here\" rc=1 id="), std::string::npos);
  EXPECT_NE(info.find(" 256 x 256 @ 32 bpp => 256 KB\n"), std::string::npos);
}

TEST_F(TextureCacheTest, UnusedTexturesGoAndUsedOnesStay) {
  RefPtr<Texture2D> used = cache->addImage("red.png");
  cache->addImage("wide.png");
  cache->removeUnusedTextures();
  EXPECT_EQ(cache->getTextureForKey("red.png"), used);
  EXPECT_FALSE(cache->getTextureForKey("wide.png"));
  cache->removeTexture(used);
  EXPECT_FALSE(cache->getTextureForKey("red.png"));
}

TEST_F(TextureCacheTest, ReloadingKeepsTheTextureAndChangesItsPixels) {
  Texture2D* texture = cache->addImage("red.png");
  write("red.png", 5);
  EXPECT_TRUE(cache->reloadTexture("red.png"));
  EXPECT_EQ(texture->getPixelsWide(), 5);
  std::filesystem::remove(folder + "red.png");
  EXPECT_FALSE(cache->reloadTexture("red.png"));
  EXPECT_EQ(texture->getPixelsWide(), 5);
}

TEST_F(TextureCacheTest, EveryRequestIsAnsweredInOrderOneAFrame) {
  for (const char* name : {"red.png", "broken.png", "red.png", "missing.png", "wide.png"})
    cache->addImageAsync(name, answer);
  EXPECT_TRUE(answers.empty());
  std::size_t before = 0;
  for (int i = 0; before < 5 && i < 5000; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    frame();
    EXPECT_LE(answers.size(), before + 1);
    before = answers.size();
  }
  ASSERT_EQ(answers.size(), 5u);
  EXPECT_EQ(answers, (std::vector<Texture2D*>{cache->getTextureForKey("red.png"), nullptr, answers[0], nullptr,
                                              cache->getTextureForKey("wide.png")}));
  EXPECT_TRUE(answers[0]);
  cache->addImageAsync("red.png", answer);  // there already
  EXPECT_EQ(answers.size(), 6u);
}

TEST_F(TextureCacheTest, WhoIsUnboundIsNotCalledThoughTheFileLoads) {
  int calls = 0;
  cache->addImageAsync("red.png", [&](Texture2D*) { ++calls; });
  cache->addImageAsync("red.png", [&](Texture2D*) { ++calls; });
  cache->unbindImageAsync("red.png");
  cache->addImageAsync("wide.png", answer);
  waitFor(1);
  EXPECT_EQ(calls, 0);
  EXPECT_TRUE(cache->getTextureForKey("red.png"));
}

TEST_F(TextureCacheTest, AfterItsEndTheLoaderStartsAgain) {
  for (int i = 0; i < 20; ++i) {
    cache->addImageAsync("red.png", answer);
    cache->waitForQuit();
  }
  frame();
  EXPECT_TRUE(answers.empty());
  cache->addImageAsync("wide.png", answer);
  waitFor(1);
  EXPECT_TRUE(answers[0]);
}
