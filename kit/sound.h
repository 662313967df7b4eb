// Sound output. Every engine that makes sounds has an OpenAL context of its own on the one device, and calls OpenAL
// only inside an AudioOutput::Scope. The device mixes for the sound card. Without one, and after it was lost, the same
// sounds are mixed and thrown away, at the same pace.
#pragma once
#include <AL/al.h>
#include <AL/alc.h>

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace kit {

class AudioOutput {
 public:
  static AudioOutput& shared();

  // The device, when it is not open yet; false when this machine can't mix sound at all. The rate is a wish, in hertz;
  // 0 for none.
  bool open(int mixerRate = 0);
  ALCcontext* newContext(int mixerRate = 0);
  void drop(ALCcontext* context);

  class Scope {  // the context is current for this thread while the scope lives
   public:
    explicit Scope(ALCcontext* context);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

   private:
    ALCcontext* before;
  };

  // Silence that later goes on where it stopped: in the background, and while a call or an alarm owns the speaker.
  // Sounds can be steered, stopped and prepared meanwhile.
  enum class Silence { Background = 1, Interruption = 2 };
  void silence(Silence reason, bool on);
  bool interrupted() const { return (silences & int(Silence::Interruption)) != 0; }

  // Work that must keep pace with what is heard, such as refilling streams; called some twenty times a second from a
  // thread of its own. Once removeWork returns, the work does not run any more.
  using Work = std::list<std::function<void()>>::iterator;
  Work addWork(std::function<void()> work);
  void removeWork(Work work);

  // ---- For tests: hear what a player hears ----
  void useLoopback(int rate);                        // before the device is open
  std::vector<std::int16_t> render(double seconds);  // left and right in turn; time passes only here
  void close();                                      // expects all contexts to be dropped

 private:
  AudioOutput() = default;
  void openCard();
  void runWork();
  void pace();
  void mix(std::int16_t* samples, int count);  // silence while there is nothing to hear

  std::recursive_mutex openLock;
  ALCdevice* device = nullptr;
  unsigned card = 0;       // SDL's number for it; 0: none
  int rate = 0;            // hertz
  bool hasFormat = false;  // the device has one from its first context on
  bool manual = false;     // a test renders, no thread does
  std::atomic<int> silences = 0;

  std::thread pacer;
  bool pacing = false;
  std::recursive_mutex workLock;  // held while work runs: work may end other work
  std::mutex sleepLock;
  std::condition_variable wake;
  std::list<std::function<void()>> works;
};

// What the system lets this application do with the speaker.
class AudioSession {
 public:
  enum class Category { Ambient, SoloAmbient, Playback, PlayAndRecord };
  static AudioSession& shared();

  bool setCategory(Category value) {
    category = value;
    return true;
  }
  Category getCategory() const { return category; }
  bool setActive(bool value);  // false while an interruption lasts
  bool isActive() const { return active; }
  bool otherAudioPlaying() const { return other; }
  std::string route() const;  // empty: nothing can be heard

  std::function<void()> onInterruptionBegan, onInterruptionEnded;

  // ---- The system's side ----
  void interrupt(bool begins);
  void setOtherAudioPlaying(bool playing) { other = playing; }

 private:
  Category category = Category::SoloAmbient;
  bool active = false, other = false;
};

}  // namespace kit
