#include "engine/network/transfer/hasAddress.h"

#include <netdb.h>

#include <condition_variable>
#include <memory>
#include <optional>
#include <system_error>

#include "engine/network/transfer/Worker.h"

namespace engine::network {

bool hasAddress(const std::string& host, Worker& worker) {
  struct Answer {
    std::mutex mutex;
    std::condition_variable changed;
    std::optional<bool> found;
  };
  const auto answer = std::make_shared<Answer>();
  try {
    // It may outlive the worker and see the program end, so it touches only what it owns.
    std::thread([answer, host] {
      addrinfo* addresses = nullptr;
      const bool found = getaddrinfo(host.c_str(), nullptr, nullptr, &addresses) == 0;
      if (found) freeaddrinfo(addresses);
      std::lock_guard guard(answer->mutex);
      answer->found = found;
      answer->changed.notify_all();
    }).detach();
  } catch (const std::system_error&) {  // no thread is to be had
    return false;
  }
  worker.setWaker([answer] {
    std::lock_guard guard(answer->mutex);
    answer->changed.notify_all();
  });
  std::unique_lock lock(answer->mutex);
  answer->changed.wait(lock, [&] { return answer->found || worker.isCancelled(); });
  const bool found = answer->found.value_or(false);
  lock.unlock();
  worker.setWaker({});
  return found;
}

}  // namespace engine::network
