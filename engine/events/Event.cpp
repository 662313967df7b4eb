#include "engine/events/Event.h"

#include "engine/scene/core/Node.h"

namespace engine {

Node* Event::getCurrentTarget() const { return currentTarget; }

}  // namespace engine
