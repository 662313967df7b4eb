-- Fireflies: carry the lantern through the wood, gather fireflies, and keep the moths off your light.
--
--   names.lua      short names for what the engine takes as tables and numbers; texts and lights
--   numbers.lua    names for the engine's numbers, such as keys; each game has a copy of this file
--   menu.lua       words to choose from
--   title.lua      a menu, and letters that move by themselves
--   play.lua       the rules
--   forest.lua     a picture made of sprites
--   lantern.lua    something that is led
--   input.lua      the finger and the arrow keys
--   fireflies.lua  things that live on their own: actions
--   moths.lua      things that hunt: a step for each frame
--   sparks.lua     particles
--   score.lua      points, and a number that outlives the game
--   sound.lua      music and effects
--   errors.lua     what the player sees of an error
require 'errors'
local director = cc.Director:getInstance()
local view = director:getOpenGLView()

-- The picture has the window's shape, and 640 points along its shorter side. Pictures and letters are made for two
-- pixels a point, so that they stay sharp in a large window.
local frame = view:getFrameSize()
local points = 640 / math.min(frame.width, frame.height)
WIDTH, HEIGHT = frame.width * points, frame.height * points
-- When the window changes its shape later, bars fill the rest.
view:setDesignResolutionSize(WIDTH, HEIGHT, require('numbers').ResolutionPolicy.SHOW_ALL)
director:setContentScaleFactor(2)

require 'names'
math.randomseed(os.time())
require('sound').start()
director:runWithScene(require('title').scene())
