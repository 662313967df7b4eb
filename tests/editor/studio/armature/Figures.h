// The engine with scripts, a folder for files, and in it a sheet of three squares of 20 x 20: red, green and blue.
//   Armature* hero = figure(bone("arm", "red"), movement("wave", 11, track("arm", R"({"fi":0},{"fi":10,"x":50})")));
#pragma once
#include <filesystem>
#include <fstream>

#include "engine/editor/studio/armature/Armature.h"
#include "engine/editor/studio/armature/ArmatureDataManager.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/core/Scene.h"
#include "kit/imagefile.h"
#include "tests/support/ScriptTest.h"

// The text builders nest: a display goes into a bone, a track into a movement, and document joins
// bones and movements into one file. A test hands the pieces to figure, or calls load and show
// itself to pick another name. Text goes in unescaped, so a quote in a name would break the JSON.
class Figures : public ScriptTest {
 protected:
  using Text = const std::string&;

  // mkdtemp writes over the six X in the string itself, so folder holds the real path from here
  // on.
  Figures() : folder(std::filesystem::temp_directory_path() / "figures-XXXXXX") {
    EXPECT_TRUE(mkdtemp(folder.data()));
    engine::FileUtils::getInstance()->addSearchPath(folder, true);
    std::vector<unsigned char> pixels;
    // The column divided by 20 picks the one colour channel that is full; channel 3 is alpha and
    // full everywhere. Pixel 85 lies in column 25, which gives 1, so it is green.
    for (int i = 0; i < 60 * 20; ++i)
      for (int channel = 0; channel < 4; ++channel) pixels.push_back(channel == 3 || channel == i % 60 / 20 ? 255 : 0);
    EXPECT_TRUE(kit::writePng(folder + "/squares.png", pixels.data(), 60, 20, 4));
    std::string frames;
    // exchange hands out the old value, so the squares start at 0, 20 and 40.
    int left = 0;
    for (std::string name : {"red", "green", "blue"})
      frames += "<key>" + name + ".png</key><dict><key>frame</key><string>{{" +
                std::to_string(std::exchange(left, left + 20)) +
                ",0},{20,20}}</string><key>sourceSize</key><string>{20,20}</string></dict>";
    write("squares.plist",
          "<plist><dict><key>metadata</key><dict><key>format</key><integer>2</integer></dict>"
          "<key>frames</key><dict>" +
              frames + "</dict></dict></plist>");
  }
  ~Figures() override {
    studio::ArmatureDataManager::destroyInstance();  // its thread ends before the scripts do
    std::filesystem::remove_all(folder);
  }

  static studio::ArmatureDataManager* manager() { return studio::ArmatureDataManager::getInstance(); }
  // The temporary stream closes at the end of the statement, so the file is complete before
  // anything loads it. A file that had the name is replaced.
  void write(Text name, Text content) { std::ofstream(folder + "/" + name, std::ios::binary) << content; }

  // ---- Pieces of a JSON file. `more` is members, each with a comma in front; lists have commas between ----
  static std::string display(Text name, int type = 0, Text more = "") {
    return R"({"name":")" + name + R"(","displayType":)" + std::to_string(type) + more + "}";
  }
  // Takes displays that are already joined, for a bone with several of them or none.
  static std::string boneShowing(Text name, Text displays, Text more = "") {
    return R"({"name":")" + name + R"(","display_data":[)" + displays + "]" + more + "}";
  }
  static std::string bone(Text name, Text picture, Text more = "") { return boneShowing(name, display(picture), more); }
  static std::string track(Text name, Text keys = R"({"fi":0})", Text more = "") {
    return R"({"name":")" + name + R"(","frame_data":[)" + keys + "]" + more + "}";
  }
  static std::string movement(Text name, int duration, Text tracks, Text more = "") {
    return R"({"name":")" + name + R"(","dr":)" + std::to_string(duration) + R"(,"mov_bone_data":[)" + tracks + "]" +
           more + "}";
  }
  // The version goes in without quotes, so it has to be a number. The figure and its animation get
  // the same name, and the extra members land at the top level.
  static std::string document(Text name, Text bones, Text movements, Text more = "", Text version = "1.6") {
    return R"({"armature_data":[{"strVersion":"","version":)" + version + R"(,"name":")" + name + R"(","bone_data":[)" +
           bones + R"(]}],"animation_data":[{"name":")" + name + R"(","mov_data":[)" + movements +
           R"(]}],"config_file_path":["squares.plist"])" + more + "}";
  }

  // What an earlier call loaded under this name is removed first, so that a test can load it again
  // with other content.
  void load(Text name, Text bones, Text movements, Text more = "") {
    write(name + ".json", document(name, bones, movements, more));
    manager()->removeArmatureFileInfo(name + ".json");
    manager()->addArmatureFileInfo(name + ".json");
  }
  // Data of this name has to be loaded before. The scene holds the figure, so the pointer is good
  // while the figure stays in it.
  studio::Armature* show(Text name) {  // at 100, 100
    studio::Armature* armature = studio::Armature::create(name);
    armature->setPosition(100, 100);
    scene->addChild(armature);
    return armature;
  }
  studio::Armature* figure(Text bones, Text movements, Text more = "") {
    load("hero", bones, movements, more);
    return show("hero");
  }

  std::string folder;
};
