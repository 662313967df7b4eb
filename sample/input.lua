-- The person's hand: a finger or the mouse shows the way, or the arrow keys, which a game controller has too.
local input = {}
local numbers = require 'numbers'
local Event, Key = numbers.Event, numbers.Key
local WAYS = {
  [Key.LEFT] = point(-60, 0), [Key.RIGHT] = point(60, 0), [Key.UP] = point(0, 60), [Key.DOWN] = point(0, -60),
}

-- A layer that sets node.goal.
function input.create(node)
  local layer, held = cc.Layer:create(), {}

  layer:setTouchEnabled(true)
  layer:registerScriptTouchHandler(function(_, x, y)  -- first comes 'began', 'moved' or 'ended'
    node.goal = point(x, y + 30)                      -- above the finger, where one can see it
    return true
  end)

  local keys = cc.EventListenerKeyboard:create()
  keys:registerScriptHandler(function(key) held[key] = WAYS[key] end, Event.KEY_PRESSED)
  keys:registerScriptHandler(function(key) held[key] = nil end, Event.KEY_RELEASED)
  layer:getEventDispatcher():addEventListenerWithSceneGraphPriority(keys, layer)

  layer:scheduleUpdateWithPriorityLua(function()
    if not next(held) then return end
    local x, y = node:getPosition()
    for _, way in pairs(held) do x, y = x + way.x, y + way.y end
    node.goal = point(x, y)
  end, 0)
  return layer
end

return input
