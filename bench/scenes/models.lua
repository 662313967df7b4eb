-- sizes: 500 2000
-- Small skinned models of one file, animated and lit: a draw call each, no allocation, no vertices sent.
local stage = require 'stage'

return function(count)
  local white = {r = 255, g = 255, b = 255}
  stage.scene:addChild(cc.AmbientLight:create({r = 60, g = 60, b = 60}))
  stage.scene:addChild(cc.DirectionLight:create({x = 0, y = -1, z = -1}, white))
  stage.scene:addChild(cc.PointLight:create({x = 480, y = 320, z = 100}, white, 500))
  local wave = cc.Animation3D:create('arm.c3t')
  for i = 1, count do
    local arm, action = cc.Sprite3D:create('arm.c3t'), cc.Animate3D:create(wave)
    arm:setScale(0.08)
    arm:setPosition(stage.place(i))
    action:setSpeed(0.5 + i % 10 / 10)
    arm:runAction(cc.RepeatForever:create(action))
    stage.scene:addChild(arm)
  end
end
