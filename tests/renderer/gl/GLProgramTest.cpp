/*
 * Builds shader programs from source, draws with them and reads a pixel back, so what counts is
 * the colour that reaches the window. The first tests cover compiling and linking, among them
 * sources whose preprocessor lines make it hard to add the engine's own declarations. The later
 * ones cover GLProgramState, which holds values for a program that several states may share and
 * sends them in applyUniforms before a draw. Colours are chosen so that a value that was lost or
 * mixed up changes the result.
 */
#include "engine/renderer/gl/GLProgram.h"

#include <SDL2/SDL.h>

#include "engine/director/Director.h"
#include "engine/renderer/gl/BuiltinPrograms.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/drawVertices.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/texture/Texture2D.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

// CC_MVPMatrix is declared nowhere in this source: the program class has to supply it, as it does
// CC_Time further down.
constexpr const char* plainVertex =
    "attribute vec4 a_position; void main() { gl_Position = CC_MVPMatrix * a_position; }";

GLProgram* programOf(const std::string& fragment) { return GLProgram::createWithByteArrays(plainVertex, fragment); }

// The colour that the program gives to a square over the whole window.
class GLProgramTest : public EngineTest {
 protected:
  // The square covers the window of 480 x 320 and blending is off, so the pixel holds the fragment
  // shader's output and nothing of earlier draws.
  Color4B colorOf(GLProgram* program) {
    const Vec2 corners[] = {{0, 0}, {480, 0}, {0, 320}, {480, 320}};
    drawVertices({.program = program,
                  .modelView = &Mat4::IDENTITY,
                  .blend = &BlendFunc::DISABLE,
                  .attributes = {{VERTEX_ATTRIB_POSITION, corners}},
                  .mode = GL_TRIANGLE_STRIP,
                  .ranges = {{0, 4}}});
    Color4B color;
    glReadPixels(100, 100, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &color);
    return color;
  }
  Color4B colorOf(GLProgramState* state) {
    // The values have to be sent before the draw, because another state of the same program may
    // have left its own there.
    state->applyUniforms();
    return colorOf(state->getGLProgram());
  }
};

TEST_F(GLProgramTest, TheBuiltInProgramsAreThere) {
  auto cache = GLProgramCache::getInstance();
  for (auto& builtin : builtinPrograms()) {
    auto program = cache->getGLProgram(builtin.key);
    ASSERT_TRUE(program) << builtin.key;
    EXPECT_TRUE(program->getProgram() && program->getVertexAttrib("a_position")) << builtin.key;
  }
  EXPECT_EQ(builtinPrograms().size(), 21u);
  EXPECT_FALSE(cache->getGLProgram("no such program"));
}

TEST_F(GLProgramTest, SourcesThatDoNotCompileOrFitGiveNoProgram) {
  EXPECT_FALSE(programOf("void main() { gl_FragColor = nonsense; }"));
  // Both shaders compile here, but the vertex shader does not declare v_missing, so it is the
  // linking that fails.
  EXPECT_FALSE(programOf("varying vec4 v_missing; void main() { gl_FragColor = v_missing; }"));
  EXPECT_FALSE(GLProgram::createWithFilenames("missing.vsh", "missing.fsh"));
}

TEST(GLProgram, WithoutAViewTheLogTellsThatOneIsMissing) {
  SDL_GL_MakeCurrent(nullptr, nullptr);  // what outlived an earlier test may hold its context
  testing::internal::CaptureStdout();
  EXPECT_FALSE(programOf("void main() {}"));
  EXPECT_EQ("GLProgram: there is no GL view yet: call Director::setOpenGLView before you make the first node\n",
            testing::internal::GetCapturedStdout());
}

TEST_F(GLProgramTest, SourcesMayUseExtensionsAndOtherPrecisions) {
  // GLSL wants #extension lines before the first declaration, so whatever the engine adds must go
  // behind this one. The derivative of a constant is 0 and the time is multiplied by 0, which
  // leaves green if u_green[1] is 1.
  auto program = programOf(
      "// a comment first\n"
      "  #extension GL_OES_standard_derivatives : enable\n"
      "precision lowp float;\nuniform mediump float u_green[2];\n"
      "void main() { gl_FragColor = vec4(dFdx(1.0), u_green[1], 0.0, CC_Time.x * 0.0 + 1.0); }");
  ASSERT_TRUE(program);
  ASSERT_TRUE(program->getUniform("u_green"));  // the engine's own uniforms are not listed
  EXPECT_EQ(program->getUniforms().size(), 1u);
  // The first element is 0, so the square turns green only if the second one arrives too.
  const float greens[] = {0, 1};
  program->setUniformLocationWith1fv(program->getUniform("u_green")->location, greens, 2);
  EXPECT_COLOR(Color4B::GREEN, colorOf(program));
}

TEST_F(GLProgramTest, LinesAboutExtensionsCountOnlyWhereTheyApply) {
  const std::string rest = "void main() { gl_FragColor = vec4(0.0, VALUE, 0.0, 1.0); }";
  // Every beginning defines VALUE as 1, which gives green. Some #extension lines stand in comments
  // or in branches that are not taken, and since they require an extension that does not exist,
  // treating them as active would fail. Others do apply, such as the one inside two nested #ifdef,
  // without which dFdx would not compile.
  const char* beginnings[] = {
      "\xEF\xBB\xBF#define VALUE 1.0\n",
      "#version 100\n#define VALUE 1.0\n",
      "#define VALUE 1.0\n/* #extension GL_NONE_missing : require */ // #extension GL_NONE_missing : require\n",
      "#ifdef GL_NONE_missing\n#extension GL_NONE_missing : require\n#endif\n#define VALUE 1.0\n",
      "#define WANTED\n#ifdef GL_ES\nprecision mediump float;\n#ifdef WANTED\n"
      "  # extension GL_OES_standard_derivatives : enable\n#endif\n#endif\n#define VALUE (1.0 + dFdx(1.0))\n",
      "#ifndef ONCE\n#define ONCE\n#extension GL_OES_standard_derivatives : enable\n#define VALUE 1.0\n#endif\n",
      "#define VALUE(x) \\\n  x\n#undef VALUE\n#extension all : warn\n#define VALUE 1.0\n",
      "#extension all : warn\r\n#define VALUE \\\r\n  1.0\r\n",
      "#define VALUE /* of\n green */ 1.0 // the other colours are 0\n",
  };
  for (const char* beginning : beginnings) {
    auto program = programOf(beginning + rest);
    ASSERT_TRUE(program) << beginning;
    EXPECT_COLOR(Color4B::GREEN, colorOf(program)) << beginning;
  }
}

TEST_F(GLProgramTest, AValueOfAnotherLengthIsSentAlthoughItBeginsTheSame) {
  auto program = programOf(
      "uniform float u_values[3]; void main() { gl_FragColor = vec4(u_values[0], u_values[1], u_values[2], 1.0); }");
  int location = program->getUniform("u_values")->location;
  const float values[] = {1, 1, 1};
  program->setUniformLocationWith1fv(location, values, 1);
  EXPECT_COLOR(Color4B::RED, colorOf(program));
  // The first float equals the one sent before. A comparison over the old length alone would skip
  // this call and leave the square red, as the other two elements are still 0.
  program->setUniformLocationWith1fv(location, values, 3);
  EXPECT_COLOR(Color4B::WHITE, colorOf(program));
}

// ---- States ----

TEST_F(GLProgramTest, StatesOfOneProgramKeepTheirOwnValues) {
  // The added alpha makes the state without a value, whose u_color is 0, give opaque black.
  auto program = programOf("uniform vec4 u_color; void main() { gl_FragColor = u_color + vec4(0.0, 0.0, 0.0, 1.0); }");
  auto red = GLProgramState::create(program), unset = GLProgramState::create(program);
  red->setUniformVec4("u_color", Vec4(1, 0, 0, 1));
  red->setUniformFloat("u_missing", 1);
  EXPECT_COLOR(Color4B::RED, colorOf(red));
  // Drawn right after the red state of the same program, so red would show here if its value
  // stayed behind.
  EXPECT_COLOR(Color4B::BLACK, colorOf(unset));
  EXPECT_COLOR(Color4B::RED, colorOf(red));
}

TEST_F(GLProgramTest, ValuesArriveAsTheTypesThatTheProgramDeclares) {
  // Each setter below is given another type than the shader declares: a Vec4 for a vec3, an int
  // for a float, a float for an int and an int for a bool. If u_on stayed false, alpha would be
  // 0.5 and not 1.
  auto state = GLProgramState::create(
      programOf("uniform vec3 u_color; uniform float u_part; uniform int u_whole; uniform bool u_on;\n"
                "void main() { gl_FragColor = vec4(u_color * u_part, u_on ? float(u_whole) : 0.5); }"));
  state->setUniformVec4("u_color", Vec4(1, 0, 1, 0));
  state->setUniformInt("u_part", 1);
  state->setUniformFloat("u_whole", 1);
  state->setUniformInt("u_on", 1);
  EXPECT_COLOR(Color4B(255, 0, 255, 255), colorOf(state));
  // GL answers a glUniform call of the wrong type with an error and leaves the value as it was.
  EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
}

TEST_F(GLProgramTest, AProgramThatIsLinkedAgainKeepsTheValuesOfItsStates) {
  constexpr const char* fragment = "uniform vec4 u_color; void main() { gl_FragColor = u_color; }";
  auto program = programOf(fragment);
  auto state = GLProgramState::create(program);
  state->setUniformVec4("u_color", Vec4(0, 1, 0, 1));
  program->reset();
  // The new source puts u_before in front, so u_color may get another location. The state has to
  // find it by name again after link and updateUniforms, or green would be lost.
  ASSERT_TRUE(program->initWithByteArrays(
      plainVertex,
      "uniform float u_before; uniform vec4 u_color; void main() { gl_FragColor = u_color + vec4(u_before); }"));
  ASSERT_TRUE(program->link());
  program->updateUniforms();
  EXPECT_EQ(state->getUniformCount(), 2);
  EXPECT_COLOR(Color4B::GREEN, colorOf(state));
}

TEST_F(GLProgramTest, ASharedStateThatGotAnotherProgramIsNotHandedOutForTheOldOne) {
  constexpr const char* name = "ShaderPositionColor";
  auto shared = GLProgramState::getOrCreateWithGLProgramName(name);
  EXPECT_EQ(shared, GLProgramState::getOrCreateWithGLProgramName(name));
  EXPECT_NE(shared, GLProgramState::create(shared->getGLProgram()));
  // Kept before the state is changed, because afterwards the state names the other program.
  auto program = shared->getGLProgram();
  shared->setGLProgram(GLProgramCache::getInstance()->getGLProgram("ShaderPositionTexture"));
  EXPECT_EQ(GLProgramState::getOrCreateWithGLProgramName(name)->getGLProgram(), program);
  EXPECT_FALSE(GLProgramState::getOrCreateWithGLProgramName("no such program"));
}

TEST_F(GLProgramTest, EachSamplerHasAUnitOfItsOwnAndAnUnsetOneShowsTheNodesTexture) {
  auto program = programOf(
      "uniform sampler2D u_first, u_second, u_unset;\n"
      "void main() { vec2 at = vec2(0.5); gl_FragColor = vec4(texture2D(u_first, at).r, texture2D(u_second, at).g, "
      "texture2D(u_unset, at).b, 1.0); }");
  // The texture starts with one reference, which adopt takes over without adding another; the
  // state's own makes the 2 checked below.
  auto textureOf = [](Color4B color) {
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(&color, 4, PixelFormat::RGBA8888, 1, 1);
    return texture;
  };
  auto red = textureOf(Color4B::RED), green = textureOf(Color4B::GREEN), blue = textureOf(Color4B::BLUE);
  auto state = GLProgramState::create(program);
  state->setUniformTexture("u_first", green);
  state->setUniformTexture("u_second", green);
  state->setUniformTexture("u_first", red);  // keeps its unit
  EXPECT_EQ(red->getReferenceCount(), 2u);
  // An unset sampler keeps GL's initial value 0 and so reads unit 0, where this binds blue. The
  // two that were set must therefore use other units.
  GL::bindTexture2D(blue->getName());
  EXPECT_COLOR(Color4B::WHITE, colorOf(state));
  red->initWithData(&Color4B::BLACK, 4, PixelFormat::RGBA8888, 1, 1);  // as when its file is loaded again
  // Filling a texture means binding it, so blue is bound again for the unset sampler. Red now
  // holds black, which takes the red part out of the white.
  GL::bindTexture2D(blue->getName());
  EXPECT_COLOR(Color4B(0, 255, 255, 255), colorOf(state));
}

}  // namespace
