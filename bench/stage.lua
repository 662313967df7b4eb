-- What all measured scenes stand on. Those of a subject of their own are files in scenes/, which begin with the sizes
-- that ./bench/run plays and return the function that builds one:
--   -- sizes: 1000 4000
--   local stage = require 'stage'
--   return function(count) stage.squares(count) end     -- it may return another scene to run than stage.scene
local stage = {WIDTH = 960, HEIGHT = 640, scene = cc.Scene:create()}
local frame = 0

function stage.eachFrame(step)  -- step(number of the frame)
  stage.scene:scheduleUpdateWithPriorityLua(function()
    frame = frame + 1
    step(frame)
  end, 0)
end

local HEIGHT = stage.HEIGHT
function stage.place(i)  -- the same in love/main.lua
  return 480 + 400 * math.sin((i + frame) * 0.01), (i * 7 + frame) % HEIGHT
end

function stage.square(parent, x, y)
  local sprite = cc.Sprite:create()
  sprite:setTextureRect({x = 0, y = 0, width = 2, height = 2})
  sprite:setPosition(x, y)
  parent:addChild(sprite)
  return sprite
end

local scene, place, square = stage.scene, stage.place, stage.square
function stage.squares(count)
  local all = {}
  for i = 1, count do all[i] = square(scene, place(i)) end
  return all
end

function stage.document(count, moving)  -- the path of a scene-builder document of so many sprites
  local files = cc.FileUtils:getInstance()
  local writer, file = files:fullPathForFilename('scenes/documents.py'), files:getWritablePath() .. 'sprites.ccbi'
  assert(os.execute(("python3 '%s' '%s' %d %s"):format(writer, file, count, moving or '')) == 0)
  return file
end

return stage
