-- Lit, animated models under a camera that circles them. A click makes a robot wave, and another one lets it walk on.
local director = cc.Director:getInstance()
local scene = cc.Scene:create()
director:runWithScene(scene)

local function vec3(x, y, z) return {x = x, y = y, z = z} end

-- Cameras draw in the order in which they came, the scene's own one last: the sky, the world, the captions.
local SKY, WORLD = 2, 4
local skyCamera = cc.Camera:create()
skyCamera:setCameraFlag(SKY)
scene:addChild(skyCamera)
local sky = cc.LayerGradient:create({r = 38, g = 40, b = 92, a = 255}, {r = 226, g = 132, b = 128, a = 255})
sky:setCameraMask(SKY)
scene:addChild(sky)

local size = director:getWinSize()
local camera = cc.Camera:createPerspective(40, size.width / size.height, 10, 2000)
camera:setCameraFlag(WORLD)
scene:addChild(camera)

scene:addChild(cc.AmbientLight:create({r = 120, g = 116, b = 160}))
scene:addChild(cc.DirectionLight:create(vec3(-1, -1, -1), {r = 170, g = 140, b = 120}))

local world = cc.Node:create()
scene:addChild(world)
world:addChild(cc.Sprite3D:create('art/island.obj'))

for i = 0, 8 do
  local fir = cc.BillBoard:create('art/fir.png')
  local angle = 1.05 + i * 0.56
  fir:setAnchorPoint({x = 0.5, y = 0})
  fir:setPosition3D(vec3(228 * math.sin(angle), 0, 228 * math.cos(angle)))
  fir:setScale(0.55 + i * 5 % 4 / 10)
  world:addChild(fir)
end

-- The new animation fades in while the old one fades out; only then is the old one stopped.
local function play(robot, name)
  local old = robot.loop
  robot.doing = name
  robot.loop = cc.RepeatForever:create(cc.Animate3D:create(cc.Animation3D:create('art/robot.c3t', name)))
  robot:runAction(robot.loop)
  if not old then return end
  robot:runAction(cc.Sequence:create(cc.DelayTime:create(0.2), cc.CallFunc:create(function() robot:stopAction(old) end)))
end

local robots = {}
for i = 1, 3 do
  local robot = cc.Sprite3D:create('art/robot.c3t')
  robot.angle = i * 2.1 - 3.6
  world:addChild(robot)
  play(robot, 'walk')
  robots[i] = robot
end

-- The first one carries a lantern, and the lantern a light.
local hand = robots[1]:getAttachNode('right hand')
local lantern = cc.BillBoard:create('art/lantern.png')
lantern:setScale(0.6)
lantern:setAnchorPoint({x = 0.5, y = 0.75})
lantern:setPosition3D(vec3(0, -6, 0))
hand:addChild(lantern)
hand:addChild(cc.PointLight:create(vec3(0, -20, 0), {r = 230, g = 120, b = 40}, 150))
world:setCameraMask(WORLD)  -- reaches the nodes that are below it by now

scene:runAction(cc.Sequence:create(cc.DelayTime:create(0.8), cc.CallFunc:create(function() play(robots[3], 'wave') end)))

local time = 0
scene:scheduleUpdateWithPriorityLua(function(seconds)
  time = time + seconds
  camera:setPosition3D(vec3(610 * math.sin(time / 12), 250, 610 * math.cos(time / 12)))
  camera:lookAt(vec3(0, 22, 0), vec3(0, 1, 0))
  for _, robot in ipairs(robots) do
    local walks = robot.doing == 'walk'
    if walks then robot.angle = robot.angle + seconds / 2 end
    robot:setPosition3D(vec3(150 * math.sin(robot.angle), 0, 150 * math.cos(robot.angle)))
    -- It turns to where it goes, or to the camera.
    local heading = robot:getRotation3D().y
    local turn = (math.deg(walks and robot.angle + math.pi / 2 or time / 12) - heading + 180) % 360 - 180
    robot:setRotation3D(vec3(0, heading + turn * math.min(1, seconds * 10), 0))
  end
end, 0)

local function rayThrough(x, y)
  local near = camera:unproject(size, vec3(x, size.height - y, 0), {})
  local far = camera:unproject(size, vec3(x, size.height - y, 1), {})
  return cc.Ray:new(near, vec3(far.x - near.x, far.y - near.y, far.z - near.z))
end

local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(phase, x, y)
  local ray = rayThrough(x, y)
  for _, robot in ipairs(robots) do
    if ray:intersects(cc.OBB:new(robot:getAABB())) then play(robot, robot.doing == 'walk' and 'wave' or 'walk') end
  end
end)
scene:addChild(touches)

local function caption(text, fontSize, y)
  local label = cc.Label:createWithTTF(text, 'font/Quicksand-Medium.ttf', fontSize)
  label:setPosition(480, y)
  scene:addChild(label)
end
caption('Models', 36, 600)
caption('Click a robot to make it wave or walk', 20, 564)
