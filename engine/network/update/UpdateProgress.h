// How far an update has come, by bytes and by files. Each report costs the same, however many files there are.
#pragma once
#include <algorithm>
#include <string>
#include <unordered_map>

namespace engine::extension {

inline float percentOf(double part, double total) {  // 0 to 100; 0 of an unknown total
  return total > 0 ? float(std::clamp(part * 100 / total, 0.0, 100.0)) : 0;
}

class UpdateProgress {
 public:
  explicit UpdateProgress(std::size_t files = 0) : files(files), waiting(files) {}

  // Of a file's totals the first counts. A file that ends without a report counts as empty.
  void received(const std::string& key, double total, double bytes) {
    const auto [file, first] = bytesByFile.try_emplace(key, 0);
    if (first) allBytes += total;
    receivedBytes += bytes - file->second;
    file->second = bytes;
  }
  void ended(const std::string& key) { bytesByFile.try_emplace(key, 0); }
  bool knowsAllSizes() const { return bytesByFile.size() >= files; }
  float percent() const { return percentOf(receivedBytes, allBytes); }

  void fileDone() { --waiting; }
  void fileUndone() { ++waiting; }
  bool isComplete() const { return waiting == 0; }
  float percentByFile() const { return percentOf(double(files - waiting), double(files)); }

 private:
  std::size_t files, waiting;
  std::unordered_map<std::string, double> bytesByFile;
  double allBytes = 0, receivedBytes = 0;
};

}  // namespace engine::extension
