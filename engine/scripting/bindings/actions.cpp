// The classes of engine/actions; those of the grid effects stand in actions_grid.cpp.
#include <memory>
#include <utility>

#include "engine/actions/ActionTween.h"
#include "engine/actions/Animate.h"
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CameraActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/Follow.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/ProgressActions.h"
#include "engine/actions/Speed.h"
#include "engine/actions/SplineActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/LuaCallFunc.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// What most classes have.
template <class T>
constexpr Row created[] = {st<&T::create>("create")};

// ---- Composites: most drive their parts by a share of the time, and an endless action has none ----

void checkPart(const Action* part) {
  if (dynamic_cast<const RepeatForever*>(part))
    tellMistake("cc.RepeatForever does nothing inside another action; run it with a runAction of its own");
}

template <auto Create>
struct Around;
template <class T, class Part, class... More, T* (*Create)(Part*, More...)>
struct Around<Create> {
  static T* create(Part* part, More... more) {
    checkPart(part);
    return Create(part, more...);
  }
};
template <auto Create>
constexpr const Form* around = needs<&Around<Create>::create>;
template <class T>
constexpr Row createdAround[] = {st<around<&T::create>>("create")};

// All arguments, or the entries of one table; what is no action is left out.
template <class T>
constexpr Row combined[] = {own<[](Any, Rest more) {
                              lua_State* L = more.L;
                              Vector<FiniteTimeAction*> actions;
                              for (int i = 2; i <= more.last; ++i) {
                                FiniteTimeAction* action = nullptr;
                                if (Conv<FiniteTimeAction*>::read(L, i, action)) {
                                  if (action) actions.pushBack(action);
                                } else if (lua_isfunction(L, i)) {
                                  tellMistake(
                                      "a function is no action and is left out; cc.CallFunc:create makes one of it");
                                }
                              }
                              if (more.last == 2 && actions.empty())
                                Conv<Vector<FiniteTimeAction*>>::read(L, 2, actions);
                              for (const FiniteTimeAction* action : actions) checkPart(action);
                              return T::create(actions);
                            }>("create", 1)
                                .takes("(action: cc.FiniteTimeAction, …) | (list of cc.FiniteTimeAction)")};

constexpr Row repeat[] = {
    st<around<&Repeat::create>>("create"),
    fn<&Repeat::getInnerAction>("getInnerAction"),
    fn<&Repeat::setInnerAction>("setInnerAction"),
};
constexpr Row repeatForever[] = {
    st<needs<&RepeatForever::create>>("create"),
    fn<&RepeatForever::getInnerAction>("getInnerAction"),
    fn<&RepeatForever::setInnerAction>("setInnerAction"),
};
constexpr Row targetedAction[] = {
    st<needs<[](Node* target, FiniteTimeAction* action) {
      checkPart(action);
      return TargetedAction::create(target, action);
    }>>("create"),
    fn<&TargetedAction::getForcedTarget>("getForcedTarget"),
    fn<orNil<&TargetedAction::setForcedTarget>>("setForcedTarget"),
};
constexpr Row speed[] = {
    st<needs<&Speed::create>>("create"),
    fn<&Speed::getSpeed>("getSpeed"),
    fn<&Speed::setSpeed>("setSpeed"),
    fn<&Speed::getInnerAction>("getInnerAction"),
    fn<&Speed::setInnerAction>("setInnerAction"),
};
constexpr Row follow[] = {
    st<needs<&Follow::create, none>>("create"),
    fn<&Follow::isBoundarySet>("isBoundarySet"),
    fn<&Follow::setBoundarySet>("setBoundarySet"),
};

// ---- Calls ----

// The value that a script hands over with its function: it gets it at the first call only, and only if it is a table.
class Extra {
 public:
  bool read(lua_State* L, int index) {
    if (!lua_istable(L, index)) return true;
    lua_pushvalue(L, index);
    reference = std::shared_ptr<int>(new int(luaL_ref(L, LUA_REGISTRYINDEX)), [](int* key) {
      if (lua_State* state = script::state()) luaL_unref(state, LUA_REGISTRYINDEX, *key);
      delete key;
    });
    return true;
  }
  void push(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, *reference); }
  explicit operator bool() const { return bool(reference); }

 private:
  std::shared_ptr<int> reference;
};

}  // namespace

template <>
struct Conv<Extra> {
  static bool read(lua_State* L, int index, Extra& to) { return to.read(L, index); }
  static void push(lua_State* L, const Extra& value) { value.push(L); }
};

namespace {

CallFunc* call(const Handler& function, const Extra& extra) {
  // Clones copy the function object: the first of them that runs gets the table.
  auto run = [rest = std::make_shared<Extra>(extra)](LuaCallFunc* action, Node* target) {
    const Handler current = ScriptHandlerMgr::getInstance()->lookupHandler(action, HandlerType::CALLFUNC);
    if (!current) return;
    Extra once = std::exchange(*rest, Extra());
    if (once)
      current(target, once);
    else
      current(target);
  };
  LuaCallFunc* action = LuaCallFunc::create(run);
  ScriptHandlerMgr::getInstance()->registerScriptHandler(action, function, HandlerType::CALLFUNC);
  return action;
}

constexpr Row callFunc[] = {
    own<[](Handler function) { return call(function, Extra()); },
        [](Handler function, Extra extra) { return call(function, extra); }>("create", 1)
        .takes("(function(target: cc.Node, extra), [extra: table])"),
    fn<&CallFunc::getTargetCallback>("getTargetCallback"),
    fn<orNil<&CallFunc::setTargetCallback>>("setTargetCallback"),
    fn<&CallFunc::execute>("execute"),
};

// ---- Changes of a node ----

constexpr Row rotateTo[] = {
    stOver<as<RotateTo*(float, float)>(&RotateTo::create), as<RotateTo*(float, float, float)>(&RotateTo::create),
           as<RotateTo*(float, const Vec3&)>(&RotateTo::create)>("create", 2),
};
constexpr Row rotateBy[] = {
    stOver<as<RotateBy*(float, float, float)>(&RotateBy::create), as<RotateBy*(float, float)>(&RotateBy::create),
           as<RotateBy*(float, const Vec3&)>(&RotateBy::create)>("create", 2),
};
constexpr Row scaleTo[] = {
    stOver<as<ScaleTo*(float, float)>(&ScaleTo::create), as<ScaleTo*(float, float, float)>(&ScaleTo::create),
           as<ScaleTo*(float, float, float, float)>(&ScaleTo::create)>("create", 4),
};
constexpr Row scaleBy[] = {
    stOver<as<ScaleBy*(float, float)>(&ScaleBy::create), as<ScaleBy*(float, float, float)>(&ScaleBy::create),
           as<ScaleBy*(float, float, float, float)>(&ScaleBy::create)>("create", 4),
};
constexpr Row removeSelf[] = {
    st<&RemoveSelf::create, true>("create"),
};
constexpr Row fadeIn[] = {
    st<&FadeIn::create>("create"),
    fn<&FadeIn::setReverseAction>("setReverseAction"),
};
constexpr Row fadeOut[] = {
    st<&FadeOut::create>("create"),
    fn<&FadeOut::setReverseAction>("setReverseAction"),
};
constexpr Row animate[] = {
    st<needs<&Animate::create>>("create"),
    fn<&Animate::getAnimation>("getAnimation"),
    fn<&Animate::setAnimation>("setAnimation"),
};

// ---- Curves: scripts hold their points in tables ----

using Points = std::vector<Vec2>;

// Two control points and the end; with fewer there is no result.
template <class T>
constexpr Row bent[] = {own<[](float duration, const Points& points) -> std::optional<T*> {
  if (points.size() < 3) return std::nullopt;
  return T::create(duration, {.endPosition = points[2], .controlPoint1 = points[0], .controlPoint2 = points[1]});
}>("create", 2)};

PointArray* toArray(const Points& points) {
  PointArray* array = PointArray::create(0);
  array->setControlPoints(points);
  return array;
}

// Scripts are told of too few points in the words of a wrong count.
template <class T>
T* orRefuse(T* action) {
  if (!action) throw WrongCount();
  return action;
}

Points getPoints(const CardinalSplineTo& action) {
  return action.getPoints() ? action.getPoints()->getControlPoints() : Points();
}

constexpr Row cardinalSplineTo[] = {
    ctor<CardinalSplineTo>(),
    fn<[](CardinalSplineTo& action, float duration, const Points& points, float tension) {
      return action.initWithDuration(duration, toArray(points), tension);
    }>("initWithDuration"),
    fn<[](CardinalSplineTo& action) { return getPoints(action); }>("getPoints"),
    fn<&CardinalSplineTo::updatePosition>("updatePosition"),
};
constexpr Row cardinalSplineBy[] = {
    ctor<CardinalSplineBy>(),
    own<[](float duration, const Points& points, float tension) {
      return orRefuse(CardinalSplineBy::create(duration, toArray(points), tension));
    }>("create", 3),
};
constexpr Row catmullRomTo[] = {
    own<[](float duration, const Points& points) { return orRefuse(CatmullRomTo::create(duration, toArray(points))); }>(
        "create", 2),
    fn<[](CatmullRomTo& action, float duration, const Points& points) {
      return action.initWithDuration(duration, toArray(points));
    }>("initWithDuration"),
};
constexpr Row catmullRomBy[] = {
    own<[](float duration, const Points& points) { return orRefuse(CatmullRomBy::create(duration, toArray(points))); }>(
        "create", 2),
    fn<[](CatmullRomBy& action, float duration, const Points& points) {
      return action.initWithDuration(duration, toArray(points));
    }>("initWithDuration"),
};

// ---- Cameras ----

constexpr Row actionCamera[] = {
    ctor<ActionCamera>(),
    over<as<void(float, float, float)>(&ActionCamera::setEye), as<void(const Vec3&)>(&ActionCamera::setEye)>("setEye",
                                                                                                             1),
    fn<&ActionCamera::setCenter>("setCenter"),
    fn<&ActionCamera::setUp>("setUp"),
    fn<&ActionCamera::getEye>("getEye"),
    fn<&ActionCamera::getCenter>("getCenter"),
    fn<&ActionCamera::getUp>("getUp"),
    fn<&ActionCamera::reverse>("reverse"),
};
constexpr Row orbitCamera[] = {
    st<&OrbitCamera::create>("create"),
    quiet<[](OrbitCamera& camera, Any, Any, Any) {
      float radius, zenith, azimuth;
      camera.sphericalRadius(&radius, &zenith, &azimuth);
      return std::tuple(radius, zenith, azimuth);
    }>("sphericalRadius"),
};

// ---- Eases ----

constexpr Row actionEase[] = {
    fn<&ActionEase::getInnerAction>("getInnerAction"),
};
constexpr Row easeRateAction[] = {
    fn<&EaseRateAction::setRate>("setRate"),
    fn<&EaseRateAction::getRate>("getRate"),
};
constexpr Row easeElastic[] = {
    fn<&EaseElastic::setPeriod>("setPeriod"),
    fn<&EaseElastic::getPeriod>("getPeriod"),
};
template <class T>
constexpr Row elastic[] = {
    stOver<around<as<T*(ActionInterval*)>(&T::create)>, around<as<T*(ActionInterval*, float)>(&T::create)>>("create",
                                                                                                            2),
};
constexpr Row easeBezierAction[] = {
    st<around<&EaseBezierAction::create>>("create"),
    fn<&EaseBezierAction::setBezierParamer>("setBezierParamer"),
};

template <class T>
void bindEase(lua_State* L, const char* name, const char* base = "cc.ActionEase") {
  bindClass<T>(L, name, base, createdAround<T>);
}

void bindEases(lua_State* L) {
  bindClass<ActionEase>(L, "cc.ActionEase", "cc.ActionInterval", actionEase);
  bindClass<EaseRateAction>(L, "cc.EaseRateAction", "cc.ActionEase", easeRateAction);
  bindEase<EaseIn>(L, "cc.EaseIn", "cc.EaseRateAction");
  bindEase<EaseOut>(L, "cc.EaseOut", "cc.EaseRateAction");
  bindEase<EaseInOut>(L, "cc.EaseInOut", "cc.EaseRateAction");
  bindEase<EaseExponentialIn>(L, "cc.EaseExponentialIn");
  bindEase<EaseExponentialOut>(L, "cc.EaseExponentialOut");
  bindEase<EaseExponentialInOut>(L, "cc.EaseExponentialInOut");
  bindEase<EaseSineIn>(L, "cc.EaseSineIn");
  bindEase<EaseSineOut>(L, "cc.EaseSineOut");
  bindEase<EaseSineInOut>(L, "cc.EaseSineInOut");
  bindClass<EaseElastic>(L, "cc.EaseElastic", "cc.ActionEase", easeElastic);
  bindClass<EaseElasticIn>(L, "cc.EaseElasticIn", "cc.EaseElastic", elastic<EaseElasticIn>);
  bindClass<EaseElasticOut>(L, "cc.EaseElasticOut", "cc.EaseElastic", elastic<EaseElasticOut>);
  bindClass<EaseElasticInOut>(L, "cc.EaseElasticInOut", "cc.EaseElastic", elastic<EaseElasticInOut>);
  bindClass<EaseBounce>(L, "cc.EaseBounce", "cc.ActionEase", {});
  bindEase<EaseBounceIn>(L, "cc.EaseBounceIn", "cc.EaseBounce");
  bindEase<EaseBounceOut>(L, "cc.EaseBounceOut", "cc.EaseBounce");
  bindEase<EaseBounceInOut>(L, "cc.EaseBounceInOut", "cc.EaseBounce");
  bindEase<EaseBackIn>(L, "cc.EaseBackIn");
  bindEase<EaseBackOut>(L, "cc.EaseBackOut");
  bindEase<EaseBackInOut>(L, "cc.EaseBackInOut");
  bindClass<EaseBezierAction>(L, "cc.EaseBezierAction", "cc.ActionEase", easeBezierAction);
  bindEase<EaseQuadraticActionIn>(L, "cc.EaseQuadraticActionIn");
  bindEase<EaseQuadraticActionOut>(L, "cc.EaseQuadraticActionOut");
  bindEase<EaseQuadraticActionInOut>(L, "cc.EaseQuadraticActionInOut");
  bindEase<EaseQuarticActionIn>(L, "cc.EaseQuarticActionIn");
  bindEase<EaseQuarticActionOut>(L, "cc.EaseQuarticActionOut");
  bindEase<EaseQuarticActionInOut>(L, "cc.EaseQuarticActionInOut");
  bindEase<EaseQuinticActionIn>(L, "cc.EaseQuinticActionIn");
  bindEase<EaseQuinticActionOut>(L, "cc.EaseQuinticActionOut");
  bindEase<EaseQuinticActionInOut>(L, "cc.EaseQuinticActionInOut");
  bindEase<EaseCircleActionIn>(L, "cc.EaseCircleActionIn");
  bindEase<EaseCircleActionOut>(L, "cc.EaseCircleActionOut");
  bindEase<EaseCircleActionInOut>(L, "cc.EaseCircleActionInOut");
  bindEase<EaseCubicActionIn>(L, "cc.EaseCubicActionIn");
  bindEase<EaseCubicActionOut>(L, "cc.EaseCubicActionOut");
  bindEase<EaseCubicActionInOut>(L, "cc.EaseCubicActionInOut");
}

}  // namespace

void bindActions(lua_State* L) {
  bindClass<Speed>(L, "cc.Speed", "cc.Action", speed);
  bindClass<Follow>(L, "cc.Follow", "cc.Action", follow);
  bindClass<Sequence>(L, "cc.Sequence", "cc.ActionInterval", combined<Sequence>);
  bindClass<Spawn>(L, "cc.Spawn", "cc.ActionInterval", combined<Spawn>);
  bindClass<Repeat>(L, "cc.Repeat", "cc.ActionInterval", repeat);
  bindClass<RepeatForever>(L, "cc.RepeatForever", "cc.ActionInterval", repeatForever);
  bindClass<TargetedAction>(L, "cc.TargetedAction", "cc.ActionInterval", targetedAction);
  bindClass<DelayTime>(L, "cc.DelayTime", "cc.ActionInterval", created<DelayTime>);
  addType(typeOf<ActionInterval>, typeid(ReverseTime));  // scripts get it as the reverse of other actions
  addType(typeOf<FiniteTimeAction>, typeid(ExtraAction));

  bindClass<RotateTo>(L, "cc.RotateTo", "cc.ActionInterval", rotateTo);
  bindClass<RotateBy>(L, "cc.RotateBy", "cc.ActionInterval", rotateBy);
  bindClass<MoveBy>(L, "cc.MoveBy", "cc.ActionInterval", created<MoveBy>);
  bindClass<MoveTo>(L, "cc.MoveTo", "cc.MoveBy", created<MoveTo>);
  bindClass<SkewTo>(L, "cc.SkewTo", "cc.ActionInterval", created<SkewTo>);
  bindClass<SkewBy>(L, "cc.SkewBy", "cc.SkewTo", created<SkewBy>);
  bindClass<JumpBy>(L, "cc.JumpBy", "cc.ActionInterval", created<JumpBy>);
  bindClass<JumpTo>(L, "cc.JumpTo", "cc.JumpBy", created<JumpTo>);
  bindClass<BezierBy>(L, "cc.BezierBy", "cc.ActionInterval", bent<BezierBy>);
  bindClass<BezierTo>(L, "cc.BezierTo", "cc.BezierBy", bent<BezierTo>);
  bindClass<ScaleTo>(L, "cc.ScaleTo", "cc.ActionInterval", scaleTo);
  bindClass<ScaleBy>(L, "cc.ScaleBy", "cc.ScaleTo", scaleBy);
  bindClass<Blink>(L, "cc.Blink", "cc.ActionInterval", created<Blink>);
  bindClass<FadeTo>(L, "cc.FadeTo", "cc.ActionInterval", created<FadeTo>);
  bindClass<FadeIn>(L, "cc.FadeIn", "cc.FadeTo", fadeIn);
  bindClass<FadeOut>(L, "cc.FadeOut", "cc.FadeTo", fadeOut);
  bindClass<TintTo>(L, "cc.TintTo", "cc.ActionInterval", created<TintTo>);
  bindClass<TintBy>(L, "cc.TintBy", "cc.ActionInterval", created<TintBy>);
  bindClass<Animate>(L, "cc.Animate", "cc.ActionInterval", animate);
  bindClass<ActionCamera>(L, "cc.ActionCamera", "cc.ActionInterval", actionCamera);
  bindClass<OrbitCamera>(L, "cc.OrbitCamera", "cc.ActionCamera", orbitCamera);
  bindClass<ActionTween>(L, "cc.ActionTween", "cc.ActionInterval", created<ActionTween>);
  bindClass<ProgressTo>(L, "cc.ProgressTo", "cc.ActionInterval", created<ProgressTo>);
  bindClass<ProgressFromTo>(L, "cc.ProgressFromTo", "cc.ActionInterval", created<ProgressFromTo>);
  bindClass<CardinalSplineTo>(L, "cc.CardinalSplineTo", "cc.ActionInterval", cardinalSplineTo);
  bindClass<CardinalSplineBy>(L, "cc.CardinalSplineBy", "cc.CardinalSplineTo", cardinalSplineBy);
  bindClass<CatmullRomTo>(L, "cc.CatmullRomTo", "cc.CardinalSplineTo", catmullRomTo);
  bindClass<CatmullRomBy>(L, "cc.CatmullRomBy", "cc.CardinalSplineBy", catmullRomBy);

  bindClass<Show>(L, "cc.Show", "cc.ActionInstant", created<Show>);
  bindClass<Hide>(L, "cc.Hide", "cc.ActionInstant", created<Hide>);
  bindClass<ToggleVisibility>(L, "cc.ToggleVisibility", "cc.ActionInstant", created<ToggleVisibility>);
  bindClass<RemoveSelf>(L, "cc.RemoveSelf", "cc.ActionInstant", removeSelf);
  bindClass<FlipX>(L, "cc.FlipX", "cc.ActionInstant", created<FlipX>);
  bindClass<FlipY>(L, "cc.FlipY", "cc.ActionInstant", created<FlipY>);
  bindClass<Place>(L, "cc.Place", "cc.ActionInstant", created<Place>);
  bindClass<CallFunc>(L, "cc.CallFunc", "cc.ActionInstant", callFunc);
  addType(typeOf<CallFunc>, typeid(CallFuncN));
  addType(typeOf<CallFunc>, typeid(LuaCallFunc));

  bindEases(L);
}

}  // namespace engine::script
