/*
 * Turns design XML into a finished flat buffer. The content element is looked up first, then its
 * "Animation" and "ObjectData" parts become the action and the node tree, and the root table joins
 * them last. A flat buffer doesn't allow one table to be begun inside another, so the inner ones
 * are finished first and passed upwards as offsets. Readers that write a picture call back into
 * createResourceData, which gathers the names of sheets in `textures`; that list is written after
 * both parts, when it is complete.
 */
#include "engine/editor/studio/nodes/FlatBuffersSerializer.h"

#include <tinyxml2.h>

#include <utility>

#include "engine/director/Director.h"
#include "engine/editor/studio/nodes/NodeReaders.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"

namespace studio {

using namespace engine;
using flatbuffers::Offset;

namespace {

// Exists for the side effect of its initializer, which asks the Director to destroy the
// serializer's instance when it ends.
[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(FlatBuffersSerializer::destroyInstance);
  return true;
}();

// The outer "Content" element has attributes. The search goes down where it can and on where it can't, never back up.
const tinyxml2::XMLElement* findContent(const tinyxml2::XMLDocument& document) {
  const tinyxml2::XMLElement* element = document.RootElement() ? document.RootElement()->FirstChildElement() : nullptr;
  // For a root with an empty "PropertyGroup" and then a "Content" with attributes around a plain
  // one, the search meets the group, goes on to the outer "Content", down into it, and stops at
  // the inner. Null means that the way ended without a match.
  while (element && (element->Name() != std::string_view("Content") || element->FirstAttribute()))
    element = element->FirstChildElement() ? element->FirstChildElement() : element->NextSiblingElement();
  return element;
}

// ---- The tree ----

csb::OptionsOffset createOptions(const DesignElement& element, const std::string& className, csb::Builder& builder) {
  // A nested design file keeps its name: it is converted in its turn.
  if (className == "ProjectNode")
    return ProjectNodeReader::createOptions(element, builder, element.child("FileData").text("Path"));
  NodeReaderProtocol* reader = className == "SimpleAudio" ? ComAudioReader::getInstance() : findNodeReader(className);
  if (!reader) reader = SingleNodeReader::getInstance();
  return reader->createOptionsWithFlatBuffers(element, builder);
}

// The XML parser limits the depth.
Offset<csb::NodeTree> createNodeTree(const DesignElement& element, const std::string& type, csb::Builder& builder) {
  // "SpriteObjectData" gives "Sprite". A type without that ending stays whole, since find returns
  // npos.
  const std::string className = type.substr(0, type.find("ObjectData"));
  const auto options = csb::CreateOptions(builder, createOptions(element, className, builder));
  std::vector<Offset<csb::NodeTree>> children;
  if (const auto lists = element.child("Children").each(); !lists.empty())
    for (const DesignElement& child : lists.front().children().each())
      children.push_back(createNodeTree(child, child.text("ctype", "NodeObjectData"), builder));
  return csb::CreateNodeTreeDirect(builder, className.c_str(), &children, options, element.text("CustomClassName"));
}

// ---- The animation ----

Offset<csb::FrameEntry> createFrameEntry(const DesignElement& frame, std::string_view type, csb::Builder& builder) {
  const int index = frame.integer("FrameIndex");
  const bool tween = frame.flag("Tween", true);
  // `table` arrives as an offset, so the frame's own table is finished before the builder of the
  // entry opens another. The entry then sets just the field that `add` names.
  const auto entryWith = [&](auto add, auto table) {
    csb::FrameEntryBuilder entry(builder);
    (entry.*add)(table);
    return entry.Finish();
  };
  const auto entryWithPoint = [&](auto add) {
    const csb::Position point(frame.number("X"), frame.number("Y"));
    return entryWith(add, csb::CreatePointFrame(builder, index, tween, &point));
  };

  using Entry = csb::FrameEntryBuilder;
  if (type == "RotationSkewFrame") return entryWithPoint(&Entry::add_rotationSkewFrame);
  if (type == "AnchorPointFrame") return entryWithPoint(&Entry::add_anchorPointFrame);
  if (type == "PositionFrame") return entryWithPoint(&Entry::add_positionFrame);
  if (type == "ScaleFrame") return entryWithPoint(&Entry::add_scaleFrame);
  if (type == "VisibleFrame")  // the one kind whose "Tween" is a number
    return entryWith(&Entry::add_visibleFrame,
                     csb::CreateBoolFrame(builder, index, frame.integer("Tween", 1) != 0, frame.flag("Value")));
  if (type == "ZOrderFrame")
    return entryWith(&Entry::add_zOrderFrame, csb::CreateIntFrame(builder, index, tween, frame.integer("Value")));
  if (type == "EventFrame")
    return entryWith(&Entry::add_eventFrame, csb::CreateEventFrameDirect(builder, index, tween, frame.text("Value")));
  if (type == "ColorFrame") {
    // Alpha stands on the frame, the other three on the element inside it. The values are cut to
    // eight bits: 256 would become 0.
    const auto channel = [&](const char* name) { return std::uint8_t(frame.children().integer(name)); };
    const csb::Color color(std::uint8_t(frame.integer("Alpha")), channel("R"), channel("G"), channel("B"));
    return entryWith(&Entry::add_colorFrame, csb::CreateColorFrame(builder, index, tween, &color));
  }
  if (type == "TextureFrame") {
    // With PICTURE, the sheet of a sprite frame goes on the list of the file, so a sheet that the
    // animation alone uses is loaded as well.
    const auto picture =
        FlatBuffersSerializer::getInstance()->createResourceData(frame.children(), builder, ResourceUse::PICTURE);
    return entryWith(&Entry::add_textureFrame, csb::CreateTextureFrame(builder, index, tween, picture));
  }
  // A frame of an unknown type becomes an entry without a field, so the timeline keeps as many
  // entries as the XML has frames.
  return csb::CreateFrameEntry(builder);
}

Offset<csb::TimeLine> createTimeLine(const DesignElement& timeline, csb::Builder& builder) {
  // The kind is an attribute of the timeline, and its frames are all converted as that kind.
  // "ActionTag" is also written into the common options of a node, which ties the two together.
  const char* type = timeline.text("FrameType");
  std::vector<Offset<csb::FrameEntry>> frames;
  for (const DesignElement& frame : timeline.children().each())
    frames.push_back(createFrameEntry(frame, type, builder));
  return csb::CreateTimeLineDirect(builder, type, timeline.integer("ActionTag"), &frames);
}

Offset<csb::NodeAction> createNodeAction(const DesignElement& animation, csb::Builder& builder) {
  std::vector<Offset<csb::TimeLine>> timelines;
  for (const DesignElement& timeline : animation.children().each())
    timelines.push_back(createTimeLine(timeline, builder));
  return csb::CreateNodeActionDirect(builder, animation.integer("Duration"), animation.number("Speed"), &timelines);
}

}  // namespace

// ---- Converting ----

csb::Builder* FlatBuffersSerializer::createFlatBuffersWithXMLFileForSimulator(const std::string& designFile) {
  const std::string text = FileUtils::getInstance()->getStringFromFile(designFile);
  tinyxml2::XMLDocument document;
  const bool isXml = document.Parse(text.data(), text.size()) == tinyxml2::XML_SUCCESS;
  const tinyxml2::XMLElement* content = isXml ? findContent(document) : nullptr;
  if (!content) {
    tellMistake(designFile + ": the file is missing, damaged, or no design file");
    return nullptr;
  }

  // Becomes `lastBuilder` only when it is finished: a file refused above leaves the result of the
  // conversion before it in place.
  auto builder = std::make_unique<csb::Builder>();
  // An offset that is never assigned stays null, and its field is then absent from the root. An
  // action may be missing; buildTree refuses a file without nodes.
  Offset<csb::NodeAction> action;
  Offset<csb::NodeTree> nodeTree;
  textures.clear();
  for (auto* part = content->FirstChildElement(); part; part = part->NextSiblingElement()) {
    const std::string_view name = part->Name();
    if (name == "Animation") action = createNodeAction(part, *builder);
    if (name == "ObjectData") nodeTree = createNodeTree(part, "NodeObjectData", *builder);
  }
  // Has to follow the loop, in which the readers fill the list. A sheet stands in it as often as
  // it was met, and the exchange leaves the member empty.
  const auto sheets = builder->CreateVectorOfStrings(std::exchange(textures, {}));
  const auto pictures = builder->CreateVectorOfStrings(std::vector<std::string>());  // design files name none
  builder->Finish(csb::CreateCsbRoot(*builder, sheets, pictures, nodeTree, action));
  lastBuilder = std::move(builder);
  return lastBuilder.get();
}

CsbFile FlatBuffersSerializer::simulate(const std::string& designFile) {
  // Set before the conversion, because getResourceType reads it while the tree is written.
  isSimulator = true;
  const csb::Builder* builder = createFlatBuffersWithXMLFileForSimulator(designFile);
  if (!builder) return CsbFile();
  Data bytes;
  // The bytes belong to the builder, so they are copied before it is deleted.
  bytes.copy(builder->GetBufferPointer(), builder->GetSize());
  deleteFlatBufferBuilder();
  return CsbFile(designFile, std::move(bytes));
}

// ---- For readers ----

Offset<csb::ResourceData> FlatBuffersSerializer::createResourceData(const DesignElement& element, csb::Builder& builder,
                                                                    ResourceUse use) {
  const char* plist = "";
  // Stays so unless the element's "Type" says otherwise. ALWAYS_A_FILE skips that question, and so
  // never lists a sheet.
  int type = csb::LOCAL_FILE;
  for (const DesignElement& each : element.each()) {
    plist = each.text("Plist", plist);
    const char* designType = each.text("Type", nullptr);
    if (designType && use != ResourceUse::ALWAYS_A_FILE) type = getResourceType(designType, use);
    if (type == csb::SPRITE_FRAME && use != ResourceUse::UNLISTED) textures.push_back(plist);
  }
  return csb::CreateResourceDataDirect(builder, element.text("Path"), plist, type);
}

int FlatBuffersSerializer::getResourceType(const std::string& designType, ResourceUse use) const {
  // "MarkedSubImage" is the type that depends on the situation: with PICTURE and no simulator
  // `packs` is true and it gives SPRITE_FRAME, but in the simulator, or with UNPACKED_PICTURE, it
  // gives LOCAL_FILE. A name that isn't compared here counts as a sprite frame.
  const bool packs = !isSimulator && use != ResourceUse::UNPACKED_PICTURE;
  const bool isFile = designType == "Normal" || designType == "Default" || (designType == "MarkedSubImage" && !packs);
  return isFile ? csb::LOCAL_FILE : csb::SPRITE_FRAME;
}

std::string FlatBuffersSerializer::getGUIClassName(const std::string& className) {
  // Without the qualification the member would find itself and call itself forever.
  return studio::getGUIClassName(className);
}

}  // namespace studio
