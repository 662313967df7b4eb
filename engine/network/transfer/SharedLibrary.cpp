#include "engine/network/transfer/SharedLibrary.h"

#include <cstdint>

namespace engine::network {

SharedLibrary::SharedLibrary(const char* file) : Library(file) {
  // OpenSSL would tear itself down at exit() before the workers that use it are joined.
  constexpr std::uint64_t noAtExit = 0x80000;
  using Start = int (*)(std::uint64_t options, const void* settings);
  if (const auto start = reinterpret_cast<Start>(findOptional("OPENSSL_init_crypto"))) start(noAtExit, nullptr);
}

}  // namespace engine::network
