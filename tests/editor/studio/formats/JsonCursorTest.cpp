/*
 * Checks that one cursor reads text and binary JSON alike, and that the binary loader refuses
 * bytes that cannot be followed. A shared sample goes through the text parser and through three
 * styles of binary file, and the same expectations are run on each. Lists of records set by hand
 * cover names, types and damage that the sample does not have. A loader has to outlive the cursors
 * on it, since they hold its address.
 */
#include "engine/editor/studio/formats/JsonCursor.h"

#include <gtest/gtest.h>

#include <zlib.h>

#include <cstring>

#include "engine/editor/studio/formats/DictionaryHelper.h"
#include "tests/support/binaryJson.h"
#include "tests/support/damage.h"

using namespace studio;

namespace {

using Bytes = std::vector<std::uint8_t>;

// The name count stands twice: a lookup has to give the first, -3.9, while a walk shows both. The
// texts "true" and "null" must stay texts, though the binary form gives "null" back as empty.
const std::string sample = R"({"count": -3.9, "on": true, "off": false, "word": "true", "none": null, "blank": "null",
  "list": [1.5, "two", {"deep": 7}], "count": 8})";

kit::json::Document parsed(const std::string& text) {
  kit::json::Document document;
  EXPECT_FALSE(kit::json::parse(text, document));
  return document;
}

void expectSample(JsonCursor root) {
  EXPECT_TRUE(root.isObject());
  std::string names;
  for (JsonCursor member : root) names += std::string(member.name()) + std::to_string(member.type()) + " ";
  EXPECT_EQ("count6 on2 off1 word5 none0 blank5 list4 count6 ", names);
  EXPECT_EQ(-3, root["count"].asInt(7));
  EXPECT_EQ(-3.9f, root["count"].asFloat());
  EXPECT_EQ(1, root["on"].asInt());
  EXPECT_TRUE(root["on"].asBool());
  EXPECT_FALSE(root["off"].asBool(true));
  EXPECT_FALSE(root["word"].asBool(true));
  EXPECT_STREQ(root.isBinary() ? "" : "null", root["blank"].asText());
  EXPECT_STREQ("two", root["list"].at(1).asText());
  EXPECT_EQ(7, root.at(6).at(2)["deep"].asInt());
  EXPECT_TRUE(root["none"].exists());
  EXPECT_EQ(0, root["count"].size());
  // Each is missing in another way: an unknown name, an index before the first and one past the
  // last of eight members, an item of a number, and a chain that starts from nothing.
  for (JsonCursor missing : {root["other"], root.at(-1), root.at(8), root["count"].at(0), root["a"]["b"].at(2)}) {
    EXPECT_FALSE(missing.exists());
    EXPECT_EQ(root.isBinary(), missing.isBinary());
    EXPECT_EQ(7, missing.asInt(7));
    EXPECT_TRUE(missing.asBool(true));
    EXPECT_STREQ("else", missing.asText("else"));
  }
}

std::size_t readAll(JsonCursor cursor) {
  std::size_t letters = cursor.name().size() + std::strlen(cursor.asText());
  for (JsonCursor child : cursor) letters += readAll(child);
  return letters;
}

// A document by the numbers of the format: the descriptor "top" with one attribute, then the records.
struct Record {
  std::int16_t object, attribute;
  std::uint32_t count, value, children;
};
enum : std::uint32_t { empty = 0, top = 1, flag = 5, zero = 10 };
Bytes document(const std::vector<Record>& records) {
  // The escape \000 takes three digits, so the last 0 is a letter: top begins at 1, flag at 5 and
  // the text "0" at 10. With its closing zero the pool has 12 bytes, so 12 is the first offset
  // outside it.
  const char strings[] = "\0top\0flag\0000";
  const std::uint32_t nodesSize = 16 * records.size();
  // Six words complete the header of 88 bytes, and the other five are the 20 bytes before the
  // records. Offsets count from byte 88, so the records are at 20 and the strings right behind
  // them.
  const std::uint32_t words[] = {20 + nodesSize + 12, 0, 0, 12, 20, 20 + nodesSize, 0, top, 0, 'P', flag};
  Bytes bytes(64);
  const auto append = [&](const void* from, std::size_t size) {
    bytes.insert(bytes.end(), static_cast<const char*>(from), static_cast<const char*>(from) + size);
  };
  append(words, sizeof words);
  append(records.data(), nodesSize);
  append(strings, sizeof strings);
  return bytes;
}

Bytes deflated(Bytes file) {
  uLongf size = compressBound(file.size());
  Bytes body(size);
  compress(body.data(), &size, &file[88], file.size() - 88);
  const std::uint32_t sizes[] = {std::uint32_t(file.size() - 88), std::uint32_t(size)};
  std::memcpy(&file[64], sizes, sizeof sizes);
  file.resize(88);
  file.insert(file.end(), body.begin(), body.begin() + std::ptrdiff_t(size));
  return file;
}

}  // namespace

TEST(JsonCursor, ReadsTextAndEveryStyleOfBinaryJsonAlike) {
  expectSample(JsonCursor(parsed(sample)));
  for (BinaryJsonStyle style : {BinaryJsonStyle{}, {.deflated = true}, {.described = true}}) {
    const Bytes bytes = binaryJson(sample, style);
    BinaryJsonLoader loader;
    ASSERT_TRUE(loader.readBinaryBuffer(bytes));
    // An empty buffer is accepted and leaves the document read before in place, as the next line
    // needs.
    EXPECT_TRUE(loader.readBinaryBuffer({}));
    expectSample(JsonCursor(&loader, loader.getRootNode()));
  }
}

TEST(DictionaryHelper, GivesTheDefaultForWhatIsMissingNullOrOfAnotherKind) {
  const auto root = parsed(sample);
  const DictionaryHelper* helper = DictionaryHelper::getInstance();
  for (const char* key : {"other", "none", "word", "list"}) EXPECT_EQ(7, helper->getIntValue(root, key, 7)) << key;
  EXPECT_EQ(2.f, helper->getFloatValue(helper->getSubDictionary(root, "other"), "count", 2));
  EXPECT_FALSE(helper->getBooleanValue(root, "count", true));
  EXPECT_EQ(nullptr, helper->getStringValue(root, "count"));
  EXPECT_EQ(3, helper->getArrayCount(root, "list"));
  EXPECT_EQ(9, helper->getArrayCount(root, "word", 9));
  EXPECT_EQ(1.5f, helper->getFloatValueFromArray(root, "list", 0));
  EXPECT_STREQ("else", helper->getStringValueFromArray(root, "list", 3, "else"));
  EXPECT_EQ(7, helper->getIntValue(helper->getDictionaryFromArray(root, "list", 2), "deep"));
  EXPECT_TRUE(helper->checkObjectExist(root, "none"));
  EXPECT_FALSE(helper->checkObjectExist(root, 0));
  EXPECT_FALSE(helper->checkObjectExist(helper->getSubDictionary(root, "list"), -1));
  DictionaryHelper::destroyInstance();
}

TEST(BinaryJsonLoader, TellsNamesAndTypesFromRecordsAndDescriptors) {
  // The three members get the name flag from different places: the first from its descriptor, the
  // second from its last field, the third from its value. The text "0" makes the first false, and
  // "top" makes the second true. The 9 and 9999 must not count as children.
  const Bytes bytes =
      document({{0, -1, 3, empty, 16}, {0, 0, 9, zero, 9999}, {-1, 0, 1, top, flag}, {0, -1, 0, flag, 0}});
  BinaryJsonLoader loader;
  ASSERT_TRUE(loader.readBinaryBuffer(bytes));
  const JsonCursor root(&loader, loader.getRootNode());
  EXPECT_EQ("top", root.name());
  EXPECT_EQ(BinaryJsonNode::FALSE_VALUE, root.at(0).type());
  EXPECT_EQ(BinaryJsonNode::TRUE_VALUE, root.at(1).type());
  ASSERT_EQ(3, root.size());
  for (JsonCursor member : root) {
    EXPECT_EQ("flag", member.name());
    EXPECT_EQ(0, member.size());
  }
}

TEST(BinaryJsonLoader, RefusesWhatPointsOutsideOrStandsForMuchMoreThanItsSize) {
  // Children begin at 16 bytes times the first index of the next level. For 3 levels of 2 the
  // offsets are 32, 64 and 96; 96 is the end of the records, which is allowed because the last
  // count is 0. Forty such levels are only 80 records, but a walk from the root would make 2^40 -
  // 1 visits.
  const auto chain = [](std::uint32_t levels, std::uint32_t width) {  // all records of a level share the next level
    std::vector<Record> records;
    for (std::uint32_t i = 0; i < levels * width; ++i)
      records.push_back({-1, -1, i / width + 1 < levels ? width : 0, empty, 16 * width * (i / width + 1)});
    return document(records);
  };
  Bytes cut = binaryJson(sample);
  cut.pop_back();
  Bytes longerThanSaid = binaryJson(sample, {.deflated = true});
  --longerThanSaid[64];

  Bytes padded = chain(18, 2);  // the last level would be read 262,144 times
  // The added zeros deflate to very little, so a large size after unpacking must not earn the
  // document its shared children.
  padded.resize(4'000'000);

  Bytes oneText = binaryJson("[\"" + std::string(2000, 'x') + "\",1,2,3,4,5,6,7,8,9]");
  std::uint32_t nodePool;
  std::memcpy(&nodePool, &oneText[80], sizeof nodePool);
  // Skips the root record of 16 bytes and the 8 bytes before the value field. The loop then points
  // the nine numbers at the first text, so 2000 letters stored once would be read ten times.
  std::uint8_t* firstValue = &oneText[88 + nodePool + 16 + 8];
  for (int other = 1; other < 10; ++other) std::memcpy(firstValue + 16 * other, firstValue, 4);

  const std::pair<const char*, Bytes> cases[] = {
      {"no header", Bytes(40)},
      {"cut", cut},
      {"longer than said", longerThanSaid},
      {"holds itself", document({{0, -1, 1, empty, 0}})},
      {"children outside", document({{0, -1, 2, empty, 16}})},
      {"text outside", document({{0, -1, 0, 12, 0}})},
      {"descriptor outside", document({{90, 0, 0, empty, 0}})},
      {"unknown type", document({{-1, 0, 7, empty, empty}})},
      {"too deep", chain(600, 1)},
      {"shared children", chain(40, 2)},
      {"shared children with padding", deflated(padded)},
      {"shared text", oneText},
  };
  for (const auto& [name, bytes] : cases) EXPECT_FALSE(BinaryJsonLoader().readBinaryBuffer(bytes)) << name;
  EXPECT_TRUE(BinaryJsonLoader().readBinaryBuffer(chain(500, 1)));
}

TEST(BinaryJsonLoader, ManyEqualRecordsMayBePackedAsCloselyAsPackingGoes) {
  constexpr std::uint32_t groups = 40, members = 250;
  std::vector<Record> records = {{-1, -1, groups, empty, 16}};
  // No two groups share members: group 0 has its own from 16 * 41 = 656 and group 1 from 16 * 291
  // = 4656. Each record is reached once, so close packing alone is no reason to refuse.
  for (std::uint32_t i = 0; i < groups; ++i)
    records.push_back({-1, -1, members, empty, 16 * (1 + groups + i * members)});
  records.resize(records.size() + groups * members, {0, -1, 0, flag, 0});
  const Bytes bytes = deflated(document(records));
  EXPECT_GT(groups * members * 16 / bytes.size(), 100u);
  EXPECT_TRUE(BinaryJsonLoader().readBinaryBuffer(bytes));
}

TEST(BinaryJsonLoader, ADamagedDocumentThatPassesCanBeReadWhole) {
  for (BinaryJsonStyle style : {BinaryJsonStyle{}, {.deflated = true}, {.described = true}})
    damage(binaryJson(sample, style), [](const Bytes& bytes) {
      BinaryJsonLoader loader;
      if (loader.readBinaryBuffer(bytes)) readAll(JsonCursor(&loader, loader.getRootNode()));
    });
}
