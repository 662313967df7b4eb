// Writes ".ccbi" documents for tests, and reads them in the whole engine. In the folder lie red.png and a sheet,
// squares.plist, with the frames red, green and blue; all are 20 x 20.
//   Node* root = show({.root = {.kind = "CCSprite", .properties = {position(10, 20), picture("displayFrame",
//   "red")}}});
#pragma once
#include <variant>

#include "engine/editor/scenebuilder/CCBReader.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/ScriptTest.h"

#pragma GCC diagnostic ignored "-Wmissing-field-initializers"  // a test names only what matters to it

namespace documents {

using namespace engine;
using namespace scenebuilder;
using enum PropertyType;
using Bytes = std::vector<std::uint8_t>;
using Text = const std::string&;

// The type says how it is written: 1.f a float, 1 a signed and 1u an unsigned integer, byte(1), and "a text".
using Field = std::variant<float, int, unsigned, std::uint8_t, std::string>;
using Fields = std::vector<Field>;
inline std::uint8_t byte(int value) { return std::uint8_t(value); }

struct Entry {
  PropertyType type;
  std::string name;
  Fields value;
  int platform = 0;
};
struct Key {
  float time;
  Fields value;
  unsigned easing = 1;
  float option = 0;
};
struct Track {
  PropertyType type;
  std::string name;
  std::vector<Key> keys;
  unsigned sequence = 0;
};
constexpr unsigned OF_ROOT = 1, OF_OWNER = 2;
struct Record {
  std::string kind = "CCNode";
  std::string outlet;
  unsigned outletOf = OF_ROOT;
  std::vector<Track> tracks;
  std::vector<Entry> properties, extras;
  std::vector<Record> children;
};
struct Timeline {  // its id is its place
  std::string name;
  float duration = 1;
  int next = -1;
  std::vector<Fields> callbacks, sounds;
};
struct Document {
  bool scripted = false;
  std::vector<Timeline> timelines;
  int autoPlay = -1;
  Record root;
};
Bytes bytesOf(const Document& document);

inline Entry position(float x, float y, unsigned unit = 0) { return {POSITION, "position", {x, y, unit}}; }
inline Entry size(float width, float height, unsigned unit = 0) { return {SIZE, "contentSize", {width, height, unit}}; }
inline Entry tag(int number) { return {INTEGER, "tag", {number}}; }
inline Entry picture(Text name, Text frame) { return {SPRITE_FRAME, name, {"squares.plist", frame}}; }
inline Entry nests(Text file) { return {CCB_FILE, "ccbFile", {file + ".ccb"}}; }
inline Record nested(Text file) { return {.kind = "CCBFile", .properties = {nests(file)}}; }
inline Track slide(float from, float to, unsigned sequence = 0) {  // along x, in a second
  return {POSITION, "position", {{0, {from, 0.f}}, {1, {to, 0.f}}}, sequence};
}
inline Document spinner(bool scripted = false) {  // its root turns by 100 degrees in a second, again and again
  return {scripted, {{"spin", 1, 0}}, 0, {.tracks = {{DEGREES, "rotation", {{0, {0.f}}, {1, {100.f}}}}}}};
}

class Documents : public ScriptTest {
 protected:
  Documents();
  ~Documents() override;

  void write(Text name, const Document& document) { write(name + ".ccbi", bytesOf(document)); }
  void write(Text file, const Bytes& bytes);
  Node* read(const Bytes& bytes, Ref* owner = nullptr);  // in a container of 101 x 201
  Node* read(const Document& document, Ref* owner = nullptr) { return read(bytesOf(document), owner); }
  Node* show(const Document& document, Ref* owner = nullptr);
  template <class T = Node>
  T* load(Text kind, const std::vector<Entry>& properties) {
    return dynamic_cast<T*>(read({.root = {.kind = kind, .properties = properties}}));
  }
  static CCBAnimationManager* managerOf(Node* root) {
    return dynamic_cast<CCBAnimationManager*>(root->getUserObject());
  }
  static std::string joined(const ValueVector& list);  // with blanks between
  std::string log() { return scripts.takeLog(); }
  void play(float seconds);  // one frame in which new actions begin, and one that is so long

  std::string folder;
  RefPtr<CCBReader> reader;
};

}  // namespace documents
