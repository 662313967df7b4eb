// The editor's files for one test, in a folder of their own that is searched first. Expects a running engine. The
// folder starts with the pictures "red.png" (20 x 10) and "ui/blue.png" (8 x 8), and the sheet "ui/sheet.plist", whose
// frame "green" is 4 x 6.
//   files.write("a.json", text);
//   files.write("b.csb", binaryJson(text));
//   files.writeCsb("c.csb", designFile(R"(<Node ctype="SpriteObjectData" Name="hero"/>)"));
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/foundation/math/Color.h"

class EditorFiles {
 public:
  using Bytes = std::vector<std::uint8_t>;
  EditorFiles();
  ~EditorFiles();

  void write(const std::string& name, const std::string& text) const;
  void write(const std::string& name, const Bytes& bytes) const;
  void writePicture(const std::string& name, int width, int height, const engine::Color4B& color) const;
  Bytes writeCsb(const std::string& name, const std::string& design) const;  // nested files keep their names in it

  const std::string folder;  // with its "/"
};

// Design XML whose root node has these child elements.
std::string designFile(const std::string& children, const std::string& animation = "",
                       const std::string& rootAttributes = "");

// A flat-buffer table by the numbers of its fields. It knows nothing of the schema, and so shows a wrong number there,
// which converter and readers would share. It also makes files that the converter never would.
struct FlatTable {
  struct Tables {  // a field that is a table, or a list of them
    std::vector<FlatTable> tables;
    bool isList;
  };
  using Floats = std::vector<float>;  // a struct of two or four
  using Texts = std::vector<std::string>;
  // A bool is a std::uint8_t; a colour is stored as a, r, g, b.
  using Field = std::variant<int, float, std::uint8_t, std::string, Floats, engine::Color4B, Texts, Tables>;

  std::map<int, Field> fields;
  std::vector<std::uint8_t> asFile() const;  // with this table as the root
};
FlatTable::Field flatTable(std::map<int, FlatTable::Field> fields);
FlatTable::Field flatList(std::vector<FlatTable> tables);
FlatTable flatNode(const std::string& className, std::map<int, FlatTable::Field> options,
                   std::vector<FlatTable> children = {});
std::vector<std::uint8_t> flatNodeFile(const FlatTable& rootNode);
