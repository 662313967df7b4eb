-- The first scene: a title whose letters float, and a menu.
local forest, lanterns, fireflies = require 'forest', require 'lantern', require 'fireflies'
local menu, score, sound = require 'menu', require 'score', require 'sound'
local title = {}

-- One letter after the other begins to float.
local function float(label)
  for i = 0, label:getStringLength() - 1 do
    label:getLetter(i):runAction(cc.Sequence:create(cc.DelayTime:create(i * 0.2), cc.CallFunc:create(function(letter)
      local up = cc.EaseSineInOut:create(cc.MoveBy:create(1.6, point(0, 10)))
      letter:runAction(cc.RepeatForever:create(cc.Sequence:create(up, up:reverse())))
    end)))
  end
end

function title.scene()
  local scene = cc.Scene:create()
  local lantern = lanterns.create(WIDTH / 2, HEIGHT * 0.5)
  for _, part in ipairs {forest.create(), fireflies.create(lantern), lantern} do scene:addChild(part) end

  local name = text('Fireflies', 92, WIDTH / 2, HEIGHT * 0.76)
  scene:addChild(name)
  float(name)

  local function soundText() return sound.on and 'Sound on' or 'Sound off' end
  scene:addChild(menu.create(WIDTH / 2, HEIGHT * 0.27,
    {'Play', function() go 'play' end},
    {soundText(), function(item)
      sound.switch(not sound.on)
      item:setString(soundText())
    end}))
  if score.best() > 0 then scene:addChild(text('Best night: ' .. score.best(), 24, WIDTH / 2, 40)) end
  return scene
end

return title
