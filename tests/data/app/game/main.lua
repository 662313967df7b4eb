-- Draws one red square, a little further to the right with each frame.
local square = cc.Sprite:create()
square:setTextureRect({x = 0, y = 0, width = 20, height = 20})
square:setColor({r = 255, g = 0, b = 0})
square:setPosition(10, 50)
square:runAction(cc.MoveBy:create(1, {x = 100, y = 0}))
local scene = cc.Scene:create()
scene:addChild(square)
cc.Director:getInstance():runWithScene(scene)
