/*
 * Builds an action from the animation record of a node file, in JSON or flat buffers: readAction
 * makes the action, readTimeline its timelines, and a table of frame types the key frames. Both
 * formats end in the same small makers, which create a frame and set its value. Index and tween
 * are added afterwards, by readTimeline for JSON and by flatFrame for flat buffers. What is
 * returned is autoreleased, and its frames have no node yet.
 */
#include "engine/editor/studio/timeline/readAction.h"

#include <algorithm>

#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/formats/CsbFile.h"
#include "engine/editor/studio/formats/JsonCursor.h"
#include "engine/editor/studio/timeline/ActionTimeline.h"
#include "engine/editor/studio/timeline/KeyFrames.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace studio::timeline {

using namespace engine;

namespace {

// ---- Frames from their values ----

template <class Kind, auto Setter>
Frame* frameWith(const auto& value) {
  // The setter is a template argument, so one body serves the kinds that take their value in a
  // single call.
  Kind* frame = Kind::create();
  (frame->*Setter)(value);
  return frame;
}

template <class Kind, auto SetX, auto SetY>
Frame* frameWith(const Vec2& value) {
  // Chosen when two setters are named, for kinds that take x and y separately. With a single
  // setter SetY cannot be deduced and this overload drops out.
  Kind* frame = Kind::create();
  (frame->*SetX)(value.x);
  (frame->*SetY)(value.y);
  return frame;
}

Frame* visible(bool value) { return frameWith<VisibleFrame, &VisibleFrame::setVisible>(value); }
Frame* zOrder(int value) { return frameWith<ZOrderFrame, &ZOrderFrame::setZOrder>(value); }
Frame* rotation(float value) { return frameWith<RotationFrame, &RotationFrame::setRotation>(value); }
Frame* event(const std::string& name) { return frameWith<EventFrame, &EventFrame::setEvent>(name); }
Frame* texture(const std::string& name) { return frameWith<TextureFrame, &TextureFrame::setTextureName>(name); }
Frame* position(const Vec2& value) { return frameWith<PositionFrame, &PositionFrame::setPosition>(value); }
Frame* anchorPoint(const Vec2& value) { return frameWith<AnchorPointFrame, &AnchorPointFrame::setAnchorPoint>(value); }
Frame* scale(const Vec2& value) { return frameWith<ScaleFrame, &ScaleFrame::setScaleX, &ScaleFrame::setScaleY>(value); }
Frame* skew(const Vec2& value) { return frameWith<SkewFrame, &SkewFrame::setSkewX, &SkewFrame::setSkewY>(value); }

// The setters are inherited, so they are named by SkewFrame, while the object made is a
// RotationSkewFrame.
Frame* rotationSkew(const Vec2& value) {
  return frameWith<RotationSkewFrame, &SkewFrame::setSkewX, &SkewFrame::setSkewY>(value);
}

// Takes alpha first; both readers must pass the channels in this order.
Frame* color(int alpha, int red, int green, int blue) {
  ColorFrame* frame = ColorFrame::create();
  frame->setAlpha(std::uint8_t(alpha));
  frame->setColor(Color3B(std::uint8_t(red), std::uint8_t(green), std::uint8_t(blue)));
  return frame;
}

// ---- JSON ----

template <Frame* Make(const Vec2&)>
Frame* jsonPoint(JsonCursor frame) {
  // Make is a template argument, so each instance is a plain function whose address fits the table
  // below.
  return Make({frame["x"].asFloat(), frame["y"].asFloat()});
}

Frame* jsonColor(JsonCursor frame) {
  return color(frame["alpha"].asInt(), frame["red"].asInt(), frame["green"].asInt(), frame["blue"].asInt());
}

Frame* jsonTexture(JsonCursor frame) {
  const std::string name = frame["value"].asText();
  // Decided while reading: a sprite frame must be in the cache by now to be taken by its name.
  // Otherwise the name is taken as a file beside the JSON file, whose path Load holds during the
  // read.
  const bool isSpriteFrame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
  return texture(isSpriteFrame ? name : inFolder(Load::state().jsonPath, name));
}

Frame* jsonInnerAction(JsonCursor values) {
  InnerActionFrame* frame = InnerActionFrame::create();
  frame->setInnerActionType(values["innerActionType"].asInt());
  frame->setStartFrameIndex(values["startFrame"].asInt());
  return frame;
}

// ---- Flat buffers ----

template <Frame* Make(const Vec2&)>
Frame* flatPoint(const csb::Position* point) {
  // The pointer is not null here, because flatFrame leaves out entries without a value.
  return Make(csb::toVec2(point));
}

Frame* flatColor(const csb::Color* value) { return color(value->a(), value->r(), value->g(), value->b()); }
Frame* flatEvent(const flatbuffers::String* name) { return event(csb::text(name)); }

// A local file must exist and is stored by its full path. A sprite frame needs its plist to exist,
// which is only checked here, not loaded, and is stored by its name. In the remaining cases the
// loss is reported and a frame is still made, so the timeline keeps a key at this index.
Frame* flatTexture(const csb::ResourceData* resource) {
  FileUtils* files = FileUtils::getInstance();
  const std::string path = csb::text(resource->path());
  if (resource->resourceType() == csb::LOCAL_FILE && files->isFileExist(path))
    return texture(files->fullPathForFilename(path));
  if (resource->resourceType() == csb::SPRITE_FRAME && files->isFileExist(csb::text(resource->plistFile())))
    return texture(path);
  Load::report("a key frame's picture is missing: " + path);
  return texture("");
}

// Reads one kind of frame from an entry. Field is the accessor of that kind's table and Make turns
// its value into a frame; both are fixed at compile time, so the result fits the table as a plain
// function pointer.
template <auto Field, auto Make>
Frame* flatFrame(const csb::FrameEntry& entry) {
  const auto* table = (entry.*Field)();
  // Null when the entry does not carry this kind of frame.
  if (!table) return nullptr;
  // Values such as colours and strings come as pointers and can be absent; a bool or an int
  // cannot, and for those the test is not compiled.
  if constexpr (std::is_pointer_v<decltype(table->value())>)
    if (!table->value()) return nullptr;
  Frame* frame = Make(table->value());
  frame->setFrameIndex(unsigned(table->frameIndex()));
  frame->setTween(table->tween());
  return frame;
}

// ---- The frame types ----

struct FrameType {
  // Compared exactly with the frame type named in the file, so the spelling is part of the format.
  std::string_view name;
  Frame* (*fromJson)(JsonCursor frame);
  Frame* (*fromFlatBuffers)(const csb::FrameEntry& entry) = nullptr;  // answers null for an entry without a value
};

using Entry = csb::FrameEntry;
// One row for each kind that can be read. A row without a third entry is read from JSON only, as
// with RotationFrame, SkewFrame and InnerActionFrame. A new kind needs a row here, or its JSON
// timelines are left out and its flat ones stay without frames.
constexpr FrameType frameTypes[] = {
    {"VisibleFrame", [](JsonCursor frame) { return visible(frame["value"].asBool()); },
     flatFrame<&Entry::visibleFrame, visible>},
    {"PositionFrame", jsonPoint<position>, flatFrame<&Entry::positionFrame, flatPoint<position>>},
    {"ScaleFrame", jsonPoint<scale>, flatFrame<&Entry::scaleFrame, flatPoint<scale>>},
    {"RotationFrame", [](JsonCursor frame) { return rotation(frame["rotation"].asFloat()); }},
    {"SkewFrame", jsonPoint<skew>},
    {"RotationSkewFrame", jsonPoint<rotationSkew>, flatFrame<&Entry::rotationSkewFrame, flatPoint<rotationSkew>>},
    {"AnchorPointFrame", jsonPoint<anchorPoint>, flatFrame<&Entry::anchorPointFrame, flatPoint<anchorPoint>>},
    {"InnerActionFrame", jsonInnerAction},
    {"ColorFrame", jsonColor, flatFrame<&Entry::colorFrame, flatColor>},
    {"TextureFrame", jsonTexture, flatFrame<&Entry::textureFrame, flatTexture>},
    {"EventFrame", [](JsonCursor frame) { return event(frame["value"].asText()); },
     flatFrame<&Entry::eventFrame, flatEvent>},
    {"ZOrderFrame", [](JsonCursor frame) { return zOrder(frame["value"].asInt()); },
     flatFrame<&Entry::zOrderFrame, zOrder>},
};

const FrameType* frameTypeNamed(std::string_view name) {
  // The table is an array, so the iterator is a plain pointer into it, valid for the whole run.
  const FrameType* found = std::ranges::find(frameTypes, name, &FrameType::name);
  return found == std::end(frameTypes) ? nullptr : found;
}

}  // namespace

// ---- Timelines ----

Timeline* readTimeline(const JsonCursor& record) {
  // An unknown type leaves out the whole timeline, so past this point each record in it yields a
  // frame.
  const FrameType* type = frameTypeNamed(record["frameType"].asText());
  if (!type) return nullptr;
  Timeline* timeline = Timeline::create();
  timeline->setActionTag(record["actionTag"].asInt());
  for (JsonCursor values : record["frames"]) {
    Frame* frame = type->fromJson(values);
    // Frames are added as they come and not sorted, so the file must list them by rising index.
    frame->setFrameIndex(unsigned(values["frameIndex"].asInt()));
    frame->setTween(values["tween"].asBool());
    timeline->addFrame(frame);
  }
  return timeline;
}

// Differs from the JSON reader in what it leaves out: only an empty type name gives null. A named
// type that is unknown or has no flat reader gives a timeline with its tag and no frames.
Timeline* readTimeline(const csb::TimeLine& table) {
  const std::string name = csb::text(table.frameType());
  if (name.empty()) return nullptr;
  Timeline* timeline = Timeline::create();
  timeline->setActionTag(table.actionTag());
  const FrameType* type = frameTypeNamed(name);
  if (!type || !type->fromFlatBuffers) return timeline;
  // orEmpty lets a missing list run as an empty one, and entries without a value are skipped.
  for (const Entry* entry : csb::orEmpty(table.frames()))
    if (Frame* frame = type->fromFlatBuffers(*entry)) timeline->addFrame(frame);
  return timeline;
}

// ---- Actions ----

ActionTimeline* readAction(const JsonCursor& record) {
  ActionTimeline* action = ActionTimeline::create();
  action->setDuration(record["duration"].asInt());
  // A file that gives no speed plays at 1.
  action->setTimeSpeed(record["speed"].asFloat(1));
  for (JsonCursor each : record["timelines"])
    if (Timeline* timeline = readTimeline(each)) action->addTimeline(timeline);
  return action;
}

ActionTimeline* readAction(const csb::NodeAction* table) {
  ActionTimeline* action = ActionTimeline::create();
  // A node file without an animation has no table. The caller still gets an action, without
  // timelines, and may clone it unasked.
  if (!table) return action;
  action->setDuration(table->duration());
  action->setTimeSpeed(table->speed());
  for (const csb::TimeLine* each : csb::orEmpty(table->timeLines()))
    if (Timeline* timeline = readTimeline(*each)) action->addTimeline(timeline);
  return action;
}

}  // namespace studio::timeline
