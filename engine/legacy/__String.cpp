/*
 * Builds text objects from strings, raw bytes and files, and reads them back as numbers or truth
 * values. The factories all go through create, so what they return is autoreleased.
 */
#include "engine/legacy/__String.h"

#include <algorithm>
#include <cstdlib>

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/utils.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

__String* __String::create(const std::string& text) { return autoreleased(new __String(text)); }

__String* __String::createWithData(const unsigned char* bytes, std::size_t length) {
  // Null bytes give null. The search ends at length, so no terminator is needed.
  return bytes ? create(std::string(bytes, std::find(bytes, bytes + length, 0))) : nullptr;
}

__String* __String::createWithContentsOfFile(const std::string& file) {
  return create(FileUtils::getInstance()->getStringFromFile(file));
}

// Reads a leading number: "12px" gives 12, "abc" gives 0.
int __String::intValue() const { return std::atoi(text.c_str()); }
double __String::doubleValue() const { return utils::atof(text.c_str()); }
// Case matters: "False" is true.
bool __String::boolValue() const { return !text.empty() && text != "0" && text != "false"; }

bool __String::isEqual(const Ref* object) const {
  auto* other = dynamic_cast<const __String*>(object);
  return other && other->text == text;
}

}  // namespace engine
