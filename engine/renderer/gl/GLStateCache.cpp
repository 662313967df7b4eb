/*
 * Compares requests for programs, blending, textures and frame buffers with the copies below and
 * calls GL only when they differ. A copy that is set to unknown matches no real request, so the
 * next one reaches GL. Depth and stencil follow the frames: useDepth provides them when a frame
 * first tests or clears them, and beginFrame keeps them only if the frame before used them.
 */
#include "engine/renderer/gl/GLStateCache.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/director/Configuration.h"
#include "engine/foundation/base/log.h"
#include "engine/renderer/gl/gl.h"
#include "kit/surface.h"

namespace engine::GL {

namespace {

constexpr unsigned unknown = ~0u;  // no GL name and no GL constant

unsigned currentProgram = unknown;
unsigned blendSource = unknown, blendDestination = unknown;
unsigned activeUnit = unknown;
unsigned boundTextures[16] = {unknown, unknown, unknown, unknown, unknown, unknown, unknown, unknown,
                              unknown, unknown, unknown, unknown, unknown, unknown, unknown, unknown};
unsigned enabledAttributes = 0;  // of array object 0
unsigned boundArray = 0;
unsigned boundFramebuffer = 0;
Color4F currentClearColor;  // of a new context
Box currentViewport, currentScissor;
bool scissorTest = false, depthTest = false, stencilTest = false;

constexpr unsigned depthAndStencil = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
unsigned framePicture = 0;  // 0: the screen, else one of several samples
bool depthReady = false;    // it has depth and stencil, and they were cleared in this frame
bool depthUsed = false;     // since the frame began
bool depthStale = false;    // what the bound frame buffer holds of it hides nothing any more

struct ArrayFunctions {
  PFNGLGENVERTEXARRAYSOESPROC gen = PFNGLGENVERTEXARRAYSOESPROC(kit::glFunction("glGenVertexArraysOES"));
  PFNGLBINDVERTEXARRAYOESPROC bind = PFNGLBINDVERTEXARRAYOESPROC(kit::glFunction("glBindVertexArrayOES"));
  PFNGLDELETEVERTEXARRAYSOESPROC remove = PFNGLDELETEVERTEXARRAYSOESPROC(kit::glFunction("glDeleteVertexArraysOES"));
};
// Looked up once, at the first call. Where gen is null, createVAO gives only 0, and with that
// bindVAO and deleteVAO return before they reach the other two.
const ArrayFunctions& arrays() {
  static const ArrayFunctions functions;
  return functions;
}

// Binds without comparing, for callers after whose changes the screen may have another buffer. 0
// stands for whatever kit::frameBuffer gives, so the number kept here can differ from the one GL
// has.
void bindAnew(unsigned frameBuffer) {
  if (boundFramebuffer != frameBuffer) blendSource = unknown;  // a picture blends in another way than the screen
  boundFramebuffer = frameBuffer;
  glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer ? frameBuffer : kit::frameBuffer());
}

// A picture that is drawn upon stays as opaque as it was, or becomes more so. Light (GL_ONE as the destination) covers
// nothing.
unsigned alphaSource(unsigned source, unsigned destination) {
  if (destination == GL_ONE) return GL_ZERO;
  // Drawing with alpha 0.5 and GL_ONE_MINUS_SRC_ALPHA upon an opaque picture gives 1 * 0.5 + 0.5 *
  // 1 = 1. With GL_SRC_ALPHA for alpha too it would be 0.5 * 0.5 + 0.5 * 1 = 0.75, and the picture
  // would become see-through.
  return source == GL_SRC_ALPHA ? GL_ONE : source;
}

// As at the beginning of a frame, whatever has been set since. It is rare enough to ask GL.
void clearLate(unsigned buffers) {
  float depth = 1;
  int stencil = 0, depthMask = 1, stencilMask = ~0;
  glGetFloatv(GL_DEPTH_CLEAR_VALUE, &depth);
  glGetIntegerv(GL_STENCIL_CLEAR_VALUE, &stencil);
  glGetIntegerv(GL_DEPTH_WRITEMASK, &depthMask);
  glGetIntegerv(GL_STENCIL_WRITEMASK, &stencilMask);
  // glClear heeds the scissor box, the depth mask and the front stencil mask, so they are opened
  // for it and put back afterwards.
  const auto set = [](float depth, int stencil, int depthMask, int stencilMask, bool scissor) {
    glClearDepthf(depth);
    glClearStencil(stencil);
    glDepthMask(depthMask != 0);
    glStencilMaskSeparate(GL_FRONT, unsigned(stencilMask));
    (scissor ? glEnable : glDisable)(GL_SCISSOR_TEST);
  };
  set(1, 0, true, ~0, false);
  glClear(buffers);
  set(depth, stencil, depthMask, stencilMask, scissorTest);
}

void useDepth() {
  depthUsed = true;
  if (std::exchange(depthReady, true)) return;
  // Depth may be needed first while another picture is bound. The frame's own target is bound for
  // the clearing, and then the caller's again.
  const unsigned bound = boundFramebuffer;
  kit::setDepthWanted(!framePicture);
  bindAnew(framePicture);
  clearLate(depthAndStencil);
  bindFramebuffer(bound);
}

Box askForBox(unsigned name) {
  int numbers[4] = {};
  glGetIntegerv(name, numbers);
  return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

}  // namespace

void useProgram(unsigned program) {
  if (program == currentProgram) return;
  currentProgram = program;
  glUseProgram(program);
}

void deleteProgram(unsigned program) {
  // GL may give the number to a new program. If it were still remembered, useProgram would skip
  // the new one as already in use.
  if (program == currentProgram) currentProgram = unknown;
  glDeleteProgram(program);
}

void blendFunc(unsigned source, unsigned destination) {
  if (source == blendSource && destination == blendDestination) return;
  blendSource = source;
  blendDestination = destination;
  if (source == GL_ONE && destination == GL_ZERO) {
    glDisable(GL_BLEND);
  } else {
    glEnable(GL_BLEND);
    if (boundFramebuffer == framePicture)
      glBlendFunc(source, destination);  // nobody sees the screen's alpha, and keeping it right takes time
    else
      glBlendFuncSeparate(source, destination, alphaSource(source, destination), destination);
  }
}

void bindTexture2D(unsigned texture) { bindTexture2DN(0, texture); }

void bindTexture2DN(unsigned unit, unsigned texture) {
  if (unit >= std::size(boundTextures)) return log("GL::bindTexture2DN: there are units 0 to 15, not %u", unit);
  if (boundTextures[unit] == texture) return;
  boundTextures[unit] = texture;
  if (activeUnit != unit) glActiveTexture(GL_TEXTURE0 + unit);
  activeUnit = unit;
  glBindTexture(GL_TEXTURE_2D, texture);
}

void selectTexture2D(unsigned texture) {
  bindTexture2D(texture);
  // bindTexture2D does nothing when unit 0 has the texture already, even while unit 3 is active. A
  // call such as glTexImage2D would then change the texture of unit 3.
  if (activeUnit) glActiveTexture(GL_TEXTURE0);
  activeUnit = 0;
}

void deleteTexture(unsigned texture) {
  // A freed name may come back for a new texture, so it is forgotten in all sixteen units.
  std::replace(std::begin(boundTextures), std::end(boundTextures), texture, unknown);
  glDeleteTextures(1, &texture);
}

void bindFramebuffer(unsigned frameBuffer) {
  if (frameBuffer != boundFramebuffer) bindAnew(frameBuffer);
}

unsigned getFramebuffer() { return boundFramebuffer; }

void deleteFramebuffer(unsigned frameBuffer) {
  if (!frameBuffer) return;
  // GL itself would fall back to its frame buffer 0, which need not be the screen's.
  if (frameBuffer == boundFramebuffer) bindFramebuffer(0);
  glDeleteFramebuffers(1, &frameBuffer);
}

void clearColor(const Color4F& color) {
  currentClearColor = color;
  glClearColor(color.r, color.g, color.b, color.a);
}

const Color4F& getClearColor() { return currentClearColor; }

void viewport(const Box& box) {
  if (box.width >= 0 && box.height >= 0) currentViewport = box;  // GL refuses the others
  glViewport(box.x, box.y, box.width, box.height);
}

const Box& getViewport() { return currentViewport; }

void scissor(const Box& box) {
  if (box.width >= 0 && box.height >= 0) currentScissor = box;
  glScissor(box.x, box.y, box.width, box.height);
}

const Box& getScissor() { return currentScissor; }

void setEnabled(unsigned capability, bool enabled) {
  if (capability == GL_SCISSOR_TEST) scissorTest = enabled;
  if (capability == GL_DEPTH_TEST || capability == GL_STENCIL_TEST) {
    (capability == GL_DEPTH_TEST ? depthTest : stencilTest) = enabled;
    // Depth and stencil must be there, and clear, before the test is switched on. Stale depth
    // stays as it is while only the stencil is tested.
    if (enabled) useDepth();
    if (depthTest && std::exchange(depthStale, false)) clearLate(GL_DEPTH_BUFFER_BIT);
  }
  (enabled ? glEnable : glDisable)(capability);
}

bool setDepthStale(bool stale) {
  const bool before = std::exchange(depthStale, stale);
  // When depth is being tested already, setEnabled clears it at once and depthStale is false
  // again. Otherwise the clearing waits until the test is switched on.
  if (stale && depthTest) setEnabled(GL_DEPTH_TEST, true);
  return before;
}

bool isScissorEnabled() { return scissorTest; }
bool isDepthTestEnabled() { return depthTest; }

void beginFrame() {
  depthStale = false;
  // If frame 1 tests depth and switches the test off again, frame 2 starts with depth and frame 3
  // without. A test that is still on counts as use in the new frame.
  depthReady = depthUsed;
  depthUsed = depthTest || stencilTest;
  kit::setDepthWanted(depthReady && !framePicture);
  bindAnew(boundFramebuffer);
  glClear(GL_COLOR_BUFFER_BIT | (depthReady ? depthAndStencil : 0));
}

void clear(unsigned buffers) {
  if (buffers & depthAndStencil && boundFramebuffer == framePicture) useDepth();
  glClear(buffers);
}

void bindFramePicture(unsigned frameBuffer) { bindFramebuffer(framePicture = frameBuffer); }

unsigned createVAO() {
  unsigned array = 0;
  if (Configuration::getInstance()->supportsVertexArrayObject() && arrays().gen) arrays().gen(1, &array);
  return array;
}

void bindVAO(unsigned array) {
  if (array == boundArray) return;  // without support there is only 0
  boundArray = array;
  arrays().bind(array);
}

void deleteVAO(unsigned array) {
  if (!array) return;
  if (array == boundArray) bindVAO(0);
  arrays().remove(1, &array);
}

void enableVertexAttribs(unsigned flags) {
  bindVAO(0);
  // With attributes 0 and 1 enabled (binary 0011) and 0 and 2 wanted (0101), changed is 0110: 1 is
  // switched off, 2 on, and 0 is left alone.
  for (unsigned i = 0, changed = flags ^ enabledAttributes; i < 16 && changed >> i; ++i)
    if (changed >> i & 1) (flags >> i & 1 ? glEnableVertexAttribArray : glDisableVertexAttribArray)(i);
  enabledAttributes = flags;
}

void forgetMaterial() {
  currentProgram = blendSource = blendDestination = activeUnit = unknown;
  std::fill(std::begin(boundTextures), std::end(boundTextures), unknown);
}

void invalidateStateCache() {
  // Bound directly, since bindVAO would compare with boundArray, which may be wrong here.
  if (arrays().bind) arrays().bind(0);
  boundArray = 0;
  bindAnew(framePicture = 0);
  int attributes = 0;
  glGetIntegerv(GL_MAX_VERTEX_ATTRIBS, &attributes);
  for (int i = 0; i < attributes; ++i) glDisableVertexAttribArray(i);
  enabledAttributes = 0;
  currentViewport = askForBox(GL_VIEWPORT);
  currentScissor = askForBox(GL_SCISSOR_BOX);
  depthReady = depthUsed = false;
  // Scissor comes first: if depth or stencil is found on, clearLate puts the scissor test back
  // from scissorTest, which must be right by then.
  for (unsigned test : {GL_SCISSOR_TEST, GL_DEPTH_TEST, GL_STENCIL_TEST}) setEnabled(test, glIsEnabled(test));
  forgetMaterial();
}

void restoreDefaults() {
  // GL_BLEND need not be listed: forgetMaterial makes the next blendFunc switch it on or off.
  for (unsigned capability : {GL_CULL_FACE, GL_DEPTH_TEST, GL_POLYGON_OFFSET_FILL, GL_SAMPLE_ALPHA_TO_COVERAGE,
                              GL_SAMPLE_COVERAGE, GL_SCISSOR_TEST, GL_STENCIL_TEST})
    glDisable(capability);
  glBlendColor(0, 0, 0, 0);
  glBlendEquation(GL_FUNC_ADD);
  glColorMask(true, true, true, true);
  glCullFace(GL_BACK);
  glFrontFace(GL_CCW);
  glClearDepthf(1);
  glDepthFunc(GL_LESS);
  glDepthMask(true);
  glDepthRangef(0, 1);
  glClearStencil(0);
  glStencilFunc(GL_ALWAYS, 0, ~0u);
  glStencilMask(~0u);
  glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
  glGetError();  // or the next game would be told of it
  // This reads the tests back from GL, so it comes after they were switched off; none of them then
  // asks for depth.
  invalidateStateCache();
}

}  // namespace engine::GL
