-- Particles: the engine moves many small lights, and needs only to be told how.
local sparks = {}
local FOREVER = -1

-- Every setting is a function of the particle system: Life = 1 calls setLife(1), LifeVar tells by how much it varies.
local function particles(count, settings)
  local system = cc.ParticleSystemQuad:createWithTotalParticles(count)
  system:setTexture(cc.Director:getInstance():getTextureCache():addImage('art/glow.png'))
  system:setBlendAdditive(true)
  for name, value in pairs(settings) do system['set' .. name](system, value) end
  return system
end

local function glowing(r, g, b, a) return {r = r, g = g, b = b, a = a} end  -- from 0 to 1

function sparks.burst(x, y)
  local burst = particles(16, {
    Duration = 0.05, EmissionRate = 400, Life = 0.5, LifeVar = 0.2, AngleVar = 180, Speed = 130, SpeedVar = 60,
    StartSize = 16, StartSizeVar = 6, EndSize = 2, AutoRemoveOnFinish = true,
    StartColor = glowing(0.8, 1, 0.4, 1), EndColor = glowing(0.3, 0.6, 0, 0),
  })
  burst:setPosition(x, y)
  return burst
end

-- They rise from the lantern and stay behind where it is carried.
function sparks.embers()
  return particles(24, {
    Duration = FOREVER, EmissionRate = 12, Life = 1.4, LifeVar = 0.5, PosVar = point(14, 10), Angle = 90, AngleVar = 30,
    Speed = 46, SpeedVar = 20, StartSize = 9, StartSizeVar = 4, EndSize = 2,
    StartColor = glowing(1, 0.6, 0.2, 0.8), EndColor = glowing(0.8, 0.2, 0, 0),
  })
end

function sparks.dust()
  local dust = particles(60, {
    Duration = FOREVER, EmissionRate = 6, Life = 9, LifeVar = 2, PosVar = point(WIDTH / 2, HEIGHT / 4), AngleVar = 180,
    Speed = 9, SpeedVar = 5, Gravity = point(1.5, 1), StartSize = 5, StartSizeVar = 3,
    StartColor = glowing(0.5, 0.6, 0.7, 0.5), EndColor = glowing(0.5, 0.6, 0.7, 0),
  })
  dust:setPosition(WIDTH / 2, HEIGHT / 3)
  return dust
end

return sparks
