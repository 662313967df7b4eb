#include "kit/library.h"

#include <dlfcn.h>

namespace kit {

Library::Library(const char* file) : handle(dlopen(file, RTLD_NOW | RTLD_LOCAL)), complete(handle) {}

void* Library::find(const char* name) {
  void* function = findOptional(name);
  if (!function) complete = false;
  return function;
}

void* Library::findOptional(const char* name) const { return handle ? dlsym(handle, name) : nullptr; }

}  // namespace kit
