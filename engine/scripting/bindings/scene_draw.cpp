// The classes of engine/scene/draw.
#include "engine/scene/draw/DrawNode.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

constexpr Row drawNode[] = {
    fn<&DrawNode::drawLine>("drawLine"),
    over<as<void(const Vec2&, const Vec2&, const Vec2&, const Vec2&, const Color4F&)>(&DrawNode::drawRect),
         as<void(const Vec2&, const Vec2&, const Color4F&)>(&DrawNode::drawRect)>("drawRect", 3),
    over<as<void(const Vec2&, float, float, unsigned, const Color4F&)>(&DrawNode::drawSolidCircle),
         as<void(const Vec2&, float, float, unsigned, float, float, const Color4F&)>(&DrawNode::drawSolidCircle)>(
        "drawSolidCircle", 7),
    fn<&DrawNode::onDrawGLPoint>("onDrawGLPoint"),
    fn<&DrawNode::drawDot>("drawDot"),
    fn<&DrawNode::drawSegment>("drawSegment"),
    fn<&DrawNode::onDraw>("onDraw"),
    over<as<void(const Vec2&, float, float, unsigned, bool, const Color4F&)>(&DrawNode::drawCircle),
         as<void(const Vec2&, float, float, unsigned, bool, float, float, const Color4F&)>(&DrawNode::drawCircle)>(
        "drawCircle", 8),
    fn<&DrawNode::drawQuadBezier>("drawQuadBezier"),
    fn<&DrawNode::onDrawGLLine>("onDrawGLLine"),
    fn<&DrawNode::drawTriangle>("drawTriangle"),
    fn<&DrawNode::clear>("clear"),
    fn<&DrawNode::drawSolidRect>("drawSolidRect"),
    fn<&DrawNode::drawPoint>("drawPoint"),
    fn<&DrawNode::drawCubicBezier>("drawCubicBezier"),
    st<&DrawNode::create>("create"),
};

}  // namespace

void bindSceneDraw(lua_State* L) { bindClass<DrawNode>(L, "cc.DrawNode", "cc.Node", drawNode); }

}  // namespace engine::script
