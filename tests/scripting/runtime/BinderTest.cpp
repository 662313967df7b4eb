// Runs the cases of binder.lua, each in a state of its own, with the toy classes in place of the engine's.
#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"
#include "tests/scripting/runtime/toys.h"
#include "tests/support/SilentScripts.h"

template <>
struct engine::script::TopOf<toys::Settings> {
  using type = toys::Settings;
};
toys::Settings::~Settings() { engine::script::forget(this); }

namespace {

using namespace engine::script;
using engine::PoolManager, engine::Ref, engine::Value, engine::ValueMapIntKey, engine::ValueVector, engine::Vec2;

struct Probe : Ref {  // calls back, throws, and gives back what it was given
  static Probe* create() { return toys::made<Probe>(); }
  Handler handler;
  void fail(const std::string& why) { throw std::runtime_error(why); }
  void refuse(const std::string& why) { throw ScriptError(why); }
  Value echo(const Value& value) { return value; }
  ValueMapIntKey numbered(const ValueMapIntKey& map) { return map; }
  std::vector<int> integers(const std::vector<int>& list) { return list; }
  std::vector<std::string> texts(const std::vector<std::string>& list) { return list; }
  engine::Vector<toys::Sprite*> sprites(const engine::Vector<toys::Sprite*>& list) { return list; }
  engine::Mat4 matrix(const engine::Mat4& to) { return to; }
  engine::AffineTransform transform(const engine::AffineTransform& to) { return to; }
  engine::Color4B color(const engine::Color4B& to) { return to; }
  toys::Node* hidden(toys::Node* parent) {
    toys::Node* spark = toys::made<toys::Spark>();
    parent->addChild(spark);
    return spark;
  }
  toys::Sprite* asSprite(toys::Node* node) { return dynamic_cast<toys::Sprite*>(node); }
  Ref* asRef(Ref* object) { return object; }
  Given<toys::Node> newNode() { return {new toys::Node}; }
};
struct Unbound : Ref {};
int points = 0;
struct Point {  // a class whose objects scripts can own
  Point(float x, float y) : x(x), y(y) { ++points; }
  ~Point() { --points; }
  float x, y;
};

}  // namespace
template <>
struct engine::script::TopOf<Point> {
  using type = Point;
};

namespace {

// ---- Tables ----

constexpr Row ref[] = {
    fn<&engine::script::release>("release"),
    fn<&engine::script::retain>("retain"),
    fn<&engine::script::getReferenceCount>("getReferenceCount"),
};
constexpr Row node[] = {
    over<as<void(toys::Node*, int)>(&toys::Node::addChild), as<void(toys::Node*, int, int)>(&toys::Node::addChild),
         as<void(toys::Node*, int, const std::string&)>(&toys::Node::addChild),
         as<void(toys::Node*)>(&toys::Node::addChild)>("addChild", 3),
    fn<&toys::Node::removeAllChildren>("removeAllChildren"),
    fn<&toys::Node::removeChildByTag, true>("removeChildByTag"),
    fn<&toys::Node::getChildren>("getChildren"),
    fn<&toys::Node::getChildByTag>("getChildByTag"),
    fn<&toys::Node::getParent>("getParent"),
    fn<&toys::Node::getTag>("getTag"),
    fn<&toys::Node::setTag>("setTag"),
    fn<&toys::Node::getName>("getName"),
    fn<&toys::Node::setName>("setName"),
    fn<&toys::Node::getLocalZOrder>("getLocalZOrder"),
    fn<&toys::Node::setUserObject>("setUserObject"),
    over<as<void(const Vec2&)>(&toys::Node::setPosition), as<void(float, float)>(&toys::Node::setPosition)>(
        "setPosition", 1),
    fn<[](toys::Node& node) { return node.getPosition().x; }>("getPositionX"),
    fn<&toys::Node::getContentSize>("getContentSize"),
    fn<&toys::Node::getBoundingBox>("getBoundingBox"),
    fn<&toys::Node::setVisible>("setVisible"),
    fn<&toys::Node::isVisible>("isVisible"),
    st<&toys::Node::create>("create"),
};
constexpr Row nodeForScripts[] = {
    own<with<[](toys::Node& node, Any, Any) { return std::tuple(node.getPosition().x, node.getPosition().y); }, none,
             none>>("getPosition", "%s function in Node has wrong number of arguments: %d, was expecting %d\n", 0),
    own<&toys::Node::setContentSize,
        [](toys::Node& node, float width, float height) {
          node.setContentSize({width, height});
        }>("setContentSize", wrongCount::ofMethods, 1),
};
constexpr Row sprite[] = {
    fn<&toys::Sprite::setFlippedX>("setFlippedX"),
    fn<&toys::Sprite::isFlippedX>("isFlippedX"),
    stOver<as<toys::Sprite*()>(&toys::Sprite::create), as<toys::Sprite*(const std::string&)>(&toys::Sprite::create)>(
        "create", 2),
};
constexpr Row rotateTo[] = {
    stOver<as<toys::RotateTo*(float, float)>(&toys::RotateTo::create),
           as<toys::RotateTo*(float, float, float)>(&toys::RotateTo::create),
           as<toys::RotateTo*(float, const engine::Vec3&)>(&toys::RotateTo::create)>("create", 2),
};
constexpr Row tintTo[] = {st<&toys::TintTo::create>("create")};
constexpr Row forever[] = {
    fn<&toys::Forever::getInnerAction>("getInnerAction"),
    st<needs<&toys::Forever::create>>("create"),
};
constexpr Row director[] = {
    fn<&toys::Director::end>("endToLua").says("cc.Director:end"),
    st<&toys::Director::getInstance>("getInstance"),
};
constexpr Row key[] = {ctor<toys::Key, toys::Key::Code, bool>()};
constexpr Row settings[] = {
    fn<&toys::Settings::setInteger>("setInteger"),
    fn<&toys::Settings::getInteger, 0>("getInteger"),
    fn<&toys::Settings::flush>("flush"),
    st<&toys::Settings::destroyInstance>("destroyInstance"),
    st<&toys::Settings::getInstance>("getInstance"),
};

constexpr Row probe[] = {
    fn<&Probe::fail>("fail"),
    fn<&Probe::refuse>("refuse"),
    fn<&Probe::echo>("echo"),
    fn<&Probe::numbered>("numbered"),
    fn<&Probe::integers>("integers"),
    fn<&Probe::texts>("texts"),
    fn<&Probe::sprites>("sprites"),
    fn<&Probe::matrix>("matrix"),
    fn<&Probe::transform>("transform"),
    fn<&Probe::color>("color"),
    fn<needs<&Probe::hidden>>("hidden"),
    fn<&Probe::asSprite>("asSprite"),
    fn<&Probe::asRef>("asRef"),
    fn<&Probe::newNode>("newNode"),
    fn<[](Probe&) -> Ref* { return toys::Director::getInstance(); }>("directorAsRef"),
    fn<[](Probe&, Unbound* none) { return none ? none : toys::made<Unbound>(); }>("unbound"),
    fn<[](Probe&, short a, unsigned b, unsigned char c, long d) { return std::tuple(a, b, c, d); }>("numbers"),
    over<with<[](Probe&, int a, Vec2 b, std::string c) { return a + b.x + float(c.size()); }, Vec2{5, 0}, none>,
         [](Probe&, const char* a) { return std::string(a) + "!"; }>("either", 7),
    own<[](Probe& probe, Handler handler) { probe.handler = handler; }>("registerScriptHandler", 1),
    own<[](Probe& probe) { probe.handler = {}; }>("unregisterScriptHandler", 0),
    fn<[](Probe& probe, int number) { return probe.handler(number, &probe, std::string("text")); }>("fire"),
    own<[](Rest rest) {
      ValueVector kinds;
      for (int i = rest.first; i <= rest.last; ++i) kinds.push_back(Value(luaL_typename(rest.L, i)));
      return kinds;
    }>("kinds", 0),
    own<[](Rest, int) {}>("unused", "create wrong number of arguments: %d, was expecting %d\n", 0),
    own<[](Probe&, bool some) { return some ? std::optional(1) : std::nullopt; }>("perhaps", 1),
    told<[](Probe&, int, toys::Sprite*) {}>("told"),
    st<&Probe::create>("create"),
};
double sum(double a, double b) { return a + b; }
constexpr Row plainRows[] = {told<sum>("add")};
constexpr Row utils[] = {own<sum>("add", 2)};
constexpr Row globals[] = {own<[](double a) { return 2 * a; }>("global", 1)};
constexpr Row probeAgain[] = {before<[](Probe&, double only) { return 2 * only; }>("texts")};
constexpr Row point[] = {
    ctor<Point, float, float>(),
    fn<[](Point& point) { return point.x; }>("getX"),
    st<[] { return new Point(3, 4); }>("create"),
};
constexpr Property pointProperties[] = {
    var<&Point::x>("x"),
    var<&Point::y>("y"),
    computed<[](Point& point) { return point.x + point.y; }>("sum"),
};

// ---- The state of a case ----

struct Reporter : support::SilentScripts {  // tells the binder of ended objects, and does no more
  void removeScriptObject(Ref* object) override { ended(*object); }
  void forgetObject(void* object) override { forget(object); }
};

void endFrame() { PoolManager::getInstance()->getCurrentPool()->clear(); }
int endFrameFromScript(lua_State*) {
  endFrame();
  return 0;
}
int pointCount(lua_State* L) {
  lua_pushinteger(L, points);
  return 1;
}

class BinderTest : public testing::Test {
 protected:
  BinderTest() {
    engine::setLogReceiver([this](const char* line) { logged = line; });
    engine::ScriptEngineManager::getInstance()->setScriptEngine(new Reporter);
  }
  ~BinderTest() override {
    engine::ScriptEngineManager::destroyInstance();
    engine::setLogReceiver(nullptr);
  }

  lua_State* start() {
    lua_State* L = luaL_newstate();
    luaL_openlibs(L);
    attach(L);
    bindClass<Ref>(L, "cc.Ref", "", ref);
    bindClass<toys::Node>(L, "cc.Node", "cc.Ref", node);
    addRows(L, typeOf<toys::Node>, nodeForScripts);
    bindClass<toys::Sprite>(L, "cc.Sprite", "cc.Node", sprite);
    bindClass<toys::Action>(L, "cc.Action", "cc.Ref", {});
    bindClass<toys::RotateTo>(L, "cc.RotateTo", "cc.Action", rotateTo);
    bindClass<toys::TintTo>(L, "cc.TintTo", "cc.Action", tintTo);
    bindClass<toys::Forever>(L, "cc.Forever", "cc.Action", forever);
    bindClass<toys::Director>(L, "cc.Director", "", director);
    bindClass<toys::Key>(L, "cc.Key", "cc.Ref", key);
    bindClass<toys::Settings>(L, "cc.Settings", "", settings);
    bindClass<Probe>(L, "cc.Probe", "cc.Ref", probe);
    addRows(L, typeOf<Probe>, probeAgain);
    addRows(L, typeOf<Unbound>, probeAgain);  // a class that is not there is passed over
    bindClass<Point>(L, "Point", "", point);
    addProperties(L, typeOf<Point>, pointProperties);
    bindPlain(L, "plain", plainRows);
    bindTable(L, "cc.utils", utils);
    bindPlain(L, "", globals);

    lua_register(L, "endFrame", endFrameFromScript);
    lua_register(L, "pointCount", pointCount);
    lua_pushlightuserdata(L, this);
    lua_pushcclosure(L, lastLog, 1);
    lua_setglobal(L, "lastLog");
    return L;
  }

 private:
  static int lastLog(lua_State* L) {
    auto& logged = static_cast<BinderTest*>(lua_touserdata(L, lua_upvalueindex(1)))->logged;
    lua_pushlstring(L, logged.data(), logged.empty() ? 0 : logged.size() - 1);
    logged.clear();
    return 1;
  }
  std::string logged;
};

TEST_F(BinderTest, TheCasesOfItsScriptPass) {
  for (size_t i = 1, size = 1; i <= size; ++i) {
    lua_State* L = start();
    ASSERT_EQ(0, luaL_dofile(L, TEST_DATA "/scripting/binder.lua")) << lua_tostring(L, -1);
    lua_getglobal(L, "cases");
    size = lua_objlen(L, -1);
    lua_rawgeti(L, -1, int(i));
    lua_getfield(L, -1, "name");
    lua_getfield(L, -2, "run");
    const int top = lua_gettop(L) - 1;
    EXPECT_EQ(0, lua_pcall(L, 0, 0, 0)) << lua_tostring(L, top) << "\n    " << lua_tostring(L, -1);
    EXPECT_EQ(top, lua_gettop(L)) << "the stack after " << lua_tostring(L, top);
    endFrame();
    detach();
    lua_close(L);
  }
}

}  // namespace
