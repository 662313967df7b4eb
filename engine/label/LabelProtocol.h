// What shows a text: the second base of all labels.
#pragma once
#include <string>

namespace engine {

class LabelProtocol {
 public:
  virtual ~LabelProtocol() = default;
  virtual void setString(const std::string& text) = 0;
  virtual const std::string& getString() const = 0;
};

}  // namespace engine
