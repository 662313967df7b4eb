-- Shows the first error to the player, above every scene. The terminal tells more of it.
function __G__TRACKBACK__(message)
  local director = cc.Director:getInstance()
  if director:getNotificationNode() then return end
  local text = cc.Label:createWithSystemFont('Something went wrong:\n' .. tostring(message), 'Sans', 24)
  text:setDimensions(920, 0)
  text:setAnchorPoint(0, 0)
  text:setPosition(20, 20)
  local panel = cc.LayerColor:create({r = 130, g = 20, b = 40, a = 230}, 960, text:getContentSize().height + 40)
  panel:addChild(text)
  panel:setAnchorPoint(0, 0)
  panel:setScale(director:getWinSize().width / 960)  -- as wide as the window, also in pixel art
  director:setNotificationNode(panel)
end
