/*
 * Builds the action that leads to a key frame's value and wraps it in the easing that the frame
 * names. The subclasses' getAction(duration) makes the plain action and passes it through
 * getEasingAction; the overload with a source falls back on that one, except for rotations.
 * ActionNode calls the overload with a source, both to play and to show a single moment, and skips
 * a null result.
 */
#include "engine/editor/studio/ui-actions/ActionFrame.h"

#include <iterator>

#include "engine/actions/AppearanceActions.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/foundation/base/log.h"

namespace studio {

using namespace engine;

namespace {

// Gives the create functions of the ease classes one signature, so that they fit into one table.
template <class Ease>
ActionInterval* ease(ActionInterval* action) {
  return Ease::create(action);
}

// From Easing::SINE_IN on.
// clang-format off
constexpr ActionInterval* (*eases[])(ActionInterval*) = {
    ease<EaseSineIn>,            ease<EaseSineOut>,            ease<EaseSineInOut>,
    ease<EaseQuadraticActionIn>, ease<EaseQuadraticActionOut>, ease<EaseQuadraticActionInOut>,
    ease<EaseCubicActionIn>,     ease<EaseCubicActionOut>,     ease<EaseCubicActionInOut>,
    ease<EaseQuarticActionIn>,   ease<EaseQuarticActionOut>,   ease<EaseQuarticActionInOut>,
    ease<EaseQuinticActionIn>,   ease<EaseQuinticActionOut>,   ease<EaseQuinticActionInOut>,
    ease<EaseExponentialIn>,     ease<EaseExponentialOut>,     ease<EaseExponentialInOut>,
    ease<EaseCircleActionIn>,    ease<EaseCircleActionOut>,    ease<EaseCircleActionInOut>,
    ease<EaseElasticIn>,         ease<EaseElasticOut>,         ease<EaseElasticInOut>,
    ease<EaseBackIn>,            ease<EaseBackOut>,            ease<EaseBackInOut>,
    ease<EaseBounceIn>,          ease<EaseBounceOut>,          ease<EaseBounceInOut>,
};
// clang-format on
static_assert(std::size(eases) == std::size_t(ActionFrame::Easing::BOUNCE_IN_OUT));

}  // namespace

// ---- Easing ----

ActionInterval* ActionFrame::getEasingAction(ActionInterval* action) {
  if (!action) return nullptr;
  if (easingType == Easing::CUSTOM) {
    // The curve needs four values, so an index past the end of a shorter list reads as 0.
    auto parameter = [this](std::size_t i) { return i < easingParameters.size() ? easingParameters[i] : 0; };
    EaseBezierAction* curve = EaseBezierAction::create(action);
    curve->setBezierParamer(parameter(0), parameter(1), parameter(2), parameter(3));
    return curve;
  }
  // LINEAR and numbers that name no easing must leave here, or they would index outside the table.
  // The table begins at SINE_IN, which is 1, so CUBIC_OUT, which is 8, takes entry 7.
  if (easingType < Easing::SINE_IN || easingType > Easing::BOUNCE_IN_OUT) return action;
  return eases[int(easingType) - int(Easing::SINE_IN)](action);
}

// ---- The actions ----

ActionInterval* ActionFrame::getAction(float) {
  log("Need a definition of <getAction> for ActionFrame");
  return nullptr;
}

ActionInterval* ActionFrame::getAction(float duration, ActionFrame*) { return getAction(duration); }

ActionInterval* ActionMoveFrame::getAction(float duration) {
  return getEasingAction(MoveTo::create(duration, position));
}

ActionInterval* ActionScaleFrame::getAction(float duration) {
  return getEasingAction(ScaleTo::create(duration, scaleX, scaleY));
}

ActionInterval* ActionRotationFrame::getAction(float duration) {
  return getEasingAction(RotateTo::create(duration, rotation));
}

ActionInterval* ActionRotationFrame::getAction(float duration, ActionFrame* source) {
  const auto* from = dynamic_cast<const ActionRotationFrame*>(source);
  // The difference keeps direction and full turns: from 0 to 720 degrees the widget turns twice,
  // and from 350 to 10 it goes back by 340 instead of on by 20. A null source fails the cast too
  // and takes the short way.
  return from ? getEasingAction(RotateBy::create(duration, rotation - from->rotation)) : getAction(duration);
}

ActionInterval* ActionTintFrame::getAction(float duration) {
  return getEasingAction(TintTo::create(duration, color.r, color.g, color.b));
}

ActionInterval* ActionFadeFrame::getAction(float duration) {
  // The cast wraps instead of clamping: 300 becomes 44.
  return getEasingAction(FadeTo::create(duration, std::uint8_t(opacity)));
}

}  // namespace studio
