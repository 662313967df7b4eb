// Handlers of an honest game remove, move and add nodes and change the scene, in the middle of the very call that runs
// them. The engine then goes on with what is there, and lets a script reach nothing that is gone.
#include "engine/director/Director.h"
#include "engine/scene/core/Scene.h"
#include "engine/scripting/runtime/convert.h"
#include "tests/support/ScriptTest.h"

using namespace engine;

namespace {

class ActingHandlers : public ScriptTest {
 protected:
  ActingHandlers() {
    run(R"(
      director = cc.Director:getInstance()
      function on(node, wanted, act)                      -- acts at the first event of that name, and notes all
        node:registerScriptHandler(function(event)
          heard = (heard and heard .. ' ' or '') .. event
          if event == wanted then wanted = nil act() end
        end)
        return node
      end
      function drawn()                                    -- how many sprites the batch draws
        local sprites = batch:getDescendants()
        for _, sprite in ipairs(sprites) do sprite:release() end
        return #sprites
      end
      function picture() return cc.Sprite:createWithTexture(texture) end
      texture = cc.Sprite:create():getTexture()
      batch = cc.SpriteBatchNode:createWithTexture(texture) scene:addChild(batch))");
    frame();
  }
};

}  // namespace

TEST_F(ActingHandlers, GoOnWithWhatIsThere) {
  const struct {
    const char *code, *later, *result;  // `later` returns the result after two frames
  } cases[] = {
      // The last owner of what a call was given goes while it runs.
      {"gone = picture() scene:addChild(gone)",
       "on(gone, 'enter', function() gone:removeFromParent() end) batch:addChild(gone)"
       " return tolua.isnull(gone), batch:getChildrenCount()",
       "true 0"},
      {"gone = cc.Node:create() scene:addChild(gone) item = cc.MenuItemSprite:create(cc.Node:create(), nil, nil)"
       " scene:addChild(item)",
       "on(gone, 'enter', function() gone:removeFromParent() end) item:setNormalImage(gone)"
       " return tolua.isnull(gone), item:getChildrenCount()",
       "true 1"},
      {"gone = cc.ParticleSystemQuad:createWithTotalParticles(5) scene:addChild(gone)"
       " smoke = cc.ParticleBatchNode:createWithTexture(texture, 9) scene:addChild(smoke)",
       "on(gone, 'enter', function() gone:removeFromParent() end) smoke:addChild(gone)"
       " return tolua.isnull(gone), smoke:getChildrenCount()",
       "true 0"},

      // A batch holds its sprites and nothing else.
      {"parent = picture() scene:addChild(parent) local it = cc.Node:create() scene:addChild(it)"
       " on(it, 'exit', function() batch:addChild(parent) end) parent:addChild(it)",
       "return parent:getBatchNode() == batch, parent:getChildrenCount()", "true 0"},
      {"it = picture() batch:addChild(it) on(it, 'exit', function() batch:addChild(it) end) batch:removeChild(it)",
       "return drawn(), batch:getChildrenCount()", "0 0"},
      {"it = picture() batch:addChild(it) on(it, 'exit', function() batch:addChild(it) end) batch:removeAllChildren()",
       "return drawn(), batch:getChildrenCount()", "0 0"},
      {"up = picture() batch:addChild(up) it = picture() up:addChild(it) on(it, 'exit', function() up:addChild(it) end)"
       " up:removeChild(it)",
       "return drawn(), up:getChildrenCount()", "1 0"},
      {"up = picture() scene:addChild(up) it = picture() up:addChild(it)"
       " on(it, 'exit', function() batch:addChild(up) end) up:removeChild(it)",
       "return drawn(), up:getChildrenCount()", "1 0"},
      {"up = picture() scene:addChild(up) it = picture() up:addChild(it)"
       " on(it, 'exit', function() batch:addChild(up) end) up:removeAllChildren()",
       "return drawn(), up:getChildrenCount()", "1 0"},

      // Each exit follows an enter.
      {"heard = nil it = on(cc.Node:create(), '', print) other = cc.Node:create() local child = cc.Node:create()"
       " scene:addChild(other) scene:addChild(it) it:addChild(child)"
       " child:registerScriptHandler(function(event) if event == 'exit' and not moved then moved = true "
       "other:addChild(it)"
       " end end) it:removeFromParent()",
       "return heard, it:getParent() == other",
       "enter enterTransitionFinish exitTransitionStart exit enter enterTransitionFinish true"},
      {"heard = nil it = on(cc.Node:create(), '', print) local child = cc.Node:create() it:addChild(child)"
       " child:registerScriptHandler(function(event) if event == 'enter' then it:removeFromParent() end end)"
       " scene:addChild(it)",
       "return heard", "enter exit cleanup"},
      {"heard = nil local stencil = cc.Node:create() it = on(cc.ClippingNode:create(stencil), '', print)"
       " scene:addChild(it) stencil:registerScriptHandler(function(event) if event == 'exit' then "
       "it:removeFromParent() "
       "end end) it:removeFromParent()",
       "return select(2, heard:gsub('%f[%w]exit%f[%W]', ''))", "1"},

      {"away = cc.ParallaxNode:create() scene:addChild(away) local it = cc.Node:create()"
       " local function add() away:addChild(it, 0, {x=1, y=1}, {x=0, y=0}) end add() on(it, 'exit', add)"
       " away:removeChild(it)",
       "away:setPosition(5, 5) return away:getChildrenCount()", "0"},

      // What was chosen last is shown.
      {"pages = { cc.Layer:create(), cc.Layer:create(), cc.Layer:create() } tabs = "
       "cc.LayerMultiplex:create(unpack(pages))"
       " scene:addChild(tabs) on(pages[1], 'exit', function() tabs:switchTo(2) end) tabs:switchTo(1)",
       "return tabs:getChildrenCount(), pages[3]:getParent() == tabs", "1 true"},
      {"toggle = cc.MenuItemToggle:create(cc.MenuItemFont:create('a'), cc.MenuItemFont:create('b'),"
       " cc.MenuItemFont:create('c')) scene:addChild(toggle)"
       " on(toggle:getSelectedItem(), 'exit', function() toggle:setSelectedIndex(2) end) toggle:setSelectedIndex(1)",
       "return toggle:getChildrenCount(), toggle:getSelectedIndex(), toggle:getSelectedItem():getParent() == toggle",
       "1 2 true"},
      {"tabs:switchTo(0) on(pages[1], 'exit', function() tabs:switchTo(0) end) tabs:switchTo(1)",
       "return tabs:getChildrenCount(), pages[1]:getParent() == tabs, pages[1]:isRunning()", "1 true true"},
      {"toggle:setSelectedIndex(0)"
       " on(toggle:getSelectedItem(), 'exit', function() toggle:setSelectedIndex(0) end) toggle:setSelectedIndex(1)",
       "return toggle:getChildrenCount(), toggle:getSelectedIndex(), toggle:getSelectedItem():isRunning()", "1 0 true"},
  };
  for (const auto& [code, later, result] : cases) {
    run("batch:removeAllChildren() " + std::string(code));
    frames(2);
    EXPECT_EQ(result, run(later)) << code;
    frame();
  }
}

TEST_F(ActingHandlers, ReachNoObjectThatEnds) {
  run(R"(
    page = cc.Layer:create() page:retain()
    tabs = cc.LayerMultiplex:create(page)
    on(page, 'cleanup', function()
      seen = { tolua.isnull(tabs), page:getParent(), pcall(tabs.addLayer, tabs, cc.Layer:create()) }
    end))");
  frame();
  EXPECT_EQ("true nil false", run("return seen[1], seen[2], seen[3]"));
  run(R"(
    item = cc.MenuItemFont:create('on') item:retain()
    toggle = cc.MenuItemToggle:create(item)
    on(item, 'cleanup', function() seen = { tolua.isnull(toggle), item:getParent() } end))");
  frame();
  EXPECT_EQ("true nil", run("item:release() page:release() return seen[1], seen[2]"));
}

// The scene under the top is cleaned up at once, since it is not shown.
TEST_F(ActingHandlers, ChangeTheSceneWhileTheDirectorTakesOthersOff) {
  const char* changes[] = {"director:replaceScene(last)", "director:popToRootScene() director:replaceScene(last)",
                           "director:popToRootScene() director:pushScene(last)"};
  for (const char* take : {"director:popToRootScene()", "director:popToSceneStackLevel(2)", "director:popScene()",
                           "director:replaceScene(cc.Scene:create())"})
    for (const char* change : changes) {
      run("last = cc.Scene:create() last:retain() director:pushScene(cc.Scene:create())"
          " director:pushScene(on(cc.Scene:create(), 'cleanup', function() " +
          std::string(change) + " end))");
      if (std::string(take).find("To") != std::string::npos) run("director:pushScene(cc.Scene:create())");
      run(take);
      frames(2);
      EXPECT_EQ("true", run("last:release() return director:getRunningScene() == last")) << take << ' ' << change;
      run("director:popToRootScene()");
      frame();
    }
}

TEST_F(ActingHandlers, KeepTheEventThatTheyGot) {
  run(R"(
    kept = {}
    function keep(event)
      local node = cc.Node:create() node:setUserObject(event) scene:addChild(node) kept[#kept + 1] = node
    end
    local touch, key = cc.EventListenerTouchAllAtOnce:create(), cc.EventListenerKeyboard:create()
    touch:registerScriptHandler(function(touches, event) keep(event) end, 44)
    key:registerScriptHandler(function(code, event) keep(event) end, 38)
    local dispatcher = director:getEventDispatcher()
    dispatcher:addEventListenerWithFixedPriority(touch, 1) dispatcher:addEventListenerWithFixedPriority(key, 1))");
  touchBegan(10, 10);
  touchEnded(10, 10);
  press(kit::Key(10));
  frames(2);
  run("for i = 1, 2 do director:getEventDispatcher():dispatchEvent(kept[i]:getUserObject()) end");
  EXPECT_EQ("4", run("return #kept")) << "each was heard twice";
}

TEST_F(ActingHandlers, KeepAnEventBeyondTheDirector) {
  run(R"(
    kept = CCArray:create() kept:retain()
    for _, name in ipairs { "update", "visit", "draw" } do
      local listener = cc.EventListenerCustom:create("director_after_" .. name, function(event)
        if not kept:containsObject(event) then kept:addObject(event) end
      end)
      director:getEventDispatcher():addEventListenerWithFixedPriority(listener, 1)
    end)");
  frame();
  director->end();
  frame();
  EXPECT_EQ("director_after_draw", run("local name = kept:objectAtIndex(2):getEventName() kept:release() return name"));
}

// A list for a script is made while the collector runs, and with it the finalizers of scripts.
TEST_F(ActingHandlers, EmptyTheListThatIsBeingPushed) {
  Node* parent = Node::create();
  scene->addChild(parent);
  for (int i = 0; i < 500; ++i) parent->addChild(Node::create());
  frame();
  script::Conv<Node*>::push(scripts.state(), parent);
  lua_setglobal(scripts.state(), "parent");
  EXPECT_EQ("500 0 true", run(R"(
    function collectLater(cycles)
      getmetatable(newproxy(true)).__gc = function()
        if cycles > 0 then collectLater(cycles - 1) else parent:removeAllChildren() end
      end
    end
    collectgarbage('setpause', 0) collectgarbage('setstepmul', 1000000)  -- one each time that something is made
    collectLater(50) collectgarbage('restart')
    local children = parent:getChildren()
    return #children, parent:getChildrenCount(), tolua.isnull(children[500]))"));
}

// They run in the opposite order of their making.
TEST_F(ActingHandlers, SeeLiveObjectsInTheLastFinalizers) {
  run("parent, child = cc.Node:create(), cc.Node:create() scene:addChild(parent) parent:addChild(child)");
  frame();
  run(R"(
    getmetatable(newproxy(true)).__gc = function() child:setTag(child:getTag() + 1) end
    getmetatable(newproxy(true)).__gc = function() parent:removeAllChildren() end)");
}

// A collection may start where the engine has no script's call to end.
TEST_F(ActingHandlers, OnlyLogTheErrorOfAFinalizer) {
  run(R"(
    local first = newproxy(true)
    local events = getmetatable(first)
    events.__gc = print
    events.__gc = function(proxy) error(type(proxy) .. ' mine') end
    events.__len = function() return 7 end
    assert(#newproxy(first) == 7 and events.__len() == 7 and getmetatable(newproxy(first)) == events))");
  lua_gc(scripts.state(), LUA_GCCOLLECT, 0);
  const std::string log = scripts.takeLog();
  EXPECT_NE(log.npos, log.find("userdata mine")) << log;
}

// ---- Things that hold themselves ----

TEST_F(ActingHandlers, ThingsThatHoldThemselvesEndSomewhere) {
  const std::pair<const char*, const char*> cases[] = {
      {"local a, b = cc.MenuItemToggle:create(cc.MenuItemFont:create('a')), "
       "cc.MenuItemToggle:create(cc.MenuItemFont:create('b')) a:setSubItems({a, b}) b:addSubItem(a)"
       " a:setSelectedIndex(0) b:setSelectedIndex(0) a:selected() a:unselected() a:setEnabled(false)"
       " local shown = a:getSelectedItem() == b a:setSubItems({}) b:setSubItems({}) return shown",
       "true"},
      {"local list = CCArray:create() list:addObject(list) list:addObject(CCArray:createWithObject(list))"
       " local copy = CCArray:createWithArray(list):count() list:removeAllObjects() return copy",
       "2"},
      {"local view, away = ccui.ListView:create(), cc.Node:create() local inner = view:getInnerContainer()"
       " scene:addChild(view) away:addChild(inner) inner:removeFromParent() view:removeAllProtectedChildren()"
       " inner:addChild(view) view:setContentSize({width=9, height=9}) return view:getParent() == scene, "
       "#view:getChildren()",
       "true 0"},
      {"local up, down = cc.Node:create(), cc.Node:create() scene:addChild(up) up:addChild(down) down:setParent(nil)"
       " down:addChild(up) return up:getParent() == scene",
       "true"},
  };
  for (const auto& [code, result] : cases) {
    EXPECT_EQ(result, run(code)) << code;
    frames(2);
  }
}
