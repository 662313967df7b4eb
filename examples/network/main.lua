-- A request, a web socket and an update, against a server that the example plays itself. A click does all three again.
local json, numbers, server = require 'json', require 'numbers', require 'server'
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 44, g = 52, b = 96, a = 255}, {r = 18, g = 20, b = 44, a = 255}))
scene:scheduleUpdateWithPriorityLua(server.turn, 0)

local function caption(parent, text, size, x, y)
  local label = cc.Label:createWithTTF(text, 'font/Quicksand-Medium.ttf', size)
  label:setPosition(x, y)
  parent:addChild(label)
  return label
end
local function box(parent, x, y, width, height, r, g, b)
  local layer = cc.LayerColor:create({r = r, g = g, b = b, a = 255}, width, height)
  layer:setPosition(x, y)
  parent:addChild(layer)
  return layer
end
local function card(title, x)  -- answers a function that shows a new state, and gives a node to draw it in
  local panel, content = box(scene, x, 60, 280, 450, 58, 66, 116), cc.Node:create()
  caption(panel, title, 26, 140, 412)
  local status = caption(panel, 'waiting', 18, 140, 34)
  panel:addChild(content)
  return function(text)
    status:setString(text)
    content:removeAllChildren()
    return content
  end
end
caption(scene, 'Network and updates', 36, 480, 600)
caption(scene, 'Click to ask, talk and update again', 20, 480, 564)
local showScores, showTalk, showGame = card('A request', 30), card('A web socket', 340), card('An update', 650)
local function arrived() server.expected = server.expected - 1 end

-- ---- A request ----
local DONE = numbers.ReadyState.DONE
local function fetch(url, done)
  local request = cc.XMLHttpRequest:new()
  request:open('GET', url)
  request:registerScriptHandler(function()
    done(request.readyState == DONE and request.responseText or nil)
  end)
  request:send()
end

local function onScores(text)
  local content = showScores(text and 'GET /scores' or 'no answer')
  for i, score in ipairs(text and json.read(text) or {}) do
    local bar = box(content, 20, 385 - i * 60, score.points / 4, 44, 38, 166, 154)
    caption(bar, score.name .. '  ' .. score.points, 18, 54, 22)
  end
  arrived()
end

-- ---- A web socket ----
local words, said = {'stressed', 'drawer', 'deliver', 'rewarder', 'diaper', 'live'}, 0
local function onMessage(text)
  local content = showTalk('open: it answers backwards')
  caption(box(content, 20, 250, 180, 76, 92, 124, 250), words[said % #words + 1], 26, 90, 38)
  caption(box(content, 80, 144, 180, 76, 240, 128, 96), text, 26, 90, 38)
  said = said + 1
  arrived()
end
local function talk() chat:sendString(words[said % #words + 1]) end

chat = cc.WebSocket:create('ws://' .. server.address .. '/chat')  -- global: a socket ends with its last variable
chat:registerScriptHandler(talk, numbers.WebSocketEvent.OPEN)
chat:registerScriptHandler(onMessage, numbers.WebSocketEvent.MESSAGE)

-- ---- An update ----
-- A real game ships its manifest. This server has another port each time, so the example starts afresh and writes one.
local files = cc.FileUtils:getInstance()
local shipped, storage = files:getWritablePath() .. 'shipped.manifest', files:getWritablePath() .. 'update/'
if files:isDirectoryExist(storage) then files:removeDirectory(storage) end
local file = assert(io.open(shipped, 'w'))
file:write(server.manifest(1, {}))
file:close()

local function loadGame()
  package.loaded.game = nil
  local game = require 'game'
  local content = showGame(game.name)
  for i, name in ipairs(game.tiles) do
    local r, g, b = files:getStringFromFile(name):match '(%d+) (%d+) (%d+)'
    box(content, 22 + (i - 1) % 5 * 48, 110 + math.floor((i - 1) / 5) * 48, 44, 44, r + 0, g + 0, b + 0)
  end
end

local Update = numbers.UpdateEvent
local over = {
  [Update.NO_LOCAL_MANIFEST] = true, [Update.MANIFEST_DOWNLOAD_FAILED] = true, [Update.MANIFEST_PARSE_FAILED] = true,
  [Update.ALREADY_UP_TO_DATE] = true, [Update.UPDATE_FINISHED] = true, [Update.UPDATE_FAILED] = true,
}
local function update()
  local updater, holder = cc.AssetsManagerEx:create(shipped, storage), cc.Node:create()
  holder:setUserObject(updater)
  scene:addChild(holder)
  local listener = cc.EventListenerAssetsManagerEx:create(updater, function(event)
    local code = event:getEventCode()
    if code == Update.UPDATE_PROGRESS then
      box(showGame('downloading'), 20, 215, 2.4 * event:getPercentByFile(), 24, 255, 204, 92)
    elseif over[code] then
      holder:removeFromParent()  -- and with it the updater and the listener
      loadGame()
      arrived()
    end
  end)
  scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, holder)
  updater:update()
end

local version = 1
local function askAll()
  if server.expected > 0 then return end
  version, server.expected = version + 1, 3
  server.publish(version)
  fetch('http://' .. server.address .. '/scores', onScores)
  talk()  -- does nothing before the socket is open
  update()
end
askAll()

local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(askAll)
scene:addChild(touches)
