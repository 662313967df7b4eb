// Small helpers for numbers, time and version that much of the engine shares.
#pragma once

namespace engine {

unsigned ccNextPOT(unsigned x);  // the smallest power of two that is not below x; 0 for 0
const char* engineVersion();

namespace utils {

double atof(const char* text);  // reads at most 7 digits after the point; 0 for null
double gettime();               // seconds since 1970

}  // namespace utils
}  // namespace engine
