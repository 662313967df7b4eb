// For tests of single actions: puts one on a node and shows the state at a time from 0 to 1.
#pragma once
#include "engine/scene/core/Action.h"
#include "engine/scene/core/Node.h"
#include "tests/support/EngineTest.h"

class ActionTest : public EngineTest {
 protected:
  void run(engine::Action* action, float time) {
    action->startWithTarget(node);
    action->update(time);
  }
  engine::RefPtr<engine::Node> node = engine::Node::create();
};

inline bool near(const engine::Vec2& a, const engine::Vec2& b) { return (a - b).length() < 0.001f; }
