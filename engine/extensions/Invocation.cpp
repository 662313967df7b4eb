#include "engine/extensions/Invocation.h"

#include "engine/foundation/base/make.h"

namespace engine::extension {

Invocation* Invocation::create(Ref* target, ControlHandler action, ControlEventBits event) {
  return autoreleased(new Invocation(target, action, event));
}

void Invocation::invoke(Ref* sender) {
  RefPtr<Ref> kept = target.get();  // the action may let go of it
  if (kept && action) action.call(kept, sender, controlEvent);
}

}  // namespace engine::extension
