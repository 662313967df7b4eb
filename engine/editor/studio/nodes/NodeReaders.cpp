/*
 * Writes the options of nodes that aren't widgets from design XML, and makes or fills the nodes
 * from those options. Both directions meet in NodeReader: createCommonOptions writes the table of
 * shared properties, which the other readers put into their own, and setCommonProps applies it to
 * a node. Readers for a file add a resource written by FlatBuffersSerializer, whose mode decides
 * between file and sprite frame. Options have to be verified by the same reader before they are
 * read, because tableOf merely casts them.
 */
#include "engine/editor/studio/nodes/NodeReaders.h"

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/editor/studio/nodes/FlatBuffersSerializer.h"
#include "engine/editor/studio/scenes/ComAudio.h"
#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/numbers.h"
#include "engine/scene/sprite/Sprite.h"

namespace studio {

using namespace engine;

namespace {

// These names are what findReader builds from a class name. The function behind each gives the
// shared instance, not a new one, so a reader can't keep anything about a single node.
const ObjectFactory::TInfo types[] = {
    {"NodeReader", NodeReader::createInstance},       {"SingleNodeReader", SingleNodeReader::createInstance},
    {"SpriteReader", SpriteReader::createInstance},   {"ParticleReader", ParticleReader::createInstance},
    {"GameMapReader", GameMapReader::createInstance},
};

// The table of a node that shows one file. `create` is its writer.
csb::OptionsOffset createFileOptions(const DesignElement& element, csb::Builder& builder, ResourceUse use,
                                     auto create) {
  // Both offsets are complete before `create` begins the table around them. It takes them in this
  // order, and `.o` drops the type of the table so that readers can share one return type.
  const auto common = NodeReader::createCommonOptions(element, builder);
  const auto file = FlatBuffersSerializer::getInstance()->createResourceData(element.child("FileData"), builder, use);
  return create(builder, common, file).o;
}

// Empty for a resource of another type.
std::string localPath(const csb::ResourceData* resource) {
  return resource && resource->resourceType() == csb::LOCAL_FILE ? csb::text(resource->path()) : "";
}

template <class Kind, class Reader>
Node* createFromFile(Reader* reader, const csb::AnyOptions* options) {
  // An empty path, or a file that Kind can't load, gives null. The loader then reports the node
  // and leaves it out.
  const std::string path = localPath(reader->tableOf(options).fileNameData());
  Node* node = path.empty() ? nullptr : Kind::create(path);
  if (node) reader->setPropsWithFlatBuffers(node, options);
  return node;
}

}  // namespace

// ---- NodeReader ----

csb::OptionsOffset NodeReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  // This reader's table is the common one itself, with no table around it as in the other readers.
  return createCommonOptions(element, builder).o;
}

void NodeReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  // Where a node has no options, tableOf gives an empty table, and the defaults of its fields
  // apply.
  setCommonProps(node, &tableOf(options));
}

Node* NodeReader::createNodeWithFlatBuffers(const csb::AnyOptions* options) {
  Node* node = Node::create();
  setPropsWithFlatBuffers(node, options);
  return node;
}

flatbuffers::Offset<csb::WidgetOptions> NodeReader::createCommonOptions(const DesignElement& element,
                                                                        csb::Builder& builder, Callbacks callbacks) {
  // `property` names a child element and `attribute` a number on it. The fallback matters for
  // "Scale": without that element the node gets 1 and 1, not a size of nothing.
  const auto number = [&](const char* property, const char* attribute, float otherwise = 0) {
    return element.property(property).number(attribute, otherwise);
  };
  // Without "CColor" all four channels are 255, an opaque white that tints nothing.
  const auto channel = [&](const char* name) { return std::uint8_t(element.property("CColor").integer(name, 255)); };
  // A null text leaves the field out of the table, so nodes that aren't widgets carry no callback.
  const auto callback = [&](const char* name) { return callbacks == WITH_CALLBACKS ? element.text(name) : nullptr; };

  const csb::RotationSkew rotationSkew(element.number("RotationSkewX"), element.number("RotationSkewY"));
  const csb::Position position(number("Position", "X"), number("Position", "Y"));
  const csb::Scale scale(number("Scale", "ScaleX", 1), number("Scale", "ScaleY", 1));
  // The attributes of the anchor point really are called "ScaleX" and "ScaleY". Without the
  // element it is written as 0 and 0, which setCommonProps does apply, as it differs from 0.5.
  const csb::AnchorPoint anchorPoint(number("AnchorPoint", "ScaleX"), number("AnchorPoint", "ScaleY"));
  const csb::Color color(channel("A"), channel("R"), channel("G"), channel("B"));
  const csb::FlatSize size(number("Size", "X"), number("Size", "Y"));
  return csb::CreateWidgetOptionsDirect(
      builder, element.text("Name"), element.integer("ActionTag"), &rotationSkew, element.integer("ZOrder"),
      element.flag("VisibleForFrame", true), std::uint8_t(element.integer("Alpha", 255)), element.integer("Tag"),
      &position, &scale, &anchorPoint, &color, &size, element.flag("FlipX"), element.flag("FlipY"),
      /*ignoreSize=*/false, element.flag("TouchEnable"), element.text("FrameEvent"), /*customProperty=*/"",
      callback("CallBackType"), callback("CallBackName"));
}

// Most neutral values are not set: the root of a nested file, which comes here twice, keeps its own then.
void NodeReader::setCommonProps(Node* node, const csb::WidgetOptions* table) {
  const csb::WidgetOptions& options = csb::orEmpty(table);
  const Vec2 scale = csb::toVec2(options.scale());
  const Vec2 rotationSkew = csb::toVec2(options.rotationSkew());
  const Vec2 anchorPoint = csb::toVec2(options.anchorPoint());
  node->setName(csb::text(options.name()));
  node->setPosition(csb::toVec2(options.position()));
  // Set values replace and don't multiply: a nested root that its own file scales by 2 stays at 2
  // when it is placed with 1, and becomes 3, not 6, when it is placed with 3.
  if (scale.x != 1) node->setScaleX(scale.x);
  if (scale.y != 1) node->setScaleY(scale.y);
  if (rotationSkew.x != 0) node->setRotationSkewX(rotationSkew.x);
  if (rotationSkew.y != 0) node->setRotationSkewY(rotationSkew.y);
  // With 0.5 and 0.5 the node keeps the anchor point it already has, be it from its class or from
  // its own file.
  if (anchorPoint.x != 0.5f || anchorPoint.y != 0.5f) node->setAnchorPoint(anchorPoint);
  if (options.zOrder() != 0) node->setLocalZOrder(options.zOrder());
  // Can hide but not show: a nested root that its own file hides stays hidden, even if the node
  // that places it is visible.
  if (!options.visible()) node->setVisible(false);
  // Size, colour and tag are set without a test, like name and position, so for a nested root the
  // values of the placing node win.
  node->setContentSize(csb::toSize(options.size()));
  if (options.alpha() != 255) node->setOpacity(options.alpha());
  node->setColor(csb::toColor(options.color()));
  node->setTag(options.tag());
  // Carries the action tag, the number by which the timelines of the animation name their node.
  node->setUserObject(timeline::ActionTimelineData::create(options.actionTag()));
  // Lets the children take on the colour and opacity set above.
  node->setCascadeColorEnabled(true);
  node->setCascadeOpacityEnabled(true);
}

// ---- SingleNodeReader ----

csb::OptionsOffset SingleNodeReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  // Wraps the common table as the first field of its own, where NodeReaderOf looks for it.
  return csb::CreateSingleNodeOptions(builder, createCommonOptions(element, builder)).o;
}

// ---- SpriteReader ----

csb::OptionsOffset SpriteReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  return createFileOptions(element, builder, ResourceUse::PICTURE, csb::CreateSpriteOptions);
}

void SpriteReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* sprite = dynamic_cast<Sprite*>(node);
  // A node that is no sprite has no picture or flip to set, and gets just the common options.
  if (!sprite) return NodeReaderOf::setPropsWithFlatBuffers(node, options);
  const csb::ResourceData& picture = csb::orEmpty(tableOf(options).fileNameData());
  // Without a path the sprite stays without a picture. For a sprite frame the path is the name of
  // the frame, whose sheet has to be loaded by now; buildTree sees to that before it makes nodes.
  if (const std::string path = csb::text(picture.path()); !path.empty()) {
    if (picture.resourceType() == csb::LOCAL_FILE) sprite->setTexture(path);
    if (picture.resourceType() == csb::SPRITE_FRAME) sprite->setSpriteFrame(path);
  }
  const csb::WidgetOptions& common = csb::orEmpty(tableOf(options).nodeOptions());
  // Comes after the picture, so that the size in the options has the last word.
  setCommonProps(sprite, &common);
  // The alpha of the colour overrides the opacity just set, unless it is 255. With "Alpha" 200 and
  // a colour alpha of 128 the sprite ends at 128; with 255 it stays at 200.
  if (common.color() && common.color()->a() != 255) sprite->setOpacity(common.color()->a());
  if (common.flipX()) sprite->setFlippedX(true);
  if (common.flipY()) sprite->setFlippedY(true);
}

Node* SpriteReader::createNodeWithFlatBuffers(const csb::AnyOptions* options) {
  // Made in any case, so a sprite without a picture still carries its children, unlike a particle
  // system or map without its file.
  Sprite* sprite = Sprite::create();
  setPropsWithFlatBuffers(sprite, options);
  return sprite;
}

int SpriteReader::getResourceType(const std::string& designType) const {
  // Asks with PICTURE, the default, so the answer depends on whether the serializer is simulating.
  return FlatBuffersSerializer::getInstance()->getResourceType(designType);
}

// ---- ParticleReader and GameMapReader ----

csb::OptionsOffset ParticleReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  return createFileOptions(element, builder, ResourceUse::ALWAYS_A_FILE, csb::CreateParticleSystemOptions);
}

Node* ParticleReader::createNodeWithFlatBuffers(const csb::AnyOptions* options) {
  return createFromFile<ParticleSystemQuad>(this, options);
}

csb::OptionsOffset GameMapReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  return createFileOptions(element, builder, ResourceUse::ALWAYS_A_FILE, csb::CreateGameMapOptions);
}

Node* GameMapReader::createNodeWithFlatBuffers(const csb::AnyOptions* options) {
  return createFromFile<TMXTiledMap>(this, options);
}

// ---- ProjectNodeReader ----

csb::OptionsOffset ProjectNodeReader::createOptionsWithFlatBuffers(const DesignElement& element,
                                                                   csb::Builder& builder) {
  const std::string path = element.child("FileData").text("Path");
  // "ui/hero.csd" becomes "ui/hero.csb", and a name without a dot just gets the suffix. An empty
  // path stays empty, by which the loader knows that no file was named.
  return createOptions(element, builder, path.empty() ? path : path.substr(0, path.rfind('.')) + ".csb");
}

csb::OptionsOffset ProjectNodeReader::createOptions(const DesignElement& element, csb::Builder& builder,
                                                    const std::string& fileName) {
  // The name is stored as given. The converter calls this directly with the name of the design
  // file, which is then nested unexported.
  return csb::CreateProjectNodeOptionsDirect(builder, createCommonOptions(element, builder), fileName.c_str()).o;
}

// ---- ComAudioReader ----

csb::OptionsOffset ComAudioReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  // A lambda in place of the plain writer, because this table has more fields between the common
  // options and the file. The volume is read as a decimal number and stored as a whole one.
  return createFileOptions(element, builder, ResourceUse::ALWAYS_A_FILE, [&](csb::Builder&, auto common, auto file) {
    return csb::CreateComAudioOptionsDirect(builder, common, element.text("Name"), /*enabled=*/false,
                                            element.flag("Loop"), toInt(element.number("Volume")), file);
  });
}

ComAudio* ComAudioReader::createComAudioWithFlatBuffers(const csb::AnyOptions* options) const {
  const csb::ComAudioOptions& table = tableOf(options);
  ComAudio* audio = ComAudio::create();
  // The path is empty for a sound that isn't a local file.
  audio->setFile(localPath(table.fileNameData()).c_str());
  audio->setName(csb::text(table.name()));
  audio->setLoop(table.loop());
  return audio;
}

}  // namespace studio
