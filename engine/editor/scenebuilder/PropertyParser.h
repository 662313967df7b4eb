// Turns one stored property into the value for a loader's row: applies units, loads pictures and nested documents,
// resolves or lists callbacks, and gives the animation manager the base values of what the record animates.
// A position or a scale is set on the node here already, whatever its name and platform.
#pragma once
#include "engine/editor/scenebuilder/Property.h"

namespace scenebuilder {

class CCBReader;

struct PropertyParser {
  PropertyValue parse(PropertyType type);  // Expects a known type, which `stored` was read with

  CCBReader& reader;
  engine::Node& node;
  engine::Node* parent;  // null for the root
  const std::string& name;
  const StoredValue& stored;

 private:
  const std::string& text(std::size_t index = 0) const { return *stored.texts[index]; }
  const engine::Size& container() const;
  bool isAnimated() const;
  void noteBaseValue(PropertyType type);
  void listCallback(bool ofDocument, int events);
  template <class Handler>
  Handler resolve(Handler (CCBSelectorResolver::*ask)(engine::Ref*, const char*), engine::Ref* target);

  engine::Vec2 parsePosition();
  engine::Vec2 parseScaleLock();
  engine::SpriteFrame* parseSpriteFrame();
  engine::Texture2D* parseTexture();
  engine::Animation* parseAnimation();
  MenuCallbackData parseMenuCallback();
  ControlCallbackData parseControlCallback();
};

}  // namespace scenebuilder
