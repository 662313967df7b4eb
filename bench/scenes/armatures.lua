-- sizes: 200
-- Figures of twenty bones on one sheet, all of them walking.
local stage = require 'stage'

return function(count)
  ccs.ArmatureDataManager:getInstance():addArmatureFileInfo('../examples/armatures/art/robot.ExportJson')
  for i = 1, count do
    local robot = ccs.Armature:create('robot')
    robot:setScale(0.1)
    robot:setPosition(20 + i * 47 % (stage.WIDTH - 40), i * 7 % (stage.HEIGHT - 40))
    robot:getAnimation():play('walk')
    robot:getAnimation():gotoAndPlay(i % 48)
    stage.scene:addChild(robot)
  end
end
