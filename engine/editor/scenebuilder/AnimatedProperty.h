// What timelines can play: the ten properties of nodes, each with the way to set it at once and the action that goes
// there, and the easings between two keyframes.
#pragma once
#include <string_view>

#include "engine/editor/scenebuilder/CCBSequence.h"

namespace engine {
class ActionInterval;
}

namespace scenebuilder {

struct AnimatedProperty {
  struct Goal {  // the value of a keyframe, or a base value
    const engine::Value& value;
    engine::Ref* object;
    int unit;  // of a position or a scale
    engine::Size container;
  };

  static const AnimatedProperty* named(std::string_view name);   // null for what can't be played
  bool suits(const engine::Node& node, const Goal& goal) const;  // logs when it does not

  std::string_view name;
  PropertyType type;
  // Both expect that node and goal suit.
  void (*set)(engine::Node& node, const Goal& goal);
  engine::ActionInterval* (*action)(float seconds, const Goal& goal);
};

engine::ActionInterval* eased(engine::ActionInterval* action, CCBKeyframe::EasingType type, float option);

}  // namespace scenebuilder
