// Plays animations on numbered tracks: each has a current entry and a queue, and one entry fades into the next. A frame
// is `advance`, then `apply`. The listener is called only at the end of these two, and may call anything here.
#pragma once
#include <any>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "kit/skeleton/Animation.h"

namespace kit::skeleton {

enum class ReportType {
  START,     // an animation begins
  END,       // it leaves its track
  COMPLETE,  // a round of it is over
  EVENT      // it passes an event
};

struct TrackEntry {
  const Animation* animation = nullptr;
  bool loop = false;
  double time = 0;                  // a float would let a loop stutter after some hours
  double delay = 0;                 // in a queue: from the start of the entry before it
  std::optional<double> appliedAt;  // the time of its last apply
  std::any attached;                // whatever the owner of the state likes
};

class AnimationState {
 public:
  // The event is null and the count 0 where the type has none.
  using Listener = std::function<void(int track, ReportType type, const Event* event, int loopCount)>;
  explicit AnimationState(Listener listener);

  void setMix(const Animation& from, const Animation& to, float duration);

  // ---- Tracks: what these report waits for the next advance. A negative track has no entry ----
  TrackEntry* set(int track, const Animation& animation, bool loop);
  // A delay of 0 or less counts from where the fade has to begin to be over with the entry before, or with its running
  // pass. Whatever the delay, the animation plays from its beginning.
  TrackEntry* add(int track, const Animation& animation, bool loop, float delay);
  void clear(int track);
  void clearAll();
  TrackEntry* getCurrent(int track) const;  // while the listener hears of this track, the entry that it hears of

  // ---- A frame ----
  void advance(float seconds);
  void apply(Skeleton& skeleton);

 private:
  using Entry = std::shared_ptr<TrackEntry>;
  struct Track {
    Entry current;  // never null in `tracks`
    Entry old;      // that it fades from
    float mixDuration = 0;
    std::vector<Entry> queue;
  };
  struct Report {
    int track;
    ReportType type;
    Entry entry;
    const Event* event = nullptr;
    int loopCount = 0;
  };

  float mixOf(const TrackEntry& from, const TrackEntry& to) const;
  void makeCurrent(int number, Track& track, Entry entry);
  bool advanceTrack(int number, Track& track, float seconds);  // false: it has ended
  void reportProgress(int number, const Entry& entry);
  void tell();

  Listener listener;
  std::map<std::pair<const Animation*, const Animation*>, float> mixes;
  std::map<int, Track> tracks;
  std::vector<Report> waiting, beingTold;
  const Report* told = nullptr;  // while the listener runs
};

}  // namespace kit::skeleton
