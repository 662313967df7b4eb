// The whole engine with scripts and the editor's files, and one widget loaded from each encoding. After each of the
// four, the widget is the script's global `w`. UI files stand in the folder "ui", beside "blue.png" and the fonts.
#pragma once
#include <filesystem>

#include "engine/director/Director.h"
#include "tests/support/EditorFiles.h"
#include "tests/support/ScriptTest.h"
#include "tests/support/binaryJson.h"

class WidgetFilesTest : public ScriptTest {
 protected:
  WidgetFilesTest() {
    director->setProjection(engine::Director::Projection::_2D);
    std::filesystem::copy(REPOSITORY "/examples/editor/art", files.folder + "ui");
    std::filesystem::copy(REPOSITORY "/sample/font/Quicksand-Medium.ttf", files.folder + "ui/round.ttf");
    run(R"(reader = ccs.GUIReader:getInstance()
           function flat(value)
             if type(value) ~= 'table' then return tostring(value) end
             local numbers = {}
             for key in ('x y width height r g b left top right bottom'):gmatch('%a+') do
               numbers[#numbers + 1] = value[key]
             end
             return table.concat(numbers, ',')
           end
           function ask(object, getters)
             local answers = {}
             for getter in getters:gmatch('%S+') do
               local value = object
               for name in getter:gmatch('%w+') do value = (value['get' .. name] or value['is' .. name])(value) end
               answers[#answers + 1] = flat(value)
             end
             return table.concat(answers, ' ')
           end)");
  }

  static std::string record(const std::string& className, const std::string& options,
                            const std::string& children = "") {
    return R"({"classname": ")" + className + R"(", "options": {)" + options + R"(}, "children": [)" + children + "]}";
  }
  static std::string uiFile(const std::string& tree, const std::string& more = "",
                            const std::string& version = "1.6.0.0") {
    return R"({"version": ")" + version + "\", " + more + R"("widgetTree": )" + tree + "}";
  }
  static std::string picture(const std::string& key, const std::string& path, int type = 0) {
    return '"' + key + R"(": {"path": ")" + path + R"(", "plistFile": "", "resourceType": )" + std::to_string(type) +
           "}";
  }

  void loadJson(const std::string& text) {
    files.write("ui/a.json", text);
    run("w = reader:widgetFromJsonFile('ui/a.json')");
  }
  void loadBinary(const std::string& text) {
    files.write("ui/a.csb", binaryJson(text));
    run("w = reader:widgetFromBinaryFile('ui/a.csb')");
  }
  void loadDesign(const std::string& element) {
    files.writeCsb("a.csb", designFile(element));
    run("w = cc.CSLoader:createNode('a.csb'):getChildren()[1]");
  }
  void loadFlat(const FlatTable& node) {
    files.write("a.csb", flatNodeFile(node));
    run("w = cc.CSLoader:createNode('a.csb')");
  }

  // "Name Visible LayoutParameter.Margin" answers "ok true 1,2,3,4".
  std::string ask(const std::string& getters) { return run("return ask(w, '" + getters + "')"); }

  EditorFiles files;
};
