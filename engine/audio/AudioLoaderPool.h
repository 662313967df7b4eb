// Threads that decode sound files. A task takes values and hands its result back with kit::post, which a pause of the
// game does not hold up; it touches no engine object.
#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace engine::experimental {

class AudioLoaderPool {
 public:
  ~AudioLoaderPool() { shutdown(); }

  void queueTask(std::function<void()> task);
  void shutdown();  // waits for the tasks that run, and drops those that wait

 private:
  void workerLoop();

  std::mutex lock;  // over all below
  std::condition_variable wake;
  std::deque<std::function<void()>> tasks;
  std::vector<std::thread> threads;  // started as they are needed
  std::size_t idle = 0;
  bool running = true;
};

}  // namespace engine::experimental
