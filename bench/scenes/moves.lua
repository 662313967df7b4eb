-- sizes: 1000
-- What tracks.lua is held against: the same sprites and actions, started by a script.
local stage = require 'stage'

return function(count)
  local group
  for i = 0, count - 1 do
    if i % 100 == 0 then
      group = cc.Node:create()
      stage.scene:addChild(group)
    end
    local sprite = stage.square(group, i * 47 % 960, i * 7 % 640)
    sprite:runAction(cc.Sequence:create(cc.MoveTo:create(3600, {x = i * 13 % 960, y = i * 29 % 640})))
  end
end
