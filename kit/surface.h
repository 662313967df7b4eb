// The screen and the OpenGL ES 2 context that draws on it: a window where there is a display, else the same pixels
// without one. The program has one window; it serves one surface after the other.
#pragma once
#include <cstddef>
#include <memory>

#include "kit/geometry.h"

namespace kit {

struct Screen {
  Size size;         // points; the window takes this size when it opens
  double scale = 1;  // pixels per point
};
const Screen& mainScreen();
void setScreenSize(const Size& size);  // before the window opens; later it is resized
void setFullScreen(bool full);         // or a window again; without a display nothing changes

// 8 bits a channel, whatever less a game asks for.
class Surface {
 public:
  static std::unique_ptr<Surface> open(const Size& size);  // points; null: there is no OpenGL ES 2 here
  Surface(const Surface&) = delete;
  Surface& operator=(const Surface&) = delete;

  bool makeCurrent();
  void present();  // shows what was drawn into frameBuffer()

  void resize(const Size& size);  // points
  int pixelWidth() const;
  int pixelHeight() const;

 private:
  Surface() = default;
  void resizeWindow(const Size& size);

  std::shared_ptr<void> context;  // surfaces that are open at the same time share it, since they share the window
};

// Keeps the open context beyond its surfaces, for whoever points into its memory. Null when there is none.
std::shared_ptr<void> holdContext();

// The software driver draws upright rectangles in one step, and much faster than their two triangles, but only into a
// picture without depth and stencil. So the window has none. While they are wanted, 24 bits and 8, another frame buffer
// stands in for it, which begins with what the window's holds and is copied into it at every `present`.
void setDepthWanted(bool wanted);  // may bind any frame buffer
unsigned frameBuffer();            // the one to draw into

// Says how much the frames draw at present, so that the driver's memory can be handled to suit.
void expectFrames(std::ptrdiff_t vertices, std::ptrdiff_t drawCalls);

// An extension's function by name, null where the driver has none.
void* glFunction(const char* name);

}  // namespace kit
