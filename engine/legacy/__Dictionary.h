// A dictionary of objects that is an object itself, for scripts and a game's own C++. New code uses Map.
#pragma once
#include <cstdint>
#include <string>

#include "engine/foundation/base/Clonable.h"
#include "engine/foundation/base/Map.h"
#include "engine/legacy/DataVisitor.h"

namespace engine {

class __Dictionary : public Ref, public Clonable, public Visitable {
 public:
  static __Dictionary* create();

  // A key is a text or a whole number.
  void setObject(Ref* object, const std::string& key);
  void setObject(Ref* object, std::intptr_t key);
  Ref* objectForKey(const std::string& key) const { return byText.at(key); }  // null when absent
  Ref* objectForKey(std::intptr_t key) const { return byNumber.at(key); }
  void removeObjectForKey(const std::string& key) { byText.erase(key); }
  void removeAllObjects();

  void accept(DataVisitor& visitor) const override { visitor.visit(*this); }
  __Dictionary* clone() const override;  // of the objects that can be cloned

 private:
  Map<std::string, Ref*> byText;
  Map<std::intptr_t, Ref*> byNumber;
};

}  // namespace engine
