// Looks a host's name up, for libraries that would do so in a way that nobody can interrupt. When the name server is
// gone that takes many seconds, and a cancelled worker does not wait for it.
#pragma once
#include <string>

namespace engine::network {

class Worker;

bool hasAddress(const std::string& host, Worker& worker);  // false also when the worker is cancelled

}  // namespace engine::network
