#include "engine/audio/AudioLoaderPool.h"

#include <utility>

namespace engine::experimental {

namespace {

constexpr std::size_t mostThreads = 6;

}  // namespace

void AudioLoaderPool::queueTask(std::function<void()> task) {
  std::lock_guard guard(lock);
  running = true;
  tasks.push_back(std::move(task));
  if (tasks.size() > idle && threads.size() < mostThreads) threads.emplace_back([this] { workerLoop(); });
  wake.notify_one();
}

void AudioLoaderPool::shutdown() {
  std::vector<std::thread> ending;
  {
    std::lock_guard guard(lock);
    running = false;
    tasks.clear();
    ending.swap(threads);
  }
  wake.notify_all();
  for (std::thread& thread : ending) thread.join();
}

void AudioLoaderPool::workerLoop() {
  std::unique_lock guard(lock);
  for (;;) {
    ++idle;
    wake.wait(guard, [this] { return !running || !tasks.empty(); });
    --idle;
    if (!running) return;
    auto task = std::move(tasks.front());
    tasks.pop_front();
    guard.unlock();
    task();
    task = nullptr;  // what it holds ends outside the lock
    guard.lock();
  }
}

}  // namespace engine::experimental
