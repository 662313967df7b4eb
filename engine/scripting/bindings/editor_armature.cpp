// The classes of engine/editor/studio/armature.
#include "engine/editor/studio/armature/Armature.h"
#include "engine/editor/studio/armature/ArmatureDataManager.h"
#include "engine/editor/studio/armature/BatchNode.h"
#include "engine/editor/studio/armature/Skin.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

using namespace studio;

template <class T>
struct Conv<Map<std::string, T*>> {  // a table of the objects by name
  static void push(lua_State* L, const Map<std::string, T*>& objects) {
    lua_createtable(L, 0, int(objects.size()));
    for (const auto& [name, object] : objects) {
      Conv<std::string>::push(L, name);
      Conv<T*>::push(L, object);
      lua_rawset(L, -3);
    }
  }
};

namespace {

// ---- Records ----

constexpr Row baseData[] = {
    st<&BaseData::create>("create"),
    fn<needs<&BaseData::copy>>("copy"),
    fn<needs<&BaseData::subtract>>("subtract"),
    fn<&BaseData::setColor>("setColor"),
    fn<&BaseData::getColor>("getColor"),
};

constexpr Row displayData[] = {
    st<&DisplayData::create>("create"),
    st<&DisplayData::changeDisplayToTexture>("changeDisplayToTexture"),
    fn<needs<&DisplayData::copy>>("copy"),
};

template <class T>
constexpr Row onlyCreate[] = {st<&T::create>("create")};

constexpr Row boneData[] = {
    st<&BoneData::create>("create"),
    fn<needs<&BoneData::addDisplayData>>("addDisplayData"),
    fn<&BoneData::getDisplayData>("getDisplayData"),
};

constexpr Row armatureData[] = {
    st<&ArmatureData::create>("create"),
    fn<needs<&ArmatureData::addBoneData>>("addBoneData"),
    fn<&ArmatureData::getBoneData>("getBoneData"),
};

constexpr Row contourData[] = {
    st<&ContourData::create>("create"),
    fn<&ContourData::addVertex>("addVertex"),
};

constexpr Row textureData[] = {
    st<&TextureData::create>("create"),
    fn<needs<&TextureData::addContourData>>("addContourData"),
    fn<&TextureData::getContourData>("getContourData"),
};

constexpr Row movementBoneData[] = {
    st<&MovementBoneData::create>("create"),
    fn<needs<&MovementBoneData::addFrameData>>("addFrameData"),
    fn<&MovementBoneData::getFrameData>("getFrameData"),
};

constexpr Row movementData[] = {
    st<&MovementData::create>("create"),
    fn<needs<&MovementData::addMovementBoneData>>("addMovementBoneData"),
    fn<&MovementData::getMovementBoneData>("getMovementBoneData"),
};

constexpr Row animationData[] = {
    st<&AnimationData::create>("create"),
    fn<needs<&AnimationData::addMovement>>("addMovement"),
    fn<&AnimationData::getMovement>("getMovement"),
    fn<&AnimationData::getMovementCount>("getMovementCount"),
};

// ---- Loading ----

class LuaArmatureWrapper : public Ref {  // the target that a script's function needs to hear of the progress
 public:
  explicit LuaArmatureWrapper(Handler handler) : handler(std::move(handler)) {}
  void tellProgress(float part) { handler(part); }

 private:
  Handler handler;
};

using Name = Lax<std::string>;

void loadLater(ArmatureDataManager& manager, Name file, Handler progress) {
  manager.addArmatureFileInfoAsync(file, autoreleased(new LuaArmatureWrapper(progress)),
                                   &LuaArmatureWrapper::tellProgress);
}

void loadLaterWithSheet(ArmatureDataManager& manager, Name image, Name plist, Name file, Handler progress) {
  manager.addArmatureFileInfoAsync(image, plist, file, autoreleased(new LuaArmatureWrapper(progress)),
                                   &LuaArmatureWrapper::tellProgress);
}

void loadAhead(ArmatureDataManager& manager, Name file, Nil) { manager.addArmatureFileInfoAsync(file, nullptr, {}); }

void loadAheadWithSheet(ArmatureDataManager& manager, Name image, Name plist, Name file, Nil) {
  manager.addArmatureFileInfoAsync(image, plist, file, nullptr, {});
}

using Text = const std::string&;

constexpr Row armatureDataManager[] = {
    st<&ArmatureDataManager::getInstance>("getInstance"),
    st<&ArmatureDataManager::destroyInstance>("destroyInstance"),
    fn<&ArmatureDataManager::init>("init"),

    // ---- Records ----
    fn<needs<&ArmatureDataManager::addArmatureData, none>>("addArmatureData"),
    fn<&ArmatureDataManager::getArmatureData>("getArmatureData"),
    fn<&ArmatureDataManager::removeArmatureData>("removeArmatureData"),
    fn<&ArmatureDataManager::getArmatureDatas>("getArmatureDatas").takes("() → table of ccs.ArmatureData by name"),
    fn<needs<&ArmatureDataManager::addAnimationData, none>>("addAnimationData"),
    fn<&ArmatureDataManager::getAnimationData>("getAnimationData"),
    fn<&ArmatureDataManager::removeAnimationData>("removeAnimationData"),
    fn<&ArmatureDataManager::getAnimationDatas>("getAnimationDatas").takes("() → table of ccs.AnimationData by name"),
    fn<needs<&ArmatureDataManager::addTextureData, none>>("addTextureData"),
    fn<&ArmatureDataManager::getTextureData>("getTextureData"),
    fn<&ArmatureDataManager::removeTextureData>("removeTextureData"),
    fn<&ArmatureDataManager::getTextureDatas>("getTextureDatas").takes("() → table of ccs.TextureData by name"),

    // ---- Files ----
    over<as<void(Text)>(&ArmatureDataManager::addArmatureFileInfo),
         as<void(Text, Text, Text)>(&ArmatureDataManager::addArmatureFileInfo)>("addArmatureFileInfo", 1),
    own<loadAhead, loadLater, loadAheadWithSheet, loadLaterWithSheet>(
        "addArmatureFileInfoAsync",
        "'addArmatureFileInfoAsync' function of ArmatureDataManager has wrong number of arguments: %d, was expecting "
        "%d\n",
        1)
        .takes("([image, plist,] file, function(part) or nil)"),
    fn<&ArmatureDataManager::addSpriteFrameFromFile, none>("addSpriteFrameFromFile"),
    fn<&ArmatureDataManager::removeArmatureFileInfo>("removeArmatureFileInfo"),
    fn<&ArmatureDataManager::isAutoLoadSpriteFile>("isAutoLoadSpriteFile"),
};

// ---- Playing ----

constexpr Row processBase[] = {
    fn<&ProcessBase::pause>("pause"),
    fn<&ProcessBase::resume>("resume"),
    fn<&ProcessBase::stop>("stop"),
    fn<&ProcessBase::update>("update"),
    fn<&ProcessBase::getCurrentFrameIndex>("getCurrentFrameIndex"),
    fn<&ProcessBase::setProcessScale>("setProcessScale"),
    fn<&ProcessBase::getProcessScale>("getProcessScale"),
    fn<&ProcessBase::setIsPause>("setIsPause"),
    fn<&ProcessBase::isPause>("isPause"),
    fn<&ProcessBase::setIsComplete>("setIsComplete"),
    fn<&ProcessBase::isComplete>("isComplete"),
    fn<&ProcessBase::setIsPlaying>("setIsPlaying"),
    fn<&ProcessBase::isPlaying>("isPlaying"),
    fn<&ProcessBase::getCurrentPercent>("getCurrentPercent"),
    fn<&ProcessBase::getRawDuration>("getRawDuration"),
};

constexpr Row tween[] = {
    st<needs<&Tween::create>>("create"),
    fn<needs<&Tween::play>>("play"),
    fn<&Tween::gotoAndPlay>("gotoAndPlay"),
    fn<&Tween::gotoAndPause>("gotoAndPause"),
    fn<&Tween::setAnimation>("setAnimation"),
    fn<&Tween::getAnimation>("getAnimation"),
    fn<&Tween::getMovementBoneData>("getMovementBoneData"),
};

constexpr Row armatureAnimation[] = {
    st<needs<&ArmatureAnimation::create>>("create"),

    // ---- Playing ----
    fn<&ArmatureAnimation::play, -1, -1>("play"),
    fn<&ArmatureAnimation::playWithIndex, -1, -1>("playWithIndex"),
    fn<&ArmatureAnimation::playByIndex, -1, -1>("playByIndex"),
    fn<&ArmatureAnimation::playWithNames, -1, true>("playWithNames"),
    fn<&ArmatureAnimation::playWithIndexes, -1, true>("playWithIndexes"),
    fn<&ArmatureAnimation::gotoAndPlay>("gotoAndPlay"),
    fn<&ArmatureAnimation::gotoAndPause>("gotoAndPause"),

    // ---- Speed ----
    fn<&ArmatureAnimation::setSpeedScale>("setSpeedScale"),
    fn<&ArmatureAnimation::getSpeedScale>("getSpeedScale"),
    fn<&ArmatureAnimation::setAnimationScale>("setAnimationScale"),
    fn<&ArmatureAnimation::getAnimationScale>("getAnimationScale"),

    // ---- Data ----
    fn<&ArmatureAnimation::setAnimationData>("setAnimationData"),
    fn<&ArmatureAnimation::getAnimationData>("getAnimationData"),
    fn<orNil<&ArmatureAnimation::setUserObject>>("setUserObject"),
    fn<&ArmatureAnimation::getUserObject>("getUserObject"),
    fn<&ArmatureAnimation::getMovementCount>("getMovementCount"),
    fn<&ArmatureAnimation::getCurrentMovementID>("getCurrentMovementID"),

    // ---- Events ----
    own<[](ArmatureAnimation& self, Handler listener) { self.setMovementEventCallFunc(listener); }>(
        "setMovementEventCallFunc",
        "'setMovementEventCallFunc' function of ArmatureAnimation has wrong number of arguments: %d, was expecting "
        "%d\n",
        1)
        .takes("(function(armature, type: MovementEventType, movement))"),
    own<[](ArmatureAnimation& self, Handler listener) { self.setFrameEventCallFunc(listener); }>(
        "setFrameEventCallFunc",
        "'setFrameEventCallFunc' function of ArmatureAnimation has wrong number of arguments: %d, was expecting %d\n",
        1)
        .takes("(function(bone, name, frame of the key, frame reached))"),
};

// ---- Displays ----

constexpr Row colliderBody[] = {
    fn<&ColliderBody::getContourData>("getContourData"),
    fn<&ColliderBody::getCalculatedVertexList>("getCalculatedVertexList"),
};

constexpr Row colliderDetector[] = {
    st<&ColliderDetector::create>("create"),
    fn<&ColliderDetector::setBone>("setBone"),
    fn<&ColliderDetector::getBone>("getBone"),
    fn<needs<&ColliderDetector::addContourData>>("addContourData"),
    fn<&ColliderDetector::addContourDataList>("addContourDataList"),
    fn<&ColliderDetector::setActive>("setActive"),
    fn<&ColliderDetector::getColliderBodyList>("getColliderBodyList"),
    fn<&ColliderDetector::updateTransform>("updateTransform"),
};

constexpr Row decorativeDisplay[] = {
    st<&DecorativeDisplay::create>("create"),
    fn<&DecorativeDisplay::setDisplay>("setDisplay"),
    fn<&DecorativeDisplay::getDisplay>("getDisplay"),
    fn<&DecorativeDisplay::setDisplayData>("setDisplayData"),
    fn<&DecorativeDisplay::getDisplayData>("getDisplayData"),
    fn<&DecorativeDisplay::setColliderDetector>("setColliderDetector"),
    fn<&DecorativeDisplay::getColliderDetector>("getColliderDetector"),
};

template <class T>
constexpr Row addDisplay =
    over<as<void(Node*, int)>(&T::addDisplay), as<void(DisplayData*, int)>(&T::addDisplay)>("addDisplay", 2);

constexpr Row displayManager[] = {
    st<needs<&DisplayManager::create>>("create"),

    // ---- The list ----
    fn<&DisplayManager::initDisplayList>("initDisplayList"),
    addDisplay<DisplayManager>,
    fn<&DisplayManager::removeDisplay>("removeDisplay"),
    fn<&DisplayManager::getDecorativeDisplayByIndex>("getDecorativeDisplayByIndex"),
    fn<&DisplayManager::getDecorativeDisplayList>("getDecorativeDisplayList"),

    // ---- What is shown ----
    fn<&DisplayManager::changeDisplayWithIndex>("changeDisplayWithIndex"),
    fn<&DisplayManager::changeDisplayWithName>("changeDisplayWithName"),
    fn<&DisplayManager::setCurrentDecorativeDisplay>("setCurrentDecorativeDisplay"),
    fn<&DisplayManager::getCurrentDecorativeDisplay>("getCurrentDecorativeDisplay"),
    fn<&DisplayManager::getCurrentDisplayIndex>("getCurrentDisplayIndex"),
    fn<&DisplayManager::getDisplayRenderNode>("getDisplayRenderNode"),
    fn<&DisplayManager::getDisplayRenderNodeType>("getDisplayRenderNodeType"),
    fn<&DisplayManager::setVisible>("setVisible"),
    fn<&DisplayManager::isVisible>("isVisible"),
    fn<&DisplayManager::setForceChangeDisplay>("setForceChangeDisplay"),
    fn<&DisplayManager::isForceChangeDisplay>("isForceChangeDisplay"),

    // ---- Its measures ----
    fn<&DisplayManager::getContentSize>("getContentSize"),
    fn<&DisplayManager::getBoundingBox>("getBoundingBox"),
    fn<&DisplayManager::getAnchorPoint>("getAnchorPoint"),
    fn<&DisplayManager::getAnchorPointInPoints>("getAnchorPointInPoints"),
    over<as<bool(const Vec2&) const>(&DisplayManager::containPoint),
         as<bool(float, float) const>(&DisplayManager::containPoint)>("containPoint", 1),
};

constexpr Row skin[] = {
    stOver<as<Skin*()>(&Skin::create), as<Skin*(Text)>(&Skin::create)>("create", 0),
    st<&Skin::createWithSpriteFrameName>("createWithSpriteFrameName"),
    fn<needs<&Skin::setBone>>("setBone"),
    fn<&Skin::getBone>("getBone"),
    fn<&Skin::getDisplayName>("getDisplayName"),
    fn<&Skin::updateArmatureTransform>("updateArmatureTransform"),
    fn<&Skin::getNodeToWorldTransformAR>("getNodeToWorldTransformAR"),
};

// ---- Nodes ----

constexpr Row bone[] = {
    stOver<as<Bone*()>(&Bone::create), as<Bone*(Text)>(&Bone::create)>("create", 0),

    // ---- Description and armature ----
    fn<needs<&Bone::setBoneData>>("setBoneData"),
    fn<&Bone::getBoneData>("getBoneData"),
    fn<orNil<&Bone::setArmature>>("setArmature"),
    fn<&Bone::getArmature>("getArmature"),
    fn<orNil<&Bone::setChildArmature>>("setChildArmature"),
    fn<&Bone::getChildArmature>("getChildArmature"),

    // ---- Bones above and below ----
    fn<needs<&Bone::addChildBone>>("addChildBone"),
    fn<needs<&Bone::removeChildBone>>("removeChildBone"),
    fn<orNil<&Bone::setParentBone>>("setParentBone"),
    fn<&Bone::getParentBone>("getParentBone"),
    fn<as<void(bool), Bone>(&Bone::removeFromParent)>("removeFromParent"),

    // ---- Displays ----
    addDisplay<Bone>,
    fn<&Bone::removeDisplay>("removeDisplay"),
    fn<&Bone::changeDisplayWithIndex>("changeDisplayWithIndex"),
    fn<&Bone::changeDisplayWithName>("changeDisplayWithName"),
    fn<&Bone::getDisplayRenderNode>("getDisplayRenderNode"),
    fn<&Bone::getDisplayRenderNodeType>("getDisplayRenderNodeType"),
    fn<&Bone::getDisplayManager>("getDisplayManager"),
    fn<&Bone::getColliderDetector>("getColliderDetector"),

    // ---- Pose ----
    fn<&Bone::getTween>("getTween"),
    fn<&Bone::getTweenData>("getTweenData"),
    fn<&Bone::getWorldInfo>("getWorldInfo"),
    fn<&Bone::setTransformDirty>("setTransformDirty"),
    fn<&Bone::isTransformDirty>("isTransformDirty"),
    fn<&Bone::getNodeToArmatureTransform>("getNodeToArmatureTransform"),

    // ---- Order, colour and blending ----
    fn<&Bone::updateZOrder>("updateZOrder"),
    fn<&Bone::updateColor>("updateColor"),
    fn<&Bone::setBlendFunc>("setBlendFunc"),
    fn<&Bone::getBlendFunc>("getBlendFunc"),
    fn<&Bone::setBlendDirty>("setBlendDirty"),
    fn<&Bone::isBlendDirty>("isBlendDirty"),

    // ---- Movements without a track for it ----
    own<[](Bone& self, Lax<bool> ignore) { self.setIgnoreMovementBoneData(ignore); }>(
        "setIgnoreMovementBoneData",
        "'setIgnoreMovementBoneData' function of Bone  has wrong number of arguments: %d, was expecting %d\n", 1),
    fn<&Bone::isIgnoreMovementBoneData>("isIgnoreMovementBoneData"),
    own<&Bone::getIgnoreMovementBoneData>(
        "getIgnoreMovementBoneData",
        "'getIgnoreMovementBoneData' function of Bone  has wrong number of arguments: %d, was expecting %d\n", 0),
};

constexpr Row armature[] = {
    stOver<as<Armature*()>(&Armature::create), as<Armature*(Text)>(&Armature::create),
           orNil<as<Armature*(Text, Bone*)>(&Armature::create)>>("create", 0),
    over<as<bool()>(&Armature::init), as<bool(Text)>(&Armature::init), orNil<as<bool(Text, Bone*)>(&Armature::init)>>(
        "init", 0),

    // ---- Bones ----
    fn<needs<&Armature::addBone>>("addBone"),
    fn<&Armature::getBone>("getBone"),
    fn<needs<&Armature::changeBoneParent>>("changeBoneParent"),
    fn<needs<&Armature::removeBone>>("removeBone"),
    fn<&Armature::getBoneDic>("getBoneDic").takes("() → table of ccs.Bone by name"),
    fn<&Armature::getBoneAtPoint>("getBoneAtPoint"),

    // ---- What belongs to it, and what it belongs to ----
    fn<needs<&Armature::setAnimation>>("setAnimation"),
    fn<&Armature::getAnimation>("getAnimation"),
    fn<needs<&Armature::setArmatureData>>("setArmatureData"),
    fn<&Armature::getArmatureData>("getArmatureData"),
    fn<orNil<&Armature::setParentBone>>("setParentBone"),
    fn<&Armature::getParentBone>("getParentBone"),
    fn<orNil<&Armature::setBatchNode>>("setBatchNode"),
    fn<&Armature::getBatchNode>("getBatchNode"),
    fn<&Armature::setVersion>("setVersion"),
    fn<&Armature::getVersion>("getVersion"),
    fn<&Armature::setBlendFunc>("setBlendFunc"),
    fn<&Armature::getBlendFunc>("getBlendFunc"),

    // ---- Size and anchor ----
    fn<&Armature::updateOffsetPoint>("updateOffsetPoint"),
    fn<&Armature::getOffsetPoints>("getOffsetPoints"),
    fn<&Armature::getArmatureTransformDirty>("getArmatureTransformDirty"),

    // ---- In a scene ----
    fn<&Armature::drawContour>("drawContour"),
};

}  // namespace

void bindEditorArmature(lua_State* L) {
  bindClass<Armature>(L, "ccs.Armature", "cc.Node", armature);
  bindClass<Bone>(L, "ccs.Bone", "cc.Node", bone);
  bindClass<BatchNode>(L, "ccs.BatchNode", "cc.Node", onlyCreate<BatchNode>);
  bindClass<ArmatureDataManager>(L, "ccs.ArmatureDataManager", "cc.Ref", armatureDataManager);

  bindClass<ProcessBase>(L, "ccs.ProcessBase", "cc.Ref", processBase);
  bindClass<ArmatureAnimation>(L, "ccs.ArmatureAnimation", "ccs.ProcessBase", armatureAnimation);
  bindClass<Tween>(L, "ccs.Tween", "ccs.ProcessBase", tween);

  bindClass<Skin>(L, "ccs.Skin", "cc.Sprite", skin);
  bindClass<DisplayManager>(L, "ccs.DisplayManager", "cc.Ref", displayManager);
  bindClass<DecorativeDisplay>(L, "ccs.DecorativeDisplay", "cc.Ref", decorativeDisplay);
  bindClass<ColliderDetector>(L, "ccs.ColliderDetector", "cc.Ref", colliderDetector);
  bindClass<ColliderBody>(L, "ccs.ColliderBody", "cc.Ref", colliderBody);

  bindClass<BaseData>(L, "ccs.BaseData", "cc.Ref", baseData);
  bindClass<DisplayData>(L, "ccs.DisplayData", "cc.Ref", displayData);
  bindClass<SpriteDisplayData>(L, "ccs.SpriteDisplayData", "ccs.DisplayData", onlyCreate<SpriteDisplayData>);
  bindClass<ArmatureDisplayData>(L, "ccs.ArmatureDisplayData", "ccs.DisplayData", onlyCreate<ArmatureDisplayData>);
  bindClass<ParticleDisplayData>(L, "ccs.ParticleDisplayData", "ccs.DisplayData", onlyCreate<ParticleDisplayData>);
  bindClass<BoneData>(L, "ccs.BoneData", "ccs.BaseData", boneData);
  bindClass<ArmatureData>(L, "ccs.ArmatureData", "cc.Ref", armatureData);
  bindClass<ContourData>(L, "ccs.ContourData", "cc.Ref", contourData);
  bindClass<TextureData>(L, "ccs.TextureData", "cc.Ref", textureData);
  bindClass<FrameData>(L, "ccs.FrameData", "ccs.BaseData", onlyCreate<FrameData>);
  bindClass<MovementBoneData>(L, "ccs.MovementBoneData", "cc.Ref", movementBoneData);
  bindClass<MovementData>(L, "ccs.MovementData", "cc.Ref", movementData);
  bindClass<AnimationData>(L, "ccs.AnimationData", "cc.Ref", animationData);
}

}  // namespace engine::script
