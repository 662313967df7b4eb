// Scene files for tests, with their members where binary JSON expects them, so that one text serves both encodings.
//   Node* root = read(sceneFile(object(R"("x": 5)", component("CCSprite", "red.png"))), ".csb");
#pragma once
#include <map>
#include <string>

#include "engine/editor/studio/scenes/SceneReader.h"
#include "tests/support/EditorFiles.h"
#include "tests/support/binaryJson.h"

class SceneFiles {
 protected:
  using Text = const std::string&;
  using Attach = studio::SceneReader::AttachComponentType;
  static inline const std::string suffixes[] = {".json", ".csb"};

  // An object with these members at these positions, and nulls between them. The last may be several.
  static std::string record(const std::map<int, std::string>& members) {
    std::string text;
    // Positions without a member are filled up, since the binary form is read by position: {1, a}
    // and {3, b} become four members, null, a, null, b. The map needs at least one entry, as
    // rbegin gives the last position.
    for (int i = 0; i <= members.rbegin()->first; ++i)
      text += (i ? "," : "{") + (members.contains(i) ? members.at(i) : R"("unused": null)");
    return text + "}";
  }
  // Neither key nor value is escaped, so a quote or a backslash in them would break the JSON.
  static std::string text(Text key, Text value) { return '"' + key + R"(": ")" + value + '"'; }
  static std::string list(Text key, Text elements) { return '"' + key + R"(": [)" + elements + "]"; }

  // With a sheet, the path names a frame of it.
  static std::string component(Text className, Text path = "", Text sheet = "", Text movement = "") {
    const std::string fileData = R"("fileData": {)" + text("path", path) + "," + text("plistFile", sheet) +
                                 R"(, "resourceType": )" + (sheet.empty() ? "0}" : "1}");
    // The name is "my" and the class, as in myCCSprite, and tests find the component by it. The
    // file data of CCComAttribute stands at 3, that of the other classes at 4.
    return record({{1, text("classname", className)},
                   {2, text("name", "my" + className)},
                   {className == "CCComAttribute" ? 3 : 4, fileData},
                   {6, text("selectedactionname", movement)}});
  }
  static std::string object(Text properties, Text components = "", Text children = "", Text className = "CCNode") {
    return record({{1, text("classname", className)},
                   {12, list("gameobjects", children)},
                   {13, list("components", components)},
                   {14, properties}});
  }
  static std::string sceneFile(Text children, Text triggers = "", Text components = "") {
    // The root has the tag 100, by which tests ask the reader for it.
    return record({{0, R"("CanvasSize": {"_width": 960, "_height": 640})"},
                   {1, text("classname", "CCNode")},
                   {2, R"("objecttag": 100)"},
                   {11, list("gameobjects", children)},
                   {13, list("Triggers", triggers)},
                   {15, list("components", components)}});
  }

  void write(Text name, Text json) const {
    // The comparison is exact, so .JSON gets plain text, just as .txt does.
    if (name.ends_with(".csb"))
      files.write(name, binaryJson(json));
    else
      files.write(name, json);
  }
  static studio::SceneReader* reader() { return studio::SceneReader::getInstance(); }
  engine::Node* read(Text json, Text suffix, Attach attachType = Attach::EMPTY_NODE) const {
    // A second read with the same suffix replaces the file of the first, and the messages that
    // tests expect begin with this name.
    write("level" + suffix, json);
    return reader()->createNodeWithSceneFile("level" + suffix, attachType);
  }

  EditorFiles files;
};
