#include "engine/platform/ES2Renderer.h"

#include <gtest/gtest.h>

#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "kit/drive.h"

using namespace engine;

namespace {

// A white triangle over the lower left half; the diagonal is where samples show.
void drawTriangle() {
  const auto compile = [](GLenum kind, const char* source) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    return shader;
  };
  const GLuint program = glCreateProgram();
  glAttachShader(program, compile(GL_VERTEX_SHADER, "attribute vec4 p; void main() { gl_Position = p; }"));
  glAttachShader(program, compile(GL_FRAGMENT_SHADER, "void main() { gl_FragColor = vec4(1.0); }"));
  glBindAttribLocation(program, 0, "p");
  glLinkProgram(program);
  GL::useProgram(program);
  GL::enableVertexAttribs(1);
  const float corners[] = {-1, -1, 1, -1, -1, 1};
  glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, corners);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  GL::deleteProgram(program);
}

}  // namespace

TEST(ES2Renderer, SeveralSamplesAreResolvedIntoTheWindow) {
  constexpr unsigned DEPTH24_STENCIL8 = 0x88F0;
  auto renderer = ES2Renderer::create({64, 64}, DEPTH24_STENCIL8, true, 4);
  ASSERT_TRUE(renderer);
  ASSERT_EQ(renderer->samplesToUse(), 4u);
  const unsigned depth = renderer->depthBuffer();
  ASSERT_TRUE(renderer->resize({100, 100}));
  EXPECT_EQ(renderer->depthBuffer(), depth);
  EXPECT_EQ(renderer->backingSize(), (kit::Size{100, 100}));

  for (int frame = 0; frame < 2; ++frame) {
    glViewport(0, 0, 100, 100);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    drawTriangle();
    renderer->present();
  }
  GL::bindFramebuffer(0);
  EXPECT_EQ(kit::drive::readPixel(10, 10)[0], 255);
  EXPECT_EQ(kit::drive::readPixel(90, 90)[0], 0);
  const int edge = kit::drive::readPixel(49, 50)[0];
  EXPECT_GT(edge, 20);
  EXPECT_LT(edge, 235);
  EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

TEST(ES2Renderer, DrawsStraightIntoTheWindowWithoutSamples) {
  auto renderer = ES2Renderer::create({64, 64}, 0, false, 8);
  ASSERT_TRUE(renderer);
  EXPECT_EQ(GL::getFramebuffer(), 0u);
  EXPECT_EQ(renderer->samplesToUse(), 0u);
}
