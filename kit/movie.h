// One pass through a movie: GStreamer decodes it on threads of its own and plays its sound, and `advance` fetches the
// picture that is due. It stands at its first picture until it runs. MovieView is the control made of it.
// A movie that is opened while the clock is held (drive.h) is silent, and waits for the picture of that clock.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "kit/text.h"

struct _GstElement;
struct _GstSample;

namespace kit {

class Movie {
 public:
  enum class Source { File, URL };

  Movie(Source source, const std::string& address);
  ~Movie();
  Movie(const Movie&) = delete;
  Movie& operator=(const Movie&) = delete;

  void setRunning(bool running);
  void seek(double seconds);      // as soon as it can, also back from the end
  bool advance(Bitmap& picture);  // true when it has put another picture there

  // ---- As of the last advance ----
  bool isMoving() const { return moving; }  // it runs, and loading is over
  bool hasEnded() const { return ended; }
  const std::string& failure() const { return reason; }  // empty unless it can't be played, which is for good

 private:
  struct Release {
    void operator()(_GstElement* element) const;
    void operator()(_GstSample* sample) const;
  };
  using Element = std::unique_ptr<_GstElement, Release>;
  using Sample = std::unique_ptr<_GstSample, Release>;

  void open(const std::string& uri);
  void readMessages();
  bool isSettled(bool waits);
  bool hasPictures() const;
  double duration() const;
  void startSeek();
  Sample pull(const char* signal, bool waits) const;
  Sample followOwnClock();
  Sample followHeldClock();
  void countTime();
  void checkPatience(double since);

  Element player, sink;
  const bool driven;  // by the held clock
  bool running = false, moving = false, ended = false;
  bool lacksDecoder = false;
  std::optional<double> seekTarget;
  std::string reason;

  // ---- While driven: seconds since the start or the last seek ----
  double elapsed = 0, length = 0;
  double countedUntil = 0;  // on the clock
  double origin = 0;        // in the movie
  Sample coming;            // decoded, and not due yet
};

}  // namespace kit
