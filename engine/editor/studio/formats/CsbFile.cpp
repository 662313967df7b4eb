/*
 * Keeps the bytes of a node file only if its root passes verification. The constructor takes the
 * bytes and `isSound` tests them; bytes that fail are dropped, and `root` then answers with an
 * empty table. Readers of options get a fresh `verifier` with the same limits. The functions in
 * `csb` turn absent tables and structs into defaults.
 */
#include "engine/editor/studio/formats/CsbFile.h"

#include <utility>

#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"

namespace studio {

using namespace engine;

CsbFile::CsbFile(const std::string& fileName)
    : CsbFile(fileName, FileUtils::getInstance()->getDataFromFile(fileName)) {}

CsbFile::CsbFile(const std::string& name, Data bytes) : content(std::move(bytes)) {
  if (content.isNull()) {
    tellMistake(name + ": the file is missing or empty");
  } else if (!isSound()) {
    tellMistake(name + ": the file is damaged, or no flat-buffer node file");
    content.clear();
  }
}

bool CsbFile::isSound() const {
  // The root's fields may be read in the next line only because the verifier has passed the buffer
  // here.
  if (content.span().size() >= FLATBUFFERS_MAX_BUFFER_SIZE || !verifier().VerifyBuffer<csb::CsbRoot>()) return false;
  return root().textures() || root().nodeTree() || root().action();  // much else passes for a root without fields
}

const csb::CsbRoot& CsbFile::root() const { return csb::orEmpty(ok() ? csb::GetCsbRoot(content.getBytes()) : nullptr); }

flatbuffers::Verifier CsbFile::verifier() const {
  flatbuffers::Verifier::Options limits;
  limits.max_depth = 256;  // room for the levels that a load allows
  // Tables may be shared, and a small file could stand for millions of nodes.
  limits.max_tables = flatbuffers::uoffset_t(content.getSize() / 4);
  return flatbuffers::Verifier(content.getBytes(), content.getSize(), limits);
}

namespace csb {

const void* emptyTable() {
  static constexpr struct {
    flatbuffers::voffset_t fieldList[2] = {4, 4};  // its own size, and that of the table
    flatbuffers::soffset_t backToFieldList = 4;
  } empty;
  // Readers go back 4 bytes from here to `fieldList`. The first field's entry would be at byte 4,
  // which is not below the list's size of 4, so each field counts as absent.
  return &empty.backToFieldList;
}

Vec2 toVec2(const Position* position) { return position ? Vec2(position->x(), position->y()) : Vec2(); }
Vec2 toVec2(const Scale* scale) { return scale ? Vec2(scale->scaleX(), scale->scaleY()) : Vec2(1, 1); }
Vec2 toVec2(const RotationSkew* skew) { return skew ? Vec2(skew->rotationSkewX(), skew->rotationSkewY()) : Vec2(); }
Vec2 toVec2(const AnchorPoint* anchor) { return anchor ? Vec2(anchor->scaleX(), anchor->scaleY()) : Vec2(); }
Size toSize(const FlatSize* size, const Size& absent) { return size ? Size(size->width(), size->height()) : absent; }

Rect toRect(const CapInsets* insets) {
  return insets ? Rect(insets->x(), insets->y(), insets->width(), insets->height()) : Rect();
}

Color3B toColor(const Color* color, const Color3B& absent) {
  return color ? Color3B(color->r(), color->g(), color->b()) : absent;
}

}  // namespace csb
}  // namespace studio
