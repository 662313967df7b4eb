#include "engine/editor/scenebuilder/AnimatedProperty.h"

#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/editor/scenebuilder/TimelineActions.h"
#include "engine/foundation/base/log.h"
#include "engine/scene/sprite/Sprite.h"

namespace scenebuilder {

using namespace engine;
using enum PropertyType;

namespace {

using Goal = const AnimatedProperty::Goal&;
using Interval = ActionInterval*;

Vec2 pairOf(Goal goal) { return {goal.value.asValueVector()[0].asFloat(), goal.value.asValueVector()[1].asFloat()}; }
Vec2 positionOf(Goal goal) { return positionIn(goal.container, pairOf(goal), goal.unit); }
Vec2 scaleOf(Goal goal) { return pairOf(goal) * factorOfScaleUnit(goal.unit); }
SpriteFrame* frameOf(Goal goal) { return dynamic_cast<SpriteFrame*>(goal.object); }
Color3B colorOf(Goal goal) {
  const ValueMap& levels = goal.value.asValueMap();
  return Color3B(valueOf(levels, "r").asByte(), valueOf(levels, "g").asByte(), valueOf(levels, "b").asByte());
}

Interval after(float seconds, FiniteTimeAction* change) { return Sequence::create(DelayTime::create(seconds), change); }

template <auto Set, class Turn>
constexpr AnimatedProperty angle(std::string_view name) {
  return {name, DEGREES, [](Node& node, Goal goal) { (node.*Set)(goal.value.asFloat()); },
          [](float seconds, Goal goal) -> Interval { return Turn::create(seconds, goal.value.asFloat()); }};
}

constexpr AnimatedProperty properties[] = {
    {"position", POSITION, [](Node& node, Goal goal) { node.setPosition(positionOf(goal)); },
     [](float seconds, Goal goal) -> Interval { return MoveTo::create(seconds, positionOf(goal)); }},
    {"scale", SCALE_LOCK, [](Node& node, Goal goal) { node.setScale(scaleOf(goal).x, scaleOf(goal).y); },
     [](float seconds, Goal goal) -> Interval { return ScaleTo::create(seconds, scaleOf(goal).x, scaleOf(goal).y); }},
    {"skew", FLOAT_PAIR,
     [](Node& node, Goal goal) {
       node.setSkewX(pairOf(goal).x);
       node.setSkewY(pairOf(goal).y);
     },
     [](float seconds, Goal goal) -> Interval { return SkewTo::create(seconds, pairOf(goal).x, pairOf(goal).y); }},
    angle<&Node::setRotation, CCBRotateTo>("rotation"),
    angle<&Node::setRotationSkewX, CCBRotateXTo>("rotationX"),
    angle<&Node::setRotationSkewY, CCBRotateYTo>("rotationY"),
    {"opacity", BYTE, [](Node& node, Goal goal) { node.setOpacity(goal.value.asByte()); },
     [](float seconds, Goal goal) -> Interval { return FadeTo::create(seconds, goal.value.asByte()); }},
    {"color", COLOR3, [](Node& node, Goal goal) { node.setColor(colorOf(goal)); },
     [](float seconds, Goal goal) -> Interval {
       const Color3B color = colorOf(goal);
       return TintTo::create(seconds, color.r, color.g, color.b);
     }},
    {"visible", CHECK, [](Node& node, Goal goal) { node.setVisible(goal.value.asBool()); },
     [](float seconds, Goal goal) {
       return goal.value.asBool() ? after(seconds, Show::create()) : after(seconds, Hide::create());
     }},
    {"displayFrame", SPRITE_FRAME,
     [](Node& node, Goal goal) { static_cast<Sprite&>(node).setSpriteFrame(frameOf(goal)); },
     [](float seconds, Goal goal) { return after(seconds, CCBSetSpriteFrame::create(frameOf(goal))); }},
};

bool holds(Goal goal, PropertyType type) {
  const Value::Type kind = goal.value.getType();
  switch (type) {
    case DEGREES:
    case BYTE:
      return kind >= Value::Type::BYTE && kind <= Value::Type::DOUBLE;  // scripts have one kind of number
    case CHECK:
      return kind == Value::Type::BOOLEAN;
    case COLOR3:
      return kind == Value::Type::MAP;
    case SPRITE_FRAME:
      return goal.object ? frameOf(goal) != nullptr : goal.value.isNull();  // neither: its picture is missing
    default:
      return goal.value.listOrEmpty().size() >= 2;
  }
}

template <class Ease>
Interval wrap(Interval action, [[maybe_unused]] float option) {
  if constexpr (requires { Ease::create(action, option); })
    return Ease::create(action, option);
  else
    return Ease::create(action);
}

// In the order of CCBKeyframe::EasingType.
constexpr Interval (*easings[])(Interval, float) = {
    wrap<CCBEaseInstant>,  [](Interval action, float) { return action; },
    wrap<EaseIn>,          wrap<EaseOut>,
    wrap<EaseInOut>,       wrap<EaseElasticIn>,
    wrap<EaseElasticOut>,  wrap<EaseElasticInOut>,
    wrap<EaseBounceIn>,    wrap<EaseBounceOut>,
    wrap<EaseBounceInOut>, wrap<EaseBackIn>,
    wrap<EaseBackOut>,     wrap<EaseBackInOut>,
};

}  // namespace

const AnimatedProperty* AnimatedProperty::named(std::string_view name) {
  const auto found = std::ranges::find(properties, name, &AnimatedProperty::name);
  return found == std::end(properties) ? nullptr : found;
}

bool AnimatedProperty::suits(const Node& node, const Goal& goal) const {
  if (type == SPRITE_FRAME && !dynamic_cast<const Sprite*>(&node)) {
    log("CCBReader: only a sprite has the property %s", name.data());
    return false;
  }
  if (holds(goal, type)) return true;
  log("CCBReader: a value of the wrong kind for the property %s", name.data());
  return false;
}

ActionInterval* eased(ActionInterval* action, CCBKeyframe::EasingType type, float option) {
  if (unsigned(type) < std::size(easings)) return easings[int(type)](action, option);
  log("CCBReader: Unkown easing type %d", int(type));
  return action;
}

}  // namespace scenebuilder
