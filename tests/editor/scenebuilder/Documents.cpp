/*
 * Turns the Document descriptions of the tests into the bytes of a ".ccbi" file, and sets up the
 * folder, pictures and reader that the tests use. The Writer walks a document once, in file order,
 * and collects each text in a table as it meets it. The fixture's read() then hands finished bytes
 * to the reader, and show() also puts the result into the scene. The folder lives as long as the
 * fixture.
 */
#include "tests/editor/scenebuilder/Documents.h"

#include <bit>
#include <filesystem>
#include <fstream>

#include "engine/editor/scenebuilder/NodeLoaderLibrary.h"
#include "engine/foundation/base/Data.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/imagefile.h"

namespace documents {

namespace {

class Writer {
 public:
  explicit Writer(const Document& document) : scripted(document.scripted) {
    count(document.timelines);
    unsigned id = 0;
    for (const Timeline& timeline : document.timelines) {
      put(Fields{timeline.duration, timeline.name, id++, timeline.next});
      for (const auto& channel : {timeline.callbacks, timeline.sounds}) {
        count(channel);
        for (const Fields& keyframe : channel) put(keyframe);
      }
    }
    put(document.autoPlay);
    record(document.root);

    // The string table stands before the body but is complete only after the body was written, so
    // the body is set aside and put back behind the header.
    const Bytes body = std::exchange(bytes, {'i', 'b', 'c', 'c'});
    put(Fields{5u, byte(scripted)});
    count(strings);
    for (Text text : strings) {
      // The length takes two bytes, high byte first, so a text may have at most 65,535.
      put(Fields{byte(int(text.size() / 256)), byte(int(text.size()))});
      bytes.insert(bytes.end(), text.begin(), text.end());
    }
    bytes.insert(bytes.end(), body.begin(), body.end());
  }

  Bytes bytes;

 private:
  void record(const Record& node) {
    put(node.kind);
    if (scripted) put(std::string("Controller"));
    put(node.outlet.empty() ? Fields{0u} : Fields{node.outletOf, node.outlet});
    // The file groups tracks by sequence, whereas a test lists them in any order.
    std::map<unsigned, std::vector<Track>> bySequence;
    for (const Track& track : node.tracks) bySequence[track.sequence].push_back(track);
    count(bySequence);
    for (const auto& [sequence, tracks] : bySequence) {
      put(sequence);
      count(tracks);
      for (const Track& each : tracks) track(each);
    }
    count(node.properties);
    // Both counts come first and then all entries in one row; the extras are told apart only by
    // being the last ones.
    count(node.extras);
    for (const auto& entries : {node.properties, node.extras})
      for (const Entry& entry : entries) {
        put(Fields{unsigned(entry.type), entry.name, byte(entry.platform)});
        put(entry.value);
      }
    count(node.children);
    for (const Record& child : node.children) record(child);
  }
  void track(const Track& track) {
    put(Fields{track.name, unsigned(track.type)});
    count(track.keys);
    for (const Key& key : track.keys) {
      put(Fields{key.time, key.easing});
      // Only these easings have an option in the file; writing it for others would shift all that
      // follows.
      if (key.easing >= 2 && key.easing <= 7) put(key.option);
      put(key.value);
    }
  }

  void count(const auto& list) { put(unsigned(list.size())); }
  void put(const Fields& fields) {
    for (const Field& field : fields) std::visit([this](const auto& value) { put(value); }, field);
  }
  void put(std::uint8_t value) { bytes.push_back(value); }
  void put(unsigned value) { code(value + 1ull); }
  // The lowest bit is the sign: -2 becomes 4 and 2 becomes 5. Zero becomes 1, as code() can't
  // express 0.
  void put(int value) { code(value < 0 ? -2ll * value : 2ll * value + 1); }
  void put(float value) {
    // This mark says that the four bytes of the float follow, lowest first.
    bytes.push_back(5);
    for (int i = 0; i < 4; ++i) bytes.push_back(std::uint8_t(std::bit_cast<std::uint32_t>(value) >> 8 * i));
  }
  void put(Text text) {
    // A text gets its index at first use and keeps it.
    if (!std::ranges::count(strings, text)) strings.push_back(text);
    put(unsigned(std::ranges::find(strings, text) - strings.begin()));
  }
  void code(std::uint64_t value) {
    // A number of n digits takes n - 1 zeros before it: 5 is 101, so the bits are 00101 and the
    // byte is 0x14.
    const int length = 2 * int(std::bit_width(value)) - 1;
    for (int i = 0; i < length; ++i) {
      if (i % 8 == 0) bytes.push_back(0);
      // UINT_MAX + 1 needs 33 digits and thus 65 bits; without the check on digit the shift by 64
      // would be undefined.
      if (const int digit = length - 1 - i; digit < 64 && value >> digit & 1) bytes.back() |= 1 << i % 8;
    }
  }

  bool scripted;
  std::vector<std::string> strings;
};

}  // namespace

Bytes bytesOf(const Document& document) { return Writer(document).bytes; }

Documents::Documents() : folder(std::filesystem::temp_directory_path() / "documents-XXXXXX") {
  // mkdtemp replaces the six X in place, so folder is the real path from here on.
  EXPECT_TRUE(mkdtemp(folder.data()));
  FileUtils::getInstance()->addSearchPath(folder, true);
  Bytes pixels;
  std::string sheet = "<plist><dict><key>metadata</key><dict><key>format</key><integer>0</integer></dict>";
  sheet += "<key>frames</key><dict>";
  int level = 0;
  for (std::string name : {"red", "green", "blue"}) {
    sheet += "<key>" + name + "</key><dict><key>y</key><integer>" + std::to_string(level * 20) + "</integer>";
    for (std::string key : {"width", "height", "originalWidth", "originalHeight"})
      sheet += "<key>" + key + "</key><integer>20</integer>";
    sheet += "</dict>";
    // Alpha is full throughout, and besides it only the channel numbered like the square: level 0
    // is red, 1 green, 2 blue.
    for (int i = 0; i < 20 * 20 * 4; ++i) pixels.push_back(i % 4 == 3 || i % 4 == level ? 255 : 0);
    ++level;
  }
  sheet += "</dict></dict></plist>";
  write("squares.plist", Bytes(sheet.begin(), sheet.end()));
  EXPECT_TRUE(kit::writePng(folder + "/squares.png", pixels.data(), 20, 60, 4));
  // The first 20 rows of the same pixels are the red square.
  EXPECT_TRUE(kit::writePng(folder + "/red.png", pixels.data(), 20, 20, 4));
  reader = RefPtr<CCBReader>::adopt(new CCBReader(NodeLoaderLibrary::getInstance()));
}

Documents::~Documents() {
  // Drops loaders that a test registered, so that the next test starts with a fresh library.
  NodeLoaderLibrary::destroyInstance();
  std::filesystem::remove_all(folder);
}

void Documents::write(Text file, const Bytes& bytes) {
  std::ofstream(folder + "/" + file, std::ios::binary) << std::string(bytes.begin(), bytes.end());
}

Node* Documents::read(const Bytes& bytes, Ref* owner) {
  const auto data = std::make_shared<Data>();
  data->copy(bytes.data(), std::ssize(bytes));
  return reader->readNodeGraphFromData(data, owner, {101, 201});
}

Node* Documents::show(const Document& document, Ref* owner) {
  Node* root = read(document, owner);
  scene->addChild(root);
  return root;
}

std::string Documents::joined(const ValueVector& list) {
  std::string text;
  for (const Value& value : list) text += (text.empty() ? "" : " ") + value.asString();
  return text;
}

void Documents::play(float seconds) {
  frame(1e-6);
  frame(seconds);
}

}  // namespace documents
