// The classes of engine/scene/layer.
#include "engine/scene/layer/ProgressTimer.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

constexpr Row progressTimer[] = {
    fn<&ProgressTimer::isReverseDirection>("isReverseDirection"),
    fn<&ProgressTimer::setBarChangeRate>("setBarChangeRate"),
    fn<&ProgressTimer::getPercentage>("getPercentage"),
    fn<&ProgressTimer::setSprite>("setSprite"),
    fn<&ProgressTimer::getType>("getType"),
    fn<&ProgressTimer::getSprite>("getSprite"),
    fn<&ProgressTimer::setMidpoint>("setMidpoint"),
    fn<&ProgressTimer::getBarChangeRate>("getBarChangeRate"),
    over<&ProgressTimer::setReverseDirection>("setReverseDirection", 1).says("cc.ProgressTimer:setReverseProgress"),
    fn<&ProgressTimer::getMidpoint>("getMidpoint"),
    fn<&ProgressTimer::setPercentage>("setPercentage"),
    fn<&ProgressTimer::setType>("setType"),
    st<&ProgressTimer::create>("create"),
};

}  // namespace

void bindSceneLayer(lua_State* L) { bindClass<ProgressTimer>(L, "cc.ProgressTimer", "cc.Node", progressTimer); }

}  // namespace engine::script
