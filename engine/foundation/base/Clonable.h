// An object that makes copies of itself, such as an action.
#pragma once

namespace engine {

class Clonable {
 public:
  virtual ~Clonable() = default;
  virtual Clonable* clone() const = 0;  // autoreleased, or null
};

}  // namespace engine
