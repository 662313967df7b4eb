// The engine with scripts, and a diary of the events that a control sends.
#pragma once
#include "engine/extensions/Control.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/ScriptTest.h"

class ControlsTest : public ScriptTest {
 protected:
  struct Diary : engine::Ref {
    void note(engine::Ref*, engine::extension::ControlEventBits event) { text += std::to_string(int(event)) + " "; }
    void mark(engine::Ref*, engine::extension::ControlEventBits) { text += "* "; }
    std::string text;
  };

  // Puts it into the scene, and notes all of its events from now on.
  template <class T>
  T* show(T* control, float x, float y) {
    control->setPosition(x, y);
    control->addTargetForControlEvents(diary, &Diary::note, engine::extension::ControlEventBits(511));
    scene->addChild(control);
    frame();
    return control;
  }
  std::string told() { return std::exchange(diary->text, ""); }

  static engine::Sprite* block(float width, float height, engine::Color3B color = engine::Color3B::WHITE) {
    engine::Sprite* sprite = engine::Sprite::create();
    sprite->setTextureRect({0, 0, width, height});
    sprite->setColor(color);
    return sprite;
  }

  engine::RefPtr<Diary> diary = engine::RefPtr<Diary>::adopt(new Diary);
};
