// A shared library that is opened at its first use and never closed. Linked in, it and all that it needs would be
// loaded at the start of every game, though few games use it.
//   struct Curl : Library { Curl() : Library("libcurl.so.4") {} LIBRARY_FUNCTION(curl_easy_init); };
#pragma once
#include <string>

namespace kit {

// The plugins that a bundle brings for one of its libraries, such as "gstreamer". Empty outside of a bundle: there the
// library finds the machine's, which are made for it.
std::string pluginFolder(const std::string& kind);

class Library {
 public:
  bool isComplete() const { return complete; }  // it is there, with all functions that were asked for

 protected:
  explicit Library(const char* file);
  void* find(const char* name);
  void* findOptional(const char* name) const;  // null is no fault

 private:
  void* handle;
  bool complete;
};

#define LIBRARY_FUNCTION(name) decltype(&::name) const name = reinterpret_cast<decltype(&::name)>(find(#name))

}  // namespace kit
