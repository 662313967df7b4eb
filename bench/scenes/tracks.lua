-- sizes: 1000
-- Sprites of a scene-builder document, each on a position track of two keyframes. moves.lua does the same by script.
local stage = require 'stage'

return function(count)
  local root = cc.CCBProxy:create():createCCBReader():load(stage.document(count, 'moving'))
  for _, group in ipairs(root:getChildren()) do
    for _, sprite in ipairs(group:getChildren()) do sprite:setTextureRect({x = 0, y = 0, width = 2, height = 2}) end
  end
  stage.scene:addChild(root)
end
