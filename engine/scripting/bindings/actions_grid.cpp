// The grid effects of engine/actions.
#include "engine/actions/TileGridEffects.h"
#include "engine/actions/VertexGridEffects.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// The one-row table for a class whose other script methods come from its parents' tables. There is
// one array per T, made where bindGridActions names it. The bare address of T::create is the
// template argument, so create must be a single function; an overloaded one would be ambiguous
// here and needs its signature spelled out, as in the table of ParticleSystemQuad.
template <class T>
constexpr Row created[] = {st<&T::create>("create")};

// Effects with an amplitude; those with a place, too.
template <class T>
constexpr Row swinging[] = {
    fn<&T::getAmplitudeRate>("getAmplitudeRate"),
    fn<&T::setAmplitude>("setAmplitude"),
    fn<&T::setAmplitudeRate>("setAmplitudeRate"),
    fn<&T::getAmplitude>("getAmplitude"),
    st<&T::create>("create"),
};
// Kept apart from swinging because Lens3D has a place but no amplitude rows. It goes on with
// addRows as a second table, after bindClass has bound the class with its first.
template <class T>
constexpr Row placed[] = {
    fn<&T::setPosition>("setPosition"),
    fn<&T::getPosition>("getPosition"),
};

// No create stands here or in gridOf, so a script gets these methods through the concrete effects
// bound below them.
constexpr Row gridAction[] = {
    fn<&GridAction::getGrid>("getGrid"),
    fn<&GridAction::reverse>("reverse"),
};
template <class T>
constexpr Row gridOf[] = {fn<&T::getGrid>("getGrid")};
constexpr Row pageTurn3D[] = {
    st<&PageTurn3D::create>("create"),
    fn<&PageTurn3D::getGrid>("getGrid"),
};
// FadeOutUpTiles names transformTile again for its own class; testFunc, turnOnTile and turnOffTile
// stay in the table of its parent, FadeOutTRTiles.
constexpr Row fadeOutUpTiles[] = {
    st<&FadeOutUpTiles::create>("create"),
    fn<&FadeOutUpTiles::transformTile>("transformTile"),
};
constexpr Row lens3D[] = {
    st<&Lens3D::create>("create"),
    fn<&Lens3D::getLensEffect>("getLensEffect"),
    fn<&Lens3D::setLensEffect>("setLensEffect"),
    fn<&Lens3D::setConcave>("setConcave"),
};
constexpr Row shuffleTiles[] = {
    st<&ShuffleTiles::create>("create"),
    fn<&ShuffleTiles::getDelta>("getDelta"),
};
constexpr Row turnOffTiles[] = {
    stOver<with<&TurnOffTiles::create, 0>>("create", 2),
    fn<&TurnOffTiles::turnOnTile>("turnOnTile"),
    fn<&TurnOffTiles::turnOffTile>("turnOffTile"),
};
constexpr Row fadeOutTRTiles[] = {
    st<&FadeOutTRTiles::create>("create"),
    fn<&FadeOutTRTiles::testFunc>("testFunc"),
    fn<&FadeOutTRTiles::transformTile>("transformTile"),
    fn<&FadeOutTRTiles::turnOnTile>("turnOnTile"),
    fn<&FadeOutTRTiles::turnOffTile>("turnOffTile"),
};

}  // namespace

// Parents are bound before their children, since a child names its parent by its script name.
// cc.ActionInstant and cc.ActionInterval have to be there already; bindings.cpp runs bindActions
// just before this function.
void bindGridActions(lua_State* L) {
  bindClass<StopGrid>(L, "cc.StopGrid", "cc.ActionInstant", created<StopGrid>);
  bindClass<ReuseGrid>(L, "cc.ReuseGrid", "cc.ActionInstant", created<ReuseGrid>);
  bindClass<GridAction>(L, "cc.GridAction", "cc.ActionInterval", gridAction);
  bindClass<Grid3DAction>(L, "cc.Grid3DAction", "cc.GridAction", gridOf<Grid3DAction>);
  bindClass<TiledGrid3DAction>(L, "cc.TiledGrid3DAction", "cc.GridAction", gridOf<TiledGrid3DAction>);

  bindClass<Waves3D>(L, "cc.Waves3D", "cc.Grid3DAction", swinging<Waves3D>);
  bindClass<FlipX3D>(L, "cc.FlipX3D", "cc.Grid3DAction", created<FlipX3D>);
  // The parent is cc.FlipX3D and not cc.Grid3DAction, so this line must stay below that of
  // FlipX3D.
  bindClass<FlipY3D>(L, "cc.FlipY3D", "cc.FlipX3D", created<FlipY3D>);
  bindClass<Lens3D>(L, "cc.Lens3D", "cc.Grid3DAction", lens3D);
  // The class has to be bound with its own table first; this adds setPosition and getPosition to
  // it.
  addRows(L, typeOf<Lens3D>, placed<Lens3D>);
  bindClass<Ripple3D>(L, "cc.Ripple3D", "cc.Grid3DAction", swinging<Ripple3D>);
  addRows(L, typeOf<Ripple3D>, placed<Ripple3D>);
  bindClass<Shaky3D>(L, "cc.Shaky3D", "cc.Grid3DAction", created<Shaky3D>);
  bindClass<Liquid>(L, "cc.Liquid", "cc.Grid3DAction", swinging<Liquid>);
  bindClass<Waves>(L, "cc.Waves", "cc.Grid3DAction", swinging<Waves>);
  bindClass<Twirl>(L, "cc.Twirl", "cc.Grid3DAction", swinging<Twirl>);
  addRows(L, typeOf<Twirl>, placed<Twirl>);
  bindClass<PageTurn3D>(L, "cc.PageTurn3D", "cc.Grid3DAction", pageTurn3D);

  bindClass<ShakyTiles3D>(L, "cc.ShakyTiles3D", "cc.TiledGrid3DAction", created<ShakyTiles3D>);
  bindClass<ShatteredTiles3D>(L, "cc.ShatteredTiles3D", "cc.TiledGrid3DAction", created<ShatteredTiles3D>);
  bindClass<ShuffleTiles>(L, "cc.ShuffleTiles", "cc.TiledGrid3DAction", shuffleTiles);
  bindClass<FadeOutTRTiles>(L, "cc.FadeOutTRTiles", "cc.TiledGrid3DAction", fadeOutTRTiles);
  bindClass<FadeOutBLTiles>(L, "cc.FadeOutBLTiles", "cc.FadeOutTRTiles", created<FadeOutBLTiles>);
  bindClass<FadeOutUpTiles>(L, "cc.FadeOutUpTiles", "cc.FadeOutTRTiles", fadeOutUpTiles);
  // The longest chain here: FadeOutDownTiles, FadeOutUpTiles, FadeOutTRTiles, TiledGrid3DAction,
  // GridAction. Moving one of these lines above its parent's breaks the order.
  bindClass<FadeOutDownTiles>(L, "cc.FadeOutDownTiles", "cc.FadeOutUpTiles", created<FadeOutDownTiles>);
  bindClass<TurnOffTiles>(L, "cc.TurnOffTiles", "cc.TiledGrid3DAction", turnOffTiles);
  bindClass<WavesTiles3D>(L, "cc.WavesTiles3D", "cc.TiledGrid3DAction", swinging<WavesTiles3D>);
  bindClass<JumpTiles3D>(L, "cc.JumpTiles3D", "cc.TiledGrid3DAction", swinging<JumpTiles3D>);
  bindClass<SplitRows>(L, "cc.SplitRows", "cc.TiledGrid3DAction", created<SplitRows>);
  bindClass<SplitCols>(L, "cc.SplitCols", "cc.TiledGrid3DAction", created<SplitCols>);
}

}  // namespace engine::script
