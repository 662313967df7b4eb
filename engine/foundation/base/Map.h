// A hash map from a key to an engine object (V is a pointer) that owns one reference for each entry.
#pragma once
#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/foundation/base/Ref.h"

namespace engine {

template <class K, class V>
class Map {
 public:
  using const_iterator = typename std::unordered_map<K, V>::const_iterator;

  Map() = default;
  Map(const Map& other) : data(other.data) {
    for (auto& entry : data) entry.second->retain();
  }
  Map(Map&& other) noexcept : data(std::move(other.data)) { other.data.clear(); }
  ~Map() { clear(); }
  Map& operator=(Map other) noexcept {
    data.swap(other.data);
    return *this;
  }

  // ---- Reading ----
  const_iterator begin() const { return data.begin(); }
  const_iterator end() const { return data.end(); }
  std::ptrdiff_t size() const { return std::ptrdiff_t(data.size()); }
  bool empty() const { return data.empty(); }
  V at(const K& key) const {  // null when the key is absent
    auto found = data.find(key);
    return found == data.end() ? nullptr : found->second;
  }
  bool contains(const K& key) const { return data.contains(key); }
  std::vector<K> keys() const {
    std::vector<K> all;
    all.reserve(data.size());
    for (auto& entry : data) all.push_back(entry.first);
    return all;
  }

  // ---- Changing: an object has left the map before it is released ----
  void insert(const K& key, V object) {
    object->retain();  // first: the map may hold the only reference to this very object
    auto [entry, added] = data.try_emplace(key, object);
    if (!added) std::exchange(entry->second, object)->release();
  }
  std::size_t erase(const K& key) {
    auto found = data.find(key);
    if (found == data.end()) return 0;
    V object = found->second;
    data.erase(found);
    object->release();
    return 1;
  }
  void clear() {
    std::unordered_map<K, V> old;
    old.swap(data);
    for (auto& entry : old) entry.second->release();
  }

 private:
  std::unordered_map<K, V> data;
};

}  // namespace engine
