/*
 * Remembers the node an action works on through weak pointers, so that an action does not keep its
 * node alive.
 */
#include "engine/scene/core/Action.h"

#include "engine/foundation/text/StringUtils.h"
#include "engine/scene/core/Node.h"

namespace engine {

Action::Action() = default;

Action::~Action() = default;

std::string Action::description() const { return StringUtils::format("<Action | Tag = %d", tag); }

void Action::startWithTarget(Node* node) { originalTarget = target = node; }

// Leaves originalTarget as it is, because the action manager finds an action's list by it.
void Action::stop() { target = nullptr; }

Node* Action::getTarget() const { return target; }

void Action::setTarget(Node* node) { target = node; }

Node* Action::getOriginalTarget() const { return originalTarget; }

void Action::setOriginalTarget(Node* node) { originalTarget = node; }

}  // namespace engine
