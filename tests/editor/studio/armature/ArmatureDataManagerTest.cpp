#include <thread>

#include "engine/director/Director.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "tests/editor/studio/armature/Figures.h"

using namespace engine;
using namespace std::string_literals;
using namespace studio;

class ArmatureDataManagerTest : public Figures {
 protected:
  ArmatureDataManagerTest() {
    for (std::string name : {"a", "b", "c"})
      write(name + ".json",
            document(name, bone("arm", "red"), movement("go", 1, track("arm")), R"(,"texture_data":[{"name":"red"}])"));
    run(R"(manager = ccs.ArmatureDataManager:getInstance()
           heard = {}
           function hear(part) heard[#heard + 1] = string.format('%.2f', part) end)");
  }
  std::string waitForNotices(int count) {
    for (int tries = 0; tries < 20000 && std::stoi(run("return #heard")) < count; ++tries) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      frame();
    }
    return run("return table.concat(heard, ' ')");
  }
  static SpriteFrame* red() { return SpriteFrameCache::getInstance()->getSpriteFrameByName("red.png"); }
};

TEST_F(ArmatureDataManagerTest, APathIsReadOnceUntilItIsRemoved) {
  manager()->addArmatureFileInfo("a.json");
  write("a.json", document("other", "", ""));
  manager()->addArmatureFileInfo("a.json");
  EXPECT_FALSE(manager()->getArmatureData("other"));
  manager()->removeArmatureFileInfo("a.json");
  EXPECT_FALSE(manager()->getArmatureData("a") || manager()->getAnimationData("a") || red());
  manager()->addArmatureFileInfo("a.json");
  EXPECT_EQ("other ccs.ArmatureData",
            run("local name, data = next(manager:getArmatureDatas()) return name, tolua.type(data)"));
}

TEST_F(ArmatureDataManagerTest, WhatTwoFilesListStaysUntilBothAreRemoved) {
  manager()->addArmatureFileInfo("a.json");
  manager()->addArmatureFileInfo("b.json");
  manager()->removeArmatureFileInfo("a.json");
  EXPECT_TRUE(red() && manager()->getTextureData("red"));
  manager()->removeArmatureFileInfo("b.json");
  EXPECT_FALSE(red() || manager()->getTextureData("red"));
}

TEST_F(ArmatureDataManagerTest, AFilesOwnRecordsAndFramesOutliveAnotherFilesOfTheSameNames) {
  for (const char* suffix : {".png", ".plist"})
    std::filesystem::copy(folder + "/squares" + suffix, folder + "/more" + suffix);
  std::string other =
      document("a", bone("leg", "red"), movement("sit", 1, track("leg")), R"(,"texture_data":[{"name":"red"}])");
  write("other.json", other.replace(other.find("squares"), 7, "more"));
  for (const auto& [removed, kept, itsBone, itsMovement] :
       {std::array{"a.json", "other.json", "leg", "sit"}, {"other.json", "a.json", "arm", "go"}}) {
    manager()->addArmatureFileInfo("a.json");
    manager()->addArmatureFileInfo("other.json");
    manager()->removeArmatureFileInfo(removed);
    ASSERT_TRUE(manager()->getArmatureData("a") && manager()->getAnimationData("a")) << removed;
    EXPECT_TRUE(manager()->getArmatureData("a")->getBoneData(itsBone)) << removed;
    EXPECT_TRUE(manager()->getAnimationData("a")->getMovement(itsMovement)) << removed;
    EXPECT_TRUE(red() && manager()->getTextureData("red")) << removed;
    manager()->removeArmatureFileInfo(kept);
    EXPECT_FALSE(manager()->getArmatureData("a") || manager()->getTextureData("red") || red()) << removed;
  }
}

TEST_F(ArmatureDataManagerTest, ARecordThatIsRemovedByItsNameIsReleased) {
  manager()->addArmatureFileInfo("a.json");
  const WeakPtr<ArmatureData> armature = manager()->getArmatureData("a");
  manager()->removeArmatureData("a");
  EXPECT_FALSE(armature);
}

TEST_F(ArmatureDataManagerTest, FramesCountAsUsedUntilTheManagerEnds) {
  manager()->addArmatureFileInfo("a.json");
  frame();
  SpriteFrameCache::getInstance()->removeUnusedSpriteFrames();
  EXPECT_TRUE(red());
  ArmatureDataManager::destroyInstance();
  SpriteFrameCache::getInstance()->removeUnusedSpriteFrames();
  EXPECT_FALSE(red());
}

TEST_F(ArmatureDataManagerTest, ANamedSheetTakesThePlaceOfTheListedOnes) {
  manager()->addArmatureFileInfo("other.png", "other.plist", "a.json");
  EXPECT_TRUE(manager()->getArmatureData("a"));
  EXPECT_FALSE(red() || manager()->isAutoLoadSpriteFile());
}

TEST_F(ArmatureDataManagerTest, FilesOfTheLoaderThreadArriveInOrderEachWithItsNotice) {
  run(R"(for _, name in ipairs {'a', 'missing', 'b'} do
           manager:addArmatureFileInfoAsync(name .. '.json', function(part)
             hear(part)
             heard[#heard] = heard[#heard] .. (manager:getArmatureData('b') and '+' or '-')
           end)
         end
         manager:addArmatureFileInfoAsync('a.json', hear))");
  EXPECT_FALSE(manager()->getArmatureData("a"));
  EXPECT_EQ("0.00 0.33- 0.67- 1.00+", waitForNotices(4));
  EXPECT_TRUE(red());

  scripts.takeLog();
  run(R"(heard = {}
         manager:addArmatureFileInfoAsync('a.json', hear)
         manager:addArmatureFileInfoAsync('squares.png', 'squares.plist', 'b.json', nil)
         manager:addArmatureFileInfoAsync('squares.png', 'squares.plist', 'c.json', hear)
         manager:addArmatureFileInfoAsync('a.json', hear))");
  EXPECT_EQ("1.00 0.00 1.00", waitForNotices(3)) << "the last one alone tells that all are there";
  EXPECT_TRUE(manager()->getArmatureData("c"));
  EXPECT_EQ("", scripts.takeLog()) << "a file that is loaded ahead needs no callback";
}

TEST_F(ArmatureDataManagerTest, XmlMayAnimateTheArmatureOfAFileQueuedBeforeIt) {
  write("more.xml", R"(<s><animations><animation name="a"><mov name="jump"><b name="arm"><f/></b></mov></animation>
                       </animations></s>)");
  for (bool atOnce : {false, true}) {
    run("heard = {} manager:addArmatureFileInfoAsync('a.json', hear) "
        "manager:addArmatureFileInfoAsync('more.xml', hear)");
    if (atOnce)
      manager()->addArmatureFileInfo("more.xml");
    else
      waitForNotices(2);
    EXPECT_EQ("true", run("return manager:getAnimationData('a'):getMovement('jump'):getMovementBoneData('arm') ~= nil"))
        << atOnce;
    waitForNotices(2);
    for (const char* file : {"a.json", "more.xml"}) manager()->removeArmatureFileInfo(file);
  }
}

TEST_F(ArmatureDataManagerTest, AFileThatIsUnderWayIsThereWhenALevelNeedsItAtOnce) {
  for (const char* sheet : {"", "'squares.png', 'squares.plist', "}) {
    run("heard = {} for _, name in ipairs {'a', 'b'} do manager:addArmatureFileInfoAsync("s + sheet +
        "name .. '.json', hear) end");
    manager()->addArmatureFileInfo("b.json");
    const RefPtr<ArmatureData> figure = manager()->getArmatureData("b");
    EXPECT_TRUE(figure && red()) << sheet;
    EXPECT_EQ("0.50 1.00", waitForNotices(2)) << sheet;
    EXPECT_EQ(figure, manager()->getArmatureData("b")) << sheet << "what the loader thread brings comes too late";
    for (const char* file : {"a.json", "b.json"}) manager()->removeArmatureFileInfo(file);
    EXPECT_FALSE(manager()->getArmatureData("b") || red()) << sheet;
  }
}

TEST_F(ArmatureDataManagerTest, AFileThatIsRemovedOnItsWayBringsNothingIn) {
  run("manager:addArmatureFileInfoAsync('a.json', hear) manager:removeArmatureFileInfo('a.json')");
  EXPECT_EQ("1.00", waitForNotices(1));
  EXPECT_FALSE(manager()->getArmatureData("a") || red());
}

TEST_F(ArmatureDataManagerTest, TheManagerMayEndWhileFilesLoad) {
  run(R"(manager:addArmatureFileInfoAsync('a.json', function(part)
           hear(part)
           ccs.ArmatureDataManager:destroyInstance()
         end)
         manager:addArmatureFileInfoAsync('b.json', hear))");
  waitForNotices(1);
  frames(3);
  EXPECT_EQ("0.50", waitForNotices(1));
  EXPECT_TRUE(manager()->getArmatureDatas().empty());
}

class ArmatureQuitTest : public EngineTest {};

TEST_F(ArmatureQuitTest, TheGameMayQuitWhileFilesLoad) {
  for (int i = 0; i < 20; ++i)
    ArmatureDataManager::getInstance()->addArmatureFileInfoAsync(std::to_string(i) + ".json", scene, &Node::update);
  director->end();
  frame();
  EXPECT_FALSE(ArmatureDataManager::hasInstance());
}
