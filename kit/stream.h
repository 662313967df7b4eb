// Plays a long sound file on an OpenAL source, piece by piece, so that only some tenths of a second are in memory.
// MusicPlayer is one with a source of its own, as background music uses it.
#pragma once
#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "kit/pcm.h"
#include "kit/sound.h"

namespace kit {

class SoundStream {
 public:
  // The source belongs to the caller and is left without buffers at the end. Null when the file holds no sound.
  static std::unique_ptr<SoundStream> open(const std::string& path, ALCcontext* context, ALuint source);
  ~SoundStream();

  void play();
  void pause();
  void stop();  // like pause; what is queued is thrown away, and play goes on from the same time
  bool playing() const;
  bool finished() const;  // has been heard to its end

  double duration() const { return double(reader->frames()) / reader->rate(); }  // 0 while it is not known
  double time() const;
  bool setTime(double seconds);
  void setLoops(int more);  // how often it starts again; -1: for ever

 private:
  struct Piece {
    std::int64_t first, frames;  // of the file
  };
  SoundStream() = default;
  void refill();
  bool fill(ALuint buffer);
  void goOn();
  void empty();
  double timeNow() const;

  std::unique_ptr<PcmReader> reader;
  ALCcontext* context = nullptr;
  ALuint source = 0, buffers[4] = {};
  AudioOutput::Work work;

  mutable std::mutex lock;   // over all below, which the refilling thread shares
  std::deque<Piece> queue;   // as queued on the source
  std::vector<ALuint> idle;  // the buffers that are not
  std::int64_t next = 0;     // the frame that the reader gives next
  int loops = 0;
  bool wanted = false;  // should be heard
  bool ended = false;   // the reader has given its last piece
  bool done = false;
};

class MusicPlayer {
 public:
  static std::unique_ptr<MusicPlayer> open(const std::string& path);
  ~MusicPlayer();

  void play();
  void pause() { stream->pause(); }
  void stop() { stream->stop(); }
  bool playing() const { return stream->playing(); }
  bool finished() const { return stream->finished(); }
  double time() const { return stream->time(); }
  void setTime(double seconds) { stream->setTime(seconds); }
  void setVolume(float volume);
  void setLoops(int more) { stream->setLoops(more); }

  std::function<void()> onFinished;  // on the main thread

 private:
  MusicPlayer() = default;

  ALCcontext* context = nullptr;
  ALuint source = 0;
  std::unique_ptr<SoundStream> stream;
  AudioOutput::Work watch;
  std::shared_ptr<MusicPlayer*> self;  // null once this player is gone, for notices on their way to the main thread
  std::atomic<bool> told = false;      // onFinished, since the last play
};

}  // namespace kit
