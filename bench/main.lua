-- The scenes that ./bench/run measures. To look at one: SCENE=scripted SIZE=10000 ./run bench
local stage = require 'stage'
local WIDTH, HEIGHT, scene = stage.WIDTH, stage.HEIGHT, stage.scene
local eachFrame, place, square, squares = stage.eachFrame, stage.place, stage.square, stage.squares

-- Ten screens side by side, of which the window shows one.
local function world(count, node)
  node = node or cc.Node:create()
  for i = 1, count do square(node, i * 7.7 % (10 * WIDTH), i * 7 % HEIGHT) end
  scene:addChild(node)
  return node
end

local scenes = {}

function scenes.scripted(count)
  local all = squares(count)
  eachFrame(function()
    for i = 1, count do all[i]:setPosition(place(i)) end
  end)
end

function scenes.actions(count)
  for i, sprite in ipairs(squares(count)) do
    local way = {x = 100 - i % 200, y = 50 - i % 100}
    local there = cc.MoveBy:create(1 + i % 10 / 10, way)
    sprite:runAction(cc.RepeatForever:create(cc.Sequence:create(there, there:reverse())))
  end
end

scenes.still = squares

function scenes.deep(count)
  local leaf
  for _ = 1, count / 50 do
    local parent = scene
    for _ = 1, 50 do parent = square(parent, 1, 1) end
    leaf = parent
  end
  eachFrame(function() leaf:setPosition(place(1)) end)
end

function scenes.replaced(count)
  local all = squares(count)
  eachFrame(function()
    for i = 1, count do all[i]:removeFromParent() end
    all = squares(count)
  end)
end

function scenes.reordered(count)
  local all = squares(count)
  eachFrame(function(frame)
    for i = 1, count do all[i]:setLocalZOrder((i * 7919 + frame * 101) % count) end
  end)
end

function scenes.labels(count)
  local all = {}
  for i = 1, count do
    all[i] = cc.Label:createWithSystemFont('label ' .. i, 'Arial', 20)
    all[i]:setPosition(i % 10 * 90 + 60, math.floor(i / 10) * 30 + 20)
    scene:addChild(all[i])
  end
  eachFrame(function(frame)
    for i = 1, count, 10 do all[i]:setString(tostring(frame + i)) end
  end)
end

scenes.world = world

-- The same world, with a bar and a name above each sprite.
function scenes.crowd(count)
  for _, sprite in ipairs(world(count):getChildren()) do
    square(sprite, 1, 4)
    local name = cc.Label:createWithCharMap('tiles.png', 4, 4, 48)
    name:setString('01')
    sprite:addChild(name)
  end
end

function scenes.batched(count)
  world(count, cc.SpriteBatchNode:createWithTexture(cc.Sprite:create():getTexture()))
end

function scenes.scrolled(count)
  local node = world(count)
  eachFrame(function(frame) node:setPositionX(-(frame % (9 * WIDTH))) end)
end

-- A square map with so many tiles on a side, of which the window shows a part that changes.
local function scrolledMap(Map)
  return function(side)
    local size = ([[ width="%d" height="%d">]]):format(side, side)
    local text = [[<map orientation="orthogonal" tilewidth="32" tileheight="32"]] .. size ..
      [[<tileset firstgid="1" tilewidth="32" tileheight="32"><image source="tiles.png"/></tileset>]] ..
      [[<layer name="ground"]] .. size .. '<data>' .. ([[<tile gid="1"/><tile gid="2"/>]]):rep(side * side / 2) ..
      '</data></layer></map>'
    local map = Map:createWithXML(text, '')
    scene:addChild(map)
    eachFrame(function(frame) map:setPosition(-frame * 7 % (side * 32 - WIDTH) - side * 32 + WIDTH, -100) end)
  end
end
scenes.map = scrolledMap(cc.TMXTiledMap)
scenes.fastmap = scrolledMap(ccexp.TMXTiledMap)

function scenes.particles(count)
  for i = 1, count / 500 do
    local fire = cc.ParticleFire:createWithTotalParticles(500)
    fire:setPosition(i * 45, 100)
    scene:addChild(fire)
  end
end

function scenes.calls(count)
  local node = cc.Node:create()
  scene:addChild(node)
  eachFrame(function(frame)
    for i = 1, count / 4 do
      node:getTag()
      node:setPosition(i, frame)
      node:getPosition()
      node:getTag()
    end
  end)
end

scenes.byhand = scenes.calls  -- measure.cpp puts wrappers written by hand in the place of the bound functions

cc.Director:getInstance():getOpenGLView():setDesignResolutionSize(WIDTH, HEIGHT, 2)
local name, size = os.getenv 'SCENE', tonumber(os.getenv 'SIZE')
if scenes[name] then
  scenes[name](size)
else
  scene = require('scenes.' .. name)(size) or scene
end
cc.Director:getInstance():runWithScene(scene)
