// A figure made of bones, built from what ArmatureDataManager knows under its name:
//   auto* hero = Armature::create("hero");
//   hero->getAnimation()->play("walk");
// Its bones are its children, in the order of drawing, but are never visited: the armature draws what they show in one
// loop. An armature that a bone shows (a nested one) is nobody's child: that bone steps it, and its armature draws it.
#pragma once
#include "engine/debug/nodeSearch.h"
#include "engine/editor/studio/armature/ArmatureAnimation.h"
#include "engine/editor/studio/armature/Bone.h"
#include "engine/scene/core/TextureProtocol.h"

namespace studio {

class BatchNode;

class Armature : public engine::Node, public engine::BlendProtocol, public engine::Figure {
 public:
  // Null for an unknown name; without a name it has no bones. It stands as in the first frame of its first movement.
  static Armature* create();
  static Armature* create(const std::string& name);
  static Armature* create(const std::string& name, Bone* parentBone);
  Armature();
  ~Armature() override;
  bool init() override;
  bool init(const std::string& name);
  bool init(const std::string& name, Bone* parentBone);

  // ---- Bones: one whose parent can't be found, or can't take it, is a top bone ----
  void addBone(Bone* bone, const std::string& parentName);
  Bone* createBone(const std::string& name);  // as the data describes it, after its ancestors; null if it does not
  Bone* getBone(const std::string& name) const { return boneDic.at(name); }
  void changeBoneParent(Bone* bone, const std::string& parentName);  // with an empty name it stands still from now on
  void removeBone(Bone* bone, bool recursion);                       // the bones below stand still, or show nothing
  const engine::Map<std::string, Bone*>& getBoneDic() const { return boneDic; }
  const engine::Vector<Bone*>& getBones() const { return boneList; }
  Bone* getBoneAtPoint(float x, float y);  // the one in front whose skin covers that point of the world
  using Node::addChild;
  void addChild(Node* child, int localZOrder, int tag) override;
  void addChild(Node* child, int localZOrder, const std::string& name) override;

  // ---- What belongs to it, and what it belongs to ----
  void setAnimation(ArmatureAnimation* value);  // never null
  ArmatureAnimation* getAnimation() const { return animation; }
  void setArmatureData(ArmatureData* data) { armatureData = data; }  // never null
  ArmatureData* getArmatureData() const { return armatureData; }
  void setParentBone(Bone* bone);
  Bone* getParentBone() const { return parentBone; }
  Armature* getOuterArmature() const { return parentBone ? parentBone->getArmature() : nullptr; }
  void setBatchNode(BatchNode* node);
  BatchNode* getBatchNode() const;
  void setVersion(float value) { version = value; }  // a number for the game's own use
  float getVersion() const { return version; }
  void setBlendFunc(const engine::BlendFunc& value) override { blendFunc = value; }  // for bones that name none
  const engine::BlendFunc& getBlendFunc() const override { return blendFunc; }

  // ---- Size and anchor ----
  engine::Rect getBoundingBox() const override;  // around what the bones show now
  engine::Rect getBoxInWorld() const override;
  // Takes its bounding box as its size, and sets the anchor point to where the figure has its origin.
  void updateOffsetPoint();
  const engine::Vec2& getOffsetPoints() const { return offsetPoint; }  // its origin, from the corner of that box
  void setAnchorPoint(const engine::Vec2& fraction) override;
  const engine::Vec2& getAnchorPointInPoints() const override { return realAnchorPointInPoints; }
  bool getArmatureTransformDirty() const { return armatureTransformDirty; }  // it has moved since its last update

  // ---- In a scene ----
  void onEnter() override;
  void onExit() override;
  void update(float delta) override;  // calls neither a script's update function nor components
  using Node::visit;
  void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, unsigned parentFlags) override;
  using Node::draw;
  void draw(engine::Renderer* renderer, const engine::Mat4& transform, unsigned flags) override;
  void drawContour();  // at once, with DrawPrimitives, in the space of the armature's parent

 protected:
  void markTransformDirty() override;

 private:
  void attachBone(Bone* bone, const std::string& parentName);
  void forgetBone(Bone* bone);
  void showFirstFrame(Bone* bone);
  void placeAnchor();
  engine::Rect getFigure() const;  // in its own terms
  void drawBone(const Bone& bone, engine::Renderer* renderer, const engine::Mat4& transform) const;

  engine::RefPtr<ArmatureData> armatureData;
  engine::RefPtr<ArmatureAnimation> animation;
  engine::WeakPtr<Bone> parentBone;
  engine::WeakPtr<BatchNode> batchNode;
  engine::Map<std::string, Bone*> boneDic;
  engine::Vector<Bone*> boneList;     // the same as they came: in the order of the file, parents first
  engine::Vector<Bone*> topBoneList;  // where an update begins
  engine::BlendFunc blendFunc = engine::BlendFunc::ALPHA_PREMULTIPLIED;
  engine::Vec2 offsetPoint;              // the figure's origin, from the lower left corner of its box
  engine::Vec2 realAnchorPointInPoints;  // from that corner; the node's own counts from the origin
  float version = 0;
  bool armatureTransformDirty = true;
  bool isBeingVisited = false;  // a node that a bone shows may have got this very armature as a child
};

}  // namespace studio
