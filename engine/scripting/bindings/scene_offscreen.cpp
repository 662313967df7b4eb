// The classes of engine/scene/offscreen.
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/offscreen/ClippingNode.h"
#include "engine/scene/offscreen/ClippingRectangleNode.h"
#include "engine/scene/offscreen/Grid3D.h"
#include "engine/scene/offscreen/NodeGrid.h"
#include "engine/scene/offscreen/RenderTexture.h"
#include "engine/scene/offscreen/TiledGrid3D.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// Builds the create row shared by the grid classes: a size, a texture and a bool, or the size
// alone. The casts ask for T* as the result, so a class used here needs both overloads returning
// its own type; inheriting those of GridBase is not enough.
template <class T>
constexpr Row createGrid =
    stOver<as<T*(const Size&, Texture2D*, bool)>(&T::create), as<T*(const Size&)>(&T::create)>("create", 3);

// initWithSize accepts the same two argument lists as create, but returns a bool and works on an
// existing grid. It can therefore follow the constructor rows of Grid3D and TiledGrid3D, which
// name cc.GridBase as their base. This table has no constructor row itself, so a plain grid comes
// from create.
constexpr Row gridBase[] = {
    createGrid<GridBase>,
    over<as<bool(const Size&, Texture2D*, bool)>(&GridBase::initWithSize),
         as<bool(const Size&)>(&GridBase::initWithSize)>("initWithSize", 3),
    fn<&GridBase::isActive>("isActive"),
    fn<&GridBase::setActive>("setActive"),
    fn<&GridBase::getReuseGrid>("getReuseGrid"),
    fn<&GridBase::setReuseGrid>("setReuseGrid"),
    fn<&GridBase::getGridSize>("getGridSize"),
    fn<&GridBase::setGridSize>("setGridSize"),
    fn<&GridBase::getStep>("getStep"),
    fn<&GridBase::setStep>("setStep"),
    fn<&GridBase::isTextureFlipped>("isTextureFlipped"),
    fn<&GridBase::setTextureFlipped>("setTextureFlipped"),
    fn<&GridBase::beforeDraw>("beforeDraw"),
    fn<&GridBase::afterDraw>("afterDraw"),
    fn<&GridBase::set2DProjection>("set2DProjection"),
    fn<&GridBase::beforeBlit>("beforeBlit"),
    fn<&GridBase::afterBlit>("afterBlit"),
    fn<&GridBase::blit>("blit"),
    fn<&GridBase::reuse>("reuse"),
    fn<&GridBase::calculateVertexPoints>("calculateVertexPoints"),
};
// Offers two ways to a grid: the constructor row, which is given no size, and create, which takes
// one. The depth test switch belongs to this class and not to the shared base.
constexpr Row grid3D[] = {
    ctor<Grid3D>(),
    createGrid<Grid3D>,
    fn<&Grid3D::getNeedDepthTestForBlit>("getNeedDepthTestForBlit"),
    fn<&Grid3D::setNeedDepthTestForBlit>("setNeedDepthTestForBlit"),
};
// Adds nothing but the ways to make one; the remaining functions come from cc.GridBase. Since that
// is its base and not cc.Grid3D, the depth test rows above do not apply to it.
constexpr Row tiledGrid3D[] = {
    ctor<TiledGrid3D>(),
    createGrid<TiledGrid3D>,
};
// orNil marks the two setters whose object may be nil, so a script can take away a target or a
// grid as well as set one.
constexpr Row nodeGrid[] = {
    st<&NodeGrid::create>("create"),
    fn<orNil<&NodeGrid::setTarget>>("setTarget"),
    fn<&NodeGrid::getGrid>("getGrid"),
    fn<orNil<&NodeGrid::setGrid>>("setGrid"),
};
// The same C++ method is bound as end and endToLua because end is a reserved word in Lua:
// texture:end() does not parse, while texture:endToLua() does. create works with just a width and
// a height, but initWithWidthAndHeight wants a pixel format too. beginWithClear takes four floats,
// then optionally one more float, then an int, so the int cannot be given without the fifth float.
// newImage hands its image over as Given, which passes a reference to the script, and flips unless
// told otherwise.
constexpr Row renderTexture[] = {
    ctor<RenderTexture>(),
    stOver<as<RenderTexture*(int, int, Texture2D::PixelFormat)>(&RenderTexture::create),
           as<RenderTexture*(int, int, Texture2D::PixelFormat, unsigned)>(&RenderTexture::create),
           as<RenderTexture*(int, int)>(&RenderTexture::create)>("create", 2),
    over<as<bool(int, int, Texture2D::PixelFormat, unsigned)>(&RenderTexture::initWithWidthAndHeight),
         as<bool(int, int, Texture2D::PixelFormat)>(&RenderTexture::initWithWidthAndHeight)>("initWithWidthAndHeight",
                                                                                             3),

    // ---- Drawing into it ----
    fn<&RenderTexture::begin>("begin"),
    fn<&RenderTexture::end>("end"),
    fn<&RenderTexture::end>("endToLua"),
    over<as<void(float, float, float, float)>(&RenderTexture::beginWithClear),
         as<void(float, float, float, float, float)>(&RenderTexture::beginWithClear),
         as<void(float, float, float, float, float, int)>(&RenderTexture::beginWithClear)>("beginWithClear", 6),
    fn<&RenderTexture::clear>("clear"),
    fn<&RenderTexture::clearDepth>("clearDepth"),
    fn<&RenderTexture::clearStencil>("clearStencil"),

    // ---- Every frame anew ----
    fn<&RenderTexture::isAutoDraw>("isAutoDraw"),
    fn<&RenderTexture::setAutoDraw>("setAutoDraw"),
    fn<&RenderTexture::getClearColor>("getClearColor"),
    fn<&RenderTexture::setClearColor>("setClearColor"),
    fn<&RenderTexture::getClearDepth>("getClearDepth"),
    fn<&RenderTexture::setClearDepth>("setClearDepth"),
    fn<&RenderTexture::getClearStencil>("getClearStencil"),
    fn<&RenderTexture::setClearStencil>("setClearStencil"),
    fn<&RenderTexture::getClearFlags>("getClearFlags").takes("() → ClearFlags"),
    fn<&RenderTexture::setClearFlags>("setClearFlags").takes("(flags: ClearFlags)"),

    // ---- The picture ----
    fn<&RenderTexture::getSprite>("getSprite"),
    fn<&RenderTexture::setSprite>("setSprite"),
    fn<[](RenderTexture& self, bool flip) { return Given<Image>{self.newImage(flip)}; }, true>("newImage"),
    over<with<[](RenderTexture& self, const std::string& a, Image::Format b, bool c, Any) {
           // The trailing Any accepts one more argument and drops it: C++ gets nullptr in that
           // place, whatever the script passed. With the defaults, a name and a format become
           // saveToFile(name, format, true, nullptr). In the second form a name alone becomes
           // saveToFile(name, true, nullptr). The type of the second argument, format or boolean,
           // decides between the forms.
           return self.saveToFile(a, b, c, nullptr);
         },
              true, none>,
         with<[](RenderTexture& self, const std::string& a, bool b, Any) { return self.saveToFile(a, b, nullptr); },
              true, none>>("saveToFile", 1)
        .takes("(name in the writable folder: PNG if it holds '.png' and else JPEG, [withAlpha: boolean = true]) | "
               "(name, ignored: Image::Format, [withAlpha: boolean = true])"),

    // ---- For pictures of a part of a larger scene ----
    fn<&RenderTexture::setKeepMatrix>("setKeepMatrix"),
    fn<&RenderTexture::setVirtualViewport>("setVirtualViewport"),
};
// create works with or without a node to use as stencil; after the form without one, setStencil
// can supply it. That setter also takes nil, unlike the other setters here, which take plain
// values.
constexpr Row clippingNode[] = {
    stOver<as<ClippingNode*(Node*)>(&ClippingNode::create), as<ClippingNode*()>(&ClippingNode::create)>("create", 0),
    fn<&ClippingNode::hasContent>("hasContent"),
    fn<&ClippingNode::getStencil>("getStencil"),
    fn<orNil<&ClippingNode::setStencil>>("setStencil"),
    fn<&ClippingNode::getAlphaThreshold>("getAlphaThreshold"),
    fn<&ClippingNode::setAlphaThreshold>("setAlphaThreshold"),
    fn<&ClippingNode::isInverted>("isInverted"),
    fn<&ClippingNode::setInverted>("setInverted"),
};
// Clips by a Rect instead of a stencil node. For scripts it is no relative of cc.ClippingNode:
// both have cc.Node as their base, so a row added to one table does not reach the other.
constexpr Row clippingRectangleNode[] = {
    stOver<as<ClippingRectangleNode*()>(&ClippingRectangleNode::create),
           as<ClippingRectangleNode*(const Rect&)>(&ClippingRectangleNode::create)>("create", 1),
    fn<&ClippingRectangleNode::getClippingRegion>("getClippingRegion"),
    fn<&ClippingRectangleNode::setClippingRegion>("setClippingRegion"),
    fn<&ClippingRectangleNode::isClippingEnabled>("isClippingEnabled"),
    fn<&ClippingRectangleNode::setClippingEnabled>("setClippingEnabled"),
};

}  // namespace

// cc.GridBase is bound ahead of the two grids that name it as their base. The other four classes
// hang directly below cc.Node, and their order among themselves carries no meaning. NodeGrid is a
// node that holds a grid, not a grid itself, hence its different base.
void bindSceneOffscreen(lua_State* L) {
  bindClass<GridBase>(L, "cc.GridBase", "cc.Ref", gridBase);
  bindClass<Grid3D>(L, "cc.Grid3D", "cc.GridBase", grid3D);
  bindClass<TiledGrid3D>(L, "cc.TiledGrid3D", "cc.GridBase", tiledGrid3D);
  bindClass<NodeGrid>(L, "cc.NodeGrid", "cc.Node", nodeGrid);
  bindClass<RenderTexture>(L, "cc.RenderTexture", "cc.Node", renderTexture);
  bindClass<ClippingNode>(L, "cc.ClippingNode", "cc.Node", clippingNode);
  bindClass<ClippingRectangleNode>(L, "cc.ClippingRectangleNode", "cc.Node", clippingRectangleNode);
}

}  // namespace engine::script
