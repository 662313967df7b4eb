// A skeleton that plays its animations on numbered tracks, fades from one into the next and tells what happens.
// Listeners are called inside `update`; they may play something else, replace themselves or remove the node.
#pragma once
#include <functional>

#include "engine/editor/spine/SkeletonRenderer.h"
#include "kit/skeleton/AnimationState.h"

namespace spine {

using spEvent = const kit::skeleton::Event;
using kit::skeleton::ReportType;
using kit::skeleton::TrackEntry;

struct Listeners {  // of the node; or of one entry, as its `attached`
  void tell(int track, ReportType type, spEvent* event, int loopCount) const;

  std::function<void(int track)> startListener, endListener;
  std::function<void(int track, int loopCount)> completeListener;
  std::function<void(int track, spEvent* event)> eventListener;
};

class SkeletonAnimation : public SkeletonRenderer {
 public:
  // Null, after a log line, when a file is missing or broken.
  static SkeletonAnimation* createWithFile(const std::string& skeletonFile, const std::string& atlasFile,
                                           float scale = 1);
  SkeletonAnimation();
  void update(float delta) override;

  // ---- Tracks: a higher one overrides what it has timelines for ----
  // The seconds of the fade, for this pair in this direction. An unknown name sets nothing.
  void setMix(const std::string& from, const std::string& to, float duration);
  // An unknown name, which is logged, and a negative track make no entry and change nothing.
  TrackEntry* setAnimation(int track, const std::string& name, bool loop);
  // Follows `delay` seconds after the start of the one before; 0 and less count from where the fade has to begin.
  TrackEntry* addAnimation(int track, const std::string& name, bool loop, float delay = 0);
  void clearTracks() { state.clearAll(); }
  void clearTrack(int track = 0) { state.clear(track); }  // the pose stays
  kit::skeleton::AnimationState* getState() { return &state; }

  // ---- Listeners: an empty function removes one ----
  void setStartListener(std::function<void(int track)> listener);
  void setEndListener(std::function<void(int track)> listener);
  void setCompleteListener(std::function<void(int track, int loopCount)> listener);
  void setEventListener(std::function<void(int track, spEvent* event)> listener);
  virtual void onAnimationStateEvent(int track, ReportType type, spEvent* event, int loopCount);
  virtual void onTrackEntryEvent(int track, ReportType type, spEvent* event, int loopCount);

 private:
  const kit::skeleton::Animation* findAnimation(const std::string& name);

  kit::skeleton::AnimationState state;
  Listeners listeners;
};

}  // namespace spine
