/*
 * Holds what the kinds of menu item share: a callback, an enabled flag and a selected flag. An
 * activation runs the callback first and then, for an item known to scripts, sends a click event
 * to the script engine; a disabled item does neither.
 */
#include "engine/content2d/menu/MenuItem.h"

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/text/StringUtils.h"

namespace engine {

bool MenuItem::initWithCallback(const Callback& value) {
  setAnchorPoint({0.5f, 0.5f});
  callback = value;
  enabled = true;
  isSelectedNow = false;
  return true;
}

std::string MenuItem::getDescription() const { return StringUtils::format("<MenuItem | tag = %d>", tag); }

void MenuItem::activate() {
  if (!enabled) return;
  RefPtr<MenuItem> self(this);  // the callback may remove the item, or give it another callback
  if (auto call = callback) call(this);
  if (scriptType == ScriptEngineProtocol::NONE) return;
  ScriptObjectEventData data{this, nullptr};
  if (auto* engine = ScriptEngineManager::getScriptEngine()) engine->sendEvent({MENU_CLICKED_EVENT, &data});
}

Rect MenuItem::rect() const {
  // At position (100, 50), with size 40 by 20 and the centred anchor, the rectangle starts at (80,
  // 40).
  return {position.x - contentSize.width * anchorPoint.x, position.y - contentSize.height * anchorPoint.y,
          contentSize.width, contentSize.height};
}

}  // namespace engine
