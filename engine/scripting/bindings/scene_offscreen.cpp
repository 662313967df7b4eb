// The classes of engine/scene/offscreen.
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/offscreen/Grid3D.h"
#include "engine/scene/offscreen/NodeGrid.h"
#include "engine/scene/offscreen/TiledGrid3D.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

template <class T>
constexpr Row createGrid =
    stOver<as<T*(const Size&, Texture2D*, bool)>(&T::create), as<T*(const Size&)>(&T::create)>("create", 3);

constexpr Row gridBase[] = {
    fn<&GridBase::setGridSize>("setGridSize"),
    fn<&GridBase::afterBlit>("afterBlit"),
    fn<&GridBase::afterDraw>("afterDraw"),
    fn<&GridBase::beforeDraw>("beforeDraw"),
    fn<&GridBase::calculateVertexPoints>("calculateVertexPoints"),
    fn<&GridBase::isTextureFlipped>("isTextureFlipped"),
    fn<&GridBase::getGridSize>("getGridSize"),
    fn<&GridBase::getStep>("getStep"),
    fn<&GridBase::set2DProjection>("set2DProjection"),
    fn<&GridBase::setStep>("setStep"),
    fn<&GridBase::setTextureFlipped>("setTextureFlipped"),
    fn<&GridBase::blit>("blit"),
    fn<&GridBase::setActive>("setActive"),
    fn<&GridBase::getReuseGrid>("getReuseGrid"),
    over<as<bool(const Size&, Texture2D*, bool)>(&GridBase::initWithSize),
         as<bool(const Size&)>(&GridBase::initWithSize)>("initWithSize", 3),
    fn<&GridBase::beforeBlit>("beforeBlit"),
    fn<&GridBase::setReuseGrid>("setReuseGrid"),
    fn<&GridBase::isActive>("isActive"),
    fn<&GridBase::reuse>("reuse"),
    createGrid<GridBase>,
};
constexpr Row grid3D[] = {
    ctor<Grid3D>(),
    fn<&Grid3D::getNeedDepthTestForBlit>("getNeedDepthTestForBlit"),
    fn<&Grid3D::setNeedDepthTestForBlit>("setNeedDepthTestForBlit"),
    createGrid<Grid3D>,
};
constexpr Row tiledGrid3D[] = {
    ctor<TiledGrid3D>(),
    createGrid<TiledGrid3D>,
};
constexpr Row nodeGrid[] = {
    fn<&NodeGrid::setTarget>("setTarget"),
    fn<&NodeGrid::getGrid>("getGrid"),
    fn<&NodeGrid::setGrid>("setGrid"),
    st<&NodeGrid::create>("create"),
};

}  // namespace

void bindSceneOffscreen(lua_State* L) {
  bindClass<GridBase>(L, "cc.GridBase", "cc.Ref", gridBase);
  bindClass<Grid3D>(L, "cc.Grid3D", "cc.GridBase", grid3D);
  bindClass<TiledGrid3D>(L, "cc.TiledGrid3D", "cc.GridBase", tiledGrid3D);
  bindClass<NodeGrid>(L, "cc.NodeGrid", "cc.Node", nodeGrid);
}

}  // namespace engine::script
