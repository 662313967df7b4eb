// Reads bytes that someone else wrote: files, archives, network data. A read past the end gives 0 (or an empty span)
// and makes ok() false for good, so a parser may read a whole record and test once.
#pragma once
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>

namespace engine {

class ByteReader {
 public:
  explicit ByteReader(std::span<const std::uint8_t> bytes, std::endian order = std::endian::little)
      : bytes(bytes), order(order) {}

  bool ok() const { return !failed; }
  std::size_t position() const { return at; }
  std::size_t size() const { return bytes.size(); }
  std::size_t left() const { return bytes.size() - at; }
  void setOrder(std::endian value) { order = value; }

  void seek(std::size_t position) {
    if (position > bytes.size())
      fail();
    else
      at = position;
  }
  void skip(std::size_t count) { take(count); }

  std::span<const std::uint8_t> take(std::size_t count) {
    if (failed || count > left()) {
      fail();
      return std::span<const std::uint8_t>();
    }
    at += count;
    return bytes.subspan(at - count, count);
  }

  template <class Number>  // any arithmetic type
  Number read() {
    auto raw = take(sizeof(Number));
    Number value{};
    if (raw.empty()) return value;
    std::uint8_t ordered[sizeof(Number)];
    for (std::size_t i = 0; i < sizeof(Number); ++i)
      ordered[i] = raw[order == std::endian::native ? i : sizeof(Number) - 1 - i];
    std::memcpy(&value, ordered, sizeof(Number));
    return value;
  }
  std::uint8_t u8() { return read<std::uint8_t>(); }
  std::uint16_t u16() { return read<std::uint16_t>(); }
  std::uint32_t u32() { return read<std::uint32_t>(); }
  std::int32_t i32() { return read<std::int32_t>(); }
  float f32() { return read<float>(); }

  std::string text(std::size_t count) {
    auto raw = take(count);
    return std::string(reinterpret_cast<const char*>(raw.data()), raw.size());
  }
  std::string zeroTerminated() {  // up to a 0 byte, which is skipped
    std::size_t end = at;
    while (end < bytes.size() && bytes[end]) ++end;
    if (end == bytes.size()) {
      fail();
      return std::string();
    }
    std::string value = text(end - at);
    skip(1);
    return value;
  }

 private:
  void fail() {
    failed = true;
    at = bytes.size();
  }

  std::span<const std::uint8_t> bytes;
  std::endian order;
  std::size_t at = 0;  // never past the end
  bool failed = false;
};

}  // namespace engine
