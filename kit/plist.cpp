/*
 * Turns property list bytes into Plist values and back, by way of the library's tree of nodes.
 * Reading passes a size check and the library's parser, then copies the tree into values that no
 * longer need it. Writing builds a tree from the values and saves it as XML. Small owners free
 * what the library hands over.
 */
#include "kit/plist.h"

#include <plist/plist.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <limits>
#include <memory>

#include "kit/files.h"
#include "kit/plistsize.h"

namespace kit {

namespace {

struct Free {
  void operator()(void* memory) const { free(memory); }
};
// plist_free takes the whole tree below a node, so only a root belongs in a Node; items found
// inside stay with their parent.
struct FreeNode {
  void operator()(void* node) const { plist_free(node); }
};
using Node = std::unique_ptr<void, FreeNode>;

// Copies a node and all below it by calling itself. A kind with no counterpart gives nullopt and
// its place closes up: an array of 1, a date and 2 becomes 1, 2. The checks in parse() bound the
// depth.
std::optional<Plist> read(plist_t node) {
  switch (plist_get_node_type(node)) {
    case PLIST_BOOLEAN: {
      std::uint8_t value = 0;
      plist_get_bool_val(node, &value);
      return Plist{value != 0};
    }
    case PLIST_UINT: {  // negative numbers too, by their bits
      std::uint64_t value = 0;
      plist_get_uint_val(node, &value);
      return Plist{std::int64_t(value)};
    }
    case PLIST_REAL: {
      double value = 0;
      plist_get_real_val(node, &value);
      return Plist{value};
    }
    case PLIST_STRING: {
      std::uint64_t length = 0;
      const char* text = plist_get_string_ptr(node, &length);
      return Plist{std::string(text ? text : "", text ? length : 0)};
    }
    case PLIST_ARRAY: {
      Plist::Array array;
      for (std::uint32_t i = 0, count = plist_array_get_size(node); i < count; ++i)
        if (auto item = read(plist_array_get_item(node, i))) array.push_back(std::move(*item));
      return Plist{std::move(array)};
    }
    case PLIST_DICT: {
      Plist::Dictionary dictionary;
      plist_dict_iter step = nullptr;
      plist_dict_new_iter(node, &step);
      std::unique_ptr<void, Free> owner(step);
      for (;;) {
        char* key = nullptr;
        plist_t item = nullptr;
        // The key is a copy that has to be freed, while the item still belongs to the dictionary.
        // A null item marks the end.
        plist_dict_next_item(node, step, &key, &item);
        std::unique_ptr<char, Free> keyOwner(key);
        if (!item) break;
        if (auto value = read(item); value && key) dictionary.insert_or_assign(key, std::move(*value));
      }
      return std::make_optional<Plist>(std::move(dictionary));  // in place: GCC 14 warns when one is moved
    }
    default:
      return std::nullopt;
  }
}

// The caller owns the tree that comes back. Appending or setting an item hands it to its parent,
// so nothing inside is freed here.
plist_t write(const Plist& root) {
  struct {
    plist_t operator()(bool value) { return plist_new_bool(value); }
    plist_t operator()(std::int64_t value) { return plist_new_uint(std::uint64_t(value)); }
    plist_t operator()(double value) { return plist_new_real(value); }
    plist_t operator()(const std::string& value) {
      if (value.find('\0') != value.npos)
        std::fprintf(stderr, "a text with a byte 0 is saved up to there: \"%s\"\n", value.c_str());
      return plist_new_string(value.c_str());
    }
    plist_t operator()(const Plist::Array& value) {
      plist_t array = plist_new_array();
      for (const Plist& item : value) plist_array_append_item(array, write(item));
      return array;
    }
    plist_t operator()(const Plist::Dictionary& value) {
      plist_t dictionary = plist_new_dict();
      for (const auto& [key, item] : value) plist_dict_set_item(dictionary, key.c_str(), write(item));
      return dictionary;
    }
  } visitor;
  return std::visit(visitor, root.value);
}

// Casting a double outside the integer's range is undefined, so both ends are caught first. The
// upper constant rounds to 2^63, the first double that no longer fits, hence >=: 1e19 gives the
// largest integer. What fits loses its fraction, so -2.7 becomes -2.
std::int64_t saturate(double value) {
  if (std::isnan(value)) return 0;
  if (value >= 9223372036854775807.0) return std::numeric_limits<std::int64_t>::max();
  if (value <= -9223372036854775808.0) return std::numeric_limits<std::int64_t>::min();
  return std::int64_t(value);
}

}  // namespace

bool Plist::toBool() const {
  if (auto text = std::get_if<std::string>(&value)) {
    // Skips blanks, signs and leading zeros, then one character decides: "-007" is true by its 7,
    // "no" and "000" are false.
    const char* first = text->c_str() + std::strspn(text->c_str(), " \t\n+-0");
    // strchr also finds the 0 that ends its list, so an empty rest has to be ruled out first.
    return *first && std::strchr("YyTt123456789", *first);
  }
  return toDouble() != 0;
}

// Integers and texts do not go through double, which would round beyond 2^53. strtoll takes the
// number at the front, "12px" as 12, and gives 0 without one.
std::int64_t Plist::toInteger() const {
  if (auto integer = std::get_if<std::int64_t>(&value)) return *integer;
  if (auto text = std::get_if<std::string>(&value)) return std::strtoll(text->c_str(), nullptr, 10);
  return saturate(toDouble());
}

double Plist::toDouble() const {
  if (auto truth = std::get_if<bool>(&value)) return *truth;
  if (auto integer = std::get_if<std::int64_t>(&value)) return double(*integer);
  if (auto number = std::get_if<double>(&value)) return *number;
  if (auto text = std::get_if<std::string>(&value)) return std::strtod(text->c_str(), nullptr);
  return 0;
}

std::string Plist::toText() const {
  if (auto text = std::get_if<std::string>(&value)) return *text;
  if (auto truth = std::get_if<bool>(&value)) return *truth ? "1" : "0";
  if (auto integer = std::get_if<std::int64_t>(&value)) return std::to_string(*integer);
  if (auto number = std::get_if<double>(&value)) {
    char digits[32];
    // The shortest digits that read back as the same double, at most 24 characters, so the buffer
    // cannot run out.
    return {digits, std::to_chars(digits, std::end(digits), *number).ptr};
  }
  return "";
}

static Node parse(const char* text, std::uint32_t length) {
  plist_t node = nullptr;
  if (plist_is_binary(text, length)) {
    if (isModestBinaryPlist({text, length})) plist_from_bin(text, length, &node);
  } else if (isModestXmlPlist({text, length})) {
    plist_from_xml(text, length, &node);
  }
  return Node(node);
}

std::optional<Plist> readPlist(std::span<const std::uint8_t> bytes) {
  constexpr std::uint8_t mark[] = {0xEF, 0xBB, 0xBF};  // the library takes it for a damaged document
  if (bytes.size() >= 3 && std::equal(mark, mark + 3, bytes.begin())) bytes = bytes.subspan(3);
  // The library takes lengths of 32 bits, and the casts below would cut a longer one.
  if (bytes.empty() || bytes.size() > std::numeric_limits<std::uint32_t>::max()) return std::nullopt;
  Node node = parse(reinterpret_cast<const char*>(bytes.data()), std::uint32_t(bytes.size()));
  if (node && plist_is_binary(reinterpret_cast<const char*>(bytes.data()), std::uint32_t(bytes.size()))) {
    // A damaged binary file may hold a key with a 0 inside, for which the library would end the program. XML cuts it.
    char* text = nullptr;
    std::uint32_t length = 0;
    plist_to_xml(node.get(), &text, &length);
    std::unique_ptr<char, Free> owner(text);
    // parse() measures again, now as XML, and the assignment frees the first tree.
    node = text ? parse(text, length) : nullptr;
  }
  return node ? read(node.get()) : std::nullopt;
}

std::optional<Plist> readPlistFile(const std::string& path) {
  std::error_code error;
  // The error is not looked at, since empty bytes give nullopt in any case.
  return readPlist(readFile(path, error));
}

bool writePlistFile(const Plist& root, const std::string& path) {
  Node node(write(root));
  char* text = nullptr;
  std::uint32_t length = 0;
  plist_to_xml(node.get(), &text, &length);
  std::unique_ptr<char, Free> owner(text);
  return text && writeFileAtomically(path, {reinterpret_cast<const std::uint8_t*>(text), length});
}

}  // namespace kit
