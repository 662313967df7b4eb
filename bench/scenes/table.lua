-- sizes: 100 10000
-- A table view that scrolls to and fro by 7 points a frame, in the middle of so many rows.
local stage = require 'stage'

return function(count)
  local ROW, WAY = 32, 2100
  local SIZE, CELL, COUNT = 6, 7, 8
  local list = cc.TableView:create({width = 400, height = stage.HEIGHT})
  list:setVerticalFillOrder(0)
  list:registerScriptHandler(function() return count end, COUNT)
  list:registerScriptHandler(function() return ROW, 400 end, SIZE)
  list:registerScriptHandler(function(_, row)
    local cell = list:dequeueCell()
    if not cell then
      cell = cc.TableViewCell:new()
      cell.bar = stage.square(cell, 200, ROW / 2)
    end
    cell.bar:setScale(20 + row % 10 * 18, 12)
    return cell
  end, CELL)
  list:reloadData()
  stage.scene:addChild(list)

  local offset, middle = {x = 0, y = 0}, list:minContainerOffset().y / 2
  stage.eachFrame(function(frame)
    offset.y = middle - WAY / 2 + math.abs(frame * 7 % (2 * WAY) - WAY)
    list:setContentOffset(offset)
  end)
end
