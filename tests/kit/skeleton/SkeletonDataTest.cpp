/*
 * Feeds sound, faulty and damaged files to the loader and checks that they are either refused with
 * a message naming the place or give data that can be played. The string everything is a small
 * sound file; tests replace a piece of it, or of the atlas, and load again. The count of textures
 * shows that a refused or discarded load gave its pages back.
 */
#include "kit/skeleton/AnimationState.h"
#include "tests/kit/skeleton/Rig.h"
#include "tests/support/damage.h"

using namespace kit::skeleton;

namespace {

class SkeletonFiles : public Rig {
 protected:
  SkeletonFiles() { write(everything); }

  // Only the beginning has to match, so a table may give part of a message. A page may be loaded
  // before the fault is found, yet none may still be held.
  void expectRefusal(Text line) {
    const Loaded loaded = loadFiles();
    EXPECT_FALSE(loaded.data) << line;
    EXPECT_TRUE(loaded.failure.starts_with(line)) << loaded.failure << "\nin place of " << line;
    EXPECT_EQ(0, textures);
  }
  // Returns false for a refused file. Otherwise it uses what the file numbers: bones, slots in
  // their drawing order and vertices, which must fit into mostVertices.
  bool playWhateverLoads() {
    const Loaded loaded = loadFiles();
    if (!loaded.data) return false;
    Skeleton skeleton(*loaded.data);
    AnimationState state(nullptr);
    for (const auto& [name, animation] : loaded.data->animations) state.set(0, animation, true);
    Points room(loaded.data->mostVertices);
    // Four steps of 0.7 reach 2.8, past the 2 seconds of the animation in everything, so the loop
    // wraps as well.
    for (int step = 0; step < 4; ++step) {
      state.advance(0.7f);
      state.apply(skeleton);
      skeleton.pose();
      for (int slot : skeleton.drawOrder)
        if (skeleton.slots[slot].attachment) skeleton.computeVertices(skeleton.slots[slot], room);
    }
    return true;
  }

  // The animations stand before the bones, slots and skins they name, so loading cannot rely on
  // the order of members. A skinned vertex is a count of bones, then bone, x, y and weight for
  // each: here the first hangs on bone 2, the second half on bone 0 and half on bone 1. These
  // three pairs take six shift numbers, so two of them at offset 4 just fit.
  const std::string everything =
      "'skeleton':{'spine':'2.1.27'},'animations':{'go':{"
      "'bones':{'arm':{'rotate':[{'time':0,'curve':[0,0,1,1]},{'time':2,'angle':9}],'scale':[]}},"
      "'slots':{'s':{'attachment':[{'time':1.5,'name':'elsewhere'}]}},'ik':{'reach':[{'time':0,'mix':0.5}]},"
      "'ffd':{'default':{'t':{'m':[{'time':0,'offset':4,'vertices':[1,2]}]}}},"
      "'drawOrder':[{'time':1,'offsets':[{'slot':'s','offset':1}]}],'events':[{'time':1,'name':'step'}]}},"
      "'bones':[{'name':'root'},{'name':'arm','parent':'root','x':5},{'name':'hand','parent':'arm','x':4,'length':3}],"
      "'ik':[{'name':'reach','bones':['arm','hand'],'target':'root'}],'events':{'step':{}},"
      "'slots':[{'name':'s','bone':'hand','color':'ff8000ff','attachment':'a'},"
      "{'name':'t','bone':'root','attachment':'m'}],"
      "'skins':{'default':{'s':{'a':{},'k':{'type':'mesh','name':'a','uvs':[0,1],'vertices':[7,7],'triangles':[]}},"
      "'t':{'m':{'type':'skinnedmesh','path':'a','uvs':[0,0,1,1],'triangles':[0,1,1],"
      "'vertices':[1,2,0,0,1, 2,0,1,1,0.5,1,2,2,0.5]}}}}";
};

TEST_F(SkeletonFiles, AFaultRefusesTheFileWithItsPlaceAndLetsGoOfThePages) {
  // sound is replaced where it first occurs. Without its last weight, for instance, the second
  // skinned vertex announces two bones, which take eight numbers, but only seven follow, so the
  // count at index 5 is named. In the drawing order s moves from place 0 to 1, where t with offset
  // 0 would stay, so the two collide.
  const struct {
    std::string sound, broken, line;
  } cases[] = {
      {"2.1.27", "3.8.99", "it is of a later generation (3.8.99); exports of 2.x are read"},
      {"2.1.27", "10.0", "it is of a later generation (10.0)"},
      {"'skins':", "'skins':[],'x':", "it is of a later generation (2.1.27)"},
      {"'skeleton':", "", "it is no JSON: "},
      {"'bones':[{", "'limbs':[{", "bones is missing"},
      {"'x':5", "'x':'5'", "bones[1].x is no finite number"},
      {"'x':5", "'x':1e300", "bones[1].x is no finite number"},
      {"{'name':'root'}", "7", "bones[0] is no JSON object"},
      {"'parent':'root'", "'parent':'hand'", "bones[1].parent names no bone: \"hand\""},
      {"'target':'root'", "'target':'a\\nb'", "ik[0].target names no bone: \"a?b\""},
      {"['arm','hand']", "[]", "ik[0].bones must name one bone or two"},
      {"['arm','hand']", "['root','arm','hand']", "ik[0].bones must name one bone or two"},
      {"['arm','hand']", "['root','hand']", "ik[0].bones[1] is no child"},
      {"ff8000ff", "ff8000fg", "slots[0].color is no colour"},
      {"'a':{}", "'b':{}", "skins.default.s.b names no region of the atlas"},
      {"'a':{}", "'a':{'type':'path'}", "skins.default.s.a.type names no type"},
      {"[7,7]", "[7,7,8,8]", "skins.default.s.k.vertices and uvs disagree"},
      {"[0,1,1]", "[0,1,2]", "skins.default.t.m.triangles[2] is out of range"},
      {"[0,1,1]", "[0,1]", "skins.default.t.m.triangles holds no whole triangles"},
      {"[1,2,0,0,1,", "[1,3,0,0,1,", "skins.default.t.m.vertices[1] is out of range"},
      {"[1,2,0,0,1,", "[0,1,2,0,0,1,", "skins.default.t.m.vertices and uvs disagree"},
      {"2,2,0.5]", "2,2]", "skins.default.t.m.vertices[5] is out of range"},
      {"'time':2", "'time':-1", "animations.go.bones.arm.rotate[1] goes back in time"},
      {"[0,0,1,1]}", "[0,0,1]}", "animations.go.bones.arm.rotate[0].curve holds no four"},
      {"'ik':{'reach'", "'ik':{'grab'", "animations.go.ik.grab names no constraint"},
      {"'ffd':{'default'", "'ffd':{'red'", "animations.go.ffd.red names no skin"},
      {"{'t':{'m':[", "{'s':{'a':[", "animations.go.ffd.default.s.a names no mesh"},
      {"'offset':4", "'offset':5", "animations.go.ffd.default.t.m[0] reaches beyond"},
      {"'offset':4", "'offset':-1", "animations.go.ffd.default.t.m[0] reaches beyond"},
      {"'offset':1}", "'offset':2147483647}", "animations.go.drawOrder[0].offsets[0] leads to a place out of"},
      {"'offset':1}", "'offset':1},{'slot':'t','offset':0}", "animations.go.drawOrder[0].offsets[1] takes a place"},
      {"'offset':1}", "'offset':1},{'slot':'s','offset':0}", "animations.go.drawOrder[0].offsets[1] moves a slot"},
      {"'name':'step'", "'name':'jump'", "animations.go.events[0].name names no event"},
  };
  // The unaltered file must load, or the refusals below could have another cause.
  ASSERT_TRUE(playWhateverLoads());
  for (const auto& [sound, broken, line] : cases) {
    // If sound does not occur, find() returns npos and replace() throws, so an outdated row cannot
    // pass unnoticed.
    write(std::string(everything).replace(everything.find(sound), sound.size(), broken));
    expectRefusal("art/a.json: " + line);
  }
}

TEST_F(SkeletonFiles, AFaultOfTheAtlasNamesTheAtlas) {
  // A blank line ends a page, so lost.png is a second one. It is refused after page.png was made,
  // which then has to be disposed of.
  for (const auto& [text, line] : {
           std::pair{"", "it cannot be read"},
           {"page.png\na\nbounds: 0,0,1,1", "it is of a later generation; exports of 2.x are read"},
           {"page.png\na\nsize: 1,1", "region \"a\": \"xy\" is missing"},
           {"page.png\na\nxy: 1\nsize: 1,1", "region \"a\": \"xy\" is no pair"},
           {"page.png\n\nlost.png\n", "its page \"lost.png\" cannot be read"},
       }) {
    atlas = text;
    expectRefusal(std::string("art/a.atlas: ") + line);
  }
}

TEST_F(SkeletonFiles, DamagedFilesAreRefusedOrCanBePlayed) {
  int played = 0;
  for (std::string* file : {&json, &atlas}) {
    const std::string sound = *file;
    damage({sound.begin(), sound.end()}, [&](const auto& bytes) {
      file->assign(bytes.begin(), bytes.end());
      played += playWhateverLoads();
    });
    *file = sound;
  }
  // Most of those are no JSON any more; a changed digit gets further.
  for (char& letter : json)
    if (const char sound = letter; std::isdigit(sound)) {
      // letter refers into json itself, so each load sees the changed digit; the length stays the
      // same and the loop can go on.
      for (char digit : {'0', '1', '3', '9'}) {
        letter = digit;
        played += playWhateverLoads();
      }
      letter = sound;
    }
  // If nearly all were refused, the test would say little about playing.
  EXPECT_GT(played, 100);
  EXPECT_EQ(0, textures);
}

TEST_F(SkeletonFiles, AMeshHasNoMoreVerticesThanItsTrianglesCanNumber) {
  std::string pairs = "0,0";
  // With the first pair this makes 65,536, numbered from 0 to 65535, the highest number 16 bits
  // hold. mesh() captures pairs by reference, so its second call sees one pair more and is
  // refused.
  for (int count = 1; count < 65536; ++count) pairs += ",0,0";
  const auto mesh = [&] {
    return "'bones':[{'name':'b'}],'slots':[{'name':'s','bone':'b','attachment':'a'}],'skins':{'default':{'s':{'a':{"
           "'type':'mesh','triangles':[65535,0,1],'uvs':[" +
           pairs + "],'vertices':[" + pairs + "]}}}}";
  };
  EXPECT_EQ(65535, make(mesh()).slots[0].attachment->triangles[0]);
  pairs += ",0,0";
  write(mesh());
  EXPECT_EQ("art/a.json: skins.default.s.a has more than 65,536 vertices", loadFiles().failure);
}

TEST_F(SkeletonFiles, WhatAFileHardlyMentionsTakesNoRoomWithoutBound) {
  std::string many = "{'time':0}";
  for (int i = 1; i < 10'000; ++i) many += ",{'time':0}";
  std::string slots = "{'name':'0','bone':'b'}";
  for (int i = 1; i < 2000; ++i) slots += ",{'name':'" + std::to_string(i) + "','bone':'b'}";
  write("'bones':[{'name':'b'}],'slots':[" + slots + "],'animations':{'go':{'drawOrder':[" + many + "]}}");
  // A key of ten characters stands for an order of 2000 slots. 8388 keys come to 16,776,000
  // places; the next one, number 8388, would make it 16,778,000.
  expectRefusal("art/a.json: animations.go.drawOrder[8388] makes more of the file than it can hold");
}

// So it multiplies the lengths of bones and the shifts of meshes, and no weight, angle or mix.
TEST_F(SkeletonFiles, AScaleGivesTheSamePoseInAnotherSize) {
  for (int slot : {0, 1}) {
    make(everything);
    apply("go", 1);
    // This is a copy, so it outlasts the figure that the next make() replaces.
    Points tripled = vertices(slot);
    for (Point& point : tripled) point = point * 3;
    make(everything, 3);
    apply("go", 1);
    EXPECT_TRUE(near(tripled, vertices(slot))) << slot;
  }
}

TEST_F(SkeletonFiles, ACutAndTurnedRegionOfTheSecondPageLiesWhereItsPictureWas) {
  // Blank lines, carriage returns and spaces around a name must not matter, and of two regions
  // with one name the first counts.
  atlas =
      "\r\npage.png\r\nsize: 1,1\r\n\r\n\r\npage 2.png\r\nfilter: Linear,Linear\r\n  arms/left arm \r\n"
      "  rotate: true\r\n  xy: 10, 20\r\n  size: 30, 10\r\n  orig: 40, 20\r\n  offset: 4, 2\r\n  index: -1\r\n"
      "arms/left arm\r\n xy: 0, 0\r\n size: 1, 1";
  const Skeleton& skeleton = make(
      "'bones':[{'name':'b'}],'slots':[{'name':'r','bone':'b','attachment':'x'},{'name':'m','bone':'b','attachment':"
      "'x'}],'skins':{'default':{'r':{'x':{'name':'arms/left arm','width':40,'height':20,'x':50}},"
      "'m':{'x':{'type':'mesh','name':'other','path':'arms/left arm','uvs':[0.1,0.4,0.85,0.9],'vertices':[0,0,1,2],"
      "'triangles':[]}}}}",
      2);
  // Before scaling, the whole picture begins at x = 50 - 40 / 2 = 30 and y = -10. The part that
  // was kept lies 4 and 2 further in and measures 30 by 10, so it spans 34 to 64 and -8 to 2; the
  // scale doubles that.
  EXPECT_TRUE(near({{68, -16}, {68, 4}, {128, 4}, {128, -16}}, vertices(0)));
  // Turned, the region covers 10 by 30 pixels of the page from 10, 20 on, so u runs from 0.1 to
  // 0.2 and v from 20 / 200 to 50 / 200.
  EXPECT_TRUE(near({{0.2, 0.25}, {0.1, 0.25}, {0.1, 0.1}, {0.2, 0.1}}, skeleton.slots[0].attachment->texCoords));
  EXPECT_TRUE(near({{0, 0}, {2, 4}}, vertices(1)));
  // Coordinates of a mesh refer to the uncut picture: 0.1 of 40 is 4, the left edge of the kept
  // part, and 0.4 of 20 is 8, its upper edge.
  EXPECT_TRUE(near({{0.1, 0.25}, {0.2, 0.1}}, skeleton.slots[1].attachment->texCoords));
  EXPECT_EQ("art/page 2.png", *static_cast<std::string*>(skeleton.slots[0].attachment->texture));
}

}  // namespace
