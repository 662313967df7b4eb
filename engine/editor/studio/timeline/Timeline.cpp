/*
 * Moves a playhead over the key frames and writes the result to the node. A jump finds its place
 * by binary search, a step walks on from the present place; both then stand at a key frame, enter
 * it if needed and apply the share of the span. Entering can run a callback that moves or edits
 * this same timeline, so `moves` is compared before and after, and a move that was overtaken stops
 * there.
 */
#include "engine/editor/studio/timeline/Timeline.h"

#include <algorithm>

#include "engine/editor/studio/timeline/ActionTimeline.h"
#include "engine/foundation/base/make.h"

namespace studio::timeline {

using namespace engine;

namespace {

// One less than the first position, so that position + 1 is the first key frame here too.
constexpr std::ptrdiff_t beforeTheFirst = -1;

}  // namespace

Timeline* Timeline::create() { return autoreleased(new Timeline); }

Timeline* Timeline::clone() const {
  Timeline* copy = create();
  copy->actionTag = actionTag;
  for (const Frame* frame : frames) copy->addFrame(frame->clone());
  return copy;
}

// ---- Playing ----

void Timeline::gotoFrame(int frameNumber) {
  if (frames.empty()) return;
  // A callback may release the timeline, which must outlive this call.
  const RefPtr<Timeline> self(this);
  if (placeIsLost) findPlaceAgain();
  // The cast turns -1 into 4294967295, which lies behind the last key frame; Number is wide enough
  // to hold it.
  if (binarySearchKeyFrame(unsigned(frameNumber))) apply(unsigned(frameNumber));
}

void Timeline::stepToFrame(int frameNumber) {
  if (frames.empty()) return;
  const RefPtr<Timeline> self(this);
  if (placeIsLost) findPlaceAgain();
  if (updateCurrentKeyFrame(unsigned(frameNumber))) apply(unsigned(frameNumber));
}

bool Timeline::binarySearchKeyFrame(Number number) {
  ++moves;
  const Frame* former = currentKeyFrame;
  const bool wasBefore = currentKeyFrameIndex < indexAt(0);
  const std::ptrdiff_t position = search(number);
  standAt(position);
  // The first key frame stands still before its index and tweens behind it, so crossing that enters it anew.
  const bool crossed = position == beforeTheFirst ? !wasBefore : wasBefore && position + 1 < frames.size();
  // Landing in the span where the playhead already stands needs no new entry, only an apply.
  return currentKeyFrame == former && !crossed ? true : enter(number);
}

bool Timeline::updateCurrentKeyFrame(Number number) {
  // Still inside the present span. At the last key frame the span is 0 long, so this fails and the
  // test against `last` below decides.
  if (number >= currentKeyFrameIndex && number < currentKeyFrameIndex + betweenDuration) return true;
  ++moves;
  if (number < indexAt(0)) {
    standAt(beforeTheFirst);
    return enter(number);
  }
  if (const Number last = indexAt(frames.size() - 1); number >= last) {
    if (currentKeyFrame && currentKeyFrameIndex >= last) return true;
    // The walk stops at a key frame's span, so a number behind the end is brought back to the last
    // index. With frames at 0, 10 and 20, a step from 0 to 25 passes 10 and enters 20.
    number = last;
  }
  // Once round at most: a callback may renumber the frames.
  for (std::ptrdiff_t passed = 0; passed < frames.size(); ++passed) {
    standAt(toIndex);
    if (number == currentKeyFrameIndex || (currentKeyFrameIndex < number && number < indexAt(toIndex))) break;
    if (currentKeyFrame->isEnterWhenPassed() && !enter(currentKeyFrameIndex)) return false;
  }
  return enter(number);
}

void Timeline::apply(Number number) {
  reached = number;
  // In a span from 10 to 20, number 13 gives 0.3. The last key frame has no span, hence the test
  // before dividing.
  currentKeyFrame->apply(betweenDuration ? float(number - currentKeyFrameIndex) / float(betweenDuration) : 0);
}

// The position of the key frame whose span holds the number. Frames that are out of order have such a span too.
std::ptrdiff_t Timeline::search(Number number) const {
  // Needs at least one frame. The loop keeps index(low) <= number < index(high): for 15 in 0, 10,
  // 20, 30 it narrows 0..3 to 1..3, then 1..2, and answers 1.
  std::ptrdiff_t low = 0;
  std::ptrdiff_t high = frames.size() - 1;
  if (number < indexAt(low)) return beforeTheFirst;
  if (number >= indexAt(high)) return high;
  while (high - low > 1) {
    const std::ptrdiff_t middle = (low + high) / 2;
    if (indexAt(middle) <= number)
      low = middle;
    else
      high = middle;
  }
  return low;
}

void Timeline::standAt(std::ptrdiff_t position) {
  const bool isLast = position + 1 == frames.size();
  fromIndex = position;
  toIndex = isLast ? 0 : position + 1;
  currentKeyFrame = frames[position == beforeTheFirst ? 0 : position];
  currentKeyFrameIndex = position == beforeTheFirst ? 0 : indexAt(position);
  betweenDuration = isLast ? 0 : indexAt(toIndex) - currentKeyFrameIndex;
}

bool Timeline::enter(Number number) {
  const unsigned movesBefore = moves;
  // Holds the frame, since its callback may remove it from the timeline.
  const RefPtr<Frame> frame(currentKeyFrame);
  // Set before the callback runs, because findPlaceAgain starts from it if the callback edits the
  // frames.
  reached = number;
  // Before the first key frame the next one is that frame itself, so its difference is zero and it
  // stands still.
  frame->onEnter(toIndex > fromIndex ? frames[toIndex] : currentKeyFrame, int(number));
  return moves == movesBefore;
}

// ---- Key frames ----

void Timeline::addFrame(Frame* frame) { insertFrame(frame, int(frames.size())); }

void Timeline::insertFrame(Frame* frame, int position) {
  framesChanged();
  frames.insert(std::clamp<std::ptrdiff_t>(position, 0, frames.size()), frame);
  frame->setTimeline(this);
}

void Timeline::removeFrame(Frame* frame) {
  // Done before erasing, which may release the frame.
  frame->setTimeline(nullptr);
  if (frames.contains(frame)) framesChanged();
  frames.eraseObject(frame);
}

void Timeline::framesChanged() {
  ++moves;
  // Before the first move there is no place to lose, and the next move starts normally.
  if (currentKeyFrame) placeIsLost = true;
  currentKeyFrame = nullptr;
}

// Playing goes on from where it was, and no event fires a second time.
void Timeline::findPlaceAgain() {
  placeIsLost = false;
  standAt(search(reached));
  // Entering again works out the tween towards the new neighbour.
  if (!currentKeyFrame->isEnterWhenPassed()) enter(reached);
}

// ---- What it belongs to ----

void Timeline::setNode(Node* value) {
  if (value != node) {
    ++moves;
    placeIsLost = false;
    currentKeyFrame = nullptr;
    currentKeyFrameIndex = betweenDuration = fromIndex = toIndex = 0;
  }
  node = value;
  // Also done when the node is the same, which is how frames added later get it.
  for (Frame* frame : frames) frame->setNode(value);
}

void Timeline::setActionTimeline(ActionTimeline* action) { actionTimeline = action; }

ActionTimeline* Timeline::getActionTimeline() const { return actionTimeline; }

}  // namespace studio::timeline
