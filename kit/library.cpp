/*
 * Opens a shared library at run time and looks up its functions by name, so that a missing one can
 * be noticed and lived with.
 */
#include "kit/library.h"

#include <dlfcn.h>

#include <filesystem>

#include "kit/files.h"

namespace kit {

std::string pluginFolder(const std::string& kind) {
  const std::string folder = programFolder() + "/lib/" + kind;
  std::error_code error;
  return std::filesystem::is_directory(folder, error) ? folder : "";
}

Library::Library(const char* file) : handle(dlopen(file, RTLD_NOW | RTLD_LOCAL)), complete(handle) {}

void* Library::find(const char* name) {
  void* function = findOptional(name);
  // One miss counts for good: nothing sets this back.
  if (!function) complete = false;
  return function;
}

void* Library::findOptional(const char* name) const { return handle ? dlsym(handle, name) : nullptr; }

}  // namespace kit
