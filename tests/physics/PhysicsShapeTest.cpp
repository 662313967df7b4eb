#include "tests/physics/PhysicsTest.h"

class PhysicsShapeTest : public PhysicsTest {
 protected:
  PhysicsShapeTest() {
    run(R"(
      function list(points) local all = {} for i, p in ipairs(points) do all[i] = xy(p) end return table.concat(all, ' ') end
      function ring(count, stride)
        local points = {}
        for i = 1, count do
          local angle = i * (stride or 1) * 2 * math.pi / count
          points[i] = v(100 * math.cos(angle), 100 * math.sin(angle))
        end
        return points
      end
      square = {v(0, 0), v(0, 2), v(2, 2), v(2, 0)}
    )");
  }
};

TEST_F(PhysicsShapeTest, EachKindKnowsItsOutline) {
  check({
      {"local s = cc.PhysicsShapeBox:create(size(4, 2), {density = 3}, v(10, 0)) "
       "return s:getType(), s:getArea(), s:getMass(), s:getMoment(), s:getSize().width, xy(s:getOffset()), "
       "list(s:getPoints())",
       "2 8 24 2440 4 10,0 8,-1 8,1 12,1 12,-1"},
      {"local s = cc.PhysicsShapeBox:create(size(0, 0), DULL, v(3, 4)) return s:getMass(), s:getMoment(), "
       "xy(s:getCenter())",
       "0 0 3,4"},
      {"local s = cc.PhysicsShapePolygon:create(square) return s:getArea(), xy(s:getCenter()), xy(s:getOffset()), "
       "xy(s:getPoint(1)), s:getDensity(), s:getMaterial().friction",
       "4 1,1 0,0 0,2 0 0.5"},
      {"local s = cc.PhysicsShapePolygon:create {v(0, 0), v(6, 0), v(0, 3)} return s:getArea(), list(s:getPoints())",
       "9 0,0 6,0 0,3"},
      {"return cc.PhysicsShapePolygon:create(ring(10000)):getPointsCount()", "10000"},
      {"local s = cc.PhysicsShapeEdgeBox:create(size(2, 2), DULL, 1, v(5, 0)) return s:getMass(), s:getArea(), "
       "xy(s:getOffset()), list(s:getPoints())",
       "inf 0 5,0 4,-1 6,-1 6,1 4,1"},
      {"local s = cc.PhysicsShapeEdgeChain:create {v(0, 0), v(1, 1), v(8, 8)} return s:getPointsCount(), "
       "xy(s:getCenter())",
       "3 3,3"},
      {"local open, closed = cc.PhysicsShapeEdgeChain:create(square, DULL, 0.1), "
       "cc.PhysicsShapeEdgePolygon:create(square, DULL, 0.1) "
       "return open:containsPoint(v(1, 0)), closed:containsPoint(v(1, 0)), closed:containsPoint(v(1, 1))",
       "false true false"},
      {"local b = put(cc.PhysicsBody:createEdgeSegment(v(0, 0), v(10, 0)), 5, 5) b:getNode():setRotation(90) "
       "local s = b:getFirstShape() return xy(s:getPointB()), xy(s:getCenter()), s:containsPoint(v(5, 0))",
       "5,-5 5,0 true"},
      {"return list(cc.PhysicsShape:recenterPoints(square)), xy(cc.PhysicsShape:getPolyonCenter(square)), "
       "cc.PhysicsShapePolygon:calculateMoment(3, square), cc.PhysicsShapeCircle:calculateMoment(2, 3, v(1, 0))",
       "-1,-1 -1,1 1,1 1,-1 1,1 8 11"},
      {"local b = box(0, 0) b:setCategoryBitmask(0x80000000) b:setCollisionBitmask(0x100000003) "
       "return b:getCategoryBitmask(), b:getCollisionBitmask(), cc.PhysicsBody:create():getCategoryBitmask()",
       "-2147483648 3 -1"},
  });
}

TEST_F(PhysicsShapeTest, OutlinesThatTheLibraryCannotTakeAreRefused) {
  for (const char* call : {"Polygon:create {v(0, 0), v(9, 0), v(2, 2), v(0, 9)}", "Polygon:create(ring(5, 2))",
                           "Polygon:create {v(0, 0), v(1, 1)}", "Polygon:create(ring(10001))",
                           "Polygon:create {v(0, 0), v(1, NAN), v(1, 0)}", "EdgeChain:create {v(0, 0)}"}) {
    EXPECT_EQ("nil", run(std::string("return cc.PhysicsShape") + call)) << call;
    EXPECT_NE("", scripts.takeLog()) << call;
  }
}

TEST_F(PhysicsShapeTest, ScaleIsOfTheFirstOutlineAndComesAfterTheNextStep) {
  run("world:setGravity(v(0, 0))");
  check({
      {"local b = ground() b:getNode():setScale(2, 1) local before = world:getShape(v(900, -50)) steps(1) "
       "return before, world:getShape(v(900, -50)):getSize().width, b:getMass()",
       "nil 2000 1000"},
      {"local b = box(0, 0) for _, s in ipairs {0, 3} do b:getNode():setScale(s) steps(1) end "
       "return world:getShape(v(14, 0)):getSize().width",
       "30"},
      {"local b = box(0, 0) b:getNode():setScale(5) b:getNode():setScale(1) steps(1) "
       "return b:getFirstShape():getSize().width",
       "10"},
      {"local b = put(cc.PhysicsBody:createCircle(5, DULL, v(1, 1)), 0, 0) b:getNode():setScale(-2, 3) steps(1) "
       "local s = world:getShape(v(11, 2)) return s:getRadius(), xy(s:getOffset())",
       "10 2,2"},
      {"local b = put(cc.PhysicsBody:createPolygon(square), 0, 0) b:getNode():setScaleX(-1) steps(1) "
       "return list(world:getShape(v(-1, 1)):getPoints())",
       "-2,0 -2,2 0,2 0,0"},
      {"put(cc.PhysicsBody:createEdgeChain(square), 0, 0):getNode():setScale(50) steps(1) "
       "return #world:getShapes(v(50, 100))",
       "1"},
  });
}

TEST_F(PhysicsShapeTest, ABoxWithoutAreaLiesAtNoPoint) {
  run(R"(
    world:setGravity(v(0, 0))
    function found(body, point)  -- also while it moves
      body:setVelocity(v(600, 0))
      steps(1)
      local hit
      world:rayCast(function(_, info) hit = info.fraction end, v(-50, 1), v(50, 1))
      return body:getFirstShape():containsPoint(point), world:getShape(point) ~= nil, #world:getShapes(point), hit ~= nil
    end
    function scaled(x, y) local body = box(0, 0) body:getNode():setScale(x, y) steps(1) return body end
  )");
  check({
      {"return found(put(cc.PhysicsBody:createBox(size(0, 0)), 0, 0), v(30, 1))", "false false 0 false"},
      {"return found(put(cc.PhysicsBody:createBox(size(10, 0)), 0, 0), v(30, 0))", "false false 0 false"},
      {"return found(scaled(0, 0), v(30, 1))", "false false 0 false"},
      {"return found(scaled(1, 0), v(30, 0))", "false false 0 false"},
      {"return found(scaled(1, 1), v(12, 0))", "true true 1 true"},
  });
}

TEST_F(PhysicsShapeTest, MaterialsActAndAKeptShapeOutlivesItsBody) {
  check({
      {"local g, b = ground(), box(0, 6) steps(1) for _, each in ipairs {g, b} do "
       "each:getFirstShape():setRestitution(1) "
       "end b:setVelocity(v(0, -100)) steps(3) return b:getVelocity().y > 90",
       "true"},
      {"ground() local b = box(0, 5) b:getFirstShape():setFriction(-1) b:setVelocity(v(50, 0)) steps(60) "
       "return xy(b:getVelocity())",
       "50,0"},
  });
  run("shape = box(0, 0):getFirstShape() shape:retain() steps(1) scene:removeAllChildren()");
  frame();
  EXPECT_EQ("nil true", run("shape:setMass(2) local body = shape:getBody() "
                            "put(cc.PhysicsBody:create(), 0, 0):addShape(shape) shape:release() "
                            "return body, world:getShape(v(0, 0)) == shape"));
}
