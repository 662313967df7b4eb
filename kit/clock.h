// Time: the monotonic clock paces frames and never leaps; the wall clock tells the date.
#pragma once

namespace kit {

double monotonicSeconds();
double epochSeconds();

}  // namespace kit
