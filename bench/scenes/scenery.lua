-- sizes: 10000
-- The pile of 1,000, and beside the window so many static boxes, which shall cost nothing.
local boxes = require 'boxes'
return function(count)
  local scene = boxes.build(1000)
  for i = 0, count - 1 do
    boxes.box(scene, 1200 + i % 200 * 10, math.floor(i / 200) * 10):getPhysicsBody():setDynamic(false)
  end
  return boxes.settle(scene)
end
