#include "engine/scripting/host/CCBProxy.h"

#include "engine/content2d/menu/Menu.h"
#include "engine/content2d/menu/MenuItemFont.h"
#include "engine/content2d/menu/MenuItemImage.h"
#include "engine/content2d/menu/MenuItemToggle.h"
#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/editor/scenebuilder/CCBReader.h"
#include "engine/editor/scenebuilder/NodeLoaderLibrary.h"
#include "engine/extensions/ControlButton.h"
#include "engine/foundation/base/make.h"
#include "engine/label/Label.h"
#include "engine/scene/layer/LayerGradient.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/ui/Scale9Sprite.h"

namespace engine {

using namespace scenebuilder;

namespace {

template <class T>
bool is(Node* node) {
  return dynamic_cast<T*>(node);
}

// A class stands before its bases.
constexpr struct {
  bool (*matches)(Node*);
  const char* name;
} typeNames[] = {
    {is<Label>, "cc.Label"},
    {is<Sprite>, "cc.Sprite"},
    {is<extension::ControlButton>, "cc.ControlButton"},
    {is<LayerGradient>, "cc.LayerGradient"},
    {is<LayerColor>, "cc.LayerColor"},
    {is<ui::Scale9Sprite>, "ccui.Scale9Sprite"},
    {is<Menu>, "cc.Menu"},
    {is<MenuItemAtlasFont>, "cc.MenuItemAtlasFont"},
    {is<MenuItemFont>, "cc.MenuItemFont"},
    {is<MenuItemLabel>, "cc.MenuItemLabel"},
    {is<MenuItemImage>, "cc.MenuItemImage"},
    {is<MenuItemToggle>, "cc.MenuItemToggle"},
    {is<MenuItemSprite>, "cc.MenuItemSprite"},
    {is<MenuItem>, "cc.MenuItem"},
    {is<Layer>, "cc.Layer"},
    {is<ParticleSystemQuad>, "cc.ParticleSystemQuad"},
};

}  // namespace

CCBProxy* CCBProxy::create() { return make<CCBProxy>(); }

CCBReader* CCBProxy::createCCBReader() { return autoreleased(new CCBReader(NodeLoaderLibrary::getInstance())); }

Node* CCBProxy::readCCBFromFile(const std::string& file, CCBReader* reader, bool asOwner) {
  return reader ? reader->readNodeGraphFromFile(file, asOwner ? this : nullptr) : nullptr;
}

const char* CCBProxy::getNodeTypeName(Node* node) {
  if (!node) return nullptr;
  for (const auto& [matches, name] : typeNames)
    if (matches(node)) return name;
  return "No Support";
}

void CCBProxy::setCallback(Node* node, const script::Handler& handler, int controlEvents) {
  ScriptHandlerMgr* handlers = ScriptHandlerMgr::getInstance();
  if (is<MenuItem>(node)) return handlers->registerScriptHandler(node, handler, HandlerType::MENU_CLICKED);
  if (!is<extension::Control>(node)) return;
  for (int bit = 0; bit < extension::CONTROL_EVENT_COUNT; ++bit)
    if (hasBit(extension::ControlEventBits(controlEvents), bit))
      handlers->registerScriptHandler(node, handler, HandlerType(int(HandlerType::CONTROL_EVENT_BASE) + bit));
}

}  // namespace engine
