// The loaders by the class names that documents use. The shared library has those of the engine's classes, and a game
// adds its own; one that is made with `new` begins empty.
#pragma once
#include <string>

#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Singleton.h"

namespace scenebuilder {

class NodeLoader;

class NodeLoaderLibrary : public engine::Ref, public engine::Singleton<NodeLoaderLibrary> {
 public:
  NodeLoaderLibrary();
  ~NodeLoaderLibrary() override;
  bool init();  // of the shared one

  void registerDefaultLoaders();
  void registerNodeLoader(const std::string& className, NodeLoader* loader);  // the first one of a name stays
  NodeLoader* getNodeLoader(const std::string& className) const { return loaders.at(className); }
  void purge(bool release);  // without `release` the caller takes the references over

 private:
  engine::Map<std::string, NodeLoader*> loaders;
};

}  // namespace scenebuilder
