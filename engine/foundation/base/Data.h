// An owned byte buffer, as file reads and decoders return it.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>

namespace engine {

class Data {
 public:
  static const Data Null;

  Data() = default;
  Data(const Data& other) { copy(other.bytes, other.size); }
  Data(Data&& other) noexcept;
  ~Data() { clear(); }
  Data& operator=(const Data& other);
  Data& operator=(Data&& other) noexcept;

  unsigned char* getBytes() const { return bytes; }
  std::ptrdiff_t getSize() const { return size; }
  bool isNull() const { return !bytes || size == 0; }
  std::span<const std::uint8_t> span() const { return {bytes, std::size_t(size)}; }

  void copy(const unsigned char* source, std::ptrdiff_t count);
  void fastSet(unsigned char* taken, std::ptrdiff_t count);  // takes over a buffer from malloc
  void clear();

 private:
  unsigned char* bytes = nullptr;  // from malloc
  std::ptrdiff_t size = 0;
};

}  // namespace engine
