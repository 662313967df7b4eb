-- The scene `scripted` as a game for LÖVE. Prints the microseconds of a frame, the median of several runs.
local ffi = require 'ffi'
ffi.cdef 'void glFlush(void);'
local gl = ffi.load 'libGLESv2.so.2'
local WARM_UP_SECONDS, RUNS, RUN_SECONDS = 0.2, 9, 0.1
local count = tonumber(os.getenv 'SIZE')
local frame = 0
local sprites, image = {}, nil

local function place(i)
  return 480 + 400 * math.sin((i + frame) * 0.01), (i * 7 + frame) % 640
end

function love.load()
  local white = love.image.newImageData(2, 2)
  white:mapPixel(function() return 1, 1, 1, 1 end)
  image = love.graphics.newImage(white)
  for i = 1, count do sprites[i] = {} end
end

function love.update()
  frame = frame + 1
  for i = 1, count do
    local sprite = sprites[i]
    sprite.x, sprite.y = place(i)
  end
end

function love.draw()
  for i = 1, count do
    local sprite = sprites[i]
    love.graphics.draw(image, sprite.x, sprite.y)
  end
end

if os.getenv 'SCENE' == 'pile' then require 'pile' end

-- LÖVE's own loop sleeps a millisecond after each frame; this one does not.
function love.run()
  love.load()
  local times, frames, start, warm = {}, 0, love.timer.getTime(), false
  return function()
    love.event.pump()
    for name in love.event.poll() do
      if name == 'quit' then return 0 end
    end
    love.update()
    love.graphics.origin()
    love.graphics.clear(love.graphics.getBackgroundColor())
    love.draw()
    gl.glFlush()  -- on a display every frame is drawn; offscreen, present alone would leave most of them out
    love.graphics.present()

    frames = frames + 1
    local now = love.timer.getTime()
    if now - start < (warm and RUN_SECONDS or WARM_UP_SECONDS) then return end
    if warm then times[#times + 1] = (now - start) / frames * 1e6 end
    if #times == RUNS then
      table.sort(times)
      print(math.floor(times[(RUNS + 1) / 2]))
      return 0
    end
    warm, frames, start = true, 0, now
  end
end
