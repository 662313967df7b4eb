// Remembers the GL state that drawing changes all the time, so that GL need not be asked for it, nor told what it has.
// It stays true as long as nobody changes the same state directly: program, blending, 2D textures, frame buffer,
// viewport, the tests of scissor, depth and stencil, array objects and enabled attributes.
#pragma once
#include "engine/foundation/math/Color.h"

namespace engine::GL {

void useProgram(unsigned program);
void deleteProgram(unsigned program);

// (GL_ONE, GL_ZERO) switches blending off, any other pair switches it on.
void blendFunc(unsigned source, unsigned destination);

// A texture that is bound already leaves the active unit as it is.
void bindTexture2D(unsigned texture);                  // unit 0
void bindTexture2DN(unsigned unit, unsigned texture);  // units 0 to 15; others are refused
void selectTexture2D(unsigned texture);                // and unit 0 is active, for GL calls that change the texture
void deleteTexture(unsigned texture);

// What drawing goes to; 0 is the screen. Whoever draws elsewhere for a while binds the one before; GL is not asked.
void bindFramebuffer(unsigned frameBuffer);
unsigned getFramebuffer();
void deleteFramebuffer(unsigned frameBuffer);  // the screen is bound when this one was

// What clearing a picture fills it with. Whoever clears one in another colour sets the one before again.
void clearColor(const Color4F& color);
const Color4F& getClearColor();

struct Box {  // pixels
  int x = 0, y = 0, width = 0, height = 0;
};
void viewport(const Box& box);
const Box& getViewport();
void scissor(const Box& box);
const Box& getScissor();

void setEnabled(unsigned capability, bool enabled);  // in place of glEnable and glDisable
bool isScissorEnabled();
bool isDepthTestEnabled();

// What is drawn next shall not hide behind what is in the picture already. Depth that is stale is cleared when it is
// tested again, which most pictures never do. Returns what it was.
bool setDepthStale(bool stale);

// The screen has depth and stencil only in frames that test or clear them, and in the frame after: without them it is
// drawn much faster (kit/surface.h). When they come in the middle of a frame, they are clear.
void beginFrame();  // clears the picture that is bound
void clear(unsigned buffers);
// Binds what frames are drawn into: 0, or a picture of several samples, which has depth and stencil of its own.
void bindFramePicture(unsigned frameBuffer);

// Array objects; without support for them createVAO gives 0 and the others do nothing.
unsigned createVAO();
void bindVAO(unsigned array);
void deleteVAO(unsigned array);

// Bit i stands for attribute i. Binds array object 0 first, so the vertices may then come from memory or a buffer.
void enableVertexAttribs(unsigned flags);

// Somebody else set the program, blending or 2D textures: each is set anew at its next use.
void forgetMaterial();

// After foreign GL code, or for a new context: the screen, array object 0, no attribute enabled, and everything else is
// set anew at its next use.
void invalidateStateCache();

// At the end of a game, which may have switched anything. Whoever holds one of its nodes holds this context too, and
// the next game draws with that.
void restoreDefaults();

}  // namespace engine::GL
