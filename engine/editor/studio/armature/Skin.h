// The sprite that a bone shows: bone->addDisplay(Skin::createWithSpriteFrameName("sword.png"), 1).
// Once it has a bone, its transform is the bone's and the skin data's together, and counts in the armature's space:
// the setters of a node do not move it. To move it, move the bone.
#pragma once
#include "engine/editor/studio/armature/BaseData.h"
#include "engine/scene/sprite/Sprite.h"

namespace studio {

class Bone;

class Skin : public engine::Sprite {
 public:
  // Null when the file or the frame isn't there.
  static Skin* create();
  static Skin* create(const std::string& filename);
  static Skin* createWithSpriteFrameName(const std::string& name);
  using Sprite::initWithFile;
  bool initWithFile(const std::string& filename) override;
  bool initWithSpriteFrameName(const std::string& name) override;

  void setSkinData(const Pose& data);  // where it stands on the bone, by the anchor point that it has now
  const Pose& getSkinData() const { return skinData; }
  void setBone(Bone* value);
  Bone* getBone() const;
  const std::string& getDisplayName() const { return displayName; }  // of its frame or file

  void updateArmatureTransform();  // follows the bone
  engine::Mat4 getNodeToWorldTransform() const override;
  engine::AffineTransform getNodeToWorldAffineTransform() const override;
  engine::Mat4 getNodeToWorldTransformAR() const;  // with the anchor point as the origin
  void drawAtBone(engine::Renderer* renderer, const engine::Mat4& armatureTransform);

 protected:
  void markTransformDirty() override;

 private:
  engine::WeakPtr<Bone> bone;
  engine::AffineTransform skinTransform;  // made from skinData
  Pose skinData;
  std::string displayName;
};

}  // namespace studio
