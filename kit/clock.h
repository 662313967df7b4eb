// Time: the monotonic clock paces frames and never leaps; the wall clock tells the date.
// drive.h can hold both still, so that a test decides how long a frame lasts.
#pragma once

namespace kit {

double monotonicSeconds();
double epochSeconds();
bool isClockHeld();

}  // namespace kit
