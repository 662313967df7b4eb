-- Calls every function that the engine binds, with arguments that no sane script would pass. RandomCallsTest.cpp runs
-- step() until it answers false, with frames between.

-- ---- What is called ----

local skipped = {                                          -- they end the program, wait for something outside, or leak
  ["cc.Director.endToLua"] = true, ["cc.Director.popScene"] = true, ["cc.Director.popToSceneStackLevel"] = true,
  ["cc.GLView.end"] = true, ["cc.Application.openURL"] = true,
  ["cc.Console.wait"] = true, ["cc.Console.listenOnTCP"] = true, ["cc.Console.listenOnFileDescriptor"] = true,
  ["cc.Ref.retain"] = true,
  ["cc.XMLHttpRequest.send"] = true, ["cc.AssetsManager.checkUpdate"] = true, ["cc.AssetsManager.update"] = true,
  ["cc.WebSocket.create"] = true, ["cc.WebSocket.createByAProtocol"] = true, ["cc.WebSocket.createByProtocolArray"] = true,
}

local functions = {}                                       -- { name, function, class table or nil }
local seen = { [_G] = true }
local function collect(prefix, table, class)
  for name, value in pairs(table) do
    local full = prefix .. tostring(name)
    if type(name) ~= "string" or name:sub(1, 1) == "." or standard[full] or skipped[full] then
    elseif type(value) == "function" and debug.getinfo(value, "S").what == "C" then
      functions[#functions + 1] = { full, value, class }
    elseif type(value) == "table" and not seen[value] then
      seen[value] = true
      if rawget(value, ".isclass") then collect(full .. ".", getmetatable(value), value) else collect(full .. ".", value) end
    end
  end
end
collect("", _G)
table.sort(functions, function(a, b) return a[1] < b[1] end)

-- ---- What they are called with ----

local random = math.random
local function pick(list) return list[random(#list)] end

local numbers = { 0, 1, 2, 3, -1, 0.5, 7, 100, 255, 65536, 2 ^ 31, -2 ^ 31, 2 ^ 53, 1e30, -1e30, 1 / 0, -1 / 0, 0 / 0 }
local texts = { "", "a", "1", "-7", "%s%n%d", "a\0b", ".", "missing.png", "\255\254", ("long "):rep(2000), "a_position",
  picture, picture, "<plist><dict><key>a</key>", "cc.Node", "score" }

local anything = {}                                        -- converts to nearly every value type
for _, name in ipairs { "x", "y", "z", "w", "width", "height", "r", "g", "b", "a", "c", "d", "tx", "ty", "src", "dst" } do
  anything[name] = 1
end
for i = 1, 16 do anything[i] = i % 5 == 1 and 1 or 0 end
local endless = {} endless[1] = endless endless.x = endless endless.self = endless
local points = { { x = 0, y = 0 }, { x = 5, y = 9 }, { x = 50, y = 9 }, { x = 1e30, y = 0 / 0 } }

-- Objects by the functions of their class and of each base. The first four of each stay alive, the others end with the
-- frame unless the engine keeps them.
local objects, lists = {}, {}
local function keep(value)
  if type(value) ~= "userdata" or tolua.isnull(value) then return end
  local class = getmetatable(value)
  while type(class) == "table" do
    if not objects[class] then objects[class] = {} lists[#lists + 1] = objects[class] end
    local list = objects[class]
    local place = #list < 8 and #list + 1 or random(8)
    if place <= 4 then hold(value, list[place]) end
    list[place] = value
    class = getmetatable(class)
  end
end

local function object() return #lists > 0 and pick(pick(lists)) or nil end
local common = { "Node", "Sprite", "Layer", "Scene", "Texture2D", "SpriteFrame", "Animation", "FiniteTimeAction",
  "PhysicsBody" }
local function oneOf(class) return pick(objects[getmetatable(cc[class])] or { cc.Node:create() }) end
local function useful() return oneOf(pick(common)) end

-- What the handlers of an honest game do, in the middle of whatever has called them.
local deeds = {
  function(node) node:removeFromParent() end, function(node) node:removeFromParentAndCleanup(false) end,
  function(node) node:getParent():removeAllChildren() end, function(node) node:removeAllChildren() end,
  function(node, director) director:getRunningScene():addChild(node) end,
  function(node) oneOf "Node":addChild(node) end, function(node) node:addChild(oneOf "Node") end,
  function(node) oneOf "SpriteBatchNode":addChild(oneOf "Sprite") end,
  function(node) oneOf "Sprite":addChild(oneOf "Sprite") end,
  function(node) oneOf "ParticleBatchNode":addChild(oneOf "ParticleSystem") end,
  function(node) oneOf "LayerMultiplex":addLayer(oneOf "Layer") oneOf "LayerMultiplex":switchTo(random(0, 2)) end,
  function(node) oneOf "MenuItemToggle":setSelectedIndex(random(0, 2)) end,
  function(node) oneOf "MenuItemSprite":setNormalImage(node) end,
  function(node) node:setLocalZOrder(random(-2, 2)) end, function(node) node:setVisible(not node:isVisible()) end,
  function(node) node:runAction(oneOf "FiniteTimeAction") end, function(node) node:stopAllActions() end,
  function(node) node:cleanup() end, function(node) node:unscheduleUpdate() end,
  function(node) node:getEventDispatcher():removeEventListenersForTarget(node) end,
  function(node, director) director:pushScene(cc.Scene:create()) end,
  function(node, director) director:pushScene(cc.Scene:create()) director:popScene() end,
  function(node, director) director:popToRootScene() end,
  function(node, director) director:replaceScene(cc.Scene:create()) end,
}
local running = 0
local function callback(...)
  for i = 1, select("#", ...) do keep((select(i, ...))) end
  if running < 3 and random(3) == 1 then
    running = running + 1
    pcall(pick(deeds), oneOf "Node", cc.Director:getInstance())
    running = running - 1
  end
  return pick(numbers)
end
local kinds = {
  function() return pick(numbers) end, function() return pick(numbers) end, function() return random(20) end,
  function() return pick(texts) end, function() return anything end, function() return anything end,
  object, object, useful, useful, useful, function() return random(2) == 1 end, function() return nil end,
  function() return callback end, function() return endless end, function() return points end, function() return {} end,
  function() return { object(), object(), 5, object() } end, function() return io.stdout end,
  function() return cc.Node end, function() return { x = random(100), y = random(100), width = 30, height = 40 } end,
}

-- Mostly an object that the function is for, or its class: more comes of that than a refusal.
local makers = {}                                          -- by class: what made an object of it
local function self(class)
  local choice, own = random(10), objects[getmetatable(class)]
  if not class or choice == 1 then return pick(kinds)() end
  if choice == 2 or not own then return class end
  local object = pick(own)
  if choice > 3 and tolua.isnull(object) then
    local good, new = pcall(unpack(makers[getmetatable(class)] or { type }, 1, 10))
    if good and type(new) == "userdata" then keep(new) return new end
  end
  return object
end

local function release(value)                              -- the references that come with some results
  if type(value) == "table" then for _, item in ipairs(value) do item:release() end elseif value then value:release() end
end
local given = { ["cc.RenderTexture.newImage"] = true, ["cc.SpriteBatchNode.getDescendants"] = true }

local function call(entry)
  local arguments = { [0] = self(entry[3]) }
  local count = random(3) > 1 and entry.expected or random(0, 7)
  local one, other = pick(kinds), pick(kinds)              -- few kinds in a call: so they fit more often
  for i = 1, count do arguments[i] = (random(20) == 1 and pick(kinds) or random(2) == 1 and one or other)() end
  trace(entry[1])
  local results = { pcall(entry[2], unpack(arguments, 0, count)) }
  if results[1] then
    if given[entry[1]] then release(results[2]) end
    if type(results[2]) == "userdata" and not entry[1]:match "%.get[^.]*$" or entry[1]:match "%.getInstance$" then
      makers[getmetatable(results[2])] = { entry[2], unpack(arguments, 0, count) }
    end
    for i = 2, #results do keep(results[i]) end
  else
    entry.expected = entry.expected or tonumber(tostring(results[2]):match "was expecting (%d+)")
  end
end

-- ---- Steps ----

local creators = {}                                        -- come first: the others need objects
for _, entry in ipairs(functions) do
  local name = entry[1]:match "[^.]+$"
  if name:match "^create" or name == "new" or name == "construct" or name == "getInstance" then creators[#creators + 1] = entry end
end
for round = 1, 2 do for i, entry in ipairs(creators) do table.insert(functions, i, entry) end end

-- No random name is that of a model.
keep(cc.Sprite3D:create(model)) keep(cc.Animation3D:create(model)) keep(cc.Animate3D:create(cc.Animation3D:create(model)))
keep(cc.Sprite3D:create(model):getMesh()) keep(cc.Sprite3D:create(model):getAttachNode "hand")
-- Nor that of a skeleton, which plays so that its handlers are reached.
local skeleton = sp.SkeletonAnimation:create(figure .. ".json", figure .. ".atlas")
skeleton:setAnimation(0, "walk", true) keep(skeleton)

-- A world in the running scene, with bodies that touch, joints of each kind and a listener. Contacts and their records
-- last only as long as a handler: it calls their functions.
local ofContacts = {}
for _, entry in ipairs(functions) do
  if entry[1]:match "^cc%.PhysicsContact" then ofContacts[#ofContacts + 1] = entry end
end
local contacts = 0
local function simulate(stage)
  local scene, at = cc.Scene:createWithPhysics(), { x = 1, y = 1 }
  local bodies, listener = {}, cc.EventListenerPhysicsContact:create()
  for i = 1, 3 do
    local node = cc.Node:create()
    bodies[i] = cc.PhysicsBody:createBox { width = 10, height = 10 }
    bodies[i]:setContactTestBitmask(1)
    node:setPhysicsBody(bodies[i]) node:setPosition(8 * i, 0) scene:addChild(node)
    keep(bodies[i]) keep(bodies[i]:getFirstShape())
  end
  for _, kind in ipairs { { "Pin", at }, { "Limit", at, at }, { "Distance", at, at }, { "Spring", at, at, 1, 1 },
    { "Groove", at, {}, at }, { "RotarySpring", 1, 1 }, { "RotaryLimit" }, { "Ratchet", 0, 1 }, { "Gear", 0, 1 },
    { "Motor", 1 } } do
    local joint = cc["PhysicsJoint" .. kind[1]]:construct(bodies[1], bodies[2], unpack(kind, 2))
    scene:getPhysicsWorld():addJoint(joint) keep(joint)
  end
  for kind = 53, 56 do
    listener:registerScriptHandler(function(...)
      contacts = contacts + 1
      callback(...) call(pick(ofContacts))
      return true
    end, kind)
  end
  local dispatcher, world = cc.EventDispatcher:new(), scene:getPhysicsWorld()  -- the director's may be off by now
  dispatcher:setEnabled(true) dispatcher:addEventListenerWithFixedPriority(listener, 1)
  scene:setEventDispatcher(dispatcher)
  world:setAutoStep(false) world:step(1 / 60) world:setAutoStep(true)
  keep(world)
  stage:addChild(scene)
  scene:runAction(cc.Sequence:create(cc.DelayTime:create(1), cc.RemoveSelf:create()))
end

local place, calls = 0, 0
local view = cc.Director:getInstance():getOpenGLView()
function step(times)                                       -- the next functions; false after the last one
  local director = cc.Director:getInstance()               -- many textures are as large as the picture: it stays small
  director:setOpenGLView(view) director:setContentScaleFactor(1)
  view:setFrameSize(480, 320) view:setDesignResolutionSize(480, 320, 0)
  director:resume() director:startAnimation()              -- frames go on, with whatever became of the objects
  for _ = 1, 10 do
    local node, action = oneOf "Node", oneOf "FiniteTimeAction"
    pcall(cc.Node.registerScriptHandler, node, callback)
    pcall(cc.Node.addChild, director:getRunningScene(), node) pcall(cc.Node.runAction, node, action)
  end
  if functions[place + 20] and functions[place + 20][1]:match "Physics" then pcall(simulate, director:getRunningScene()) end
  for _ = 1, 20 do
    place = place + 1
    local entry = functions[place]
    if not entry then return false end
    for _ = 1, times do call(entry) calls = calls + 1 end
  end
  return true
end
function summary()
  assert(contacts > 0, "no handler of contacts was reached")
  return #functions .. " functions, " .. calls .. " calls, objects of " .. #lists .. " classes"
end
