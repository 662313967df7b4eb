// Armature files as the editor writes them, in JSON text or in binary JSON. Both hold the same tree; in the binary one
// some members count by their position, and the root is read in the order of the file.
#include "engine/editor/studio/armature/readers.h"
#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/foundation/base/tellMistake.h"

using namespace engine;

namespace studio {

namespace {

// Tracks of armatures below this version have their angles brought near to each other by
// finishTrack.
constexpr float versionWholeAngles = 1.0f;  // before it, angles were cut to one turn
// From this version on a node's colour is the member "color"; below it, it is the node's first
// child. readNode makes the choice.
constexpr float versionNamedColor = 1.1f;

// Marks the pose as coloured before it looks at the channels. A binary colour that is no object of
// four members therefore still sets the mark, but leaves the channels as the record had them. A
// channel that is missing counts as 255.
void readColor(JsonCursor color, Pose& pose) {
  pose.isUseColorInfo = true;
  if (color.isBinary() && (!color.isObject() || color.size() != 4)) return;
  pose.a = color.member("a", 0).asInt(255);
  pose.r = color.member("r", 1).asInt(255);
  pose.g = color.member("g", 2).asInt(255);
  pose.b = color.member("b", 3).asInt(255);
}

// Adds the vertices from the last to the first, so the contour runs the other way round than in
// the file. A binary vertex needs both members, since x and y are found by position; one with
// fewer is skipped and the others still count.
RefPtr<ContourData> readContour(JsonCursor object) {
  auto contour = newRecord<ContourData>();
  const JsonCursor vertices = object["vertex"];
  for (int i = vertices.size() - 1; i >= 0; --i) {
    const JsonCursor vertex = vertices.at(i);
    if (vertex.isBinary() && vertex.size() < 2) continue;
    contour->addVertex({vertex.member("x", 0).asFloat(), vertex.member("y", 1).asFloat()});
  }
  return contour;
}

RefPtr<TextureData> readTexture(JsonCursor object) {
  auto texture = newRecord<TextureData>();
  texture->name = object["name"].asText();
  texture->width = object["width"].asFloat();
  texture->height = object["height"].asFloat();
  // A pivot that the file leaves out means the middle in binary files, but 0 in JSON text.
  const float usualPivot = object.isBinary() ? 0.5f : 0;
  texture->pivotX = object["pX"].asFloat(usualPivot);
  texture->pivotY = object["pY"].asFloat(usualPivot);
  for (JsonCursor contour : object["contour_data"]) texture->addContourData(readContour(contour));
  return texture;
}

// Reads one document. contentScale and dataVersion are set along the way and used by what is read
// after them, so the order of the sections matters: the scale has to come before the places it
// multiplies, and the armatures before the animations, whose key frames are read by the version of
// the last armature.
class Reader {
 public:
  explicit Reader(LoadContext& context) : context(context) {}

  void readDocument(const Data& content, JsonFile::Encoding encoding) {
    const JsonFile file(context.filename, content, encoding);
    if (!file.ok()) return;
    const JsonCursor root = file.root();
    if (!root.isObject()) return tellMistake(context.filename + ": the file holds no armatures");
    if (root.isBinary()) {
      for (JsonCursor section : root) readSection(section);
    } else {
      // In JSON text the sections may stand in any order, so they are fetched by name in the order
      // that the state of the reader needs: scale, then armatures, then animations.
      for (const char* name : {"content_scale", "armature_data", "animation_data", "texture_data", "config_file_path"})
        readSection(root[name]);
    }
  }

 private:
  // Goes by the section's name alone, so both encodings share it. A section with another name is
  // passed over.
  void readSection(JsonCursor section) {
    const std::string_view name = section.name();
    if (name == "content_scale") {
      contentScale = section.asFloat(1);
    } else if (name == "armature_data") {
      // The version, name and bones of a binary armature are at the positions 1 to 3, so one with
      // fewer than four members cannot be read and is left out.
      for (JsonCursor armature : section)
        if (!armature.isBinary() || armature.size() >= 4) context.armatures.pushBack(readArmature(armature));
    } else if (name == "animation_data") {
      for (JsonCursor animation : section) context.animations.pushBack(readAnimation(animation));
    } else if (name == "texture_data") {
      for (JsonCursor texture : section) context.textures.pushBack(readTexture(texture));
    } else if (name == "config_file_path") {
      for (JsonCursor sheet : section) {
        // The first null ends the list, even if more paths follow it.
        if (sheet.isNull()) break;
        context.sheets.push_back(context.baseFilePath + DisplayData::changeDisplayToTexture(sheet.asText()));
      }
    }
  }

  // The scale of the content applies to the position only: with a contentScale of 2, an x of 10
  // becomes 20, while skews and scales stay as they are. Scales that are missing count as 1.
  void readPlace(JsonCursor object, Pose& pose) const {
    pose.x = object["x"].asFloat() * contentScale;
    pose.y = object["y"].asFloat() * contentScale;
    pose.skewX = object["kX"].asFloat();
    pose.skewY = object["kY"].asFloat();
    pose.scaleX = object["cX"].asFloat(1);
    pose.scaleY = object["cY"].asFloat(1);
  }

  void readNode(JsonCursor object, Pose& pose) const {
    readPlace(object, pose);
    pose.zOrder = object["z"].asInt();
    // Needs the dataVersion of the armature at hand. In older files the first child is taken for
    // the colour: in binary if it is not null, in text if the node is an array that is not empty.
    // Without a colour the pose keeps its isUseColorInfo.
    if (dataVersion >= versionNamedColor) {
      if (const JsonCursor color = object["color"]; color.exists()) readColor(color, pose);
    } else if (object.isBinary() ? !object.at(0).isNull() : object.isArray() && object.size() > 0) {
      readColor(object.at(0), pose);
    }
  }

  // ---- Bones ----

  RefPtr<ArmatureData> readArmature(JsonCursor object) {
    auto armature = newRecord<ArmatureData>();
    // Set before the bones are read, since readNode chooses the place of the colour by it, and
    // kept for the animations that follow. A missing version counts as 0.1, which is below both
    // limits above, so such a file has its colour as first child and its angles unwrapped.
    armature->dataVersion = dataVersion = object.member("version", 1).asFloat(0.1f);
    armature->name = object.member("name", 2).asText();
    for (JsonCursor bone : object.member("bone_data", 3)) armature->addBoneData(readBone(bone));
    return armature;
  }

  RefPtr<BoneData> readBone(JsonCursor object) const {
    auto bone = newRecord<BoneData>();
    readNode(object, *bone);
    bone->name = object["name"].asText();
    bone->parentName = object["parent"].asText();
    for (JsonCursor each : object["display_data"])
      if (const auto display = readDisplay(each)) bone->addDisplayData(display);
    return bone;
  }

  // Answers null for a binary display whose member at position 1 is not "displayType"; readBone
  // then leaves it out. The class of the record follows from the type, and a type that is none of
  // the three named here gets a sprite record without a name.
  RefPtr<DisplayData> readDisplay(JsonCursor object) const {
    const JsonCursor kind = object.member("displayType", 1);
    if (object.isBinary() && kind.name() != "displayType") return nullptr;
    const auto type = DisplayType(kind.asInt());
    RefPtr<DisplayData> display;
    if (type == DisplayType::ARMATURE) {
      // The temporary lives until the end of the statement, so the raw pointer is still good while
      // display takes its own reference.
      display = newRecord<ArmatureDisplayData>().get();
    } else if (type == DisplayType::PARTICLE) {
      display = newRecord<ParticleDisplayData>().get();
      // Null tells a missing path from an empty one. Without it the display would be named after
      // the folder alone.
      if (const char* plist = object["plist"].asText(nullptr)) display->displayName = context.baseFilePath + plist;
    } else {
      const auto sprite = newRecord<SpriteDisplayData>();
      // Only the first entry of the skin is used, and its position is multiplied by contentScale
      // like that of a bone.
      if (type == DisplayType::SPRITE) readPlace(object.member("skin_data", 2).at(0), sprite->skinData);
      display = sprite.get();
    }
    if (type == DisplayType::SPRITE || type == DisplayType::ARMATURE)
      display->displayName = object.member("name", 0).asText();
    display->displayType = type;
    return display;
  }

  // ---- Movements ----

  RefPtr<AnimationData> readAnimation(JsonCursor object) const {
    auto animation = newRecord<AnimationData>();
    animation->name = object["name"].asText();
    for (JsonCursor movement : object["mov_data"]) animation->addMovement(readMovement(movement));
    return animation;
  }

  RefPtr<MovementData> readMovement(JsonCursor object) const {
    auto movement = newRecord<MovementData>();
    movement->name = object["name"].asText();
    movement->duration = object["dr"].asInt();
    movement->durationTo = object["to"].asInt();
    movement->durationTween = object["drTW"].asInt();
    movement->loop = object["lp"].asBool(true);
    // JSON text without "dr" keeps the scale that a new record has, even if "sc" is there. Binary
    // files do not have this condition.
    if (object.isBinary() || object["dr"].exists()) movement->scale = object["sc"].asFloat(1);
    movement->tweenEasing = object["twE"].asInt();
    for (JsonCursor track : object["mov_bone_data"]) movement->addMovementBoneData(readTrack(track));
    return movement;
  }

  RefPtr<MovementBoneData> readTrack(JsonCursor object) const {
    auto track = newRecord<MovementBoneData>();
    track->name = object["name"].asText();
    track->delay = object["dl"].asFloat();
    for (JsonCursor frame : object["frame_data"]) track->addFrameData(readFrame(frame));
    // Runs after the last key frame is added, since it compares neighbours and puts a closing key
    // frame at the end. Files with numbered key frames get neither numbers nor a closing one from
    // it.
    finishTrack(*track, !framesAreNumbered(), dataVersion < versionWholeAngles);
    return track;
  }

  // Fills either frameID or duration, by the version. With a duration, the frameID comes later
  // from finishTrack. A missing duration counts as 1.
  RefPtr<FrameData> readFrame(JsonCursor object) const {
    auto frame = newRecord<FrameData>();
    readNode(object, *frame);
    if (framesAreNumbered())
      frame->frameID = object["fi"].asInt();
    else
      frame->duration = object["dr"].asInt(1);
    frame->tweenEasing = object["twE"].asInt();
    for (JsonCursor parameter : object["twEP"]) frame->easingParams.push_back(parameter.asFloat());
    frame->isTween = object["tweenFrame"].asBool(true);
    frame->displayIndex = object["dI"].asInt();
    // The fallback is the blending that a new record starts with, so a file may give one factor
    // and leave out the other.
    frame->blendFunc.src = unsigned(object["bd_src"].asInt(int(frame->blendFunc.src)));
    frame->blendFunc.dst = unsigned(object["bd_dst"].asInt(int(frame->blendFunc.dst)));
    frame->strEvent = object["evt"].asText();
    return frame;
  }

  bool framesAreNumbered() const { return dataVersion >= ArmatureData::VERSION_COMBINED; }

  LoadContext& context;
  float contentScale = 1;
  float dataVersion = 0;  // of the armature that was read last
};

}  // namespace

// Each document gets a reader of its own, so no scale or version carries over from one file to the
// next.
void addDataFromJson(const Data& content, LoadContext& context) {
  Reader(context).readDocument(content, JsonFile::TEXT);
}

void addDataFromBinary(const Data& content, LoadContext& context) {
  Reader(context).readDocument(content, JsonFile::BINARY);
}

}  // namespace studio
