// Tries a parser on some thousand damaged copies of a sound file: a few bytes changed, some copies cut. What the parser
// answers is up to it; the sanitizers watch.
#pragma once
#include <cstdint>
#include <random>
#include <vector>

template <class Try>  // called with a vector whose end is the end of its memory
void damage(const std::vector<std::uint8_t>& sound, Try attempt) {
  std::mt19937 random(7);
  for (int round = 0; round < 3000; ++round) {
    std::vector<std::uint8_t> bytes = sound;
    for (unsigned changes = 1 + random() % 4; changes > 0; --changes)
      bytes[random() % bytes.size()] = random() % 3 ? std::uint8_t(random()) : 0xFF;
    if (random() % 4 == 0) bytes.resize(random() % bytes.size());
    bytes.shrink_to_fit();
    attempt(bytes);
  }
}
