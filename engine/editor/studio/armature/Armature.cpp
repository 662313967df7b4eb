/*
 * Builds a figure from named data, keeps its bones, and steps and draws them. A bone is filed by
 * its name, in the order of arrival, as a child node, and also as a top bone if it has no bone
 * above it, so adding and removing have to keep these in step. In a frame, the animation moves its
 * tweens, the top bones follow, and listeners hear of events last. Drawing walks the sorted
 * children and draws what a bone shows in the armature's own transform, while other children are
 * visited as usual.
 */
#include "engine/editor/studio/armature/Armature.h"

#include <unordered_set>
#include <utility>

#include "engine/editor/LoadBudget.h"
#include "engine/editor/studio/armature/ArmatureDataManager.h"
#include "engine/editor/studio/armature/BatchNode.h"
#include "engine/editor/studio/armature/Skin.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/prefetch.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/renderer/gl/DrawPrimitives.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Camera.h"

using namespace engine;

namespace studio {

namespace {

// The exact type is compared, so an object of a class derived from Bone gives null too, and draw()
// visits it like any other child.
Bone* asBone(Node* node) {  // for every bone in every frame, where a dynamic_cast would show
  return typeid(*node) == typeid(Bone) ? static_cast<Bone*>(node) : nullptr;
}

// A bone is half a dozen objects, each known only from the one before. Fetched bone by bone, a crowd of figures is
// mostly waiting for memory; here each link is asked for in all bones at once.
[[gnu::always_inline]] inline void prefetchBones(const Vector<Bone*>& bones, bool withTweens) {
  for (const Bone* bone : bones) prefetch(bone, sizeof(Bone));
  for (const Bone* bone : bones) {
    prefetch(bone->getDisplayManager(), sizeof(DisplayManager));
    if (!withTweens) continue;
    prefetch(bone->getTween(), sizeof(Tween));
    prefetch(bone->getTweenData(), sizeof(BaseData));
    prefetch(bone->getWorldInfo(), sizeof(BaseData));
  }
  for (const Bone* bone : bones) prefetch(bone->getDisplayManager()->getSkin(), sizeof(Sprite));
}

}  // namespace

Armature* Armature::create() { return make<Armature>(); }
Armature* Armature::create(const std::string& name) { return make<Armature>(name); }
Armature* Armature::create(const std::string& name, Bone* parentBone) { return make<Armature>(name, parentBone); }

Armature::Armature() = default;

Armature::~Armature() = default;

bool Armature::init() { return init(""); }

bool Armature::init(const std::string& armatureName, Bone* bone) {
  // The parent bone is set before the building, so that getOuterArmature() already answers while
  // the bones are made.
  setParentBone(bone);
  return init(armatureName);
}

bool Armature::init(const std::string& armatureName) {
  ArmatureDataManager* manager = ArmatureDataManager::getInstance();
  const std::string id = armatureName.empty() ? "new_armature" : armatureName;
  // Without a name, data with no bones and no movements is registered under a fixed name, and the
  // rest goes the same way as for a named armature.
  if (armatureName.empty()) {
    ArmatureData* noBones = ArmatureData::create();
    AnimationData* noMovements = AnimationData::create();
    noBones->name = noMovements->name = id;
    manager->addArmatureData(id, noBones);
    manager->addAnimationData(id, noMovements);
  }
  const RefPtr<ArmatureData> data = manager->getArmatureData(id);
  if (!data) {
    tellMistake("Armature: there is no armature \"" + id + "\"");
    return false;
  }

  // A second init() starts from nothing. The loop below ends because forgetBone() takes the bone
  // out of boneList.
  removeAllChildren();
  while (!boneList.empty()) forgetBone(boneList.back());
  topBoneList.clear();
  name = id;
  blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
  armatureData = data;
  animation = RefPtr<ArmatureAnimation>::adopt(new ArmatureAnimation);
  // The animation needs its data before the first bone is made, because showFirstFrame() reads the
  // movements from it.
  animation->init(this);
  animation->setAnimationData(manager->getAnimationData(id));

  const LoadBudget budget(id);  // its bones may show armatures, and each of these others
  for (const std::string& boneName : data->boneNames) {
    // A bone counts for itself and for each of its displays: one with three displays takes four
    // from the budget.
    if (!LoadBudget::takeNode(1 + data->getBoneData(boneName)->displayDataList.size())) return false;
    showFirstFrame(createBone(boneName));
  }
  // The displays of the last bone may have spent the budget after the check in the loop.
  if (LoadBudget::isSpent()) return false;
  // No time passes, but the bones take their places, and the box that is measured next depends on
  // these.
  update(0);
  updateOffsetPoint();

  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor"));
  setCascadeOpacityEnabled(true);
  setCascadeColorEnabled(true);
  return true;
}

// Uses the movement that is listed first. Without movements, or without key frames for this bone,
// the bone stays as createBone() left it.
void Armature::showFirstFrame(Bone* bone) {
  const AnimationData* movements = animation->getAnimationData();
  if (!movements || movements->movementNames.empty()) return;
  const MovementBoneData* track =
      movements->getMovement(movements->movementNames.front())->getMovementBoneData(bone->getName());
  if (!track || track->frameList.empty()) return;
  bone->getTweenData()->copy(track->frameList.front());
  bone->changeDisplayWithIndex(track->frameList.front()->displayIndex, false);
}

// ---- Bones ----

void Armature::addBone(Bone* bone, const std::string& parentName) {
  // Held because the former armature and the former parent bone let go of it below, perhaps with
  // the last references.
  const RefPtr<Bone> kept = bone;
  // Asked before any list changes. The addChild() at the end applies the same test, and a bone
  // refused only there would be in the lists without being a child.
  if (Bone::refusesToShow(bone, this)) return;
  if (Armature* former = bone->getArmature()) {
    former->forgetBone(bone);
    bone->leaveParentBone();
  }
  if (Bone* namesake = getBone(bone->getName())) boneList.eraseObject(namesake);
  attachBone(bone, parentName);
  bone->setArmature(this);
  boneDic.insert(bone->getName(), bone);
  if (!boneList.contains(bone)) boneList.pushBack(bone);
  addChild(bone, bone->getLocalZOrder(), bone->getTag());
}

// An ancestor may have been made already on behalf of an earlier bone; then the way up stops at
// it, and a bone that exists itself is just returned.
Bone* Armature::createBone(const std::string& boneName) {
  // Up to a bone that exists. In a file the way may be of any length, or lead in a circle.
  std::vector<BoneData*> missing;
  // The set ends a circle. If A names B as its parent and B names A, asking for A collects A, then
  // B, and stops. B is made first and becomes a top bone, as there is no A yet, and A then goes
  // below it if B takes it.
  std::unordered_set<const BoneData*> seen;
  for (BoneData* data = armatureData->getBoneData(boneName); data && !getBone(data->name) && seen.insert(data).second;
       data = data->parentName.empty() ? nullptr : armatureData->getBoneData(data->parentName))
    missing.push_back(data);

  // From the far end, so that attachBone() finds the parent of each bone in place.
  for (auto data = missing.rbegin(); data != missing.rend(); ++data) {
    Bone* bone = Bone::create((*data)->name);
    addBone(bone, (*data)->parentName);
    bone->setBoneData(*data);
  }
  return getBone(boneName);
}

void Armature::changeBoneParent(Bone* bone, const std::string& parentName) {
  const RefPtr<Bone> kept = bone;
  // Checked before the bone leaves its parent, so a refused change leaves everything as it was. A
  // name that no bone has refuses nothing, and makes the bone a top bone.
  if (const Bone* wanted = getBone(parentName); wanted && wanted->refusesChildBone(bone)) return;
  bone->leaveParentBone();
  if (!parentName.empty()) attachBone(bone, parentName);
}

// A bone that gets a parent must leave topBoneList, or an update would reach it twice: from the
// list and through its parent.
void Armature::attachBone(Bone* bone, const std::string& parentName) {
  Bone* above = parentName.empty() ? nullptr : getBone(parentName);
  if (above && !above->refusesChildBone(bone)) {
    above->addChildBone(bone);
    topBoneList.eraseObject(bone);
  } else if (!topBoneList.contains(bone)) {
    topBoneList.pushBack(bone);
  }
  bone->setTransformDirty(true);
}

void Armature::removeBone(Bone* bone, bool recursion) {
  // Held while the lists, the parent bone and the children let go of it one after the other.
  const RefPtr<Bone> kept = bone;
  if (bone->getArmature() != this) return;
  forgetBone(bone);
  bone->removeFromParent(recursion);
  removeChild(bone, true);
}

void Armature::forgetBone(Bone* bone) {
  const RefPtr<Bone> kept = bone;
  bone->setArmature(nullptr);
  topBoneList.eraseObject(bone);
  boneList.eraseObject(bone);
  // Not by its name, which may have changed since it came.
  const auto entry = std::ranges::find_if(boneDic, [bone](const auto& each) { return each.second == bone; });
  // The key is copied, because the entry that owns it is destroyed during the erase.
  if (entry != boneDic.end()) boneDic.erase(std::string(entry->first));
}

Bone* Armature::getBoneAtPoint(float x, float y) {
  // Sorting brings the children into drawing order, so the walk from the end meets the frontmost
  // bone first.
  sortAllChildren();
  const Vector<Node*>& all = children.all();
  for (std::ptrdiff_t i = all.size() - 1; i >= 0; --i)
    if (Bone* bone = asBone(all[i]); bone && bone->getDisplayManager()->containPoint(x, y)) return bone;
  return nullptr;
}

void Armature::addChild(Node* child, int order, int childTag) {
  if (!Bone::refusesToShow(child, this)) Node::addChild(child, order, childTag);
}

void Armature::addChild(Node* child, int order, const std::string& childName) {
  if (!Bone::refusesToShow(child, this)) Node::addChild(child, order, childName);
}

// ---- What belongs to it, and what it belongs to ----

void Armature::setAnimation(ArmatureAnimation* value) {
  // The new animation is not initialised here: its init() must have named this armature, or its
  // play() starts nothing. The tweens are told as well, since each knows its animation by itself.
  animation = value;
  for (Bone* bone : boneList) bone->getTween()->setAnimation(value);
}

void Armature::setParentBone(Bone* bone) {
  parentBone = bone;
  for (Bone* each : boneList) each->setArmature(this);
}

void Armature::setBatchNode(BatchNode* node) { batchNode = node; }

BatchNode* Armature::getBatchNode() const { return batchNode; }

// ---- Size and anchor ----

Rect Armature::getFigure() const {
  // An empty Rect means that nothing was found yet, and merging one would stretch the box to the
  // origin. Boxes of 5 by 5 at (10, 10) and (20, 10) give one of 15 by 5 at (10, 10).
  Rect all;
  for (Node* child : children.all())
    if (const Bone* bone = asBone(child)) {
      const Rect box = bone->getDisplayManager()->getBoundingBox();
      if (all.equals(Rect()))
        all = box;
      else if (!box.equals(Rect()))
        all.merge(box);
    }
  return all;
}

Rect Armature::getBoundingBox() const { return RectApplyTransform(getFigure(), getNodeToParentTransform()); }

Rect Armature::getBoxInWorld() const { return RectApplyTransform(getFigure(), getNodeToWorldTransform()); }

// A box of 100 by 200 with its corner at (-50, -20) gives the offset (50, 20) and the anchor point
// (0.5, 0.1). The node's own anchor then comes to (0, 0), the origin of the figure.
void Armature::updateOffsetPoint() {
  const Rect box = getBoundingBox();
  setContentSize(box.size);
  offsetPoint = -box.origin;
  // Without width or height there is no fraction to work out; the anchor point keeps its value,
  // though size and offset have changed.
  if (box.size.width == 0 || box.size.height == 0) return;
  anchorPoint = {offsetPoint.x / box.size.width, offsetPoint.y / box.size.height};
  placeAnchor();
}

void Armature::setAnchorPoint(const Vec2& fraction) {
  if (anchorPoint.equals(fraction)) return;
  anchorPoint = fraction;
  placeAnchor();
}

void Armature::placeAnchor() {
  realAnchorPointInPoints = {contentSize.width * anchorPoint.x, contentSize.height * anchorPoint.y};
  // The bones are placed from the figure's origin and not from the corner of its box, so the
  // offset is taken off: with an offset of (50, 20), the anchor point (0, 0) becomes (-50, -20).
  anchorPointInPoints = realAnchorPointInPoints - offsetPoint;
  markTransformDirty();
}

void Armature::markTransformDirty() {
  Node::markTransformDirty();
  armatureTransformDirty = true;
}

// ---- In a scene ----

void Armature::onEnter() {
  // Handlers that run on entering may drop the last reference to the armature.
  const RefPtr<Node> self(this);
  Node::onEnter();
  scheduleUpdate();
}

void Armature::onExit() {
  const RefPtr<Node> self(this);
  Node::onExit();
  if (!isRunning()) unscheduleUpdate();  // a handler may have put it elsewhere
}

void Armature::update(float delta) {
  // By index, and holding each: the listeners of nested armatures run on the way.
  const RefPtr<Node> self(this);
  // A listener may call setAnimation(); the events still have to come from the animation that was
  // stepped.
  const RefPtr<ArmatureAnimation> player = animation;
  prefetchBones(boneList, true);
  player->step(delta);
  for (std::ptrdiff_t i = 0; i < topBoneList.size(); ++i) {
    const RefPtr<Bone> bone = topBoneList[i];
    bone->update(delta);
  }
  // Cleared after the bones had their chance to read it, but before the events: if a listener
  // moves the armature, the flag must last until the next update.
  armatureTransformDirty = false;
  player->deliverEvents();
}

void Armature::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible) return rest(typeid(Armature));
  // A second entry during the first returns at once, which breaks the circle of an armature that
  // is drawn below itself.
  if (std::exchange(isBeingVisited, true)) return;
  visitAlone(renderer, parentTransform, parentFlags);
  isBeingVisited = false;
}

void Armature::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  prefetchBones(boneList, false);
  sortAllChildren();
  children.closeManyGaps();
  // A place can be empty, hence the check for null. The number of places is asked anew each turn,
  // since a visited child may change the list.
  for (std::ptrdiff_t place = 0; place < children.places(); ++place) {
    Node* child = children.at(place);
    if (!child) continue;
    if (const Bone* bone = asBone(child))
      drawBone(*bone, renderer, transform);
    else
      child->visit(renderer, transform, flags);
  }
}

void Armature::drawBone(const Bone& bone, Renderer* renderer, const Mat4& transform) const {
  const DisplayManager* displays = bone.getDisplayManager();
  if (Skin* skin = displays->getSkin()) {
    // The bone's blend function goes first, then the armature's, then one that fits the alpha of
    // the texture. ALPHA_PREMULTIPLIED counts as not set: a bone that has it still takes an
    // additive one from its armature.
    const BlendFunc& usual = BlendFunc::ALPHA_PREMULTIPLIED;
    if (bone.getBlendFunc() != usual)
      skin->setBlendFunc(bone.getBlendFunc());
    else
      skin->setBlendFunc(blendFunc != usual ? blendFunc
                                            : BlendFunc::alpha(skin->getTexture()->hasPremultipliedAlpha()));
    return skin->drawAtBone(renderer, transform);
  }
  // A display has missed all flags while another one was shown, so it is told of a change every time.
  if (Armature* nested = displays->getNestedArmature()) {
    // The nested armature gets this armature's transform as it stands; draw() is called directly,
    // so neither visit() nor its guard takes part.
    if (nested->isVisible()) nested->draw(renderer, transform, TRANSFORM_CHANGED);
  } else if (Node* display = displays->getDisplayRenderNode()) {
    Camera::visitUnmasked(display, renderer, transform, TRANSFORM_CHANGED);
  }
}

void Armature::drawContour() {
  for (const Bone* bone : boneList)
    if (const ColliderDetector* detector = bone->getColliderDetector())
      for (const ColliderBody* body : detector->getColliderBodyList()) {
        const std::vector<Vec2>& vertices = body->getCalculatedVertexList();
        // The last argument closes the outline from the last vertex back to the first.
        DrawPrimitives::drawPoly(vertices.data(), unsigned(vertices.size()), true);
      }
}

}  // namespace studio
