#include "engine/editor/studio/armature/DisplayManager.h"

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/editor/spine/SkeletonRenderer.h"
#include "engine/editor/studio/armature/Armature.h"
#include "engine/editor/studio/armature/DisplayFactory.h"
#include "engine/editor/studio/armature/Skin.h"
#include "engine/foundation/base/make.h"

using namespace engine;

namespace studio {

namespace {

void updateTree(Node* node, float delta) {
  if (node->isRunning() || dynamic_cast<Bone*>(node)) return;  // the scene sees to it, or the bone's figure
  if (dynamic_cast<ParticleSystem*>(node) || dynamic_cast<spine::SkeletonRenderer*>(node) ||
      dynamic_cast<Armature*>(node))
    node->update(delta);
  const Vector<Node*> children = node->getChildren();  // a copy: handlers may change them
  for (Node* child : children) updateTree(child, delta);
}

}  // namespace

DecorativeDisplay* DecorativeDisplay::create() { return autoreleased(new DecorativeDisplay); }

DisplayManager* DisplayManager::create(Bone* bone) { return make<DisplayManager>(bone); }

DisplayManager::~DisplayManager() {
  if (displayRenderNode) displayRenderNode->removeFromParentAndCleanup(true);
}

bool DisplayManager::init(Bone* owner) {
  bone = owner;
  initDisplayList(owner->getBoneData());
  return true;
}

// ---- The list ----

void DisplayManager::initDisplayList(BoneData* data) {
  decoDisplayList.clear();
  if (!data || !bone) return;
  for (DisplayData* description : data->displayDataList) {
    DecorativeDisplay* entry = DecorativeDisplay::create();
    entry->setDisplayData(description);
    DisplayFactory::createDisplay(bone, entry);
    decoDisplayList.pushBack(entry);
  }
}

void DisplayManager::addDisplay(DisplayData* data, int index) {
  if (!data || !bone) return;
  DisplayFactory::addDisplay(bone, entryToFill(index), data);
  showAgain(index);
}

void DisplayManager::addDisplay(Node* node, int index) {
  const RefPtr<Bone> owner = bone.get();
  const RefPtr<Node> display = node;  // it may leave a parent
  if (!owner || Bone::refusesToShow(node, owner)) return;
  const RefPtr<DecorativeDisplay> entry = entryToFill(index);

  DisplayData* data = nullptr;
  if (auto* newSkin = dynamic_cast<Skin*>(node)) {
    SpriteDisplayData* sprite = SpriteDisplayData::create();
    sprite->skinData = skinDataFor(entry);
    newSkin->setBone(owner);
    DisplayFactory::initSpriteDisplay(owner, entry, newSkin->getDisplayName(), newSkin);
    newSkin->setSkinData(sprite->skinData);
    data = sprite;
  } else if (dynamic_cast<ParticleSystemQuad*>(node)) {
    DisplayFactory::adoptParticles(owner, node);
    data = ParticleDisplayData::create();
  } else if (auto* figure = dynamic_cast<Armature*>(node)) {
    figure->setParentBone(owner);
    data = ArmatureDisplayData::create();
    data->displayName = figure->getName();
  } else {
    data = DisplayData::create();
  }
  entry->setDisplay(node);
  entry->setDisplayData(data);
  showAgain(index);
}

DecorativeDisplay* DisplayManager::entryToFill(int index) {
  if (DecorativeDisplay* entry = getDecorativeDisplayByIndex(index)) return entry;
  decoDisplayList.pushBack(DecorativeDisplay::create());
  return decoDisplayList.back();
}

void DisplayManager::showAgain(int index) {
  if (index != displayIndex || index < 0) return;
  displayIndex = -1;
  changeDisplayWithIndex(index, false);
}

Pose DisplayManager::skinDataFor(const DecorativeDisplay* entry) const {
  auto* found = dynamic_cast<const SpriteDisplayData*>(entry->getDisplayData());
  for (std::ptrdiff_t i = decoDisplayList.size() - 2; !found && i >= 0; --i)
    found = dynamic_cast<const SpriteDisplayData*>(decoDisplayList[i]->getDisplayData());
  return found ? found->skinData : Pose();
}

void DisplayManager::removeDisplay(int index) {
  if (!getDecorativeDisplayByIndex(index)) return;
  decoDisplayList.erase(index);
  if (index < displayIndex) {
    --displayIndex;  // it goes on naming what is shown
  } else if (index == displayIndex) {
    displayIndex = -1;
    setCurrentDecorativeDisplay(nullptr);
  }
}

// ---- What is shown ----

void DisplayManager::changeDisplayWithIndex(int index, bool force) {
  forceChangeDisplay = force;
  if (index == displayIndex) return;
  displayIndex = index;
  setCurrentDecorativeDisplay(getDecorativeDisplayByIndex(index));
}

void DisplayManager::changeDisplayWithName(const std::string& name, bool force) {
  for (int i = 0; i < decoDisplayList.size(); ++i)
    if (const DisplayData* data = decoDisplayList[i]->getDisplayData(); data && data->displayName == name)
      return changeDisplayWithIndex(i, force);
}

void DisplayManager::setCurrentDecorativeDisplay(DecorativeDisplay* entry) {
  const RefPtr<Bone> owner = bone.get();
  Node* node = entry ? entry->getDisplay() : nullptr;
  if (!owner || Bone::refusesToShow(node, owner)) return;

  if (currentDecoDisplay && currentDecoDisplay->getColliderDetector())
    currentDecoDisplay->getColliderDetector()->setActive(false);
  if (entry && entry->getColliderDetector()) entry->getColliderDetector()->setActive(true);
  currentDecoDisplay = entry;

  if (nested) owner->setChildArmature(nullptr);
  const RefPtr<Node> former = std::exchange(displayRenderNode, node);
  skin = dynamic_cast<Skin*>(node);
  nested = dynamic_cast<Armature*>(node);
  displayType = node && entry->getDisplayData() ? entry->getDisplayData()->displayType : DisplayType::NOT_SET;

  if (nested) {
    owner->setChildArmature(nested);
    nested->setParentBone(owner);
  } else if (auto* particles = dynamic_cast<ParticleSystemQuad*>(node)) {
    particles->resetSystem();
  }
  if (node) {
    node->setColor(owner->getDisplayedColor());
    node->setOpacity(owner->getDisplayedOpacity());
    node->setVisible(visible);
    // At once, since a figure that stands still may not be updated before it is drawn.
    owner->setTransformDirty(true);
    DisplayFactory::updateDisplay(owner, 0, true);
  }
  if (former) former->removeFromParentAndCleanup(true);  // last: its handlers may change the display again
}

void DisplayManager::updateContent(float delta) {
  const RefPtr<DisplayManager> self(this);
  const RefPtr<Node> display = displayRenderNode;
  if (std::exchange(updatesContent, true)) return;  // its figure stands below the display
  const RefPtr<Armature> figure = display->getParent() ? nullptr : bone->getOutermostArmature();
  if (figure) display->setParent(figure);  // free particles ask where it stands
  updateTree(display, delta);
  if (figure && display->getParent() == figure && !figure->getChildren().contains(display)) display->setParent(nullptr);
  updatesContent = false;
}

void DisplayManager::setVisible(bool value) {
  if (!displayRenderNode) return;
  visible = value;
  displayRenderNode->setVisible(value);
}

// ---- Its measures ----

Size DisplayManager::getContentSize() const { return displayRenderNode ? displayRenderNode->getContentSize() : Size(); }

Rect DisplayManager::getBoundingBox() const { return displayRenderNode ? displayRenderNode->getBoundingBox() : Rect(); }

Vec2 DisplayManager::getAnchorPoint() const { return displayRenderNode ? displayRenderNode->getAnchorPoint() : Vec2(); }

Vec2 DisplayManager::getAnchorPointInPoints() const {
  return displayRenderNode ? displayRenderNode->getAnchorPointInPoints() : Vec2();
}

bool DisplayManager::containPoint(const Vec2& worldPoint) const {
  if (!visible || displayIndex < 0 || !skin) return false;
  Vec2 inSprite;
  const Node* area = skin->getChildByTag(0);
  if (!area) return isSpriteContainPoint(skin, worldPoint, inSprite);
  // The way from a child to the world ends at the skin, which has no parent.
  return isSpriteContainPoint(
      area, PointApplyTransform(skin->convertToNodeSpace(worldPoint), skin->Node::getNodeToWorldTransform()), inSprite);
}

bool isSpriteContainPoint(const Node* sprite, const Vec2& worldPoint, Vec2& inSprite) {
  inSprite = sprite->convertToNodeSpace(worldPoint);
  return Rect(Vec2(), sprite->getContentSize()).containsPoint(inSprite);
}

}  // namespace studio
