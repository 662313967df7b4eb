// The loaders of the engine's own classes, which NodeLoaderLibrary registers: each makes one class of nodes and has the
// rows of its properties. The loader of a game's class derives from the one of its base (NodeLoader.h).
#pragma once
#include "engine/editor/scenebuilder/NodeLoader.h"

namespace scenebuilder {

// ---- Layers ----

class LayerLoader : public LoaderOf<LayerLoader> {
 public:
  // Static, so one table serves all loader objects of the class. A derived loader's `properties`
  // hides this one and does not override it: the class through which the name is looked up decides
  // which table is meant.
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

// The second argument of LoaderOf names the loader that this one builds on. Where it is left out,
// as for LayerLoader, none of the loaders here lies beneath.
class LayerColorLoader : public LoaderOf<LayerColorLoader, LayerLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

class LayerGradientLoader : public LoaderOf<LayerGradientLoader, LayerLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

// The one loader here without a `properties` of its own: it replaces how the node is made and
// leaves the rows to the loader it builds on.
class MenuLoader : public LoaderOf<MenuLoader, LayerLoader> {
 public:
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

// ---- Pictures and texts ----

class SpriteLoader : public LoaderOf<SpriteLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

class LabelBMFontLoader : public LoaderOf<LabelBMFontLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

class LabelTTFLoader : public LoaderOf<LabelTTFLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

class Scale9SpriteLoader : public LoaderOf<Scale9SpriteLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

class ParticleSystemQuadLoader : public LoaderOf<ParticleSystemQuadLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
  // The other loaders here keep the inherited reading of properties; this one replaces it as well,
  // and so has to return the map of values itself.
  engine::ValueMap parseProperties(engine::Node* node, engine::Node* parent, CCBReader* reader) override;
};

// ---- Nested documents ----

class CCBFileLoader : public LoaderOf<CCBFileLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

class ScrollViewLoader : public LoaderOf<ScrollViewLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

// ---- What is pressed ----

class MenuItemLoader : public LoaderOf<MenuItemLoader> {
 public:
  static const PropertyRows properties;
  // Stays pure, so this class cannot be instantiated: it holds the rows, and a loader such as
  // MenuItemImageLoader has to say which node is made.
  engine::Node* createNode(engine::Node*, CCBReader*) override = 0;
};

class MenuItemImageLoader : public LoaderOf<MenuItemImageLoader, MenuItemLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

class ControlLoader : public LoaderOf<ControlLoader> {
 public:
  static const PropertyRows properties;
  // Pure again: a loader derived from this one can be instantiated only once createNode is
  // overridden, as ControlButtonLoader does.
  engine::Node* createNode(engine::Node*, CCBReader*) override = 0;
};

class ControlButtonLoader : public LoaderOf<ControlButtonLoader, ControlLoader> {
 public:
  static const PropertyRows properties;
  engine::Node* createNode(engine::Node*, CCBReader*) override;
};

}  // namespace scenebuilder
