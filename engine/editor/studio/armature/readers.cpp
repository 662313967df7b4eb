/*
 * Completes a track once its key frames are in the list, in two separate passes: one moves angles
 * by a full turn, the other turns lengths into frame numbers.
 */
#include "engine/editor/studio/armature/readers.h"

#include <cmath>
#include <numbers>

#include "engine/foundation/base/numbers.h"

using namespace engine;

namespace studio {

void finishTrack(MovementBoneData& track, bool numberFrames, bool unwrapAngles) {
  const Vector<FrameData*>& frames = track.frameList;
  if (unwrapAngles)
    for (std::ptrdiff_t i = frames.size() - 1; i > 0; --i)
      for (auto skew : {&Pose::skewX, &Pose::skewY}) {
        float& earlier = frames[i - 1]->*skew;
        const double step = frames[i]->*skew - earlier;
        // Going backwards, the later angle is already final. For 3 followed by -3 the step is -6,
        // so the earlier becomes about -3.28. One turn at most is added.
        if (std::abs(step) > std::numbers::pi) earlier = float(earlier + std::copysign(2 * std::numbers::pi, step));
      }

  if (!numberFrames || frames.empty()) return;
  for (FrameData* frame : frames) {
    frame->frameID = toInt(track.duration);
    track.duration += float(frame->duration);
  }
  // Lengths of 5 and 5 give the numbers 0 and 5, and 10 for this copy, which makes the last pose
  // hold to the end.
  const auto closing = newRecord<FrameData>();
  closing->copy(frames.back());
  closing->frameID = toInt(track.duration);
  track.addFrameData(closing);
}

}  // namespace studio
