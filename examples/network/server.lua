-- Stands in for the servers of a real game: pages, an update and a web socket, on this machine only.
local json, socket, mime = require 'json', require 'socket', require 'mime'
local listener = assert(socket.bind('127.0.0.1', 0, 64))
local server = {address = '127.0.0.1:' .. select(2, listener:getsockname()), expected = 0}
local pages, sockets, upgraded = {}, {listener}, {}

-- ---- What it offers ----

function server.manifest(version, assets)
  local url = 'http://' .. server.address
  return json.write {
    version = tostring(version), packageUrl = url, remoteManifestUrl = url .. '/project.manifest', assets = assets,
  }
end

function server.publish(version)
  local assets, tiles = {}, {}
  local function add(path, content)
    pages['/' .. path] = content
    assets[path] = {md5 = 'label ' .. version}  -- a real one names the file's digest
  end
  for i = 0, 24 do
    local wave = (i % 5 + math.floor(i / 5)) * 0.4 + version * 2
    tiles[i + 1] = ("'tiles/%d.txt'"):format(i)
    add(('tiles/%d.txt'):format(i),
        ('%d %d %d'):format(190 + 65 * math.sin(wave), 160 + 50 * math.sin(wave + 2), 180 + 70 * math.sin(wave + 4)))
  end
  add('game.lua', ("return {name = 'version %d', tiles = {%s}}"):format(version, table.concat(tiles, ', ')))
  pages['/project.manifest'] = server.manifest(version, assets)
  local scores = {}
  for i, name in ipairs {'Ada', 'Ben', 'Cleo', 'Dov', 'Eli'} do
    scores[i] = {name = name, points = 1080 - i * 130 - version * i * 37 % 90}
  end
  pages['/scores'] = json.write(scores)
end

-- ---- A web socket's greeting needs SHA-1, and this Lua has no operators for bits ----

local function bitwise(a, b, c, bitBySum)  -- for each place: the bit, by how many of the three have it
  local result = 0
  for place = 31, 0, -1 do
    local unit = 2 ^ place
    result = result * 2 + bitBySum[math.floor(a / unit) % 2 + math.floor(b / unit) % 2 + math.floor(c / unit) % 2]
  end
  return result
end
local function xor(a, b, c) return bitwise(a, b, c or 0, {[0] = 0, 1, 0, 1}) end
local function majority(a, b, c) return bitwise(a, b, c, {[0] = 0, 0, 1, 1}) end
local function choose(a, b, c) return xor(c, majority(a, xor(b, c), 0)) end
local function rotate(a, by) return a % 2 ^ (32 - by) * 2 ^ by + math.floor(a / 2 ^ (32 - by)) end
local function bytesOf(a)
  return string.char(math.floor(a / 2 ^ 24), math.floor(a / 2 ^ 16) % 256, math.floor(a / 256) % 256, a % 256)
end

local mixers, constants = {choose, xor, majority, xor}, {0x5A827999, 0x6ED9EBA1, 0x8F1BBCDC, 0xCA62C1D6}
local function sha1(text)
  text = text .. '\128' .. ('\0'):rep((55 - #text) % 64 + 4) .. bytesOf(#text * 8)
  local sums = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476, 0xC3D2E1F0}
  for block = 0, #text - 1, 64 do
    local words, a, b, c, d, e = {}, unpack(sums)
    for i = 1, 80 do
      if i <= 16 then
        local p, q, r, s = text:byte(block + i * 4 - 3, block + i * 4)
        words[i] = ((p * 256 + q) * 256 + r) * 256 + s
      else
        words[i] = rotate(xor(xor(words[i - 3], words[i - 8]), words[i - 14], words[i - 16]), 1)
      end
      local round = math.ceil(i / 20)
      local mixed = mixers[round](b, c, d) + constants[round]
      a, b, c, d, e = (rotate(a, 5) + mixed + e + words[i]) % 2 ^ 32, a, rotate(b, 30), c, d
    end
    for i, value in ipairs {a, b, c, d, e} do sums[i] = (sums[i] + value) % 2 ^ 32 end
  end
  for i = 1, 5 do sums[i] = bytesOf(sums[i]) end
  return table.concat(sums)
end

-- ---- Conversations: each answers whether the connection stays ----

local function answerRequest(client)
  local head = ''
  repeat
    local line = client:receive()
    if not line then return false end
    head = head .. line .. '\n'
  until line == ''
  local key, page = head:match 'Sec%-WebSocket%-Key: (%S+)', pages[head:match ' (%S+)']
  if key then
    upgraded[client] = true
    return client:send('HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n' ..
      'Sec-WebSocket-Accept: ' .. mime.b64(sha1(key .. '258EAFA5-E914-47DA-95CA-C5AB0DC85B11')) .. '\r\n\r\n')
  end
  client:send(('HTTP/1.1 %s\r\nConnection: close\r\nContent-Length: %d\r\n\r\n%s')
    :format(page and '200 OK' or '404 Not Found', #(page or ''), page or ''))
  return false
end

local function answerMessage(client)  -- a short text comes back reversed
  local head = client:receive(6)
  if not head or head:byte(1) ~= 0x81 then return false end
  local place = 0
  local text = client:receive(head:byte(2) - 128):gsub('.', function(letter)
    place = place + 1
    return string.char(xor(letter:byte(), head:byte(3 + (place - 1) % 4)))
  end)
  return client:send(string.char(0x81, #text) .. text:reverse())
end

-- Once a frame. While answers are expected and nothing happens, it waits longer each time: a game that is played with
-- --frames would otherwise be over before a busy machine has got to them.
local patience = 0
function server.turn()
  local ready = socket.select(sockets, nil, patience)
  if #ready == 0 then patience = server.expected > 0 and math.min(patience * 1.3 + 0.001, 2) or 0 end
  for i = #sockets, 1, -1 do
    local each = sockets[i]
    if ready[each] and each == listener then
      listener:settimeout(0)
      for client in function() return listener:accept() end do sockets[#sockets + 1] = client end
    elseif ready[each] and not (upgraded[each] and answerMessage or answerRequest)(each) then
      upgraded[each] = nil
      table.remove(sockets, i):close()
    end
  end
end

return server
