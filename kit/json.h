// JSON that someone else wrote. The library asserts on a missing member or a wrong kind and recurses as deep as the
// text tells it; these functions do neither, keep no state, and may be called on any thread.
//   kit::json::Document file;
//   if (const auto error = kit::json::parse(text, file)) return log("%s: %s", name, error->c_str());
//   for (const auto& bone : kit::json::items(kit::json::member(file, "bones"))) …
#pragma once
#include <rapidjson/document.h>

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace kit::json {

using Document = rapidjson::Document;
using Value = rapidjson::Value;
using Member = rapidjson::Value::Member;  // name, value

inline constexpr int mostLevels = 512;  // of arrays and objects: whoever walks a document may recurse

enum class Syntax { Strict, ByHand };  // ByHand allows comments, and a comma behind the last item

// Answers what is wrong, such as "line 3: Invalid value.", and leaves the document null then. Skips a byte order mark.
[[nodiscard]] std::optional<std::string> parse(std::string_view text, Document& document,
                                               Syntax syntax = Syntax::Strict);
[[nodiscard]] std::optional<std::string> parse(std::span<const unsigned char> bytes, Document& document,
                                               Syntax syntax = Syntax::Strict);

std::string write(const Value& value);  // without blanks and line breaks. Expects finite numbers

// ---- Inside a value: null or empty when it is of another kind ----
const Value& member(const Value& object, std::string_view name);  // null also when there is none; of several the first
std::span<const Member> members(const Value& object);             // in the order of the text
std::span<const Value> items(const Value& array);

// ---- Plain values: nothing when they are of another kind ----
std::optional<bool> boolean(const Value& value);
std::optional<double> number(const Value& value);
std::optional<float> finiteFloat(const Value& value);  // nothing for a number that no float holds
std::optional<int> integer(const Value& value);        // 3 and 3.0; nothing for 3.5 and for what no int holds
std::optional<std::string_view> text(const Value& value);

}  // namespace kit::json
