// Objects that wait for one deferred release. The main loop clears the current pool after every frame; whatever nobody
// has retained by then ends there.
#pragma once
#include <string>
#include <vector>

namespace engine {

class Ref;

class AutoreleasePool {
 public:
  explicit AutoreleasePool(const std::string& name);  // becomes the current pool
  ~AutoreleasePool();                                 // expects to be the current pool
  AutoreleasePool(const AutoreleasePool&) = delete;
  AutoreleasePool& operator=(const AutoreleasePool&) = delete;

  void addObject(Ref* object) { managedObjects.push_back(object); }  // an object may stand here several times
  void clear();                                                      // also takes what ending objects add meanwhile

 private:
  std::string name;
  std::vector<Ref*> managedObjects;
  std::vector<Ref*> spare;  // empty; keeps the room of the last clearing
};

}  // namespace engine
