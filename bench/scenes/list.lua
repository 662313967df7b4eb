-- sizes: 30 1000
-- A list of buttons that stands still: those outside the window cost nothing.
local stage = require 'stage'

return function(count)
  local list = ccui.ListView:create()
  list:setContentSize(300, stage.HEIGHT)
  list:setItemsMargin(4)
  for i = 1, count do
    local button = ccui.Button:create('../examples/widgets/art/plate.png')
    button:setScale9Enabled(true)
    button:setContentSize(300, 40)
    if i % 2 == 0 then  -- the others have no title
      button:setTitleFontName('../sample/font/Quicksand-Medium.ttf')
      button:setTitleText('Row ' .. i)
    end
    list:pushBackCustomItem(button)
  end
  stage.scene:addChild(list)
end
