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

// Scripts can use the shared cache through getInstance or make one of their own through the
// constructor row, with init exposed beside it. The file loader is bound under the shorter name
// addAnimations, while the text given to says keeps the C++ name; the variant for a dictionary has
// the same name on both sides.
constexpr Row animationCache[] = {
    ctor<AnimationCache>(),
    st<&AnimationCache::getInstance>("getInstance"),
    st<&AnimationCache::destroyInstance>("destroyInstance"),
    fn<&AnimationCache::init>("init"),
    fn<&AnimationCache::addAnimation>("addAnimation"),
    fn<&AnimationCache::removeAnimation>("removeAnimation"),
    fn<&AnimationCache::getAnimation>("getAnimation"),
    fn<&AnimationCache::addAnimationsWithFile>("addAnimations").says("cc.AnimationCache:addAnimationsWithFile"),
    fn<&AnimationCache::addAnimationsWithDictionary>("addAnimationsWithDictionary"),
};

// The 29 is filled in for the last argument of create and createWithTexture when a script leaves
// it out. The texture atlas itself is not handed to scripts: getTextureAtlas gives nil whatever
// the node holds, and setTextureAtlas has room for nil alone, which it passes on as nullptr. The
// rows wrapped in needs take a sprite that the C++ method relies on, in contrast to orNil, which
// lets nil through.
constexpr Row spriteBatchNode[] = {
    st<&SpriteBatchNode::create, 29>("create"),
    st<&SpriteBatchNode::createWithTexture, 29>("createWithTexture"),
    fn<&SpriteBatchNode::getTexture>("getTexture"),
    fn<&SpriteBatchNode::setTexture>("setTexture"),
    setBlendFunc<SpriteBatchNode>,
    fn<[](SpriteBatchNode&) { return Nil(); }>("getTextureAtlas"),
    fn<[](SpriteBatchNode& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<&SpriteBatchNode::removeChildAtIndex>("removeChildAtIndex"),
    fn<&SpriteBatchNode::removeAllChildrenWithCleanup>("removeAllChildrenWithCleanup"),
    fn<needs<&SpriteBatchNode::appendChild>>("appendChild"),
    fn<needs<&SpriteBatchNode::removeSpriteFromAtlas>>("removeSpriteFromAtlas"),
    fn<&SpriteBatchNode::reorderBatch>("reorderBatch"),
    fn<&SpriteBatchNode::increaseAtlasCapacity>("increaseAtlasCapacity"),
    fn<needs<&SpriteBatchNode::rebuildIndexInOrder>>("rebuildIndexInOrder"),
    fn<needs<&SpriteBatchNode::highestAtlasIndexInChild>>("highestAtlasIndexInChild"),
    fn<needs<&SpriteBatchNode::lowestAtlasIndexInChild>>("lowestAtlasIndexInChild"),
    fn<needs<&SpriteBatchNode::atlasIndexForChild>>("atlasIndexForChild"),
    fn<needs<&SpriteBatchNode::insertQuadFromSprite>>("insertQuadFromSprite"),
    fn<needs<&SpriteBatchNode::addSpriteWithoutQuad>>("addSpriteWithoutQuad"),
};

// Kept apart from the main table because this function builds its own result instead of binding a
// method directly. bindSceneSprite adds it to the class once that is bound.
constexpr Row spriteBatchNodeForScripts[] = {
    quiet<[](SpriteBatchNode& self) {  // each with a reference that the script releases
      // A new list is filled instead of handing out the one the node works with, so later changes
      // to the node's descendants do not alter what the script received. Without descendants it
      // stays empty.
      std::vector<Given<Sprite>> given;
      for (Sprite* sprite : self.getDescendants()) {
        // Retaining comes before the pointer is wrapped, as each entry stands for one reference of
        // the script's own. Three descendants mean three added references and three releases owed.
        // Without this line, such a release would use up a reference held by the node and could
        // destroy a sprite still in use; a script that forgets to release keeps the sprites alive.
        sprite->retain();
        given.push_back({sprite});
      }
      return given;
    }>("getDescendants"),
};

// A frame gives its delay in units, whereas the length of a unit belongs to the animation, see
// getDelayPerUnit there. The same number of units can therefore last longer in one animation than
// in another.
constexpr Row animationFrame[] = {
    st<&AnimationFrame::create>("create"),
    fn<&AnimationFrame::clone>("clone"),
    fn<&AnimationFrame::getSpriteFrame>("getSpriteFrame"),
    fn<&AnimationFrame::setSpriteFrame>("setSpriteFrame"),
    fn<&AnimationFrame::getDelayUnits>("getDelayUnits"),
    fn<&AnimationFrame::setDelayUnits>("setDelayUnits"),
    fn<&AnimationFrame::getUserInfo>("getUserInfo"),
    fn<&AnimationFrame::setUserInfo>("setUserInfo"),
};

// Each factory takes two or five arguments and nothing in between: a script that wants to pass the
// bool must also give the vector and the size. File name and texture have separate script names,
// so unlike in cc.MotionStreak no type check is needed to tell them apart. Rectangle, offset and
// original size each come in a plain and an InPixels pair; a value read from one pair should be
// written back through the same pair.
constexpr Row spriteFrame[] = {
    stOver<as<SpriteFrame*(const std::string&, const Rect&, bool, const Vec2&, const Size&)>(&SpriteFrame::create),
           as<SpriteFrame*(const std::string&, const Rect&)>(&SpriteFrame::create)>("create", 2),
    stOver<as<SpriteFrame*(Texture2D*, const Rect&, bool, const Vec2&, const Size&)>(&SpriteFrame::createWithTexture),
           as<SpriteFrame*(Texture2D*, const Rect&)>(&SpriteFrame::createWithTexture)>("createWithTexture", 2),
    fn<&SpriteFrame::clone>("clone"),
    fn<&SpriteFrame::getTexture>("getTexture"),
    fn<&SpriteFrame::setTexture>("setTexture"),
    fn<&SpriteFrame::getRect>("getRect"),
    fn<&SpriteFrame::setRect>("setRect"),
    fn<&SpriteFrame::getRectInPixels>("getRectInPixels"),
    fn<&SpriteFrame::setRectInPixels>("setRectInPixels"),
    fn<&SpriteFrame::isRotated>("isRotated"),
    fn<&SpriteFrame::setRotated>("setRotated"),
    fn<&SpriteFrame::getOffset>("getOffset"),
    fn<&SpriteFrame::setOffset>("setOffset"),
    fn<&SpriteFrame::getOffsetInPixels>("getOffsetInPixels"),
    fn<&SpriteFrame::setOffsetInPixels>("setOffsetInPixels"),
    fn<&SpriteFrame::getOriginalSize>("getOriginalSize"),
    fn<&SpriteFrame::setOriginalSize>("setOriginalSize"),
    fn<&SpriteFrame::getOriginalSizeInPixels>("getOriginalSizeInPixels"),
    fn<&SpriteFrame::setOriginalSizeInPixels>("setOriginalSizeInPixels"),
};

// addSpriteFrames joins three overloads. One argument is a file alone; with two, the first is a
// string in both forms and the type of the second, string or texture, selects the overload. There
// is no constructor row, so scripts reach the cache through getInstance. Two rows have script
// names shorter than the C++ ones, addSpriteFrames and getSpriteFrame, and pass the longer name to
// says.
constexpr Row spriteFrameCache[] = {
    st<&SpriteFrameCache::getInstance>("getInstance"),
    st<&SpriteFrameCache::destroyInstance>("destroyInstance"),
    fn<&SpriteFrameCache::init>("init"),
    over<as<void(const std::string&, const std::string&)>(&SpriteFrameCache::addSpriteFramesWithFile),
         as<void(const std::string&)>(&SpriteFrameCache::addSpriteFramesWithFile),
         as<void(const std::string&, Texture2D*)>(&SpriteFrameCache::addSpriteFramesWithFile)>("addSpriteFrames", 2)
        .says("cc.SpriteFrameCache:addSpriteFramesWithFile"),
    fn<&SpriteFrameCache::addSpriteFramesWithFileContent>("addSpriteFramesWithFileContent"),
    fn<&SpriteFrameCache::addSpriteFrame>("addSpriteFrame"),
    fn<&SpriteFrameCache::getSpriteFrameByName>("getSpriteFrame").says("cc.SpriteFrameCache:getSpriteFrameByName"),
    fn<&SpriteFrameCache::removeSpriteFrames>("removeSpriteFrames"),
    fn<&SpriteFrameCache::removeUnusedSpriteFrames>("removeUnusedSpriteFrames"),
    fn<&SpriteFrameCache::removeSpriteFrameByName>("removeSpriteFrameByName"),
    fn<&SpriteFrameCache::removeSpriteFramesFromFile>("removeSpriteFramesFromFile"),
    fn<&SpriteFrameCache::removeSpriteFramesFromFileContent>("removeSpriteFramesFromFileContent"),
    fn<&SpriteFrameCache::removeSpriteFramesFromTexture>("removeSpriteFramesFromTexture"),
};

// The defaults differ between the two factories. create fills in just the last argument, so
// create(frames, 0.1) becomes create(frames, 0.1, 1), and frames alone match neither of its forms.
// createWithSpriteFrames fills in the last two, so a call with the frames alone passes 0 and 1.
constexpr Row animation[] = {
    stOver<with<as<Animation*(const Vector<AnimationFrame*>&, float, unsigned)>(&Animation::create), 1>,
           as<Animation*()>(&Animation::create)>("create", 0),
    st<&Animation::createWithSpriteFrames, 0, 1>("createWithSpriteFrames"),
    fn<&Animation::clone>("clone"),
    fn<&Animation::addSpriteFrame>("addSpriteFrame"),
    fn<&Animation::addSpriteFrameWithFile>("addSpriteFrameWithFile"),
    fn<&Animation::addSpriteFrameWithTexture>("addSpriteFrameWithTexture"),
    fn<&Animation::getFrames>("getFrames"),
    fn<&Animation::setFrames>("setFrames"),
    fn<&Animation::getTotalDelayUnits>("getTotalDelayUnits"),
    fn<&Animation::getDelayPerUnit>("getDelayPerUnit"),
    fn<&Animation::setDelayPerUnit>("setDelayPerUnit"),
    fn<&Animation::getDuration>("getDuration"),
    fn<&Animation::getLoops>("getLoops"),
    fn<&Animation::setLoops>("setLoops"),
    fn<&Animation::getRestoreOriginalFrame>("getRestoreOriginalFrame"),
    fn<&Animation::setRestoreOriginalFrame>("setRestoreOriginalFrame"),
};

// create takes nothing, a file name, or a file name and a rectangle; a texture goes through
// createWithTexture, where a rectangle without the bool gets false. In setTexture just the texture
// form is wrapped in orNil, so nil goes there and not to the form with a string. setTextureRect
// takes one argument or three, never two. The atlas rows follow the batch node: the getter gives
// nil and the setter accepts nil alone. setBatchNode also takes nil, which lets a script detach a
// sprite from its batch node.
constexpr Row sprite[] = {
    stOver<as<Sprite*()>(&Sprite::create), as<Sprite*(const std::string&)>(&Sprite::create),
           as<Sprite*(const std::string&, const Rect&)>(&Sprite::create)>("create", 2),
    stOver<with<as<Sprite*(Texture2D*, const Rect&, bool)>(&Sprite::createWithTexture), false>,
           as<Sprite*(Texture2D*)>(&Sprite::createWithTexture)>("createWithTexture", 1),
    st<&Sprite::createWithSpriteFrame>("createWithSpriteFrame"),
    st<&Sprite::createWithSpriteFrameName>("createWithSpriteFrameName"),

    // ---- Texture ----
    over<orNil<as<void(Texture2D*)>(&Sprite::setTexture)>, as<void(const std::string&)>(&Sprite::setTexture)>(
        "setTexture", 1),
    fn<&Sprite::getTexture>("getTexture"),
    over<as<void(const Rect&, bool, const Size&)>(&Sprite::setTextureRect),
         as<void(const Rect&)>(&Sprite::setTextureRect)>("setTextureRect", 1),
    fn<&Sprite::getTextureRect>("getTextureRect"),
    fn<&Sprite::isTextureRectRotated>("isTextureRectRotated"),
    fn<&Sprite::setVertexRect>("setVertexRect"),
    fn<&Sprite::getOffsetPosition>("getOffsetPosition"),
    fn<&Sprite::setFlippedX>("setFlippedX"),
    fn<&Sprite::isFlippedX>("isFlippedX"),
    fn<&Sprite::setFlippedY>("setFlippedY"),
    fn<&Sprite::isFlippedY>("isFlippedY"),
    setBlendFunc<Sprite>,

    // ---- Frames ----
    over<as<void(SpriteFrame*)>(&Sprite::setSpriteFrame), as<void(const std::string&)>(&Sprite::setSpriteFrame)>(
        "setSpriteFrame", 1),
    fn<&Sprite::getSpriteFrame>("getSpriteFrame"),
    fn<&Sprite::isFrameDisplayed>("isFrameDisplayed"),
    fn<&Sprite::setDisplayFrameWithAnimationName>("setDisplayFrameWithAnimationName"),

    // ---- In a batch node ----
    fn<orNil<&Sprite::setBatchNode>>("setBatchNode"),
    fn<&Sprite::getBatchNode>("getBatchNode"),
    fn<&Sprite::getAtlasIndex>("getAtlasIndex"),
    fn<&Sprite::setAtlasIndex>("setAtlasIndex"),
    fn<[](Sprite&) { return Nil(); }>("getTextureAtlas"),
    fn<[](Sprite& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<&Sprite::isDirty>("isDirty"),
    fn<&Sprite::setDirty>("setDirty"),
    fn<&Sprite::updateTransform>("updateTransform"),

    // ---- As a node ----
    fn<&Sprite::removeAllChildrenWithCleanup>("removeAllChildrenWithCleanup"),
};

// Follows the same rule for the atlas as sprites and batch nodes: scripts read nil and can set
// nothing but nil. The texture stays reachable through getTexture and setTexture, so that is the
// way to change the picture from a script.
constexpr Row atlasNode[] = {
    st<&AtlasNode::create>("create"),
    fn<&AtlasNode::updateAtlasValues>("updateAtlasValues"),
    fn<&AtlasNode::getTexture>("getTexture"),
    fn<&AtlasNode::setTexture>("setTexture"),
    setBlendFunc<AtlasNode>,
    fn<[](AtlasNode&) { return Nil(); }>("getTextureAtlas"),
    fn<[](AtlasNode& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<&AtlasNode::getQuadsToDraw>("getQuadsToDraw"),
    fn<&AtlasNode::setQuadsToDraw>("setQuadsToDraw"),
};

}  // namespace

// None of these classes is the base of another: five hang below cc.Ref and three below cc.Node.
// Their order is therefore free, with one exception, the extra rows of the batch node.
void bindSceneSprite(lua_State* L) {
  bindClass<AnimationCache>(L, "cc.AnimationCache", "cc.Ref", animationCache);
  bindClass<SpriteBatchNode>(L, "cc.SpriteBatchNode", "cc.Node", spriteBatchNode);
  // Goes by the C++ type and gives no script name, so it stands after the bindClass call that ties
  // the type to cc.SpriteBatchNode.
  addRows(L, typeOf<SpriteBatchNode>, spriteBatchNodeForScripts);
  bindClass<AnimationFrame>(L, "cc.AnimationFrame", "cc.Ref", animationFrame);
  bindClass<SpriteFrame>(L, "cc.SpriteFrame", "cc.Ref", spriteFrame);
  bindClass<SpriteFrameCache>(L, "cc.SpriteFrameCache", "cc.Ref", spriteFrameCache);
  bindClass<Animation>(L, "cc.Animation", "cc.Ref", animation);
  bindClass<Sprite>(L, "cc.Sprite", "cc.Node", sprite);
  bindClass<AtlasNode>(L, "cc.AtlasNode", "cc.Node", atlasNode);
}

}  // namespace engine::script
