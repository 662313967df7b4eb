-- The engine takes points, sizes and colours as tables. These names are shorter.
function point(x, y) return {x = x, y = y} end
function color(r, g, b) return {r = r, g = g, b = b} end
function color4(r, g, b, a) return {r = r, g = g, b = b, a = a} end

function random(from, to) return from + (to - from) * math.random() end
function clamp(value, least, most) return math.max(least, math.min(most, value)) end

function text(string, size, x, y)
  local label = cc.Label:createWithTTF(string, 'font/Quicksand-Medium.ttf', size)
  label:setPosition(x, y)
  label:setColor(color(255, 244, 214))
  return label
end

-- A sprite that brightens what is behind it, as light does: its colours are added.
local ONE = require('numbers').BlendFactor.ONE
function light(tint, scale)
  local sprite = cc.Sprite:create('art/glow.png')
  sprite:setBlendFunc(ONE, ONE)
  sprite:setColor(tint)
  sprite:setScale(scale)
  return sprite
end

-- Goes to the scene of another file: go 'play'.
function go(name)
  cc.Director:getInstance():replaceScene(cc.TransitionFade:create(0.6, require(name).scene()))
end
