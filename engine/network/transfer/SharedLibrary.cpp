#include "engine/network/transfer/SharedLibrary.h"

#include <dlfcn.h>

#include <cstdint>

namespace engine::network {

SharedLibrary::SharedLibrary(const char* file) : handle(dlopen(file, RTLD_NOW | RTLD_LOCAL)), complete(handle) {
  if (!handle) return;
  // OpenSSL would tear itself down at exit() before the workers that use it are joined.
  constexpr std::uint64_t noAtExit = 0x80000;
  using Start = int (*)(std::uint64_t options, const void* settings);
  if (const auto start = reinterpret_cast<Start>(dlsym(handle, "OPENSSL_init_crypto"))) start(noAtExit, nullptr);
}

void* SharedLibrary::find(const char* name) {
  void* function = handle ? dlsym(handle, name) : nullptr;
  if (!function) complete = false;
  return function;
}

}  // namespace engine::network
