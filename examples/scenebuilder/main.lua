-- A title screen from art/title.ccbi. The document has the nodes and the timelines; the script gives it its functions.
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)

-- Reads a document, and connects it with a table: its outlets become fields, and its callbacks call the functions of
-- their names.
local function open(file, controller)
  local proxy = cc.CCBProxy:create()
  local reader = proxy:createCCBReader()
  reader:setCCBRootPath('art/')
  local root = proxy:readCCBFromFile(file, reader)
  local timelines = root:getUserObject()

  local outlets = timelines:getDocumentOutletNodes()
  for i, name in ipairs(timelines:getDocumentOutletNames()) do controller[name] = outlets[i] end

  local senders, events = timelines:getDocumentCallbackNodes(), timelines:getDocumentCallbackControlEvents()
  for i, name in ipairs(timelines:getDocumentCallbackNames()) do
    proxy:setCallback(senders[i], controller[name], events[i])
  end

  for _, text in ipairs(timelines:getKeyframeCallbacks()) do  -- "1:delivered"
    timelines:setCallFuncForLuaCallbackNamed(cc.CallFunc:create(controller[text:match(':(.*)')]), text)
  end
  -- The first timeline began before its callbacks were connected: begin it again.
  local first = timelines:getAutoPlaySequenceId()
  if first ~= -1 then timelines:runAnimationsForSequenceIdTweenDuration(first, 0) end

  controller.timelines = timelines
  return root
end

local title, letters = {}, 0

function title.fly()  -- a menu item
  title.timelines:runAnimationsForSequenceNamedTweenDuration('flight', 0.6)
end

function title.land()  -- a button
  title.timelines:runAnimationsForSequenceNamedTweenDuration('title', 0.6)
end

function title.delivered()  -- a keyframe at the end of the looping "flight"
  letters = letters + 1
  title.score:setString(letters == 1 and 'One letter delivered' or letters .. ' letters delivered')
end

function title.more()  -- the document that the title nests, read once more
  local balloon = open('art/balloon', {})
  balloon:setScale(0.2 + math.random() * 0.3)
  balloon:setPosition(math.random(40, 920), 0)
  balloon:runAction(cc.EaseSineOut:create(cc.MoveBy:create(3, {x = 0, y = math.random(220, 580)})))
  title.sky:addChild(balloon)
end

scene:addChild(open('art/title', title))
