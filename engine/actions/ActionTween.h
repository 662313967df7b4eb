// Takes a value from one number to another and hands it, with a key that names the property, to its node, which must be
// an ActionTweenDelegate.
#pragma once
#include <string>

#include "engine/actions/Created.h"

namespace engine {

class ActionTweenDelegate {
 public:
  virtual ~ActionTweenDelegate() = default;
  virtual void updateTweenAction(float value, const std::string& key) = 0;
};

class ActionTween : public Created<ActionTween, ActionInterval> {
 public:
  static ActionTween* create(float duration, const std::string& key, float from, float to);
  FiniteTimeAction* reverse() const override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, key, from, to); }

 private:
  std::string key;
  float from = 0, to = 0;
};

}  // namespace engine
