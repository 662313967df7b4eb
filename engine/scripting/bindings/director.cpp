// The classes of engine/director.
#include "engine/director/Director.h"
#include "engine/debug/Console.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/platform/GLView.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/ActionManager.h"
#include "engine/scene/core/Scene.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

constexpr Row director[] = {
    st<&Director::getInstance>("getInstance"),
    fn<&Director::init>("init"),
    fn<&Director::setDefaultValues>("setDefaultValues"),

    // ---- Frames ----
    fn<&Director::mainLoop>("mainLoop"),
    fn<&Director::drawScene>("drawScene"),
    fn<&Director::startAnimation>("startAnimation"),
    fn<&Director::stopAnimation>("stopAnimation"),
    fn<&Director::pause>("pause"),
    fn<&Director::resume>("resume"),
    fn<&Director::isPaused>("isPaused"),
    fn<&Director::end>("endToLua").says("cc.Director:end"),
    fn<&Director::getAnimationInterval>("getAnimationInterval"),
    fn<&Director::setAnimationInterval>("setAnimationInterval"),
    fn<&Director::getDeltaTime>("getDeltaTime"),
    fn<&Director::getTotalFrames>("getTotalFrames"),
    fn<&Director::isNextDeltaTimeZero>("isNextDeltaTimeZero"),
    fn<&Director::setNextDeltaTimeZero>("setNextDeltaTimeZero"),

    // ---- Scenes ----
    fn<&Director::runWithScene>("runWithScene"),
    fn<&Director::pushScene>("pushScene"),
    fn<&Director::replaceScene>("replaceScene"),
    fn<&Director::popScene>("popScene"),
    fn<&Director::popToRootScene>("popToRootScene"),
    fn<&Director::popToSceneStackLevel>("popToSceneStackLevel"),
    fn<&Director::getRunningScene>("getRunningScene"),
    fn<&Director::getReplaceStatue>("getReplaceStatue"),
    fn<&Director::isSendCleanupToScene>("isSendCleanupToScene"),
    fn<&Director::getNotificationNode>("getNotificationNode"),
    fn<orNil<&Director::setNotificationNode>>("setNotificationNode"),

    // ---- Services ----
    fn<&Director::getOpenGLView>("getOpenGLView"),
    fn<&Director::setOpenGLView>("setOpenGLView"),
    fn<&Director::getScheduler>("getScheduler"),
    fn<&Director::setScheduler>("setScheduler"),
    fn<&Director::getActionManager>("getActionManager"),
    fn<&Director::setActionManager>("setActionManager"),
    fn<&Director::getEventDispatcher>("getEventDispatcher"),
    fn<&Director::setEventDispatcher>("setEventDispatcher"),
    fn<&Director::getTextureCache>("getTextureCache"),
    fn<&Director::getConsole>("getConsole"),

    // ---- Sizes ----
    fn<&Director::getWinSize>("getWinSize"),
    fn<&Director::getWinSizeInPixels>("getWinSizeInPixels"),
    fn<&Director::getVisibleSize>("getVisibleSize"),
    fn<&Director::getVisibleOrigin>("getVisibleOrigin"),
    fn<&Director::getContentScaleFactor>("getContentScaleFactor"),
    fn<&Director::setContentScaleFactor>("setContentScaleFactor"),
    fn<&Director::convertToGL>("convertToGL"),
    fn<&Director::convertToUI>("convertToUI"),

    // ---- Projection and GL defaults ----
    fn<&Director::setProjection>("setProjection"),
    fn<&Director::getZEye>("getZEye"),
    fn<&Director::setViewport>("setViewport"),
    fn<&Director::setGLDefaultValues>("setGLDefaultValues"),
    fn<&Director::setAlphaBlending>("setAlphaBlending"),
    fn<&Director::setDepthTest>("setDepthTest"),

    // ---- Matrix stacks ----
    fn<&Director::pushMatrix>("pushMatrix"),
    fn<&Director::popMatrix>("popMatrix"),
    fn<&Director::loadIdentityMatrix>("loadIdentityMatrix"),
    fn<&Director::loadMatrix>("loadMatrix"),
    fn<&Director::multiplyMatrix>("multiplyMatrix"),
    fn<&Director::getMatrix>("getMatrix"),
    fn<&Director::resetMatrixStack>("resetMatrixStack"),

    // ---- Statistics ----
    fn<&Director::isDisplayStats>("isDisplayStats"),
    fn<&Director::setDisplayStats>("setDisplayStats"),
    fn<&Director::getFrameRate>("getFrameRate"),
    fn<&Director::getSecondsPerFrame>("getSecondsPerFrame"),

    // ---- Caches ----
    fn<&Director::purgeCachedData>("purgeCachedData"),
};

}  // namespace

void bindDirector(lua_State* L) { bindClass<Director>(L, "cc.Director", "", director); }

}  // namespace engine::script
