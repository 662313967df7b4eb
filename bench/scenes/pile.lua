-- sizes: 1000 4000
-- Boxes that lie on each other. ./bench/compare holds a frame against the step of the bare library.
local boxes = require 'boxes'
return function(count) return boxes.settle(boxes.build(count)) end
