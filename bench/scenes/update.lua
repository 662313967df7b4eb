-- sizes: 200 2000
-- One update of so many files after the other, from update.py. The figures are those of a whole update, with the frames
-- that pass while it runs.
local stage, socket = require 'stage', require 'socket'
local files = cc.FileUtils:getInstance()
local FINISHED, FAILED = 8, 9

return function(count)
  local shipped, storage = files:getWritablePath() .. 'shipped.manifest', files:getWritablePath() .. 'update/'
  local server = io.popen(("exec python3 '%s' %d"):format(files:fullPathForFilename('scenes/update.py'), count))
  local file = assert(io.open(shipped, 'w'))
  file:write(('{"version": "1", "remoteManifestUrl": "%s"}'):format(assert(server:read())))
  file:close()
  stage.server = server  -- closing it would wait for its end

  local paths, updater = files:getSearchPaths(), nil
  rounds = 0
  stage.eachFrame(function()
    socket.sleep(1 / 60)  -- frames come as in a game, and not as fast as they can
    if updater then return end
    files:setSearchPaths(paths)
    if files:isDirectoryExist(storage) then os.execute(("rm -r '%s'"):format(storage)) end  -- not this thread's work
    updater = cc.AssetsManagerEx:create(shipped, storage)
    updater:retain()
    local listener = cc.EventListenerAssetsManagerEx:create(updater, function(event)
      local code = event:getEventCode()
      if code == FAILED or code <= 2 then
        release_print('the update failed: ' .. code)
        os.exit(1)
      elseif code == FINISHED then
        rounds = rounds + 1
        updater:release()
        updater = nil
      end
    end)
    stage.scene:getEventDispatcher():addEventListenerWithFixedPriority(listener, 1)
    updater:update()
  end)
end
