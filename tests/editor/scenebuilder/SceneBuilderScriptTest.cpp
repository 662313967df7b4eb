/*
 * Checks what scripts can do with scene documents: load them, connect functions to their
 * callbacks, run their timelines and get a clear answer to wrong calls. A test builds a document
 * from C++ records; showByScript writes it as 'title', lets a script load it and adds the root to
 * the scene. Later snippets use the globals which that script leaves behind, so showByScript has
 * to run before them. Taps and frames then drive the scene from C++, and results come back as
 * strings, pixels and counters.
 */
#include "engine/editor/scenebuilder/NodeLoaderLibrary.h"
#include "engine/editor/scenebuilder/loaders.h"
#include "engine/events/EventAcceleration.h"
#include "engine/events/EventDispatcher.h"
#include "engine/scene/layer/Layer.h"
#include "tests/editor/scenebuilder/Documents.h"

namespace documents {

namespace {

class CCBScriptTest : public Documents {
 protected:
  // A second call in the same test overwrites 'title' and replaces the globals, but leaves the
  // earlier root in the scene. hears(word) makes a function that appends the word and a space, so
  // expected texts end in a space.
  void showByScript(const Document& document) {
    write("title", document);
    run(R"(proxy = cc.CCBProxy:create()
           reader = proxy:createCCBReader()
           root = proxy:readCCBFromFile('title', reader)
           manager = root:getUserObject()
           scene:addChild(root)
           heard = ''
           function hears(word) return function() heard = heard .. word .. ' ' end end)");
  }
};

struct Board : Layer {
  void onTouchesBegan(const std::vector<Touch*>& touches, Event* event) override {
    ++taps;
    Layer::onTouchesBegan(touches, event);
  }
  int taps = 0;
};
// Inherits the property handling of LayerLoader and changes just the class of the created node, so
// a Board takes isTouchEnabled as a plain layer does.
struct BoardLoader : LoaderOf<BoardLoader, LayerLoader> {
  Node* createNode(Node*, CCBReader*) override { return make<Board>(); }
};

// Refers to the nested document 'spinner', which both users write before loading this one. The
// root has the outlet 'all' and comes before its children, so the label is entry 2 of the outlet
// lists.
Document title() {
  const Record item{
      .kind = "CCMenuItemImage",
      .properties = {
          position(100, 100), picture("normalSpriteFrame", "green"), {MENU_CALLBACK, "block", {"play", OF_ROOT}}}};
  // 33 is 32 + 1, two bits of an event mask. With both connected, one tap runs the callback twice,
  // hence 'quit quit' in the first test.
  const Record button{.kind = "CCControlButton",
                      .properties = {position(200, 100),
                                     picture("backgroundSpriteFrame|1", "blue"),
                                     {SIZE, "preferedSize", {40.f, 40.f, 0u}},
                                     {CONTROL_CALLBACK, "ccControl", {"quit", OF_OWNER, 33u}}}};
  const Record menu{
      .kind = "CCMenu", .properties = {position(0, 0), {CHECK, "isTouchEnabled", {byte(1)}}}, .children = {item}};
  const Record label{
      .kind = "CCLabelTTF", .outlet = "label", .tracks = {slide(100, 100, 1)}, .properties = {position(0, 0)}};
  return {true,
          {{"idle", 1, 0, {{1.f, "round", OF_ROOT}}}, {"aside"}},
          0,
          {.kind = "CCLayer", .outlet = "all", .children = {menu, button, label, nested("spinner")}}};
}

}  // namespace

TEST_F(CCBScriptTest, ATitleScreenShowsAnswersTapsAndChangesItsTimeline) {
  write("spinner", spinner(true));
  showByScript(title());
  EXPECT_EQ("true true 1:round label", run(R"(
    label = manager:getDocumentOutletNodes()[2]
    proxy:setCallback(manager:getDocumentCallbackNodes()[1], function()
      manager:runAnimationsForSequenceNamedTweenDuration('aside', 1)
    end)
    proxy:setCallback(reader:getOwnerCallbackNodes()[1], hears('quit'), reader:getOwnerCallbackControlEvents()[1])
    local text = manager:getKeyframeCallbacks()[1]
    manager:setCallFuncForLuaCallbackNamed(cc.CallFunc:create(hears('round')), text)
    manager:runAnimationsForSequenceNamed('idle')
    return reader:getOwner() == proxy, reader:getAnimationManagersForNodes()[2] == manager, text,
           manager:getDocumentOutletNames()[2])"));
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(100, 100));
  EXPECT_COLOR(Color4B::BLUE, pixel(200, 100));
  // Passes the 1 second at which 'round' sits on the idle timeline, so that word is heard before
  // the tap.
  frame(1.1);
  tap(200, 100);
  EXPECT_EQ("round quit quit ", run("return heard"));
  tap(100, 100);
  play(0.5f);
  // Half of the 1 second tween has passed, so the label is half way between 0 and 100. Adding 0.5
  // before floor rounds to the nearest whole number and hides small errors of summed frame times.
  EXPECT_EQ("aside 50", run("return manager:getRunningSequenceName(), math.floor(label:getPositionX() + 0.5)"));
  EXPECT_EQ("", log());
}

TEST_F(CCBScriptTest, RemovedInOneOfItsOwnCallbacksAllOfItIsFreed) {
  write("spinner", spinner(true));
  // The first two cases fire by a tap, the third by the timeline, so it needs no place. Its second
  // call passes nil and must leave the first function connected, since nothing else would remove
  // the root there.
  const std::pair<const char*, Vec2> cases[] = {
      {"proxy:setCallback(manager:getDocumentCallbackNodes()[1], leave)", {100, 100}},
      {"proxy:setCallback(reader:getOwnerCallbackNodes()[1], leave, 32)", {200, 100}},
      {"manager:setCallFuncForLuaCallbackNamed(cc.CallFunc:create(leave), '1:round') "
       "manager:setCallFuncForLuaCallbackNamed(nil, '1:round')",
       {}},
  };
  for (const auto& [connect, place] : cases) {
    showByScript(title());
    // Collects 7 objects: the root, two managers and the root's four children (menu, button,
    // label, nested document). unpack has to stand last, as Lua cuts a call in the middle of a
    // list to one value.
    run("function leave() root:removeFromParent() end " + std::string(connect) + R"(
         manager:runAnimationsForSequenceNamed('idle')
         all = {root, manager, reader:getAnimationManagersForNodes()[1], unpack(root:getChildren())})");
    frame();
    tap(place.x, place.y);
    frames(2, 1.1);
    EXPECT_EQ("7", run("local gone = 0 for _, each in ipairs(all) do gone = gone + (tolua.isnull(each) and 1 or 0) end "
                       "return gone"))
        << connect;
  }
}

TEST_F(CCBScriptTest, ListsKeepNodesOfClassesThatScriptsDoNotKnow) {
  showByScript(
      {true, {}, -1, {.children = {{.kind = "CCBFile", .outlet = "a"}, {.kind = "CCLayerGradient", .outlet = "b"}}}});
  // A node whose class scripts do not know is listed as cc.Node and keeps its place, so the second
  // node still belongs to the outlet 'b'.
  EXPECT_EQ("cc.Node No Support cc.LayerGradient nil", run(R"(
    local nodes = manager:getDocumentOutletNodes()
    return tolua.type(nodes[1]), proxy:getNodeTypeName(nodes[1]), proxy:getNodeTypeName(nodes[2]),
           proxy:getNodeTypeName(nil))"));
}

TEST_F(CCBScriptTest, AScriptHearsOnceWhatTheDocumentEnabledAndCanSwitchItOff) {
  NodeLoaderLibrary::getInstance()->registerNodeLoader("Board", BoardLoader::create());
  const std::string both = "root:setTouchEnabled(true) root:setAccelerometerEnabled(true)";
  // The document has enabled both inputs already. Enabling them again from the script must not
  // register the layer twice, so the cases with and without it expect the same text.
  const std::pair<std::string, std::string> cases[] = {
      {"CCLayer", ""}, {"CCLayer", both}, {"Board", ""}, {"Board", both}};
  for (const auto& [kind, enable] : cases) {
    showByScript(
        {.root = {.kind = kind,
                  .properties = {{CHECK, "isTouchEnabled", {byte(1)}}, {CHECK, "isAccelerometerEnabled", {byte(1)}}}}});
    run("root = tolua.cast(root, 'cc.Layer')");
    // The root that was just added is the last child. The cast gives null for a plain CCLayer.
    const auto* board = dynamic_cast<Board*>(scene->getChildren().back());
    if (!board) {
      EXPECT_EQ("true", run("return root:isTouchEnabled()"));
    }
    run("root:registerScriptTouchHandler(hears('touch'), true) root:registerScriptAccelerateHandler(hears('tilt')) " +
        enable);
    const auto stir = [&] {
      tap(10, 10);
      EventAcceleration tilt{Acceleration()};
      scene->getEventDispatcher()->dispatchEvent(&tilt);
    };
    stir();
    // After this the second stir adds no word, while Board::onTouchesBegan is still reached and
    // brings taps from 1 to 2.
    run("root:setTouchEnabled(false) root:setAccelerometerEnabled(false)");
    stir();
    if (board) {
      EXPECT_EQ(2, board->taps) << "what its class listens to stays on";
    }
    EXPECT_EQ("touch touch tilt ", run("root:removeFromParent() return heard")) << kind << ' ' << enable;
  }
}

TEST_F(CCBScriptTest, ABaseValueOfAScriptCountsFromTheNextStart) {
  showByScript({false, {{"rest"}, {"slide"}}, -1, {.tracks = {slide(0, 1, 1)}}});
  // Unit 5 multiplies by the resolution scale: 7 * 2 = 14 and 8 * 2 = 16.
  EXPECT_EQ("14 16", run(R"(cc.CCBReader:setResolutionScale(2)
                            manager:setBaseValue({7, 8, 5}, root, 'position')
                            manager:runAnimationsForSequenceIdTweenDuration(0, 0)
                            return root:getPosition())"));
}

TEST_F(CCBScriptTest, LoadingTakesAnOwnerAndASizeAndMistakesHaveTheirMessages) {
  showByScript({.root = {.properties = {size(100, 100, 1)}}});
  // The root takes 100 percent of the size around it: 480 when the call gives no size, 30 when it
  // passes one. Loading without an owner leaves the reader with none, although the proxy was its
  // owner before.
  EXPECT_EQ("480 nil", run("return reader:load('title'):getContentSize().width, reader:getOwner()"));
  EXPECT_EQ("30 true", run("return reader:load('title', root, {width = 30, height = 9}):getContentSize().width, "
                           "reader:getOwner() == root"));
  // select('#') counts results, so 0 means that nothing at all is returned, unlike the nil of the
  // failed reads that follow.
  EXPECT_EQ("0 0", run("return select('#', reader:load({})), select('#', reader:load('title', nil, 3))"));
  EXPECT_EQ("nil nil", run("return proxy:readCCBFromFile('title', nil), proxy:readCCBFromFile('missing', reader)"));
  const std::pair<const char*, const char*> cases[] = {
      {"reader:load(1, 2, 3, 4)", "cc.CCBReader:load has wrong number of arguments: 4, was expecting 1\n"},
      {"cc.CCBProxy:create(1)",
       "cc.CCBProxy:create function of CCBProxy has wrong number of arguments: 1, was expecting 0\n"},
      {"proxy:readCCBFromFile()",
       "cc.CCBReader:readCCBFromFile function of CCBProxy  has wrong number of arguments: 0, was expecting 2\n"},
      {"proxy:setCallback()", " cc.CCBProxy:setCallback has wrong number of arguments: 0, was expecting 2\n"},
      {"manager:getSequenceId({})", "lua_engine_scenebuilder_CCBAnimationManager_getSequenceId"},
  };
  for (const auto& [code, message] : cases) EXPECT_NE(std::string::npos, error(code).find(message)) << error(code);
}

}  // namespace documents
