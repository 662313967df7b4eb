/*
 * Checks how an audio component takes its sound from a scene record, and when its music plays and
 * stops. Each record is written as text and as binary JSON and given to a new component, because
 * the two encodings differ in which records they accept.
 */
#include "engine/editor/studio/scenes/ComAudio.h"

#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/editor/studio/scenes/SerData.h"
#include "tests/support/EditorFiles.h"
#include "tests/support/ScriptTest.h"
#include "tests/support/SoundFile.h"
#include "tests/support/binaryJson.h"

using namespace studio;

namespace {

// The tone is written into the folder of the files, so files has to be declared, and thus made,
// first.
class ComAudioTest : public ScriptTest {
 protected:
  EditorFiles files;
  const std::string tone = support::writeTone(files.folder + "tone.wav", 5);
};

}  // namespace

TEST_F(ComAudioTest, TakesItsFileFromASceneRecordOfEitherEncoding) {
  // An empty path or another class is refused in text but accepted in binary, where it still
  // leaves no file. Only background audio plays and loops, though each record says loop.
  const struct {
    std::string className, path, type;
    bool inJson, inBinary, plays;
  } cases[] = {
      {"CCBackgroundAudio", "tone.wav", "0", true, true, true}, {"CCComAudio", "tone.wav", "0", true, true, false},
      {"CCComAudio", "tone.wav", "1", false, false, false},     {"CCComAudio", "", "0", false, true, false},
      {"Other", "tone.wav", "0", false, true, false},
  };
  for (const auto& each : cases) {
    const std::string record = R"({"__type": "", "classname": ")" + each.className + R"(", "name": "bell", "file": null,
      "fileData": {"path": ")" +
                               each.path + R"(", "plistFile": "", "resourceType": )" + each.type + R"(}, "loop": 1})";
    files.write("a.json", record);
    files.write("a.csb", binaryJson(record));
    for (const bool isBinary : {false, true}) {
      const JsonFile file(isBinary ? "a.csb" : "a.json", isBinary ? JsonFile::BINARY : JsonFile::TEXT);
      SerData data{file.root()};
      ComAudio* audio = ComAudio::create();
      EXPECT_EQ(isBinary ? each.inBinary : each.inJson, audio->serialize(&data)) << record;
      EXPECT_EQ(each.inJson ? tone : "", audio->getFile());
      EXPECT_EQ(each.type == "0" ? "bell" : "CCComAudio", audio->getName());
      EXPECT_EQ(each.plays, audio->isLoop());
      EXPECT_EQ(each.plays, audio->isBackgroundMusicPlaying());
      // Music left playing could be taken for that of the next case.
      audio->stopBackgroundMusic();
    }
  }
}

TEST_F(ComAudioTest, PlaysItsOwnFileUntilItIsTakenFromItsNode) {
  EXPECT_EQ("true false", run(R"(
    local audio = ccs.ComAudio:create()
    scene:addComponent(audio)
    audio:setFile('tone.wav')
    audio:playBackgroundMusic()
    local played = audio:isBackgroundMusicPlaying()
    scene:removeComponent('CCComAudio')
    return played, audio:isBackgroundMusicPlaying())"));
}
