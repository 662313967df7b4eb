// Armature files in XML. They have y down, angles in degrees, and tell every key frame as the armature sees it; the
// records want y up, radians, and a key frame as the parent bone sees it. An element without its name is left out.
#include <GLES2/gl2.h>
#include <tinyxml2.h>

#include <cmath>
#include <cstdlib>
#include <string_view>

#include "engine/editor/studio/armature/ArmatureTransformHelper.h"
#include "engine/editor/studio/armature/readers.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/math/angles.h"

using namespace engine;

namespace studio {

namespace {

using Element = tinyxml2::XMLElement;

// ---- Elements and attributes. The library's own numbers would take "0x10", "NaN" and "inf" ----

std::vector<const Element*> children(const Element* parent, const char* name) {
  // A null parent gives an empty list, so callers can pass the result of FirstChildElement without
  // a check.
  std::vector<const Element*> all;
  if (parent)
    for (auto* child = parent->FirstChildElement(name); child; child = child->NextSiblingElement(name))
      all.push_back(child);
  return all;
}

// Drops elements that lack the attribute; one with an empty name stays.
std::vector<const Element*> namedChildren(const Element* parent, const char* name) {
  auto all = children(parent, name);
  std::erase_if(all, [](const Element* child) { return !child->Attribute("name"); });
  return all;
}

// A missing attribute and an empty one both give an empty string, so callers that must tell them
// apart have to ask the element itself.
std::string text(const Element* element, const char* name) {
  const char* value = element->Attribute(name);
  return value ? value : "";
}

// Takes the leading decimal digits and ignores what follows: "12.7" gives 12 and "0x10" gives 0.
// Only a text that does not start with a number, or is missing, gives the fallback.
int integer(const Element* element, const char* name, int otherwise = 0) {
  const std::string value = text(element, name);
  char* end = nullptr;
  const long long scanned = std::strtoll(value.c_str(), &end, 10);
  return end == value.c_str() ? otherwise : toInt(double(scanned));
}

// The text is cut at the first x, since strtof would read "0x10" as 16; here it gives 0. "inf",
// "NaN" and numbers too large for a float, such as "1e50", give the fallback, so no endless value
// gets into the records.
float number(const Element* element, const char* name, float otherwise = 0) {
  std::string value = text(element, name);
  value = value.substr(0, value.find_first_of("xX"));
  char* end = nullptr;
  const float scanned = std::strtof(value.c_str(), &end);
  return end == value.c_str() || !std::isfinite(scanned) ? otherwise : scanned;
}

int easing(const Element* element) {
  const int type = integer(element, "twE");
  return type == 2 ? 3 : type;  // the tool's "in and out"
}

// A number without a case of its own, and thus also a missing attribute, gives premultiplied
// alpha.
BlendFunc blendOf(int type) {
  switch (type) {
    case 3:
      return {GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA};
    case 5:
      return {GL_ONE, GL_ONE_MINUS_SRC_COLOR};
    case 8:
      return BlendFunc::ADDITIVE;
    default:
      return BlendFunc::ALPHA_PREMULTIPLIED;
  }
}

void readColor(const Element* element, Pose& pose) {
  // The second attribute is a percentage, where 100 stands for 255, and the first is added to it:
  // with "aM" at 40 and "a" at 10 the alpha is about 112.
  auto channel = [&](const char* plain, const char* scaled) {
    return toInt(integer(element, scaled) * 2.55 + integer(element, plain, 100));
  };
  pose.a = channel("a", "aM");
  pose.r = channel("r", "rM");
  pose.g = channel("g", "gM");
  pose.b = channel("b", "bM");
  pose.isUseColorInfo = true;
}

// Takes from a bone its name, parent, depth and displays, but no pose. Bones without a name are
// dropped, while displays without one are kept with an empty displayName, so the later displays
// keep the index by which key frames choose them.
RefPtr<ArmatureData> readArmature(const Element* element) {
  auto armature = newRecord<ArmatureData>();
  armature->name = text(element, "name");
  for (const Element* boneElement : namedChildren(element, "b")) {
    const auto bone = newRecord<BoneData>();
    bone->name = text(boneElement, "name");
    bone->parentName = text(boneElement, "parent");
    bone->zOrder = integer(boneElement, "z");
    for (const Element* displayElement : children(boneElement, "d")) {
      if (integer(displayElement, "isArmature"))
        bone->addDisplayData(newRecord<ArmatureDisplayData>());
      else
        bone->addDisplayData(newRecord<SpriteDisplayData>());
      // Relies on addDisplayData putting the new display at the end of the list.
      bone->displayDataList.back()->displayName = text(displayElement, "name");
    }
    armature->addBoneData(bone);
  }
  return armature;
}

// Holds nothing but the version of the tool, which decides how coordinates are named. It does not
// change while it reads, so one reader serves the whole document.
class Reader {
 public:
  explicit Reader(float toolVersion) : toolVersion(toolVersion) {}

  RefPtr<AnimationData> readAnimation(const Element* element, const ArmatureData& armature) const {
    auto animation = newRecord<AnimationData>();
    animation->name = text(element, "name");
    for (const Element* movement : namedChildren(element, "mov"))
      animation->addMovement(readMovement(movement, armature));
    return animation;
  }

  RefPtr<TextureData> readTexture(const Element* element) const {
    auto texture = newRecord<TextureData>();
    texture->name = text(element, "name");
    const float width = number(element, "width"), height = number(element, "height");
    // Pivots are fractions of the size. Without a width or height the record keeps its own pivot,
    // since there is nothing to divide by.
    if (width != 0) texture->pivotX = coordinate(element, "pX") / width;
    // Turned over, as the file measures from the top: a pY of 30 in a height of 100 gives 0.7.
    if (height != 0) texture->pivotY = (height - coordinate(element, "pY")) / height;
    for (const Element* outline : children(element, "con")) {
      const auto contour = newRecord<ContourData>();
      for (const Element* vertex : children(outline, "con_vt"))
        contour->addVertex({number(vertex, "x"), -number(vertex, "y")});
      texture->addContourData(contour);
    }
    return texture;
  }

 private:
  // From version 2 on the one that counts is "tool_x", with whatever word the tool puts in front.
  float coordinate(const Element* element, const std::string& name) const {
    // Older files use the plain name. In newer ones the first attribute with the right ending
    // counts, the plain name is not tried, and a missing one gives 0.
    if (toolVersion < 2) return number(element, name.c_str());
    for (auto* attribute = element->FirstAttribute(); attribute; attribute = attribute->Next())
      if (std::string_view(attribute->Name()).ends_with("_" + name)) return number(element, attribute->Name());
    return 0;
  }

  // Turning y over also reverses skewY, but not skewX: 90 degrees in both give a skewX of half pi
  // and a skewY of minus half pi.
  void readPlaceAndTurn(const Element* element, Pose& pose) const {
    pose.x = coordinate(element, "x");
    pose.y = -coordinate(element, "y");
    pose.skewX = number(element, "kX") * radiansPerDegree;
    pose.skewY = number(element, "kY") * -radiansPerDegree;
  }

  RefPtr<MovementData> readMovement(const Element* element, const ArmatureData& armature) const {
    auto movement = newRecord<MovementData>();
    movement->name = text(element, "name");
    movement->duration = integer(element, "dr");
    movement->durationTo = integer(element, "to");
    movement->durationTween = integer(element, "drTW");
    movement->loop = integer(element, "lp", 1);
    movement->tweenEasing = easing(element);

    std::unordered_map<std::string, const Element*> tracks;  // of several with one name the first
    for (const Element* track : namedChildren(element, "b")) tracks.emplace(text(track, "name"), track);
    // The map has no order, so the tracks need not reach the movement in the order of the file. A
    // track whose bone the armature does not have is skipped.
    for (const auto& [name, track] : tracks)
      if (const BoneData* bone = armature.getBoneData(name)) {
        // The parent's name comes from the armature, its key frames from this same movement. A
        // bone without a parent, or whose parent has no track here, gets null, and its key frames
        // stay as the armature sees them.
        const auto parent = bone->parentName.empty() ? tracks.end() : tracks.find(bone->parentName);
        movement->addMovementBoneData(readTrack(track, parent == tracks.end() ? nullptr : parent->second));
      }
    return movement;
  }

  // Walks the key frames of the bone and of its parent side by side along one time line, so that
  // each is converted with the parent key frame that covers its start.
  RefPtr<MovementBoneData> readTrack(const Element* element, const Element* parentTrack) const {
    auto track = newRecord<MovementBoneData>();
    track->name = text(element, "name");
    track->scale = number(element, "sc", 1);
    track->delay = number(element, "dl");
    // A positive delay loses one, so 3 becomes 2; zero stays zero.
    if (track->delay > 0) track->delay -= 1;

    const auto parentFrames = children(parentTrack, "f");
    std::size_t parentsRead = 0;
    // Sums of 64 bits, since many long key frames could exceed an int.
    std::int64_t time = 0, parentStart = 0;
    int parentLength = 0;
    Pose parent;  // its key frame that covers `time`, or its last; without the scales
    for (const Element* frameElement : children(element, "f")) {
      // Moves on until the parent key frame covers the time. With parent lengths of 5 and 5 and
      // own key frames at 0, 3 and 7, the first parent key frame serves 0 and 3, and the second,
      // which starts at 5, serves 7. Past the end the last one stays in force. The walk goes
      // forward only, since the time does not run back.
      while (parentsRead < parentFrames.size() && (time < parentStart || time >= parentStart + parentLength)) {
        const Element* parentFrame = parentFrames[parentsRead++];
        parentStart += parentLength;
        // A parent key frame without a length takes that of the one before it, unlike the bone's
        // own, which counts as 1 in readFrame.
        parentLength = integer(parentFrame, "dr", parentLength);
        readPlaceAndTurn(parentFrame, parent);
      }
      const auto frame = readFrame(frameElement);
      if (parentsRead) ArmatureTransformHelper::transformFromParent(*frame, parent);
      track->addFrameData(frame);
      time += frame->duration;
    }
    // Has to follow the conversion, as the angles that must lie near their neighbours are those
    // relative to the parent. The numbers are needed because readFrame fills only the durations.
    finishTrack(*track, true, true);
    return track;
  }

  RefPtr<FrameData> readFrame(const Element* element) const {
    auto frame = newRecord<FrameData>();
    readPlaceAndTurn(element, *frame);
    frame->scaleX = number(element, "cX", 1);
    frame->scaleY = number(element, "cY", 1);
    frame->zOrder = integer(element, "z");
    frame->tweenRotate = number(element, "twR");
    if (const Element* color = element->FirstChildElement("colorTransform")) readColor(color, *frame);
    frame->duration = integer(element, "dr", 1);
    frame->tweenEasing = easing(element);
    // The attribute may be a number or a word. A number counts as it is; otherwise "false" gives
    // false, and "true" or a missing attribute gives true.
    frame->isTween = integer(element, "tweenFrame", text(element, "tweenFrame") != "false");
    frame->displayIndex = integer(element, "dI");
    frame->blendFunc = blendOf(integer(element, "bd"));
    frame->strEvent = text(element, "evt");
    frame->strMovement = text(element, "mov");
    frame->strSound = text(element, "sd");
    frame->strSoundEffect = text(element, "sdE");
    return frame;
  }

  float toolVersion;
};

}  // namespace

// Reads the armatures first, since the animations need the parents of their bones, and the
// textures last. What was read before an early return stays in the context.
void addDataFromXml(const Data& content, LoadContext& context) {
  const std::string& file = context.filename;
  if (content.isNull()) return tellMistake(file + ": the file is missing or empty");
  tinyxml2::XMLDocument document(true, tinyxml2::PRESERVE_WHITESPACE);
  document.Parse(reinterpret_cast<const char*>(content.getBytes()), std::size_t(content.getSize()));
  const Element* root = document.Error() ? nullptr : document.RootElement();
  if (!root) return tellMistake(file + ": the file is damaged, or no XML");
  // A missing version counts as 0, and so as a file with plain coordinate names.
  const Reader reader(number(root, "version"));

  // Plain pointers, to records that context.armatures keeps. Of several armatures with one name
  // the last is found here, though all are in the context.
  std::unordered_map<std::string, const ArmatureData*> ownArmatures;
  for (const Element* element : namedChildren(root->FirstChildElement("armatures"), "armature")) {
    const auto armature = readArmature(element);
    context.armatures.pushBack(armature);
    ownArmatures[armature->name] = armature;
  }

  for (const Element* element : namedChildren(root->FirstChildElement("animations"), "animation")) {
    const std::string name = text(element, "name");
    // For a name that is not in the map this adds a null, which the next tests look for.
    const ArmatureData* armature = ownArmatures[name];
    if (!armature && !context.findArmature) {
      // The whole reading stops here, so the remaining animations and all textures are still
      // unread when the caller sees the flag.
      context.needsOtherFile = true;
      return;
    }
    if (!armature) armature = context.findArmature(name);
    if (armature)
      context.animations.pushBack(reader.readAnimation(element, *armature));
    else
      tellMistake(file + ": there is no armature \"" + name + "\" for the movements of that name");
  }

  // These are not filtered by name, so a texture without one is kept under an empty name.
  for (const Element* element : children(root->FirstChildElement("TextureAtlas"), "SubTexture"))
    context.textures.pushBack(reader.readTexture(element));
}

}  // namespace studio
