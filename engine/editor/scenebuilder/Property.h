// The 28 types of properties in a document: how each is stored, and the value that a loader gets for it.
#pragma once
#include <array>
#include <string>
#include <variant>

#include "engine/editor/scenebuilder/targets.h"
#include "engine/foundation/base/Value.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {
class Animation;
class SpriteFrame;
class Texture2D;
}  // namespace engine

namespace scenebuilder {

class DocumentStream;

enum class PropertyType {
  POSITION,
  SIZE,
  POINT,
  POINT_LOCK,
  SCALE_LOCK,
  DEGREES,
  INTEGER,
  FLOAT,
  FLOAT_VARIANCE,
  CHECK,
  SPRITE_FRAME,
  TEXTURE,
  BYTE,
  COLOR3,
  COLOR4_VARIANCE,
  FLIP,
  BLEND_FUNC,
  FONT_FILE,
  TEXT,
  FONT_NAME,
  LABELED_INTEGER,
  MENU_CALLBACK,
  ANIMATION,
  CCB_FILE,
  STRING,
  CONTROL_CALLBACK,
  FLOAT_SCALE,
  FLOAT_PAIR,
};

// ---- As loaders get them ----

template <class T>
struct Varying {
  T value, variance;
};
struct Flip {
  bool x, y;
};
// Both have no handler when the name was not resolved.
struct MenuCallbackData {
  MenuItemHandler handler = nullptr;
  engine::Ref* target = nullptr;
};
struct ControlCallbackData {
  ControlHandler handler;
  engine::Ref* target = nullptr;
  engine::extension::ControlEventBits controlEvents{};
};

// In the order of PropertyType. An object whose file can't be read is null.
using PropertyValue = std::variant<engine::Vec2, engine::Size, engine::Vec2, engine::Vec2, engine::Vec2, float, int,
                                   float, Varying<float>, bool, engine::SpriteFrame*, engine::Texture2D*, std::uint8_t,
                                   engine::Color3B, Varying<engine::Color4F>, Flip, engine::BlendFunc, std::string,
                                   std::string, std::string, int, MenuCallbackData, engine::Animation*, engine::Node*,
                                   std::string, ControlCallbackData, float, engine::Vec2>;
template <PropertyType Type>
using ValueOf = std::variant_alternative_t<int(Type), PropertyValue>;

// ---- As the document has them: reading one loads nothing and changes no node ----

struct StoredValue {
  static StoredValue read(DocumentStream& stream, PropertyType type);  // an unknown type makes the stream fail
  static StoredValue readOfKeyframe(DocumentStream& stream, PropertyType type);

  engine::Vec2 pair() const { return {floats[0], floats[1]}; }
  engine::Color3B color() const;
  engine::Value asKeyframeValue(PropertyType type) const;  // null for a type that timelines don't play, and for frames

  // Each kind in the order of the stream; bytes and flags are integers.
  std::array<float, 8> floats{};
  std::array<int, 3> integers{};
  std::array<const std::string*, 2> texts{};  // in the stream's table
};

// ---- Units ----

engine::Vec2 positionIn(const engine::Size& container, const engine::Vec2& stored, int unit);
engine::Size sizeIn(const engine::Size& container, const engine::Vec2& stored, int unit);
float factorOfScaleUnit(int unit);

}  // namespace scenebuilder
