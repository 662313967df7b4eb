// Tables of numbers for programs, their states and textures.
#include "tests/support/ScriptTest.h"

namespace {

using engine::Color4B;

class ScriptProgramValues : public ScriptTest {
 protected:
  ScriptProgramValues() {
    // Each uniform has a part in the fragment colour, because GL may drop one that has none, and
    // it could then not be found by name. The function uniform reads a value back from GL itself,
    // so the tests see what arrived there.
    run(R"(
      program = cc.GLProgram:createWithByteArrays('attribute vec2 corner; attribute vec4 extra;' ..
          'varying vec4 color; void main() { color = extra; gl_Position = vec4(corner, 0, 1); }',
          'varying mediump vec4 color; uniform mediump mat4 turn; uniform mediump ivec2 pair[2]; uniform mediump vec4 tint;' ..
          'void main() { gl_FragColor = color + turn * tint * float(pair[1].y); }')
      function uniform(name) return gl._getUniform(program:getProgram(), program:getUniform(name).location) end)");
  }
};

TEST_F(ScriptProgramValues, ProgramsTellWhatTheyAskFor) {
  // The type is GL's own number, here for the vec4 uniform and below for the vec2 attribute. A
  // name that the program lacks gives nil.
  EXPECT_EQ("tint 1 35666 nil", run("local tint = program:getUniform('tint')"
                                    " return tint.name, tint.size, tint.type, program:getUniform('none')"));
  EXPECT_EQ("corner 35664 nil", run("local corner = program:getVertexAttrib('corner')"
                                    " return corner.name, corner.type, program:getVertexAttrib('none')"));
  EXPECT_EQ("cc.GLProgram", run("return tolua.type(cc.GLProgram:create('missing.vsh', 'missing.fsh'))"));
}

TEST_F(ScriptProgramValues, UniformsTakeFloatsAndTables) {
  EXPECT_EQ("0.5 2 3 4", run("program:setUniformLocationF32(program:getUniform('tint').location, 0.5, 2, 3, 4)"
                             " return table.concat(uniform('tint'), ' ')"));
  // Only two numbers are given for a matrix of sixteen, and the rest must arrive as zeros.
  EXPECT_EQ("16 7 8 0 0", run("program:setUniformLocationWithMatrix4fv(program:getUniform('turn').location, {7, 8}, 1)"
                              " local turn = uniform('turn') return #turn, turn[1], turn[2], turn[3], turn[16]"));
  // With a count of 2 the four numbers fill both elements, (5, 6) and (7, 8). The first one read
  // back is 5, and getError tells that GL accepted the call.
  EXPECT_EQ("5 0", run("program:setUniformLocationWith2iv(program:getUniform('pair').location, {5, 6, 7, 8}, 2)"
                       " return uniform('pair')[1], gl.getError()"));
  // The texts are compared whole, so leading spaces and line breaks count. The matrix count of
  // 4000000000 must end in the error message, not in an attempt to read so many values.
  const std::pair<const char*, const char*> errors[] = {
      {"setUniformLocationF32(1)",
       " cc.GLProgram:setUniformLocationF32 has wrong number of arguments: 1, was expecting 2\n"},
      {"setUniformLocationWith2iv(1, {})",
       "cc.GLProgram:setUniformLocationWith2iv has wrong number of arguments: 2, was expecting 3 \n"},
      {"setUniformLocationWith3iv({}, {}, 1)",
       "Parse params error in the lua_engine_GLProgram_setUniformLocationWith3iv"},
      {"setUniformLocationWithMatrix4fv(1, {}, 4000000000)",
       "Allocate matrixArry in the lua_engine_GLProgram_setUniformLocationWithMatrix4fv failed!"},
      {"getUniform()", "cc.GLProgram:getUniform:getUniform has wrong number of arguments: 0, was expecting 1 \n"},
  };
  for (auto& [code, message] : errors)
    EXPECT_EQ(std::string("test:1: ") + message, error(std::string("program:") + code));
}

TEST_F(ScriptProgramValues, AProgramMayAskWhereItsNodeStands) {
  // The fragment program paints the x translation of the node's matrix, divided by 480, as red.
  // This makes the place that a program is told readable from a pixel.
  run(R"(
    plain = cc.Sprite:create()
    plain:setTextureRect({x = 0, y = 0, width = 40, height = 40})
    timer = cc.ProgressTimer:create(plain)
    timer:setPercentage(100)
    sprite = cc.Sprite:create()
    sprite:setTextureRect({x = 0, y = 0, width = 40, height = 40})
    for i, node in ipairs({sprite, timer, cc.LayerColor:create({r = 255, g = 255, b = 255, a = 255}, 40, 40)}) do
      node:setPosition(120 * i, 120)
      scene:addChild(node)
    end
    function draw(position)
      local program = cc.GLProgram:createWithByteArrays(
          'attribute vec4 a_position; void main() { gl_Position = ' .. position .. ' * a_position; }',
          'void main() { gl_FragColor = vec4(CC_MVMatrix[3].x / 480.0, 0, 0, 1); }')
      for _, node in ipairs(scene:getChildren()) do node:setGLProgram(program) end
    end)");
  // With either matrix the nodes must land on the same points and show the same red.
  for (const char* position : {"CC_PMatrix", "CC_MVPMatrix"}) {
    run(std::string("draw('") + position + "')");
    frame();
    // A sprite's place is that of its lower left corner.
    EXPECT_COLOR(Color4B(53, 0, 0, 255), pixel(120, 120)) << position;
    // The timer is 40 wide around x = 240, so its left edge is at 220, and 220 / 480 * 255 is 117
    // when rounded.
    EXPECT_COLOR(Color4B(117, 0, 0, 255), pixel(240, 120)) << position;
    // The layer's position is already its lower left corner: 360 / 480 * 255 gives 191. The pixel
    // is therefore taken to the right of 360, inside the layer.
    EXPECT_COLOR(Color4B(191, 0, 0, 255), pixel(370, 130)) << position;
  }
  run("timer:setGLProgram(cc.GLProgramCache:getInstance():getGLProgram('ShaderPositionTextureColor'))");
  frame();
  EXPECT_COLOR(Color4B::WHITE, pixel(240, 120));
}

TEST_F(ScriptProgramValues, ANodeWithoutAPictureIsWhiteToItsProgram) {
  // The text sprite joins the scene first, so its texture is in use before the other nodes draw.
  // If one of them left that texture bound, its green would be multiplied by the transparent
  // corner and the pixel would not be green.
  run(R"(
    local program = cc.GLProgram:createWithByteArrays(
        'attribute vec4 a_position; attribute vec4 a_color; varying vec4 color;' ..
        'void main() { color = a_color; gl_Position = CC_MVPMatrix * a_position; }',
        'varying vec4 color; void main() { gl_FragColor = color * texture2D(CC_Texture0, vec2(0)); }')
    local text = cc.Texture2D:new()
    text:initWithString('A', 'DejaVu Sans', 20)
    scene:addChild(cc.Sprite:createWithTexture(text))  -- its corner is transparent
    local drawing, green = cc.DrawNode:create(), {r = 0, g = 255, b = 0, a = 255}
    drawing:drawSolidRect({x = 100, y = 100}, {x = 140, y = 140}, {r = 0, g = 1, b = 0, a = 1})
    local layer, gradient = cc.LayerColor:create(green, 40, 40), cc.LayerGradient:create(green, green)
    layer:setPosition(200, 100)
    gradient:setContentSize({width = 40, height = 40})
    gradient:setPosition(300, 100)
    for _, node in ipairs({drawing, layer, gradient}) do
      node:setGLProgram(program)
      scene:addChild(node)
    end)");
  frame();
  // These are the middles of the three nodes, which are 40 wide and start at x = 100, 200 and 300.
  for (float x : {120, 220, 320}) EXPECT_COLOR(Color4B::GREEN, pixel(x, 120)) << x;
}

TEST_F(ScriptProgramValues, AHandlerDrawsWithTheAttributesOfAState) {
  // corner takes its values from a table: four points that span the whole view. extra comes from
  // the buffer, starting 4 bytes in to skip the 9, with 16 bytes for each vertex, so all four get
  // (0, 1, 0, 1), which is green. The uniforms are not set, so they are zero and add nothing to
  // the colour.
  run(R"(
    state = cc.GLProgramState:create(program)
    state:setVertexAttribPointer('corner', 2, 0x1406, false, 0, {-1, -1, 1, -1, -1, 1, 1, 1}, 8)
    places = gl._createBuffer()
    gl._bindBuffer(0x8892, places)
    gl.bufferData(0x8892, 17, {9, 0, 1, 0, 1, 0, 1, 0, 1, 0, 1, 0, 1, 0, 1, 0, 1}, 0x88E4)
    state:setVertexAttribPointer('extra', 4, 0x1406, false, 16, 4)
    node = cc.GLNode:create()
    node:setGLProgramState(state)
    scene:addChild(node)
    node:registerScriptDrawHandler(function(matrix)
      state:apply(matrix)
      gl.drawArrays(5, 0, count)
      done = true
    end)
    count = 4)");
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(50, 50));
  EXPECT_COLOR(Color4B::GREEN, pixel(450, 300));
  run("done = false count = 10000000");  // far more than there are values
  frame();
  // The draw must fail with an error before the handler reaches the line that sets done, so the
  // flag stays false.
  EXPECT_EQ("false", run("return done"));
  EXPECT_EQ("test:1: table size is  3,but input size is 4 \n",
            error("state:setVertexAttribPointer('corner', 2, 0x1406, false, 0, {1, 2, 3}, 4)"));
}

TEST_F(ScriptProgramValues, TexturesTakeTheirParameters) {
  // 9728 is 0x2600 in decimal, the first value set. It is read back from GL, which is why the
  // texture has to be bound before the query.
  EXPECT_EQ("9728", run("local texture = cc.Texture2D:new() texture:initWithString('A', 'DejaVu Sans', 20)"
                        " texture:setTexParameters(0x2600, 0x2600, 0x812F, 0x812F)"
                        " gl._bindTexture(0x0DE1, texture:getName()) return gl.getTexParameter(0x0DE1, 0x2800)"));
  EXPECT_EQ("test:1: 'setTexParameters' function of Texture2D wrong number of arguments: 0, was expecting 4\n",
            error("cc.Texture2D:new():setTexParameters()"));
}

}  // namespace
