#include "engine/foundation/base/Data.h"

#include <cstdlib>
#include <cstring>
#include <utility>

namespace engine {

const Data Data::Null;

Data::Data(Data&& other) noexcept : bytes(std::exchange(other.bytes, nullptr)), size(std::exchange(other.size, 0)) {}

Data& Data::operator=(const Data& other) {
  if (this != &other) copy(other.bytes, other.size);
  return *this;
}

Data& Data::operator=(Data&& other) noexcept {
  std::swap(bytes, other.bytes);
  std::swap(size, other.size);
  if (this != &other) other.clear();
  return *this;
}

void Data::copy(const unsigned char* source, std::ptrdiff_t count) {
  unsigned char* fresh = nullptr;
  if (count > 0) {
    fresh = static_cast<unsigned char*>(std::malloc(std::size_t(count)));
    std::memcpy(fresh, source, std::size_t(count));
  }
  fastSet(fresh, count > 0 ? count : 0);  // after the copy: the source may lie in the old bytes
}

void Data::fastSet(unsigned char* taken, std::ptrdiff_t count) {
  if (taken != bytes) clear();
  bytes = taken;
  size = count;
}

void Data::clear() {
  std::free(bytes);
  bytes = nullptr;
  size = 0;
}

}  // namespace engine
