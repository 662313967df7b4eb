/*
 * Reads scenes with triggers and checks what becomes of them: a game's own classes act on custom
 * events, and a script hook gets the triggers as JSON. In the native tests Ask is the condition
 * and Say the action, and both append to the global string notes, which fire empties before it
 * dispatches. The trigger manager is shared and keeps its triggers after the read, so each case
 * has to clear it.
 */
#include "engine/editor/studio/scenes/TriggerMng.h"

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"
#include "tests/editor/studio/scenes/SceneFiles.h"
#include "tests/support/ScriptTest.h"

using namespace engine;
using namespace studio;

namespace {

// ---- A game's own classes. Each has a word, which it notes when it is used ----

std::string notes;

template <class Base>
struct Worded : Base {
  void serialize(JsonCursor data) override {
    // In a binary file data is already the list of items, while in JSON it is the whole record.
    word = (data.isBinary() ? data : data["dataitems"]).at(0)["value"].asText();
  }
  void removeAll() override { notes += "-"; }
  std::string word;
};

struct Ask : Worded<BaseTriggerCondition> {
  bool detect() override {
    notes += word + "? ";
    return word == "yes";
  }
};

struct Say : Worded<BaseTriggerAction> {
  void done() override {
    // The manager goes while this action runs, and word is read afterwards, so the action has to
    // live until done returns.
    if (word == "quit") TriggerMng::destroyInstance();
    notes += word + " ";
  }
};

const ObjectFactory::TInfo ownClasses[] = {{"Ask", [] { return make<Ask>(); }}, {"Say", [] { return make<Say>(); }}};

class NativeTriggerTest : public EngineTest, protected SceneFiles {
 protected:
  static std::string part(Text className, Text word) {
    return "{" + text("classname", className) + R"(, "dataitems": [{"key": "word", )" + text("value", word) + "}]}";
  }
  static std::string trigger(Text conditions, Text actions, Text events = R"({"id": 3})") {
    return R"({"id": 1, )" + list("conditions", conditions) + "," + list("actions", actions) + "," +
           list("events", events) + "}";
  }
  std::string fire(Text event) {
    notes.clear();
    director->getEventDispatcher()->dispatchCustomEvent(event);
    return notes;
  }
};

class ScriptTriggerTest : public ScriptTest, protected SceneFiles {};

}  // namespace

TEST_F(NativeTriggerTest, FiresOnItsEventsWhenOneConditionHolds) {
  const std::string yes = part("Ask", "yes"), no = part("Ask", "no"), hello = part("Say", "hello");
  // Conditions are asked in order until one holds: no, yes, no stops after the second. Records of
  // an unknown class or the wrong kind are dropped, and with no condition left the trigger fires
  // freely. The event id -1 is ignored, but 0 is valid. quit destroys the manager, so the three
  // actions note a dash each before quit is noted, and no hello follows.
  const struct {
    std::string triggers, event, notes;
  } cases[] = {
      {trigger("", hello + "," + part("Say", "there")), "3", "hello there "},
      {trigger(no + "," + yes + "," + no, hello), "3", "no? yes? hello "},
      {trigger(no + "," + no, hello), "3", "no? no? "},
      {trigger(hello + "," + part("Unknown", ""), no + "," + hello), "3", "hello "},
      {trigger("", hello, R"({"id": -1}, {"id": 0})"), "0", "hello "},
      {trigger("", hello, R"({"id": -1}, {"id": 0})"), "-1", ""},
      {trigger("", hello) + "," + trigger("", hello), "3", "hello hello "},
      {trigger("", part("Say", "quit") + "," + hello) + "," + trigger("", hello), "3", "---quit "},
  };
  for (Text suffix : suffixes) {
    for (const auto& each : cases) {
      read(sceneFile("", each.triggers), suffix);
      frame();
      EXPECT_EQ(each.notes, fire(each.event)) << each.triggers;
      // After quit this makes a new manager. The dashes noted here vanish when fire clears notes.
      TriggerMng::getInstance()->removeAll();
      EXPECT_EQ("", fire(each.event)) << each.triggers;
    }
  }
}

TEST_F(ScriptTriggerTest, ScriptsGetTheTriggersAsCompactJson) {
  run("calls = '' function __onParseConfig(kind, text) calls = calls .. kind .. text end");
  const std::string items = R"([{"key":"a","value":2},{"key":"b","value":2.5},{"key":"c","value":"2"}])";
  const std::string first = R"({"actions":[{"classname":"Jump","dataitems":)" + items +
                            R"(}],"conditions":[],"events":[{"id":1},{"id":4}],"id":8})";
  for (Text suffix : suffixes) {
    run("calls = ''");
    read(sceneFile(""), suffix);
    read(sceneFile("", first + R"(, { "id": 9, "note": "x" })"), suffix);
    // The scene without triggers makes no call, and the other makes a single one for all its
    // triggers. Spaces are dropped, and the binary form loses the member note.
    EXPECT_EQ("1[" + first + (suffix == ".json" ? R"(,{"id":9,"note":"x"}])" : R"(,{"id":9}])"), run("return calls"));
  }
}

TEST_F(ScriptTriggerTest, TheHookFindsTheScenesNodesAndMayDoWhatItLikes) {
  write("other.json", sceneFile(""));
  for (const std::string code :
       {"reader:createNodeWithSceneFile('other.json')", "reader:createNodeWithSceneFile('level.json')",
        "ccs.SceneReader:destroyInstance()", "error('in the hook')"}) {
    // The hook counts and looks up the node before it runs the code of the case, so both results
    // hold even if that raises an error.
    run(R"(calls = 0
      function __onParseConfig()
        local reader = ccs.SceneReader:getInstance()
        calls, found = calls + 1, reader:getNodeByTag(5):getName() )" +
        code + " end");
    const Node* root = read(sceneFile(object(R"("objecttag": 5, "name": "door")"), R"({"id": 1})"), ".json");
    ASSERT_TRUE(root) << code;
    EXPECT_TRUE(root->getChildByName("door")) << code;
    // level.json has a trigger itself, so reading it again inside the hook could call the hook a
    // second time; the count must stay 1.
    EXPECT_EQ("1 door", run("return calls, found")) << code;
  }
}
