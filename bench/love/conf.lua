function love.conf(t)
  t.window.width, t.window.height, t.window.vsync = 960, 640, 0
  t.modules.audio, t.modules.joystick, t.modules.sound, t.modules.video = false, false, false, false
  t.modules.physics = os.getenv 'SCENE' == 'pile'
end
