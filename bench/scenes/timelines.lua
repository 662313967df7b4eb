-- sizes: 1000 10000
-- The ways of `actions`, as position timelines of one animation.
local stage = require 'stage'

return function(count)
  local action = ccs.ActionTimeline:create()
  for i, sprite in ipairs(stage.squares(count)) do
    local x, y = sprite:getPosition()
    local timeline = ccs.Timeline:create()
    timeline:setActionTag(i)
    for _, station in ipairs {{0, x, y}, {60 + i % 10 * 6, x + 100 - i % 200, y + 50 - i % 100}, {180, x, y}} do
      local frame = ccs.PositionFrame:create()
      frame:setFrameIndex(station[1])
      frame:setPosition({x = station[2], y = station[3]})
      timeline:addFrame(frame)
    end
    action:addTimeline(timeline)
    sprite:setUserObject(ccs.ActionTimelineData:create(i))
  end
  action:setDuration(180)
  stage.scene:runAction(action)
  action:gotoFrameAndPlay(0)
end
