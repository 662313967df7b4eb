-- The faults that code between C++ and Lua gets. Each case runs in a state of its own; BinderTest.cpp has what
-- they need from the C++ side.

function eq(a, b) if a ~= b then error(string.format("%q is not %q", tostring(a), tostring(b)), 2) end end
function fails(f, ...) local ok, text = pcall(f, ...) if ok then error("no error", 2) end return text end
local kept = {}
function new(class)                                        -- an object that lives until the case ends
  local object = cc[class]:create() object:retain() kept[#kept + 1] = object
  return object
end

cases = {}
function case(name)
  return function(body)
    cases[#cases + 1] = { name = name, run = function()
      local good, text = pcall(body)
      for _, object in ipairs(kept) do pcall(cc.Ref.release, object) end
      if not good then error(text, 0) end
    end }
  end
end

case "an object pushed again is the same value and keeps its fields"(function()
  local parent, child = new "Node", new "Sprite"
  parent:addChild(child, 1, 7)
  child.speed = 5
  child = nil collectgarbage() collectgarbage()
  child = parent:getChildByTag(7)
  eq(child.speed, 5) eq(parent:getChildren()[1], child) eq(child:getParent(), parent)
  eq(rawequal(parent:getChildByTag(7), child), true)
  child.speed = nil eq(child.speed, nil) eq(child:getTag(), 7)
  child.getTag = function() return "own" end eq(child:getTag(), "own") eq(new "Sprite":getTag(), -1)
end)

case "objects of several bases reach their own functions"(function()
  local sprite = new "Sprite"
  sprite:setFlippedX(true) sprite:setName("s") eq(sprite:isFlippedX(), true) eq(sprite:getName(), "s")
  eq(sprite:getReferenceCount(), 2)
end)

case "an object takes a better class when a later push knows one"(function()
  local probe, parent = new "Probe", new "Node"
  local spark = probe:hidden(parent) eq(tolua.type(spark), "cc.Node") eq(spark.isFlippedX, nil) spark.mine = 1
  eq(probe:asSprite(spark), spark) eq(tolua.type(spark), "cc.Sprite") eq(spark:isFlippedX(), false) eq(spark.mine, 1)
  eq(parent:getChildByTag(-1), spark) eq(tolua.type(spark), "cc.Sprite")
  eq(tolua.type(probe:asRef(spark)), "cc.Sprite")
  local director = cc.Director:getInstance() eq(tolua.type(probe:directorAsRef()), "cc.Director")
  eq(director.retain, nil)
end)

case "a class that scripts do not know gives nil"(function()
  local probe, parent = new "Probe", new "Node"
  local before = "before" eq(probe:unbound(nil), nil) eq(select("#", probe:unbound(nil)), 1)
  probe:hidden(parent) parent:addChild(new "Node") eq(#parent:getChildren(), 1)
end)

case "a function replaced on a class is replaced for all objects and derived classes"(function()
  local node, sprite, owner = new "Node", new "Sprite", new "Sprite" owner.x = 1
  eq(sprite:getTag() + owner:getTag() + node:getTag(), -3)
  local old = cc.Node.getTag
  function cc.Node:getTag() return "new " .. old(self) end
  for _, object in pairs { node, sprite, owner, new "Sprite" } do eq(object:getTag(), "new -1") end
  eq(cc.Sprite.getTag, cc.Node.getTag)
  function cc.Sprite:getTag() return "sprite" end
  eq(sprite:getTag(), "sprite") eq(node:getTag(), "new -1")
  cc.Node.getTag = old eq(sprite:getTag(), "sprite") eq(node:getTag(), -1)
  cc.Sprite.getTag = nil eq(sprite:getTag(), -1)
  cc.Ref.added = 5 eq(sprite.added, 5) cc.Node.added = 6 eq(sprite.added, 6) eq(owner.added, 6)
  eq(cc.RotateTo.added, 5)
end)

case "the function that scripts replaced stays within reach"(function()
  local node, sprite = new "Node", new "Sprite" sprite.x = 1
  local bound, flip = cc.Node.setTag, cc.Sprite.setFlippedX
  eq(select("#", tolua.getcfunction(cc.Node, "setTag")), 0)
  sprite:setTag(1)
  cc.Sprite.setTag = function() end                      -- found in cc.Node, and kept there
  for _, from in pairs { cc.Node, cc.Sprite, node, sprite, getmetatable(sprite) } do
    eq(tolua.getcfunction(from, "setTag"), bound)
  end
  cc.Node.setTag = function() end cc.Node.setTag = print
  eq(tolua.getcfunction(node, "setTag"), bound) eq(getmetatable(node)[".backup"].setTag, bound)
  cc.Sprite.setFlippedX = print eq(tolua.getcfunction(sprite, "setFlippedX"), flip)
  eq(tolua.getcfunction(node, "setFlippedX"), nil)
  assert(fails(tolua.getcfunction, node, {}):find "#2 to getcfunction: string expected")
  assert(fails(tolua.getcfunction, 5, "x"):find "#1 to getcfunction: class or object expected")
end)

case "a metatable shows the functions of its class and leads to its base"(function()
  local node, sprite = new "Node", new "Sprite"
  eq(getmetatable(node), getmetatable(cc.Node)) eq(getmetatable(getmetatable(sprite)), getmetatable(node))
  node.x, sprite.x = 1, 1
  eq(getmetatable(node), getmetatable(cc.Node)) eq(rawget(getmetatable(node), "setName"), cc.Node.setName)
  getmetatable(sprite).setName(sprite, "via metatable") eq(sprite:getName(), "via metatable")
  eq(cc.Node[".isclass"], true) eq(rawget(cc.Node, "setName"), nil)
  getmetatable(sprite).extra = 5 eq(new "Sprite".extra, 5) eq(node.extra, nil)
  getmetatable(sprite).setName = print cc.RotateTo.setName = type eq(sprite.setName, print)
end)

case "tolua answers about objects"(function()
  local node = new "Node"
  eq(tolua.type(node), "cc.Node") eq(tolua.type(cc.Node), "table") eq(tolua.type(getmetatable(node)), "class cc.Node")
  eq(tolua.type(), "[no object]") eq(tolua.type(nil), "nil") eq(tolua.type(io.stdout), "[undefined]")
  eq(tolua.type(newproxy()), "userdata") eq(tolua.type(1, "x"), "string")
  eq(tolua.isnull(), true)
  eq(tolua.isnull(node), false) eq(tolua.isnull(nil), true) eq(tolua.isnull(5), true) eq(tolua.isnull(cc.Node), true)
  eq(tolua.cast(node, "cc.Node"), node) eq(tolua.cast(node, "no class"), nil)
  eq(tolua.cast(nil, "cc.Node"), nil) eq(tolua.cast(node), nil)
  eq(tolua.type(tolua.cast(node, "cc.Sprite")), "cc.Node") eq(tolua.type(tolua.cast(node, "cc.RotateTo")), "cc.Node")
  local spark = new "Probe":hidden(node) eq(tolua.cast(spark, "cc.Sprite"), spark) eq(spark:isFlippedX(), false)
  eq(tolua.takeownership(5), false) eq(tolua.takeownership(node), true) eq(tolua.takeownership(node), false)
  eq(tolua.releaseownership(node), true)
end)

case "a script's own table can hold the fields of an object"(function()
  local node, class = new "Node", { greet = function(self) return "I am " .. self:getName() end } class.__index = class
  eq(tolua.getpeer(node), nil)
  local peer = setmetatable({ hp = 3 }, class)
  tolua.setpeer(node, peer) node:setName "peer" eq(tolua.getpeer(node), peer)
  eq(node.hp, 3) eq(node:greet(), "I am peer") node.mp = 4 eq(peer.mp, 4)
  tolua.setpeer(node, 5) eq(tolua.getpeer(node), peer)
  tolua.setpeer(node, nil) eq(node.hp, nil) eq(tolua.getpeer(node), nil) eq(node:getName(), "peer")
  assert(fails(tolua.setpeer, {}, {}):find "#1 to setpeer: userdata expected")
end)

case "a table can stand for an object"(function()
  local node, proxy = new "Node", {}
  tolua.inherit(proxy, node) cc.Node.setTag(proxy, 8) eq(node:getTag(), 8)
  new "Node":addChild(proxy) assert(node:getParent())
  tolua.inherit(proxy, 5) assert(fails(cc.Node.setTag, proxy, 1):find "invalid 'self'") tolua.inherit(5, node)
end)

case "a script cannot release what it did not take"(function()
  local node = cc.Node:create()
  node:retain() node:release() lastLog() node:release() assert(lastLog():find "release")
  eq(node:getReferenceCount(), 1)
  node:retain() endFrame() eq(node:getReferenceCount(), 1) node:release() eq(tolua.isnull(node), true)
end)

case "an object stays until the call that ends it is over"(function()
  local probe = cc.Probe:create() probe:retain() endFrame()
  probe:registerScriptHandler(function(_, self) self:release() end)
  eq(probe:fire(1), 0) eq(tolua.isnull(probe), true)
end)

case "a reference that a function hands over is the script's to release"(function()
  local node = new "Probe":newNode() endFrame() eq(node:getReferenceCount(), 1)
  node:release() eq(tolua.isnull(node), true)
end)

case "the end of an object empties its value"(function()
  local parent, node = new "Node", cc.Node:create() node.x = 1 local peer = tolua.getpeer(node)
  eq(tolua.isnull(node), false) endFrame() eq(tolua.isnull(node), true) eq(tolua.type(node), "cc.Node")
  eq(node.x, nil) eq(tolua.getpeer(node), nil) eq(peer.x, 1) eq(tolua.cast(node, "cc.Node"), nil)
  assert(fails(node.getTag, node):find "invalid 'self' in function 'getTag'")
  node.x = 2 eq(node.x, 2)
  parent:addChild(node) assert(lastLog():find "cc.Node that is gone: nothing held it") eq(#parent:getChildren(), 0)
  eq(#new "Probe":sprites { node }, 0)
end)

case "a foreign self is refused, after the messages about arguments"(function()
  local node, sprite = new "Node", new "Sprite"
  local store = cc.Settings:getInstance()
  for _, self in pairs { cc.RotateTo:create(1, 2), io.stdout, {}, 5, "x", cc.Node, newproxy(true), store } do
    assert(fails(node.getTag, self):find "invalid 'self' in function 'getTag'")
  end
  assert(fails(node.getTag, nil):find "invalid 'self'") assert(fails(sprite.isFlippedX, node):find "invalid 'self'")
  assert(fails(node.setTag, 5):find "wrong number") assert(fails(node.setTag, 5, "x"):find "invalid arguments")
end)

case "every shape of function has its own messages"(function()
  local node, probe, sprite = new "Node", new "Probe", new "Sprite"
  local function says(text, f, ...) eq(fails(f, ...), text) end
  says("cc.Node:setTag has wrong number of arguments: 0, was expecting 1 \n", node.setTag, node)
  says("cc.Node:setTag has wrong number of arguments: -1, was expecting 1 \n", node.setTag)
  says("cc.Node:removeChildByTag has wrong number of arguments: 3, was expecting 1 \n", node.removeChildByTag, node, 1, 2, 3)
  says("invalid arguments in function 'lua_engine_Node_removeChildByTag'", node.removeChildByTag, node, "x")
  says("cc.Node:addChild has wrong number of arguments: 2, was expecting 3 \n", node.addChild, node, sprite, "x")
  says("cc.Node:create has wrong number of arguments: -1, was expecting 0\n ", cc.Node.create)
  says("cc.Sprite:create has wrong number of arguments: 2, was expecting 2", cc.Sprite.create, cc.Sprite, 1, 2)
  says("invalid arguments in function 'lua_engine_TintTo_create'", cc.TintTo.create, cc.TintTo, 1, 2, 3, {})
  says("cc.Key:Key has wrong number of arguments: 1, was expecting 2 \n", cc.Key.new, cc.Key, 5)
  says("invalid arguments in function 'lua_engine_Key_constructor'", cc.Key.new, cc.Key, 5, 5)
  says("cc.Director:end has wrong number of arguments: 1, was expecting 0 \n", cc.Director.endToLua, cc.Director:getInstance(), 1)
  says("cc.Probe:perhaps has wrong number of arguments: 0, was expecting 1\n", probe.perhaps, probe)
  says("create wrong number of arguments: 0, was expecting 0\n", probe.unused, probe)
  says("cc.Node:getPosition function in Node has wrong number of arguments: 3, was expecting 0\n", node.getPosition, node, 1, 2, 3)
  says("error in function 'told'.\n     argument #3 is 'number'; 'cc.Sprite' expected.\n", probe.told, probe, 1, 2)
  says("error in function 'told'.\n     argument #4 is 'table'; '[no object]' expected.\n", probe.told, probe, 1, sprite, {})
  says("error in function 'told'.\n     argument #2 is '[no object]'; 'number' expected.\n", probe.told, probe)
  says("error in function 'told'.\n     argument #1 is 'cc.Node'; 'cc.Probe' expected.\n", probe.told, node, 1, sprite)
  says("invalid 'self' in function 'told'", probe.told, nil, 1, sprite)
  says("error in function 'add'.\n     argument #2 is 'boolean'; 'number' expected.\n", plain.add, 1, true)
  says("cc.utils:add has wrong number of arguments: 1, was expecting 2\n", cc.utils.add, cc.utils, 1)
  says("cc.Probe:fail: 100% why", probe.fail, probe, "100% why") says("100% why", probe.refuse, probe, "100% why")
  says("game.lua:1: cc.Node:create has wrong number of arguments: 1, was expecting 0\n ", loadstring("cc.Node:create(1)", "@game.lua"))
  says("Attempt to call a non-callable object.", cc.Node)
  assert(fails(function() return node + 1 end):find "Attempt to perform operation on an invalid operand")
end)

case "forms are tried in order, defaults fill in"(function()
  local node, probe = new "Node", new "Probe"
  local function child() local c = cc.Node:create() return c end
  local a, b, c = child(), child(), child()
  node:addChild(a) node:addChild(b, 2, 5) node:addChild(c, 1, "name")
  eq(b:getTag(), 5) eq(c:getName(), "name") eq(b:getLocalZOrder(), 2) eq(c:getTag(), -1)
  node:setPosition(1, 2) eq(node:getPositionX(), 1) node:setPosition { x = "3" } eq(node:getPositionX(), 3)
  eq(select(2, node:getPosition(7, 8)), 0)
  eq(probe:either(1), 6) eq(probe:either(1, { x = 2 }), 3) eq(probe:either(1, {}, "abc"), 4)
  eq(probe:either("x"), "x!") eq(probe:either(nil), "!")
  assert(cc.RotateTo:create(1, 90) and cc.RotateTo:create(1, { x = 1 }) and cc.RotateTo:create(1, 2, 3))
  eq(probe:texts(5), 10) eq(probe:texts({ "text" })[1], "text") assert(fails(probe.texts, probe, true):find "texts")
  node:setContentSize(3, 4) eq(node:getContentSize().height, 4) node:setContentSize({ width = 5 })
  eq(node:getBoundingBox().width, 5)
  eq(select("#", node:setContentSize("x")), 0) eq(node:getContentSize().width, 5)
  eq(#probe:kinds(1, nil, "x"), 3) eq(#cc.Probe:kinds(), 0) eq(select("#", probe:perhaps(false)), 0)
  eq(probe:perhaps(true), 1)
  eq(plain.add(2, 3), 5) eq(cc.utils:add(2, 3), 5) eq(global(2), 4)
end)

case "arguments convert as scripts expect"(function()
  local probe, node = new "Probe", new "Node"
  local a, b, c, d = probe:numbers(65537, -5, 300, 1e300) eq(a, 1) eq(b, 0) eq(c, 44) assert(d > 9e18)
  a, b, c, d = probe:numbers(-3.9, "7", 0/0, -1e300) eq(a, -3) eq(b, 7) eq(c, 0) assert(d < -9e18)
  node:setTag(1e300) eq(node:getTag(), 2147483647) node:setTag("0") eq(node:getTag(), 0)
  assert(fails(node.setTag, node, nil)) assert(fails(node.setTag, node, true))
  node:setVisible(nil) eq(node:isVisible(), false) assert(fails(node.setVisible, node, 1))
  node:setName(12) eq(node:getName(), "12") node:setName(nil) eq(node:getName(), "") node:setName "a\0b"
  eq(#node:getName(), 3) assert(fails(node.setName, node, true))
  node:setUserObject(nil) assert(fails(node.setUserObject, node, 5))
end)

case "an object that a function needs is not nil"(function()
  local text = "invalid arguments in function 'lua_engine_Forever_create'"
  eq(fails(cc.Forever.create, cc.Forever, nil), text)
  eq(fails(cc.Forever.create, cc.Forever, new "Node"), text)
  local gone = cc.RotateTo:create(1, 2) endFrame() eq(fails(cc.Forever.create, cc.Forever, gone), text)
  local inner = cc.RotateTo:create(1, 2) eq(cc.Forever:create(inner):getInnerAction(), inner)
end)

case "new makes an object that lives until the frame ends"(function()
  local event = cc.Key:new(6, true) eq(tolua.type(event), "cc.Key")
  eq(event:getReferenceCount(), 1)
  endFrame() eq(tolua.isnull(event), true)
end)

case "an object that is not counted keeps its fields unless scripts own it, and ends with notice"(function()
  local store = cc.Settings:getInstance() eq(cc.Settings:getInstance(), store)
  eq(tolua.type(store), "cc.Settings")
  store:setInteger("a", 5) eq(store:getInteger("a"), 5) eq(store:getInteger("b", 7), 7)
  eq(store.retain, nil)
  store.field = 1 store = nil collectgarbage() collectgarbage() store = cc.Settings:getInstance() eq(store.field, 1)
  eq(tolua.takeownership(store), true) store = nil collectgarbage() collectgarbage()
  store = cc.Settings:getInstance() eq(store:getInteger("a"), 5) eq(store.field, nil)
  cc.Settings:destroyInstance() eq(tolua.isnull(store), true)
  assert(fails(store.flush, store):find "invalid 'self'")
  eq(cc.Settings:getInstance():getInteger("a"), 0) cc.Settings:destroyInstance()
end)

case "only an owned object of a class without count ends with its value"(function()
  local a, b = Point:new(3, 4), Point:new(5, 6) eq(a:getX(), 3) eq(pointCount(), 2) a.own = 1
  a = nil collectgarbage() collectgarbage() eq(pointCount(), 1)
  local kept = Point:create() b = nil collectgarbage() eq(pointCount(), 1) tolua.takeownership(kept)
  kept = nil collectgarbage() eq(pointCount(), 0)
end)

case "properties reach the object"(function()
  local point = Point:new(3, 4) eq(point.x, 3) point.x = 5 eq(point:getX(), 5) eq(point.sum, 9) eq(point.z, nil)
  point.z = 1 eq(point.z, 1) point.y = 6 eq(point.sum, 11) eq(point.x, 5) eq(tolua.getpeer(point).y, nil)
  assert(fails(function() point.x = "text" end):find "invalid arguments") eq(Point.x, nil)
  Point.getX = function() return "own" end eq(point:getX(), "own")
end)

case "lists leave out what does not fit"(function()
  local probe, sprite, gone = new "Probe", new "Sprite", cc.Sprite:create() endFrame()
  local list = probe:sprites { sprite, 5, new "Node", "x", gone, cc.RotateTo:create(1, 2), sprite, false, {} }
  eq(#list, 2) eq(list[1], sprite) eq(list[2], sprite) assert(fails(probe.sprites, probe, nil))
  eq(table.concat(probe:integers { 1.9, "3", "x", {}, true }, ","), "1,3")
  eq(table.concat(probe:texts { "a", 2, true }, ","), "a,2")
end)

case "free values keep their kinds"(function()
  local probe = new "Probe"
  local t = probe:echo { 1, "2", true, print, { a = { 5 }, [3] = "three" } }
  eq(t[1], 1) eq(t[2], "2") eq(t[3], true) eq(t[4].a[1], 5) eq(t[4]["3"], "three") eq(#t, 4)
  eq(probe:echo(nil), nil) eq(next(probe:echo {}), nil)
  local keys = {} for i = 1, 200 do keys[i * 1.5] = i end keys[1] = nil eq(probe:echo(keys)["1.5"], 1)
end)

case "transforms and colours convert"(function()
  local probe, matrix = new "Probe", {} for i = 1, 16 do matrix[i] = i end
  eq(table.concat(probe:matrix(matrix), " "), table.concat(matrix, " "))
  matrix[2] = "x" eq(probe:matrix(matrix)[2], 0) matrix[16] = nil assert(fails(probe.matrix, probe, matrix))
  eq(probe:transform { a = 1, b = 2, c = 3, d = 4, tx = 5, ty = 6 }.ty, 6)
  assert(fails(probe.transform, probe, { a = 1, b = 2, c = 3, d = 4, tx = 5 }))
  local color = probe:color { r = 256, g = -1, b = 10.9 } eq(color.r + color.g + color.b + color.a, 265)
  local map = probe:numbered { ["12"] = 1, abc = 2, [3] = "x" } eq(map["12"], 1) eq(map["0"], 2) eq(map["3"], "x")
end)

case "a table that contains itself is refused"(function()
  local probe, one, many, deep, wide = new "Probe", {}, {}, {}, {}
  one[1] = one many.a, many.b = many, many
  for _ = 1, 101 do deep = { deep } end for _ = 1, 60 do wide = { wide, wide } end
  for _, bad in pairs { one, many, deep, wide } do
    eq(fails(probe.echo, probe, bad), "invalid arguments in function 'lua_engine_Probe_echo'")
  end
end)

case "script errors pass through native functions"(function()
  local probe = new "Probe" local bad = setmetatable({}, { __index = function() error("from a field", 0) end })
  eq(fails(new "Node".setPosition, new "Node", bad), "from a field")
  eq(fails(new "Node".setTag, bad, 1), "from a field")
  probe:registerScriptHandler(function() error "inside" end) lastLog() eq(probe:fire(1), 0)
  assert(lastLog():find "inside.*traceback")
  function __G__TRACKBACK__(text) seen = text error "again" end eq(probe:fire(1), 0) assert(seen:find "inside")
end)

case "a handler that is released while it runs runs to its end"(function()
  local probe, calls = new "Probe", 0
  probe:registerScriptHandler(function(number, self, text)
    self:unregisterScriptHandler() collectgarbage() collectgarbage() calls = calls + number
    eq(self, probe) eq(text, "text") return "7"
  end)
  eq(probe:fire(2), 7) eq(calls, 2) eq(probe:fire(2), 0) eq(calls, 2)
  probe:registerScriptHandler(5) eq(probe:fire(1), 0) probe:registerScriptHandler(function() return true end)
  eq(probe:fire(1), 1)
  local short = cc.Probe:create() short:registerScriptHandler(function() endFrame() return 3 end)
  eq(short:fire(1), 3) eq(tolua.isnull(short), true)
end)

case "a handler may run inside nested coroutines while memory is collected"(function()
  local probe, order = new "Probe", {}
  coroutine.wrap(function() probe:registerScriptHandler(function(n)
    collectgarbage() order[#order + 1] = n for i = 1, 100 do local t = { i } end collectgarbage()
    if n > 0 then coroutine.wrap(function() collectgarbage() probe:fire(n - 1) end)() end
  end) end)()
  local outer = coroutine.wrap(function()
    local inner = coroutine.wrap(function() probe:fire(3) collectgarbage() coroutine.yield(1) probe:fire(0) return 2 end)
    eq(inner(), 1) collectgarbage() eq(inner(), 2) return "done"
  end)
  eq(outer(), "done") eq(table.concat(order), "32100")
end)

case "random calls end in a result or a script error"(function()
  math.randomseed(7)
  local gone, loop = cc.Sprite:create(), {} endFrame() loop[1] = loop
  local pool = { 0, -1, 1e300, 0/0, "", "x", "7", true, false, {}, loop, { x = 1 }, print, io.stdout, newproxy(true),
    gone, cc.Node, coroutine.create(function() end), cc.Director:getInstance() }
  for _, class in pairs { "Node", "Sprite", "Probe" } do pool[#pool + 1] = new(class) end
  local function any() if math.random(6) > 1 then return pool[math.random(#pool)] end end
  for name, class in pairs(cc) do
    for key, f in pairs(getmetatable(class) or class) do
      if type(f) == "function" and key ~= "retain" then
        for _ = 1, 300 do
          local self = math.random(3) == 1 and any() or math.random(2) == 1 and class or pool[#pool - math.random(0, 3)]
          local fine, result = pcall(f, self, unpack({ any(), any(), any(), any() }, 1, math.random(0, 4)))
          if fine and key == "newNode" then result:release() end  -- it is ours
        end
      end
    end
    for _, node in pairs(pool) do                          -- circles of references would stay
      if pcall(cc.Node.getTag, node) then cc.Node.removeAllChildren(node) cc.Node.setUserObject(node, nil) end
    end
    endFrame()
  end
end)
