function love.conf(t)
  t.window.width, t.window.height, t.window.vsync = 960, 640, 0
  t.modules.audio, t.modules.joystick, t.modules.physics, t.modules.sound, t.modules.video = false, false, false, false, false
end
