// Models, their animations and billboards, and the boxes and rays with which they are picked.
#include "engine/3d/Animate3D.h"
#include "engine/3d/AttachNode.h"
#include "engine/3d/BillBoard.h"
#include "engine/3d/Mesh.h"
#include "engine/3d/Skeleton3D.h"
#include "engine/3d/Sprite3D.h"
#include "engine/3d/volumes/Ray.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

template <>
struct TopOf<AABB> {
  using type = AABB;
};
template <>
struct TopOf<OBB> {
  using type = OBB;
};
template <>
struct TopOf<Ray> {
  using type = Ray;
};

namespace {

// ---- Models ----

constexpr Row skeleton3D[] = {
    fn<&Skeleton3D::getBoneCount>("getBoneCount"),
    fn<&Skeleton3D::getRootCount>("getRootCount"),
    fn<&Skeleton3D::updateBoneMatrix>("updateBoneMatrix"),
};

constexpr Row mesh[] = {
    fn<&Mesh::getName>("getName"),
    // Looks
    fn<&Mesh::setVisible>("setVisible"),
    fn<&Mesh::isVisible>("isVisible"),
    over<orNil<as<void(Texture2D*)>(&Mesh::setTexture)>, as<void(const std::string&)>(&Mesh::setTexture)>("setTexture",
                                                                                                          1),
    fn<&Mesh::getTexture>("getTexture"),
    fn<orNil<&Mesh::setGLProgramState>>("setGLProgramState"),
    fn<&Mesh::getGLProgramState>("getGLProgramState"),
    fn<&Mesh::setBlendFunc>("setBlendFunc"),
    fn<&Mesh::getBlendFunc>("getBlendFunc"),
    // What GL knows of it
    fn<&Mesh::getVertexBuffer>("getVertexBuffer"),
    fn<&Mesh::getIndexBuffer>("getIndexBuffer"),
    fn<&Mesh::getIndexCount>("getIndexCount"),
    fn<&Mesh::getIndexFormat>("getIndexFormat"),
    fn<&Mesh::getPrimitiveType>("getPrimitiveType"),
};

constexpr Row sprite3D[] = {
    stOver<as<Sprite3D*(const std::string&, const std::string&)>(&Sprite3D::create),
           as<Sprite3D*(const std::string&)>(&Sprite3D::create)>("create", 1),
    fn<&Sprite3D::initWithFile>("initWithFile"),
    // Meshes
    fn<&Sprite3D::getMesh>("getMesh"),
    fn<&Sprite3D::getMeshByIndex>("getMeshByIndex"),
    fn<&Sprite3D::getMeshByName>("getMeshByName"),
    fn<&Sprite3D::getMeshCount>("getMeshCount"),
    // Looks
    over<orNil<as<void(Texture2D*)>(&Sprite3D::setTexture)>, as<void(const std::string&)>(&Sprite3D::setTexture)>(
        "setTexture", 1),
    quiet<[](Sprite3D& sprite, int source, int destination) {
      sprite.setBlendFunc({unsigned(source), unsigned(destination)});
    }>("setBlendFunc")
        .takes("(source: integer, destination: integer)"),
    fn<&Sprite3D::getBlendFunc>("getBlendFunc"),
    fn<&Sprite3D::setCullFace>("setCullFace"),
    fn<&Sprite3D::setCullFaceEnabled>("setCullFaceEnabled"),
    fn<&Sprite3D::setLightMask>("setLightMask"),
    fn<&Sprite3D::getLightMask>("getLightMask"),
    // Bones
    fn<&Sprite3D::getSkeleton>("getSkeleton"),
    fn<&Sprite3D::getAttachNode>("getAttachNode"),
    fn<&Sprite3D::removeAttachNode>("removeAttachNode"),
    fn<&Sprite3D::removeAllAttachNode>("removeAllAttachNode"),
    // Bounds
    fn<[](Sprite3D& sprite) { return &sprite.getAABB(); }>("getAABB"),
};

using Mode = BillBoard::Mode;
constexpr Mode usualMode = Mode::FACE_CAMERA_POSITION;
constexpr Row billBoard[] = {
    // A number would count as a name: the form with the mode alone comes first.
    stOver<with<as<BillBoard*(Mode)>(&BillBoard::create), usualMode>,
           with<as<BillBoard*(const std::string&, Mode)>(&BillBoard::create), usualMode>,
           with<as<BillBoard*(const std::string&, const Rect&, Mode)>(&BillBoard::create), usualMode>>("create", 0),
    st<&BillBoard::createWithTexture, usualMode>("createWithTexture"),
    fn<&BillBoard::setMode>("setMode"),
    fn<&BillBoard::getMode>("getMode"),
};

// ---- Animations ----

constexpr Row animation3D[] = {
    st<&Animation3D::create, none>("create"),
    fn<&Animation3D::getDuration>("getDuration"),
};

constexpr Row animate3D[] = {
    stOver<needs<as<Animate3D*(Animation3D*, float, float)>(&Animate3D::create)>,
           needs<as<Animate3D*(Animation3D*)>(&Animate3D::create)>>("create", 1),
    st<needs<&Animate3D::createWithFrames, 30>>("createWithFrames"),
    // Speed and weight
    fn<&Animate3D::getSpeed>("getSpeed"),
    fn<&Animate3D::setSpeed>("setSpeed"),
    fn<&Animate3D::getWeight>("getWeight"),
    fn<&Animate3D::setWeight>("setWeight"),
    st<&Animate3D::getTransitionTime>("getTransitionTime"),
};

// ---- Boxes and rays ----

template <auto Field>
constexpr Property field(const char* name) {  // keeps its value when it is given no vector
  return {fn<&FieldOf<Field>::get>(name), quiet<&FieldOf<Field>::set>(name)};
}

constexpr Row aabb[] = {
    over<construct<AABB>, construct<AABB, Vec3, Vec3>>("new", 0).says("cc.AABB:AABB"),
    fn<&AABB::reset>("reset"),
    quiet<&AABB::set>("set"),
    // Questions
    fn<&AABB::isEmpty>("isEmpty"),
    fn<&AABB::getCenter>("getCenter"),
    quiet<[](AABB&, Any) {}>("getCorners").takes("(anything): does nothing, see cc.OBB:getCorners"),
    quiet<&AABB::containPoint>("containPoint"),
    // Changes
    quiet<[](AABB&, Any, std::ptrdiff_t) {}>("updateMinMax").takes("(anything, count): does nothing"),
    quiet<&AABB::transform>("transform"),
};
constexpr Property aabbFields[] = {field<&AABB::_min>("_min"), field<&AABB::_max>("_max")};

std::optional<Owned<OBB>> obbOf(const AABB* box) {
  if (!box) return std::nullopt;
  return construct<OBB>(*box);
}

// The entries of the table beyond the eight corners come back as vectors.
std::vector<Vec3> cornersOf(OBB& box, Table room) {
  if (room.size() == 0) throw ScriptError("Table's len equal 0");
  std::vector<Vec3> corners(std::size_t(std::clamp<std::int64_t>(room.size(), 8, Table::most)));
  box.getCorners(corners.data());
  for (std::size_t i = 8; i < corners.size(); ++i) {
    lua_rawgeti(room.L, room.index, int(i + 1));
    Conv<Vec3>::read(room.L, lua_gettop(room.L), corners[i]);
    lua_pop(room.L, 1);
  }
  return corners;
}

constexpr Row obb[] = {
    over<construct<OBB>, obbOf>("new", 2).says("cc.OBB:OBB"),
    fn<&OBB::reset>("reset"),
    quiet<&OBB::set>("set"),
    quiet<&OBB::transform>("transform"),
    // Questions
    quiet<cornersOf>("getCorners").takes("(room: a list that is not empty) → list of Vec3"),
    quiet<&OBB::containPoint>("containPoint"),
    quiet<needs<[](OBB& box, const OBB* other) { return box.intersects(*other); }>>("intersects"),
};
constexpr Property obbFields[] = {field<&OBB::_center>("_center"), field<&OBB::_xAxis>("_xAxis"),
                                  field<&OBB::_yAxis>("_yAxis"), field<&OBB::_zAxis>("_zAxis"),
                                  field<&OBB::_extents>("_extents")};

constexpr Row ray[] = {
    over<construct<Ray>, construct<Ray, Vec3, Vec3>>("new", 0).says("cc.Ray:Ray"),
    quiet<&Ray::set>("set"),
    quiet<&Ray::transform>("transform"),
    quiet<needs<[](Ray& self, const OBB* box) { return self.intersects(*box); }>>("intersects"),
};
constexpr Property rayFields[] = {field<&Ray::_origin>("_origin"), field<&Ray::_direction>("_direction")};

}  // namespace

void bind3d(lua_State* L) {
  bindClass<Skeleton3D>(L, "cc.Skeleton3D", "cc.Ref", skeleton3D, "3d_");
  bindClass<Mesh>(L, "cc.Mesh", "cc.Ref", mesh, "3d_");
  bindClass<AttachNode>(L, "cc.AttachNode", "cc.Node", {}, "3d_");
  bindClass<Sprite3D>(L, "cc.Sprite3D", "cc.Node", sprite3D, "3d_");
  bindClass<BillBoard>(L, "cc.BillBoard", "cc.Sprite", billBoard, "3d_");
  bindClass<Animation3D>(L, "cc.Animation3D", "cc.Ref", animation3D, "3d_");
  bindClass<Animate3D>(L, "cc.Animate3D", "cc.ActionInterval", animate3D, "3d_");
  bindClass<AABB>(L, "cc.AABB", "", aabb, "3d_");
  addProperties(L, typeOf<AABB>, aabbFields);
  bindClass<OBB>(L, "cc.OBB", "", obb, "3d_");
  addProperties(L, typeOf<OBB>, obbFields);
  bindClass<Ray>(L, "cc.Ray", "", ray, "3d_");
  addProperties(L, typeOf<Ray>, rayFields);
}

}  // namespace engine::script
