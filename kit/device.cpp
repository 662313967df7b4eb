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
