// What the engine asks about the device and its person: languages, kind, orientation, tilt, keys.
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

// Keys that are no text. Others are not reported.
enum class Key { Escape = 7, Menu = 18, Left = 159, Right = 160, Up = 161, Down = 162 };
void setKeyHandler(std::function<void(Key key, bool pressed)> handler);

}  // namespace kit
