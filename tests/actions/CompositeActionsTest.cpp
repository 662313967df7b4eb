#include "engine/actions/CompositeActions.h"

#include "engine/actions/EaseActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Speed.h"
#include "engine/actions/TransformActions.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

using Log = std::vector<std::string>;
Log* journal = nullptr;  // of the running test

// Writes down what is done with it.
class Probe : public Created<Probe, ActionInterval> {
 public:
  static Probe* create(float duration, const std::string& name) { return with(duration, name); }
  FiniteTimeAction* reverse() const override { return with(duration, name + "'"); }
  void startWithTarget(Node* node) override {
    ActionInterval::startWithTarget(node);
    journal->push_back(name + " start");
  }
  void stop() override {
    ActionInterval::stop();
    journal->push_back(name + " stop");
  }
  void update(float time) override {
    char text[20];
    snprintf(text, sizeof text, " %.3g", double(time));
    journal->push_back(name + text);
  }

 protected:
  auto fields() { return std::tie(duration, name); }

 private:
  std::string name;
};

class CompositeActions : public EngineTest {
 protected:
  CompositeActions() { journal = &log; }
  CallFunc* count() {
    return CallFunc::create([this] { ++calls; });
  }
  CallFunc* leave() {
    return CallFunc::create([this] { scene->stopAllActions(); });
  }
  // What the action does at these times after its start.
  Log at(Action* action, std::initializer_list<float> times) {
    log.clear();
    action->startWithTarget(scene);
    for (float time : times) action->update(time);
    return log;
  }
  Log log;
  int calls = 0;
};

}  // namespace

TEST_F(CompositeActions, ASequenceRunsItsActionsOneAfterAnother) {
  auto sequence = Sequence::create(Probe::create(1, "a"), Probe::create(2, "b"));
  EXPECT_EQ(sequence->getDuration(), 3);
  EXPECT_EQ(at(sequence, {0, 0.5f}), (Log{"a start", "a 0", "a 1", "a stop", "b start", "b 0.25"}));
  EXPECT_EQ(at(sequence, {0.5f}), (Log{"a start", "a 1", "a stop", "b start", "b 0.25"}));  // a lay between two frames
  EXPECT_EQ(at(sequence, {0.5f, 0}),
            (Log{"a start", "a 1", "a stop", "b start", "b 0.25", "b 0", "b stop", "a start", "a 0"}));
  EXPECT_EQ(at(sequence->reverse(), {0, 1}), (Log{"b' start", "b' 0", "b' 1", "b' stop", "a' start", "a' 1"}));
}

TEST_F(CompositeActions, ASequenceOfInstantActionsRunsEachOnce) {
  scene->runAction(Sequence::create(count(), count(), count()));
  frames(4);
  EXPECT_EQ(calls, 3);
  EXPECT_EQ(scene->getNumberOfRunningActions(), 0);
}

TEST_F(CompositeActions, ASpawnGivesBothActionsItsWholeTime) {
  auto spawn = Spawn::create(Probe::create(1, "a"), Probe::create(4, "b"));
  EXPECT_EQ(spawn->getDuration(), 4);
  EXPECT_EQ(at(spawn, {0.125f, 0.5f}), (Log{"b start", "a start", "a 0.5", "b 0.125", "a 1", "a stop", "b 0.5"}));
  EXPECT_EQ(at(spawn->reverse(), {0.875f}), (Log{"b' start", "a' start", "a' 0.5", "b' 0.875"}));  // ends together
}

TEST_F(CompositeActions, ARepeatRestartsItsActionAtEachBoundary) {
  auto repeat = Repeat::create(Probe::create(1, "a"), 3);
  EXPECT_EQ(repeat->getDuration(), 3);
  EXPECT_EQ(at(repeat, {0.4f, 0.5f, 1}), (Log{"a start", "a 1", "a stop", "a start", "a 0.0667", "a 0.5", "a 1",
                                              "a stop", "a start", "a 1", "a stop"}));
  EXPECT_TRUE(repeat->isDone());
}

// However long the rounds are and the frames take, and whatever stands around it.
TEST_F(CompositeActions, ARepeatRunsItsActionAsOftenAsAsked) {
  using Around = FiniteTimeAction* (*)(FiniteTimeAction*);
  const std::pair<int, Around> surroundings[] = {
      {1, [](FiniteTimeAction* repeat) { return repeat; }},
      {1, [](FiniteTimeAction* repeat) { return repeat->reverse()->reverse(); }},
      {2, [](FiniteTimeAction* repeat) -> FiniteTimeAction* { return Repeat::create(repeat, 2); }},
      {2, [](FiniteTimeAction* repeat) -> FiniteTimeAction* { return Sequence::create(repeat, repeat->clone()); }},
      {1, [](FiniteTimeAction* repeat) -> FiniteTimeAction* { return Spawn::create(repeat, DelayTime::create(0.4f)); }},
      {1, [](FiniteTimeAction* repeat) -> FiniteTimeAction* {
         return EaseIn::create(static_cast<ActionInterval*>(repeat), 2);
       }}};
  for (float duration : {0.1f, 0.2f, 0.3f, 0.7f, 1 / 3.0f, 1 / 60.0f, 1.0f})
    for (unsigned times : {1u, 2u, 3u, 7u, 10u, 49u})
      for (float frame : {1 / 60.0f, 0.1f, duration, duration / 4, 0.37f, 100.0f})
        for (const auto& [rounds, around] : surroundings) {
          SCOPED_TRACE(testing::Message() << times << " times " << duration << " s at " << frame);
          const RefPtr<Node> node = Node::create();
          const RefPtr<FiniteTimeAction> action =
              around(Repeat::create(Sequence::create(MoveBy::create(duration, {10, 0}), count()), times));
          calls = 0;
          action->startWithTarget(node);
          float reached = 0;
          for (int i = 0; i < 20000 && (!i || !action->isDone()); ++i) {
            action->step(frame * (i % 3 ? 1 : 1.5f));
            ASSERT_GE(node->getPositionX(), reached - 0.01f) << "thrown back";
            reached = node->getPositionX();
          }
          ASSERT_EQ(calls, rounds * int(times));
          ASSERT_NEAR(reached, 10 * calls, 0.01f);
        }
}

TEST_F(CompositeActions, ARepeatShowsTheEndOfARoundOnItsBoundary) {
  auto repeat = Repeat::create(Probe::create(1, "a"), 4);
  EXPECT_EQ(at(repeat, {0.25f, 0.375f}), (Log{"a start", "a 1", "a 1", "a stop", "a start", "a 0.125"}));
}

TEST_F(CompositeActions, AnInstantActionActsOnceForEachStart) {
  auto wait = DelayTime::create(0.1f);
  auto move = MoveBy::create(0.1f, {10, 0});
  const std::pair<int, RefPtr<FiniteTimeAction>> cases[] = {
      {1, TargetedAction::create(scene, count())},
      {1, TargetedAction::create(scene, count())->clone()},
      {1, Spawn::create(count(), Show::create(), move)},
      {2, Spawn::create(count(), count())},
      {1, ReverseTime::create(count())},
      {1, ReverseTime::create(Sequence::create(wait, count()))},
      {1, EaseBackIn::create(Sequence::create(count(), move->clone()))},
      {3, Repeat::create(TargetedAction::create(scene, count()), 3)}};
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    calls = 0;
    scene->runAction(cases[i].second);
    frames(15);
    EXPECT_EQ(calls, cases[i].first) << i;
    EXPECT_EQ(scene->getNumberOfRunningActions(), 0) << i;
  }
}

TEST_F(CompositeActions, ListsMayBeLong) {
  Vector<FiniteTimeAction*> moves;
  for (int i = 0; i < 50000; ++i) moves.pushBack(MoveBy::create(0.5f, {1, 0}));
  for (ActionInterval* all : std::initializer_list<ActionInterval*>{Sequence::create(moves), Spawn::create(moves)}) {
    auto node = Node::create();
    for (FiniteTimeAction* action : {static_cast<FiniteTimeAction*>(all->clone()), all->reverse()}) {
      const float before = node->getPositionX();
      action->startWithTarget(node);
      action->update(0.5f);
      EXPECT_NEAR(std::abs(node->getPositionX() - before), 25000, 1);
      action->update(1);
      action->stop();
    }
    EXPECT_EQ(node->getPositionX(), 0);
  }
}

TEST_F(CompositeActions, ARepeatedInstantActionRunsOnceLessAlsoInAClone) {
  RefPtr<Repeat> repeat = Repeat::create(count(), 3);
  scene->runAction(Sequence::create(repeat, DelayTime::create(0.01f)));
  frames(5);
  EXPECT_EQ(calls, 2);
  scene->runAction(repeat->clone());
  frames(5);
  EXPECT_EQ(calls, 4);
  scene->runAction(Repeat::create(count(), 0));
  frames(5);
  EXPECT_EQ(calls, 4);
}

TEST_F(CompositeActions, AnInstantActionThatIsRepeatedForEverEnds) {
  scene->runAction(Repeat::create(Show::create(), std::numeric_limits<unsigned>::max()));
  frames(2);
  EXPECT_EQ(scene->getNumberOfRunningActions(), 0);
}

TEST_F(CompositeActions, NoRoundBeginsOnceAFunctionHasStoppedTheAction) {
  auto shots = [&] { return Sequence::create(count(), DelayTime::create(0.1f), leave()); };
  auto death = Sequence::create(DelayTime::create(0.11f), leave());  // in the frame of the next shot
  const RefPtr<Action> actions[] = {
      RepeatForever::create(shots()), Speed::create(RepeatForever::create(shots()), 2), Repeat::create(shots(), 9),
      Sequence::create(Repeat::create(shots(), 9)),
      Spawn::create(death, Repeat::create(Sequence::create(count(), DelayTime::create(0.105f)), 9))};
  int expected = 0;
  for (Action* action : actions) {
    for (int run : {1, 2}) {
      scene->runAction(action);
      frames(20);
      EXPECT_EQ(calls, ++expected) << "run " << run;
    }
  }
}

TEST_F(CompositeActions, RoundsThatAreAllDueTakePlaceAlsoWhenTheActionHasEnded) {
  const RefPtr<FiniteTimeAction> drops[] = {
      Sequence::create(leave(), Repeat::create(count(), 4)),              // an enemy that is removed
      Repeat::create(Sequence::create(leave(), count()), 3),              // a chest that shakes anew each time
      Spawn::create(Sequence::create(DelayTime::create(0.03f), leave()),  // a plane that has dropped its bombs
                    Repeat::create(Sequence::create(count(), DelayTime::create(0.01f)), 3)),
  };
  for (FiniteTimeAction* drop : drops) {
    calls = 0;
    scene->runAction(Sequence::create(DelayTime::create(0.11f), drop));
    frames(20);
    EXPECT_EQ(calls, 3);
  }
}

TEST_F(CompositeActions, ARepeatedFunctionMayRunTheWholeActionAgain) {
  RefPtr<Sequence> life;
  auto split = CallFunc::create([&] {
    if (++calls == 1) scene->runAction(life);  // a slime comes back from a pool
  });
  life = Sequence::create(DelayTime::create(0.11f), leave(), Repeat::create(split, 4));
  scene->runAction(life);
  frames(30);
  EXPECT_EQ(calls, 6);
}

TEST_F(CompositeActions, RepeatForeverCarriesTheRestIntoTheNextRound) {
  auto inner = Probe::create(1, "a");
  auto forever = RepeatForever::create(inner);
  forever->startWithTarget(scene);
  for (int i = 0; i < 3; ++i) forever->step(0.6f);
  EXPECT_EQ(log, (Log{"a start", "a 0", "a 0.6", "a 1", "a start", "a 0", "a 0.2"}));
  EXPECT_FALSE(forever->isDone());
  inner->setDuration(0);
  forever->step(0.6f);
  forever->step(0.6f);
}

TEST_F(CompositeActions, ReverseTimeRunsACopyFromItsEnd) {
  auto node = Node::create();
  auto back = ReverseTime::create(MoveBy::create(1, {100, 0}));
  back->startWithTarget(node);
  back->update(0);
  EXPECT_EQ(node->getPosition(), Vec2(100, 0));
  back->update(1);
  EXPECT_EQ(node->getPosition(), Vec2(0, 0));
  EXPECT_TRUE(dynamic_cast<MoveBy*>(back->reverse()));
}

TEST_F(CompositeActions, ATargetedActionChangesItsOwnNode) {
  Node *runner = Node::create(), *moved = Node::create();
  auto action = TargetedAction::create(moved, MoveBy::create(1, {10, 0}));
  auto copy = action->clone();
  copy->startWithTarget(runner);
  copy->update(1);
  copy->stop();
  EXPECT_EQ(moved->getPositionX(), 10);
  EXPECT_EQ(runner->getPositionX(), 0);
  action->setForcedTarget(nullptr);
  action->startWithTarget(runner);
  action->update(1);
  EXPECT_EQ(runner->getPositionX(), 0);
}

TEST_F(CompositeActions, NothingIsMadeOfMissingActions) {
  FiniteTimeAction *none = nullptr, *wait = DelayTime::create(1);
  ActionInterval* noInterval = nullptr;
  EXPECT_FALSE(Sequence::create(wait, none));
  EXPECT_FALSE(Sequence::create(Vector<FiniteTimeAction*>()));
  EXPECT_FALSE(Spawn::create(none, wait));
  EXPECT_FALSE(Repeat::create(none, 2));
  EXPECT_FALSE(RepeatForever::create(noInterval));
  EXPECT_FALSE(ReverseTime::create(none));
  EXPECT_FALSE(TargetedAction::create(scene, none));
  auto oneWay = MoveTo::create(1, {1, 1});
  auto jump = JumpTo::create(1, {1, 1}, 1, 1);  // has no reverse
  EXPECT_TRUE(Sequence::create(wait, oneWay)->reverse());
  EXPECT_FALSE(Sequence::create(wait, jump)->reverse());
  EXPECT_FALSE(Spawn::create(wait, jump)->reverse());
  EXPECT_FALSE(Repeat::create(jump, 2)->reverse());
  EXPECT_FALSE(RepeatForever::create(jump)->reverse());
}

TEST_F(CompositeActions, TheLogTellsWhichActionIsMissing) {
  auto wait = DelayTime::create(1);
  auto jump = JumpTo::create(1, {1, 1}, 1, 1);  // has no reverse
  testing::internal::CaptureStdout();
  EXPECT_FALSE(Sequence::create(wait, jump->reverse(), wait));
  EXPECT_EQ("Sequence, Spawn: number 2 of the 3 actions is null\n", testing::internal::GetCapturedStdout());
}

TEST_F(CompositeActions, AnInnerActionMayBeReplacedWhileItRuns) {
  Repeat* repeat = nullptr;
  auto replace = CallFunc::create([&] { repeat->setInnerAction(nullptr); });
  repeat = Repeat::create(Sequence::create(replace, DelayTime::create(0.1f)), 5);
  scene->runAction(repeat);
  frames(5);
  EXPECT_FALSE(repeat->getInnerAction());
}

TEST_F(CompositeActions, ARepeatIsNotWithinItself) {
  auto* inner = Probe::create(1, "a");
  auto* twice = Repeat::create(inner, 2);
  auto* always = RepeatForever::create(inner);
  twice->setInnerAction(twice);
  twice->setInnerAction(Sequence::create(inner, EaseIn::create(TargetedAction::create(scene, twice), 2)));
  always->setInnerAction(always);
  always->setInnerAction(Spawn::create(inner, always));
  EXPECT_EQ(twice->getInnerAction(), inner);
  EXPECT_EQ(always->getInnerAction(), inner);
}

TEST_F(CompositeActions, ASequenceMayBeRunAgainByItsLastFunction) {
  RefPtr<Sequence> sequence;
  auto again = CallFunc::create([&] {
    if (++calls < 3) scene->runAction(sequence);
  });
  sequence = Sequence::create(DelayTime::create(0.01f), again);
  scene->runAction(sequence);
  frames(2);
  EXPECT_EQ(calls, 1);
  frames(9);
  EXPECT_EQ(calls, 3);
  EXPECT_EQ(scene->getNumberOfRunningActions(), 0);
}
