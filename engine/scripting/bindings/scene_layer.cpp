// The classes of engine/scene/layer.
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/layer/LayerGradient.h"
#include "engine/scene/layer/LayerMultiplex.h"
#include "engine/scene/layer/MotionStreak.h"
#include "engine/scene/layer/ParallaxNode.h"
#include "engine/scene/layer/ProgressTimer.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/blending.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// This table and the ones below are internal to the file, so the names layer and layerMultiplex
// can be used again for the input tables without a clash at link time. Just the factory stands
// here; the touch, key and accelerometer functions of the same class are added by
// bindSceneLayerInput.
constexpr Row layer[] = {
    st<&Layer::create>("create"),
};
// One script name, create, covers three C++ overloads: no argument, a colour, or a colour with two
// floats. The as casts pick one overload each, because the bare address of an overloaded function
// is ambiguous as a template argument. An overload that is not listed does not become part of the
// row.
constexpr Row layerColor[] = {
    stOver<as<LayerColor*()>(&LayerColor::create), as<LayerColor*(const Color4B&)>(&LayerColor::create),
           as<LayerColor*(const Color4B&, float, float)>(&LayerColor::create)>("create", 1),
    fn<&LayerColor::changeWidth>("changeWidth"),
    fn<&LayerColor::changeHeight>("changeHeight"),
    fn<&LayerColor::changeWidthAndHeight>("changeWidthAndHeight"),
    setBlendFunc<LayerColor>,
};
// The forms of create grow by one argument: nothing, two colours, two colours and a vector. There
// is no form with a single colour. The functions that change the size are not repeated, since
// bindSceneLayer names cc.LayerColor as the base.
constexpr Row layerGradient[] = {
    stOver<as<LayerGradient*()>(&LayerGradient::create),
           as<LayerGradient*(const Color4B&, const Color4B&)>(&LayerGradient::create),
           as<LayerGradient*(const Color4B&, const Color4B&, const Vec2&)>(&LayerGradient::create)>("create", 3),
    fn<&LayerGradient::getStartColor>("getStartColor"),
    fn<&LayerGradient::setStartColor>("setStartColor"),
    fn<&LayerGradient::getEndColor>("getEndColor"),
    fn<&LayerGradient::setEndColor>("setEndColor"),
    fn<&LayerGradient::getStartOpacity>("getStartOpacity"),
    fn<&LayerGradient::setStartOpacity>("setStartOpacity"),
    fn<&LayerGradient::getEndOpacity>("getEndOpacity"),
    fn<&LayerGradient::setEndOpacity>("setEndOpacity"),
    fn<&LayerGradient::getVector>("getVector"),
    fn<&LayerGradient::setVector>("setVector"),
    fn<&LayerGradient::isCompressedInterpolation>("isCompressedInterpolation"),
    fn<&LayerGradient::setCompressedInterpolation>("setCompressedInterpolation"),
};
// No create row stands here: it takes a varying number of layers and is written by hand in the
// table that bindSceneLayerInput adds.
constexpr Row layerMultiplex[] = {
    fn<&LayerMultiplex::addLayer>("addLayer"),
    fn<&LayerMultiplex::switchTo>("switchTo"),
    fn<&LayerMultiplex::switchToAndReleaseMe>("switchToAndReleaseMe"),
};
// Both forms of create take five arguments and differ only in the last, a texture or a string, so
// the argument count cannot tell them apart and the type of the fifth has to.
constexpr Row motionStreak[] = {
    stOver<as<MotionStreak*(float, float, float, const Color3B&, Texture2D*)>(&MotionStreak::create),
           as<MotionStreak*(float, float, float, const Color3B&, const std::string&)>(&MotionStreak::create)>("create",
                                                                                                              5),
    fn<&MotionStreak::reset>("reset"),
    fn<&MotionStreak::tintWithColor>("tintWithColor"),
    fn<&MotionStreak::isFastMode>("isFastMode"),
    fn<&MotionStreak::setFastMode>("setFastMode"),
    fn<&MotionStreak::isStartingPositionInitialized>("isStartingPositionInitialized"),
    fn<&MotionStreak::setStartingPositionInitialized>("setStartingPositionInitialized"),
    fn<&MotionStreak::getTexture>("getTexture"),
    fn<&MotionStreak::setTexture>("setTexture"),
    setBlendFunc<MotionStreak>,
};
// The cast ties addChild to the form with a node, an int and two vectors, so a script has four
// values to pass here.
constexpr Row parallaxNode[] = {
    st<&ParallaxNode::create>("create"),
    fn<as<void(Node*, int, const Vec2&, const Vec2&)>(&ParallaxNode::addChild)>("addChild"),
    fn<&ParallaxNode::removeAllChildrenWithCleanup>("removeAllChildrenWithCleanup"),
};

// The text given to says names setReverseProgress while scripts call setReverseDirection. The two
// strings are independent, so renaming the row leaves that text as it is.
constexpr Row progressTimer[] = {
    st<&ProgressTimer::create>("create"),
    fn<&ProgressTimer::getPercentage>("getPercentage"),
    fn<&ProgressTimer::setPercentage>("setPercentage"),
    fn<&ProgressTimer::getType>("getType"),
    fn<&ProgressTimer::setType>("setType"),
    fn<&ProgressTimer::getSprite>("getSprite"),
    fn<&ProgressTimer::setSprite>("setSprite"),
    fn<&ProgressTimer::isReverseDirection>("isReverseDirection"),
    over<&ProgressTimer::setReverseDirection>("setReverseDirection", 1).says("cc.ProgressTimer:setReverseProgress"),
    fn<&ProgressTimer::getMidpoint>("getMidpoint"),
    fn<&ProgressTimer::setMidpoint>("setMidpoint"),
    fn<&ProgressTimer::getBarChangeRate>("getBarChangeRate"),
    fn<&ProgressTimer::setBarChangeRate>("setBarChangeRate"),
};

}  // namespace

// Bases are given as strings, so the compiler checks neither their spelling nor their order. Each
// base that is bound here comes before the class that names it: cc.Layer, then cc.LayerColor, then
// cc.LayerGradient. Keep to that when adding a class.
void bindSceneLayer(lua_State* L) {
  bindClass<Layer>(L, "cc.Layer", "cc.Node", layer);
  bindClass<LayerColor>(L, "cc.LayerColor", "cc.Layer", layerColor);
  bindClass<LayerGradient>(L, "cc.LayerGradient", "cc.LayerColor", layerGradient);
  bindClass<LayerMultiplex>(L, "cc.LayerMultiplex", "cc.Layer", layerMultiplex);
  bindClass<MotionStreak>(L, "cc.MotionStreak", "cc.Node", motionStreak);
  bindClass<ParallaxNode>(L, "cc.ParallaxNode", "cc.Node", parallaxNode);
  bindClass<ProgressTimer>(L, "cc.ProgressTimer", "cc.Node", progressTimer);
}

}  // namespace engine::script
