#include "tests/support/ScriptTest.h"

#include "engine/scene/core/Scene.h"
#include "engine/scripting/runtime/convert.h"

ScriptTest::ScriptTest() {
  engine::script::Conv<engine::Scene*>::push(scripts.state(), scene);
  lua_setglobal(scripts.state(), "scene");
}
