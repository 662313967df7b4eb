// The classes of engine/scene/sprite.
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/Animation.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/AnimationFrame.h"
#include "engine/scene/sprite/AtlasNode.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/blending.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

constexpr Row animationCache[] = {
    ctor<AnimationCache>(),
    fn<&AnimationCache::getAnimation>("getAnimation"),
    fn<&AnimationCache::addAnimation>("addAnimation"),
    fn<&AnimationCache::init>("init"),
    fn<&AnimationCache::addAnimationsWithDictionary>("addAnimationsWithDictionary"),
    fn<&AnimationCache::removeAnimation>("removeAnimation"),
    fn<&AnimationCache::addAnimationsWithFile>("addAnimations").says("cc.AnimationCache:addAnimationsWithFile"),
    st<&AnimationCache::destroyInstance>("destroyInstance"),
    st<&AnimationCache::getInstance>("getInstance"),
};

constexpr Row spriteBatchNode[] = {
    setBlendFunc<SpriteBatchNode>,
    fn<needs<&SpriteBatchNode::appendChild>>("appendChild"),
    fn<needs<&SpriteBatchNode::addSpriteWithoutQuad>>("addSpriteWithoutQuad"),
    fn<&SpriteBatchNode::reorderBatch>("reorderBatch"),
    fn<&SpriteBatchNode::removeAllChildrenWithCleanup>("removeAllChildrenWithCleanup"),
    fn<needs<&SpriteBatchNode::lowestAtlasIndexInChild>>("lowestAtlasIndexInChild"),
    fn<needs<&SpriteBatchNode::atlasIndexForChild>>("atlasIndexForChild"),
    fn<[](SpriteBatchNode& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<&SpriteBatchNode::getTexture>("getTexture"),
    fn<&SpriteBatchNode::increaseAtlasCapacity>("increaseAtlasCapacity"),
    fn<[](SpriteBatchNode&) { return Nil(); }>("getTextureAtlas"),
    fn<needs<&SpriteBatchNode::insertQuadFromSprite>>("insertQuadFromSprite"),
    fn<&SpriteBatchNode::setTexture>("setTexture"),
    fn<needs<&SpriteBatchNode::rebuildIndexInOrder>>("rebuildIndexInOrder"),
    fn<needs<&SpriteBatchNode::highestAtlasIndexInChild>>("highestAtlasIndexInChild"),
    fn<&SpriteBatchNode::removeChildAtIndex>("removeChildAtIndex"),
    fn<needs<&SpriteBatchNode::removeSpriteFromAtlas>>("removeSpriteFromAtlas"),
    st<&SpriteBatchNode::create, 29>("create"),
    st<&SpriteBatchNode::createWithTexture, 29>("createWithTexture"),
};

constexpr Row spriteBatchNodeForScripts[] = {
    own<[](SpriteBatchNode& self) {  // each with a reference that the script releases
      std::vector<Given<Sprite>> given;
      for (Sprite* sprite : self.getDescendants()) sprite->retain(), given.push_back({sprite});
      return given;
    }>("getDescendants", wrongCount[2], 0),
};

constexpr Row animationFrame[] = {
    fn<&AnimationFrame::setSpriteFrame>("setSpriteFrame"), fn<&AnimationFrame::getUserInfo>("getUserInfo"),
    fn<&AnimationFrame::setDelayUnits>("setDelayUnits"),   fn<&AnimationFrame::clone>("clone"),
    fn<&AnimationFrame::getSpriteFrame>("getSpriteFrame"), fn<&AnimationFrame::getDelayUnits>("getDelayUnits"),
    fn<&AnimationFrame::setUserInfo>("setUserInfo"),       st<&AnimationFrame::create>("create"),
};

constexpr Row spriteFrame[] = {
    fn<&SpriteFrame::clone>("clone"),
    fn<&SpriteFrame::setRotated>("setRotated"),
    fn<&SpriteFrame::setTexture>("setTexture"),
    fn<&SpriteFrame::getOffset>("getOffset"),
    fn<&SpriteFrame::setRectInPixels>("setRectInPixels"),
    fn<&SpriteFrame::getTexture>("getTexture"),
    fn<&SpriteFrame::getRect>("getRect"),
    fn<&SpriteFrame::setOffsetInPixels>("setOffsetInPixels"),
    fn<&SpriteFrame::getRectInPixels>("getRectInPixels"),
    fn<&SpriteFrame::setOriginalSize>("setOriginalSize"),
    fn<&SpriteFrame::getOriginalSizeInPixels>("getOriginalSizeInPixels"),
    fn<&SpriteFrame::setOriginalSizeInPixels>("setOriginalSizeInPixels"),
    fn<&SpriteFrame::setOffset>("setOffset"),
    fn<&SpriteFrame::isRotated>("isRotated"),
    fn<&SpriteFrame::setRect>("setRect"),
    fn<&SpriteFrame::getOffsetInPixels>("getOffsetInPixels"),
    fn<&SpriteFrame::getOriginalSize>("getOriginalSize"),
    stOver<as<SpriteFrame*(const std::string&, const Rect&, bool, const Vec2&, const Size&)>(&SpriteFrame::create),
           as<SpriteFrame*(const std::string&, const Rect&)>(&SpriteFrame::create)>("create", 2),
    stOver<as<SpriteFrame*(Texture2D*, const Rect&, bool, const Vec2&, const Size&)>(&SpriteFrame::createWithTexture),
           as<SpriteFrame*(Texture2D*, const Rect&)>(&SpriteFrame::createWithTexture)>("createWithTexture", 2),
};

constexpr Row spriteFrameCache[] = {
    fn<&SpriteFrameCache::addSpriteFramesWithFileContent>("addSpriteFramesWithFileContent"),
    over<as<void(const std::string&, const std::string&)>(&SpriteFrameCache::addSpriteFramesWithFile),
         as<void(const std::string&)>(&SpriteFrameCache::addSpriteFramesWithFile),
         as<void(const std::string&, Texture2D*)>(&SpriteFrameCache::addSpriteFramesWithFile)>("addSpriteFrames", 2)
        .says("cc.SpriteFrameCache:addSpriteFramesWithFile"),
    fn<&SpriteFrameCache::addSpriteFrame>("addSpriteFrame"),
    fn<&SpriteFrameCache::removeUnusedSpriteFrames>("removeUnusedSpriteFrames"),
    fn<&SpriteFrameCache::getSpriteFrameByName>("getSpriteFrame").says("cc.SpriteFrameCache:getSpriteFrameByName"),
    fn<&SpriteFrameCache::removeSpriteFramesFromFile>("removeSpriteFramesFromFile"),
    fn<&SpriteFrameCache::init>("init"),
    fn<&SpriteFrameCache::removeSpriteFrames>("removeSpriteFrames"),
    fn<&SpriteFrameCache::removeSpriteFramesFromTexture>("removeSpriteFramesFromTexture"),
    fn<&SpriteFrameCache::removeSpriteFramesFromFileContent>("removeSpriteFramesFromFileContent"),
    fn<&SpriteFrameCache::removeSpriteFrameByName>("removeSpriteFrameByName"),
    st<&SpriteFrameCache::destroyInstance>("destroyInstance"),
    st<&SpriteFrameCache::getInstance>("getInstance"),
};

constexpr Row animation[] = {
    fn<&Animation::getLoops>("getLoops"),
    fn<&Animation::addSpriteFrame>("addSpriteFrame"),
    fn<&Animation::setRestoreOriginalFrame>("setRestoreOriginalFrame"),
    fn<&Animation::clone>("clone"),
    fn<&Animation::getDuration>("getDuration"),
    fn<&Animation::setFrames>("setFrames"),
    fn<&Animation::getFrames>("getFrames"),
    fn<&Animation::setLoops>("setLoops"),
    fn<&Animation::setDelayPerUnit>("setDelayPerUnit"),
    fn<&Animation::addSpriteFrameWithFile>("addSpriteFrameWithFile"),
    fn<&Animation::getTotalDelayUnits>("getTotalDelayUnits"),
    fn<&Animation::getDelayPerUnit>("getDelayPerUnit"),
    fn<&Animation::getRestoreOriginalFrame>("getRestoreOriginalFrame"),
    fn<&Animation::addSpriteFrameWithTexture>("addSpriteFrameWithTexture"),
    stOver<with<as<Animation*(const Vector<AnimationFrame*>&, float, unsigned)>(&Animation::create), 1>,
           as<Animation*()>(&Animation::create)>("create", 0),
    st<&Animation::createWithSpriteFrames, 0, 1>("createWithSpriteFrames"),
};

constexpr Row sprite[] = {
    setBlendFunc<Sprite>,
    over<as<void(SpriteFrame*)>(&Sprite::setSpriteFrame), as<void(const std::string&)>(&Sprite::setSpriteFrame)>(
        "setSpriteFrame", 1),
    over<as<void(Texture2D*)>(&Sprite::setTexture), as<void(const std::string&)>(&Sprite::setTexture)>("setTexture", 1),
    fn<&Sprite::getTexture>("getTexture"),
    fn<&Sprite::setFlippedY>("setFlippedY"),
    fn<&Sprite::setFlippedX>("setFlippedX"),
    fn<&Sprite::getBatchNode>("getBatchNode"),
    fn<&Sprite::getOffsetPosition>("getOffsetPosition"),
    fn<&Sprite::removeAllChildrenWithCleanup>("removeAllChildrenWithCleanup"),
    fn<&Sprite::updateTransform>("updateTransform"),
    over<as<void(const Rect&, bool, const Size&)>(&Sprite::setTextureRect),
         as<void(const Rect&)>(&Sprite::setTextureRect)>("setTextureRect", 1),
    fn<&Sprite::isFrameDisplayed>("isFrameDisplayed"),
    fn<&Sprite::getAtlasIndex>("getAtlasIndex"),
    fn<&Sprite::setBatchNode>("setBatchNode"),
    fn<&Sprite::setDisplayFrameWithAnimationName>("setDisplayFrameWithAnimationName"),
    fn<[](Sprite& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<&Sprite::getSpriteFrame>("getSpriteFrame"),
    fn<&Sprite::isDirty>("isDirty"),
    fn<&Sprite::setAtlasIndex>("setAtlasIndex"),
    fn<&Sprite::setDirty>("setDirty"),
    fn<&Sprite::isTextureRectRotated>("isTextureRectRotated"),
    fn<&Sprite::getTextureRect>("getTextureRect"),
    fn<[](Sprite&) { return Nil(); }>("getTextureAtlas"),
    fn<&Sprite::isFlippedX>("isFlippedX"),
    fn<&Sprite::isFlippedY>("isFlippedY"),
    fn<&Sprite::setVertexRect>("setVertexRect"),
    stOver<as<Sprite*()>(&Sprite::create), as<Sprite*(const std::string&)>(&Sprite::create),
           as<Sprite*(const std::string&, const Rect&)>(&Sprite::create)>("create", 2),
    stOver<with<as<Sprite*(Texture2D*, const Rect&, bool)>(&Sprite::createWithTexture), false>,
           as<Sprite*(Texture2D*)>(&Sprite::createWithTexture)>("createWithTexture", 1),
    st<&Sprite::createWithSpriteFrameName>("createWithSpriteFrameName"),
    st<&Sprite::createWithSpriteFrame>("createWithSpriteFrame"),
};

constexpr Row atlasNode[] = {
    setBlendFunc<AtlasNode>,
    fn<&AtlasNode::updateAtlasValues>("updateAtlasValues"),
    fn<&AtlasNode::getTexture>("getTexture"),
    fn<[](AtlasNode& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<[](AtlasNode&) { return Nil(); }>("getTextureAtlas"),
    fn<&AtlasNode::getQuadsToDraw>("getQuadsToDraw"),
    fn<&AtlasNode::setTexture>("setTexture"),
    fn<&AtlasNode::setQuadsToDraw>("setQuadsToDraw"),
    st<&AtlasNode::create>("create"),
};

}  // namespace

void bindSceneSprite(lua_State* L) {
  bindClass<AnimationCache>(L, "cc.AnimationCache", "cc.Ref", animationCache);
  bindClass<SpriteBatchNode>(L, "cc.SpriteBatchNode", "cc.Node", spriteBatchNode);
  addRows(L, typeOf<SpriteBatchNode>, spriteBatchNodeForScripts);
  bindClass<AnimationFrame>(L, "cc.AnimationFrame", "cc.Ref", animationFrame);
  bindClass<SpriteFrame>(L, "cc.SpriteFrame", "cc.Ref", spriteFrame);
  bindClass<SpriteFrameCache>(L, "cc.SpriteFrameCache", "cc.Ref", spriteFrameCache);
  bindClass<Animation>(L, "cc.Animation", "cc.Ref", animation);
  bindClass<Sprite>(L, "cc.Sprite", "cc.Node", sprite);
  bindClass<AtlasNode>(L, "cc.AtlasNode", "cc.Node", atlasNode);
}

}  // namespace engine::script
