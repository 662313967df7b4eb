// The person's and the device's side, for tests and tools: what a hand, a clock or a system would do.
#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "kit/device.h"
#include "kit/geometry.h"
#include "kit/keys.h"
#include "kit/textinput.h"
#include "kit/view.h"

namespace kit::drive {

// ---- Time ----
void holdClock(double seconds = 0);  // both clocks stand still until they are moved
void advanceClock(double seconds);
void releaseClock();
void turn();  // one turn of the run loop: system events, posted work, layout, then the display link's tick if it has
              // one

// ---- Hands ----
void touch(TouchPhase phase, std::span<const Touch> touches);  // positions in the window
void press(Key key, bool pressed);
// Any key: its USB number, and the character that the player's layout has there. `latin`: that layout's letters are.
void press(int place, int character, bool pressed, bool withControl = false, bool latin = true);
void moveMouse(const Point& place);  // in the window, as all places
void pressMouse(int button, const Point& place);
void releaseMouse(int button, const Point& place);
void turnWheel(const Point& scroll, const Point& place);
void type(const std::string& text);     // to the first responder, as is the rest
void compose(const std::string& text);  // marked text
void acceptComposition();
void backspace();
void paste(const std::string& text);  // copies it and presses Ctrl+V
// What the keyboard on the screen will cover from now on when it comes; none for a hardware keyboard.
void setKeyboard(const Rect& frame, double duration = 0.25);

// ---- Device ----
void tilt(const Tilt& tilt);           // as the accelerometer would, when it runs
void rotate(Orientation orientation);  // the screen's sides change places with it
void setScreen(const Size& size, double scale = 1);
void setPad(bool pad);
void setLanguages(const std::vector<std::string>& languages);
void resignActive();
void becomeActive();
void enterBackground();
void enterForeground();
void warnOfMemory();

// ---- Picture ----
// The pixel of the bound frame buffer, from its lower left corner: red, green, blue, alpha.
std::array<std::uint8_t, 4> readPixel(int x, int y);
std::vector<std::uint8_t> readPicture(int width, int height);  // top row first

}  // namespace kit::drive
