#include "kit/clock.h"

#include <atomic>
#include <chrono>

#include "kit/drive.h"

namespace kit {

namespace {

std::atomic<bool> held = false;
std::atomic<double> heldSeconds = 0;

}  // namespace

double monotonicSeconds() {
  if (held) return heldSeconds;
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double epochSeconds() {
  if (held) return heldSeconds;
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

bool isClockHeld() { return held; }

void drive::holdClock(double seconds) {
  heldSeconds = seconds;
  held = true;
}
void drive::advanceClock(double seconds) { heldSeconds = heldSeconds + seconds; }
void drive::releaseClock() { held = false; }

}  // namespace kit
