/*
 * Writes small model files, loads them and checks what is drawn, logged and stored. BinaryFile and
 * oldText build sound files of several versions that show one triangle bound to the bone hand;
 * broken ones come from swapping one section or text fragment. Bundle3D is a shared instance that
 * keeps the file last loaded, so load comes before the calls that fetch records. The last test
 * sends damaged copies down the whole path from file to sprite.
 */
#include "engine/3d/files/Bundle3D.h"

#include "engine/3d/Animate3D.h"
#include "engine/3d/MeshSkin.h"
#include "engine/3d/Sprite3DDataCache.h"
#include "engine/foundation/base/AutoreleasePool.h"
#include "engine/renderer/gl/gl.h"
#include "tests/3d/ModelTest.h"
#include "tests/support/damage.h"

using namespace engine;

namespace {

// ---- Binary files ----

struct Bytes : std::string {
  template <class... Values>
  explicit Bytes(const Values&... values) {
    (add(values), ...);
  }
  // Joins finished parts without a length in front. Being no template, it wins over the overload
  // for plain values, which would copy the string object's own memory.
  void add(const Bytes& bytes) { append(bytes); }
  // Text gets its length as an int in front and no closing zero: "hand" becomes 4 and four
  // letters.
  void add(const char* text) { append(Bytes(int(std::string_view(text).size())) + text); }
  template <class Plain>
  void add(const Plain& value) {
    // Copies the value as it lies in memory, so the byte order is that of the machine.
    append(reinterpret_cast<const char*>(&value), sizeof value);
  }
};
using Byte = std::uint8_t;
template <int N>
using Floats = std::array<float, N>;

// The hand of arm.c3t as a triangle, in the layout of a version.
struct BinaryFile {
  explicit BinaryFile(int number) : version(number) {                                                  // 12 is "1.2"
    // 21 counts floats, not vertices: three vertices of seven floats, the last two being a weight
    // of 1 and bone index 0. X runs from 100 to 140, hence the content width of 40 expected below.
    const Bytes vertices(21, Floats<21>{100, -20, 0, 0.75f, 0.5f, 1, 0, 140, 0, 0, 0.75f, 0.5f, 1, 0,  //
                                        100, 20,  0, 0.75f, 0.5f, 1, 0});
    const Bytes indices(3, std::array<std::uint16_t, 3>{0, 1, 2});
    // Up to version 2 an attribute is a number and a component count; later ones spell out size,
    // type and name, and put a part id before the indices. The nodes refer to that id.
    meshes = version <= 2 ? Bytes(4, 0, 3, 2, 2, 4, 1, 5, 1, vertices, indices)
                          : Bytes(1, 4, 3, "GL_FLOAT", "VERTEX_ATTRIB_POSITION", 2, "GL_FLOAT",
                                  "VERTEX_ATTRIB_TEX_COORD", 1, "GL_FLOAT", "VERTEX_ATTRIB_BLEND_WEIGHT", 1, "GL_FLOAT",
                                  "VERTEX_ATTRIB_BLEND_INDEX", vertices, 1, version == 12 ? "" : "part", indices);
    materials = version == 1   ? Bytes("red_green.png")
                : version == 2 ? Bytes(9, "red_green.png", "")
                               : Bytes(1, "paint", Floats<14>{}, 1, "picture", "red_green.png", Floats<4>{}, "DIFFUSE",
                                       "REPEAT", "CLAMP");
  }

  // A single key at time 0 sets the pose. Up to version 3 it holds rotation, scale and
  // translation; later a byte comes first, here 5, and only rotation and translation follow, so no
  // scale keys may turn up.
  Bytes animation(const char* id, float y) const {
    const Floats<4> rotation = {0, 0, 0, 1};
    const Floats<3> translation = {100, y, 0};
    return Bytes(
        id, 1.5f, 1, "hand", 1, 0.f,
        version <= 3 ? Bytes(rotation, Floats<3>{1, 1, 1}, translation) : Bytes(Byte(5), rotation, translation));
  }

  // The table holds offsets from the start of the file, so each entry is written before its body
  // is added: the first section starts at 200, the second at 200 plus the first one's length.
  // Version 12 becomes the bytes 1 and 2, version 6 the bytes 0 and 6.
  Bytes whole() const {
    std::vector<std::tuple<const char*, int, Bytes>> sections = {{"m", 34, meshes}, {"p", 16, materials}};
    sections.push_back(version <= 2 || version == 12 ? std::tuple("s", 36, skin) : std::tuple("n", 2, nodes));
    if (version <= 2) {
      sections.emplace_back("a", 3, animation("up", 100));
    } else if (version <= 4) {
      sections.emplace_back("a", 3, Bytes(2, animation("down", -100), animation("up", 100)));
    } else {
      sections.emplace_back("downanimation", 3, animation("down", -100));
      sections.emplace_back("upanimation", 3, animation("up", 100));
    }
    constexpr int bodyStart = 200;
    Bytes head('C', '3', 'B', '\0', Byte(version / 10), Byte(version % 10), int(sections.size())), body;
    for (const auto& [id, type, content] : sections) {
      head.add(Bytes(id, type, bodyStart + int(body.size())));
      body.add(content);
    }
    // Zeros fill the gap before the first body. A table longer than 200 bytes would be cut off
    // here; the one with five sections takes 97.
    head.resize(bodyStart);
    return Bytes(head, body);
  }

  static Bytes skinWith(const Bytes& links) {
    return Bytes("", Mat4(), 1, "hand", movedBy(-100), "shoulder", Mat4(), links);
  }

  int version;
  Bytes meshes, materials;
  // The elbow is named as a parent before its own link comes.
  Bytes skin =
      skinWith(Bytes(3, "hand", "elbow", movedBy(40), "thumb", "hand", movedBy(7), "elbow", "shoulder", movedBy(60)));
  // The shoulder's own byte is 0 and its child hand has 1, yet the shoulder is expected as root of
  // the skeleton. The 1, 2, 7, 7 of arm is a list of one list, to be read past before the child
  // count.
  Bytes nodes = Bytes(3, "nameless", Byte(0), Mat4(), 1, "", "paint", 0, 0, 0,                              //
                      "arm", Byte(0), Mat4(), 1, "part", "paint", 1, "hand", movedBy(-100), 1, 2, 7, 7, 0,  //
                      "shoulder", Byte(0), Mat4(), 0, 1, "hand", Byte(1), movedBy(100), 0, 0);
};

// ---- Text files of the oldest versions ----

std::string oldText(const std::string& version) {
  const std::string attributes = R"("attributes": [
      {"size": 3, "type": "GL_FLOAT", "attribute": "VERTEX_ATTRIB_POSITION"},
      {"size": 2, "type": "GL_FLOAT", "attribute": "VERTEX_ATTRIB_TEX_COORD"},
      {"size": 1, "type": "GL_FLOAT", "attribute": "VERTEX_ATTRIB_BLEND_WEIGHT"},
      {"size": 1, "type": "GL_FLOAT", "attribute": "VERTEX_ATTRIB_BLEND_INDEX"}], )";
  const std::string vertices =
      R"("vertices": [100,-20,0,0.75,0.5,1,0, 140,0,0,0.75,0.5,1,0, 100,20,0,0.75,0.5,1,0, 9], )";
  // The counts overrule the arrays: indexnum 3 drops the 9, which would lie beyond the vertices.
  // 65536 has to act as index 0, which is what its low 16 bits hold.
  const std::string onlyMesh = R"("mesh": [{)" + attributes + R"("body": [{"vertexsize": 21, )" + vertices +
                               R"("indexnum": 3, "indices": [65536, 1, 2, 9]}]}], )";
  // A byte order mark comes first. The version is pasted in as raw JSON, so the caller supplies
  // the quotes or an array.
  std::string text = "\xEF\xBB\xBF{\"version\": " + version + ", ";
  if (version == "\"0.1\"")
    text += R"("meshes": [{)" + attributes + vertices + R"("parts": [{"id": "", "indices": [0, 1, 2]}]}],
        "materials": [{"id": "a", "textures": [{"filename": "red_green.png", "type": "DIFFUSE"}]}], "animations")";
  else if (version == "\"0.2\"")
    text += onlyMesh + R"("material": [{"textures": "red_green.png"}, {"textures": "unused.png"}], "animation")";
  else
    text += onlyMesh + R"("material": [{"base": [{"filename": "red_green.png"}]}], "animation")";
  // Two animations share the id "up"; the 1.5 seconds of the second are expected, not the 9 of the
  // first, which has no bones. The bindshape stops after 13 numbers and "tansform", spelled so,
  // has 17. Both must still be read: their shifts of -100 and 100 cancel, which keeps the triangle
  // at its vertices.
  return text + R"(: [{"id": "up", "length": 9, "bones": []},
      {"id": "up", "length": 1.5, "bones": [{"boneId": "hand", "keyframes": [{"keytime": 0, "translation": [100, 100, 0]}]}]}],
      "skin": [{"bones": [{"node": "hand", "bindshape": [1,0,0,0, 0,1,0,0, 0,0,1,0, -100]}]},
               {"id": "shoulder", "children": [{"id": "hand", "tansform": [1,0,0,0, 0,1,0,0, 0,0,1,0, 100,0,0,1, 9]}]}]})";
}

class Bundle3DTest : public ModelTest {
 protected:
  void expectFailure(const std::string& name, const std::string& content, const std::string& reason) {
    write(name, content);
    EXPECT_EQ(nullptr, Sprite3D::create(name)) << reason;
    EXPECT_EQ("Sprite3D: cannot load " + name + ": " + reason, scripts.takeLog());
  }
};

TEST_F(Bundle3DTest, EveryVersionOfBothFormatsShowsTheModelAndPlaysItsAnimation) {
  std::vector<std::string> files;
  for (int version : {1, 2, 3, 4, 6, 12})
    files.push_back(write(std::to_string(version) + ".C3B", BinaryFile(version).whole()));
  for (const char* version : {"\"0.1\"", "\"0.2\"", "[1, 2]"})
    files.push_back(write(std::to_string(files.size()) + ".c3t", oldText(version)));
  for (const std::string& file : files) {
    SCOPED_TRACE(file);
    ASSERT_TRUE(Sprite3D::create(file)) << scripts.takeLog();
    Sprite3D* sprite = show(file);
    frame();
    EXPECT_COLOR(Color4B::GREEN, pixel(210, 160));
    EXPECT_EQ(40, sprite->getContentSize().width);

    Animation3D* up = Animation3D::create(file, "up");
    ASSERT_TRUE(up);
    EXPECT_EQ(1.5f, up->getDuration());
    sprite->runAction(Animate3D::create(up));
    frame();
    // The key puts the hand at (100, 100) from its parent. Under the shoulder that lifts it by
    // 100, from 160 to 260. With the elbow at 60 in between, the key replaces the hand's 40, so it
    // also moves from 60 + 40 to 60 + 100, and 210 becomes 270.
    const bool hasElbow = sprite->getSkeleton()->getBoneByName("elbow");
    EXPECT_COLOR(Color4B::GREEN, pixel(hasElbow ? 270 : 210, 260));
    EXPECT_EQ(nullptr, Animation3D::create(file, "sideways"));
    sprite->removeFromParent();
  }
}

TEST_F(Bundle3DTest, TheRecordsTellWhatTheFileSays) {
  Bundle3D& bundle = *Bundle3D::getInstance();
  ASSERT_TRUE(bundle.load(write("new.c3b", BinaryFile(6).whole())));
  ModelMaterialList materials;
  NodeDataList nodes;
  BoneAnimationData first;
  SkinBindingData skin;
  EXPECT_FALSE(bundle.loadSkin("", skin));
  // An empty id takes the first animation, "down", whose y is -100.
  ASSERT_TRUE(bundle.loadMaterials(materials) && bundle.loadNodes(nodes) && bundle.loadAnimation("", first));
  const MaterialTexture& texture = materials.find("paint")->textures.at(0);
  EXPECT_EQ(folder + "red_green.png", texture.fileName);
  EXPECT_TRUE(texture.wrapS == GL_REPEAT && texture.wrapT == GL_CLAMP_TO_EDGE);
  ASSERT_EQ(1u, nodes.nodes.size());  // the one without a part id is left out
  EXPECT_EQ("shoulder", nodes.skeleton.at(0).id);
  EXPECT_EQ(-100, first.translationKeys.at("hand").at(0).value.y);
  EXPECT_TRUE(first.scaleKeys.at("hand").empty());

  ASSERT_TRUE(bundle.load(write("old.c3b", BinaryFile(1).whole())) && bundle.loadSkin("", skin));
  // The elbow's 60 comes before the thumb's 7 although the file lists them the other way round:
  // parents go first. The index is 2, not 1, because the skin bone hand is counted ahead of these.
  EXPECT_EQ(2, skin.getBoneIndex("elbow"));
  EXPECT_EQ(60, skin.nodeBoneTransforms.at(1).m[12]);
  EXPECT_EQ(7, skin.nodeBoneTransforms.at(2).m[12]);
}

// Loading the path already held does not read the file again, as the last step shows with text
// that is no model. After a failed loadMaterials, though, the next load reads afresh.
TEST_F(Bundle3DTest, ASoundFileIsReadOnceAndAFailedOneAgain) {
  Bundle3D& bundle = *Bundle3D::getInstance();
  EXPECT_FALSE(bundle.load(""));
  const std::string path = write("a.c3t", armWith("\"materials\"", "\"unknown\""));
  ModelMaterialList materials;
  EXPECT_TRUE(bundle.load(path));
  EXPECT_FALSE(bundle.loadMaterials(materials));
  write("a.c3t", armWith("0.6", "0.7"));
  EXPECT_TRUE(bundle.load(path) && bundle.loadMaterials(materials));
  write("a.c3t", "no model");
  EXPECT_TRUE(bundle.load(path) && bundle.loadMaterials(materials));
}

TEST_F(Bundle3DTest, ABrokenTextFileGivesOneLineAndNothingIsKept) {
  std::string manyBones = R"("bones": [)";
  for (int i = 0; i < 59; ++i) manyBones += R"({"node": "hand"}, )";
  // 1e39 is valid JSON but exceeds the largest float, about 3.4e38, so it counts as the wrong
  // kind.
  const struct {
    std::string part, replacement, reason;
  } cases[] = {
      {"\"0.6\",", "\"0.6\"", "line 3: Missing a comma or '}' after an object member."},
      {"\"0.6\"", "6", "\"version\" is missing or of the wrong kind"},
      {"\"size\": 3", "\"size\": 5", "an attribute does not have 1 to 4 components"},
      {"\"size\": 3", "\"size\": \"3\"", "\"size\" is missing or of the wrong kind"},
      {"_POSITION", "_COLOR", "the vertices do not begin with a position"},
      {"0.25", "1e39", "\"vertices\" is missing or of the wrong kind"},
      {"6, 7]", "6, 8]", "an index lies beyond the vertices"},
      {"1, 0,  1, 0", "1, 0,  2, 0", "a vertex names a bone that its part lacks"},
      {"{\"id\": \"hand\"", "{\"id\": \"foot\"", "the skeleton lacks the bone \"hand\""},
      {"\"bones\": [", manyBones, "a part has more than 60 bones"},
      {"{\"id\": \"arm\",", "{", "\"id\" is missing or of the wrong kind"},
  };
  // The cases share one file name, so each also shows that the failure before it was not kept.
  for (const auto& [part, replacement, reason] : cases) expectFailure("a.c3t", armWith(part, replacement), reason);
  expectFailure("a.c3t", "", "it is missing or empty");
  expectFailure("a.c3x", armWith("0.6", "0.7"), "it is no kind of file that holds a model");
  write("a.c3t", armWith("0.6", "0.7"));
  EXPECT_TRUE(Sprite3D::create("a.c3t"));

  write("b.c3t", armWith("[300, 0, 0]", "[300, 0]"));
  EXPECT_EQ(nullptr, Animation3D::create("b.c3t"));
  EXPECT_EQ("Animation3D: cannot load \"\" of b.c3t: \"translation\" is too short", scripts.takeLog());
}

TEST_F(Bundle3DTest, ABrokenBinaryFileGivesOneLine) {
  // Swaps the section before the file is put together, so the offsets still fit and the reader
  // gets as far as the broken part.
  const auto with = [](int version, Bytes BinaryFile::*section, const Bytes& content) {
    BinaryFile file(version);
    file.*section = content;
    return file.whole();
  };
  // Each node claims one child, and the next node is that child, so the reader must stop at a
  // depth limit before it has gone 5000 levels down.
  Bytes deep(1);
  for (int i = 0; i < 5000; ++i) deep.add(Bytes("", Byte(0), Mat4(), 0, 1));
  // The first link hangs the hand under the shoulder. A second one either closes a circle,
  // shoulder under hand, or gives the hand another parent.
  const auto linked = [&](const char* bone, const char* parent) {
    return with(1, &BinaryFile::skin, BinaryFile::skinWith(Bytes(2, "hand", "shoulder", Mat4(), bone, parent, Mat4())));
  };
  // 0x7FFFFFFF announces far more floats than the file holds. The cut at 700 lands in the first
  // node, since the nodes start at 200 + 294 + 147 = 641.
  const std::pair<std::string, const char*> cases[] = {
      {"C3T and more", "it is no binary model"},
      {with(1, &BinaryFile::meshes, Bytes(1, 0, 3, 0x7FFFFFFF)), "it ends too early"},
      {with(1, &BinaryFile::meshes, Bytes(1, 0, 3, 0, 0)), "a mesh has no vertices"},
      {with(1, &BinaryFile::materials, Bytes("")), "a texture's file name is empty"},
      {BinaryFile(6).whole().substr(0, 700), "it ends too early"},  // in the nodes
      {with(6, &BinaryFile::nodes, deep), "the nodes are nested too deeply"},
      {linked("shoulder", "hand"), "the bones do not form a tree"},
      {linked("hand", "other"), "the bones do not form a tree"},
  };
  for (const auto& [content, reason] : cases) expectFailure("a.c3b", content, reason);
}

class DamagedModelTest : public ModelTest, public testing::WithParamInterface<const char*> {};

TEST_P(DamagedModelTest, GivesAModelOrNothing) {
  const std::map<std::string, std::string> files = {
      {"old.c3b", BinaryFile(2).whole()},
      {"new.c3b", BinaryFile(6).whole()},
      {"old.c3t", oldText("[]")},
      {"new.c3t", armWith("0.6", "0.7")},
      {"any.obj",
       "mtllib any.obj\nnewmtl a\nusemtl a\nv 0 0 0\nv 9 0 0\nv 0 9 0\nvt 0 1\nvn 0 0 1\ng a\nf 1/1/1 2//1 -1\n"}};
  const std::string& sound = files.at(GetParam());
  int models = 0;
  testing::internal::CaptureStdout();
  damage({sound.begin(), sound.end()}, [&](const std::vector<std::uint8_t>& bytes) {
    // Declared first, so it is drained last, on the early return too, and the objects of one round
    // do not pile up.
    AutoreleasePool pool("one file");
    // The path stays the same in each round, so a cached model would hide the new bytes.
    Bundle3D::destroyInstance();
    Sprite3DDataCache::destroyInstance();
    Animation3DDataCache::destroyInstance();
    const std::string path = write(GetParam(), std::string(bytes.begin(), bytes.end()));
    Sprite3D* sprite = Sprite3D::create(path);
    if (!sprite) return;
    if (Animate3D* action = Animate3D::create(Animation3D::create(path))) sprite->runAction(action)->update(0.5f);
    scene->addChild(sprite);
    if (++models % 20 == 0) frame();
    sprite->removeFromParent();
  });
  testing::internal::GetCapturedStdout();
  // If hardly a variant loaded, the steps after the early return would go untested.
  EXPECT_GT(models, 10);
  EXPECT_EQ(GLenum(GL_NO_ERROR), glGetError());
}
INSTANTIATE_TEST_SUITE_P(Formats, DamagedModelTest,
                         testing::Values("old.c3b", "new.c3b", "old.c3t", "new.c3t", "any.obj"));

}  // namespace
