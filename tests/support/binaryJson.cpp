#include "tests/support/binaryJson.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <charconv>

#include "kit/json.h"

namespace {

using Bytes = std::vector<std::uint8_t>;
using Json = kit::json::Value;

void put(Bytes& bytes, std::size_t place, std::size_t number, int width = 4) {
  if (bytes.size() < place + width) bytes.resize(place + width);
  for (int i = 0; i < width; ++i) bytes[place + i] = std::uint8_t(number >> 8 * i);
}

std::string textOf(const Json& value) {
  if (value.IsString()) return value.GetString();
  if (value.IsBool()) return value.IsTrue() ? "1" : "0";
  if (!value.IsNumber()) return value.IsNull() ? "null" : "";
  char digits[400];
  return std::string(digits, std::to_chars(digits, std::end(digits), value.GetDouble(), std::chars_format::fixed).ptr);
}

struct Writer {
  static constexpr std::size_t none = 0xFFFF;
  bool described;
  Bytes objects = Bytes(12);  // one descriptor without a name, whose attributes are those of all objects
  Bytes attributes = {};
  Bytes nodes = Bytes(16);
  Bytes strings = {0};

  std::size_t add(const std::string& text) {
    const std::size_t offset = strings.size();
    strings.insert(strings.end(), text.c_str(), text.c_str() + text.size() + 1);
    return offset;
  }

  void record(std::size_t place, std::size_t object, std::size_t attribute, std::size_t count, std::size_t value,
              std::size_t children) {
    put(nodes, place, object, 2);
    put(nodes, place + 2, attribute, 2);
    put(nodes, place + 4, count, 1);
    put(nodes, place + 8, value);
    put(nodes, place + 12, children);
  }

  void write(std::size_t place, const std::string& name, const Json& value) {
    const std::size_t count = kit::json::members(value).size() + kit::json::items(value).size();
    ASSERT_LE(count, 255u) << "binary JSON holds no more in '" << name << "'";
    const std::size_t first = nodes.size();
    nodes.resize(first + 16 * count);
    if (described && !name.empty()) {
      const std::size_t descriptor = attributes.size();
      put(attributes, descriptor, 'N' + value.GetType());
      put(attributes, descriptor + 4, add(name));
      record(place, 0, descriptor / 8, count, add(textOf(value)), first);
    } else if (value.IsObject() || value.IsArray()) {
      record(place, value.IsObject() ? 0 : none, none, count, add(name), first);
    } else {
      const std::size_t nameOffset = add(name);
      record(place, none, 0, value.GetType(), add(textOf(value)), nameOffset);
    }
    std::size_t position = 0;
    for (const auto& member : kit::json::members(value))
      write(first + 16 * position++, member.name.GetString(), member.value);
    for (const Json& item : kit::json::items(value)) write(first + 16 * position++, "", item);
  }
};

}  // namespace

Bytes binaryJson(const std::string& json, BinaryJsonStyle style) {
  kit::json::Document document;
  if (const auto error = kit::json::parse(json, document)) ADD_FAILURE() << *error;
  Writer writer{style.described};
  writer.write(0, "", document);

  Bytes file(88);
  Bytes body = writer.objects;
  std::size_t field = 76;
  for (const Bytes* pool : {&writer.attributes, &writer.nodes, &writer.strings}) {
    put(file, field, body.size());
    field += 4;
    body.insert(body.end(), pool->begin(), pool->end());
  }
  put(file, 64, body.size());
  if (style.deflated) {
    uLongf size = compressBound(body.size());
    Bytes deflated(size);
    compress(deflated.data(), &size, body.data(), body.size());
    body.assign(deflated.begin(), deflated.begin() + size);
    put(file, 68, size);
  }
  file.insert(file.end(), body.begin(), body.end());
  return file;
}
