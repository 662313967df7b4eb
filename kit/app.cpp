#include "kit/app.h"

#include <algorithm>
#include <cmath>
#include <csignal>
#include <iterator>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "kit/clock.h"
#include "kit/defaults.h"
#include "kit/internal.h"
#include "kit/sound.h"

namespace kit {

namespace {

constexpr double REFRESH = 1.0 / 60;

AppEvents* events = nullptr;  // null outside runApplication
bool quitting = false;
int exitCode = 0;
bool active = true, background = false;

std::mutex postedLock;
std::vector<std::function<void()>> posted;

DisplayLink* link = nullptr;
double nextTick = 0;  // monotonic
bool ticking = false;

// An interrupt, the system's request to end and the end of the terminal close the game as its window's button does. A
// second request kills it, but for the terminal's, which often comes twice.
volatile std::sig_atomic_t endAsked = 0;
class EndSignals {
 public:
  EndSignals() {
    endAsked = 0;
    struct sigaction action = {};
    action.sa_handler = [](int signal) {
      if (endAsked && signal != SIGHUP) {
        std::signal(signal, SIG_DFL);
        std::raise(signal);
      }
      endAsked = 1;
    };
    for (std::size_t i = 0; i < std::size(signals); ++i) {
      sigaction(signals[i], nullptr, &before[i]);
      if (before[i].sa_handler != SIG_IGN) sigaction(signals[i], &action, nullptr);  // nohup has it ignored
    }
  }
  ~EndSignals() {
    for (std::size_t i = 0; i < std::size(signals); ++i) sigaction(signals[i], &before[i], nullptr);
  }

 private:
  static constexpr int signals[] = {SIGINT, SIGTERM, SIGHUP};
  struct sigaction before[std::size(signals)];
};

// By the person or the system. The game leaves the screen first, as on a phone: that is when it saves its progress.
void closeGame() {
  internal::setBackground(true);
  quit();
}

void runPosted() {
  std::vector<std::function<void()>> work;
  {
    std::lock_guard lock(postedLock);
    work.swap(posted);
  }
  for (auto& each : work) each();
}

// ---- System events ----

// Fingers that change together arrive one after the other; views get them in one call.
struct TouchBatch {
  TouchPhase phase = TouchPhase::Began;
  std::vector<Touch> touches;

  void add(TouchPhase newPhase, std::intptr_t id, const Point& position) {
    if (newPhase != phase) flush();
    phase = newPhase;
    auto same = std::ranges::find(touches, id, &Touch::id);
    if (same != touches.end() && phase != TouchPhase::Moved) {
      flush();
      same = touches.end();
    }
    if (same != touches.end())
      same->position = position;
    else
      touches.push_back({id, position});
  }
  void flush() {
    auto report = std::exchange(touches, {});
    if (!report.empty()) internal::deliverTouches(phase, report);
  }
};

constexpr std::intptr_t MOUSE = -1;

// SDL misses that the button is let go outside a window that has lost the focus. It then leaves out the next press.
bool pressWillBeMissing = false;

void addMouse(TouchBatch& batch, TouchPhase phase, const Point& position) {
  const auto isPressed = [] { return SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK; };
  if (pressWillBeMissing && (phase == TouchPhase::Ended || isPressed())) {
    pressWillBeMissing = false;
    batch.add(TouchPhase::Began, MOUSE, position);
  }
  batch.add(phase, MOUSE, position);
}

void handleWindowEvent(const SDL_WindowEvent& event) {
  if (internal::offscreen()) return;  // nobody can have done anything: the surface changed its window
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: {
      int width, height;
      SDL_GL_GetDrawableSize(internal::sdlWindow(), &width, &height);
      internal::setScreen({double(event.data1), double(event.data2)}, double(width) / std::max(event.data1, 1));
      break;
    }
    case SDL_WINDOWEVENT_FOCUS_LOST:
      internal::setActive(false);
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      pressWillBeMissing =
          SDL_GetMouseState(nullptr, nullptr) & ~SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
      internal::setActive(true);
      break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      internal::setBackground(true);
      break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
      internal::setBackground(false);
      break;
  }
}

std::string clipboardText() {
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void handleKey(const SDL_KeyboardEvent& event) {
  const bool pressed = event.type == SDL_KEYDOWN;
  if (View* view = firstResponder(); view && pressed) {
    if (event.keysym.sym == SDLK_BACKSPACE) view->deleteBackward();
    if (event.keysym.sym == SDLK_RETURN || event.keysym.sym == SDLK_KP_ENTER) view->insertText("\n");
    if (event.keysym.sym == SDLK_v && (event.keysym.mod & KMOD_CTRL)) view->paste(clipboardText());
  }
  if (!event.repeat) internal::reportKey(event.keysym.sym, pressed);
}

void handleSystemEvents() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  TouchBatch batch;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    const Size& size = mainScreen().size;
    const Point finger = {event.tfinger.x * size.width, event.tfinger.y * size.height};
    switch (event.type) {
      case SDL_FINGERDOWN:
        batch.add(TouchPhase::Began, event.tfinger.fingerId, finger);
        continue;
      case SDL_FINGERMOTION:
        batch.add(TouchPhase::Moved, event.tfinger.fingerId, finger);
        continue;
      case SDL_FINGERUP:
        batch.add(TouchPhase::Ended, event.tfinger.fingerId, finger);
        continue;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          addMouse(batch, event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                   {double(event.button.x), double(event.button.y)});
        continue;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK)
          addMouse(batch, TouchPhase::Moved, {double(event.motion.x), double(event.motion.y)});
        continue;
    }
    batch.flush();
    switch (event.type) {
      case SDL_QUIT:
        return closeGame();  // what else has happened to the window would bring it back
      case SDL_WINDOWEVENT:
        handleWindowEvent(event.window);
        break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        handleKey(event.key);
        break;
      case SDL_JOYDEVICEADDED:
      case SDL_JOYDEVICEREMOVED:
        internal::reportController(event.jdevice);
        break;
      case SDL_TEXTINPUT:
        if (View* view = firstResponder()) view->insertText(event.text.text);
        break;
      case SDL_TEXTEDITING:
        if (View* view = firstResponder()) view->setMarkedText(event.edit.text);
        break;
    }
  }
  batch.flush();
}

// Sleeps until the next tick is due or the system has something to tell. Posting wakes it with an event.
void sleepUntilNextTick() {
  const double wait = link && !background ? nextTick - monotonicSeconds() : 0.1;
  if (wait <= 0) return;
  // The system's wait counts whole milliseconds and may come late by one, so the rest is slept exactly.
  const int milliseconds = int(wait * 1000) - 1;
  if (milliseconds > 0 && SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_WaitEventTimeout(nullptr, milliseconds);
  } else {
    std::this_thread::sleep_for(std::chrono::duration<double>(std::min(wait, 0.002)));
  }
}

}  // namespace

struct RunLoop {
  static void tick() {
    if (!link || ticking || background) return;
    auto call = link->tick;  // the link may end or be replaced in the call
    ticking = true;
    (*call)();
    ticking = false;
  }
};

int runApplication(AppEvents& newEvents) {
  events = &newEvents;
  quitting = false;
  exitCode = 0;
  active = true;
  background = false;
  EndSignals signals;
  if (!events->didFinishLaunching()) quit(1);
  while (!quitting) {
    if (endAsked) {
      closeGame();
      break;
    }
    internal::turn(false);
    if (!quitting) sleepUntilNextTick();
  }
  events->willTerminate();
  lifeNotices().tell(Life::WillTerminate);
  Defaults::standard().synchronize();
  events = nullptr;
  return exitCode;
}

Signal<Life>& lifeNotices() {
  static auto& signal = *new Signal<Life>;  // services may outlive static objects
  return signal;
}

void quit(int code) {
  if (!quitting) exitCode = code;
  quitting = true;
}

bool hasDisplay() { return internal::startVideo() && !internal::offscreen(); }

void post(std::function<void()> work) {
  {
    std::lock_guard lock(postedLock);
    posted.push_back(std::move(work));
  }
  if (SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_Event wake = {};
    wake.type = SDL_USEREVENT;
    SDL_PushEvent(&wake);
  }
}

bool openURL(const std::string& url) { return !url.empty() && SDL_OpenURL(url.c_str()) == 0; }

DisplayLink::DisplayLink(std::function<void()> tick, int refreshesPerTick)
    : tick(std::make_shared<std::function<void()>>(std::move(tick))), refreshes(std::max(refreshesPerTick, 1)) {
  link = this;
  nextTick = monotonicSeconds() + refreshes * REFRESH;
}
DisplayLink::~DisplayLink() {
  if (link == this) link = nullptr;
}
int DisplayLink::refreshesPerTick() const { return refreshes; }

void internal::turn(bool tick) {
  handleSystemEvents();
  advanceMovies();
  runPosted();
  if (quitting && !tick) return;
  window().layoutIfNeeded();
  const double now = monotonicSeconds();
  if (!link || (!tick && now < nextTick)) return;
  // Late ticks are not made up for, but a small delay does not shift the beat. Nor does a very short frame follow a
  // long one, which is hard on physics.
  const double interval = link->refreshesPerTick() * REFRESH;
  nextTick = std::max(nextTick + interval, now + interval / 2);
  RunLoop::tick();
}

void internal::setActive(bool newActive) {
  if (active == newActive) return;
  active = newActive;
  if (!active) cancelTouches();
  if (events) active ? events->didBecomeActive() : events->willResignActive();
  lifeNotices().tell(active ? Life::DidBecomeActive : Life::WillResignActive);
}

void internal::setBackground(bool newBackground) {
  if (background == newBackground) return;
  if (newBackground) setActive(false);
  background = newBackground;
  if (background) {
    if (events) events->didEnterBackground();
    lifeNotices().tell(Life::DidEnterBackground);
    AudioOutput::shared().silence(AudioOutput::Silence::Background, true);
    Defaults::standard().synchronize();
  } else {
    AudioOutput::shared().silence(AudioOutput::Silence::Background, false);
    if (events) events->willEnterForeground();
    lifeNotices().tell(Life::WillEnterForeground);
    setActive(true);
  }
}

bool internal::inBackground() { return background; }

void internal::warnOfMemory() {
  if (events) events->didReceiveMemoryWarning();
}

}  // namespace kit
