/*
 * Makes the controller available to the ObjectFactory by name and schedules its owner's update on
 * entering; without an owner, onEnter() does nothing.
 */
#include "engine/editor/studio/scenes/ComController.h"

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"

namespace studio {

namespace {

const engine::ObjectFactory::TInfo type("ComController", ComController::createInstance);

}  // namespace

ComController* ComController::create() { return engine::make<ComController>(); }

void ComController::onEnter() {
  if (owner) owner->scheduleUpdate();
}

}  // namespace studio
