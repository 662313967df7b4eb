/*
 * Builds small scene documents in memory, lets a CCBReader turn them into node trees, and checks
 * the nodes, log lines and lists that result. Ship plays three parts: a node made from a document,
 * the owner passed to a reading, and the helper that the reader gets as assigner, resolver and
 * listener. What each one heard shows where a name was sent. The fixture swaps the base class's
 * plain reader for one with that helper. Asking for the log also empties it, so a check covers
 * what was said since the one before.
 */
#include <filesystem>

#include "engine/content2d/menu/MenuItem.h"
#include "engine/editor/LoadBudget.h"
#include "engine/editor/scenebuilder/NodeLoader.h"
#include "engine/editor/scenebuilder/NodeLoaderLibrary.h"
#include "engine/extensions/ControlButton.h"
#include "engine/extensions/ScrollView.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/editor/scenebuilder/Documents.h"
#include "tests/support/damage.h"

namespace documents {

namespace {

using extension::ControlEventBits;

// A game's class that takes the names which begin with its own, and notes what it is told.
class Ship : public Node, public CCBMemberVariableAssigner, public CCBSelectorResolver, public NodeLoaderListener {
 public:
  // The node's name doubles as the prefix that takes() compares, so renaming a Ship changes which
  // names it accepts.
  explicit Ship(const char* own) { setName(own); }
  bool assignMemberVariable(Ref*, const char* member, Node*) override { return note(member, member); }
  bool assignCustomProperty(Ref*, const char* key, const Value& value) override {
    // The key alone decides whether the pair is taken; shipGuns set to 8 is then heard as
    // "shipGuns=8".
    return note(key, key + ("=" + value.asString()));
  }
  MenuItemHandler resolveMenuItemSelector(Ref*, const char* selector) override {
    // Null is the refusal here, as false is in the two assigning methods.
    return takes(selector) ? MenuItemHandler(&Ship::tapped) : nullptr;
  }
  ControlHandler resolveControlSelector(Ref*, const char* selector) override {
    return takes(selector) ? ControlHandler(&Ship::pressed) : nullptr;
  }
  // Keeps the tags in the order of the calls; a node whose document sets no tag shows up as -1.
  void nodeLoaded(Node* node, NodeLoader*) override { loaded += std::to_string(node->getTag()) + " "; }

  // Being a multiset, it tells a name heard twice from one heard once, but not in which order
  // names came.
  std::multiset<std::string> heard;
  std::string loaded;

 private:
  bool takes(Text text) const { return text.starts_with(getName()); }
  // A refused name leaves no entry, so a test also sees what a Ship was offered in vain by its
  // absence here.
  bool note(Text key, Text words) {
    if (takes(key)) heard.insert(words);
    return takes(key);
  }
  void tapped(Ref*) { heard.insert("tapped"); }
  void pressed(Ref*, ControlEventBits event) { heard.insert("pressed " + std::to_string(int(event))); }
};
using Heard = std::multiset<std::string>;

class ShipLoader : public LoaderOf<ShipLoader> {
 public:
  // The document's "height" ends up in setPositionZ, which shows that a row of a loader's own is
  // applied.
  static constexpr PropertyRow properties[] = {property<FLOAT, &Node::setPositionZ>("height")};
  Node* createNode(Node*, CCBReader*) override { return autoreleased(new Ship("ship")); }
};

Record item(Text callback, unsigned target) {
  return {.kind = "CCMenuItemImage", .properties = {{MENU_CALLBACK, "block", {callback, target}}}};
}
Record button(Text callback, unsigned target, unsigned events) {
  return {.kind = "CCControlButton", .properties = {{CONTROL_CALLBACK, "ccControl", {callback, target, events}}}};
}
// Counts last among the depth records: chain(1) is last itself, and chain(3, last) puts two plain
// records above it. It builds from the bottom up, so last has to be moved into its parent before
// it is replaced by that parent.
Record chain(int depth, Record last = {}) {
  while (--depth > 0) {
    Record above;
    above.children.push_back(std::move(last));
    last = std::move(above);
  }
  return last;
}

class CCBReaderTest : public Documents {
 protected:
  // The loader goes into the shared library, which the base destructor destroys, so each test
  // registers it anew. The helper exists by now, because member initializers run before this body.
  CCBReaderTest() {
    NodeLoaderLibrary::getInstance()->registerNodeLoader("Ship", ShipLoader::create());
    reader = RefPtr<CCBReader>::adopt(new CCBReader(NodeLoaderLibrary::getInstance(), helper, helper, helper));
  }
  RefPtr<Ship> helper = autoreleased(new Ship("")), owner = autoreleased(new Ship("owner"));
};

}  // namespace

TEST_F(CCBReaderTest, AFileIsFoundWithOrWithoutItsExtensionAndPathsInItGetTheRootPath) {
  std::filesystem::create_directory(folder + "/art");
  std::filesystem::rename(folder + "/red.png", folder + "/art/red.png");
  write("art/part", {.root = {.kind = "CCSprite", .properties = {{SPRITE_FRAME, "displayFrame", {"", "red.png"}}}}});
  write("title", {.root = {.properties = {size(100, 50, 1)}, .children = {nested("part")}}});
  // The root path applies to names inside a document, not to the name given to the reader: title
  // lies outside art/ and is still found, while part and red.png are found only through it.
  reader->setCCBRootPath("art/");
  for (const char* name : {"title", "title.ccbi"}) {
    Node* root = reader->readNodeGraphFromFile(name);
    ASSERT_TRUE(root);
    // Unit 1 is a percentage of the container. No size is passed here, and 100 and 50 percent give
    // 480 and 160, so the default container is 480 x 320.
    EXPECT_EQ(Size(480, 160), root->getContentSize());
    EXPECT_EQ(Size(20, 20), root->getChildren().at(0)->getContentSize());
  }
  EXPECT_EQ("", log());
  // The extension is matched with its case, so "title.CCBI" is looked for as "title.CCBI.ccbi".
  for (const char* name : {"", "missing", "title.CCBI"}) {
    EXPECT_FALSE(reader->readNodeGraphFromFile(name));
    EXPECT_EQ("there is no scene-builder file " + std::string(name) + ".ccbi", log());
  }
}

TEST_F(CCBReaderTest, WhatIsNoSoundDocumentGivesNullAndItsReason) {
  const Bytes sound = bytesOf({});
  // Puts any number of bytes in the place of a single one; what follows moves along with the
  // change in length.
  const auto changed = [&](std::size_t place, Bytes bytes) {
    bytes.insert(bytes.begin(), sound.begin(), sound.begin() + std::ptrdiff_t(place));
    bytes.insert(bytes.end(), sound.begin() + std::ptrdiff_t(place) + 1, sound.end());
    return bytes;
  };
  const std::string damaged = "CCBReader: " + folder + "/bad.ccbi is damaged: ";
  // Places follow the Writer's layout: byte 4 is the version, byte 6 the count of strings, and the
  // sixth byte from the end the index of the root's class. {0, 1, 0} reads as 255 strings, more
  // than the bytes left could hold, and 0x02 as index 1 in a table with one entry. The first two
  // cases lack the four opening letters and are refused without a log line.
  const std::pair<Bytes, std::string> cases[] = {
      {changed(0, {'c'}), ""},
      {{'i', 'b'}, ""},
      {changed(4, {0x14}), "WARNING! Incompatible ccbi file version (file: 4 reader: 5)"},
      {Bytes(sound.begin(), sound.end() - 1), damaged + "it ends too early"},
      {changed(6, {0, 0, 0, 0, 0, 1}), damaged + "a number is too long"},
      {changed(6, {0, 1, 0}), damaged + "it counts more than it holds"},
      {changed(sound.size() - 6, {0x02}), damaged + "it names a string that is not in its table"},
      {bytesOf({.root = {.properties = {{PropertyType(28), "new"}}}}), damaged + "Unexpected property type: '28'!"},
      {bytesOf({.root = chain(257)}), damaged + "its nodes stand too deep below each other"},
      {bytesOf({.root = {.kind = "Boat"}}), "no corresponding node loader for Boat"},
  };
  for (const auto& [bytes, said] : cases) {
    write("bad.ccbi", bytes);
    EXPECT_FALSE(reader->readNodeGraphFromFile("bad")) << said;
    EXPECT_EQ(said, log());
  }
  // Together with the case of 257 above, this pins the limit: 256 records below each other are
  // still read.
  EXPECT_TRUE(read({.root = chain(256)}));
}

TEST_F(CCBReaderTest, ARecordOfAnUnknownClassIsDroppedWithAllThatItHolds) {
  write("spinner", spinner(true));
  // The boat carries one of everything that could leave a trace: an outlet, an owner callback,
  // tracks, a nested document and children. The reader must still get past all its bytes, or the
  // sibling after it would be misread.
  Record boat = button("fire", OF_OWNER, 32);
  boat.kind = "Boat";
  boat.outlet = "boat";
  boat.tracks = {slide(0, 1), {SPRITE_FRAME, "displayFrame", {{0, {"", "missing.png"}}}}};
  boat.children = {item("quit", OF_ROOT), nested("spinner"), {.kind = "Oar"}, {.outlet = "mast"}};
  Node* root = read({true, {}, -1, {.children = {boat, {.outlet = "after", .properties = {tag(7)}}}}});
  // One line only: neither the unknown Oar nor the missing picture inside the boat is reported.
  EXPECT_EQ("no corresponding node loader for Boat", log());
  ASSERT_EQ(1, root->getChildrenCount());
  EXPECT_EQ(7, root->getChildren().at(0)->getTag());
  EXPECT_EQ("after", joined(managerOf(root)->getDocumentOutletNames()));
  EXPECT_TRUE(managerOf(root)->getDocumentCallbackNames().empty());
  EXPECT_TRUE(reader->getOwnerCallbackNames().empty());
  // The one node listed is the root; the spinner nested in the boat has left no manager behind.
  EXPECT_EQ(1, reader->getNodesWithAnimationManagers().size());
}

TEST_F(CCBReaderTest, OutletsAndCallbacksGoToTheirTargetAndThenToTheReadersHelper) {
  // A target takes names with its own prefix. "other" is meant for the root, which refuses it, so
  // it falls to the helper.
  Node* root = read({.root = {.kind = "Ship",
                              .properties = {tag(1), {FLOAT, "height", {3.f}}},
                              .children = {{.outlet = "shipMast", .properties = {tag(2)}},
                                           {.outlet = "ownerFlag", .outletOf = OF_OWNER, .properties = {tag(3)}},
                                           {.outlet = "other"},
                                           item("shipSail", OF_ROOT),
                                           item("resolvedByHelper", OF_OWNER),
                                           item("", OF_ROOT),
                                           button("ownerFire", OF_OWNER, 33)}}},
                    owner);
  const auto& children = root->getChildren();
  for (int i : {3, 4, 5}) static_cast<MenuItem*>(children[i])->activate();
  // The button listens to 33, which is 32 + 1, and is sent 34, which is 32 + 2. Only the shared
  // bit 32 gets through, so the owner hears "pressed 32" once.
  static_cast<extension::Control*>(children[6])->sendActionsForControlEvents(ControlEventBits(2 + 32));
  auto* ship = static_cast<Ship*>(root);
  EXPECT_EQ(Heard({"shipMast", "tapped"}), ship->heard);
  // The "tapped" comes from children[4]: the owner refuses "resolvedByHelper" and the helper
  // supplies the method, yet the method is called on the owner. That is why the helper's own list
  // holds no "tapped".
  EXPECT_EQ(Heard({"ownerFlag", "tapped", "pressed 32"}), owner->heard);
  EXPECT_EQ(Heard({"other"}), helper->heard);
  // A node that is itself a listener is told of its own loading, and the reader's listener is not;
  // tag 1 is therefore missing from the helper's list.
  EXPECT_EQ("1 ", ship->loaded);
  EXPECT_EQ("2 3 -1 -1 -1 -1 -1 ", helper->loaded);
  EXPECT_EQ(3, ship->getPositionZ());

  reader = nullptr;
  owner = nullptr;
  // The item is held before the frame runs, since the test has only bare pointers to the tree.
  const RefPtr<Node> kept = children[4];
  frame();
  static_cast<MenuItem*>(kept.get())->activate();  // its target is gone
}

TEST_F(CCBReaderTest, ADocumentSetsTheExtraPropertiesThatTheNestedOneOffers) {
  write("empty", {.root = {.kind = "CCBFile"}});
  // The ship's child nests one more document, read after the ship's extras. If that document's
  // empty list replaced the ship's, the outer values below would be lost.
  write("ship", {.root = {.kind = "Ship",
                          .extras = {{INTEGER, "shipGuns", {2}}, {STRING, "flag", {"red"}}},
                          .children = {nested("empty")}}});
  Record record = nested("ship");
  // Stands before the entry that names the file, and must still reach the node which that file
  // creates.
  record.properties.insert(record.properties.begin(), {INTEGER, "shipBefore", {1}});
  record.extras = {{INTEGER, "shipGuns", {8}}, {INTEGER, "shipSecret", {1}}, {STRING, "flag", {"black"}}};
  Node* root = read({.root = {.children = {record}}});
  auto* ship = dynamic_cast<Ship*>(root->getChildren().at(0));
  ASSERT_TRUE(ship);
  // The nested document's own value comes first and the outer one follows, so shipGuns is heard
  // with 2 and with 8. shipSecret is not offered by the ship document and is dropped.
  EXPECT_EQ(Heard({"shipBefore=1", "shipGuns=2", "shipGuns=8"}), ship->heard);
  EXPECT_EQ(Heard({"flag=red", "flag=black"}), helper->heard);
  // Loaded by two documents, the inner root and the outer record, but announced once.
  EXPECT_EQ("-1 ", ship->loaded);
  EXPECT_EQ(ship, managerOf(ship)->getRootNode());
}

TEST_F(CCBReaderTest, ANestedRootTakesThePlaceOfItsRecord) {
  write("part", {.root = {.kind = "CCSprite", .properties = {size(50, 50, 1), {CHECK, "visible", {byte(0)}}}}});
  const Record record{.kind = "CCBFile",
                      .properties = {position(3, 4),
                                     {DEGREES, "rotation", {30.f}},
                                     {SCALE_LOCK, "scale", {2.f, 3.f, 0u}},
                                     tag(9),
                                     nests("part")},
                      .children = {{}}};
  // The nested file stands last among the record's properties, so the values before it have to be
  // carried over to the node that replaces the record.
  Node* part = read({.root = {.properties = {size(40, 60)}, .children = {record}}})->getChildByTag(9);
  ASSERT_TRUE(dynamic_cast<Sprite*>(part));
  EXPECT_EQ(Vec2(3, 4), part->getPosition());
  EXPECT_EQ(30, part->getRotation());
  EXPECT_EQ(Vec2(2, 3), Vec2(part->getScaleX(), part->getScaleY()));
  // The nested root measures itself against the record's parent: 50 percent of 40 x 60.
  EXPECT_EQ(Size(20, 30), part->getContentSize());
  // The nested root hides itself, but the record's visibility, here the default, wins.
  EXPECT_TRUE(part->isVisible());
  // The nested document has no children; this one is the record's own.
  EXPECT_EQ(1, part->getChildrenCount());
}

TEST_F(CCBReaderTest, WhenTheRootRecordIsANestedDocumentBothTimelinesPlayOnIt) {
  Document inner = spinner();
  inner.root.properties = {size(100, 100, 1)};
  write("spinner", inner);
  Record record = nested("spinner");
  record.tracks = {slide(0, 10)};
  // Held weakly, so that the last check can see whether anything else keeps the node alive.
  const WeakPtr<Node> root = show({false, {{"slide"}}, 0, record});
  reader = nullptr;
  EXPECT_EQ(root, managerOf(root)->getRootNode());
  EXPECT_EQ(Size(101, 201), root->getContentSize());
  // After 1.01 s the slide has ended at 10 and the turn has begun again from 0. Half a second more
  // gives 50 degrees; had the extra 0.01 s been carried over, it would be 51.
  play(1.01f);
  play(0.5f);
  EXPECT_EQ(10, root->getPositionX());
  EXPECT_NEAR(50, root->getRotation(), 0.1);  // its second round
  root->removeFromParent();
  EXPECT_FALSE(root);
}

TEST_F(CCBReaderTest, ANestedDocumentThatCannotBeReadLeavesAnEmptyNode) {
  write("one", {.root = {.children = {nested("two")}}});
  // "./one" is the same file under another spelling, and the circle has to be noticed all the
  // same.
  write("two", {.root = {.children = {nested("./one")}}});
  Node* one = reader->readNodeGraphFromFile("one");
  EXPECT_EQ("CCBReader: the nested document " + folder + "/one.ccbi holds itself", log());
  EXPECT_EQ(0, one->getChildren().at(0)->getChildren().at(0)->getChildrenCount());

  // Documents 0 to 32 are read and 33 is refused, so 32 levels of nesting below the first are
  // allowed. The rest of the row is not opened, and the missing file 41 is not reported.
  for (int i = 0; i <= 40; ++i) write(std::to_string(i), {.root = {.children = {nested(std::to_string(i + 1))}}});
  EXPECT_TRUE(reader->readNodeGraphFromFile("0"));
  EXPECT_EQ("CCBReader: the nested document " + folder + "/33.ccbi lies too deep", log());

  // Either document alone stays under the limit of 256, but 200 and 200 add up, as depth is
  // counted across nested documents.
  write("deep", {.root = chain(200)});
  EXPECT_TRUE(read({.root = chain(200, nested("deep"))}));
  EXPECT_EQ("CCBReader: " + folder + "/deep.ccbi is damaged: its nodes stand too deep below each other", log());

  // Position is tried after the file's entry and without one, since a failed nesting must not cost
  // the record its other properties.
  const auto expectEmpty = [&](const std::vector<Entry>& properties, Text line) {
    Node* empty = load("CCBFile", properties);
    EXPECT_EQ(line, log());
    EXPECT_EQ(Vec2(1, 2), empty->getPosition());
    EXPECT_EQ(typeid(Node), typeid(*empty)) << "or scripts would not see it";
  };
  expectEmpty({nests("missing"), position(1, 2)}, "CCBReader: the nested document missing.ccbi can't be read");
  expectEmpty({position(1, 2)}, "");
  EXPECT_TRUE(load<extension::ScrollView>("CCScrollView", {{CCB_FILE, "container", {"missing"}}})->getContainer());
}

TEST_F(CCBReaderTest, DocumentsThatStandForTooMuchAreOneLogLine) {
  // Each document nests the next one twice, so nine small files stand for 1 + 2 + 4 + ... + 256 =
  // 511 nodes.
  for (int i = 0; i < 8; ++i) {
    const Record next = nested(std::to_string(i + 1));
    write(std::to_string(i), {.root = {.children = {next, next}}});
  }
  write("8", spinner());
  Document named{.timelines = {{"go"}}};
  // The Writer stores the repeated text once, yet the nine keyframes stand for 540,000 letters. A
  // single text of 60,000 still fits the two bytes of its length.
  for (int i = 0; i < 9; ++i) named.timelines[0].callbacks.push_back({0.f, std::string(60'000, 'x'), OF_OWNER});
  write("named", named);
  for (const char* name : {"0", "named"}) {
    EXPECT_TRUE(reader->readNodeGraphFromFile(name)) << name;
    const LoadBudget most("screen");
    // Leaves room for 200 nodes in the budget just opened. The same file passed a moment ago
    // without that outer budget, and the log line bears the outer budget's name.
    LoadBudget::takeNode(LoadBudget::mostNodes - 200);
    EXPECT_FALSE(reader->readNodeGraphFromFile(name)) << name;
    EXPECT_EQ("screen: with all that it nests it would make more than 100000 nodes, or as much of text", log());
  }
}

TEST_F(CCBReaderTest, NestedOwnerListsAreCarriedOverWithTheirEvents) {
  write("part", {true, {}, -1, {.outlet = "part", .outletOf = OF_OWNER, .children = {button("inner", OF_OWNER, 32)}}});
  Node* root = read(
      {true, {}, -1, {.children = {nested("part"), button("outer", OF_OWNER, 64), item("quit", OF_OWNER)}}}, owner);
  EXPECT_EQ("part", joined(reader->getOwnerOutletNames()));
  EXPECT_EQ(root->getChildren()[0], reader->getOwnerOutletNodes().at(0));
  EXPECT_EQ("inner outer quit", joined(reader->getOwnerCallbackNames()));
  // The three lists run in step. A menu item has no event of its own and is entered with 1.
  EXPECT_EQ("32 64 1", joined(reader->getOwnerCallbackControlEvents()));
  EXPECT_EQ(root->getChildren()[1], reader->getOwnerCallbackNodes().at(1));
  // A scripted document only lists its owner's names; nothing is assigned or bound to the owner
  // object.
  EXPECT_TRUE(owner->heard.empty());
}

TEST_F(CCBReaderTest, ASecondReadingHasItsOwnStringsAndManagerAndAddsToTheLists) {
  Node* first = read({true, {{"a"}}, -1, {.outlet = "first", .outletOf = OF_OWNER}});
  Node* second = read({true, {{"b"}}, -1, {.kind = "CCSprite", .outlet = "second", .outletOf = OF_OWNER}});
  EXPECT_TRUE(dynamic_cast<Sprite*>(second));
  EXPECT_EQ(first, managerOf(first)->getRootNode());
  EXPECT_EQ(second, managerOf(second)->getRootNode());
  // Sequence names belong to one reading, while the owner lists checked below keep growing as long
  // as the reader is used.
  EXPECT_EQ(-1, managerOf(second)->getSequenceId("a"));
  EXPECT_EQ("Controller", managerOf(second)->getDocumentControllerName());
  EXPECT_EQ("first second", joined(reader->getOwnerOutletNames()));
  EXPECT_EQ(managerOf(second), reader->getAnimationManagersForNodes().at(1));
}

TEST_F(CCBReaderTest, AFailedReadingLeavesNothingThatPlaysOrIsListed) {
  struct Watcher : NodeLoaderListener {
    void nodeLoaded(Node* node, NodeLoader*) override { nodes.emplace_back(node); }
    std::vector<WeakPtr<Node>> nodes;
  } watcher;
  reader = RefPtr<CCBReader>::adopt(new CCBReader(NodeLoaderLibrary::getInstance(), nullptr, nullptr, &watcher));
  write("spinner", spinner(true));
  write("wrapped", {true, {}, -1, nested("spinner")});
  Bytes bytes = bytesOf({true, {}, -1, {.outlet = "a", .children = {nested("wrapped"), item("b", OF_OWNER), {}}}});
  // The lost byte is the last child's count of children, so the reading fails when nearly all is
  // built.
  bytes.pop_back();
  EXPECT_FALSE(read(bytes));
  frame();
  // The node shared by wrapped and spinner, and the menu item. The cut child and the root were
  // never finished.
  ASSERT_EQ(2u, watcher.nodes.size());
  for (Node* node : watcher.nodes) EXPECT_FALSE(node);
  EXPECT_TRUE(reader->getOwnerCallbackNames().empty() && reader->getOwnerCallbackControlEvents().empty());
  EXPECT_TRUE(reader->getAnimationManager()->getDocumentOutletNames().empty());
}

TEST_F(CCBReaderTest, DamagedDocumentsGiveATreeOrNull) {
  write("spinner", spinner());
  Record part = nested("spinner");
  // Easing 5 carries an option in the file, while 8, used further down, does not; damage thus
  // meets both forms of a key.
  part.tracks = {slide(0, 9), {SCALE_LOCK, "scale", {{0, {1.f, 1.f}, 5, 0.3f}, {0.1f, {2.f, 2.f}}}}};
  part.extras = {tag(3)};
  const Record sprite{
      .kind = "CCSprite",
      .outlet = "ownerSprite",
      .tracks = {{SPRITE_FRAME, "displayFrame", {{0.01f, {"squares.plist", "blue"}}}},
                 {COLOR3, "color", {{0, {byte(1), byte(2), byte(3)}}, {1, {byte(9), byte(9), byte(9)}}}},
                 {BYTE, "opacity", {{0, {byte(1)}, 8}, {1, {byte(9)}}}}},
      .properties = {picture("displayFrame", "red"), position(5, 5, 4), size(9, 9, 3)}};
  const Record view{.kind = "CCScrollView", .properties = {{CCB_FILE, "container", {"spinner"}}}};
  const Record menu{.kind = "CCMenu", .children = {item("ownerQuit", OF_OWNER)}};
  const Bytes sound =
      bytesOf({false, {{"go", 0.02f, 0, {{0.01f, "ownerGo", OF_OWNER}}}}, 0, {.children = {part, sprite, view, menu}}});
  int trees = 0;
  testing::internal::CaptureStdout();
  damage(sound, [&](const Bytes& bytes) {
    Node* root = read(bytes, owner);
    if (!root) return;
    scene->addChild(root);
    // The 0.02 s timeline repeats itself and calls the owner at 0.01 s, so a run of 0.03 s steps
    // passes both its callback and its restart.
    if (++trees % 4 == 0) frames(2, 0.03);
    root->removeFromParent();
  });
  testing::internal::GetCapturedStdout();
  // Guards the test itself: if nearly all damaged input were refused at once, the trees would
  // hardly be exercised.
  EXPECT_GT(trees, 100);
}

}  // namespace documents
