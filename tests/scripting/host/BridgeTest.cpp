/*
 * Registers class methods of an invented class Shell and lets scripts call them through
 * LuaObjcBridge, to pin down what comes back: true and the converted result, or false and an error
 * number.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "kit/classes.h"
#include "tests/support/Scripts.h"

namespace {

using kit::Plist;

class BridgeTest : public testing::Test {
 protected:
  BridgeTest() {
    // The colon marks a method that takes the dictionary; the others take nothing.
    kit::addClassMethod("Shell", "echo:", [](const auto& arguments) { return Plist{arguments}; });
    kit::addClassMethod("Shell", "nothing", [](const auto&) { return std::nullopt; });
    kit::addClassMethod("Shell", "list", [](const auto&) { return Plist{Plist::Array{{std::int64_t(1)}, {"two"}}}; });
    kit::addClassMethod("Shell", "fail", [](const auto&) -> std::optional<Plist> { throw std::runtime_error("why"); });
    scripts.run("call = LuaObjcBridge.callStaticMethod");
  }
  Scripts scripts;
};

TEST_F(BridgeTest, CallsAnswerWithTheirResultOrTheReasonOfTheFailure) {
  // Even a nil third argument has to be written, or the call fails with -1. An unknown class gives
  // -2, an exception -4, and a table for a method without a colon -5.
  const struct {
    const char *arguments, *answer;
  } cases[] = {
      {"'Shell', 'nothing', nil", "true nil"},
      {"'Shell', 'nothing'", "false -1"},
      {"{}, 'nothing', nil", "false -1"},
      {"'Else', 'nothing', nil", "false -2"},
      {"'Shell', 'nothing', {}", "false -5"},
      {"'Shell', 'fail', nil", "false -4"},
      {"'Shell', 'list', nil", "true (\n    1,\n    two\n)"},
  };
  for (const auto& [arguments, answer] : cases)
    EXPECT_EQ(answer, scripts.run("return call(" + std::string(arguments) + ")")) << arguments;
}

TEST_F(BridgeTest, ADictionaryKeepsKindsAndPrecision) {
  // 16777217 is 2^24 + 1, the first whole number a float cannot hold. The key 3 returns as the
  // string '3' and the empty table is dropped.
  scripts.run(
      "good, back = call('Shell', 'echo', {x = 16777217, flag = true, name = 'a', cb = print, [3] = 0.1, t = {}})");
  EXPECT_EQ("true 16777217 true a nil", scripts.run("return good, back.x, back.flag, back.name, back.t"));
  EXPECT_EQ("true", scripts.run("return back['3'] == 0.1"));
  // A function travels as a positive number, the same one each time.
  EXPECT_EQ("true", scripts.run("return back.cb > 0 and select(2, call('Shell', 'echo', {print})) ['1'] == back.cb"));
}

}  // namespace
