// The member "options" of a widget's record in a UI file or a JSON node file, and the values that it spreads over
// several keys. Valid as long as its document.
//   layout->setBackGroundColor(options.color("bgColor", Color3B::BLACK));      // "bgColorR", "bgColorG", "bgColorB"
#pragma once
#include <optional>
#include <string>

#include "engine/editor/studio/formats/JsonCursor.h"
#include "engine/ui/Widget.h"

namespace studio {

struct Picture {
  std::string name;  // empty for none
  engine::ui::Widget::TextureResType type;
};

class JsonOptions {
 public:
  enum Format { JSON, OLD_JSON, BINARY };  // old is what UI files were before the version 0.2.5

  JsonOptions(const JsonCursor& cursor, Format format) : cursor(cursor), format(format) {}
  JsonCursor operator[](std::string_view key) const { return cursor[key]; }

  // ---- Values of several keys. The default stands in for each key that is missing ----
  engine::Vec2 point(const std::string& prefix, const engine::Vec2& otherwise = {}) const;  // with "X" and "Y"
  engine::Size size(const std::string& prefix, const engine::Size& otherwise = {}) const;   // "Width" and "Height"
  std::optional<engine::Size> wholeSize(const std::string& prefix) const;                   // when both are there
  engine::Color3B color(const std::string& prefix, const engine::Color3B& otherwise = engine::Color3B::WHITE) const;
  engine::Vec2 position(const engine::Vec2& otherwise = {}) const;
  engine::Size contentSize() const;  // "width" and "height"
  engine::Rect capInsets() const;    // 1 x 1 in JSON where the size is missing

  // A file has the folder of the UI file before its name, a sprite frame has not.
  Picture picture(const JsonCursor& resource) const;

  const JsonCursor cursor;
  const Format format;
};

}  // namespace studio
