-- sizes: 2000
-- Billboards of one texture under a camera that circles them, so all are turned and sorted anew: one draw call.
local stage = require 'stage'

return function(count)
  local camera = cc.Camera:createPerspective(60, stage.WIDTH / stage.HEIGHT, 10, 2000)
  camera:setCameraFlag(2)
  stage.scene:addChild(camera)
  for i = 1, count do
    local board = cc.BillBoard:create('tiles.png', {x = 0, y = 0, width = 4, height = 4})
    board:setPosition3D({x = i * 37 % 600 - 300, y = i * 7 % 400 - 200, z = i * 101 % 590 - 300})
    board:setCameraMask(2)
    stage.scene:addChild(board)
  end
  local place, origin, up = {y = 100}, {x = 0, y = 0, z = 0}, {x = 0, y = 1, z = 0}
  stage.eachFrame(function(frame)
    place.x, place.z = 800 * math.sin(frame / 100), 800 * math.cos(frame / 100)
    camera:setPosition3D(place)
    camera:lookAt(origin, up)
  end)
end
