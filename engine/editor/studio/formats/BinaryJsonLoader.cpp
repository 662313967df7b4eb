/*
 * Opens a binary JSON document and gives access to its tree in place, without building one of its
 * own. readBinaryBuffer takes the sizes and pools from the header, unpacks the body if needed, and
 * has areSound walk all that can be reached from the first record. Only then is root set. The
 * getters of the nodes follow offsets into the body without checking them, so they depend on that
 * walk having succeeded.
 */
#include "engine/editor/studio/formats/BinaryJsonLoader.h"

#include <algorithm>
#include <cstring>

#include "engine/foundation/base/ByteReader.h"
#include "engine/foundation/text/ZipUtils.h"
#include "kit/json.h"

namespace studio {

namespace {

constexpr std::size_t objectDescriptorSize = 12;    // unread, name, first attribute
constexpr std::size_t attributeDescriptorSize = 8;  // type character, name
constexpr std::size_t nameInDescriptor = 4;
constexpr std::size_t attributesInDescriptor = 8;

constexpr std::size_t mostDeflated = 1032;      // times: no bytes can be packed closer
constexpr std::size_t mostInflated = 64 << 20;  // far above any screen

template <class Number>
Number numberAt(const std::uint8_t* bytes) {
  return engine::ByteReader(std::span(bytes, sizeof(Number))).read<Number>();
}

}  // namespace

// ---- BinaryJsonNode ----

int BinaryJsonNode::objectIndex() const { return numberAt<std::int16_t>(bytes); }
int BinaryJsonNode::attributeIndex() const { return numberAt<std::int16_t>(bytes + 2); }
std::uint32_t BinaryJsonNode::valueOffset() const { return numberAt<std::uint32_t>(bytes + 8); }
std::uint32_t BinaryJsonNode::childrenOffset() const { return numberAt<std::uint32_t>(bytes + 12); }

// The stored type tells only that the value is a boolean; its text tells which. A text that starts
// with '0' is false, and any other, even an empty one, is true.
BinaryJsonNode::Type BinaryJsonNode::getType(const BinaryJsonLoader* loader) const {
  const Type type = Type(loader->storedType(*this));
  if (type != FALSE_VALUE && type != TRUE_VALUE) return type;
  return *loader->text(valueOffset()) == '0' ? FALSE_VALUE : TRUE_VALUE;
}

// The name is in one of four places: the second text of a plain node, the attribute descriptor of
// a described one, or else the node's own text. If that is empty, an object falls back on its
// object descriptor, while an array stays without a name.
const char* BinaryJsonNode::getName(const BinaryJsonLoader* loader) const {
  if (isPlain()) return loader->text(childrenOffset());
  if (isDescribed()) return loader->text(loader->word(loader->attributeDescriptor(*this) + nameInDescriptor));
  const char* own = loader->text(valueOffset());
  if (*own || objectIndex() < 0) return own;
  return loader->text(loader->word(loader->objectDescriptor(*this) + nameInDescriptor));
}

// A string that reads "null" is given as empty; for other types the text stays.
const char* BinaryJsonNode::getValue(const BinaryJsonLoader* loader) const {
  const char* value = loader->text(valueOffset());
  return std::strcmp(value, "null") == 0 && getType(loader) == STRING ? "" : value;
}

int BinaryJsonNode::getChildNum(const BinaryJsonLoader* loader) const {
  // A plain node uses its count for the type and its children offset for the name, so neither may
  // be taken for children.
  if (isPlain()) return 0;
  const Type type = getType(loader);
  return type == OBJECT || type == ARRAY ? count() : 0;
}

const BinaryJsonNode* BinaryJsonNode::getChildArray(const BinaryJsonLoader* loader) const {
  return getChildNum(loader) > 0 ? loader->nodes(childrenOffset()) : nullptr;
}

// ---- BinaryJsonLoader ----

bool BinaryJsonLoader::readBinaryBuffer(std::span<const std::uint8_t> document) {
  // After a success, further calls keep the first document and ignore the new one.
  if (root) return true;
  engine::ByteReader header(document);
  header.skip(64);
  const std::size_t bodySize = header.u32();
  const std::size_t deflatedSize = header.u32();
  header.skip(4);
  attributePool = header.u32();
  nodePool = header.u32();
  stringPool = header.u32();
  // A packed size of zero means that the body is stored as it is. It is then used where it lies,
  // so the document must outlive the loader.
  body = header.take(deflatedSize ? deflatedSize : bodySize);
  if (!header.ok()) return false;
  if (deflatedSize) {
    inflated = engine::ZipUtils::inflateMemory(body);
    body = inflated.span();
  }
  if (body.size() != bodySize) return false;

  // Ends up just behind the last zero byte of the body. A text that starts before this place is
  // sure to end within the body.
  textsEnd = body.size();
  while (textsEnd > 0 && body[textsEnd - 1]) --textsEnd;
  // Records may share children and texts, and a few of them could stand for millions. Nor is padding room for more,
  // which deflates to nearly nothing.
  std::size_t room = 4 * body.size();
  // 100 packed bytes allow at most 103200, however large the body claims to be.
  if (deflatedSize) room = std::min({room, mostDeflated * deflatedSize, mostInflated});
  if (areSound(0, 1, 0, room)) root = nodes(0);
  return root;
}

// ---- Places in the body ----

BinaryJsonLoader::Place BinaryJsonLoader::objectDescriptor(const BinaryJsonNode& node) const {
  return node.objectIndex() * objectDescriptorSize;
}

BinaryJsonLoader::Place BinaryJsonLoader::attributeDescriptor(const BinaryJsonNode& node) const {
  // The descriptor of the object holds where its attributes start, in bytes from the pool. With a
  // start of 40, attribute 3 is at 40 + 3 * 8 = 64.
  const Place first = Place(attributePool) + word(objectDescriptor(node) + attributesInDescriptor);
  return first + node.attributeIndex() * attributeDescriptorSize;
}

std::uint32_t BinaryJsonLoader::word(Place place) const { return numberAt<std::uint32_t>(&body[place]); }

const char* BinaryJsonLoader::text(std::uint32_t offset) const {
  return reinterpret_cast<const char*>(&body[Place(stringPool) + offset]);
}

const BinaryJsonNode* BinaryJsonLoader::nodes(std::uint32_t offset) const {
  return reinterpret_cast<const BinaryJsonNode*>(&body[Place(nodePool) + offset]);
}

int BinaryJsonLoader::storedType(const BinaryJsonNode& node) const {
  if (node.isPlain()) return node.count();
  // The type is stored as a letter counted from 'N', so 'P' stands for 2.
  if (node.isDescribed()) return body[attributeDescriptor(node)] - 'N';
  return node.objectIndex() >= 0 ? BinaryJsonNode::OBJECT : BinaryJsonNode::ARRAY;
}

// ---- The check ----

// Whether its type, name and value can be read.
bool BinaryJsonLoader::isSound(const BinaryJsonNode& node) const {
  // The order of the tests matters, as each makes the next read possible: the value's text is
  // looked at to see who names the node, and the object descriptor leads to the attribute
  // descriptor.
  if (!holdsText(node.valueOffset())) return false;
  if (node.isPlain() && !holdsText(node.childrenOffset())) return false;
  const bool namedByDescriptor = node.isDescribed() || (node.objectIndex() >= 0 && !*text(node.valueOffset()));
  if (namedByDescriptor) {
    if (!holds(objectDescriptor(node), objectDescriptorSize)) return false;
    const Place descriptor = node.isDescribed() ? attributeDescriptor(node) : objectDescriptor(node);
    if (!holds(descriptor, attributeDescriptorSize) || !holdsText(word(descriptor + nameInDescriptor))) return false;
  }
  // Comes last, since for a described node it reads the descriptor that was checked above.
  const int type = storedType(node);
  return type >= BinaryJsonNode::NULL_VALUE && type <= BinaryJsonNode::NUMBER;
}

bool BinaryJsonLoader::areSound(std::uint32_t offset, int count, int level, std::size_t& room) const {
  // Bounds the recursion, also when a record names one of its own ancestors as its child.
  if (level > kit::json::mostLevels) return false;
  if (!holds(Place(nodePool) + offset, count * sizeof(BinaryJsonNode))) return false;
  for (const BinaryJsonNode& node : std::span(nodes(offset), count)) {
    if (!isSound(node)) return false;
    // Charged on every visit, so a record that ten parents share costs ten times its size and
    // text.
    const std::size_t taken = sizeof node + std::strlen(text(node.valueOffset()));
    if (taken > room) return false;
    room -= taken;
    const int children = node.getChildNum(this);
    if (children > 0 && !areSound(node.childrenOffset(), children, level + 1, room)) return false;
  }
  return true;
}

}  // namespace studio
