// What the engine asks about the device and its person: languages, kind, orientation, tilt.
#pragma once
#include <functional>
#include <string>
#include <vector>

namespace kit {

std::vector<std::string> languages();  // preferred first, such as "zh-Hans" or "pt-BR"
bool isPad();
void setIdleTimerDisabled(bool disabled);  // true keeps the screen on

enum class Orientation { Portrait = 1, PortraitUpsideDown, LandscapeRight, LandscapeLeft };
Orientation orientation();

// One accelerometer; samples are in units of gravity and come on the main thread.
struct Tilt {
  double x, y, z;
  double time;  // seconds
};
void startAccelerometer(std::function<void(const Tilt&)> handler);
void stopAccelerometer();
void setAccelerometerInterval(double seconds);

}  // namespace kit
