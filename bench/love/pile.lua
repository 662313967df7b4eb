-- The scene `pile` for LÖVE, with sleeping off: it takes the place of the three functions in main.lua.
local count = tonumber(os.getenv 'SIZE')
local columns = count / 20
local width = columns * 11 + 7
local world, image
local bodies = {}

local function add(body, shape)
  love.physics.newFixture(body, shape, 1):setFriction(0.5)
  return body
end

function love.load()
  local white = love.image.newImageData(10, 10)
  white:mapPixel(function() return 1, 1, 1, 1 end)
  image = love.graphics.newImage(white)
  love.physics.setMeter(10)
  world = love.physics.newWorld(0, -98, false)
  add(love.physics.newBody(world), love.physics.newChainShape(false, 1, 400, 1, 1, width - 1, 1, width - 1, 400))
  for i = 0, count - 1 do
    local row = math.floor(i / columns)
    local body = love.physics.newBody(world, 6.5 + i % columns * 11 + row % 2 * 5, 6 + row * 10, 'dynamic')
    bodies[i + 1] = add(body, love.physics.newRectangleShape(10, 10))
  end
  for _ = 1, 180 do love.update() end
end

function love.update() world:update(1 / 60) end

function love.draw()
  local scale = math.min(1, 0.95 * 960 / width)
  love.graphics.translate(480, 440)
  love.graphics.scale(scale, -scale)
  love.graphics.translate(-width / 2, 0)
  for _, body in ipairs(bodies) do
    local x, y = body:getPosition()
    love.graphics.draw(image, x, y, body:getAngle(), 1, 1, 5, 5)
  end
end
