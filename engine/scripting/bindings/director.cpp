// The classes of engine/director.
#include "engine/director/Director.h"
#include "engine/debug/Console.h"
#include "engine/foundation/events/EventDispatcher.h"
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
    fn<&Director::pause>("pause"),
    fn<&Director::setEventDispatcher>("setEventDispatcher"),
    fn<&Director::setContentScaleFactor>("setContentScaleFactor"),
    fn<&Director::getContentScaleFactor>("getContentScaleFactor"),
    fn<&Director::getWinSizeInPixels>("getWinSizeInPixels"),
    fn<&Director::getDeltaTime>("getDeltaTime"),
    fn<&Director::setGLDefaultValues>("setGLDefaultValues"),
    fn<&Director::setActionManager>("setActionManager"),
    fn<&Director::setAlphaBlending>("setAlphaBlending"),
    fn<&Director::popToRootScene>("popToRootScene"),
    fn<&Director::loadMatrix>("loadMatrix"),
    fn<&Director::getNotificationNode>("getNotificationNode"),
    fn<&Director::getWinSize>("getWinSize"),
    fn<&Director::getTextureCache>("getTextureCache"),
    fn<&Director::isSendCleanupToScene>("isSendCleanupToScene"),
    fn<&Director::getVisibleOrigin>("getVisibleOrigin"),
    fn<&Director::mainLoop>("mainLoop"),
    fn<&Director::setDepthTest>("setDepthTest"),
    fn<&Director::getFrameRate>("getFrameRate"),
    fn<&Director::getSecondsPerFrame>("getSecondsPerFrame"),
    fn<&Director::resetMatrixStack>("resetMatrixStack"),
    fn<&Director::convertToUI>("convertToUI"),
    fn<&Director::pushMatrix>("pushMatrix"),
    fn<&Director::setDefaultValues>("setDefaultValues"),
    fn<&Director::init>("init"),
    fn<&Director::setScheduler>("setScheduler"),
    fn<&Director::startAnimation>("startAnimation"),
    fn<&Director::getOpenGLView>("getOpenGLView"),
    fn<&Director::getRunningScene>("getRunningScene"),
    fn<&Director::setViewport>("setViewport"),
    fn<&Director::stopAnimation>("stopAnimation"),
    fn<&Director::popToSceneStackLevel>("popToSceneStackLevel"),
    fn<&Director::resume>("resume"),
    fn<&Director::isNextDeltaTimeZero>("isNextDeltaTimeZero"),
    fn<&Director::end>("endToLua").says("cc.Director:end"),
    fn<&Director::setOpenGLView>("setOpenGLView"),
    fn<&Director::convertToGL>("convertToGL"),
    fn<&Director::purgeCachedData>("purgeCachedData"),
    fn<&Director::getTotalFrames>("getTotalFrames"),
    fn<&Director::runWithScene>("runWithScene"),
    fn<&Director::setNotificationNode>("setNotificationNode"),
    fn<&Director::drawScene>("drawScene"),
    fn<&Director::getMatrix>("getMatrix"),
    fn<&Director::popScene>("popScene"),
    fn<&Director::loadIdentityMatrix>("loadIdentityMatrix"),
    fn<&Director::isDisplayStats>("isDisplayStats"),
    fn<&Director::setProjection>("setProjection"),
    fn<&Director::getConsole>("getConsole"),
    fn<&Director::multiplyMatrix>("multiplyMatrix"),
    fn<&Director::getZEye>("getZEye"),
    fn<&Director::setNextDeltaTimeZero>("setNextDeltaTimeZero"),
    fn<&Director::popMatrix>("popMatrix"),
    fn<&Director::getVisibleSize>("getVisibleSize"),
    fn<&Director::getScheduler>("getScheduler"),
    fn<&Director::pushScene>("pushScene"),
    fn<&Director::getAnimationInterval>("getAnimationInterval"),
    fn<&Director::isPaused>("isPaused"),
    fn<&Director::setDisplayStats>("setDisplayStats"),
    fn<&Director::getEventDispatcher>("getEventDispatcher"),
    fn<&Director::replaceScene>("replaceScene"),
    fn<&Director::getReplaceStatue>("getReplaceStatue"),
    fn<&Director::setAnimationInterval>("setAnimationInterval"),
    fn<&Director::getActionManager>("getActionManager"),
    st<&Director::getInstance>("getInstance"),
};

}  // namespace

void bindDirector(lua_State* L) { bindClass<Director>(L, "cc.Director", "", director); }

}  // namespace engine::script
