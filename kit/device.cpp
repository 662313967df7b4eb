#include "kit/device.h"

#include <optional>

#include "kit/drive.h"
#include "kit/internal.h"

namespace kit {

namespace {

bool pad = false;
std::optional<Orientation> turned;  // counts while it suits the screen's sides
bool isLandscape(Orientation orientation) { return orientation >= Orientation::LandscapeRight; }
bool isScreenWide() { return mainScreen().size.width > mainScreen().size.height; }
std::vector<std::string> chosenLanguages;
std::function<void(const Tilt&)> tiltHandler;
double tiltInterval = 0, nextTilt = 0;
std::function<void(Key, bool)> keyHandler;

constexpr struct {
  SDL_Keycode code;
  Key key;
} keys[] = {
    {SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape}, {SDLK_MENU, Key::Menu}, {SDLK_APPLICATION, Key::Menu},
    {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},    {SDLK_UP, Key::Up},     {SDLK_DOWN, Key::Down},
};

}  // namespace

std::vector<std::string> languages() {
  if (!chosenLanguages.empty()) return chosenLanguages;
  std::vector<std::string> found;
  if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
    for (SDL_Locale* locale = locales; locale->language; ++locale) {
      found.emplace_back(locale->language);
      if (locale->country) found.back() += std::string("-") + locale->country;
    }
    SDL_free(locales);
  }
  if (found.empty()) found.emplace_back("en");
  return found;
}

bool isPad() { return pad; }

void setIdleTimerDisabled(bool disabled) {
  if (!internal::startVideo()) return;
  disabled ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

Orientation orientation() {
  if (turned && isLandscape(*turned) == isScreenWide()) return *turned;
  return isScreenWide() ? Orientation::LandscapeRight : Orientation::Portrait;
}

// This kind of machine has no sensor of its own; drive::tilt gives the samples.
void startAccelerometer(std::function<void(const Tilt&)> handler) {
  tiltHandler = std::move(handler);
  nextTilt = 0;
}
void stopAccelerometer() { tiltHandler = nullptr; }
void setAccelerometerInterval(double seconds) { tiltInterval = seconds; }

void setKeyHandler(std::function<void(Key, bool)> handler) { keyHandler = std::move(handler); }

void internal::reportKey(SDL_Keycode code, bool pressed) {
  for (const auto& [sdl, key] : keys)
    if (sdl == code) drive::press(key, pressed);
}

void drive::press(Key key, bool pressed) {
  auto handler = keyHandler;  // it may be replaced in the call
  if (handler) handler(key, pressed);
}
void drive::tilt(const Tilt& tilt) {
  if (!tiltHandler || tilt.time < nextTilt) return;
  nextTilt = tilt.time + tiltInterval;
  auto handler = tiltHandler;
  handler(tilt);
}
void drive::rotate(Orientation orientation) {
  turned = orientation;
  const Screen screen = mainScreen();
  if (isLandscape(orientation) != isScreenWide())
    internal::setScreen({screen.size.height, screen.size.width}, screen.scale);
}
void drive::setPad(bool newPad) { pad = newPad; }
void drive::setLanguages(const std::vector<std::string>& languages) { chosenLanguages = languages; }

}  // namespace kit
