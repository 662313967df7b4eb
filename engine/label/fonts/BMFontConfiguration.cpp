#include "engine/label/fonts/BMFontConfiguration.h"

#include <cstdlib>

#include "engine/foundation/base/ByteReader.h"
#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

BMFontConfiguration* BMFontConfiguration::create(const std::string& file) {
  return make<BMFontConfiguration, &BMFontConfiguration::parse>(file);
}

int BMFontConfiguration::getKerning(char16_t first, char16_t second) const {
  auto found = kernings.find({first, second});
  return found == kernings.end() ? 0 : found->second;
}

bool BMFontConfiguration::parse(const std::string& file) {
  FileUtils* files = FileUtils::getInstance();
  Data data = files->getDataFromFile(file);
  if (data.isNull()) return false;
  std::string_view text(reinterpret_cast<const char*>(data.getBytes()), std::size_t(data.getSize()));
  if (text.starts_with("BMF"))
    parseBinary(data.span());
  else
    parseText(text);
  if (hasOtherPages)
    tellMistake("BMFontConfiguration: \"" + file + "\" has several pictures; a font shows letters of \"" + atlasName +
                "\" only");
  if (!atlasName.empty()) atlasName = files->fullPathFromRelativeFile(atlasName, file);
  return true;
}

// Labels know letters by one UTF-16 unit.
void BMFontConfiguration::addLetter(std::uint32_t id, const BMFontDef& letter) {
  if (id > 0xFFFF) return;
  letters.push_back(letter);
  letters.back().letter = char16_t(id);
}

void BMFontConfiguration::addKerning(std::uint32_t first, std::uint32_t second, int amount) {
  if (first <= 0xFFFF && second <= 0xFFFF) kernings[{char16_t(first), char16_t(second)}] = amount;
}

// ---- Text form: a record a line, of "key=value" pairs ----

void BMFontConfiguration::parseText(std::string_view text) {
  while (!text.empty()) {
    std::string line(text.substr(0, text.find('\n')));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    bool complete = true;
    auto number = [&](const char* key) {
      std::size_t place = line.find(key);
      if (place == std::string::npos) {
        complete = false;
        return 0.0;
      }
      const char* value = line.c_str() + place + std::strlen(key);
      char* end;
      double result = std::strtod(value, &end);
      if (end == value) complete = false;
      return result;
    };
    if (line.starts_with("common lineHeight")) {
      commonHeight = toInt(number("lineHeight="));
    } else if (line.starts_with("page id")) {
      hasOtherPages |= !atlasName.empty();
      std::size_t open = line.find('"'), close = line.find('"', open + 1);
      if (open != std::string::npos) atlasName = line.substr(open + 1, close - open - 1);
    } else if (line.starts_with("char") && !line.starts_with("chars c")) {
      BMFontDef letter;
      letter.rect = Rect(float(number("x=")), float(number("y=")), float(number("width=")), float(number("height=")));
      letter.xOffset = toInt(number("xoffset="));
      letter.yOffset = toInt(number("yoffset="));
      letter.xAdvance = toInt(number("xadvance="));
      std::uint32_t id = toUint(number("id="));
      if (complete) addLetter(id, letter);
    } else if (line.starts_with("kerning first")) {
      std::uint32_t first = toUint(number("first=")), second = toUint(number("second="));
      int amount = toInt(number("amount="));
      if (complete) addKerning(first, second, amount);
    }
  }
}

// ---- Binary form: "BMF", a version, then blocks of a type, a size and records ----

void BMFontConfiguration::parseBinary(std::span<const std::uint8_t> bytes) {
  ByteReader file(bytes);
  file.skip(4);
  while (file.left()) {
    int type = file.u8();
    std::uint32_t size = file.u32();
    ByteReader block(file.take(size));
    if (!file.ok()) return;
    switch (type) {
      case 2:
        commonHeight = block.u16();
        break;
      case 3:
        atlasName = block.zeroTerminated();
        hasOtherPages = block.left();
        break;
      case 4:
        while (block.left() >= 20) {
          std::uint32_t id = block.u32();
          float x = block.u16(), y = block.u16(), width = block.u16(), height = block.u16();
          BMFontDef letter;
          letter.rect = Rect(x, y, width, height);
          letter.xOffset = block.read<std::int16_t>();
          letter.yOffset = block.read<std::int16_t>();
          letter.xAdvance = block.read<std::int16_t>();
          block.skip(2);  // page and channel
          addLetter(id, letter);
        }
        break;
      case 5:
        while (block.left() >= 10) {
          std::uint32_t first = block.u32(), second = block.u32();
          addKerning(first, second, block.read<std::int16_t>());
        }
        break;
      default:
        break;
    }
  }
}

// ---- Cache ----

static Map<std::string, BMFontConfiguration*>& configurations() {
  static auto* all = new Map<std::string, BMFontConfiguration*>;
  return *all;
}

BMFontConfiguration* loadBMFontConfiguration(const std::string& file) {
  if (BMFontConfiguration* known = configurations().at(file)) return known;
  BMFontConfiguration* configuration = BMFontConfiguration::create(file);
  if (configuration) configurations().insert(file, configuration);
  return configuration;
}

void purgeBMFontConfigurationCache() { configurations().clear(); }

}  // namespace engine
