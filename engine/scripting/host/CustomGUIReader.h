// A class of widgets in UI files that a script makes and sets up:
//   ccs.CustomGUIReader:create("Dial", function() return widget end, function(className, widget, json) … end)
// It serves its name until a later one takes that, or the director ends. The engine's own classes can't be replaced.
#pragma once
#include <string>

#include "engine/foundation/base/Ref.h"
#include "engine/scripting/runtime/Handler.h"
#include "kit/json.h"

namespace studio {

class CustomGUIReader : public engine::Ref {
 public:
  static CustomGUIReader* create(const std::string& className, const engine::script::Handler& createHandler,
                                 const engine::script::Handler& propertiesHandler);

  engine::Ref* createInstance() const;  // null when the function fails or answers no object
  void applyCustomProperties(const std::string& className, engine::Ref* widget, const kit::json::Value& options) const;

 private:
  engine::script::Handler createHandler, propertiesHandler;
};

}  // namespace studio
