#include "engine/scene/sprite/SpriteFrameCache.h"

#include <filesystem>
#include <fstream>

#include "engine/director/Director.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/Animation.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "kit/imagefile.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

std::string list(const std::string& body) {
  return R"(<?xml version="1.0" encoding="UTF-8"?><plist version="1.0"><dict>)" + body + "</dict></plist>";
}

std::string sheet(int format, const std::string& frames) {
  return list("<key>metadata</key><dict><key>format</key><integer>" + std::to_string(format) +
              "</integer></dict><key>frames</key><dict>" + frames + "</dict>");
}

std::string text(const std::string& key, const std::string& value) {
  return "<key>" + key + "</key><string>" + value + "</string>";
}

std::string number(const std::string& key, int value) {
  return "<key>" + key + "</key><integer>" + std::to_string(value) + "</integer>";
}

std::string entry(const std::string& name, const std::string& body) {
  return "<key>" + name + "</key><dict>" + body + "</dict>";
}

const std::string plainFrame = text("frame", "{{1,2},{3,4}}") + text("offset", "{5,6}") + text("sourceSize", "{7,8}");

}  // namespace

class SpriteFrameCacheTest : public EngineTest {
 protected:
  SpriteFrameCacheTest() : folder(std::filesystem::temp_directory_path() / "sheets-XXXXXX") {
    EXPECT_TRUE(mkdtemp(folder.data()));
    texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(nullptr, 0, PixelFormat::RGBA8888, 64, 64);
  }
  ~SpriteFrameCacheTest() override {
    std::filesystem::remove_all(folder);
    texture = nullptr;
  }
  std::string write(const std::string& name, const std::string& content) {
    std::ofstream(folder + "/" + name) << content;
    return folder + "/" + name;
  }
  void writePicture(const std::string& name) {
    std::vector<unsigned char> pixels(16 * 16 * 4, 255);
    ASSERT_TRUE(kit::writePng(folder + "/" + name, pixels.data(), 16, 16, 4));
  }

  std::string folder;
  RefPtr<Texture2D> texture;
  SpriteFrameCache* cache = SpriteFrameCache::getInstance();
};

TEST_F(SpriteFrameCacheTest, ReadsAllFormatsOfSheets) {
  struct {
    int format;
    std::string frame;
    Rect rect;
    bool rotated;
  } cases[] = {
      {0,
       number("x", 1) + number("y", 2) + number("width", 3) + number("height", 4) + number("offsetX", 5) +
           number("offsetY", 6) + number("originalWidth", -7) + number("originalHeight", 8),
       {1, 2, 3, 4},
       false},
      {1, plainFrame + "<key>rotated</key><true/>", {1, 2, 3, 4}, false},
      {2, plainFrame + "<key>rotated</key><true/>", {1, 2, 3, 4}, true},
      {3,
       text("textureRect", "{{1,2},{99,99}}") + text("spriteSize", "{3,4}") + text("spriteOffset", "{5,6}") +
           text("spriteSourceSize", "{7,8}") +
           "<key>textureRotated</key><true/><key>aliases</key><array><string>other</string></array>",
       {1, 2, 3, 4},
       true},
  };
  for (auto& [format, body, rect, rotated] : cases) {
    SCOPED_TRACE(format);
    cache->removeSpriteFrames();
    cache->addSpriteFramesWithFileContent(sheet(format, entry("hero", body)), texture);
    SpriteFrame* frame = cache->getSpriteFrameByName("hero");
    ASSERT_TRUE(frame);
    EXPECT_EQ(rect, frame->getRectInPixels());
    EXPECT_EQ(rotated, frame->isRotated());
    EXPECT_EQ(Vec2(5, 6), frame->getOffsetInPixels());
    EXPECT_EQ(Size(7, 8), frame->getOriginalSizeInPixels());
    EXPECT_EQ(format == 3 ? frame : nullptr, cache->getSpriteFrameByName("other"));
  }
  cache->removeSpriteFrameByName("other");
  EXPECT_EQ(nullptr, cache->getSpriteFrameByName("hero"));
  cache->addSpriteFramesWithFileContent(sheet(2, entry("other", plainFrame)), texture);
  EXPECT_TRUE(cache->getSpriteFrameByName("other"));
}

TEST_F(SpriteFrameCacheTest, ABrokenEntryLeavesTheOthers) {
  for (const std::string& content : {std::string("nonsense"), list(""), list(text("frames", "x")),
                                     list(text("metadata", "x")), sheet(9, entry("a", plainFrame))})
    cache->addSpriteFramesWithFileContent(content, texture);
  cache->addSpriteFramesWithFileContent(sheet(3, text("a", "x") + entry("b", text("aliases", "x"))), texture);
  EXPECT_EQ(nullptr, cache->getSpriteFrameByName("a"));
  EXPECT_TRUE(cache->getSpriteFrameByName("b"));
}

TEST_F(SpriteFrameCacheTest, ASheetLoadsOnceItIsThereAndFindsItsPicture) {
  std::string plist = folder + "/sheet.plist";
  cache->addSpriteFramesWithFile(plist);  // not downloaded yet
  EXPECT_EQ(nullptr, cache->getSpriteFrameByName("hero"));

  FileUtils::getInstance()->purgeCachedEntries();
  write("sheet.plist", sheet(2, entry("hero", plainFrame)));
  writePicture("sheet.png");
  cache->addSpriteFramesWithFile(plist);
  SpriteFrame* frame = cache->getSpriteFrameByName("hero");
  ASSERT_TRUE(frame);
  EXPECT_EQ(16, frame->getTexture()->getPixelsWide());
  ASSERT_TRUE(Sprite::createWithSpriteFrameName("hero"));

  RefPtr<SpriteFrame> kept(frame);
  cache->removeUnusedSpriteFrames();
  EXPECT_EQ(frame, cache->getSpriteFrameByName("hero"));
  cache->removeSpriteFramesFromFile(plist);
  EXPECT_EQ(nullptr, cache->getSpriteFrameByName("hero"));
  cache->addSpriteFramesWithFile(plist);
  EXPECT_TRUE(cache->getSpriteFrameByName("hero"));
  cache->removeSpriteFramesFromTexture(kept->getTexture());
  EXPECT_EQ(nullptr, cache->getSpriteFrameByName("hero"));
}

TEST_F(SpriteFrameCacheTest, AFrameStaysAsLongAsALoadedSheetListsIt) {
  const std::string first = write("first.plist", sheet(2, entry("both", plainFrame) + entry("own", plainFrame))),
                    second = write("second.plist", sheet(2, entry("both", plainFrame)));
  FileUtils::getInstance()->addSearchPath(folder);
  for (const std::string& name : {first, second, std::string("second.plist")})
    cache->addSpriteFramesWithFile(name, texture);
  RefPtr<SpriteFrame> both(cache->getSpriteFrameByName("both"));
  cache->removeSpriteFramesFromFile(first);
  EXPECT_EQ(both, cache->getSpriteFrameByName("both"));
  EXPECT_EQ(nullptr, cache->getSpriteFrameByName("own"));
  cache->removeSpriteFramesFromFile(second);
  EXPECT_EQ(nullptr, cache->getSpriteFrameByName("both"));
}

TEST_F(SpriteFrameCacheTest, AFrameThatWasRemovedKeepsNoOtherSheetsFrameOfItsName) {
  const std::string content = sheet(2, entry("back", plainFrame)), first = write("first.plist", content),
                    second = write("second.plist", content);
  const std::function<void()> removals[] = {
      [&] { cache->removeUnusedSpriteFrames(); },
      [&] { cache->removeSpriteFrameByName("back"); },
      [&] { cache->removeSpriteFramesFromFileContent(content); },
      [&] { cache->removeSpriteFramesFromTexture(texture); },
  };
  for (const auto& remove : removals) {
    cache->removeSpriteFrames();
    cache->addSpriteFramesWithFile(first, texture);
    frame();
    remove();
    cache->addSpriteFramesWithFile(second, texture);
    cache->removeSpriteFramesFromFile(second);
    EXPECT_EQ(nullptr, cache->getSpriteFrameByName("back"));
  }
}

TEST_F(SpriteFrameCacheTest, ASheetThatHasLostFramesCanBeLoadedAgain) {
  const std::string content = sheet(2, entry("a", plainFrame) + entry("b", plainFrame) + text("broken", "x")),
                    plist = write("sheet.plist", content);
  const std::function<void()> removals[] = {
      [&] { cache->removeSpriteFrameByName("a"); },
      [&] { cache->removeUnusedSpriteFrames(); },
      [&] { cache->removeSpriteFramesFromFileContent(content); },
      [&] { cache->removeSpriteFramesFromTexture(texture); },
      [&] { cache->removeSpriteFrames(); },
  };
  for (const auto& remove : removals) {
    cache->addSpriteFramesWithFile(plist, texture);
    EXPECT_TRUE(cache->getSpriteFrameByName("a"));
    frame();  // then only the cache holds them
    remove();
    EXPECT_EQ(nullptr, cache->getSpriteFrameByName("a"));
  }
}

TEST_F(SpriteFrameCacheTest, FramesKeepPointsAndPixels) {
  director->setContentScaleFactor(2);
  auto* frame = SpriteFrame::createWithTexture(texture, {0, 0, 64, 32}, true, {2, 4}, {80, 60});
  EXPECT_EQ(Rect(0, 0, 32, 16), frame->getRect());
  EXPECT_EQ(Vec2(1, 2), frame->getOffset());
  EXPECT_EQ(Size(40, 30), frame->getOriginalSize());
  frame->setRect({1, 1, 2, 2});
  EXPECT_EQ(Rect(2, 2, 4, 4), frame->getRectInPixels());
  auto* copy = frame->clone();
  EXPECT_EQ(texture, copy->getTexture());
  EXPECT_EQ(frame->getRect(), copy->getRect());
  EXPECT_TRUE(copy->isRotated());
  EXPECT_EQ(Rect(2, 0, 8, 8), SpriteFrame::create("x.png", {1, 0, 4, 4})->getRectInPixels());
  EXPECT_EQ(nullptr, SpriteFrame::create("missing.png", {1, 0, 4, 4})->getTexture());
  director->setContentScaleFactor(1);
}

// ---- Animations ----

TEST_F(SpriteFrameCacheTest, AnimationsLastAsLongAsTheirFrames) {
  auto* frame = SpriteFrame::createWithTexture(texture, {0, 0, 1, 1});
  auto* simple = Animation::createWithSpriteFrames({frame, frame, frame}, 0.1f);
  EXPECT_NEAR(0.3, simple->getDuration(), 1e-6);
  Vector<AnimationFrame*> frames;
  for (float units : {1.f, 2.f, 3.f}) frames.pushBack(AnimationFrame::create(frame, units, {}));
  auto* animation = Animation::create(frames, 0.5f, 2);
  EXPECT_EQ(3, animation->getDuration());
  animation->addSpriteFrame(frame);
  animation->addSpriteFrame(nullptr);
  animation->addSpriteFrameWithFile("missing.png");
  EXPECT_EQ(7, animation->getTotalDelayUnits());
  EXPECT_EQ(animation->getFrames()[2], animation->clone()->getFrames()[2]);
}

TEST_F(SpriteFrameCacheTest, ReadsAnimationListsWithTheirSheets) {
  write("sheet.plist", sheet(2, entry("a", plainFrame) + entry("b", plainFrame)));
  writePicture("sheet.png");
  std::string sheets = "<key>spritesheets</key><array><string>sheet.plist</string></array>";
  std::string names = "<key>frames</key><array><string>a</string><string>missing</string><string>b</string></array>";
  std::string details = "<key>frames</key><array><dict>" + text("spriteframe", "a") + number("delayUnits", 3) +
                        "<key>notification</key><dict>" + number("power", 7) +
                        "</dict></dict><dict/><string>x</string></array>";
  auto* animations = AnimationCache::getInstance();
  animations->addAnimationsWithFile(write(
      "one.plist", list(entry("properties", number("format", 1) + sheets) +
                        entry("animations", entry("walk", names + number("delay", 2)) +
                                                entry("none", "<key>frames</key><array><string>x</string></array>") +
                                                text("broken", "x")))));
  ASSERT_TRUE(animations->getAnimation("walk"));
  EXPECT_EQ(4, animations->getAnimation("walk")->getDuration());
  EXPECT_EQ(nullptr, animations->getAnimation("none"));
  EXPECT_EQ(nullptr, animations->getAnimation("broken"));

  animations->addAnimationsWithFile(write(
      "two.plist", list(entry("properties", number("format", 2)) +
                        entry("animations", entry("jump", details + number("delayPerUnit", 2) + number("loops", 0)) +
                                                entry("run", details)))));
  Animation* jump = animations->getAnimation("jump");
  ASSERT_TRUE(jump);
  EXPECT_EQ(6, jump->getDuration());
  EXPECT_EQ(0u, jump->getLoops());
  EXPECT_EQ(1u, animations->getAnimation("run")->getLoops());
  EXPECT_EQ(7, jump->getFrames()[0]->getUserInfo().at("power").asInt());

  auto* sprite = Sprite::create();
  sprite->setDisplayFrameWithAnimationName("jump", 0);
  EXPECT_EQ(Rect(1, 2, 3, 4), sprite->getTextureRect());
  animations->removeAnimation("");
  animations->removeAnimation("jump");
  EXPECT_EQ(nullptr, animations->getAnimation("jump"));
}
