#include "engine/editor/scenebuilder/Property.h"

#include <string_view>

#include "engine/editor/scenebuilder/CCBReader.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/text/StringUtils.h"

namespace scenebuilder {

using namespace engine;
using enum PropertyType;

namespace {

// Fields: f a float, u and s an unsigned and a signed integer, b a byte, t a text of the table.
struct Coding {
  std::string_view plain, ofKeyframe = "";
};
constexpr Coding codings[] = {
    {"ffu", "ff"},   // position
    {"ffu"},         // size
    {"ff"},          // point
    {"ff"},          // point lock
    {"ffu", "ff"},   // scale lock
    {"f", "f"},      // degrees
    {"s"},           // integer
    {"f"},           // float
    {"ff"},          // float variance
    {"b", "b"},      // check
    {"tt", "tt"},    // sprite frame: sheet, file
    {"t"},           // texture
    {"b", "b"},      // byte
    {"bbb", "bbb"},  // colour
    {"ffffffff"},    // colour and its variance
    {"bb"},          // flip
    {"uu"},          // blend function
    {"t"},           // font file
    {"t"},           // text
    {"t"},           // font name
    {"s"},           // labeled integer
    {"tu"},          // menu callback: name, target
    {"tt"},          // animation: file, name
    {"t"},           // nested document
    {"t"},           // string
    {"tuu"},         // control callback: name, target, events
    {"fu"},          // float scale
    {"ff", "ff"},    // float pair
};
static_assert(std::size(codings) == std::variant_size_v<PropertyValue>);

bool isKnown(PropertyType type) { return unsigned(type) < std::size(codings); }

StoredValue readFields(DocumentStream& stream, std::string_view fields) {
  StoredValue stored;
  auto nextFloat = stored.floats.begin();
  auto nextInteger = stored.integers.begin();
  auto nextText = stored.texts.begin();
  for (const char field : fields) {
    if (field == 'f')
      *nextFloat++ = stream.readFloat();
    else if (field == 't')
      *nextText++ = &stream.readCachedString();
    else
      *nextInteger++ = field == 'b' ? stream.readByte() : stream.readInt(field == 's');
  }
  return stored;
}

float percent(float whole, float share) { return float(toInt(whole * share / 100)); }

}  // namespace

// ---- Stored values ----

StoredValue StoredValue::read(DocumentStream& stream, PropertyType type) {
  if (isKnown(type)) return readFields(stream, codings[int(type)].plain);
  stream.fail(StringUtils::format("Unexpected property type: '%d'!", int(type)));
  return {};
}

StoredValue StoredValue::readOfKeyframe(DocumentStream& stream, PropertyType type) {
  return readFields(stream, isKnown(type) ? codings[int(type)].ofKeyframe : "");
}

Color3B StoredValue::color() const { return Color3B(toByte(integers[0]), toByte(integers[1]), toByte(integers[2])); }

Value StoredValue::asKeyframeValue(PropertyType type) const {
  switch (type) {
    case POSITION:
    case SCALE_LOCK:
    case FLOAT_PAIR:
      return Value(ValueVector{Value(floats[0]), Value(floats[1])});
    case DEGREES:
      return Value(floats[0]);
    case CHECK:
      return Value(integers[0] != 0);
    case BYTE:
      return Value(toByte(integers[0]));
    case COLOR3:
      return Value(ValueMap{{"r", Value(color().r)}, {"g", Value(color().g)}, {"b", Value(color().b)}});
    default:
      return Value();
  }
}

// ---- Units ----

Vec2 positionIn(const Size& container, const Vec2& stored, int unit) {
  enum { BOTTOM_LEFT, TOP_LEFT, TOP_RIGHT, BOTTOM_RIGHT, PERCENT, BY_RESOLUTION };
  switch (unit) {
    case BOTTOM_LEFT:
      return stored;
    case TOP_LEFT:
      return {stored.x, container.height - stored.y};
    case TOP_RIGHT:
      return {container.width - stored.x, container.height - stored.y};
    case BOTTOM_RIGHT:
      return {container.width - stored.x, stored.y};
    case PERCENT:
      return {percent(container.width, stored.x), percent(container.height, stored.y)};
    case BY_RESOLUTION:
      return stored * CCBReader::getResolutionScale();
    default:
      return {};
  }
}

Size sizeIn(const Size& container, const Vec2& stored, int unit) {
  enum { ABSOLUTE, PERCENT, INSET, HORIZONTAL_PERCENT, VERTICAL_PERCENT, BY_RESOLUTION };
  switch (unit) {
    case ABSOLUTE:
      return {stored.x, stored.y};
    case PERCENT:
      return {percent(container.width, stored.x), percent(container.height, stored.y)};
    case INSET:
      return {container.width - stored.x, container.height - stored.y};
    case HORIZONTAL_PERCENT:
      return {percent(container.width, stored.x), stored.y};
    case VERTICAL_PERCENT:
      return {stored.x, percent(container.height, stored.y)};
    case BY_RESOLUTION:
      return Size(stored.x, stored.y) * CCBReader::getResolutionScale();
    default:
      log("Unknown CCB type.");
      return {stored.x, stored.y};
  }
}

float factorOfScaleUnit(int unit) { return unit == 1 ? CCBReader::getResolutionScale() : 1; }

}  // namespace scenebuilder
