-- A robot made of twenty bones. It walks to where you click; a click on it makes it cheer and take another tool.
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 52, g = 62, b = 124, a = 255}, {r = 255, g = 176, b = 150, a = 255}))

local land = cc.DrawNode:create()
land:drawDot({x = 770, y = 330}, 96, {r = 1, g = 0.9, b = 0.72, a = 1})
land:drawSolidRect({x = 0, y = 0}, {x = 960, y = 270}, {r = 0.47, g = 0.38, b = 0.58, a = 1})
land:drawSolidRect({x = 0, y = 0}, {x = 960, y = 170}, {r = 0.33, g = 0.29, b = 0.5, a = 1})
scene:addChild(land)

-- The file names its sprite sheet, which is loaded with it.
ccs.ArmatureDataManager:getInstance():addArmatureFileInfo('art/robot.ExportJson')

-- A parade in the distance: one description, and each figure with a clock of its own.
local parade = {}
for i = 1, 8 do
  local small = ccs.Armature:create('robot')
  small:setScale(-0.3, 0.3)
  small:setPosition(i * 130 - 70, 250)
  small:setColor({r = 190, g = 160, b = 210})
  small:getAnimation():play('walk')
  small:getAnimation():gotoAndPlay(i * 5)
  small:getBone('tool'):changeDisplayWithIndex(i % 3, true)
  scene:addChild(small)
  parade[i] = small
end

local robot = ccs.Armature:create('robot')
robot:setPosition(160, 90)
scene:addChild(robot, 1)
local animation = robot:getAnimation()

-- The key frames on which a foot comes down carry the event 'step'.
animation:setFrameEventCallFunc(function(bone, name)
  if name ~= 'step' then return end
  local foot = bone:convertToWorldSpace({x = 0, y = -16})
  for side = -1, 1, 2 do
    local dust = cc.Sprite:createWithSpriteFrameName('dust.png')
    dust:setPosition(foot.x, foot.y)
    dust:setScale(0.6)
    dust:runAction(cc.Sequence:create(
      cc.Spawn:create(cc.MoveBy:create(0.5, {x = side * 36, y = 14}), cc.FadeOut:create(0.5)), cc.RemoveSelf:create()))
    scene:addChild(dust)
  end
end)

local MovementEvent = require('numbers').MovementEvent
animation:setMovementEventCallFunc(function(_, event)
  if event == MovementEvent.COMPLETE then animation:play('idle') end  -- one that plays once has ended
end)

local function walkTo(x)
  local way = x - robot:getPositionX()
  robot:setScaleX(way < 0 and -1 or 1)
  if animation:getCurrentMovementID() ~= 'walk' then animation:play('walk') end  -- blends over from what it did
  robot:stopAllActions()
  robot:runAction(cc.Sequence:create(cc.MoveBy:create(math.abs(way) / 170, {x = way, y = 0}),
                                     cc.CallFunc:create(function() animation:play('idle') end)))
end

local tool = 0
local function cheer()
  tool = (tool + 1) % 3
  robot:getBone('tool'):changeDisplayWithIndex(tool, true)  -- true: key frames leave it alone from now on
  robot:stopAllActions()
  animation:play('cheer', 6)
end

local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(_, x, y)
  if robot:getBoneAtPoint(x, y) then cheer() else walkTo(x) end
end)
scene:addChild(touches)
walkTo(620)

scene:scheduleUpdateWithPriorityLua(function(seconds)
  for _, small in ipairs(parade) do small:setPositionX((small:getPositionX() + 40 - 51 * seconds) % 1040 - 40) end
end, 0)

local function caption(text, size, y)
  local label = cc.Label:createWithTTF(text, 'font/Quicksand-Medium.ttf', size)
  label:setPosition(480, y)
  scene:addChild(label, 2)
end
caption('Armatures', 36, 600)
caption('Click to send the robot there, or on the robot to cheer it up', 20, 564)
