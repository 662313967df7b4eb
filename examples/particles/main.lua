-- Particles from a file, from a preset and from settings of one's own. A click sets off a firework.
local director = cc.Director:getInstance()
local scene = cc.Scene:create()
director:runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 8, g = 10, b = 32, a = 255}, {r = 34, g = 40, b = 84, a = 255}))

local spark = director:getTextureCache():addImage('art/spark.png')

local ground = cc.DrawNode:create()
ground:drawDot({x = 480, y = -1400}, 1500, {r = 0.05, g = 0.06, b = 0.14, a = 1})
ground:drawSegment({x = 425, y = 76}, {x = 530, y = 100}, 10, {r = 0.35, g = 0.2, b = 0.12, a = 1})
ground:drawSegment({x = 535, y = 76}, {x = 430, y = 100}, 10, {r = 0.44, g = 0.26, b = 0.15, a = 1})
scene:addChild(ground)

local fire = cc.ParticleSystemQuad:create('art/fire.plist')
fire:setPosition(480, 112)
scene:addChild(fire)

local snow = cc.ParticleSnow:create()
snow:setTexture(spark)
snow:setSpeed(70)
snow:setEmissionRate(30)
snow:setLife(10)
scene:addChild(snow)

local function firework(x, y, r, g, b)
  local burst = cc.ParticleSystemQuad:createWithTotalParticles(300)
  burst:setTexture(spark)
  burst:setBlendAdditive(true)
  burst:setDuration(0.05)      -- it emits for so long,
  burst:setEmissionRate(6000)  -- so many in a second,
  burst:setLife(1.6)           -- and each lives so long,
  burst:setLifeVar(0.4)        -- give or take this much
  burst:setAngleVar(180)
  burst:setSpeed(130)
  burst:setSpeedVar(60)
  burst:setGravity({x = 0, y = -70})
  burst:setStartSize(22)
  burst:setEndSize(0)
  burst:setStartColor({r = r, g = g, b = b, a = 1})
  burst:setEndColor({r = r, g = g, b = b, a = 0.6})
  burst:setAutoRemoveOnFinish(true)
  burst:setPosition(x, y)
  scene:addChild(burst)
end

scene:runAction(cc.Sequence:create(
  cc.DelayTime:create(1.2), cc.CallFunc:create(function() firework(220, 420, 1, 0.3, 0.6) end),
  cc.DelayTime:create(0.2), cc.CallFunc:create(function() firework(750, 400, 0.3, 0.8, 1) end)))

local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(phase, x, y)
  firework(x, y, math.random(), math.random(), 1)
end)
scene:addChild(touches)

local function caption(text, size, y)
  local label = cc.Label:createWithTTF(text, 'font/Quicksand-Medium.ttf', size)
  label:setPosition(480, y)
  scene:addChild(label, 1)
end
caption('Particles', 36, 600)
caption('Click for a firework', 20, 564)
