-- sizes: 1000 10000
-- Each frame loads a scene-builder document of so many nodes, every tenth with an outlet and a track, and drops it.
local stage = require 'stage'

return function(count)
  local file = stage.document(count)
  stage.eachFrame(function() cc.CCBProxy:create():createCCBReader():load(file):cleanup() end)
end
