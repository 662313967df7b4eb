// The engine with scripts, a server, and a folder that goes with the test. Tests wait for what must happen, never for a
// time: the machine may be busy.
#pragma once
#include <map>

#include "tests/network/Server.h"
#include "tests/support/ScriptTest.h"

class NetworkTest : public ScriptTest {
 protected:
  using Files = std::map<std::string, std::string>;     // contents by path
  static constexpr const char* nobody = "127.0.0.1:1";  // refuses connections

  NetworkTest();
  ~NetworkTest() override;

  // False after two minutes. Only the scheduler runs, with no picture, once between two questions.
  [[nodiscard]] bool until(const std::function<bool()>& condition);
  [[nodiscard]] static bool untilWithoutFrames(const std::function<bool()>& condition);
  [[nodiscard]] bool untilWorkersEnd();

  // ---- Files: paths count from the folder ----
  void write(const std::string& path, const std::string& content) const;
  std::string read(const std::string& path) const;
  Files filesIn(const std::string& path = "") const;                                         // at every depth
  std::string zipOf(const std::vector<std::pair<std::string, std::string>>& entries) const;  // not compressed
  static std::string md5Of(const std::string& content);

  support::Server server;
  const std::string folder;  // ends in "/"
};
