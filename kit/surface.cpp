#include "kit/surface.h"

#include <GLES3/gl3.h>
// After the header of the core, whose types it uses.
#include <GLES2/gl2ext.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>
#include <thread>
#include <utility>

#include "kit/files.h"
#include "kit/internal.h"

namespace kit {

namespace {

Screen screen = {{960, 640}, 1};
SDL_Window* sdl = nullptr;
bool windowHasDepth = false;  // only where the driver can't copy pictures

struct StandIn {                                   // for the window, with depth and stencil
  unsigned frameBuffer = 0, color = 0, depth = 0;  // names in the open context; 0 until it is first wanted
  int width = 0, height = 0;
  bool wanted = false;
} standIn;

void prepareMemory() {
  // The software driver takes and returns its memory for every frame; without this the kernel maps and clears the pages
  // each time.
  mallopt(M_MMAP_THRESHOLD, 1 << 30);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  mallopt(M_TOP_PAD, 16 << 20);
  // A third of the start went into the first touch of ten thousand small pages. So the heap grows now, which takes no
  // memory yet, and asks for large ones.
  constexpr std::size_t room = 256 << 20;
  if (void* block = std::aligned_alloc(std::size_t(getpagesize()), room)) {
    madvise(block, room, MADV_HUGEPAGE);
    std::free(block);
  }
}

// With the driver's own thread GL runs beside the game's next frame; the cores that these two leave draw.
void prepareDriver() {
  setenv("mesa_glthread", "true", 0);
  const int cores = int(std::thread::hardware_concurrency());
  setenv("LP_NUM_THREADS", std::to_string(std::max(cores - 2, 4)).c_str(), 0);
  // In a picture without depth it would take a short cut in 8 bits, which gets the uniforms of some programs wrong.
  setenv("LP_PERF", "no_rast_linear", 1);
  setenv("MESA_DEBUG", "silent", 0);  // else it tells about these on every start
}

int pixels(double points) { return std::clamp(int(std::lround(points * screen.scale)), 1, 16384); }

SDL_Window* openWindow() {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  for (SDL_GLattr attribute : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_ALPHA_SIZE})
    SDL_GL_SetAttribute(attribute, 8);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, windowHasDepth ? 24 : 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, windowHasDepth ? 8 : 0);
  // Without a display a window has pixels only; with one the desktop knows how many of them make a point.
  int width = internal::offscreen() ? pixels(screen.size.width) : int(screen.size.width);
  int height = internal::offscreen() ? pixels(screen.size.height) : int(screen.size.height);
  return SDL_CreateWindow(bundleName().c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, std::max(width, 1),
                          std::max(height, 1), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

SDL_GLContext openContext() {
  if (!sdl) sdl = openWindow();
  if (!sdl) return nullptr;
  SDL_GLContext context = SDL_GL_CreateContext(sdl);
  if (!context || windowHasDepth) return context;
  const std::string_view version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
  if (!version.starts_with("OpenGL ES 2")) return context;  // copying came with version 3
  SDL_GL_DeleteContext(context);
  SDL_DestroyWindow(std::exchange(sdl, nullptr));
  windowHasDepth = true;
  return openContext();
}

// ---- The stand-in ----

void fitStandIn() {
  int width, height;
  SDL_GL_GetDrawableSize(sdl, &width, &height);
  if (width == standIn.width && height == standIn.height) return;
  standIn.width = width, standIn.height = height;
  if (!standIn.frameBuffer) {
    glGenFramebuffers(1, &standIn.frameBuffer);
    glGenTextures(1, &standIn.color);
    glGenRenderbuffers(1, &standIn.depth);
  }
  int texture = 0, frameBuffer = 0;
  glGetIntegerv(GL_TEXTURE_BINDING_2D, &texture);
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &frameBuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, standIn.frameBuffer);

  // With the window's order of rows and of colours the copy takes half the time.
  const bool alike = SDL_GL_ExtensionSupported("GL_MESA_framebuffer_flip_y") &&
                     SDL_GL_ExtensionSupported("GL_EXT_texture_format_BGRA8888");
  if (alike) {
    const auto set = PFNGLFRAMEBUFFERPARAMETERIMESAPROC(glFunction("glFramebufferParameteriMESA"));
    set(GL_FRAMEBUFFER, GL_FRAMEBUFFER_FLIP_Y_MESA, true);
  }
  const unsigned format = alike ? GL_BGRA_EXT : GL_RGBA;
  glBindTexture(GL_TEXTURE_2D, standIn.color);
  glTexImage2D(GL_TEXTURE_2D, 0, int(format), width, height, 0, format, GL_UNSIGNED_BYTE, nullptr);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, standIn.color, 0);
  glBindRenderbuffer(GL_RENDERBUFFER, standIn.depth);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, standIn.depth);

  glBindTexture(GL_TEXTURE_2D, unsigned(texture));
  glBindFramebuffer(GL_FRAMEBUFFER, unsigned(frameBuffer));
}

// Leaves the stand-in bound.
void copyPicture(unsigned from, unsigned to) {
  const bool scissor = glIsEnabled(GL_SCISSOR_TEST);
  if (scissor) glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  glBlitFramebuffer(0, 0, standIn.width, standIn.height, 0, 0, standIn.width, standIn.height, GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, standIn.frameBuffer);
  if (scissor) glEnable(GL_SCISSOR_TEST);
}

}  // namespace

const Screen& mainScreen() { return screen; }

void setScreenSize(const Size& size) { internal::setScreen(size, screen.scale); }

bool internal::startVideo() {
  if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
  prepareMemory();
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
      standIn = {};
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
  if (standIn.wanted && !internal::offscreen()) copyPicture(standIn.frameBuffer, 0);
  // Offscreen the swap does nothing: without the flush the work of several frames would pile up.
  glFlush();
  SDL_GL_SwapWindow(sdl);
}

void Surface::resize(const Size& size) {
  resizeWindow(size);
  if (standIn.wanted) fitStandIn();
}

void Surface::resizeWindow(const Size& size) {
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

void setDepthWanted(bool wanted) {
  if (windowHasDepth || wanted == standIn.wanted || !SDL_GL_GetCurrentContext()) return;
  standIn.wanted = wanted;
  if (!wanted) return;
  fitStandIn();
  copyPicture(0, standIn.frameBuffer);
}

unsigned frameBuffer() { return standIn.wanted ? standIn.frameBuffer : 0; }

// The software driver notes each primitive in blocks from the heap, which its other threads read last. Taking them back
// line by line is a third of its time; all at once, as the heap does when it fills what it hands out, is nearly free.
// But that filling reaches every allocation, and costs a draw call what it saves a hundred sprites.
void expectFrames(std::ptrdiff_t vertices, std::ptrdiff_t drawCalls) {
  static bool filling = false;
  const bool pays = vertices / 6 >= 1400 + 100 * drawCalls;
  if (pays != std::exchange(filling, pays)) mallopt(M_PERTURB, pays ? 0xFF : 0);
}

void* glFunction(const char* name) { return SDL_GL_GetProcAddress(name); }

}  // namespace kit
