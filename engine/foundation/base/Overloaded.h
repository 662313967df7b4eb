// One visitor out of several functions, for std::visit: Overloaded{[](int number) { … }, [](const auto&) { … }}.
#pragma once

namespace engine {

template <class... Functions>
struct Overloaded : Functions... {
  using Functions::operator()...;
};

}  // namespace engine
