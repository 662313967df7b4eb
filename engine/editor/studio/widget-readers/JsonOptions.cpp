/*
 * Gathers values that a UI file spreads over several keys, by joining a prefix with fixed endings.
 * Each part falls back on its own default, so half a pair still gives a value. Pictures are
 * written differently in each of the three formats, and `format` decides how one is read before
 * all end up as the same Picture.
 */
#include "engine/editor/studio/widget-readers/JsonOptions.h"

#include "engine/editor/studio/Load.h"

namespace studio {

using namespace engine;
using TextureResType = ui::Widget::TextureResType;

// ---- Values of several keys ----

Vec2 JsonOptions::point(const std::string& prefix, const Vec2& otherwise) const {
  return {cursor[prefix + "X"].asFloat(otherwise.x), cursor[prefix + "Y"].asFloat(otherwise.y)};
}

Size JsonOptions::size(const std::string& prefix, const Size& otherwise) const {
  return {cursor[prefix + "Width"].asFloat(otherwise.width), cursor[prefix + "Height"].asFloat(otherwise.height)};
}

std::optional<Size> JsonOptions::wholeSize(const std::string& prefix) const {
  // Without this test size() would fill the gap with 0: a width of 100 alone has to give nothing,
  // not 100 x 0.
  if (!cursor[prefix + "Width"].exists() || !cursor[prefix + "Height"].exists()) return std::nullopt;
  return size(prefix);
}

Color3B JsonOptions::color(const std::string& prefix, const Color3B& otherwise) const {
  const auto channel = [&](const char* letter, int usual) {
    // The cast keeps the low eight bits, so 256 becomes 0 and -1 becomes 255.
    return std::uint8_t(cursor[prefix + letter].asInt(usual));
  };
  return {channel("R", otherwise.r), channel("G", otherwise.g), channel("B", otherwise.b)};
}

Vec2 JsonOptions::position(const Vec2& otherwise) const {
  return {cursor["x"].asFloat(otherwise.x), cursor["y"].asFloat(otherwise.y)};
}

Size JsonOptions::contentSize() const { return {cursor["width"].asFloat(), cursor["height"].asFloat()}; }

Rect JsonOptions::capInsets() const {
  return {point("capInsets"), size("capInsets", format == JSON ? Size(1, 1) : Size())};
}

Picture JsonOptions::picture(const JsonCursor& resource) const {
  Picture picture;
  if (format == JSON) {
    picture = {resource["path"].asText(), TextureResType(resource["resourceType"].asInt())};
  } else if (format == OLD_JSON) {
    // Old JSON has only a name here, so one flag of the widget decides the type for all its
    // pictures.
    picture = {resource.asText(), cursor["useMergedTexture"].asBool() ? TextureResType::PLIST : TextureResType::LOCAL};
  } else {
    picture = {resource.at(0).asText(), TextureResType(resource.at(2).asInt())};
    // This has to come before the folder is added, which would make a short name look long enough.
    if (picture.name.size() < 3) picture.name = "";  // too short for a file with a suffix
  }
  // The type was cast from an unchecked number, so one that is neither of the two known here loses
  // its name.
  if (picture.type == TextureResType::LOCAL)
    picture.name = inFolder(Load::state().uiFolder, picture.name);
  else if (picture.type != TextureResType::PLIST)
    picture.name = "";
  return picture;
}

}  // namespace studio
