// A notice with any number of listeners, told at once and in the order in which they came.
//   auto listening = keyboardNotices().listen([](const KeyboardNotice& notice) { … });  // ends with `listening`
#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace kit {

template <class Notice>
class Signal {
 public:
  using Listener = std::function<void(const Notice&)>;
  using Listening = std::shared_ptr<Listener>;

  [[nodiscard]] Listening listen(Listener listener) {
    std::erase_if(listeners, [](const auto& each) { return each.expired(); });
    auto listening = std::make_shared<Listener>(std::move(listener));
    listeners.push_back(listening);
    return listening;
  }

  void tell(const Notice& notice) {
    auto present = listeners;  // listeners come and go while they are told
    for (const auto& each : present)
      if (auto listener = each.lock()) (*listener)(notice);
  }

 private:
  std::vector<std::weak_ptr<Listener>> listeners;
};

}  // namespace kit
