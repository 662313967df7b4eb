#include "tests/network/NetworkTest.h"

#include <minizip/zip.h>
#include <openssl/evp.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "engine/director/Director.h"
#include "engine/foundation/base/AutoreleasePool.h"
#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/network/http/HttpClient.h"
#include "engine/network/transfer/Worker.h"
#include "kit/files.h"
#include "tests/support/pages.h"

namespace fs = std::filesystem;
using namespace engine;
using namespace std::chrono_literals;

// Before any thread runs: whatever the machine says, tests stand behind a proxy that leads nowhere.
[[maybe_unused]] static const bool behindAProxy = [] {
  for (const char* name : {"http_proxy", "https_proxy"}) setenv(name, "http://127.0.0.1:1", true);
  setenv("no_proxy", "127.0.0.1,localhost", true);
  return true;
}();

NetworkTest::NetworkTest() : folder(kit::cachesFolder() + "/network/") { fs::create_directories(folder); }

NetworkTest::~NetworkTest() {
  network::HttpClient::destroyInstance();
  std::error_code error;
  fs::remove_all(folder, error);
}

bool NetworkTest::untilWithoutFrames(const std::function<bool()>& condition) {
  const auto end = std::chrono::steady_clock::now() + 2min;
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(1ms);
  }
  return true;
}

bool NetworkTest::until(const std::function<bool()>& condition) {
  return untilWithoutFrames([&] {
    if (condition()) return true;
    director->getScheduler()->update(0);
    PoolManager::getInstance()->getCurrentPool()->clear();
    return false;
  });
}

bool NetworkTest::untilWorkersEnd() {
  using network::Worker;
  Worker::Id waitedFor = Worker::runHere(nullptr, [](Worker&) {});
  return until([&] {
    while (waitedFor > 0 && !Worker::exists(waitedFor)) --waitedFor;
    return waitedFor == 0;
  });
}

void NetworkTest::write(const std::string& path, const std::string& content) const {
  fs::create_directories(fs::path(folder + path).parent_path());
  std::ofstream(folder + path, std::ios::binary) << content;
}

std::string NetworkTest::read(const std::string& path) const { return textOf(folder + path); }

NetworkTest::Files NetworkTest::filesIn(const std::string& path) const {
  Files files;
  for (const auto& entry : fs::recursive_directory_iterator(folder + path))
    if (entry.is_regular_file()) files[entry.path().lexically_relative(folder + path)] = textOf(entry.path());
  return files;
}

std::string NetworkTest::zipOf(const std::vector<std::pair<std::string, std::string>>& entries) const {
  const std::string path = folder + "made.zip";
  const zipFile zip = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
  for (const auto& [name, content] : entries) {
    zipOpenNewFileInZip(zip, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, 0, 0);
    zipWriteInFileInZip(zip, content.data(), unsigned(content.size()));
  }
  zipClose(zip, nullptr);
  const std::string bytes = textOf(path);
  fs::remove(path);
  return bytes;
}

std::string NetworkTest::md5Of(const std::string& content) {
  unsigned char digest[16];
  EVP_Digest(content.data(), content.size(), digest, nullptr, EVP_md5(), nullptr);
  std::string text;
  for (const unsigned char byte : digest) text += StringUtils::format("%02X", byte);
  return text;
}
