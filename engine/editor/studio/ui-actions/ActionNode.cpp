/*
 * Turns the key frames of one widget into engine actions. read sorts the frames into lists by
 * property and looks for the widget; setUnitTime must follow, as it makes a sequence of spans from
 * each list and joins these in the spawn. playAction wraps the spawn in a new sequence for each
 * run, which stopAction and isActionDoneOnce then refer to. updateActionToTimeLine shows a single
 * moment instead, by setting the progress of an action directly on the widget.
 */
#include "engine/editor/studio/ui-actions/ActionNode.h"

#include <algorithm>
#include <optional>

#include "engine/actions/CompositeActions.h"
#include "engine/foundation/base/make.h"
#include "engine/ui/Helper.h"
#include "engine/ui/Widget.h"

namespace studio {

using namespace engine;

ActionNode::ActionNode() = default;
ActionNode::~ActionNode() = default;

// ---- Reading ----

void ActionNode::read(JsonCursor record, Ref* root) {
  actionTag = record["ActionTag"].asInt();
  for (JsonCursor frames : record["actionframelist"]) readFrames(frames);
  // Comes after the tag is read, since the search goes by it.
  initActionNodeFromRoot(root);
}

// A record holds one frame for each property that it names.
void ActionNode::readFrames(JsonCursor record) {
  std::vector<float> parameters;
  for (JsonCursor parameter : record["tweenParameter"]) parameters.push_back(parameter.asFloat());
  auto add = [&]<class Frame>(Frame* frame) {
    frame->setFrameIndex(record["frameid"].asInt());
    frame->setEasingType(ActionFrame::Easing(record["tweenType"].asInt()));
    frame->setEasingParameter(parameters);
    // The kind is the index of the list. Frames are only appended, so the file has to name them in
    // ascending order: the searches below take the front as the earliest and the back as the
    // latest.
    frameLists[std::size_t(frame->getFrameType())].pushBack(frame);
    return autoreleased(frame);
  };

  // The encodings differ in the key that announces a pair, and in what a missing value is.
  const bool isBinary = record.isBinary();
  if (record[isBinary ? "positiony" : "positionx"].exists())
    add(new ActionMoveFrame)->setPosition({record["positionx"].asFloat(), record["positiony"].asFloat()});
  if (record[isBinary ? "scaley" : "scalex"].exists()) {
    ActionScaleFrame* frame = add(new ActionScaleFrame);
    // In binary scaley announces the pair, so scalex is the one that may be missing, and then
    // counts as 1.
    frame->setScaleX(record["scalex"].asFloat(isBinary ? 1 : 0));
    frame->setScaleY(record["scaley"].asFloat());
  }
  if (record["rotation"].exists()) add(new ActionRotationFrame)->setRotation(record["rotation"].asFloat());
  if (record["opacity"].exists()) add(new ActionFadeFrame)->setOpacity(record["opacity"].asInt());
  if (record["colorr"].exists()) {
    auto channel = [&](const char* key) { return std::uint8_t(record[key].asInt(isBinary ? 255 : 0)); };
    add(new ActionTintFrame)->setColor({channel("colorr"), channel("colorg"), channel("colorb")});
  }
}

// ---- Its widget ----

void ActionNode::initActionNodeFromRoot(Ref* root) {
  auto* rootWidget = dynamic_cast<ui::Widget*>(root);
  ui::Widget* found = rootWidget ? ui::Helper::seekActionWidgetByActionTag(rootWidget, actionTag) : nullptr;
  // A failed search leaves the widget as it was, and a node that never found one does not count as
  // having lost it.
  if (!found) return;
  widget = found;
  hadWidget = true;
}

Node* ActionNode::getActionNode() const { return widget; }
bool ActionNode::hasLostWidget() const { return hadWidget && !widget; }

// ---- Time ----

void ActionNode::setUnitTime(float seconds) {
  unitTime = seconds;
  // The durations are fixed when the spans are made, so a new unit time needs new ones.
  refreshActionProperty();
}

int ActionNode::getFirstFrameIndex() const {
  std::optional<int> first;
  // The earliest front of all lists that have frames: lists from 5 to 20 and from 10 to 30 give 5.
  // Without frames the result is 0.
  for (const auto& frames : frameLists)
    if (!frames.empty()) first = std::min(first.value_or(99999), frames.front()->getFrameIndex());
  return first.value_or(0);
}

int ActionNode::getLastFrameIndex() const {
  std::optional<int> last;
  for (const auto& frames : frameLists)
    if (!frames.empty()) last = std::max(last.value_or(-1), frames.back()->getFrameIndex());
  return last.value_or(0);
}

float ActionNode::secondsBetween(const ActionFrame* from, const ActionFrame* to) const {
  // Subtracts as double, so that indices far apart do not overflow an int. Frames 10 and 25 at 0.1
  // seconds are 1.5 seconds apart.
  return float(double(to->getFrameIndex()) - from->getFrameIndex()) * unitTime;
}

bool ActionNode::updateActionToTimeLine(float time) {
  auto timeOf = [this](const ActionFrame* frame) { return float(frame->getFrameIndex()) * unitTime; };
  bool found = false;
  for (const auto& frames : frameLists) {
    const auto next = std::ranges::find_if(frames, [&](const ActionFrame* frame) { return timeOf(frame) >= time; });
    // Past its last frame a list leaves the widget's property alone.
    if (next == frames.end()) continue;
    const bool isOnIt = timeOf(*next) == time;
    found = isOnIt || next != frames.begin();
    // On a frame, or before the first, the widget takes that frame's value at once: part 1 is the
    // end of the action.
    if (isOnIt || !found) {
      easingToFrame(1, 1, nullptr, *next);
      continue;
    }
    ActionFrame* previous = *(next - 1);
    const float duration = secondsBetween(previous, *next);
    // Puts the widget on the previous frame first, because the next action starts from the state
    // that it finds. With frames 10 and 20 at 0.1 seconds, time 1.25 gives part 0.25, so a linear
    // move from x 0 to 100 shows 25.
    easingToFrame(duration, 1, nullptr, previous);
    if (duration > 0) easingToFrame(duration, (time - timeOf(previous)) / duration, previous, *next);
  }
  return found;
}

void ActionNode::easingToFrame(float duration, float part, ActionFrame* source, ActionFrame* destination) {
  ActionInterval* action = destination->getAction(duration, source);
  if (!action || !getActionNode()) return;
  // Starts and updates the action by hand, so it is not left running on the node.
  action->startWithTarget(getActionNode());
  action->update(part);
}

// ---- Playing ----

Spawn* ActionNode::refreshActionProperty() {
  if (!widget) return nullptr;
  Vector<FiniteTimeAction*> tracks;
  for (const auto& frames : frameLists) {
    Vector<FiniteTimeAction*> spans;
    // A span ends at its frame, so n frames give n - 1 spans. The first frame has none:
    // ActionObject puts the widget on it before it plays.
    for (std::ptrdiff_t i = 1; i < frames.size(); ++i)
      if (ActionInterval* span = frames[i]->getAction(secondsBetween(frames[i - 1], frames[i]))) spans.pushBack(span);
    if (Sequence* track = Sequence::create(spans)) tracks.pushBack(track);
  }
  stopAction();  // once the sequence is dropped, nobody could
  sequence = nullptr;
  spawn = Spawn::create(tracks);
  return spawn;
}

void ActionNode::playAction() {
  const RefPtr<Node> kept = widget.get();  // the run before may be its last owner
  if (!kept || !spawn) return;
  stopAction();  // two sequences would step the same spawn
  sequence = Sequence::createFrom({spawn.get()});
  runAction();
}

void ActionNode::runAction() {
  if (getActionNode() && sequence) getActionNode()->runAction(sequence);
}

void ActionNode::stopAction() {
  if (const RefPtr<Node> node = getActionNode(); node && sequence) node->stopAction(sequence);
}

// A node with nothing to play counts as done, or it would keep its ActionObject from ever ending.
bool ActionNode::isActionDoneOnce() const { return !widget || !sequence || sequence->isDone(); }

}  // namespace studio
