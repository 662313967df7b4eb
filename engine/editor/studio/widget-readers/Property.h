// What a widget's reader sets is a constant table of rows. JSON text follows the order of the rows and has a default
// for what is missing; binary JSON follows the order of the file and sets only what is there.
//   constexpr Property rows[] = {
//       property<&Text::setFontSize>("fontSize", 20, ifPresent),  // the key, its default in JSON and in old JSON
//       step<setTextArea>(always, always),                        // what needs several keys; not in binary JSON
//       texture<&ImageView::loadTexture, &csb::ImageViewOptions::fileNameData>("fileNameData", "fileName", "FileData"),
//   };
// A row may only be applied to widgets of the class that its setter takes.
#pragma once
#include <functional>
#include <initializer_list>
#include <span>
#include <vector>

#include "engine/editor/studio/nodes/FlatBuffersSerializer.h"
#include "engine/editor/studio/widget-readers/JsonOptions.h"
#include "engine/ui/text/WidgetFont.h"

namespace studio {

// What a format does with a row: when it is applied, and with what where the value is missing, null or of another kind.
struct Default {
  enum When { ALWAYS, IF_PRESENT, NEVER };

  constexpr Default(double number) : number(number) {}
  constexpr Default(const char* text) : text(text) {}
  constexpr Default(int number) : number(number) {}
  constexpr Default(When when, const char* text = "") : when(when), text(text) {}

  When when = ALWAYS;
  double number = 0;
  const char* text = "";
};
inline constexpr Default always = Default::ALWAYS;
inline constexpr Default ifPresent = Default::IF_PRESENT;
inline constexpr Default never = Default::NEVER;

struct Property {
  const char* key = "";
  Default inJson = never, inOldJson = never, inBinary = never;
  void (*set)(engine::ui::Widget*, const JsonOptions&, const JsonCursor& value, const Default&) = nullptr;
  const char* condition = nullptr;  // in JSON text, the key that must be true

  struct Texture {  // of the rows that are one, which also serve design XML and flat buffers
    const char* oldKey;
    const char* element;
    const csb::ResourceData* (*field)(const void* table);
    void (*load)(engine::ui::Widget*, const Picture&);
  } texture = {};

  constexpr Property onlyWith(const char* flag) const {
    Property row = *this;
    row.condition = flag;
    return row;
  }
};
using Properties = std::span<const Property>;

// ---- Applying rows ----

void applyInRowOrder(engine::ui::Widget* widget, const JsonOptions& options, Properties rows);
void applyInFileOrder(engine::ui::Widget* widget, const JsonOptions& options, std::initializer_list<Properties> tables);

// These two see only the texture rows, in their order. `table` is the one whose fields they name.
void loadTextures(engine::ui::Widget* widget, const void* table, Properties rows);
std::vector<flatbuffers::Offset<csb::ResourceData>> createTextures(const DesignElement& element, csb::Builder& builder,
                                                                   Properties rows,
                                                                   ResourceUse use = ResourceUse::PICTURE);

// ---- Making rows ----

// Class and value of a setter: a member function, or a function that takes the widget first.
template <class Setter>
struct SetterOf;
template <class Class, class Argument, class... More>
struct SetterOf<void (Class::*)(Argument, More...)> {
  using Kind = Class;
  using Value = std::remove_cvref_t<Argument>;
};
template <class Class, class Argument, class... More>
struct SetterOf<void (*)(Class*, Argument, More...)> : SetterOf<void (Class::*)(Argument, More...)> {};

template <auto Set, class... Values>
void callSetter(engine::ui::Widget* widget, const Values&... values) {
  std::invoke(Set, static_cast<typename SetterOf<decltype(Set)>::Kind*>(widget), values...);
}

template <auto SetName>
void setFont(typename SetterOf<decltype(SetName)>::Kind* widget, const std::string& name) {
  std::invoke(SetName, widget, engine::ui::checkFontName(name));
}

template <class Value>
Value valueAs(const JsonCursor& value, const Default& otherwise) {
  if constexpr (std::is_same_v<Value, JsonCursor>)
    return value;
  else if constexpr (std::is_same_v<Value, std::string>)
    return value.asText(otherwise.text);
  else if constexpr (std::is_same_v<Value, bool>)
    return value.asBool(otherwise.number != 0);
  else if constexpr (std::is_same_v<Value, float>)
    return value.asFloat(float(otherwise.number));
  else  // an enum, an integer, or its low eight bits
    return Value(value.asInt(int(otherwise.number)));
}

// The value is read as what the setter takes, unless `Value` says otherwise.
template <auto Set, class Value = typename SetterOf<decltype(Set)>::Value>
constexpr Property property(const char* key, Default inJson, Default inOldJson, Default inBinary = ifPresent) {
  return {key, inJson, inOldJson, inBinary,
          [](engine::ui::Widget* widget, const JsonOptions&, const JsonCursor& value, const Default& otherwise) {
            callSetter<Set>(widget, valueAs<Value>(value, otherwise));
          }};
}

template <auto Set, class Value = typename SetterOf<decltype(Set)>::Value>
constexpr Property binaryProperty(const char* key) {
  return property<Set, Value>(key, never, never);
}

template <auto Set>  // takes the widget and its JsonOptions
constexpr Property step(Default inJson, Default inOldJson) {
  return {"", inJson, inOldJson, never,
          [](engine::ui::Widget* widget, const JsonOptions& options, const JsonCursor&, const Default&) {
            callSetter<Set>(widget, options);
          }};
}

template <class Table>
const csb::ResourceData* resourceIn(const void* table, const csb::ResourceData* (Table::*field)() const) {
  return (static_cast<const Table*>(table)->*field)();
}

// `LoadPicture` takes a name and a type, and leaves the picture as it is for an empty name. Without an old key, old
// JSON has no such row.
template <auto LoadPicture, auto Field>
constexpr Property texture(const char* key, const char* oldKey, const char* element) {
  Property row = {key, always, oldKey ? always : never, ifPresent};
  row.texture = {oldKey, element, [](const void* table) { return resourceIn(table, Field); },
                 [](engine::ui::Widget* widget, const Picture& picture) {
                   callSetter<LoadPicture>(widget, picture.name, picture.type);
                 }};
  return row;
}

}  // namespace studio
