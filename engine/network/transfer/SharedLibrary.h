// A network library that is opened at its first use and never closed. Linked in, the two that the engine uses would
// bring 26 more libraries and a fiftieth of a second to the start of every game.
//   struct Curl : SharedLibrary { Curl() : SharedLibrary("libcurl.so.4") {} LIBRARY_FUNCTION(curl_easy_init); };
#pragma once

namespace engine::network {

class SharedLibrary {
 public:
  bool isComplete() const { return complete; }  // it is there, with all functions that were asked for

 protected:
  explicit SharedLibrary(const char* file);
  void* find(const char* name);

 private:
  void* handle;
  bool complete;
};

#define LIBRARY_FUNCTION(name) decltype(&::name) const name = reinterpret_cast<decltype(&::name)>(find(#name))

}  // namespace engine::network
