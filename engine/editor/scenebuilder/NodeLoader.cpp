#include "engine/editor/scenebuilder/NodeLoader.h"

#include <set>

#include "engine/editor/scenebuilder/CCBFile.h"
#include "engine/editor/scenebuilder/CCBReader.h"
#include "engine/editor/scenebuilder/PropertyParser.h"
#include "engine/foundation/base/log.h"

namespace scenebuilder {

using namespace engine;
using enum PropertyType;

namespace {

constexpr PropertyRow nodeRows[] = {
    property<POSITION, [](Node& node, Vec2 position) { node.setPosition(position); }>("position"),
    property<SIZE, &Node::setContentSize>("contentSize"),
    property<POINT, &Node::setAnchorPoint>("anchorPoint"),
    property<SCALE_LOCK, [](Node& node, Vec2 scale) { node.setScale(scale.x, scale.y); }>("scale"),
    property<DEGREES, &Node::setRotation>("rotation"),
    property<DEGREES, &Node::setRotationSkewX>("rotationX"),
    property<DEGREES, &Node::setRotationSkewY>("rotationY"),
    property<INTEGER, &Node::setTag>("tag"),
    property<CHECK, &Node::setVisible>("visible"),
    property<CHECK, &Node::ignoreAnchorPointForPosition>("ignoreAnchorPointForPosition"),
    property<FLOAT_PAIR,
             [](Node& node, Vec2 skew) {
               node.setSkewX(skew.x);
               node.setSkewY(skew.y);
             }>("skew"),
};

struct Entry {
  PropertyType type;
  // Refers into the reader's string table, so an entry must not outlive the reader's next open().
  const std::string& name;
  bool forThisPlatform;
  StoredValue stored;
};

// The value is read even when the entry is for another platform, since the next entry starts
// behind it. A platform byte of 0 or 1 applies here, 2 and above do not.
Entry readEntry(CCBReader& reader) {
  enum { ALL_PLATFORMS, THIS_PLATFORM };
  const auto type = PropertyType(reader.readInt(false));
  const std::string& name = reader.readCachedString();
  const bool forThisPlatform = reader.readByte() <= THIS_PLATFORM;
  return {type, name, forThisPlatform, StoredValue::read(reader, type)};
}

// What a document lets those set that nest it. Its root holds this as user object, until the reading is over.
struct ExtraNames : Ref {
  std::set<std::string> names;
};

// The first name makes the set, replacing a user object of any other kind.
void offerExtra(Node& root, const std::string& name) {
  if (!dynamic_cast<ExtraNames*>(root.getUserObject())) root.setUserObject(autoreleased(new ExtraNames));
  static_cast<ExtraNames*>(root.getUserObject())->names.insert(name);
}

bool offersExtra(const Node& root, const std::string& name) {
  const auto* extras = dynamic_cast<ExtraNames*>(root.getUserObject());
  return extras && extras->names.contains(name);
}

Value asCustom(const Entry& entry) {  // null for the other types
  switch (entry.type) {
    case INTEGER:
      return Value(entry.stored.integers[0]);
    case FLOAT:
      return Value(entry.stored.floats[0]);
    case CHECK:
      return Value(entry.stored.integers[0] != 0);
    case STRING:
      return Value(*entry.stored.texts[0]);
    default:
      return Value();
  }
}

}  // namespace

// Type and name must both match: in nodeRows "scale" as FLOAT finds nothing, and parseProperties
// then keeps it as a custom property if no other row takes it.
const PropertyRow* findRow(PropertyRows rows, PropertyType type, std::string_view name) {
  for (const PropertyRow& row : rows)
    if (row.type == type && row.name == name) return &row;
  return nullptr;
}

ValueMap NodeLoader::parseProperties(Node* node, Node* parent, CCBReader* reader) {
  ValueMap customProperties;
  const auto* standIn = dynamic_cast<CCBFile*>(node);
  // The extras follow the regular entries: with counts of 3 and 2, i is 3 and 4 for the extras.
  const std::int64_t regular = reader->readCount();
  const std::int64_t all = regular + reader->readCount();
  for (std::int64_t i = 0; i < all; ++i) {
    const Entry entry = readEntry(*reader);
    if (!reader->ok()) break;

    Node* inHand = node;
    bool applies = entry.forThisPlatform;
    if (i >= regular && standIn && standIn->getFileNode()) {
      inHand = standIn->getFileNode();
      applies = applies && offersExtra(*inHand, entry.name);
    } else if (i >= regular && !standIn && node == reader->getAnimationManager()->getRootNode()) {
      offerExtra(*node, entry.name);
    }

    const PropertyRow* row = applies ? findProperty(entry.type, entry.name) : nullptr;
    // The rows are this loader's, but inHand may be the root of a nested document and of another
    // class, on which the cast in set would throw.
    if (row && !row->suits(inHand)) row = nullptr;
    // A document that nobody takes is not read: it would play on for ever, and its outlets would lead nowhere.
    if (row || entry.type != CCB_FILE) {
      const PropertyValue value = PropertyParser{*reader, *inHand, parent, entry.name, entry.stored}.parse(entry.type);
      if (row) row->set(*inHand, value);
    }
    // Entries for other platforms and extras that were not offered drop out here without a
    // message.
    if (row || !applies) continue;
    if (Value custom = asCustom(entry); !custom.isNull())
      customProperties[entry.name] = std::move(custom);
    else
      log("Unexpected property: '%s'!\n", entry.name.c_str());
  }
  return customProperties;
}

// Reads the same counts and entries as parseProperties but sets nothing, so the stream moves past
// them to what follows.
void NodeLoader::skipProperties(CCBReader* reader) {
  const std::int64_t regular = reader->readCount();
  for (std::int64_t left = regular + reader->readCount(); left > 0 && reader->ok(); --left) readEntry(*reader);
}

Node* NodeLoader::createNode(Node*, CCBReader*) { return Node::create(); }

const PropertyRow* NodeLoader::findProperty(PropertyType type, std::string_view name) const {
  return findRow(nodeRows, type, name);
}

}  // namespace scenebuilder
