/*
 * Keeps objects under text keys and number keys in two separate maps, so the same object may be in
 * both. Null objects are not stored.
 */
#include "engine/legacy/__Dictionary.h"

#include "engine/foundation/base/make.h"
#include "engine/legacy/__Array.h"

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
    // The type of the key picks the setObject that fills the matching map. An object that can't be
    // cloned comes back null, and its key is left out.
    for (auto& [key, object] : objects) copy->setObject(cloneOfElement(object), key);
  };
  add(byText);
  add(byNumber);
  return copy;
}

}  // namespace engine
