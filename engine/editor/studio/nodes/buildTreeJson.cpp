/*
 * Builds a tree of engine nodes from a parsed JSON document and returns its root, or null.
 * buildTree first stores the file's version in Load::state() and adds the sprite sheets to the
 * SpriteFrameCache, since the nodes made after that read both. loadNode then takes one record,
 * finds its class in nodeLoaders, lets that loader make the node from the record's options, and
 * calls itself for the children. A node that its loader can't make is reported and left out with
 * its children, while its siblings are still built.
 */
#include <algorithm>

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/attachChild.h"
#include "engine/editor/studio/nodes/CSLoader.h"
#include "engine/editor/studio/nodes/NodeReaderProtocol.h"
#include "engine/editor/studio/nodes/buildTree.h"
#include "engine/editor/studio/scenes/ComAudio.h"
#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/editor/studio/widget-readers/WidgetReaderProtocol.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Widget.h"

namespace studio {

using namespace engine;

namespace {

// ---- What nodes share. Neutral values are not set, so that a sprite keeps its size and a nested file its own ----

void setSkewsAndActionTag(Node* node, JsonCursor options) {
  static constexpr std::pair<const char*, void (Node::*)(float)> skews[] = {
      {"rotationSkewX", &Node::setRotationSkewX},
      {"rotationSkewY", &Node::setRotationSkewY},
      {"skewX", &Node::setSkewX},
      {"skewY", &Node::setSkewY},
  };
  for (const auto& [key, set] : skews)
    if (const float degrees = options[key].asFloat(); degrees != 0) (node->*set)(degrees);
  // Set even for the tag 0; it takes the place of a user object that the node already had.
  node->setUserObject(timeline::ActionTimelineData::create(options["actionTag"].asInt()));
}

// Passes null through, so that a loader can hand over the result of a create() unchecked. A pair
// is set whole as soon as one half differs from the neutral value: x 0 and y 5 give the position
// (0, 5).
Node* initNode(Node* node, JsonCursor options) {
  if (!node) return nullptr;
  // An absent channel counts as 255, which leaves opacity and colour alone. The cast keeps the low
  // eight bits, so 256 would become 0.
  const auto channel = [&](const char* key) { return std::uint8_t(options[key].asInt(255)); };
  const Vec2 position(options["x"].asFloat(), options["y"].asFloat());
  const Vec2 anchorPoint(options["anchorPointX"].asFloat(0.5f), options["anchorPointY"].asFloat(0.5f));
  const Size size(options["width"].asFloat(), options["height"].asFloat());
  const Color3B color(channel("colorR"), channel("colorG"), channel("colorB"));

  if (position.x != 0 || position.y != 0) node->setPosition(position);
  if (const float scale = options["scaleX"].asFloat(1); scale != 1) node->setScaleX(scale);
  if (const float scale = options["scaleY"].asFloat(1); scale != 1) node->setScaleY(scale);
  if (const float degrees = options["rotation"].asFloat(); degrees != 0) node->setRotation(degrees);
  setSkewsAndActionTag(node, options);
  // A record with (0.5, 0.5), or with no anchor point, leaves the node the one that its class gave
  // it.
  if (anchorPoint.x != 0.5f || anchorPoint.y != 0.5f) node->setAnchorPoint(anchorPoint);
  if (size.width != 0 || size.height != 0) node->setContentSize(size);
  if (const int order = options["ZOrder"].asInt(); order != 0) node->setLocalZOrder(order);
  if (!options["visible"].asBool()) node->setVisible(false);
  if (const std::uint8_t opacity = channel("opacity"); opacity != 255) node->setOpacity(opacity);
  if (color != Color3B::WHITE) node->setColor(color);
  node->setTag(options["tag"].asInt());
  return node;
}

// ---- The classes: null for a node that can't be made ----

Node* loadSimpleNode(JsonCursor options) { return initNode(Node::create(), options); }

// Without a file name the result is an empty node, which can still carry the record's children.
// Otherwise the options go on top of the nested file's root: neutral values leave it as it is, but
// its tag and user object are replaced.
Node* loadSubGraph(JsonCursor options) {
  const std::string fileName = options["fileName"].asText();
  return initNode(fileName.empty() ? Node::create() : CSLoader::createNode(fileName), options);
}

Node* loadSprite(JsonCursor options) {
  Sprite* sprite = nullptr;
  if (const std::string name = options["fileName"].asText(); !name.empty()) {
    // The name is tried as a frame of the sheets loaded before, and only then as a picture file.
    // That path is a plain concatenation, so jsonPath has to end with its separator.
    SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
    sprite = frame ? Sprite::createWithSpriteFrame(frame) : Sprite::create(Load::state().jsonPath + name);
  }
  // A missing picture doesn't lose the node: an empty sprite keeps its place, its properties and
  // its children.
  if (!sprite) sprite = Sprite::create();
  initNode(sprite, options);
  sprite->setFlippedX(options["flipX"].asBool());
  sprite->setFlippedY(options["flipY"].asBool());
  return sprite;
}

Node* loadParticle(JsonCursor options) {
  ParticleSystemQuad* particles = ParticleSystemQuad::create(options["plistFile"].asText());
  // Comes after create(), so that the record's number wins over the one from the plist.
  if (particles) particles->setTotalParticles(options["particleNum"].asInt());
  return initNode(particles, options);
}

// A file name wins over embedded XML. The XML needs its resource path too; if either is empty
// there is no map, and loadNode reports the node.
Node* loadTMXTiledMap(JsonCursor options) {
  if (const std::string file = options["tmxFile"].asText(); !file.empty()) return TMXTiledMap::create(file);
  const std::string text = options["tmxString"].asText();
  const std::string resourcePath = options["resourcePath"].asText();
  return text.empty() || resourcePath.empty() ? nullptr : TMXTiledMap::createWithXML(text, resourcePath);
}

// Both the reader and the widget are looked up by the name that getGUIClassName returns, not by
// the one in the record. The reader is checked first, so no widget is created that nothing could
// fill. It sets the properties in place of initNode; the skews and the action tag are added
// afterwards.
Node* loadWidget(JsonCursor options) {
  const std::string className = getGUIClassName(options["classname"].asText());
  auto* reader = dynamic_cast<WidgetReaderProtocol*>(findReader(className));
  if (!reader) return nullptr;
  auto* widget = dynamic_cast<ui::Widget*>(ObjectFactory::getInstance()->createObject(className));
  if (!widget) return nullptr;
  reader->setPropsFromJsonDictionary(widget, options);
  setSkewsAndActionTag(widget, options);
  return widget;
}

// A row with a name alone gets loadWidget from the member's initializer; a class that needs its
// own loader names it. Names are compared exactly, and a class without a row is reported as
// unknown.
constexpr struct NodeLoader {
  std::string_view className;
  Node* (*load)(JsonCursor options) = loadWidget;
} nodeLoaders[] = {
    {"Node", loadSimpleNode},
    {"SubGraph", loadSubGraph},
    {"Sprite", loadSprite},
    {"Particle", loadParticle},
    {"TMXTiledMap", loadTMXTiledMap},
    // clang-format off
    {"Widget"}, {"Button"}, {"CheckBox"}, {"ImageView"}, {"LoadingBar"}, {"Slider"},
    {"Text"}, {"TextAtlas"}, {"TextBMFont"}, {"TextField"}, {"Label"}, {"LabelAtlas"}, {"LabelBMFont"},
    {"Layout"}, {"Panel"}, {"ScrollView"}, {"ListView"}, {"PageView"},
    // clang-format on
};

// Stores the file and the loop flag without preloading or playing anything, unlike
// ComAudio::serialize().
Component* loadComAudio(JsonCursor record) {
  ComAudio* audio = ComAudio::create();
  audio->setName(record["componentName"].asText());
  audio->setEnabled(record["componentEnabled"].asBool());
  audio->setFile(record["comAudioFilePath"].asText());
  audio->setLoop(record["comAudioloop"].asBool());
  return audio;
}

// ---- The tree ----

Node* loadNode(JsonCursor record) {
  // Held until the children are done, so the levels of nested records exist at the same time. One
  // that is not ok ends this branch before anything is made.
  const Load::Level level;
  if (!level.ok()) return nullptr;
  const std::string className = record["classname"].asText();
  const JsonCursor options = record["options"];
  const NodeLoader* loader = std::ranges::find(nodeLoaders, className, &NodeLoader::className);
  // For an unknown class the loader is the end of the table and must not be dereferenced.
  const bool isKnown = loader != std::end(nodeLoaders);
  Node* node = isKnown ? loader->load(options) : nullptr;
  if (!node) {
    Load::report("a node of the class \"" + className +
                 "\" is left out: " + (isKnown ? "it could not be made" : "there is no such class"));
    return nullptr;
  }

  for (JsonCursor component : options["components"])
    if (component["componentType"].asText() == std::string_view("ComAudio"))
      node->addComponent(loadComAudio(component));
  // Chosen once for all children of this node. Any other version text, including the empty one of
  // a file that names none, gives ANCHOR_POINT.
  const auto origin = Load::state().fileVersion == "3.x" ? ChildOrigin::LOWER_LEFT_CORNER : ChildOrigin::ANCHOR_POINT;
  // A child that was left out arrives at attachChild as null.
  for (JsonCursor child : record["children"]) attachChild(node, loadNode(child), origin);
  return node;
}

// Each tool that exports puts its own name before the word.
std::string versionOf(JsonCursor document) {
  // The first match in the document's order wins, and the case of the word counts.
  for (JsonCursor member : document)
    if (member.name().ends_with("Version")) return member.asText();
  return "";
}

// The two arrays run in parallel: texturesPng[i] is the picture for textures[i]. An entry without
// a sheet is skipped without shifting the others, and one without a picture is added by its sheet
// alone.
void loadSheets(JsonCursor document) {
  const JsonCursor sheets = document["textures"];
  for (int i = 0; i < sheets.size(); ++i) {
    const std::string sheet = inFolder(Load::state().jsonPath, sheets.at(i).asText());
    const std::string picture = inFolder(Load::state().jsonPath, document["texturesPng"].at(i).asText());
    if (sheet.empty()) continue;
    if (picture.empty())
      SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet);
    else
      SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet, picture);
  }
}

}  // namespace

// Only a missing or malformed root record is refused here. The version and the sheets must be in
// place before loadNode runs, because loadNode picks the children's origin by the one and
// loadSprite finds its frames in the other.
Node* buildTree(const JsonCursor& document) {
  if (!document["nodeTree"].isObject()) {
    Load::refuse("the file holds no nodes");
    return nullptr;
  }
  Load::state().fileVersion = versionOf(document);
  loadSheets(document);
  return loadNode(document["nodeTree"]);
}

}  // namespace studio
