-- sizes: 100
-- Figures of twenty slots on one page, with two meshes and two constraints, all of them walking.
local stage = require 'stage'

return function(count)
  local art = '../examples/skeletons/art/'
  for i = 1, count do
    local bird = sp.SkeletonAnimation:create(art .. 'flamingo.json', art .. 'flamingo.atlas', 0.1)
    bird:setPosition(20 + i * 47 % (stage.WIDTH - 40), i * 7 % (stage.HEIGHT - 40))
    bird:setSkin('holiday')
    bird:setAnimation(0, 'walk', true)
    bird:setTimeScale(0.8 + i % 10 / 25)
    stage.scene:addChild(bird)
  end
end
