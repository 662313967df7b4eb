#include "engine/editor/studio/armature/DisplayFactory.h"

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/editor/studio/armature/Armature.h"
#include "engine/editor/studio/armature/ArmatureDataManager.h"
#include "engine/editor/studio/armature/ArmatureTransformHelper.h"
#include "engine/editor/studio/armature/Skin.h"
#include "engine/foundation/base/log.h"

using namespace engine;

namespace studio::DisplayFactory {

namespace {

constexpr int mostNestedArmatures = 16;  // one inside the other, as a file tells it

template <class Description>
void describe(DecorativeDisplay* entry, const DisplayData* data) {
  Description* own = Description::create();
  own->copy(data);
  entry->setDisplayData(own);
}

void updateContours(const Bone* bone, const Node* display) {
  ColliderDetector* detector = bone->getColliderDetector();
  const Armature* armature = detector ? bone->getOutermostArmature() : nullptr;
  if (!armature) return;
  Mat4 atPivot = display->getNodeToParentTransform();
  atPivot.translate(display->getAnchorPointInPoints().x, display->getAnchorPointInPoints().y, 0);
  detector->updateTransform(armature->getNodeToParentTransform() * atPivot);
}

}  // namespace

// ---- The entry takes a copy of the description, and gets its node ----

void addDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data) {
  if (data->displayType == DisplayType::SPRITE)
    addSpriteDisplay(bone, entry, data);
  else if (data->displayType == DisplayType::ARMATURE)
    addArmatureDisplay(bone, entry, data);
  else if (data->displayType == DisplayType::PARTICLE)
    addParticleDisplay(bone, entry, data);
}

void addSpriteDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data) {
  describe<SpriteDisplayData>(entry, data);
  createSpriteDisplay(bone, entry);
}

void addArmatureDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data) {
  describe<ArmatureDisplayData>(entry, data);
  createArmatureDisplay(bone, entry);
}

void addParticleDisplay(Bone* bone, DecorativeDisplay* entry, const DisplayData* data) {
  describe<ParticleDisplayData>(entry, data);
  createParticleDisplay(bone, entry);
}

// ---- The entry gets the node for the description that it has ----

void createDisplay(Bone* bone, DecorativeDisplay* entry) {
  const DisplayType type = entry->getDisplayData()->displayType;
  if (type == DisplayType::SPRITE)
    createSpriteDisplay(bone, entry);
  else if (type == DisplayType::ARMATURE)
    createArmatureDisplay(bone, entry);
  else if (type == DisplayType::PARTICLE)
    createParticleDisplay(bone, entry);
}

void createSpriteDisplay(Bone* bone, DecorativeDisplay* entry) {
  const DisplayData* data = entry->getDisplayData();
  const std::string picture = DisplayData::changeDisplayToTexture(data->displayName);
  Skin* skin = picture.empty() ? Skin::create() : Skin::createWithSpriteFrameName(picture + ".png");
  entry->setDisplay(skin);
  if (!skin) return;
  skin->setBone(bone);
  initSpriteDisplay(bone, entry, data->displayName, skin);

  const Armature* armature = bone->getArmature();
  if (armature && armature->getArmatureData()->dataVersion < ArmatureData::VERSION_COMBINED)
    skin->setSkinData(*bone->getBoneData());
  else if (auto* sprite = dynamic_cast<const SpriteDisplayData*>(data))
    skin->setSkinData(sprite->skinData);
}

void createArmatureDisplay(Bone* bone, DecorativeDisplay* entry) {
  const std::string& name = entry->getDisplayData()->displayName;
  const ArmatureData* wanted = ArmatureDataManager::getInstance()->getArmatureData(name);
  int levels = 0;
  for (const Armature* outer = bone->getArmature(); outer; outer = outer->getOuterArmature())
    if (outer->getArmatureData() == wanted || ++levels == mostNestedArmatures) {
      entry->setDisplay(nullptr);
      return log("Armature: \"%s\" would stand inside itself, or inside too many others", name.c_str());
    }
  entry->setDisplay(Armature::create(name, bone));
}

void createParticleDisplay(Bone* bone, DecorativeDisplay* entry) {
  ParticleSystemQuad* particles = ParticleSystemQuad::create(entry->getDisplayData()->displayName);
  if (particles && particles->getTotalParticles() == 0) particles = nullptr;  // that is what a missing file gives
  if (particles) adoptParticles(bone, particles);
  entry->setDisplay(particles);
}

// ---- For nodes that exist ----

void initSpriteDisplay(Bone* bone, DecorativeDisplay* entry, const std::string& displayName, Skin* skin) {
  const TextureData* picture =
      ArmatureDataManager::getInstance()->getTextureData(DisplayData::changeDisplayToTexture(displayName));
  if (!picture) return;
  skin->setAnchorPoint({picture->pivotX, picture->pivotY});
  if (picture->contourDataList.empty()) return;
  ColliderDetector* detector = ColliderDetector::create(bone);
  detector->addContourDataList(picture->contourDataList);
  entry->setColliderDetector(detector);
}

void adoptParticles(Bone* bone, Node* particles) {
  particles->removeFromParent();
  particles->cleanup();
  // Not as a child: the parent only tells free particles where the emitter stands in the world.
  if (Armature* armature = bone->getOutermostArmature()) particles->setParent(armature);
}

// ---- In every frame ----

void updateDisplay(Bone* bone, float delta, bool dirty) {
  DisplayManager* displays = bone->getDisplayManager();
  if (Skin* skin = displays->getSkin()) {
    if (!dirty) return;
    skin->updateArmatureTransform();
    return updateContours(bone, skin);
  }

  const RefPtr<Node> display = displays->getDisplayRenderNode();
  if (!display) return;
  if (displays->getNestedArmature()) {
    display->update(delta);
  } else if (displays->getDisplayRenderNodeType() == DisplayType::PARTICLE) {
    updateParticleDisplay(bone, display, delta);
  } else {
    display->setAdditionalTransform(bone->getNodeToArmatureAffineTransform());
    displays->updateContent(delta);
  }
  if (dirty) updateContours(bone, display);
}

void updateParticleDisplay(Bone* bone, Node* particles, float delta) {
  Pose pose;
  ArmatureTransformHelper::matrixToNode(bone->getNodeToArmatureAffineTransform(), pose);
  particles->setPosition(pose.x, pose.y);
  particles->setScaleX(pose.scaleX);
  particles->setScaleY(pose.scaleY);
  particles->update(delta);
}

}  // namespace studio::DisplayFactory
