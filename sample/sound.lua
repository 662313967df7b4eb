-- Music and effects, and whether the person wants them, which the device keeps.
local engine, store = cc.SimpleAudioEngine:getInstance(), cc.UserDefault:getInstance()
local sound = {on = store:getBoolForKey('sound', true)}

function sound.start()
  engine:setBackgroundMusicVolume(0.6)
  if sound.on then engine:playBackgroundMusic('sound/night.ogg', true) end
end

function sound.switch(on)
  sound.on = on
  store:setBoolForKey('sound', on)
  store:flush()
  if on then sound.start() else engine:stopBackgroundMusic() end
end

-- A pitch of 2 is an octave higher; pan goes from -1, left, to 1.
function sound.play(name, pitch, pan)
  if sound.on then engine:playEffect('sound/' .. name .. '.ogg', false, pitch or 1, pan or 0) end
end

return sound
