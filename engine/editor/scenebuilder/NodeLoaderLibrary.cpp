#include "engine/editor/scenebuilder/NodeLoaderLibrary.h"

#include "engine/editor/scenebuilder/loaders.h"

namespace scenebuilder {

NodeLoaderLibrary::NodeLoaderLibrary() = default;
NodeLoaderLibrary::~NodeLoaderLibrary() = default;

bool NodeLoaderLibrary::init() {
  registerDefaultLoaders();
  return true;
}

void NodeLoaderLibrary::registerDefaultLoaders() {
  registerNodeLoader("CCNode", NodeLoader::create());
  registerNodeLoader("CCLayer", LayerLoader::create());
  registerNodeLoader("CCLayerColor", LayerColorLoader::create());
  registerNodeLoader("CCLayerGradient", LayerGradientLoader::create());
  registerNodeLoader("CCSprite", SpriteLoader::create());
  registerNodeLoader("CCLabelBMFont", LabelBMFontLoader::create());
  registerNodeLoader("CCLabelTTF", LabelTTFLoader::create());
  registerNodeLoader("CCScale9Sprite", Scale9SpriteLoader::create());
  registerNodeLoader("CCScrollView", ScrollViewLoader::create());
  registerNodeLoader("CCBFile", CCBFileLoader::create());
  registerNodeLoader("CCMenu", MenuLoader::create());
  registerNodeLoader("CCMenuItemImage", MenuItemImageLoader::create());
  registerNodeLoader("CCControlButton", ControlButtonLoader::create());
  registerNodeLoader("CCParticleSystemQuad", ParticleSystemQuadLoader::create());
}

void NodeLoaderLibrary::registerNodeLoader(const std::string& className, NodeLoader* loader) {
  if (loader && !loaders.contains(className)) loaders.insert(className, loader);
}

void NodeLoaderLibrary::purge(bool release) {
  if (!release)
    for (const auto& [className, loader] : loaders) loader->retain();
  loaders.clear();
}

}  // namespace scenebuilder
