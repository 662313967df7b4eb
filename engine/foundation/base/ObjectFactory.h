// Creates objects by the class names that stand in editor files. A class registers itself before main:
//   static ObjectFactory::TInfo type("Button", Button::createInstance);
#pragma once
#include <functional>
#include <string>
#include <unordered_map>

namespace engine {

class Ref;

class ObjectFactory {
 public:
  struct TInfo {
    std::string className;
    std::function<Ref*()> createFunction;
    TInfo(const std::string& className, std::function<Ref*()> createFunction);  // registers itself
  };

  static ObjectFactory* getInstance();  // never destroyed: static objects use it

  void registerType(const TInfo& type);              // the first registration of a name stays
  Ref* createObject(const std::string& name) const;  // autoreleased; null for an unknown name

 private:
  std::unordered_map<std::string, TInfo> registry;
};

}  // namespace engine
