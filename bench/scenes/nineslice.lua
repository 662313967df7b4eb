-- sizes: 200
-- Nine-slice pictures of one texture, each with another size in every frame: one draw call.
local stage = require 'stage'

return function(count)
  local panels, size = {}, {width = 0, height = 24}
  for i = 1, count do
    panels[i] = ccui.ImageView:create('tiles.png')
    panels[i]:setScale9Enabled(true)
    panels[i]:setCapInsets({x = 4, y = 4, width = 8, height = 8})
    panels[i]:setPosition(48 + i % 10 * 96, 16 + math.floor(i / 10) % 20 * 32)
    stage.scene:addChild(panels[i])
  end
  stage.eachFrame(function(frame)
    for i, panel in ipairs(panels) do
      size.width = 70 + 20 * math.sin((i + frame) * 0.1)
      panel:setContentSize(size)
    end
  end)
end
