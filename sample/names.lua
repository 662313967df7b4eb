-- The engine takes points, sizes and colours as tables, and many choices as numbers. These names say what they mean.
WIDTH, HEIGHT = 960, 640  -- of the picture, however large the window is
SHOW_ALL = 2              -- all of the picture, with bars where the window has another shape

function point(x, y) return {x = x, y = y} end
function color(r, g, b) return {r = r, g = g, b = b} end
function color4(r, g, b, a) return {r = r, g = g, b = b, a = a} end
function random(from, to) return from + (to - from) * math.random() end

-- A sprite that brightens what is behind it, as light does: its colours are added.
local ONE = 1
function light(file, tint, scale)
  local sprite = cc.Sprite:create(file)
  sprite:setBlendFunc(ONE, ONE)
  sprite:setColor(tint)
  sprite:setScale(scale)
  return sprite
end

-- Touches reach nodes on which setTouchEnabled(true) was called. Here such a node says what it does in a function of its
-- own: function node:onTouch(touch). touch.name is 'began', 'moved' or 'ended'; touch.x and touch.y tell where.
function cc.Node:EventDispatcher(phase, touch)
  if phase == 2 and self.onTouch then self:onTouch(touch) end
  return true
end
