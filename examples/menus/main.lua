-- Menus that lead from scene to scene, each time by another transition.
local director = cc.Director:getInstance()

local function text(string, size)
  return cc.Label:createWithTTF(string, 'font/Quicksand-Medium.ttf', size)
end

local function item(string, tapped)
  local item = cc.MenuItemLabel:create(text(string, 34))
  item:registerScriptTapHandler(tapped)
  return item
end

local function color(r, g, b) return {r = r, g = g, b = b, a = 255} end

local SKIES = {
  {name = 'Dawn', top = color(74, 78, 140), bottom = color(250, 160, 130), sun = {x = 200, y = 190}},
  {name = 'Noon', top = color(40, 120, 200), bottom = color(130, 200, 235), sun = {x = 790, y = 520}},
  {name = 'Dusk', top = color(36, 28, 74), bottom = color(214, 84, 94), sun = {x = 780, y = 150}},
}
local TRANSITIONS = {'Fade', 'SlideInR', 'FlipX', 'FadeTR', 'ProgressRadialCW'}
local slow = false

local function landscape(sky)
  local layer = cc.LayerGradient:create(sky.top, sky.bottom)
  local shapes = cc.DrawNode:create()
  shapes:drawDot(sky.sun, 60, {r = 1, g = 0.9, b = 0.6, a = 1})
  shapes:drawDot({x = 700, y = -480}, 620, {r = 0.16, g = 0.2, b = 0.36, a = 1})
  shapes:drawDot({x = 180, y = -560}, 680, {r = 0.1, g = 0.13, b = 0.26, a = 1})
  layer:addChild(shapes)
  return layer
end

local function sceneOf(number)
  local sky = SKIES[number]
  local scene = cc.Scene:create()
  scene:addChild(landscape(sky))

  local title = text(sky.name, 64)
  title:setPosition(480, 570)
  scene:addChild(title)
  local help = text('Choose how the day goes on', 20)
  help:setPosition(480, 515)
  scene:addChild(help)

  local menu = cc.Menu:create()
  for _, name in ipairs(TRANSITIONS) do
    menu:addChild(item(name, function()
      local next = sceneOf(number % #SKIES + 1)
      director:replaceScene(cc['Transition' .. name]:create(slow and 2.5 or 0.8, next))
    end))
  end
  menu:alignItemsVerticallyWithPadding(14)
  menu:setPosition(480, 330)
  scene:addChild(menu)

  -- A toggle shows one of its items, and the next one at each tap.
  local pace = cc.MenuItemToggle:create(cc.MenuItemLabel:create(text('Pace: brisk', 24)),
                                        cc.MenuItemLabel:create(text('Pace: slow', 24)))
  pace:setSelectedIndex(slow and 1 or 0)
  pace:registerScriptTapHandler(function() slow = pace:getSelectedIndex() == 1 end)
  local settings = cc.Menu:create(pace)
  settings:setPosition(480, 45)
  scene:addChild(settings)
  return scene
end

director:runWithScene(cc.TransitionFade:create(0.5, sceneOf(1)))
