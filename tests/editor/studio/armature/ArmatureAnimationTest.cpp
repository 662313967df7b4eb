#include "tests/editor/studio/armature/Figures.h"

using namespace engine;
using namespace studio;

class ArmatureAnimationTest : public Figures {
 protected:
  // One bone, "arm", with three displays.
  void use(Text movements) {
    if (hero) hero->removeFromParent();
    hero = figure(boneShowing("arm", display("red") + "," + display("green") + "," + display("blue"), R"(,"y":7)"),
                  movements);
    player = hero->getAnimation();
    player->setFrameEventCallFunc([this](Bone*, Text name, int, int) { heard += name + " "; });
    player->setMovementEventCallFunc([this](Armature*, MovementEventType type, Text name) {
      const char* words[] = {"start:", "complete:", "loop:"};
      heard += words[int(type)] + name + " ";
    });
  }
  static std::string moving(Text name, int duration, Text keys, Text more = "") {
    return movement(name, duration, track("arm", keys), more);
  }
  void step(int count, float frames = 1) {
    while (count--) hero->update(frames / 60);
  }
  Bone* arm() { return hero->getBone("arm"); }
  float x() { return arm()->getWorldInfo()->x; }
  std::string takeEvents() { return std::exchange(heard, ""); }

  Armature* hero = nullptr;
  ArmatureAnimation* player = nullptr;
  std::string heard;
};

TEST_F(ArmatureAnimationTest, HalfWayABoneStandsWhereItsCurveSays) {
  const struct {
    std::string key, ofMovement;
    float x;
  } cases[] = {
      {"", "", 50},
      {R"(,"twE":4)", "", 25},
      {"", R"(,"twE":4)", 25},
      {R"(,"twE":-1,"twEP":[0,0,0,1,1,1,1,1])", "", 87.5f},
      {R"(,"twE":-1,"twEP":[0,0,0,1])", "", 50},
      {R"(,"twE":10000)", "", 0},
      {R"(,"tweenFrame":false)", "", 0},
      {R"(,"dI":-1)", "", 100},
      {"", R"(,"sc":0.5)", 25},
  };
  for (const auto& each : cases) {
    use(moving("go", 11, R"({"fi":0)" + each.key + R"(},{"fi":10,"x":100})", R"(,"drTW":10)" + each.ofMovement));
    player->play("go");
    step(5);
    EXPECT_NEAR(each.x, x(), 1e-3) << each.key << each.ofMovement;
  }
}

TEST_F(ArmatureAnimationTest, ColoursStopAtTheirRangeWhenACurveLeadsBeyond) {
  use(moving("go", 11, R"({"fi":0,"twE":26,"color":{"a":0,"r":255}},{"fi":10,"color":{"a":255,"r":0}})"));
  player->play("go");
  step(5);
  EXPECT_EQ(255, arm()->getDisplayRenderNode()->getOpacity());
  EXPECT_EQ(0, arm()->getDisplayRenderNode()->getColor().r);
}

TEST_F(ArmatureAnimationTest, ABlendStartsFromThePoseAndFollowsAQuarterSine) {
  for (std::string keys : {R"({"fi":0,"x":120},{"fi":10,"x":120})", R"({"fi":0,"x":120})"}) {
    use(moving("stand", 11, R"({"fi":0,"x":20})") + "," + moving("go", 11, keys, R"(,"to":10)"));
    player->play("stand");
    step(3);
    player->play("go");
    const BaseData* pose = arm()->getWorldInfo();
    EXPECT_EQ(std::tuple(20, 7, 1), std::tuple(pose->x, pose->y, pose->scaleX));
    step(5);
    EXPECT_NEAR(90.71f, x(), 0.01f);
    EXPECT_EQ(1, pose->scaleX);
    EXPECT_EQ("start:stand ", takeEvents());
    step(5);
    EXPECT_EQ(120, x());
    EXPECT_EQ("start:go ", takeEvents());
  }
}

TEST_F(ArmatureAnimationTest, EveryKeyTellsItsEventOnceInEachPassHoweverLongTheSteps) {
  const std::pair<std::string, std::string> cases[] = {
      {R"({"fi":0,"evt":"a"},{"fi":4,"evt":"b"},{"fi":5,"evt":"c"},{"fi":11,"evt":"d"})", "a b c d "},
      {R"({"fi":0,"evt":"a"})", "a "},
      {R"({"fi":3,"evt":"a"})", "a "},
      {R"({"fi":0,"evt":"a"},{"fi":12})", "a "},
      {R"({"fi":2,"evt":"a"},{"fi":6,"evt":"b"})", "a b "},
  };
  for (const auto& [keys, pass] : cases)
    for (int length : {1, 4, 6}) {
      use(moving("go", 12, keys));
      player->setMovementEventCallFunc(nullptr);
      player->play("go");
      step(36 / length, float(length));
      EXPECT_EQ(pass + pass + pass, takeEvents()) << keys << length;
      player->play("go", 0, 0);
      step(36 / length, float(length));
      EXPECT_EQ(pass, takeEvents()) << keys << length;
    }
}

TEST_F(ArmatureAnimationTest, ADelayedTrackStartsLaterInItsPass) {
  use(movement("go", 9, track("arm", R"({"fi":0},{"fi":4,"x":40,"evt":"a"},{"fi":8,"x":80})", R"(,"dl":-0.75)"),
               R"(,"drTW":8)"));
  player->play("go", 4);
  step(4);
  EXPECT_NEAR(60, x(), 1e-3);
  EXPECT_EQ("a start:go ", takeEvents());
  step(3);
  EXPECT_NEAR(10, x(), 1e-3);
  EXPECT_EQ("", takeEvents());
  step(5);
  EXPECT_EQ("a loop:go ", takeEvents());
}

TEST_F(ArmatureAnimationTest, AListPlaysEachEntryToItsLastKey) {
  use(moving("a", 4, R"({"fi":0},{"fi":3,"evt":"end"})") + "," + moving("b", 4, R"({"fi":0})"));
  player->playWithNames({"a", "b"}, 0, false);
  step(20);
  EXPECT_EQ("start:a end complete:a start:b complete:b ", takeEvents());
  EXPECT_EQ("", player->getCurrentMovementID());
  player->playWithIndexes({1, 0});
  step(8);
  EXPECT_EQ("start:b complete:b start:a end complete:a start:b ", takeEvents());

  player->setMovementEventCallFunc([&](Armature*, MovementEventType type, Text name) {
    if (type == MovementEventType::START && name == "a") player->play("b", 0, 0);
  });
  step(20);
  EXPECT_TRUE(player->isComplete());  // the listener has ended the list
}

TEST_F(ArmatureAnimationTest, AJumpShowsExactlyThatFrameAndRaisesNoFrameEvents) {
  std::string keys = R"({"fi":0})";
  for (int i = 1; i <= 40; ++i)
    keys += R"(,{"evt":"e","fi":)" + std::to_string(i) + R"(,"x":)" + std::to_string(i) + R"(,"dI":)" +
            std::to_string(i % 3) + "}";
  use(moving("go", 48, keys));
  player->play("go", 5);
  for (int i = 46; i >= 0; --i) {
    player->gotoAndPause(i);
    step(2);
    EXPECT_EQ(i, player->getCurrentFrameIndex());
    EXPECT_EQ(std::min(i, 40), x());
    EXPECT_EQ(std::min(i, 40) % 3, arm()->getDisplayManager()->getCurrentDisplayIndex()) << i;
  }
  EXPECT_EQ("", takeEvents());
  player->resume();
  step(2);
  EXPECT_EQ("e ", takeEvents());
}

TEST_F(ArmatureAnimationTest, WhatCannotBePlayedChangesNothing) {
  use(moving("go", 11, R"({"fi":0},{"fi":10,"x":100})", R"(,"drTW":10)"));
  player->play("go");
  step(2);
  const std::function<void()> mistakes[] = {
      [&] { player->play("fly"); },
      [&] { player->playWithIndex(1); },
      [&] { player->playWithNames({}); },
      [&] {
        player->playWithNames({"go", "fly"});
      },
      [&] {
        player->playWithIndexes({0, -1});
      },
  };
  for (const auto& mistake : mistakes) {
    mistake();
    EXPECT_NE("", scripts.takeLog());
  }
  player->gotoAndPlay(11);
  hero->update(1.5f);
  player->setSpeedScale(2);
  step(1);
  EXPECT_NEAR(40, x(), 1e-3);
}

TEST_F(ArmatureAnimationTest, MovementsOfNoFrameAndOfOneAreShown) {
  use(moving("one", 1, R"({"fi":0,"x":5})") + "," + moving("none", 0, R"({"fi":0,"x":9})", R"(,"to":4)"));
  player->play("one");
  player->gotoAndPlay(0);
  EXPECT_EQ(0, player->getCurrentPercent());
  EXPECT_EQ(5, x());
  player->play("none");
  EXPECT_EQ(9, x());
}

TEST_F(ArmatureAnimationTest, KeyFramesSwitchDisplaysUnlessTheGameHasForcedOne) {
  use(moving("go", 4, R"({"fi":0,"dI":0},{"fi":1,"dI":1},{"fi":2,"dI":9})") + "," + movement("empty", 4, ""));
  const auto after = [&](int frame) {
    player->gotoAndPause(frame);
    this->frame();
    return pixel(100, 107);
  };
  player->play("go");
  EXPECT_COLOR(Color4B::GREEN, after(1));
  EXPECT_COLOR(Color4B::BLACK, after(2));
  arm()->changeDisplayWithName("blue", true);
  EXPECT_COLOR(Color4B::BLUE, after(0));
  arm()->setIgnoreMovementBoneData(true);
  player->play("empty");
  EXPECT_COLOR(Color4B::BLUE, after(0));
  arm()->setIgnoreMovementBoneData(false);
  player->play("empty");
  EXPECT_COLOR(Color4B::BLACK, after(0));
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(ArmatureAnimationTest, AFigureGoesOnAfterItsFileIsRemovedAndWithANewPlayer) {
  use(moving("go", 11, R"({"fi":0},{"fi":5,"evt":"a"},{"fi":10,"x":100})"));
  manager()->removeArmatureFileInfo("hero.json");
  ArmatureAnimation* next = ArmatureAnimation::create(hero);
  next->setAnimationData(player->getAnimationData());
  next->setFrameEventCallFunc([&](Bone*, Text name, int, int) { heard += name; });
  hero->setAnimation(next);
  frame();
  next->play("go", 0, 0);
  frames(12);
  EXPECT_EQ("a", heard);
  EXPECT_COLOR(Color4B::RED, pixel(200, 107));
}
