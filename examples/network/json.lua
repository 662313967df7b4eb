-- Reads and writes JSON. Copy this file into your game:
--   local json = require 'json'
--   local scores, problem = json.read(text)  -- for a text that is no JSON: nil, and what is wrong where
--   local text = json.write {name = 'Ada', points = {3, 5}}
-- null is json.null, since nil would leave a gap. An empty table is written as {}, and json.list {} as [].
local json = {null = setmetatable({}, {__tostring = function() return 'null' end})}

local LIST = {}  -- the metatable of lists that were read, so that an empty one is written as a list again
function json.list(values) return setmetatable(values, LIST) end

local WORDS = {['true'] = true, ['false'] = false, null = json.null}
local LETTERS = {b = '\b', f = '\f', n = '\n', r = '\r', t = '\t', ['"'] = '"', ['\\'] = '\\', ['/'] = '/'}
local ESCAPES = {}
for letter, meant in pairs(LETTERS) do ESCAPES[meant] = '\\' .. letter end

local function utf8(code)
  if code < 0x80 then return string.char(code) end
  local rest, room = '', 0x40  -- the first byte has room for numbers below this one
  repeat
    rest = string.char(0x80 + code % 0x40) .. rest
    code, room = math.floor(code / 0x40), room / 2
  until code < room
  return string.char(0x100 - 2 * room + code) .. rest
end

local function reader(text)
  local at, readValue = 1, nil

  local function fail(what)
    local before = text:sub(1, at - 1)
    local line, column = select(2, before:gsub('\n', '')) + 1, #before:match '[^\n]*$' + 1
    error(('line %d, column %d: %s'):format(line, column, what), 0)
  end
  local function take(pattern)  -- what stands here, if it is this
    local found, behind = text:match('^(' .. pattern .. ')()', at)
    at = behind or at
    return found
  end
  local function takeNext(pattern)  -- the same behind spaces
    take '[ \t\r\n]*'
    return take(pattern)
  end

  local function readCode() return tonumber(take '%x%x%x%x' or fail 'four digits are missing', 16) end
  local function readEscaped()
    if not take 'u' then return LETTERS[take '.'] or fail 'no such letter can follow a backslash' end
    local code = readCode()
    if code < 0xD800 or code > 0xDFFF then return utf8(code) end
    local second = code < 0xDC00 and take '\\u' and readCode() or 0  -- large codes come in two halves
    if second < 0xDC00 or second > 0xDFFF then fail 'half a character is missing' end
    return utf8(0x10000 + (code - 0xD800) * 0x400 + second - 0xDC00)
  end
  local function readString()  -- from behind its first quote
    local parts = {}
    while not take '"' do
      parts[#parts + 1] = take '[^"\\%z\1-\31]+' or take '\\' and readEscaped() or fail 'a text does not end'
    end
    return table.concat(parts)
  end
  local function readList()
    local values = json.list {}
    if takeNext '%]' then return values end
    repeat values[#values + 1] = readValue() until not takeNext ','
    return takeNext '%]' and values or fail 'a comma or ] is missing'
  end
  local function readObject()
    local fields = {}
    if takeNext '}' then return fields end
    repeat
      local name = takeNext '"' and readString() or fail 'a name in quotes is missing'
      if not takeNext ':' then fail 'a colon is missing' end
      fields[name] = readValue()
    until not takeNext ','
    return takeNext '}' and fields or fail 'a comma or } is missing'
  end
  function readValue()
    if takeNext '"' then return readString() end
    if take '%[' then return readList() end
    if take '{' then return readObject() end
    local digits = take '-?0' or take '-?%d+'
    if digits then return tonumber(digits .. (take '%.%d+' or '') .. (take '[eE][+-]?%d+' or '')) end
    local value = WORDS[text:match('^%a+', at)]
    if value == nil then fail 'a value is missing' end
    take '%a+'
    return value
  end

  return function()
    local value = readValue()
    takeNext ''
    if at <= #text then fail 'the text goes on behind the value' end
    return value
  end
end

function json.read(text)
  local done, result = pcall(reader(text))
  if done then return result end
  return nil, result
end

local function quoted(text)
  local others = text:gsub('[\194-\223][\128-\191]', ' '):gsub('[\224-\239][\128-\191][\128-\191]', ' ')
    :gsub('[\240-\244][\128-\191][\128-\191][\128-\191]', ' ')
  if others:find '[\128-\255]' then error('JSON has no text that is not UTF-8', 0) end
  return '"' .. text:gsub('[%z\1-\31"\\]', function(letter)
    return ESCAPES[letter] or ('\\u%04x'):format(letter:byte())
  end) .. '"'
end

local KEYS = 'JSON has only lists without gaps and tables whose keys are texts'
local function written(value, above)
  local kind = type(value)
  if value == json.null or kind == 'boolean' then return tostring(value) end
  if kind == 'string' then return quoted(value) end
  if kind == 'number' and value - value == 0 then
    local short = ('%.14g'):format(value)
    return tonumber(short) == value and short or ('%.17g'):format(value)
  end
  if kind ~= 'table' then error('JSON has no ' .. (kind == 'number' and tostring(value) or kind), 0) end

  if above[value] then error('JSON has no table that holds itself', 0) end
  above[value] = true
  local isList, names, parts = getmetatable(value) == LIST or value[1] ~= nil, {}, {}
  for name in pairs(value) do
    if type(name) ~= (isList and 'number' or 'string') then error(KEYS, 0) end
    names[#names + 1] = name
  end
  table.sort(names)
  for i, name in ipairs(names) do
    if isList and name ~= i then error(KEYS, 0) end
    parts[i] = (isList and '' or quoted(name) .. ':') .. written(value[name], above)
  end
  above[value] = nil
  return (isList and '[%s]' or '{%s}'):format(table.concat(parts, ','))
end

function json.write(value)
  local done, result = pcall(written, value, {})
  return done and result or error(result, 2)
end

return json
