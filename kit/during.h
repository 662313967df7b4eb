// Gives a variable another value for as long as it lives, also when an exception of the game ends the scope:
//   const During tick(ticking, true);
#pragma once
#include <utility>

namespace kit {

template <class T>
class During {
 public:
  During(T& variable, T value) : variable(variable), before(std::exchange(variable, value)) {}
  ~During() { variable = before; }
  During(const During&) = delete;
  During& operator=(const During&) = delete;

 private:
  T& variable;
  const T before;
};

}  // namespace kit
