#include "tests/support/EditorFiles.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/editor/studio/nodes/FlatBuffersSerializer.h"
#include "engine/foundation/base/Overloaded.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/image/Image.h"

using namespace engine;

EditorFiles::EditorFiles() : folder(testing::TempDir() + "editor" + std::to_string(getpid()) + "/") {
  std::filesystem::create_directories(folder + "ui");
  FileUtils::getInstance()->addSearchPath(folder, true);
  writePicture("red.png", 20, 10, Color4B::RED);
  writePicture("ui/blue.png", 8, 8, Color4B::BLUE);
  writePicture("ui/sheet.png", 8, 8, Color4B::GREEN);
  write("ui/sheet.plist", R"(<?xml version="1.0" encoding="UTF-8"?><plist version="1.0"><dict>
    <key>metadata</key><dict><key>format</key><integer>2</integer></dict>
    <key>frames</key><dict><key>green</key><dict>
      <key>frame</key><string>{{0,0},{4,6}}</string><key>sourceSize</key><string>{4,6}</string>
    </dict></dict></dict></plist>)");
}

EditorFiles::~EditorFiles() { std::filesystem::remove_all(folder); }

void EditorFiles::write(const std::string& name, const std::string& text) const {
  std::filesystem::create_directories(std::filesystem::path(folder + name).parent_path());
  std::ofstream(folder + name, std::ios::binary) << text;
}

void EditorFiles::write(const std::string& name, const Bytes& bytes) const {
  write(name, std::string(bytes.begin(), bytes.end()));
}

void EditorFiles::writePicture(const std::string& name, int width, int height, const Color4B& color) const {
  const std::vector<Color4B> pixels(width * height, color);
  const auto image = RefPtr<Image>::adopt(new Image);
  image->initWithRawData(reinterpret_cast<const unsigned char*>(pixels.data()), 4 * pixels.size(), width, height);
  EXPECT_TRUE(image->saveToFile(folder + name, false));
}

EditorFiles::Bytes EditorFiles::writeCsb(const std::string& name, const std::string& design) const {
  write(name, design);
  auto* converter = studio::FlatBuffersSerializer::getInstance();
  converter->isSimulator = false;
  const auto* builder = converter->createFlatBuffersWithXMLFileForSimulator(folder + name);
  EXPECT_TRUE(builder) << name;
  if (!builder) return {};
  const Bytes bytes(builder->GetBufferPointer(), builder->GetBufferPointer() + builder->GetSize());
  write(name, bytes);
  return bytes;
}

std::string designFile(const std::string& children, const std::string& animation, const std::string& rootAttributes) {
  return R"(<GameProjectFile><PropertyGroup Type="Node"/><Content ctype="GameProjectContent"><Content>)" + animation +
         "<ObjectData " + rootAttributes + "><Children>" + children +
         "</Children></ObjectData></Content></Content></GameProjectFile>";
}

// ---- Tables by numbers ----

namespace {

using Offset = flatbuffers::Offset<void>;

template <std::size_t Count>
void addFloats(flatbuffers::FlatBufferBuilder& builder, flatbuffers::voffset_t field, const FlatTable::Floats& floats) {
  std::array<float, Count> packed{};
  std::copy_n(floats.begin(), Count, packed.begin());
  builder.AddStruct(field, &packed);
}

Offset build(flatbuffers::FlatBufferBuilder& builder, const FlatTable& table) {
  std::map<int, Offset> outside;
  for (const auto& [number, field] : table.fields) {
    if (auto* text = std::get_if<std::string>(&field)) outside[number] = builder.CreateString(*text).o;
    if (auto* texts = std::get_if<FlatTable::Texts>(&field)) outside[number] = builder.CreateVectorOfStrings(*texts).o;
    if (auto* inner = std::get_if<FlatTable::Tables>(&field)) {
      std::vector<Offset> offsets;
      for (const FlatTable& each : inner->tables) offsets.push_back(build(builder, each));
      outside[number] = inner->isList ? builder.CreateVector(offsets).o : offsets[0].o;
    }
  }
  const auto start = builder.StartTable();
  for (const auto& [number, value] : table.fields) {
    const auto field = flatbuffers::voffset_t(4 + 2 * number);
    const Overloaded add{[&](const FlatTable::Floats& floats) {
                           (floats.size() == 4 ? addFloats<4> : addFloats<2>)(builder, field, floats);
                         },
                         [&](const Color4B& color) {
                           const std::array stored{color.a, color.r, color.g, color.b};
                           builder.AddStruct(field, &stored);
                         },
                         [&]<class Other>(const Other& other) {
                           if constexpr (std::is_arithmetic_v<Other>)
                             builder.AddElement(field, other);
                           else
                             builder.AddOffset(field, outside.at(number));
                         }};
    std::visit(add, value);
  }
  return builder.EndTable(start);
}

}  // namespace

std::vector<std::uint8_t> FlatTable::asFile() const {
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(build(builder, *this));
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

FlatTable::Field flatTable(std::map<int, FlatTable::Field> fields) {
  return FlatTable::Tables{{FlatTable{std::move(fields)}}, false};
}

FlatTable::Field flatList(std::vector<FlatTable> tables) { return FlatTable::Tables{std::move(tables), true}; }

FlatTable flatNode(const std::string& className, std::map<int, FlatTable::Field> options,
                   std::vector<FlatTable> children) {
  FlatTable node{{{0, className}, {2, flatTable({{0, flatTable(std::move(options))}})}}};
  node.fields[1] = flatList(std::move(children));
  return node;
}

std::vector<std::uint8_t> flatNodeFile(const FlatTable& rootNode) {
  return FlatTable{{{2, flatTable(rootNode.fields)}}}.asFile();
}
