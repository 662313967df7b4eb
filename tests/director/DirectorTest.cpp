/*
 * Checks how the director changes scenes, runs transitions, counts frames and converts points.
 * Noting scenes append a mark for each step of their life to one shared diary, and told() reads
 * and empties it, so an expected string is the exact order of steps since the last reading. Scene
 * changes are requests that the next frame() carries out. Tests hold or drop `a` to decide whether
 * the end of A shows up in the diary.
 */
#include "engine/director/Director.h"

#include "engine/director/Configuration.h"
#include "engine/director/SceneTransition.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/platform/GLView.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

std::string diary;

std::string told() { return std::exchange(diary, ""); }

// Writes down its life: + enters, ! is in, - leaves, x exits, c is cleaned up, ~ ends.
template <class Base>
struct Noting : Base {
  // Written when the last reference goes, which can be later than the cleanup: a scene that was
  // made but not kept by anyone lasts until the frame's end.
  ~Noting() override { diary += name + "~ "; }
  void onEnter() override {
    diary += name + "+ ";
    Base::onEnter();
  }
  void onEnterTransitionDidFinish() override {
    diary += name + "! ";
    Base::onEnterTransitionDidFinish();
  }
  void onExitTransitionDidStart() override {
    diary += name + "- ";
    Base::onExitTransitionDidStart();
  }
  void onExit() override {
    diary += name + "x ";
    Base::onExit();
  }
  void cleanup() override {
    diary += name + "c ";
    Base::cleanup();
  }
  std::string name;
};

// The least that a transition does.
class PlainTransition : public Scene, public SceneTransition {
 public:
  bool initWithScene(Scene* scene) {
    inScene = scene;
    return Scene::init();
  }
  Scene* getInScene() const override { return inScene; }
  Scene* getOutScene() const override { return outScene; }
  void beginTransition(Scene* scene) override { outScene = scene; }
  // Only leaves a mark, to show when the director asks for the end; the real handover happens in
  // onExit().
  void completeTransition() override { diary += "complete "; }
  // Takes the place of what the director does in a plain change: the old scene is told that it is
  // leaving and the new one enters, so both are alive together. The old scene's onExit() waits for
  // the transition's own.
  void onEnter() override {
    Scene::onEnter();
    // Events stay off from here until onExit(), so the two scenes get no ordinary events while
    // they change places.
    Director::getInstance()->getEventDispatcher()->setEnabled(false);
    outScene->onExitTransitionDidStart();
    inScene->onEnter();
  }
  // Ends the overlap: the old scene exits before the new one hears that its transition is over,
  // which gives "Ax B!" in the diary.
  void onExit() override {
    Scene::onExit();
    Director::getInstance()->getEventDispatcher()->setEnabled(true);
    outScene->onExit();
    inScene->onEnterTransitionDidFinish();
  }

 private:
  // Counted references, since the old scene may already have left the director's stack while it is
  // still shown.
  RefPtr<Scene> inScene, outScene;
};

class DirectorTest : public EngineTest {
 protected:
  DirectorTest() { diary.clear(); }  // the last test's scenes ended after it
  Scene* make(const std::string& name) {
    auto* made = engine::make<Noting<Scene>>();
    made->name = name;
    return made;
  }
  Scene* transitionTo(Scene* inScene) {
    return engine::make<PlainTransition, &PlainTransition::initWithScene>(inScene);
  }
  // Makes A the running scene in place of the fixture's.
  void runA() {
    // The fixture's scene writes no diary, so only A's marks appear.
    director->replaceScene(a = make("A"));
    frame();
    EXPECT_EQ("A+ A! ", told());
  }

  RefPtr<Scene> a;
};

}  // namespace

TEST_F(DirectorTest, AReplacedSceneIsCleanedUpAndAPushedOneComesBack) {
  runA();
  director->pushScene(make("B"));
  EXPECT_TRUE(director->getReplaceStatue());
  EXPECT_EQ("", told()) << "the change waits for the next frame";
  frame();
  // A pushed-over scene exits but gets no "c", because it will come back.
  EXPECT_EQ("A- Ax B+ B! ", told());
  director->popScene();
  frame();
  EXPECT_EQ("B- Bx Bc B~ A+ A! ", told());
  // With this reference gone the director holds the last one, so "A~" can follow the cleanup
  // below.
  a = nullptr;
  director->replaceScene(make("C"));
  frame();
  EXPECT_EQ("A- Ax Ac A~ C+ C! ", told());
}

TEST_F(DirectorTest, OnlyTheLastChoiceOfAFrameRuns) {
  runA();
  director->replaceScene(make("B"));
  director->replaceScene(make("C"));
  // B never entered, so it is cleaned up at once without any exit; its end waits for the frame's
  // end and so comes last.
  EXPECT_EQ("Bc ", told());
  frame();
  EXPECT_EQ("A- Ax Ac C+ C! B~ ", told());
}

TEST_F(DirectorTest, ASceneThatIsPoppedBeforeAnotherIsPushedIsCleanedUp) {
  runA();
  director->pushScene(make("B"));
  frame();
  told();
  director->popScene();
  director->pushScene(make("C"));
  frame();
  // The last request was a push, which alone would spare the running scene, but B was popped
  // before and has left the stack. A stays below, already exited, and writes nothing.
  EXPECT_EQ("B- Bx Bc B~ C+ C! ", told());
}

TEST_F(DirectorTest, ASceneBelowTwoChoicesOfOneFrameKeepsItsActions) {
  runA();
  director->pushScene(make("C"));
  director->replaceScene(make("D"));
  frame();
  // D takes the place of C, not of A: C is cleaned up without having run, while A just exits and
  // stays below.
  EXPECT_EQ("Cc A- Ax D+ D! C~ ", told());
}

TEST_F(DirectorTest, ASceneThatIsCoveredAndUncoveredWithinOneFrameGoesOn) {
  runA();
  director->pushScene(make("B"));
  director->popScene();
  // The running scene is on top again before any frame, so A gets no mark at all.
  EXPECT_EQ("Bc ", told());
  director->pushScene(make("C"));
  director->pushScene(make("D"));
  director->popToRootScene();
  frame();
  // Scenes that never ran are cleaned up from the top down, and A goes on undisturbed.
  EXPECT_EQ("Dc Cc B~ C~ D~ ", told());
  director->replaceScene(a);
  frame();
  EXPECT_EQ("A- Ax Ac A+ A! ", told()) << "a scene that replaces itself begins anew";
}

// Each row makes two requests in one frame, with A below B. In the first two, A replaces B and
// thus stands on the stack twice; popping takes one place away, and A must not be cleaned up. In
// the third, B is popped and A gives its place to a transition that leads to A, so A is cleaned up
// before it enters again; B's exit waits for the transition's end.
TEST_F(DirectorTest, ASceneBelowIsCleanedUpOnlyWhenItLeavesTheStack) {
  struct Case {
    const char* name;
    std::function<void()> first;
    std::function<void()> second;
    const char* expected;
  };
  for (const Case& row : {
           Case{"chosen again, and popped", [&] { director->replaceScene(a); }, [&] { director->popScene(); },
                "B- Bx Bc B~ A+ A! "},
           Case{"chosen again with a transition, and popped", [&] { director->replaceScene(transitionTo(a)); },
                [&] { director->popScene(); }, "B- Bx Bc B~ A+ A! "},
           Case{"popped to, and replaced by itself with a transition", [&] { director->popScene(); },
                [&] { director->replaceScene(transitionTo(a)); }, "Ac B- A+ "},
       }) {
    SCOPED_TRACE(row.name);
    runA();
    director->pushScene(make("B"));
    frame();
    told();
    row.first();
    row.second();
    frame();
    EXPECT_EQ(row.expected, told());
    // Puts a scene without diary in place and drops A, so the next row starts with nothing left
    // over.
    director->replaceScene(Scene::create());
    frame();
    a = nullptr;
    told();
  }
}

// The choice runs inside A's onExit(), in the middle of the change to B. B must still enter in
// this frame, and the new choice takes effect in the next: `now` and `next` are the diaries of the
// two. With push and pop C is cleaned up within A's exit, hence "Cc" between "Ax" and "Ac", and
// nothing remains for the next frame.
TEST_F(DirectorTest, ASceneThatChoosesAnotherOneAsItExitsIsCleanedUpOnce) {
  struct Case {
    const char* name;
    std::function<void()> choice;
    const char* now;
    const char* next;
  };
  for (const Case& row : {
           Case{"push", [&] { director->pushScene(make("C")); }, "A- Ax Ac A~ B+ B! ", "B- Bx C+ C! "},
           Case{"replace", [&] { director->replaceScene(make("C")); }, "A- Ax Ac A~ B+ B! ", "B- Bx Bc B~ C+ C! "},
           Case{"push and pop", [&] { director->pushScene(make("C")), director->popScene(); },
                "A- Ax Cc Ac A~ B+ B! C~ ", ""},
           Case{"pop", [&] { director->popScene(); }, "A- Ax Ac A~ B+ B! ", "B- Bx Bc B~ "},
       }) {
    SCOPED_TRACE(row.name);
    director->pushScene(a = make("A"));
    frame();
    told();
    a->setOnExitCallback(row.choice);
    director->replaceScene(make("B"));
    a = nullptr;
    frame();
    EXPECT_EQ(row.now, told());
    frame();
    EXPECT_EQ(row.next, told());
    director->popToRootScene();
    frame();
    told();
  }
}

TEST_F(DirectorTest, PoppingToALevelCleansUpWhatNeverRan) {
  runA();
  for (const char* name : {"B", "C", "D"}) director->pushScene(make(name));
  frame();
  // Three pushes in one frame run only the last scene; B and C wait on the stack without having
  // entered.
  EXPECT_EQ("A- Ax D+ D! ", told());
  // The stack holds four scenes, so level 4 is where it already stands, and -1 is no level;
  // neither changes anything.
  director->popToSceneStackLevel(4);
  director->popToSceneStackLevel(-1);
  frame();
  EXPECT_EQ("", told());
  director->popToRootScene();
  frame();
  // B and C get a cleanup but no exit, as they never entered; D, which runs, exits first.
  EXPECT_EQ("Cc C~ Bc B~ D- Dx Dc D~ A+ A! ", told());
}

TEST_F(DirectorTest, MistakesWithScenesAreLoggedAndChangeNothing) {
  runA();
  director->runWithScene(nullptr);
  director->pushScene(nullptr);
  director->replaceScene(nullptr);
  frame();
  EXPECT_EQ(a, director->getRunningScene());
  // The director is already set up, so a second init() is refused.
  EXPECT_FALSE(director->init());
}

TEST_F(DirectorTest, PoppingTheLastSceneEndsEverythingOnce) {
  runA();
  a = nullptr;
  director->popScene();
  // The stack is already empty here; this pop must not end the director a second time.
  director->popScene();
  frame();
  frame();
  EXPECT_EQ("Ax Ac A~ ", told());
  EXPECT_FALSE(Director::hasInstance());
}

TEST_F(DirectorTest, ASceneThatWaitsInATransitionIsCleanedUpWhenTheLastOneIsPopped) {
  runA();
  director->replaceScene(transitionTo(make("B")));
  director->popScene();
  frame();
  // B is known only to the transition that never ran, and still gets its cleanup. The comparison
  // stops after these nine characters, so the order in which the objects end is left open.
  EXPECT_EQ("Bc Ax Ac ", told().substr(0, 9));
}

TEST_F(DirectorTest, ATransitionHandsOverToItsScene) {
  runA();
  RefPtr<Scene> b = make("B");
  director->replaceScene(transitionTo(b));
  frame();
  // A has begun to leave but has not exited, since the transition still shows it.
  EXPECT_EQ("A- B+ ", told());
  director->replaceScene(b);
  a = nullptr;
  frame();
  // Handing over ends the transition: A exits, B is told that it is in, and only then is A cleaned
  // up. B does not enter a second time.
  EXPECT_EQ("complete Ax B! Ac A~ ", told());
  EXPECT_EQ(b, director->getRunningScene());
}

// A change that comes while A gives way to B first completes that transition ("complete Ax B!
// Ac"), and then B leaves in the usual way. So each scene gets its full set of calls, whatever
// interrupts it.
TEST_F(DirectorTest, AnyOtherChangeFirstEndsTheTransition) {
  struct Case {
    const char* name;
    std::function<void()> change;
    const char* during;
    const char* after;  // popping back
  };
  for (const Case& row : {
           Case{"replace", [&] { director->replaceScene(make("C")); }, "complete Ax B! Ac B- Bx Bc C+ C! ", ""},
           Case{"push", [&] { director->pushScene(make("C")); }, "complete Ax B! Ac B- Bx C+ C! ",
                "C- Cx Cc C~ B+ B! "},
           Case{"another transition", [&] { director->pushScene(transitionTo(make("C"))); }, "complete Ax B! Ac B- C+ ",
                "complete Bx C! C- Cx Cc C~ B+ B! "},
       }) {
    SCOPED_TRACE(row.name);
    runA();
    RefPtr<Scene> b = make("B");
    director->replaceScene(transitionTo(b));
    frame();
    told();
    row.change();
    RefPtr<Scene> c = director->getRunningScene();
    frame();
    EXPECT_EQ(row.during, told());
    // Only the pushes leave B below, so the row with a replacement has nothing to pop back to.
    if (*row.after) {
      director->popScene();
      frame();
      // Below the pushed scene lies B itself, not the transition that brought it.
      EXPECT_EQ(b, director->getRunningScene());
      EXPECT_EQ(row.after, told().substr(0, std::string(row.after).size()));
    }
    director->replaceScene(Scene::create());
    frame();
    a = b = c = nullptr;
    told();
  }
}

TEST_F(DirectorTest, ASceneThatIsPoppedWhileATransitionLeavesItExitsBeforeItsCleanup) {
  director->pushScene(make("B"));
  frame();
  director->pushScene(transitionTo(make("C")));
  frame();
  told();
  director->popToRootScene();
  frame();
  // B is both below on the stack and the scene being left. The transition has to end first, so
  // that "Bx" comes before "Bc".
  EXPECT_EQ("complete Bx C! Bc B~ C- Cx Cc C~ ", told());
}

TEST_F(DirectorTest, ATransitionLetsOnlyTheNoticesThroughThatMustNotBeMissed) {
  int heard = 0;
  for (const std::string name : {"APP_ENTER_BACKGROUND_EVENT", "other"})
    director->getEventDispatcher()->addCustomEventListener(name, [&](EventCustom*) { ++heard; });
  // PlainTransition has switched the dispatcher off once this frame is over; the background notice
  // gets through all the same.
  director->replaceScene(transitionTo(Scene::create()));
  frame();
  director->getEventDispatcher()->dispatchCustomEvent("other");
  EXPECT_EQ(0, heard);
  director->getEventDispatcher()->dispatchCustomEvent("APP_ENTER_BACKGROUND_EVENT");
  EXPECT_EQ(1, heard);
}

TEST_F(DirectorTest, TheClockAloneDecidesAboutFrames) {
  unsigned drawn = director->getTotalFrames();
  // A step without time draws nothing.
  frame(0);
  EXPECT_EQ(drawn, director->getTotalFrames());
  frame(0.5);
  EXPECT_EQ(drawn + 1, director->getTotalFrames());
  EXPECT_FLOAT_EQ(0.5f, director->getDeltaTime());
  // Asks for a frame from within a frame; the count below rises by one, not by two.
  director->getScheduler()->performFunctionInEngineThread([&] { director->drawScene(); });
  frame();
  EXPECT_EQ(drawn + 2, director->getTotalFrames()) << "no frame begins inside another one";
}

TEST_F(DirectorTest, APausedDirectorDrawsButStandsStill) {
  int ticks = 0;
  director->getScheduler()->schedulePerFrame([&](float) { ++ticks; }, scene, 0, false);
  director->pause();
  // A second pause must not take the slow interval of 0.25 for the one to restore: resume() has to
  // bring back 1/60.
  director->pause();
  EXPECT_EQ(0.25, director->getAnimationInterval());
  unsigned drawn = director->getTotalFrames();
  frames(40);
  EXPECT_LT(drawn, director->getTotalFrames());
  EXPECT_EQ(0, ticks);
  director->resume();
  EXPECT_DOUBLE_EQ(1.0 / 60, director->getAnimationInterval());
  frames(2);
  EXPECT_EQ(1, ticks) << "the first frame has no length";
}

TEST_F(DirectorTest, MatrixStacksAreNeverEmpty) {
  using Type = Director::MatrixStackType;
  Mat4 move, grow;
  Mat4::createTranslation(3, 0, 0, &move);
  grow.scale({2, 2, 2});
  director->pushMatrix(Type::TEXTURE);
  director->loadMatrix(Type::TEXTURE, move);
  director->multiplyMatrix(Type::TEXTURE, grow);
  EXPECT_EQ(move * grow, director->getMatrix(Type::TEXTURE));
  director->popMatrix(Type::TEXTURE);
  // The first pop removed the pushed matrix; this one meets the last entry, which stays as the
  // identity.
  director->popMatrix(Type::TEXTURE);
  EXPECT_EQ(Mat4::IDENTITY, director->getMatrix(Type::TEXTURE));
  // An unknown kind of stack falls back to the model view stack, as the next line shows.
  director->pushMatrix(Type(77));
  EXPECT_EQ(director->getMatrix(Type::MODELVIEW), director->getMatrix(Type(77)));
}

TEST_F(DirectorTest, PointsConvertBetweenViewAndSceneInBothProjections) {
  int changes = 0;
  director->getEventDispatcher()->addCustomEventListener(Director::EVENT_PROJECTION_CHANGED,
                                                         [&](EventCustom*) { ++changes; });
  for (auto projection : {Director::Projection::_2D, Director::Projection::_3D}) {
    director->setProjection(projection);
    // The view counts y from the top and the scene from the bottom of 320 points: 0 becomes 320,
    // and 300 becomes 20.
    Vec2 corner = director->convertToGL({0, 0}), back = director->convertToUI({100, 300});
    EXPECT_NEAR(0, corner.x, 0.5);
    EXPECT_NEAR(320, corner.y, 0.5);
    EXPECT_NEAR(100, back.x, 0.5);
    EXPECT_NEAR(20, back.y, 0.5);
  }
  Mat4 before = director->getMatrix(Director::MatrixStackType::PROJECTION);
  director->setProjection(Director::Projection::CUSTOM);
  // CUSTOM leaves the matrix to the game but still sends the event, which makes the third change.
  EXPECT_EQ(before, director->getMatrix(Director::MatrixStackType::PROJECTION));
  EXPECT_EQ(3, changes);
}

TEST_F(DirectorTest, TheViewTellsTheConfigurationWhatGLCanDo) {
  auto* configuration = Configuration::getInstance();
  EXPECT_TRUE(configuration->supportsNPOT());
  EXPECT_LE(2048, configuration->getMaxTextureSize());
  EXPECT_TRUE(configuration->supportsBGRA8888());
  EXPECT_TRUE(configuration->supportsVertexArrayObject());
  EXPECT_FALSE(configuration->supportsETC());
  EXPECT_NE(std::string::npos, configuration->getInfo().find("gl.renderer"));
}

TEST_F(DirectorTest, StatisticsAreDrawnInTheCorner) {
  director->setDisplayStats(true);
  frames(20);
  capture("statistics.png");
  int white = 0;
  // Counts bright pixels over an area, so the test does not depend on the exact shape of the
  // digits.
  for (int x = 0; x < 200; ++x)
    for (int y = 0; y < 80; ++y) white += pixel(float(x), float(y)).g > 200;
  EXPECT_LT(500, white);
  EXPECT_NEAR(60, director->getFrameRate(), 0.5);
}
