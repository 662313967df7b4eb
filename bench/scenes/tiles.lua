-- sizes: 10000
-- The ground of a platform game: static boxes in one long row, which their parent moves far away and back.
local boxes = require 'boxes'

return function(count)
  local scene, row, frame = cc.Scene:createWithPhysics(), cc.Node:create(), 0
  scene:addChild(row)
  for i = 1, count do boxes.box(row, i * 10, 100):getPhysicsBody():setDynamic(false) end
  row:scheduleUpdateWithPriorityLua(function()
    frame = frame + 1
    row:setPosition(frame % 2 * count * 20, 0)
  end, 0)
  return scene
end
