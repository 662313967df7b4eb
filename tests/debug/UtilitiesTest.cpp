/*
 * Checks screen captures by reading the saved files back, and the searches through a node tree by
 * their results. A capture is only requested by the call; the frame that follows draws, saves and
 * reports, so each test runs frame() before it looks at a file.
 */
#include "engine/debug/capture.h"
#include "engine/debug/nodeSearch.h"
#include "engine/director/Director.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/GLViewImpl.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/image/Image.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerColor.h"
#include "tests/support/EngineTest.h"

using namespace engine;

TEST_F(EngineTest, EachCaptureOfAFrameGetsItsOwnFileAndTellsTheTruth) {
  std::vector<std::pair<bool, std::string>> done;
  auto note = [&](bool saved, const std::string& path) { done.push_back({saved, path}); };
  utils::captureScreen(note, "capture-1.png");
  utils::captureScreen(note, "/nowhere/capture-2.png");
  frame();
  const std::string folder = FileUtils::getInstance()->getWritablePath();
  using Done = std::pair<bool, std::string>;
  // The reports come in the order of the requests. A bare name lands in the writable folder, an
  // absolute path is kept, and a folder that does not exist is reported as false.
  EXPECT_EQ((std::vector{Done{true, folder + "capture-1.png"}, Done{false, "/nowhere/capture-2.png"}}), done);
  auto image = RefPtr<Image>::adopt(new Image);
  EXPECT_TRUE(image->initWithImageFile(folder + "capture-1.png"));
  EXPECT_EQ(480, image->getWidth());
  FileUtils::getInstance()->removeFile(folder + "capture-1.png");
}

TEST_F(EngineTest, AViewOfSeveralSamplesIsCapturedToo) {
  EAGLView smooth({0, 0, 480, 320}, EAGLView::RGBA8, EAGLView::DEPTH24_STENCIL8, true, 4);
  // `smooth` lives on this function's stack, so the usual view is kept alive here and put back at
  // the end.
  RefPtr<GLView> usual = view;
  director->setOpenGLView(GLViewImpl::createWithEAGLView(&smooth));
  scene->addChild(LayerColor::create(Color4B::GREEN));
  const std::string path = FileUtils::getInstance()->getWritablePath() + "smooth.png";
  utils::captureScreen({}, path);
  frame();
  auto image = RefPtr<Image>::adopt(new Image);
  ASSERT_TRUE(image->initWithImageFile(path));
  // Byte 1 is the green part of the first pixel, which the layer fills.
  EXPECT_EQ(255, image->getData()[1]);
  FileUtils::getInstance()->removeFile(path);
  director->setOpenGLView(usual);
}

TEST_F(EngineTest, TheCascadeBoxCoversWhatIsVisible) {
  Node *parent = Node::create(), *child = Node::create(), *hidden = Node::create(), *inside = Node::create();
  scene->addChild(parent);
  parent->setPosition(10, 20);
  // Without a size or children the parent has an empty box.
  EXPECT_EQ(Rect(), utils::getCascadeBoundingBox(parent));
  for (Node* node : {child, hidden}) parent->addChild(node, 0, "box");
  hidden->addChild(inside);
  child->setContentSize({5, 5});
  inside->setContentSize({500, 500});
  hidden->setVisible(false);
  EXPECT_TRUE(utils::getCascadeBoundingBox(parent).equals(Rect(10, 20, 5, 5)));
  hidden->setVisible(true);
  // Once `hidden` is shown, its child of 500 by 500 counts too and covers the box of 5 by 5 at the
  // same corner.
  EXPECT_TRUE(utils::getCascadeBoundingBox(parent).equals(Rect(10, 20, 500, 500)));
  EXPECT_EQ((std::vector{child, hidden}), utils::findChildren(*parent, "box"));
}
