// The whole engine with scripts (ScriptTest.h), as a game finds it: 960 x 640 points, and sound that nobody hears.
#pragma once
#include "engine/platform/GLView.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/sound.h"
#include "tests/support/ScriptTest.h"

// A base class of its own, so that the device closes after the engine that plays on it.
struct UnheardSound {
  UnheardSound() { kit::AudioOutput::shared().useLoopback(44100); }
  ~UnheardSound() { kit::AudioOutput::shared().close(); }
};

class GameTest : private UnheardSound, public ScriptTest {
 protected:
  GameTest() { view->setDesignResolutionSize(960, 640, ResolutionPolicy::SHOW_ALL); }
  void useFilesOf(const std::string& folder) {  // of the repository
    engine::FileUtils::getInstance()->addSearchPath(REPOSITORY "/" + folder, true);
  }
};
