// What the tables of all widgets share.
//   listener<&CheckBox::addEventListener>("addEventListener", "'addEventListener' function of CheckBox")
//       .takes("(function(sender, event: CheckBox::EventType))"),
#pragma once
#include <functional>

#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

template <auto Setter>
struct CallbackSetter;
template <class Class, class... Arguments, void (Class::*Setter)(const std::function<void(Arguments...)>&)>
struct CallbackSetter<Setter> {
  // The callback owns the function, so it also lives on in clones.
  static void set(Class& self, Handler handler) {
    (self.*Setter)([handler](Arguments... arguments) { handler(arguments...); });
  }
};

// A row that makes a script's function the widget's callback. `spoken` begins the message about a wrong count.
template <auto Setter>
constexpr Row listener(const char* name, const char* spoken) {
  return own<&CallbackSetter<Setter>::set>(name, 1).says(spoken);
}

}  // namespace engine::script
