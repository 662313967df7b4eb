-- sizes: 1000 10000
-- The squares of `replaced`, read anew from a flat-buffer file in each frame.
local stage = require 'stage'

-- ---- Just enough of a writer. What is pointed to stands behind the pointer ----

local function bytes(number, count)
  if count == 0 then return '' end
  return string.char(number % 256) .. bytes(math.floor(number / 256), count - 1)
end
local function word(number) return bytes(number, 4) end

local function float(number)  -- none below 0
  if number == 0 then return word(0) end
  local fraction, exponent = math.frexp(number)
  return word((exponent + 126) * 2 ^ 23 + math.floor((fraction * 2 - 1) * 2 ^ 23))
end

-- An object is its bytes and the place in them that pointers lead to.
local function text(letters) return {word(#letters) .. letters .. ('\0'):rep(4 - #letters % 4), 0} end

local function joined(head, items)  -- an item is bytes that stand in place, or an object
  local front, back, at, free = {head}, {}, #head, #head
  for _, item in ipairs(items) do free = free + (type(item) == 'string' and #item or 4) end
  for _, item in ipairs(items) do
    if type(item) == 'table' then
      back[#back + 1] = item[1]
      item, free = word(free + item[2] - at), free + #item[1]
    end
    front[#front + 1], at = item, at + #item
  end
  return table.concat(front) .. table.concat(back)
end

local function list(objects) return {joined(word(#objects), objects), 0} end

local function record(fields)  -- by their numbers, up to 11
  local places, items, size = '', {}, 4
  for number = 0, 11 do
    local field = fields[number]
    places = places .. bytes(field and size or 0, 2)
    if field then items[#items + 1], size = field, size + (type(field) == 'string' and #field or 4) end
  end
  return {joined(bytes(28, 2) .. bytes(size, 2) .. places .. word(28), items), 28}
end

local function node(class, options, children)
  return record {[0] = text(class), list(children), record {[0] = options}}
end

-- ---- The scene ----

return function(count)
  local white = cc.Sprite:create():getTexture()
  local square = cc.SpriteFrame:createWithTexture(white, {x = 0, y = 0, width = 2, height = 2})
  cc.SpriteFrameCache:getInstance():addSpriteFrame(square, 'square')

  local sprites = {}
  for i = 1, count do
    local x, y = stage.place(i)
    local common = record {[0] = text('square ' .. i), word(i), [7] = float(x) .. float(y), [11] = float(2) .. float(2)}
    sprites[i] = node('Sprite', record {[0] = common, record {[0] = text 'square', [2] = word(1)}}, {})
  end
  local name = cc.FileUtils:getInstance():getWritablePath() .. 'loaded.csb'
  local file = assert(io.open(name, 'wb'))
  file:write(joined('', {record {[2] = node('Node', record {}, sprites)}}))
  file:close()

  local root
  stage.eachFrame(function()
    if root then root:removeFromParent() end
    root = cc.CSLoader:createNode(name)
    stage.scene:addChild(root)
  end)
end
