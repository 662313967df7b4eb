// Owns a flat-buffer node file whose root has been verified: the tree and the animation, but not the nodes' options,
// whose types only their readers know (NodeReaderProtocol::verifyOptions). A file that is missing or broken is a log
// line with its name. Any field of a sound file may still be absent, so read all but numbers through the functions
// below:  csb::text(csb::orEmpty(options.fileNameData()).path())
#pragma once
#include <csb_generated.h>

#include <string>

#include "engine/editor/LoadBudget.h"
#include "engine/foundation/base/Data.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"

namespace studio {

class CsbFile {
 public:
  CsbFile() = default;  // none
  explicit CsbFile(const std::string& fileName);
  CsbFile(const std::string& name, engine::Data content);  // the name is for the log

  bool ok() const { return !content.isNull(); }
  const csb::CsbRoot& root() const;        // without fields when the file is not ok
  flatbuffers::Verifier verifier() const;  // for a table of this file

 private:
  bool isSound() const;

  engine::Data content;
};

namespace csb {

using Builder = flatbuffers::FlatBufferBuilder;
using OptionsOffset = flatbuffers::Offset<AnyOptions>;
using PageViewOptions = LayoutOptions;

enum ResourceType { LOCAL_FILE, SPRITE_FRAME };

// ---- What is absent is empty ----
const void* emptyTable();
template <class Table>
const Table& orEmpty(const Table* table) {
  return table ? *table : *static_cast<const Table*>(emptyTable());
}
template <class Item>
const flatbuffers::Vector<Item>& orEmpty(const flatbuffers::Vector<Item>* list) {
  static constexpr flatbuffers::uoffset_t noItems = 0;
  return list ? *list : *reinterpret_cast<const flatbuffers::Vector<Item>*>(&noItems);
}
inline std::string text(const flatbuffers::String* string) {  // many tables may share one that is long
  return string && engine::LoadBudget::takeText(string->size()) ? string->c_str() : "";
}

// ---- Structs as the engine's values. An absent one is what a design file without it is converted to ----
engine::Vec2 toVec2(const Position* position);
engine::Vec2 toVec2(const Scale* scale);
engine::Vec2 toVec2(const RotationSkew* skew);
engine::Vec2 toVec2(const AnchorPoint* anchor);
engine::Size toSize(const FlatSize* size, const engine::Size& absent = {});
engine::Rect toRect(const CapInsets* insets);
engine::Color3B toColor(const Color* color, const engine::Color3B& absent = engine::Color3B::WHITE);

}  // namespace csb
}  // namespace studio
