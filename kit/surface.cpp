#include "kit/surface.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string_view>
#include <utility>

#include "kit/files.h"
#include "kit/internal.h"

namespace kit {

namespace {

Screen screen = {{960, 640}, 1};
SDL_Window* sdl = nullptr;
std::weak_ptr<void> sharedContext;
bool deepWindow = false;
bool fullScreen = false;

int pixels(double points) { return std::clamp(int(std::lround(points * screen.scale)), 1, 16384); }

SDL_Window* openWindow() {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  for (SDL_GLattr attribute : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_ALPHA_SIZE})
    SDL_GL_SetAttribute(attribute, 8);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, deepWindow ? 24 : 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, deepWindow ? 8 : 0);
  // Without a display a window has pixels only; with one the desktop knows how many of them make a point.
  int width = internal::offscreen() ? pixels(screen.size.width) : int(screen.size.width);
  int height = internal::offscreen() ? pixels(screen.size.height) : int(screen.size.height);
  Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  if (fullScreen && !internal::offscreen()) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
  return SDL_CreateWindow(bundleName().c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, std::max(width, 1),
                          std::max(height, 1), flags);
}

SDL_GLContext openContext() {
  if (!sdl) sdl = openWindow();
  if (!sdl) return nullptr;
  SDL_GLContext context = SDL_GL_CreateContext(sdl);
  if (!context) return nullptr;
  const std::string_view version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
  if (!version.starts_with("OpenGL ES 2")) return context;
  // In this version the driver's own thread (driver.cpp) draws nothing whose vertices are in memory. It ends where
  // messages are to come from within the calls.
  glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS_KHR);
  glGetError();  // a driver without such messages may have no such thread, either
  if (deepWindow) return context;
  // Before version 3 no picture can be copied, so nothing can stand in for the window: it needs depth of its own.
  SDL_GL_DeleteContext(context);
  SDL_DestroyWindow(std::exchange(sdl, nullptr));
  deepWindow = true;
  return openContext();
}

}  // namespace

const Screen& mainScreen() { return screen; }

void setScreenSize(const Size& size) { internal::setScreen(size, screen.scale); }

void setFullScreen(bool full) {
  fullScreen = full;
  if (!sdl || internal::offscreen()) return;
  SDL_SetWindowFullscreen(sdl, full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  internal::measureWindow();
}

bool internal::startVideo() {
  if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
  prepareDriver();
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a click that gives the window the focus is meant for the game
  SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
  if ((getenv("DISPLAY") || getenv("WAYLAND_DISPLAY") || getenv("SDL_VIDEODRIVER")) && SDL_Init(SDL_INIT_VIDEO) == 0)
    return true;
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  return SDL_Init(SDL_INIT_VIDEO) == 0;
}

SDL_Window* internal::sdlWindow() { return sdl; }

bool internal::windowHasDepth() { return deepWindow; }

bool internal::offscreen() {
  const char* driver = SDL_GetCurrentVideoDriver();
  return driver && std::string_view(driver) == "offscreen";
}

void internal::setScreen(const Size& size, double scale) {
  screen = {size, scale};
  window().setFrame({0, 0, size.width, size.height});
}

void internal::measureWindow() {
  int width, height, pixelWidth, pixelHeight;
  SDL_GetWindowSize(sdl, &width, &height);
  SDL_GL_GetDrawableSize(sdl, &pixelWidth, &pixelHeight);
  setScreen({double(width), double(height)}, double(pixelWidth) / std::max(width, 1));
}

std::unique_ptr<Surface> Surface::open(const Size& size) {
  if (!internal::startVideo()) return nullptr;
  std::unique_ptr<Surface> surface(new Surface);
  surface->context = holdContext();
  if (!surface->context) {
    const bool first = !sdl;
    if (first) internal::setScreen(size, screen.scale);
    SDL_GLContext context = openContext();
    if (!context) return nullptr;
    if (first) SDL_StopTextInput();  // on from the start, it would take keys before any text field is open
    // The window and SDL stay open until the program ends: closing them unloads the driver, and the next surface would
    // load it again.
    surface->context = std::shared_ptr<void>(context, [](void* context) {
      if (SDL_GL_GetCurrentContext() == context) SDL_GL_MakeCurrent(sdl, nullptr);
      SDL_GL_DeleteContext(context);
      internal::forgetStandIn();
    });
    sharedContext = surface->context;
    surface->resize(size);
    if (!internal::offscreen()) SDL_GL_SetSwapInterval(0);  // the display link keeps the pace
  }
  return surface->makeCurrent() ? std::move(surface) : nullptr;
}

bool Surface::makeCurrent() {
  return SDL_GL_GetCurrentContext() == context.get() || SDL_GL_MakeCurrent(sdl, context.get()) == 0;
}

void Surface::present() {
  internal::showStandIn();
  // Offscreen the swap does nothing: without the flush the work of several frames would pile up.
  glFlush();
  SDL_GL_SwapWindow(sdl);
}

void Surface::resize(const Size& size) {
  resizeWindow(size);
  internal::fitStandIn();
}

void Surface::resizeWindow(const Size& size) {
  if (!internal::offscreen()) {
    int width, height;
    SDL_GetWindowSize(sdl, &width, &height);
    if (width != int(size.width) || height != int(size.height))
      SDL_SetWindowSize(sdl, int(size.width), int(size.height));
    return internal::measureWindow();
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

std::shared_ptr<void> holdContext() { return sharedContext.lock(); }

void* glFunction(const char* name) { return SDL_GL_GetProcAddress(name); }

}  // namespace kit
