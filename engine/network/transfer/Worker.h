// A thread for one piece of network or file work, whose results reach the main thread through the scheduler.
//   Worker::start(this, [this, url](Worker& worker) { … worker.post([this, page] { show(page); }); });
// The work takes values; a pointer to an engine object may only travel through it, into what it posts. All workers are
// cancelled and joined when the director ends, when the application is told to end, and at exit().
#pragma once
#include <atomic>
#include <functional>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/foundation/base/RefPtr.h"

namespace engine {
class Scheduler;
}

namespace engine::network {

class Worker {
 public:
  using Id = unsigned;  // from 1, never used again
  using Work = std::function<void(Worker&)>;
  using Report = std::function<void()>;

  ~Worker();

  // ---- On the main thread ----
  // The owner, if any, is retained until the last report has run. Who passes none cancels before it ends. Without a
  // director nothing runs, and the answer is 0.
  static Id start(Ref* owner, Work work);
  static Id runHere(Ref* owner, const Work& work);  // on the calling thread; the reports come later all the same
  static void cancel(Id id);                        // from now on no report of it runs, and it changes no file
  static bool exists(Id id);                        // until the frame after its end

  // ---- Inside the work ----
  bool isCancelled() const { return cancelled; }
  void post(Report report);
  // Takes the place of the report of this subject that still waits: a paused game runs none for hours.
  void postLatest(std::size_t subject, Report report);
  // Every change of a file goes through here, so that it is over when cancel() returns. False: cancelled, or failed.
  bool unlessCancelled(const std::function<bool()>& change);
  void setWaker(std::function<void()> function);  // interrupts the wait that the work is in; empty for none

 private:
  struct All;
  static All& all();
  static Worker* add(Ref* owner);
  static Worker* find(Id id);
  static void joinAll();
  static void endAll();
  void run(const Work& work);
  void stop();

  // ---- Of the main thread; the work only reads the first two ----
  Id id = 0;
  RefPtr<Scheduler> scheduler;  // scripts can give the director another one
  RefPtr<Ref> owner;
  std::thread thread;
  bool silenced = false;

  // ---- Shared ----
  std::atomic<bool> cancelled = false;
  std::mutex cancelMutex;  // held while a file changes; guards the waker
  std::function<void()> waker;
  std::mutex latestMutex;
  std::unordered_map<std::size_t, Report> latest;
};

}  // namespace engine::network
