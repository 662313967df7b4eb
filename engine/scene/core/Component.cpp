#include "engine/scene/core/Component.h"

#include "engine/foundation/base/make.h"

namespace engine {

Component* Component::create() { return make<Component>(); }

}  // namespace engine
