// The displays of one bone, of which it shows one at most: skins, nested armatures, particle systems, or any node that
// the game adds. Key frames choose among them by index. Displays are nobody's children: the armature draws them.
// Once the bone is gone, nothing is added or shown any more.
#pragma once
#include "engine/editor/studio/armature/ColliderDetector.h"
#include "engine/scene/core/Node.h"

namespace studio {

class Armature;
class Skin;

class DecorativeDisplay : public engine::Ref {  // an entry of the list
 public:
  static DecorativeDisplay* create();

  void setDisplay(engine::Node* node) { display = node; }
  engine::Node* getDisplay() const { return display; }
  void setDisplayData(DisplayData* data) { displayData = data; }
  DisplayData* getDisplayData() const { return displayData; }
  void setColliderDetector(ColliderDetector* detector) { colliderDetector = detector; }
  ColliderDetector* getColliderDetector() const { return colliderDetector; }

 private:
  engine::RefPtr<engine::Node> display;
  engine::RefPtr<DisplayData> displayData;
  engine::RefPtr<ColliderDetector> colliderDetector;
};

class DisplayManager : public engine::Ref {
 public:
  static DisplayManager* create(Bone* bone);
  ~DisplayManager() override;
  bool init(Bone* bone);

  // ---- The list ----
  void initDisplayList(BoneData* data);
  // In the place of the entry at `index`; behind the last one when there is none. A new skin takes over the place on
  // the bone from the skin that it replaces, or else from the last one before it.
  void addDisplay(engine::Node* display, int index);
  void addDisplay(DisplayData* data, int index);
  void removeDisplay(int index);
  DecorativeDisplay* getDecorativeDisplayByIndex(int index) const { return entryOrNull(decoDisplayList, index); }
  const engine::Vector<DecorativeDisplay*>& getDecorativeDisplayList() const { return decoDisplayList; }

  // ---- What is shown ----
  // An index outside the list shows nothing. After a change with `force`, key frames change none until one without.
  void changeDisplayWithIndex(int index, bool force);
  void changeDisplayWithName(const std::string& name, bool force);
  void setCurrentDecorativeDisplay(DecorativeDisplay* entry);  // the index stays
  DecorativeDisplay* getCurrentDecorativeDisplay() const { return currentDecoDisplay; }
  int getCurrentDisplayIndex() const { return displayIndex; }
  engine::Node* getDisplayRenderNode() const { return displayRenderNode; }
  DisplayType getDisplayRenderNodeType() const { return displayType; }
  Skin* getSkin() const { return skin; }  // the same node, when it is of that class
  Armature* getNestedArmature() const { return nested; }
  void updateContent(float delta);  // particles, skeletons and figures in a display, which is in no scene
  void setVisible(bool value);      // holds for later displays too; ignored while there is none
  bool isVisible() const { return visible; }
  void setForceChangeDisplay(bool force) { forceChangeDisplay = force; }
  bool isForceChangeDisplay() const { return forceChangeDisplay; }

  // ---- Its measures: zero while there is none ----
  engine::Size getContentSize() const;
  engine::Rect getBoundingBox() const;
  engine::Vec2 getAnchorPoint() const;
  engine::Vec2 getAnchorPointInPoints() const;
  bool containPoint(const engine::Vec2& worldPoint) const;  // only a skin does
  bool containPoint(float x, float y) const { return containPoint({x, y}); }

 private:
  DecorativeDisplay* entryToFill(int index);
  void showAgain(int index);
  Pose skinDataFor(const DecorativeDisplay* entry) const;

  engine::RefPtr<engine::Node> displayRenderNode;
  Skin* skin = nullptr;
  Armature* nested = nullptr;
  engine::RefPtr<DecorativeDisplay> currentDecoDisplay;
  DisplayType displayType = DisplayType::NOT_SET;
  int displayIndex = -1;
  bool forceChangeDisplay = false;
  bool updatesContent = false;
  bool visible = true;
  engine::Vector<DecorativeDisplay*> decoDisplayList;
  engine::WeakPtr<Bone> bone;
};

bool isSpriteContainPoint(const engine::Node* sprite, const engine::Vec2& worldPoint, engine::Vec2& inSprite);

}  // namespace studio
