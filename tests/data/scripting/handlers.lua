-- Script functions for every kind of event, each of which changes the scene, the listeners, the timers and itself while
-- the engine is still calling. HandlersTest.cpp runs turn() between touches, keys and frames.

local random = math.random
local director = cc.Director:getInstance()
local scheduler, dispatcher = director:getScheduler(), director:getEventDispatcher()
local root = cc.Scene:create()
director:replaceScene(root)

local nodes, timers, listeners, routines, scenes = {}, {}, {}, {}, 0
local function flip() return random(2) == 1 end
local function alive(object) return object and not tolua.isnull(object) end
local function any()                                       -- a living node; the scene if there is no better one
  local node = nodes[random(12)]
  return alive(node) and node or alive(root) and root or director:getRunningScene()
end

local changes, depth = {}, 0
local function change() changes[random(#changes)]() end
calls = 0
local function handler()
  depth, calls = depth + 1, calls + 1
  if depth < 4 then for _ = 1, random(0, 2) do change() end end
  depth = depth - 1
  return random(4) > 1
end

local makers = { cc.Node, cc.Layer, cc.Sprite, cc.GLNode }
local function make()
  local node = makers[random(#makers)]:create()
  node:setContentSize { width = 300, height = 300 }
  node:setPosition(random(200), random(200))
  nodes[random(12)] = node
  return node
end
local function holds(node, child)                          -- whether the node stands below the child, or is it
  while node and node ~= child do node = node:getParent() end
  return node
end

function cc.Node:EventDispatcher(_, event)
  assert(event.mode == 1 and event.x or event.mode == 0 and event.points)
  return handler()
end

changes = {
  -- the tree
  function() any():addChild(make(), random(-2, 2)) end,
  function() any():addChild(make(), random(-2, 2)) end,
  function() any():removeFromParent(flip()) end,
  function() any():removeAllChildren() end,
  function()                                               -- to another place
    local node, parent = any(), any()
    node:retain() node:removeFromParent()
    if alive(parent) and node ~= director:getRunningScene() and not holds(parent, node) then parent:addChild(node) end
    node:release()
  end,
  function() any():enumerateChildren("//.*", handler) end,
  function()
    for _, child in ipairs(any():getChildren()) do
      handler()
      if flip() and alive(child) then child:removeFromParent() end
    end
  end,
  -- life, frames, drawing
  function() any():registerScriptHandler(handler) end,
  function() any():unregisterScriptHandler() end,
  function() any():scheduleUpdateWithPriorityLua(handler, random(-1, 1)) end,
  function() any():unscheduleUpdate() end,
  function() if flip() then any():pause() else any():resume() end end,
  function() local node = any() if node.registerScriptDrawHandler then node:registerScriptDrawHandler(handler) end end,
  -- touches and keys
  function() cc.Node.setTouchEnabled(any(), random(3) > 1) end,
  function() cc.Node.setTouchMode(any(), random(0, 1)) end,
  function() local node = any() node:setTouchSwallowEnabled(flip()) node:setTouchCaptureEnabled(random(4) > 1) end,
  function() any():removeTouchEvent() end,
  function()
    local layer = any()
    if not layer.registerScriptTouchHandler then return end
    layer:registerScriptTouchHandler(handler, flip(), random(-1, 1), flip()) layer:setTouchEnabled(random(3) > 1)
    layer:registerScriptKeypadHandler(handler) layer:setKeyboardEnabled(flip())
  end,
  function()
    local item = cc.MenuItemFont:create "item"
    item:registerScriptTapHandler(handler)
    any():addChild(cc.Menu:create(item))
    if flip() then item:activate() end
  end,
  -- listeners
  function()
    local class, first = unpack(({ { cc.EventListenerTouchOneByOne, 40 }, { cc.EventListenerTouchAllAtOnce, 44 },
      { cc.EventListenerKeyboard, 38 }, { cc.EventListenerMouse, 48 } })[random(4)])
    local listener = class:create()
    for kind = first, first + 3 do listener:registerScriptHandler(handler, kind) end
    listeners[random(6)] = listener
    if flip() then dispatcher:addEventListenerWithSceneGraphPriority(listener, any())
    else dispatcher:addEventListenerWithFixedPriority(listener, random(3)) end
  end,
  function()
    local listener = cc.EventListenerCustom:create("event", handler)
    listeners[random(6)] = listener
    dispatcher:addEventListenerWithFixedPriority(listener, random(3))
  end,
  function() dispatcher:dispatchEvent(cc.EventCustom:new "event") end,
  function() local old = listeners[random(6)] if alive(old) then dispatcher:removeEventListener(old) end end,
  function() dispatcher:removeEventListenersForTarget(any(), flip()) end,
  -- timers, actions, coroutines
  function() timers[random(8)] = scheduler:scheduleScriptFunc(handler, random(0, 2) / 60, random(5) == 1) end,
  function() scheduler:unscheduleScriptEntry(timers[random(8)] or 0) end,
  function()
    any():runAction(cc.Sequence:create(cc.DelayTime:create(random(0, 3) / 60), cc.CallFunc:create(handler, {}),
      cc.RemoveSelf:create(), cc.CallFunc:create(handler)))
  end,
  function() any():runAction(cc.Repeat:create(cc.Spawn:create(cc.CallFunc:create(handler), cc.FadeIn:create(0.02)), 3)) end,
  function() any():stopAllActions() end,
  function() routines[random(4)] = coroutine.create(function() while true do change() coroutine.yield() end end) end,
  function() local old = routines[random(4)] if old then coroutine.resume(old) end end,
  -- scenes
  function()
    if random(12) > 1 then return end
    root = cc.Scene:create()
    root:addChild(make())
    director:replaceScene(flip() and cc.TransitionFade:create(0.03, root) or root)
  end,
  function()
    if random(12) > 1 then return end
    local scene = cc.Scene:create()
    scene:registerScriptHandler(handler)
    director:pushScene(scene)
    scenes = scenes + 1
  end,
  function() if scenes > 0 and random(6) == 1 then scenes = scenes - 1 director:popScene() end end,
  -- memory, mistakes
  function() collectgarbage() end,
  function() local node = any() node.other, node.handler = any(), handler if flip() then tolua.setpeer(node, nil) end end,
  function() if depth > 0 and flip() then error("on purpose", 0) end end,
}

function turn(seed)
  if seed then math.randomseed(seed) end
  for _ = 1, 6 do
    local good, text = pcall(change)
    assert(good or tostring(text):find "on purpose" or tostring(text):find "invalid 'self'", text)
  end
end
