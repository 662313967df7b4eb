// The classes of engine/actions.
#include "engine/actions/ActionTween.h"
#include "engine/actions/Animate.h"
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CameraActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/Follow.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Speed.h"
#include "engine/actions/SplineActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {
namespace {

constexpr Row hide[] = {
    st<&Hide::create>("create"),
};

constexpr Row actionCamera[] = {
    ctor<ActionCamera>(),
    over<as<void(float, float, float)>(&ActionCamera::setEye), as<void(const Vec3&)>(&ActionCamera::setEye)>("setEye",
                                                                                                             1),
    fn<&ActionCamera::getEye>("getEye"),
    fn<&ActionCamera::setUp>("setUp"),
    fn<&ActionCamera::getCenter>("getCenter"),
    fn<&ActionCamera::setCenter>("setCenter"),
    fn<&ActionCamera::getUp>("getUp"),
};

constexpr Row moveBy[] = {
    st<&MoveBy::create>("create"),
};

constexpr Row moveTo[] = {
    st<&MoveTo::create>("create"),
};

constexpr Row jumpBy[] = {
    st<&JumpBy::create>("create"),
};

constexpr Row actionEase[] = {
    fn<&ActionEase::getInnerAction>("getInnerAction"),
};

constexpr Row easeElastic[] = {
    fn<&EaseElastic::setPeriod>("setPeriod"),
    fn<&EaseElastic::getPeriod>("getPeriod"),
};

constexpr Row easeElasticOut[] = {
    stOver<needs<as<EaseElasticOut*(ActionInterval*)>(&EaseElasticOut::create)>,
           needs<as<EaseElasticOut*(ActionInterval*, float)>(&EaseElasticOut::create)>>("create", 2),
};

constexpr Row easeQuadraticActionInOut[] = {
    st<needs<&EaseQuadraticActionInOut::create>>("create"),
};

constexpr Row easeBackOut[] = {
    st<needs<&EaseBackOut::create>>("create"),
};

constexpr Row skewTo[] = {
    st<&SkewTo::create>("create"),
};

constexpr Row skewBy[] = {
    st<&SkewBy::create>("create"),
};

constexpr Row easeQuadraticActionOut[] = {
    st<needs<&EaseQuadraticActionOut::create>>("create"),
};

constexpr Row fadeTo[] = {
    st<&FadeTo::create>("create"),
};

constexpr Row fadeIn[] = {
    fn<&FadeIn::setReverseAction>("setReverseAction"),
    st<&FadeIn::create>("create"),
};

constexpr Row easeSineInOut[] = {
    st<needs<&EaseSineInOut::create>>("create"),
};

constexpr Row easeElasticInOut[] = {
    stOver<needs<as<EaseElasticInOut*(ActionInterval*)>(&EaseElasticInOut::create)>,
           needs<as<EaseElasticInOut*(ActionInterval*, float)>(&EaseElasticInOut::create)>>("create", 2),
};

constexpr Row show[] = {
    st<&Show::create>("create"),
};

constexpr Row fadeOut[] = {
    fn<&FadeOut::setReverseAction>("setReverseAction"),
    st<&FadeOut::create>("create"),
};

constexpr Row callFunc[] = {
    fn<&CallFunc::execute>("execute"),
    fn<&CallFunc::getTargetCallback>("getTargetCallback"),
    fn<&CallFunc::setTargetCallback>("setTargetCallback"),
};

constexpr Row easeBezierAction[] = {
    fn<&EaseBezierAction::setBezierParamer>("setBezierParamer"),
    st<needs<&EaseBezierAction::create>>("create"),
};

constexpr Row easeRateAction[] = {
    fn<&EaseRateAction::setRate>("setRate"),
    fn<&EaseRateAction::getRate>("getRate"),
};

constexpr Row easeIn[] = {
    st<needs<&EaseIn::create>>("create"),
};

constexpr Row easeExponentialInOut[] = {
    st<needs<&EaseExponentialInOut::create>>("create"),
};

constexpr Row easeBackInOut[] = {
    st<needs<&EaseBackInOut::create>>("create"),
};

constexpr Row easeExponentialOut[] = {
    st<needs<&EaseExponentialOut::create>>("create"),
};

constexpr Row delayTime[] = {
    st<&DelayTime::create>("create"),
};

constexpr Row easeElasticIn[] = {
    stOver<needs<as<EaseElasticIn*(ActionInterval*)>(&EaseElasticIn::create)>,
           needs<as<EaseElasticIn*(ActionInterval*, float)>(&EaseElasticIn::create)>>("create", 2),
};

constexpr Row easeCircleActionInOut[] = {
    st<needs<&EaseCircleActionInOut::create>>("create"),
};

constexpr Row easeQuarticActionOut[] = {
    st<needs<&EaseQuarticActionOut::create>>("create"),
};

constexpr Row easeCubicActionIn[] = {
    st<needs<&EaseCubicActionIn::create>>("create"),
};

constexpr Row actionTween[] = {
    st<&ActionTween::create>("create"),
};

constexpr Row flipX[] = {
    st<&FlipX::create>("create"),
};

constexpr Row flipY[] = {
    st<&FlipY::create>("create"),
};

constexpr Row repeatForever[] = {
    fn<&RepeatForever::setInnerAction>("setInnerAction"),
    fn<&RepeatForever::getInnerAction>("getInnerAction"),
    st<needs<&RepeatForever::create>>("create"),
};

constexpr Row place[] = {
    st<&Place::create>("create"),
};

constexpr Row easeBounceOut[] = {
    st<needs<&EaseBounceOut::create>>("create"),
};

constexpr Row tintBy[] = {
    st<&TintBy::create>("create"),
};

constexpr Row easeCircleActionIn[] = {
    st<needs<&EaseCircleActionIn::create>>("create"),
};

constexpr Row blink[] = {
    st<&Blink::create>("create"),
};

constexpr Row jumpTo[] = {
    st<&JumpTo::create>("create"),
};

constexpr Row easeSineIn[] = {
    st<needs<&EaseSineIn::create>>("create"),
};

constexpr Row easeBounceIn[] = {
    st<needs<&EaseBounceIn::create>>("create"),
};

constexpr Row easeQuinticActionIn[] = {
    st<needs<&EaseQuinticActionIn::create>>("create"),
};

constexpr Row toggleVisibility[] = {
    st<&ToggleVisibility::create>("create"),
};

constexpr Row repeat[] = {
    fn<&Repeat::setInnerAction>("setInnerAction"),
    fn<&Repeat::getInnerAction>("getInnerAction"),
    st<needs<&Repeat::create>>("create"),
};

constexpr Row cardinalSplineTo[] = {
    ctor<CardinalSplineTo>(),
    fn<&CardinalSplineTo::getPoints>("getPoints"),
    fn<&CardinalSplineTo::updatePosition>("updatePosition"),
    fn<&CardinalSplineTo::initWithDuration>("initWithDuration"),
};

constexpr Row cardinalSplineBy[] = {
    ctor<CardinalSplineBy>(),
};

constexpr Row tintTo[] = {
    st<&TintTo::create>("create"),
};

constexpr Row catmullRomTo[] = {
    fn<&CatmullRomTo::initWithDuration>("initWithDuration"),
};

constexpr Row targetedAction[] = {
    fn<&TargetedAction::getForcedTarget>("getForcedTarget"),
    fn<&TargetedAction::setForcedTarget>("setForcedTarget"),
    st<needs<&TargetedAction::create>>("create"),
};

constexpr Row rotateTo[] = {
    stOver<as<RotateTo*(float, float)>(&RotateTo::create), as<RotateTo*(float, float, float)>(&RotateTo::create),
           as<RotateTo*(float, const Vec3&)>(&RotateTo::create)>("create", 2),
};

constexpr Row easeQuinticActionInOut[] = {
    st<needs<&EaseQuinticActionInOut::create>>("create"),
};

constexpr Row scaleTo[] = {
    stOver<as<ScaleTo*(float, float)>(&ScaleTo::create), as<ScaleTo*(float, float, float)>(&ScaleTo::create),
           as<ScaleTo*(float, float, float, float)>(&ScaleTo::create)>("create", 4),
};

constexpr Row easeQuarticActionInOut[] = {
    st<needs<&EaseQuarticActionInOut::create>>("create"),
};

constexpr Row easeCircleActionOut[] = {
    st<needs<&EaseCircleActionOut::create>>("create"),
};

constexpr Row easeCubicActionInOut[] = {
    st<needs<&EaseCubicActionInOut::create>>("create"),
};

constexpr Row easeBackIn[] = {
    st<needs<&EaseBackIn::create>>("create"),
};

constexpr Row follow[] = {
    fn<&Follow::setBoundarySet>("setBoundarySet"),
    fn<&Follow::isBoundarySet>("isBoundarySet"),
    st<needs<&Follow::create, none>>("create"),
};

constexpr Row animate[] = {
    fn<&Animate::getAnimation>("getAnimation"),
    fn<&Animate::setAnimation>("setAnimation"),
    st<needs<&Animate::create>>("create"),
};

constexpr Row easeQuarticActionIn[] = {
    st<needs<&EaseQuarticActionIn::create>>("create"),
};

constexpr Row easeInOut[] = {
    st<needs<&EaseInOut::create>>("create"),
};

constexpr Row scaleBy[] = {
    stOver<as<ScaleBy*(float, float)>(&ScaleBy::create), as<ScaleBy*(float, float, float)>(&ScaleBy::create),
           as<ScaleBy*(float, float, float, float)>(&ScaleBy::create)>("create", 4),
};

constexpr Row easeExponentialIn[] = {
    st<needs<&EaseExponentialIn::create>>("create"),
};

constexpr Row easeQuinticActionOut[] = {
    st<needs<&EaseQuinticActionOut::create>>("create"),
};

constexpr Row orbitCamera[] = {
    st<&OrbitCamera::create>("create"),
};

constexpr Row easeCubicActionOut[] = {
    st<needs<&EaseCubicActionOut::create>>("create"),
};

constexpr Row easeOut[] = {
    st<needs<&EaseOut::create>>("create"),
};

constexpr Row easeSineOut[] = {
    st<needs<&EaseSineOut::create>>("create"),
};

constexpr Row removeSelf[] = {
    st<&RemoveSelf::create, true>("create"),
};

constexpr Row rotateBy[] = {
    stOver<as<RotateBy*(float, float, float)>(&RotateBy::create), as<RotateBy*(float, float)>(&RotateBy::create),
           as<RotateBy*(float, const Vec3&)>(&RotateBy::create)>("create", 2),
};

constexpr Row catmullRomBy[] = {
    fn<&CatmullRomBy::initWithDuration>("initWithDuration"),
};

constexpr Row easeBounceInOut[] = {
    st<needs<&EaseBounceInOut::create>>("create"),
};

constexpr Row easeQuadraticActionIn[] = {
    st<needs<&EaseQuadraticActionIn::create>>("create"),
};

constexpr Row speed[] = {
    fn<&Speed::setInnerAction>("setInnerAction"), fn<&Speed::setSpeed>("setSpeed"),
    fn<&Speed::getInnerAction>("getInnerAction"), fn<&Speed::getSpeed>("getSpeed"),
    st<needs<&Speed::create>>("create"),
};

}  // namespace

void bindActions(lua_State* L) {
  bindClass<Hide>(L, "cc.Hide", "cc.ActionInstant", hide);
  bindClass<ActionCamera>(L, "cc.ActionCamera", "cc.ActionInterval", actionCamera);
  bindClass<MoveBy>(L, "cc.MoveBy", "cc.ActionInterval", moveBy);
  bindClass<MoveTo>(L, "cc.MoveTo", "cc.MoveBy", moveTo);
  bindClass<JumpBy>(L, "cc.JumpBy", "cc.ActionInterval", jumpBy);
  bindClass<ActionEase>(L, "cc.ActionEase", "cc.ActionInterval", actionEase);
  bindClass<EaseElastic>(L, "cc.EaseElastic", "cc.ActionEase", easeElastic);
  bindClass<EaseElasticOut>(L, "cc.EaseElasticOut", "cc.EaseElastic", easeElasticOut);
  bindClass<EaseQuadraticActionInOut>(L, "cc.EaseQuadraticActionInOut", "cc.ActionEase", easeQuadraticActionInOut);
  bindClass<EaseBackOut>(L, "cc.EaseBackOut", "cc.ActionEase", easeBackOut);
  bindClass<SkewTo>(L, "cc.SkewTo", "cc.ActionInterval", skewTo);
  bindClass<SkewBy>(L, "cc.SkewBy", "cc.SkewTo", skewBy);
  bindClass<EaseQuadraticActionOut>(L, "cc.EaseQuadraticActionOut", "cc.ActionEase", easeQuadraticActionOut);
  bindClass<FadeTo>(L, "cc.FadeTo", "cc.ActionInterval", fadeTo);
  bindClass<FadeIn>(L, "cc.FadeIn", "cc.FadeTo", fadeIn);
  bindClass<EaseSineInOut>(L, "cc.EaseSineInOut", "cc.ActionEase", easeSineInOut);
  bindClass<EaseElasticInOut>(L, "cc.EaseElasticInOut", "cc.EaseElastic", easeElasticInOut);
  bindClass<EaseBounce>(L, "cc.EaseBounce", "cc.ActionEase", {});
  bindClass<Show>(L, "cc.Show", "cc.ActionInstant", show);
  bindClass<FadeOut>(L, "cc.FadeOut", "cc.FadeTo", fadeOut);
  bindClass<CallFunc>(L, "cc.CallFunc", "cc.ActionInstant", callFunc);
  bindClass<EaseBezierAction>(L, "cc.EaseBezierAction", "cc.ActionEase", easeBezierAction);
  bindClass<EaseRateAction>(L, "cc.EaseRateAction", "cc.ActionEase", easeRateAction);
  bindClass<EaseIn>(L, "cc.EaseIn", "cc.EaseRateAction", easeIn);
  bindClass<EaseExponentialInOut>(L, "cc.EaseExponentialInOut", "cc.ActionEase", easeExponentialInOut);
  bindClass<EaseBackInOut>(L, "cc.EaseBackInOut", "cc.ActionEase", easeBackInOut);
  bindClass<EaseExponentialOut>(L, "cc.EaseExponentialOut", "cc.ActionEase", easeExponentialOut);
  bindClass<DelayTime>(L, "cc.DelayTime", "cc.ActionInterval", delayTime);
  bindClass<EaseElasticIn>(L, "cc.EaseElasticIn", "cc.EaseElastic", easeElasticIn);
  bindClass<EaseCircleActionInOut>(L, "cc.EaseCircleActionInOut", "cc.ActionEase", easeCircleActionInOut);
  bindClass<EaseQuarticActionOut>(L, "cc.EaseQuarticActionOut", "cc.ActionEase", easeQuarticActionOut);
  bindClass<EaseCubicActionIn>(L, "cc.EaseCubicActionIn", "cc.ActionEase", easeCubicActionIn);
  bindClass<ActionTween>(L, "cc.ActionTween", "cc.ActionInterval", actionTween);
  bindClass<FlipX>(L, "cc.FlipX", "cc.ActionInstant", flipX);
  bindClass<FlipY>(L, "cc.FlipY", "cc.ActionInstant", flipY);
  bindClass<RepeatForever>(L, "cc.RepeatForever", "cc.ActionInterval", repeatForever);
  bindClass<Place>(L, "cc.Place", "cc.ActionInstant", place);
  bindClass<EaseBounceOut>(L, "cc.EaseBounceOut", "cc.EaseBounce", easeBounceOut);
  bindClass<TintBy>(L, "cc.TintBy", "cc.ActionInterval", tintBy);
  bindClass<EaseCircleActionIn>(L, "cc.EaseCircleActionIn", "cc.ActionEase", easeCircleActionIn);
  bindClass<Blink>(L, "cc.Blink", "cc.ActionInterval", blink);
  bindClass<JumpTo>(L, "cc.JumpTo", "cc.JumpBy", jumpTo);
  bindClass<EaseSineIn>(L, "cc.EaseSineIn", "cc.ActionEase", easeSineIn);
  bindClass<EaseBounceIn>(L, "cc.EaseBounceIn", "cc.EaseBounce", easeBounceIn);
  bindClass<EaseQuinticActionIn>(L, "cc.EaseQuinticActionIn", "cc.ActionEase", easeQuinticActionIn);
  bindClass<ToggleVisibility>(L, "cc.ToggleVisibility", "cc.ActionInstant", toggleVisibility);
  bindClass<Repeat>(L, "cc.Repeat", "cc.ActionInterval", repeat);
  bindClass<CardinalSplineTo>(L, "cc.CardinalSplineTo", "cc.ActionInterval", cardinalSplineTo);
  bindClass<CardinalSplineBy>(L, "cc.CardinalSplineBy", "cc.CardinalSplineTo", cardinalSplineBy);
  bindClass<TintTo>(L, "cc.TintTo", "cc.ActionInterval", tintTo);
  bindClass<CatmullRomTo>(L, "cc.CatmullRomTo", "cc.CardinalSplineTo", catmullRomTo);
  bindClass<TargetedAction>(L, "cc.TargetedAction", "cc.ActionInterval", targetedAction);
  bindClass<RotateTo>(L, "cc.RotateTo", "cc.ActionInterval", rotateTo);
  bindClass<BezierBy>(L, "cc.BezierBy", "cc.ActionInterval", {});
  bindClass<BezierTo>(L, "cc.BezierTo", "cc.BezierBy", {});
  bindClass<EaseQuinticActionInOut>(L, "cc.EaseQuinticActionInOut", "cc.ActionEase", easeQuinticActionInOut);
  bindClass<ScaleTo>(L, "cc.ScaleTo", "cc.ActionInterval", scaleTo);
  bindClass<Spawn>(L, "cc.Spawn", "cc.ActionInterval", {});
  bindClass<EaseQuarticActionInOut>(L, "cc.EaseQuarticActionInOut", "cc.ActionEase", easeQuarticActionInOut);
  bindClass<EaseCircleActionOut>(L, "cc.EaseCircleActionOut", "cc.ActionEase", easeCircleActionOut);
  bindClass<EaseCubicActionInOut>(L, "cc.EaseCubicActionInOut", "cc.ActionEase", easeCubicActionInOut);
  bindClass<EaseBackIn>(L, "cc.EaseBackIn", "cc.ActionEase", easeBackIn);
  bindClass<Follow>(L, "cc.Follow", "cc.Action", follow);
  bindClass<Animate>(L, "cc.Animate", "cc.ActionInterval", animate);
  bindClass<EaseQuarticActionIn>(L, "cc.EaseQuarticActionIn", "cc.ActionEase", easeQuarticActionIn);
  bindClass<EaseInOut>(L, "cc.EaseInOut", "cc.EaseRateAction", easeInOut);
  bindClass<ScaleBy>(L, "cc.ScaleBy", "cc.ScaleTo", scaleBy);
  bindClass<EaseExponentialIn>(L, "cc.EaseExponentialIn", "cc.ActionEase", easeExponentialIn);
  bindClass<EaseQuinticActionOut>(L, "cc.EaseQuinticActionOut", "cc.ActionEase", easeQuinticActionOut);
  bindClass<OrbitCamera>(L, "cc.OrbitCamera", "cc.ActionCamera", orbitCamera);
  bindClass<EaseCubicActionOut>(L, "cc.EaseCubicActionOut", "cc.ActionEase", easeCubicActionOut);
  bindClass<EaseOut>(L, "cc.EaseOut", "cc.EaseRateAction", easeOut);
  bindClass<EaseSineOut>(L, "cc.EaseSineOut", "cc.ActionEase", easeSineOut);
  bindClass<RemoveSelf>(L, "cc.RemoveSelf", "cc.ActionInstant", removeSelf);
  bindClass<RotateBy>(L, "cc.RotateBy", "cc.ActionInterval", rotateBy);
  bindClass<CatmullRomBy>(L, "cc.CatmullRomBy", "cc.CardinalSplineBy", catmullRomBy);
  bindClass<Sequence>(L, "cc.Sequence", "cc.ActionInterval", {});
  bindClass<EaseBounceInOut>(L, "cc.EaseBounceInOut", "cc.EaseBounce", easeBounceInOut);
  bindClass<EaseQuadraticActionIn>(L, "cc.EaseQuadraticActionIn", "cc.ActionEase", easeQuadraticActionIn);
  bindClass<Speed>(L, "cc.Speed", "cc.Action", speed);
}

}  // namespace engine::script
