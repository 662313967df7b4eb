#include "engine/editor/scenebuilder/PropertyParser.h"

#include "engine/director/Director.h"
#include "engine/editor/scenebuilder/CCBReader.h"
#include "engine/foundation/base/numbers.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace scenebuilder {

using namespace engine;
using enum PropertyType;
using extension::ControlEventBits;

namespace {

template <PropertyType Type>
PropertyValue as(ValueOf<Type> value) {
  return PropertyValue(std::in_place_index<int(Type)>, std::move(value));
}

}  // namespace

PropertyValue PropertyParser::parse(PropertyType type) {
  noteBaseValue(type);
  const auto& floats = stored.floats;
  const auto& integers = stored.integers;
  // clang-format off
  switch (type) {
    case POSITION:         return as<POSITION>(parsePosition());
    case SIZE:             return as<SIZE>(sizeIn(container(), stored.pair(), integers[0]));
    case POINT:            return as<POINT>(stored.pair());
    case POINT_LOCK:       return as<POINT_LOCK>(stored.pair());
    case SCALE_LOCK:       return as<SCALE_LOCK>(parseScaleLock());
    case DEGREES:          return as<DEGREES>(floats[0]);
    case INTEGER:          return as<INTEGER>(integers[0]);
    case FLOAT:            return as<FLOAT>(floats[0]);
    case FLOAT_VARIANCE:   return as<FLOAT_VARIANCE>({floats[0], floats[1]});
    case CHECK:            return as<CHECK>(integers[0] != 0);
    case SPRITE_FRAME:     return as<SPRITE_FRAME>(parseSpriteFrame());
    case TEXTURE:          return as<TEXTURE>(parseTexture());
    case BYTE:             return as<BYTE>(toByte(integers[0]));
    case COLOR3:           return as<COLOR3>(stored.color());
    case COLOR4_VARIANCE:  return as<COLOR4_VARIANCE>({{floats[0], floats[1], floats[2], floats[3]},
                                                       {floats[4], floats[5], floats[6], floats[7]}});
    case FLIP:             return as<FLIP>({integers[0] != 0, integers[1] != 0});
    case BLEND_FUNC:       return as<BLEND_FUNC>({unsigned(integers[0]), unsigned(integers[1])});
    case FONT_FILE:        return as<FONT_FILE>(reader.getCCBRootPath() + text());
    case TEXT:             return as<TEXT>(text());
    case FONT_NAME:        return as<FONT_NAME>(text());
    case LABELED_INTEGER:  return as<LABELED_INTEGER>(integers[0]);
    case MENU_CALLBACK:    return as<MENU_CALLBACK>(parseMenuCallback());
    case ANIMATION:        return as<ANIMATION>(parseAnimation());
    case CCB_FILE:         return as<CCB_FILE>(reader.readNestedDocument(text(), parent));
    case STRING:           return as<STRING>(text());
    case CONTROL_CALLBACK: return as<CONTROL_CALLBACK>(parseControlCallback());
    case FLOAT_SCALE:      return as<FLOAT_SCALE>(floats[0] * factorOfScaleUnit(integers[0]));
    case FLOAT_PAIR:       break;
  }
  // clang-format on
  return as<FLOAT_PAIR>(stored.pair());
}

// ---- Places and base values ----

const Size& PropertyParser::container() const { return reader.getAnimationManager()->getContainerSize(parent); }

bool PropertyParser::isAnimated() const { return reader.getAnimatedProperties().contains(name); }

void PropertyParser::noteBaseValue(PropertyType type) {
  if (type == FLOAT_PAIR || !isAnimated()) return;  // a skew stays as the last timeline left it
  Value value = stored.asKeyframeValue(type);
  if (type == POSITION || type == SCALE_LOCK) value.asValueVector().emplace_back(stored.integers[0]);
  if (!value.isNull()) reader.getAnimationManager()->setBaseValue(value, &node, name);
}

Vec2 PropertyParser::parsePosition() {
  const Vec2 position = positionIn(container(), stored.pair(), stored.integers[0]);
  node.setPosition(position);
  return position;
}

Vec2 PropertyParser::parseScaleLock() {
  const Vec2 scale = stored.pair() * factorOfScaleUnit(stored.integers[0]);
  node.setScale(scale.x, scale.y);
  return scale;
}

// ---- Files ----

SpriteFrame* PropertyParser::parseSpriteFrame() {
  if (text(1).empty()) return nullptr;
  SpriteFrame* frame = reader.loadSpriteFrame(text(0), text(1));
  if (isAnimated()) reader.getAnimationManager()->setObject(frame, &node, name);
  return frame;
}

Texture2D* PropertyParser::parseTexture() {
  if (text().empty()) return nullptr;
  return Director::getInstance()->getTextureCache()->addImage(reader.getCCBRootPath() + text());
}

Animation* PropertyParser::parseAnimation() {
  const std::string animation = CCBReader::lastPathComponent(text(1));
  if (animation.empty()) return nullptr;
  AnimationCache::getInstance()->addAnimationsWithFile(CCBReader::lastPathComponent(reader.getCCBRootPath() + text(0)));
  return AnimationCache::getInstance()->getAnimation(animation);
}

// ---- Callbacks: a script finds them in lists, for C++ they are resolved now ----

void PropertyParser::listCallback(bool ofDocument, int events) {
  if (ofDocument) {
    reader.addDocumentCallbackName(text());
    reader.addDocumentCallbackNode(&node);
    reader.addDocumentCallbackControlEvents(events);
  } else {
    reader.addOwnerCallbackName(text());
    reader.addOwnerCallbackNode(&node);
    reader.addOwnerCallbackControlEvents(events);
  }
}

template <class Handler>
Handler PropertyParser::resolve(Handler (CCBSelectorResolver::*ask)(Ref*, const char*), Ref* target) {
  if (!target || text().empty()) return nullptr;
  for (CCBSelectorResolver* resolver : {dynamic_cast<CCBSelectorResolver*>(target), reader.getSelectorResolver()})
    if (const Handler handler = resolver ? (resolver->*ask)(target, text().c_str()) : nullptr) return handler;
  return nullptr;
}

MenuCallbackData PropertyParser::parseMenuCallback() {
  const auto type = TargetType(stored.integers[0]);
  if (!reader.isScriptControlled()) {
    Ref* target = reader.getAnimationManager()->getTarget(type);
    return {resolve(&CCBSelectorResolver::resolveMenuItemSelector, target), target};
  }
  if (type == TargetType::DOCUMENT_ROOT || type == TargetType::OWNER)
    listCallback(type == TargetType::DOCUMENT_ROOT, int(ControlEventBits::TOUCH_DOWN));
  return {};
}

ControlCallbackData PropertyParser::parseControlCallback() {
  const auto type = TargetType(stored.integers[0]);
  const int events = stored.integers[1];
  if (!reader.isScriptControlled()) {
    Ref* target = reader.getAnimationManager()->getTarget(type);
    return {resolve(&CCBSelectorResolver::resolveControlSelector, target), target, ControlEventBits(events)};
  }
  if (type != TargetType::NONE) listCallback(type == TargetType::DOCUMENT_ROOT, events);
  return {};
}

}  // namespace scenebuilder
