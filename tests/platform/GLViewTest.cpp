#include "engine/platform/GLView.h"

#include "engine/content2d/transitions/TransitionScene.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/EventTouch.h"
#include "engine/events/Touch.h"
#include "engine/platform/GLViewImpl.h"
#include "engine/renderer/gl/gl.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Scene.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

void expectNear(const Rect& expected, const Rect& actual) {
  EXPECT_NEAR(expected.origin.x, actual.origin.x, 0.01);
  EXPECT_NEAR(expected.origin.y, actual.origin.y, 0.01);
  EXPECT_NEAR(expected.size.width, actual.size.width, 0.01);
  EXPECT_NEAR(expected.size.height, actual.size.height, 0.01);
}

// Writes down every touch event as "began 0(10,20) 1(30,40)".
struct TouchLog {
  TouchLog() {
    listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = [this](const auto& touches, Event*) { add("began", touches); };
    listener->onTouchesMoved = [this](const auto& touches, Event*) { add("moved", touches); };
    listener->onTouchesEnded = [this](const auto& touches, Event*) { add("ended", touches); };
    listener->onTouchesCancelled = [this](const auto& touches, Event*) { add("cancelled", touches); };
    Director::getInstance()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
  }
  ~TouchLog() { Director::getInstance()->getEventDispatcher()->removeEventListener(listener); }
  void add(const char* phase, const std::vector<Touch*>& touches) {
    text += text.empty() ? phase : std::string("; ") + phase;
    for (Touch* touch : touches) {
      const Vec2 at = touch->getLocation();
      text += " " + std::to_string(touch->getID()) + "(" + std::to_string(int(std::lround(at.x))) + "," +
              std::to_string(int(std::lround(at.y))) + ")";
    }
  }
  std::string take() { return std::exchange(text, {}); }

  EventListenerTouchAllAtOnce* listener;
  std::string text;
};

}  // namespace

using GLViewTest = EngineTest;

TEST_F(GLViewTest, PoliciesFitTheDesignIntoTheFrame) {
  struct Case {
    const char* name;
    ResolutionPolicy policy;
    Rect viewport, visible;
  } cases[] = {
      {"exact fit", ResolutionPolicy::EXACT_FIT, {0, 0, 1024, 768}, {0, 0, 480, 320}},
      {"no border", ResolutionPolicy::NO_BORDER, {-64, 0, 1152, 768}, {26.667f, 0, 426.667f, 320}},
      {"show all", ResolutionPolicy::SHOW_ALL, {0, 42.667f, 1024, 682.667f}, {0, 0, 480, 320}},
      {"fixed height", ResolutionPolicy::FIXED_HEIGHT, {-0.4f, 0, 1024.8f, 768}, {0, 0, 427, 320}},
      {"fixed width", ResolutionPolicy::FIXED_WIDTH, {0, 0, 1024, 768}, {0, 0, 480, 360}},
  };
  view->setFrameSize(1024, 768);
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    view->setDesignResolutionSize(480, 320, each.policy);
    view->setDesignResolutionSize(0, 100, ResolutionPolicy::EXACT_FIT);  // ignored
    expectNear(each.viewport, view->getViewPortRect());
    expectNear(each.visible, view->getVisibleRect());
    EXPECT_EQ(director->getWinSize(), view->getDesignResolutionSize());
    view->setScissorInPoints(10, 20, 30, 40);
    const Rect scissor = view->getScissorRect();
    EXPECT_NEAR(scissor.origin.x, 10, 1);
    EXPECT_NEAR(scissor.size.height, 40, 1);
  }
}

TEST_F(GLViewTest, ThePictureReachesTheLastColumnWhateverRoundingTakesFromTheScale) {
  view->setFrameSize(1680, 1050);  // 2.1 pixels to a point
  for (const auto policy : {ResolutionPolicy::EXACT_FIT, ResolutionPolicy::NO_BORDER, ResolutionPolicy::FIXED_WIDTH}) {
    view->setDesignResolutionSize(800, 480, policy);
    int box[4];
    glGetIntegerv(GL_VIEWPORT, box);
    EXPECT_GE(box[0] + box[2], 1680) << int(policy);
  }
}

TEST_F(GLViewTest, AResizedWindowKeepsTheDesignAndItsPolicy) {
  kit::drive::setScreen({960, 320});
  frame();
  EXPECT_EQ(view->getFrameSize(), Size(960, 320));
  EXPECT_EQ(view->getDesignResolutionSize(), Size(480, 320));
  expectNear({240, 0, 480, 320}, view->getViewPortRect());
  TouchLog log;
  touchBegan(10, 300);
  EXPECT_EQ(log.take(), "began 0(10,300)");
}

TEST_F(GLViewTest, AResizedWindowKeepsWhatTheGameHasSet) {
  for (const auto policy : {ResolutionPolicy::SHOW_ALL, ResolutionPolicy::FIXED_HEIGHT}) {
    kit::drive::setScreen({480, 320});
    view->setDesignResolutionSize(480, 320, policy);
    Camera* camera = scene->getDefaultCamera();
    camera->setPositionX(camera->getPositionX() + 100);
    director->setDepthTest(true);
    glClearColor(1, 0, 0, 1);
    kit::drive::setScreen({960, 320});
    frame();
    EXPECT_TRUE(glIsEnabled(GL_DEPTH_TEST));
    EXPECT_COLOR(Color4B::RED, pixel(240, 160));
    if (view->getDesignResolutionSize() == Size(480, 320)) {
      EXPECT_EQ(340, camera->getPositionX());
    }
  }
}

TEST_F(GLViewTest, AGameHearsOfAResizedWindowThatShowsMoreOrLessOfIt) {
  int heard = 0;
  director->getEventDispatcher()->addCustomEventListener(Director::EVENT_PROJECTION_CHANGED,
                                                         [&](EventCustom*) { ++heard; });
  for (auto [policy, expected] : {std::pair(ResolutionPolicy::SHOW_ALL, 0),
                                  {ResolutionPolicy::NO_BORDER, 1},
                                  {ResolutionPolicy::FIXED_HEIGHT, 1}}) {
    kit::drive::setScreen({480, 320});
    frame();
    view->setDesignResolutionSize(480, 320, policy);
    heard = 0;
    kit::drive::setScreen({960, 320});
    frame();
    EXPECT_EQ(expected, heard) << int(policy);
  }
}

TEST_F(GLViewTest, AWindowThatIsResizedBeforeAPolicyIsChosenShowsTheWholePictureInItsShape) {
  view = GLViewImpl::createWithRect("plain", {0, 0, 480, 320});
  director->setOpenGLView(view);
  kit::drive::setScreen({480, 640});
  frame();
  expectNear({0, 160, 480, 320}, view->getViewPortRect());
}

TEST_F(GLViewTest, TheWholeWindowIsTheGamesBeforeAPolicyIsChosen) {
  EXPECT_EQ(GLViewImpl::createWithRect("plain", {0, 0, 480, 320})->getViewPortRect(), Rect(0, 0, 480, 320));
}

TEST_F(GLViewTest, AFingerThatIsDownGoesOnInANewView) {
  const auto switchView = [this] {
    view = GLViewImpl::createWithFullScreen("next");
    director->setOpenGLView(view);
    EXPECT_EQ(view->getFrameSize(), Size(480, 320)) << "without a display there is no full screen";
  };
  std::string heard;
  auto* listener = EventListenerTouchOneByOne::create();
  listener->onTouchBegan = [&](Touch*, Event*) {
    switchView();
    heard += "began ";
    return true;
  };
  listener->onTouchMoved = [&](Touch*, Event*) { heard += "moved "; };
  listener->onTouchEnded = [&](Touch*, Event*) { heard += "ended "; };
  listener->onTouchCancelled = [&](Touch*, Event*) { heard += "cancelled "; };
  director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
  touchBegan(10, 20);
  switchView();
  touchMoved(20, 20);
  touchEnded(20, 20);
  touchBegan(10, 20);
  kit::drive::resignActive();
  EXPECT_EQ(heard, "began moved ended began cancelled ");
  EXPECT_TRUE(view->getAllTouches().empty());
}

TEST_F(GLViewTest, ANewViewLeavesTouchesOffInATransition) {
  TouchLog log;
  director->replaceScene(TransitionScene::create(1, Scene::create()));
  frame();
  view = GLViewImpl::createWithRect("next", {0, 0, 480, 320});
  director->setOpenGLView(view);
  touchBegan(10, 20);
  EXPECT_EQ(log.take(), "");
  frames(4, 1);
  touchBegan(10, 20, 1);
  EXPECT_EQ(log.take(), "began 1(10,20)");
}

TEST_F(GLViewTest, AViewThatIsSetAgainHasTheSizeOfTheWindow) {
  const RefPtr<GLView> first = view;
  director->setOpenGLView(GLViewImpl::createWithRect("next", {0, 0, 480, 320}));
  kit::drive::setScreen({960, 320});
  frame();
  director->setOpenGLView(first);
  frame();
  EXPECT_EQ(first->getFrameSize(), Size(960, 320));
}

TEST_F(GLViewTest, ATurnedScreenWithTwoPixelsAPointIsDrawnToItsEdges) {
  kit::drive::setScreen({568, 320}, 2);
  kit::drive::rotate(kit::Orientation::PortraitUpsideDown);
  frame();
  EXPECT_EQ(view->getFrameSize(), Size(640, 1136));
  EXPECT_TRUE(view->isRetinaDisplay());
  view->setDesignResolutionSize(320, 568, ResolutionPolicy::EXACT_FIT);
  glClearColor(1, 0, 0, 1);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(319.5f, 567.5f));
  TouchLog log;
  touchBegan(300, 500);
  EXPECT_EQ(log.take(), "began 0(300,500)");
  EXPECT_TRUE(view->setContentScaleFactor(1.5f));
  EXPECT_EQ(view->getScaleX(), 1.5f);
  EXPECT_FALSE(view->setContentScaleFactor(0));
}

TEST_F(GLViewTest, FingersGetTheLowestFreeSlotUntilAllAreUsed) {
  TouchLog log;
  std::vector<kit::Touch> fingers;
  for (int i = 0; i < 16; ++i) fingers.push_back({100 + i, {double(i), 310}});
  kit::drive::touch(kit::TouchPhase::Began, fingers);
  EXPECT_EQ(log.take().substr(0, 25), "began 0(0,10) 1(1,10) 2(2");
  EXPECT_EQ(view->getAllTouches().size(), 15u);
  kit::drive::touch(kit::TouchPhase::Began, {&fingers[3], 1});
  kit::drive::touch(kit::TouchPhase::Moved, {&fingers[15], 1});
  EXPECT_EQ(log.take(), "") << "a finger that is down already, and one that never got a slot";

  kit::drive::touch(kit::TouchPhase::Ended, std::vector{fingers[15], fingers[4], fingers[2]});
  EXPECT_EQ(log.take(), "ended 4(4,10) 2(2,10)");
  const kit::Touch next = {500, {7, 310}};
  kit::drive::touch(kit::TouchPhase::Began, {&next, 1});
  EXPECT_EQ(log.take(), "began 2(7,10)");
}

TEST_F(GLViewTest, TouchesAreCancelledWhenTheWindowLosesTheKeyboard) {
  TouchLog log;
  touchBegan(10, 20);
  touchMoved(11, 20);
  kit::drive::resignActive();
  EXPECT_EQ(log.take(), "began 0(10,20); moved 0(11,20); cancelled 0(11,20)");
  touchEnded(11, 20);
  EXPECT_EQ(log.take(), "");
  EXPECT_TRUE(view->getAllTouches().empty());
}
