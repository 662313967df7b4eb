// OpenGL, draw handlers and drawing primitives in the hands of scripts.
#include "engine/director/Director.h"
#include "engine/renderer/gl/gl.h"
#include "tests/support/ScriptTest.h"

namespace {

using engine::Color4B;

class ScriptGL : public ScriptTest {
 protected:
  ScriptGL() {
    run(R"(
      node = cc.GLNode:create()
      scene:addChild(node)
      function draw(f) node:registerScriptDrawHandler(f) end

      -- A program that draws corners as they are, in the colour `tint`.
      function compile(kind, source)
        local shader = gl._createShader(kind)
        gl._shaderSource(shader, source)
        gl._compileShader(shader)
        return shader
      end
      program = gl._createProgram()
      gl._attachShader(program, compile(0x8B31, 'attribute vec2 corner; void main() { gl_Position = vec4(corner, 0, 1); }'))
      gl._attachShader(program, compile(0x8B30,
          'uniform mediump vec4 tint; uniform mediump float list[3]; uniform sampler2D picture;' ..
          'void main() { gl_FragColor = tint * (1.0 + list[2]) + texture2D(picture, tint.xy) * 0.0; }'))
      gl._bindAttribLocation(program, 0, 'corner')
      gl._linkProgram(program)
      tint = gl._getUniformLocation(program, 'tint')

      function buffer(target, numbers)
        local name = gl._createBuffer()
        gl._bindBuffer(target, name)
        gl.bufferData(target, #numbers, numbers, 0x88E4)
        return name
      end
      ARRAY, ELEMENTS, FLOAT, TRIANGLES, STRIP = 0x8892, 0x8893, 0x1406, 4, 5)");
  }
  void addSprite() {  // green, in the middle
    run("sprite = cc.Sprite:create() sprite:setTextureRect({width = 60, height = 60}) sprite:setPosition(240, 160)"
        " sprite:setColor({r = 0, g = 255, b = 0}) scene:addChild(sprite)");
  }
};

TEST_F(ScriptGL, ADrawHandlerGetsMatrixAndFlagsUntilItIsReplacedOrTakenAway) {
  run("calls = {}"
      " draw(function() calls[#calls + 1] = 'old' end)"
      " draw(function(matrix, flags) calls[#calls + 1] = #matrix .. type(flags) x, before = matrix[13], x end)");
  frame();
  run("node:setPositionX(7)");
  frame();
  EXPECT_EQ("2 16number 7", run("return #calls, calls[1], x - before"));
  run("node:unregisterScriptDrawHandler()");
  frame();
  EXPECT_EQ("2", run("return #calls"));
  run("draw(function() calls[3] = 'last' node:removeFromParent() node = nil end)");
  frames(2);
  EXPECT_EQ("3 last", run("return #calls, calls[3]"));
  EXPECT_EQ(0u, error("cc.GLNode:create():registerScriptDrawHandler(5)")
                    .find("test:1: error in function 'registerScriptDrawHandler'."));
}

TEST_F(ScriptGL, AScriptDrawsWithProgramsAndBuffersOfItsOwn) {
  run(R"(
    corners = buffer(ARRAY, {9, 9, -1, -1, 0, -1, -1, 1, 0, 1})  -- the left half, after one vertex to be left out
    gl._bindBuffer(ARRAY, 0)
    draw(function()
      gl._useProgram(program)
      gl.uniform4fv(tint, 1, 4, {1, 0, 0, 1})
      gl._bindBuffer(ARRAY, corners)
      gl.vertexAttribPointer(0, 2, FLOAT, false, 8, 8)
      gl.glEnableVertexAttribs(1)
      gl.drawArrays(STRIP, 0, 4)
      gl.uniform4f(tint, 0, 0, 1, 1)
      gl.bufferSubData(ARRAY, 2, 8, {0, 0, 1, 0, 0, 1, 1, 1})  -- the upper right quarter
      gl.drawElements(TRIANGLES, 6, 0x1403, 6, {0, 1, 2, 2, 1, 3})
    end))");
  addSprite();
  frame();
  capture("script-gl.png");
  EXPECT_COLOR(Color4B::RED, pixel(100, 50));
  EXPECT_COLOR(Color4B::BLUE, pixel(400, 250));
  EXPECT_COLOR(Color4B::BLACK, pixel(400, 50));
  EXPECT_COLOR(Color4B::GREEN, pixel(240, 160));
  EXPECT_EQ("0", run("return gl.getError()"));
}

TEST_F(ScriptGL, SpritesAfterAHandlerLookAsTheyDid) {
  const char* leftovers[] = {
      "gl.activeTexture(0x84C3) gl._bindTexture(0x0DE1, gl._createTexture())",
      "gl._bindTexture(0x0DE1, gl._createTexture())",
      "gl._useProgram(program)",
      "gl.enable(0x0BE2) gl.blendFunc(0, 1)",
      "gl.disable(0x0BE2)",
      "for i = 0, 15 do gl.enableVertexAttribArray(i) end",
      "gl._bindBuffer(ARRAY, gl._createBuffer()) gl._bindBuffer(ELEMENTS, gl._createBuffer())",
      "gl.pixelStorei(0x0CF2, 1000)",
      // The sprites' own program, behind the engine's back.
      "local shared = sprite:getGLProgram() shared:use()"
      " for i = 0, 9 do gl.uniformMatrix4fv(i, false, 16, {}) gl.uniform4f(i, 0, 0, 0, 0) end",
      "gl._linkProgram(sprite:getGLProgram():getProgram())",
      "for name = 1, 30 do gl._deleteBuffer(name) end",
  };
  addSprite();
  run("sprite:setBlendFunc(770, 771)");
  frame();
  for (const char* leftover : leftovers) {
    run(std::string("draw(function() done = false ") + leftover + " done = true end)");
    frames(2);
    EXPECT_EQ("true", run("return done")) << leftover;
    EXPECT_COLOR(Color4B::GREEN, pixel(240, 160)) << leftover;
    run(std::string("node:unregisterScriptDrawHandler() ") + leftover);  // outside of the frame
    frame();
    EXPECT_COLOR(Color4B::GREEN, pixel(240, 160)) << leftover;
  }
}

TEST_F(ScriptGL, AStencilThatAScriptClearsBeforeItsFirstTestKeepsTheValue) {
  addSprite();
  run("local STENCIL_BIT, STENCIL_TEST, EQUAL = 0x400, 0x0B90, 0x0202"
      " draw(function()"
      "   gl.clearStencil(5) gl.clear(STENCIL_BIT) gl.clearStencil(0)"
      "   gl.enable(STENCIL_TEST) gl.stencilFunc(EQUAL, wanted, 255)"
      " end)"
      " wanted = 5");
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(240, 160));
  run("wanted = 4");
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(240, 160));
}

TEST_F(ScriptGL, DepthAndStencilComeRightWhateverAScriptHasSetOrBound) {
  const struct {
    const char *beforeTheFrame, *inTheFrame;
  } cases[] = {
      {"gl._bindFramebuffer(0x8D40, gl._createFramebuffer(0))", "gl._bindFramebuffer(0x8D40, 0) gl.clear(0x4000)"},
      {"", "gl.clearDepthf(0) gl.enable(0x0B71) gl.clearDepthf(1)"},
      {"", "gl.depthMask(0) gl.enable(0x0B71) gl.depthMask(1)"},
  };
  run("gl._bindRenderbuffer(0x8D41, gl._createRenderbuffer(0)) gl.enable(0x0B71) gl.disable(0x0B71)"
      " gl.renderbufferStorage(0x8D41, 0x81A5, 4, 4)");  // of its own buffer
  addSprite();
  run("local hole = cc.DrawNode:create() hole:drawSolidRect({x = 240, y = 0}, {x = 480, y = 320}, {r = 1, g = 1, b = "
      "1, a = 1})"
      " clip = cc.ClippingNode:create(hole) sprite:retain() sprite:removeFromParent() clip:addChild(sprite)"
      " sprite:release() scene:addChild(clip)");
  for (const auto& [beforeTheFrame, inTheFrame] : cases) {
    run("node:unregisterScriptDrawHandler() gl.disable(0x0B71) clip:setVisible(false)");
    frames(3);  // the screen is without them again
    run(std::string("clip:setVisible(true) gl.depthFunc(0x0203) draw(function() ") + inTheFrame + " end) " +
        beforeTheFrame);
    frame();
    EXPECT_COLOR(Color4B::GREEN, pixel(250, 160)) << inTheFrame;
    EXPECT_COLOR(Color4B::BLACK, pixel(230, 160)) << inTheFrame;
  }
}

TEST_F(ScriptGL, AViewThatEndsInTheMiddleOfAFrameLeavesTheRendererItsMemory) {
  addSprite();
  run("sprite:runAction(cc.RepeatForever:create(cc.RotateBy:create(1, 90)))");
  frames(3);
  run("scene:scheduleUpdateWithPriorityLua(function()"
      "  local view = cc.Director:getInstance():getOpenGLView() view['end'](view) scene:unscheduleUpdate()"
      " end, 0)");
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(240, 160));
  director->end();
  director->mainLoop();  // the view took the display link along
}

TEST_F(ScriptGL, AHandlerThatFailsWhileItDrawsElsewhereCostsNoLaterFrame) {
  addSprite();
  run("draw(function() gl._bindFramebuffer(0x8D40, gl._createFramebuffer(0)) node:unregisterScriptDrawHandler()"
      " error('on purpose') end)");
  frames(2);
  EXPECT_COLOR(Color4B::GREEN, pixel(240, 160));
}

// Every call ends in an error or in nothing; none reads or writes where it must not, and none lasts.
TEST_F(ScriptGL, NoSizeReachesPastABuffer) {
  const std::pair<const char*, const char*> cases[] = {
      {"gl.drawArrays(TRIANGLES, 0, 1000000)", ""},
      {"gl.drawArrays(TRIANGLES, 2000000000, 2000000000)", "these are too many vertices"},
      {"gl.drawArrays(TRIANGLES, -5, 3) gl.drawArrays(TRIANGLES, 0, -3)", ""},
      {"gl.drawElements(TRIANGLES, 30, 0x1403, 3, {0, 1, 60000})", ""},
      {"gl.drawElements(TRIANGLES, 3, 0x1405, 3, {0, 1, 4000000000})", "these are too many vertices"},
      {"gl.drawElements(TRIANGLES, 2000000000, 0x1401, 1, {1})", "these are too many vertices"},
      {"gl.drawElements(TRIANGLES, 3, 0x1403, 3)", "there is no table of indices"},
      {"gl.drawElements(TRIANGLES, 3, 0x1403, 0)", "no element buffer is bound"},
      {"buffer(ELEMENTS, {1}) gl.drawElements(TRIANGLES, 3000, 0x1403, 0)", ""},
      {"gl.drawElements(TRIANGLES, 6, FLOAT, 6, {})", ""},
      {"gl.vertexAttribPointer(0, 2, FLOAT, false, 0, 1e18)", "the offset lies outside"},
      {"gl.vertexAttribPointer(0, 2, FLOAT, false, 0, 1e6) gl.drawArrays(TRIANGLES, 0, 3)", ""},
      {"gl.vertexAttribPointer(99, 77, FLOAT, false, -1, 0) gl.drawArrays(TRIANGLES, 0, 3)", ""},
      {"gl._deleteBuffer(corners) gl.drawArrays(TRIANGLES, 0, 3)", ""},
      {"gl._bindBuffer(ARRAY, 0) gl.vertexAttribPointer(0, 2, FLOAT, false, 0, 0)", "no array buffer is bound"},
      {"gl.bufferData(ARRAY, 2000000000, {}, 0x88E4)", "no table holds so many numbers"},
      {"gl.bufferData(ARRAY, -1, {}, 0x88E4) gl.drawArrays(TRIANGLES, 0, 3)", ""},
      {"gl.bufferSubData(ARRAY, -1, 3, {}) gl.bufferSubData(ARRAY, 2000000000, 3, {})", ""},
      {"gl.uniform4fv(tint, 50000, 1, {1})", ""},
      {"gl.uniform4fv(tint, 2000000000, 1, {1})", "this needs too many"},
      {"gl.uniform1fv(tint, -1, 1, {1}) gl.uniformMatrix4fv(tint, false, 1, {1})", ""},
      {"gl.vertexAttrib4fv(3, 0, {})", ""},
      {"gl._texImage2D(0x0DE1, 0, 0x1908, 500, 500, 0, 0x1908, 0x1401, 1, {1})", ""},
      {"gl._texImage2D(0x0DE1, 0, 0x1908, 2000000000, 2000000000, 0, 0x1908, 0x1401, 1, {1})",
       "the picture is too large"},
      {"gl._texSubImage2D(0x0DE1, 0, 0, 0, 400, 400, 0x1908, 0x1401, 1)", ""},
      {"gl.compressedTexImage2D(0x0DE1, 0, 0x8C02, 512, 512, 0, 131072, 1, {1})", ""},
      {"gl.readPixels(0, 0, 480, 320, 0x1908, 0x1401, 1)", ""},
      {"gl.readPixels(0, 0, 2000000000, 320, 0x1908, 0x1401, 1)", "the picture is too large"},
      {"gl.readPixels(0, 0, 1, 1, 0x1908, 0x1401, 2000000000)", "no table holds so many numbers"},
      {"gl._getActiveUniform(program, 4000000000) gl._getActiveUniform(99999, 0) gl._getShaderSource(99999)", ""},
  };
  addSprite();
  run(R"(
    function prepare()
      corners = buffer(ARRAY, {0, 0, 1, 0, 0, 1})
      gl._bindTexture(0x0DE1, gl._createTexture())
      gl._useProgram(program)
      gl.vertexAttribPointer(0, 2, FLOAT, false, 0, 0)
      gl.glEnableVertexAttribs(-1)
    end)");
  for (auto& [code, message] : cases) {
    run(std::string("draw(function() prepare() good, message = pcall(function() ") + code + " end) end)");
    frame();
    EXPECT_NE(std::string::npos, run("return good and '' or message").find(message)) << code << run("return message");
    EXPECT_EQ(*message ? "false" : "true", run("return good")) << code << run("return message");
    EXPECT_COLOR(Color4B::GREEN, pixel(240, 160)) << code;
  }
}

TEST_F(ScriptGL, QuestionsHaveTheAnswersOfGL) {
  const std::pair<const char*, const char*> cases[] = {
      {"local size, kind, name = gl._getActiveAttrib(program, 0) return size, kind, name", "1 35664 corner"},
      {"return #gl._getAttachedShaders(program), gl._getAttribLocation(program, 'corner')", "2 0"},
      {"return gl._getUniformLocation(program, 'none'), gl._getProgramParameter(program, 0x8B82)", "-1 1"},
      {"return gl._getShaderSource(compile(0x8B31, 'some text'))", "some text"},
      {"return gl._getShaderInfoLog(compile(0x8B31, 'nonsense')) ~= '', gl._getProgramInfoLog(program)", "true "},
      {"gl._useProgram(program) gl.uniform4f(tint, 0.5, 0.25, 0, 1)"
       " return table.concat(gl._getUniform(program, tint), ' ')",
       "0.5 0.25 0 1"},
      {"gl._useProgram(program) gl.uniform1fv(gl._getUniformLocation(program, 'list'), 3, 3, {1, 2, 3})"
       " return gl._getUniform(program, gl._getUniformLocation(program, 'list[1]'))[1]",
       "2"},
      {"gl.clearColor(1, 0, 0.2, 1) gl.clear(0x4000) return table.concat(gl.readPixels(0, 0, 1, 1, 0x1908, 0x1401, 4), "
       "' ')",
       "255 0 51 255"},
      {"return #gl.readPixels(0, 0, 1, 1, 0x1908, 0x1401, 0), #gl.getSupportedExtensions() > 5", "0 true"},
      {"return gl.isProgram(program), gl.isTexture(0), gl.isBuffer(buffer(ARRAY, {1}))", "true false true"},
      {"local name = gl._createFramebuffer(0) gl._bindFramebuffer(0x8D40, name)"
       " local whole = gl.checkFramebufferStatus(0x8D40) gl._deleteFramebuffer(name)"
       " return whole == 0x8CD5, gl.checkFramebufferStatus(0x8D40) == 0x8CD5",
       "false true"},
      {"gl.enable(-1) return gl.getError(), gl.getError()", "1280 0"},
  };
  for (auto& [code, answer] : cases) EXPECT_EQ(answer, run(code)) << code;
}

TEST_F(ScriptGL, AWrongArgumentNamesTheFunctionOfGL) {
  const std::pair<const char*, const char*> cases[] = {
      {"gl.blendColor(1, 1, {}, 1)", "glBlendColor"},
      {"gl._createFramebuffer()", "glGenFramebuffers"},
      {"gl.getError(1)", "glGetError"},
      {"gl.uniformMatrix4fv(0, 0, 16, {})", "glUniformMatrix4fv"},
      {"gl.uniformMatrix2fv(0, false, 4, {})", "glUniformMatrix2fv"},
      {"gl._getUniform(program, gl._getUniformLocation(program, 'picture'))", "glGetUniformfv"},
      {"gl.glEnableVertexAttribs({})", "glEnableVertexAttribs"},
      {"cc.DrawPrimitives.drawPoly({{x = 0, y = 0}, {x = 10, y = 0}}, 3, true)", "ccDrawPoly"},
      {"cc.DrawPrimitives.drawPoints({}, 4000000000)", "drawPoints"},
      {"cc.DrawPrimitives.drawPoint(5)", "drawPoint"},
  };
  for (auto& [code, name] : cases)
    EXPECT_EQ(0u, error(code).find(std::string("test:1: error in function '") + name + "'.")) << error(code);
}

TEST_F(ScriptGL, PrimitivesAreDrawnWhereTheHandlerIs) {
  run(R"(
    node:setPosition(100, 50)
    draw(function(matrix)
      kmGLPushMatrix()
      kmGLLoadMatrix(matrix)
      local d = cc.DrawPrimitives
      d.drawSolidRect({x = 0, y = 0}, {x = 40, y = 40}, {r = 1, a = 1})
      kmGLTranslatef(100, 0, 0)
      d.drawSolidPoly({{}, {x = 40}, {x = 40, y = 40}, {y = 40}}, 4, {b = 1, a = 1})
      d.drawColor4B(0, 255, 0, 255)
      d.drawSolidCircle({x = 120, y = 20}, 20, 0, 32, 1, 2)
      d.setPointSize(9)
      d.drawPoint({x = 180, y = 20})
      d.drawPoints({{x = 180, y = 60}}, 1)
      d.drawColor4F(1, 1, 0, 1)
      d.drawLine({x = -90, y = 100.5}, {x = 200, y = 100.5})
      d.drawCircle({x = 20, y = 160}, 30, 0, 32, true)
      d.drawRect({x = 60, y = 130}, {x = 100, y = 190})
      d.drawQuadBezier({x = 110, y = 130}, {x = 130, y = 250}, {x = 150, y = 130}, 20)
      d.drawCubicBezier({x = 160, y = 130}, {x = 170, y = 250}, {x = 190, y = 50}, {x = 200, y = 190}, 20)
      local wave = {{x = -90, y = 130}, {x = -70, y = 190}, {x = -50, y = 130}, {x = -30, y = 190}}
      d.drawCatmullRom(wave, 40)
      d.drawCardinalSpline({}, 0.5, 40)
      d.drawPoints({}, 0)
      kmGLPopMatrix()
      finished = true
    end))");
  frame();
  capture("script-primitives.png");
  EXPECT_EQ("true", run("return finished"));
  EXPECT_COLOR(Color4B::RED, pixel(120, 70));
  EXPECT_COLOR(Color4B::BLUE, pixel(220, 70));
  EXPECT_COLOR(Color4B::GREEN, pixel(320, 105));  // stretched upwards
  EXPECT_COLOR(Color4B::GREEN, pixel(383, 73));
  EXPECT_COLOR(Color4B::GREEN, pixel(383, 113));
  EXPECT_COLOR(Color4B::YELLOW, pixel(300, 150));
}

}  // namespace
