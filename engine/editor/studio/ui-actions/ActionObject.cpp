/*
 * Runs the nodes of a UI action together and notices when they have all finished. play puts the
 * widgets into their state at time 0, starts the nodes and schedules simulationActionUpdate, which
 * ends the run, calls the completion function and starts over if the action loops. The commands
 * counter tells it whether that function has taken control meanwhile.
 */
#include "engine/editor/studio/ui-actions/ActionObject.h"

#include <algorithm>

#include "engine/actions/InstantActions.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/time/Scheduler.h"

namespace studio {

using namespace engine;

ActionObject::ActionObject() : scheduler(Director::getInstance()->getScheduler()) {}
ActionObject::~ActionObject() = default;

// ---- Reading ----

void ActionObject::read(JsonCursor record, Ref* root) {
  name = record["name"].asText();
  loop = record["loop"].asBool();
  setUnitTime(record["unittime"].asFloat(record.isBinary() ? unitTime : 0));

  double longest = 0;
  for (JsonCursor element : record["actionnodelist"]) {
    ActionNode* node = autoreleased(new ActionNode);
    // The node is read before it is added, because adding sets its unit time, which builds its
    // actions from the frames and the widget.
    node->read(element, root);
    addActionNode(node);
    longest = std::max(longest, double(node->getLastFrameIndex()) - node->getFirstFrameIndex());
  }
  // Nodes with frames 0 to 10 and 5 to 30 give a longest stretch of 25, at 0.1 seconds 2.5
  // seconds.
  totalTime = float(longest) * unitTime;
}

// ---- Settings ----

void ActionObject::setUnitTime(float seconds) {
  unitTime = seconds;
  for (ActionNode* node : nodes) node->setUnitTime(seconds);
}

void ActionObject::addActionNode(ActionNode* node) {
  if (!node) return;
  nodes.pushBack(node);
  node->setUnitTime(unitTime);
}

void ActionObject::removeActionNode(ActionNode* node) { nodes.eraseObject(node); }

// ---- Time ----

void ActionObject::updateToFrameByTime(float time) {
  currentTime = time;
  for (ActionNode* node : nodes) node->updateActionToTimeLine(time);
}

// ---- Playing ----

void ActionObject::play() {
  stop();
  // The tracks have no span for their first frames, so the widgets must stand on them before the
  // nodes start.
  updateToFrameByTime(0);
  for (ActionNode* node : nodes) node->playAction();
  scheduler->schedule(&ActionObject::simulationActionUpdate, this, 0, false);
  playing = true;
}

void ActionObject::play(CallFunc* completion) {
  play();
  completionFunction = completion;
}

void ActionObject::pause() {
  playing = false;
  ++commands;
}

void ActionObject::stop() {
  for (ActionNode* node : nodes) node->stopAction();
  scheduler->unschedule(&ActionObject::simulationActionUpdate, this);
  playing = false;
  ++commands;
}

bool ActionObject::hasLostAllWidgets() const {
  // Needs at least one lost widget, so an action whose nodes never had one ends normally, with its
  // completion function.
  return std::ranges::any_of(nodes, &ActionNode::hasLostWidget) &&
         std::ranges::none_of(nodes, &ActionNode::getActionNode);
}

void ActionObject::simulationActionUpdate(float) {
  if (!std::ranges::all_of(nodes, &ActionNode::isActionDoneOnce)) return;
  if (hasLostAllWidgets()) return stop();

  // Before the call, so that one that pauses does not hear of the same end in every frame.
  scheduler->unschedule(&ActionObject::simulationActionUpdate, this);
  // The completion function may drop the last other reference to this action.
  const RefPtr<ActionObject> self(this);
  const unsigned commandsBefore = commands;
  if (const RefPtr<CallFunc> completion = completionFunction) completion->execute();
  // The function has played, paused or stopped this action, and that decides: looping on would
  // override it.
  if (commands != commandsBefore) return;
  if (loop)
    play();
  else
    playing = false;
}

}  // namespace studio
