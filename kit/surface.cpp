#include "kit/surface.h"

#include <GLES2/gl2.h>
#include <malloc.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>
#include <thread>

#include "kit/files.h"
#include "kit/internal.h"

namespace kit {

namespace {

Screen screen = {{960, 640}, 1};
SDL_Window* sdl = nullptr;

// The software driver takes and returns its memory for every frame; without this the kernel maps and clears the pages
// each time. With the driver's own thread GL runs beside the game's next frame; the cores that these two leave draw.
void prepareDriver() {
  mallopt(M_MMAP_THRESHOLD, 1 << 30);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  mallopt(M_TOP_PAD, 16 << 20);
  setenv("mesa_glthread", "true", 0);
  const int cores = int(std::thread::hardware_concurrency());
  setenv("LP_NUM_THREADS", std::to_string(std::max(cores - 2, 4)).c_str(), 0);
  setenv("MESA_DEBUG", "silent", 0);  // else it tells about the two on every start
}

int pixels(double points) { return std::clamp(int(std::lround(points * screen.scale)), 1, 16384); }

SDL_Window* openWindow() {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  for (SDL_GLattr attribute : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_ALPHA_SIZE})
    SDL_GL_SetAttribute(attribute, 8);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  // Without a display a window has pixels only; with one the desktop knows how many of them make a point.
  int width = internal::offscreen() ? pixels(screen.size.width) : int(screen.size.width);
  int height = internal::offscreen() ? pixels(screen.size.height) : int(screen.size.height);
  return SDL_CreateWindow(bundleName().c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, std::max(width, 1),
                          std::max(height, 1), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

}  // namespace

const Screen& mainScreen() { return screen; }

void setScreenSize(const Size& size) { internal::setScreen(size, screen.scale); }

bool internal::startVideo() {
  if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
  prepareDriver();
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
  if ((getenv("DISPLAY") || getenv("WAYLAND_DISPLAY") || getenv("SDL_VIDEODRIVER")) && SDL_Init(SDL_INIT_VIDEO) == 0)
    return true;
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  return SDL_Init(SDL_INIT_VIDEO) == 0;
}

SDL_Window* internal::sdlWindow() { return sdl; }

bool internal::offscreen() {
  const char* driver = SDL_GetCurrentVideoDriver();
  return driver && std::string_view(driver) == "offscreen";
}

void internal::setScreen(const Size& size, double scale) {
  screen = {size, scale};
  window().setFrame({0, 0, size.width, size.height});
}

std::unique_ptr<Surface> Surface::open(const Size& size) {
  static std::weak_ptr<void> open;
  if (!internal::startVideo()) return nullptr;
  std::unique_ptr<Surface> surface(new Surface);
  surface->context = open.lock();
  if (!surface->context) {
    if (!sdl) {
      internal::setScreen(size, screen.scale);
      sdl = openWindow();
      if (!sdl) return nullptr;
      SDL_StopTextInput();  // on from the start, it would take keys before any text field is open
    }
    SDL_GLContext context = SDL_GL_CreateContext(sdl);
    if (!context) return nullptr;
    // The window and SDL stay open until the program ends: closing them unloads the driver, and the next surface would
    // load it again.
    surface->context = std::shared_ptr<void>(context, [](void* context) {
      if (SDL_GL_GetCurrentContext() == context) SDL_GL_MakeCurrent(sdl, nullptr);
      SDL_GL_DeleteContext(context);
    });
    open = surface->context;
    surface->resize(size);
    if (!internal::offscreen()) SDL_GL_SetSwapInterval(0);  // the display link keeps the pace
  }
  return surface->makeCurrent() ? std::move(surface) : nullptr;
}

bool Surface::makeCurrent() {
  return SDL_GL_GetCurrentContext() == context.get() || SDL_GL_MakeCurrent(sdl, context.get()) == 0;
}

void Surface::present() {
  // Offscreen the swap does nothing: without the flush the work of several frames would pile up.
  glFlush();
  SDL_GL_SwapWindow(sdl);
}

void Surface::resize(const Size& size) {
  if (!internal::offscreen()) {
    int width, height;
    SDL_GetWindowSize(sdl, &width, &height);
    if (width != int(size.width) || height != int(size.height))
      SDL_SetWindowSize(sdl, int(size.width), int(size.height));
    SDL_GetWindowSize(sdl, &width, &height);
    internal::setScreen({double(width), double(height)}, double(pixelWidth()) / std::max(width, 1));
    return;
  }
  internal::setScreen(size, screen.scale);
  if (pixelWidth() == pixels(size.width) && pixelHeight() == pixels(size.height)) return;
  // Frame buffer 0 keeps the size of its first window here, so the context moves on to a new one.
  SDL_Window* old = sdl;
  sdl = openWindow();
  if (!sdl || SDL_GL_MakeCurrent(sdl, context.get()) != 0) {
    if (sdl) SDL_DestroyWindow(sdl);
    sdl = old;
    return;
  }
  SDL_DestroyWindow(old);
}

int Surface::pixelWidth() const {
  int width, height;
  SDL_GL_GetDrawableSize(sdl, &width, &height);
  return width;
}
int Surface::pixelHeight() const {
  int width, height;
  SDL_GL_GetDrawableSize(sdl, &width, &height);
  return height;
}

void* glFunction(const char* name) { return SDL_GL_GetProcAddress(name); }

}  // namespace kit
