#include "engine/legacy/__Dictionary.h"

#include "engine/foundation/base/make.h"

namespace engine {

__Dictionary* __Dictionary::create() { return autoreleased(new __Dictionary); }

void __Dictionary::setObject(Ref* object, const std::string& key) {
  if (object) byText.insert(key, object);
}

void __Dictionary::setObject(Ref* object, std::intptr_t key) {
  if (object) byNumber.insert(key, object);
}

void __Dictionary::removeAllObjects() {
  byText.clear();
  byNumber.clear();
}

__Dictionary* __Dictionary::clone() const {
  __Dictionary* copy = create();
  auto add = [copy](const auto& objects) {
    for (auto& [key, object] : objects)
      if (auto* clonable = dynamic_cast<const Clonable*>(object))
        copy->setObject(dynamic_cast<Ref*>(clonable->clone()), key);
  };
  add(byText);
  add(byNumber);
  return copy;
}

}  // namespace engine
