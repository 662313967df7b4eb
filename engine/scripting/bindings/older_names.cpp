// Other names for what scripts can do with tables and strings, which games use too: values made by calling a class,
// lists and texts as objects, the matrix stack, and functions that take such a list in place of a table.
#include <algorithm>

#include "engine/actions/CompositeActions.h"
#include "engine/director/kmGL.h"
#include "engine/legacy/ValueBox.h"
#include "engine/legacy/__String.h"
#include "engine/scene/layer/LayerMultiplex.h"
#include "engine/scene/sprite/Animation.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scripting/bindings/arrays.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// A tag with no content. It gives bindClass a type to attach CCPoint, CCSize or CCRect to, apart
// from Vec2, Size and Rect themselves, while the functions in those tables return plain T.
template <class T>
struct Made {};  // the class table CCPoint, CCSize or CCRect, which has no objects

}  // namespace
// The tag derives from nothing, so it is its own topmost type. This stands between the two unnamed
// namespaces because a specialization must be declared in a namespace that encloses its template.
template <class T>
struct TopOf<Made<T>> {
  using type = Made<T>;
};

// Turns a list of boxed texts, numbers and truth values into plain values. Elements of other
// classes, nested lists among them, are left out without a gap, so a text, a sprite and a 3 give
// two values and the 3 moves from index 2 to 1. A null list gives an empty vector.
ValueVector toValues(const __Array* array) {
  ValueVector values;
  for (std::ptrdiff_t i = 0; array && i < array->count(); ++i) {
    const Ref* element = array->objectAtIndex(i);
    // The text is read as a C string, so it ends at its first zero byte. Wrapping it in
    // std::string makes the value own a copy instead of pointing into the list's element.
    if (auto* text = dynamic_cast<const __String*>(element)) values.emplace_back(std::string(text->getCString()));
    if (auto* number = dynamic_cast<const __Double*>(element)) values.emplace_back(number->getValue());
    if (auto* number = dynamic_cast<const __Float*>(element)) values.emplace_back(number->getValue());
    if (auto* number = dynamic_cast<const __Integer*>(element)) values.emplace_back(number->getValue());
    if (auto* truth = dynamic_cast<const __Bool*>(element)) values.emplace_back(truth->getValue());
  }
  return values;
}

namespace {

// ---- Values: CCPoint(3, 4), CCPoint:new(3, 4), or without numbers ----

template <class T, class... Numbers>
T make(Numbers... numbers) {
  // With an empty pack this is T(), the default value; with two floats for Vec2 it is Vec2(x, y).
  return T(numbers...);
}
// Three names, each given twice: once without numbers and once with the number types of the pack.
// CCPoint and CCSize use two floats, CCRect four. The name .call serves CCPoint(3, 4), and
// says("new") lets it and new_local go by the name new in messages.
template <class T, class... Numbers>
constexpr Row constructors[] = {
    told<&make<T>>("new"),
    before<&make<T, Numbers...>>("new"),
    told<&make<T>>("new_local").says("new"),
    before<&make<T, Numbers...>>("new_local"),
    told<&make<T>>(".call").says("new"),
    before<&make<T, Numbers...>>(".call"),
};

// ---- Lists ----

// Without `release` the script gets the list's reference, and releases it itself.
void remove(__Array& self, std::ptrdiff_t index, bool release) {
  // The element has to be fetched before it is removed, because afterwards the index belongs to
  // another element or to none.
  Ref* object = self.objectAtIndex(index);
  self.removeObjectAtIndex(index, release);
  // With release false the list drops the element but not its reference, and give hands that
  // reference to the script. With release true there is nothing left to hand over, and a null
  // element is passed by.
  if (object && !release) give(*object);
}

// The true after a function stands in for a release argument that the script leaves out, so
// removing without it releases. The result of indexOfObject is made unsigned: an answer of -1
// reaches the script as 4294967295.
constexpr Row array[] = {
    told<&__Array::create>("create"),
    told<&__Array::createWithObject>("createWithObject"),
    told<&__Array::createWithArray>("createWithArray"),
    told<&__Array::createWithCapacity>("createWithCapacity"),
    told<&__Array::createWithContentsOfFile>("createWithContentsOfFile"),
    told<&__Array::count>("count"),
    told<&__Array::capacity>("capacity"),
    told<[](__Array& self, Ref* object) { return unsigned(self.indexOfObject(object)); }>("indexOfObject"),
    told<[](__Array& self, unsigned index) { return self.objectAtIndex(index); }>("objectAtIndex"),
    told<&__Array::lastObject>("lastObject"),
    told<&__Array::randomObject>("randomObject"),
    told<&__Array::isEqualToArray>("isEqualToArray"),
    told<&__Array::containsObject>("containsObject"),
    told<&__Array::addObject>("addObject"),
    told<&__Array::addObjectsFromArray>("addObjectsFromArray"),
    told<[](__Array& self, Ref* object, unsigned index) { self.insertObject(object, index); }>("insertObject"),
    told<[](__Array& self, bool release) { remove(self, self.count() - 1, release); }, true>("removeLastObject"),
    told<[](__Array& self, Ref* object, bool release) { remove(self, self.indexOfObject(object), release); }, true>(
        "removeObject"),
    told<[](__Array& self, unsigned index, bool release) { remove(self, index, release); }, true>(
        "removeObjectAtIndex"),
    told<&__Array::removeObjectsInArray>("removeObjectsInArray"),
    told<&__Array::removeAllObjects>("removeAllObjects"),
    told<&__Array::fastRemoveObject>("fastRemoveObject"),
    told<[](__Array& self, unsigned index) { self.fastRemoveObjectAtIndex(index); }>("fastRemoveObjectAtIndex"),
    told<&__Array::exchangeObject>("exchangeObject"),
    told<[](__Array& self, unsigned first, unsigned second) { self.exchangeObjectAtIndex(first, second); }>(
        "exchangeObjectAtIndex"),
    told<&__Array::reverseObjects>("reverseObjects"),
    told<&__Array::reduceMemoryFootprint>("reduceMemoryFootprint"),
    told<[](__Array& self, unsigned index, Ref* object, bool release) {
      self.replaceObjectAtIndex(index, object, release);
    },
         true>("replaceObjectAtIndex"),
};

// ---- Texts ----

constexpr Row string[] = {
    told<&__String::intValue>("intValue"),
    told<&__String::uintValue>("uintValue"),
    told<&__String::floatValue>("floatValue"),
    told<&__String::doubleValue>("doubleValue"),
    told<&__String::boolValue>("boolValue"),
    told<&__String::getCString>("getCString"),
    told<&__String::length>("length"),
    told<&__String::compare>("compare"),
    told<&__String::isEqual>("isEqual"),
    told<&__String::create>("create"),
    told<[](const std::string& bytes, unsigned length) {
      // The length is capped by the bytes there are, so asking for 10 of a text of 4 bytes takes
      // 4. The text comes as std::string and not as a C string, so zero bytes within it count as
      // data.
      const auto* first = reinterpret_cast<const unsigned char*>(bytes.data());
      return __String::createWithData(first, std::min<std::size_t>(length, bytes.size()));
    }>("createWithData"),
    told<&__String::createWithContentsOfFile>("createWithContentsOfFile"),
};

// ---- The matrix that a draw handler draws with ----

constexpr Row matrixStack[] = {
    told<[] { kmGLPushMatrix(); }>("kmGLPushMatrix"),
    told<[](float x, float y, float z) { kmGLTranslatef(x, y, z); }>("kmGLTranslatef")
        .takes("(x: number, y: number, z: number)"),
    told<[] { kmGLPopMatrix(); }>("kmGLPopMatrix"),
    told<[](const Table& table) {  // the elements column by column; those of the identity where it ends early
      // Starts as the identity, which is what keeps the elements that a short table does not
      // reach.
      Mat4 matrix;
      // A table of 4 fills just the first column, and one of 20 is read up to its 16th element.
      for (int i = 0; i < std::min<std::int64_t>(table.size(), std::size(matrix.m)); ++i) {
        // Lua lists count from 1 and the array from 0, so element 13 of the table goes to m[12].
        lua_pushinteger(table.L, i + 1);
        // This replaces the key on the stack by the value. The index of the table must count from
        // the bottom of the stack, because the pushed key would shift one counted from the top.
        lua_gettable(table.L, table.index);
        // Lua also accepts a text that reads as a number here. Anything else, a hole in the list
        // included, ends the call before kmGLLoadMatrix, so the current matrix is never replaced
        // by a half-read one.
        if (!lua_isnumber(table.L, -1)) throw WrongArgument{1};
        matrix.m[i] = float(lua_tonumber(table.L, -1));
        lua_pop(table.L, 1);
      }
      kmGLLoadMatrix(matrix);
    }>("kmGLLoadMatrix")
        .takes("(matrix: Mat4)"),
};

// ---- Lists where other functions take tables ----

constexpr Row animation[] = {
    before<
        needs<[](const __Array* frames) { return Animation::createWithSpriteFrames(elements<SpriteFrame>(frames)); }>,
        needs<[](const __Array* frames, float delay) {
          // A form of its own for the delay, so that a call without one leaves the choice of delay
          // to the engine's function.
          return Animation::createWithSpriteFrames(elements<SpriteFrame>(frames), delay);
        }>>("createWithSpriteFrames"),
};
// The elements are taken as FiniteTimeAction, since a sequence needs actions that come to an end.
constexpr Row sequence[] = {
    before<needs<[](const __Array* actions) { return Sequence::create(elements<FiniteTimeAction>(actions)); }>>(
        "create"),
    told<&Sequence::createWithTwoActions>("createWithTwoActions"),
};
constexpr Row layerMultiplex[] = {
    told<[](const __Array* layers) { return LayerMultiplex::createWithArray(elements<Layer>(layers)); }>(
        "createWithArray"),
};

}  // namespace

// The first five calls bind classes of their own. The last three add rows to Animation, Sequence
// and LayerMultiplex, which are not bound here, so this has to run after the functions that bind
// those classes.
void bindOlderNames(lua_State* L) {
  bindClass<Made<Vec2>>(L, "CCPoint", "", constructors<Vec2, float, float>);
  bindClass<Made<Rect>>(L, "CCRect", "", constructors<Rect, float, float, float, float>);
  bindClass<Made<Size>>(L, "CCSize", "", constructors<Size, float, float>);
  bindClass<__Array>(L, "CCArray", "cc.Ref", array);
  bindClass<__String>(L, "CCString", "cc.Ref", string);
  bindPlain(L, "", matrixStack);
  addRows(L, typeOf<Animation>, animation);
  addRows(L, typeOf<Sequence>, sequence);
  addRows(L, typeOf<LayerMultiplex>, layerMultiplex);
}

}  // namespace engine::script
