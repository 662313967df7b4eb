-- A garden in pixel art: each pixel of a picture is a square of whole pixels in the window, however large that is.
-- The arrow keys walk, over flowers to pick them. The button plants one where the gardener stands.
local numbers = require 'numbers'
local director = cc.Director:getInstance()
director:setProjection(numbers.Projection._2D)  -- true to the pixel
local scene = cc.Scene:create()
director:runWithScene(scene)

-- ---- The window ----

local WIDTH, HEIGHT = 240, 160  -- what the player sees, in pixels of the art

-- The game is drawn into a small picture, where a point is a pixel of the art. The window shows that picture enlarged.
local picture = cc.RenderTexture:create(WIDTH, HEIGHT)
picture:setClearFlags(numbers.ClearFlags.COLOR)
picture:setClearColor({r = 0.1, g = 0.08, b = 0.12, a = 1})  -- of the bars
scene:addChild(picture)
local game = cc.ClippingRectangleNode:create({x = 0, y = 0, width = WIDTH, height = HEIGHT})
picture:addChild(game)  -- all that the game shows is in this node

local EXACT_FIT = numbers.ResolutionPolicy.EXACT_FIT
local window = {}
local function fitWindow()
  local view = director:getOpenGLView()
  local now = view:getFrameSize()
  local isFitted = view:getResolutionPolicy() == EXACT_FIT  -- a new view, as for the full screen, is not
  if isFitted and now.width == window.width and now.height == window.height then return end
  window = now
  local scale = math.max(1, math.floor(math.min(now.width / WIDTH, now.height / HEIGHT)))
  local width, height = now.width / scale, now.height / scale
  view:setDesignResolutionSize(width, height, EXACT_FIT)
  local wide, high = math.ceil(width), math.ceil(height)
  picture:initWithWidthAndHeight(wide, high, numbers.PixelFormat.RGBA8888)  -- its children stay
  picture:setAutoDraw(true)
  picture:getSprite():setPosition(wide / 2, high / 2)
  game:setPosition(math.floor((width - WIDTH) / 2), math.floor((height - HEIGHT) / 2))
end

-- ---- The garden ----

for _, name in ipairs {'gardener', 'letters', 'button', 'pressed'} do  -- hard edges, also for what turns or grows
  director:getTextureCache():addImage('art/' .. name .. '.png'):setAliasTexParameters()
end
local map = cc.TMXTiledMap:create('art/garden.tmx')
game:addChild(map)
local gardener = cc.Sprite:create('art/gardener.png')
map:addChild(gardener, 10)

local plants, size, SIDE = map:getLayer('plants'), map:getContentSize(), map:getTileSize().width
local BUSH, FLOWER = 5, 6
local function cellAt(x, y) return {x = math.floor(x / SIDE), y = math.floor((size.height - y) / SIDE)} end
local function plantAt(x, y) return (plants:getTileGIDAt(cellAt(x, y))) end

-- The middle of a text of odd width lies between two pixels. So this places its lower left corner, at a whole point.
local function write(label, text, middle, bottom)
  label:setString(text)
  label:setAnchorPoint({x = 0, y = 0})
  label:setPosition(math.floor(middle - label:getContentSize().width / 2), bottom)
end

local score, picked = cc.Label:createWithCharMap('art/letters.png', 4, 6, 32), 0
score:enableShadow({r = 43, g = 29, b = 46, a = 255}, {width = 1, height = -1})
game:addChild(score)
local function count(more)
  picked = picked + more
  write(score, 'FLOWERS: ' .. picked, WIDTH / 2, HEIGHT - 10)
end
count(0)

local x, y = 152, 120  -- where the gardener is; the sprite stands at the whole point below

local button = ccui.Button:create('art/button.png', 'art/pressed.png')
button:setAnchorPoint({x = 0, y = 0})
button:setPosition(WIDTH - 38, 4)
button:addClickEventListener(function()
  if picked == 0 or plantAt(x, y) ~= 0 then return end
  plants:setTileGID(FLOWER, cellAt(x, y))
  count(-1)
end)
game:addChild(button)
local word = cc.Label:createWithCharMap('art/letters.png', 4, 6, 32)
write(word, 'PLANT', 17, 4)
button:addChild(word)

-- ---- Walking ----

local Key, held = numbers.Key, {}
local keys = cc.EventListenerKeyboard:create()
keys:registerScriptHandler(function(key) held[key] = true end, numbers.Event.KEY_PRESSED)
keys:registerScriptHandler(function(key) held[key] = nil end, numbers.Event.KEY_RELEASED)
scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(keys, scene)

local function walk(right, up)
  local old, new = cellAt(x, y), cellAt(x + right, y + up)
  local plant = plantAt(x + right, y + up)
  if plant == BUSH then return end
  x, y = x + right, y + up
  if plant == FLOWER and (new.x ~= old.x or new.y ~= old.y) then  -- one that was just planted stays
    plants:removeTileAt(new)
    count(1)
  end
end

scene:scheduleUpdateWithPriorityLua(function(seconds)
  fitWindow()
  local step = 60 * math.min(seconds, 0.1)
  if held[Key.LEFT] then walk(-step, 0) end
  if held[Key.RIGHT] then walk(step, 0) end
  if held[Key.DOWN] then walk(0, -step) end
  if held[Key.UP] then walk(0, step) end
  gardener:setPosition(math.floor(x), math.floor(y))

  -- The view follows, but does not leave the map.
  local left = math.max(0, math.min(math.floor(x) - WIDTH / 2, size.width - WIDTH))
  local bottom = math.max(0, math.min(math.floor(y) - HEIGHT / 2, size.height - HEIGHT))
  map:setPosition(-left, -bottom)
end, 0)
