-- Fireflies: carry the lantern through the wood. Catch fireflies, and keep the moths off your light.
--
--   names.lua      short names for what the engine takes as tables and numbers
--   forest.lua     a picture made of sprites
--   lantern.lua    something that follows the finger
--   fireflies.lua  things that live on their own: actions
--   moths.lua      things that hunt: a step for each frame
--   score.lua      texts, and a number that outlives the game
--   play.lua       the rules
require 'names'

local view = cc.Director:getInstance():getOpenGLView()
view:setDesignResolutionSize(WIDTH, HEIGHT, SHOW_ALL)

math.randomseed(os.time())
cc.Director:getInstance():runWithScene(require('play').scene())
