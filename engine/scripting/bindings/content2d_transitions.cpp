// The classes of engine/content2d/transitions.
#include "engine/content2d/transitions/GridTransitions.h"
#include "engine/content2d/transitions/MovingTransitions.h"
#include "engine/content2d/transitions/PictureTransitions.h"
#include "engine/scene/core/ActionInterval.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

// No object reaches scripts as this type: they hold the transitions that have it as their second base.
template <>
struct engine::script::TopOf<engine::TransitionEaseScene> {
  using type = TransitionEaseScene;
};

namespace engine::script {

namespace {

template <class T>
constexpr Row created[] = {st<&T::create>("create")};
template <class T>
constexpr Row turned[] = {
    stOver<as<T*(float, Scene*)>(&T::create), as<T*(float, Scene*, int)>(&T::create)>("create", 3)
        .takes("(duration: number, scene: cc.Scene, [orientation: TransitionOrientation])"),
};
template <class T>
constexpr Row moved[] = {
    fn<&T::action>("action"),
    st<&T::create>("create"),
};
template <class T>
constexpr Row eased[] = {
    fn<&T::easeActionWithAction>("easeActionWithAction"),
    st<&T::create>("create"),
};
template <class T>
constexpr Row movedAndEased[] = {
    fn<&T::action>("action"),
    fn<&T::easeActionWithAction>("easeActionWithAction"),
    st<&T::create>("create"),
};

constexpr Row transitionEaseScene[] = {
    fn<&TransitionEaseScene::easeActionWithAction>("easeActionWithAction"),
};
constexpr Row transitionScene[] = {
    st<&TransitionScene::create>("create"),
    fn<&TransitionScene::finish>("finish"),
    fn<&TransitionScene::hideOutShowIn>("hideOutShowIn"),
};
constexpr Row transitionFade[] = {
    stOver<with<&TransitionFade::create, none>>("create", 3),
};
constexpr Row transitionFadeTR[] = {
    st<&TransitionFadeTR::create>("create"),
    fn<&TransitionFadeTR::actionWithSize>("actionWithSize"),
    fn<&TransitionFadeTR::easeActionWithAction>("easeActionWithAction"),
};
constexpr Row transitionPageTurn[] = {
    st<&TransitionPageTurn::create>("create"),
    fn<&TransitionPageTurn::initWithDuration>("initWithDuration"),
    fn<&TransitionPageTurn::actionWithSize>("actionWithSize"),
};

}  // namespace

void bindContent2dTransitions(lua_State* L) {
  bindClass<TransitionEaseScene>(L, "cc.TransitionEaseScene", "", transitionEaseScene);
  bindClass<TransitionScene>(L, "cc.TransitionScene", "cc.Scene", transitionScene);
  bindClass<TransitionSceneOriented>(L, "cc.TransitionSceneOriented", "cc.TransitionScene",
                                     created<TransitionSceneOriented>);

  bindClass<TransitionRotoZoom>(L, "cc.TransitionRotoZoom", "cc.TransitionScene", created<TransitionRotoZoom>);
  bindClass<TransitionJumpZoom>(L, "cc.TransitionJumpZoom", "cc.TransitionScene", created<TransitionJumpZoom>);
  bindClass<TransitionMoveInL>(L, "cc.TransitionMoveInL", "cc.TransitionScene", movedAndEased<TransitionMoveInL>);
  bindClass<TransitionMoveInR>(L, "cc.TransitionMoveInR", "cc.TransitionMoveInL", created<TransitionMoveInR>);
  bindClass<TransitionMoveInT>(L, "cc.TransitionMoveInT", "cc.TransitionMoveInL", created<TransitionMoveInT>);
  bindClass<TransitionMoveInB>(L, "cc.TransitionMoveInB", "cc.TransitionMoveInL", created<TransitionMoveInB>);
  bindClass<TransitionSlideInL>(L, "cc.TransitionSlideInL", "cc.TransitionScene", movedAndEased<TransitionSlideInL>);
  bindClass<TransitionSlideInR>(L, "cc.TransitionSlideInR", "cc.TransitionSlideInL", moved<TransitionSlideInR>);
  bindClass<TransitionSlideInB>(L, "cc.TransitionSlideInB", "cc.TransitionSlideInL", moved<TransitionSlideInB>);
  bindClass<TransitionSlideInT>(L, "cc.TransitionSlideInT", "cc.TransitionSlideInL", moved<TransitionSlideInT>);
  bindClass<TransitionShrinkGrow>(L, "cc.TransitionShrinkGrow", "cc.TransitionScene", eased<TransitionShrinkGrow>);
  bindClass<TransitionFlipX>(L, "cc.TransitionFlipX", "cc.TransitionSceneOriented", turned<TransitionFlipX>);
  bindClass<TransitionFlipY>(L, "cc.TransitionFlipY", "cc.TransitionSceneOriented", turned<TransitionFlipY>);
  bindClass<TransitionFlipAngular>(L, "cc.TransitionFlipAngular", "cc.TransitionSceneOriented",
                                   turned<TransitionFlipAngular>);
  bindClass<TransitionZoomFlipX>(L, "cc.TransitionZoomFlipX", "cc.TransitionSceneOriented",
                                 turned<TransitionZoomFlipX>);
  bindClass<TransitionZoomFlipY>(L, "cc.TransitionZoomFlipY", "cc.TransitionSceneOriented",
                                 turned<TransitionZoomFlipY>);
  bindClass<TransitionZoomFlipAngular>(L, "cc.TransitionZoomFlipAngular", "cc.TransitionSceneOriented",
                                       turned<TransitionZoomFlipAngular>);
  bindClass<TransitionFade>(L, "cc.TransitionFade", "cc.TransitionScene", transitionFade);
  bindClass<TransitionCrossFade>(L, "cc.TransitionCrossFade", "cc.TransitionScene", created<TransitionCrossFade>);
  bindClass<TransitionTurnOffTiles>(L, "cc.TransitionTurnOffTiles", "cc.TransitionScene",
                                    eased<TransitionTurnOffTiles>);
  bindClass<TransitionSplitCols>(L, "cc.TransitionSplitCols", "cc.TransitionScene", movedAndEased<TransitionSplitCols>);
  bindClass<TransitionSplitRows>(L, "cc.TransitionSplitRows", "cc.TransitionSplitCols", created<TransitionSplitRows>);
  bindClass<TransitionFadeTR>(L, "cc.TransitionFadeTR", "cc.TransitionScene", transitionFadeTR);
  bindClass<TransitionFadeBL>(L, "cc.TransitionFadeBL", "cc.TransitionFadeTR", created<TransitionFadeBL>);
  bindClass<TransitionFadeUp>(L, "cc.TransitionFadeUp", "cc.TransitionFadeTR", created<TransitionFadeUp>);
  bindClass<TransitionFadeDown>(L, "cc.TransitionFadeDown", "cc.TransitionFadeTR", created<TransitionFadeDown>);
  bindClass<TransitionPageTurn>(L, "cc.TransitionPageTurn", "cc.TransitionScene", transitionPageTurn);
  bindClass<TransitionProgress>(L, "cc.TransitionProgress", "cc.TransitionScene", created<TransitionProgress>);
  bindClass<TransitionProgressRadialCCW>(L, "cc.TransitionProgressRadialCCW", "cc.TransitionProgress",
                                         created<TransitionProgressRadialCCW>);
  bindClass<TransitionProgressRadialCW>(L, "cc.TransitionProgressRadialCW", "cc.TransitionProgress",
                                        created<TransitionProgressRadialCW>);
  bindClass<TransitionProgressHorizontal>(L, "cc.TransitionProgressHorizontal", "cc.TransitionProgress",
                                          created<TransitionProgressHorizontal>);
  bindClass<TransitionProgressVertical>(L, "cc.TransitionProgressVertical", "cc.TransitionProgress",
                                        created<TransitionProgressVertical>);
  bindClass<TransitionProgressInOut>(L, "cc.TransitionProgressInOut", "cc.TransitionProgress",
                                     created<TransitionProgressInOut>);
  bindClass<TransitionProgressOutIn>(L, "cc.TransitionProgressOutIn", "cc.TransitionProgress",
                                     created<TransitionProgressOutIn>);
}

}  // namespace engine::script
