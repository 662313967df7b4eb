-- Words to choose from: by touch, with the mouse, or with the arrow keys and Return, which a game controller has too.
local menu = {}
local numbers = require 'numbers'
local Event, Key = numbers.Event, numbers.Key

local function hearKeys(column)
  local items, chosen = column:getChildren(), 1
  local function choose(number)
    items[chosen]:setColor(color(255, 255, 255))
    chosen = (number - 1) % #items + 1  -- above the first comes the last
    items[chosen]:setColor(color(255, 200, 80))
  end
  choose(1)

  local keys = cc.EventListenerKeyboard:create()
  keys:registerScriptHandler(function(key)
    if key == Key.DOWN then choose(chosen + 1) end
    if key == Key.UP then choose(chosen - 1) end
    if key == Key.RETURN then items[chosen]:activate() end
  end, Event.KEY_PRESSED)
  column:getEventDispatcher():addEventListenerWithSceneGraphPriority(keys, column)
end

-- menu.create(x, y, {'Play', play}, {'Sound', …}): each word with what it does.
function menu.create(x, y, ...)
  local column = cc.Menu:create()
  for _, entry in ipairs {...} do
    local item = cc.MenuItemLabel:create(text(entry[1], 36, 0, 0))
    item:registerScriptTapHandler(function() entry[2](item) end)
    column:addChild(item)
  end
  column:alignItemsVerticallyWithPadding(16)
  column:setPosition(x, y)
  hearKeys(column)
  return column
end

return menu
