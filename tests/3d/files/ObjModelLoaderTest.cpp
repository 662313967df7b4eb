/*
 * Parses Wavefront OBJ text and its material libraries into ObjShapes and checks the shapes, the
 * log and the sprites made from them. The fixture writes the text to a.obj and returns the error,
 * empty on success. Tests that create a sprite reuse that file, so parse must come first.
 */
#include "engine/3d/files/ObjModelLoader.h"

#include "tests/3d/ModelTest.h"

using namespace engine;

namespace {

using Indices = std::vector<std::uint16_t>;
using Floats = std::vector<float>;
const std::string square = "v 0 0 0\nv 50 0 0\nv 50 50 0\nv 0 50 0\n";

class ObjModelLoaderTest : public ModelTest {
 protected:
  std::string parse(const std::string& text) { return ObjModelLoader::parseObj(model, write("a.obj", text)); }
  ObjShapes model;
};

TEST_F(ObjModelLoaderTest, FacesBecomeFansAndGroupsShareTheirCorners) {
  // Numbers count from 1, or back from the latest vertex: of four, -4 -3 -1 are 1 2 4, stored as
  // 0, 1, 3. The face of two corners leaves a shape without indices, a group with no face leaves
  // none.
  ASSERT_EQ("", parse(square + "f 1 2 3 4\ng body arm\nf -4 -3 -1\no line\nf 1 2\ng unused\n"));
  ASSERT_EQ(3u, model.shapes.size());
  EXPECT_EQ((Indices{0, 1, 2, 0, 2, 3}), model.shapes[0].indices);
  EXPECT_EQ((Indices{0, 1, 3}), model.shapes[1].indices);
  EXPECT_EQ("body", model.shapes[1].name);
  EXPECT_EQ(12u, model.positions.size());
  EXPECT_TRUE(model.normals.empty() && model.texCoords.empty());
  EXPECT_EQ(2, Sprite3D::create("a.obj")->getChildrenCount());  // a group without triangles is left out
}

TEST_F(ObjModelLoaderTest, CornersThatLackWhatOthersHaveGetTheOriginAndTheirFacesNormal) {
  // The second face runs the other way round, so its normal is -z and it shares no vertex with the
  // first.
  ASSERT_EQ("", parse(square + "vt 0.5 1 0\nvn 1 0 0\nf 1/1 2//1 3\nf 3 2 1\n"));
  EXPECT_EQ((Floats{0, 0, 1, 1, 0, 0, 0, 0, 1, 0, 0, -1, 0, 0, -1, 0, 0, -1}), model.normals);
  EXPECT_EQ((Floats{0.5f, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}), model.texCoords);
}

TEST_F(ObjModelLoaderTest, AFileAsExportersWriteItShowsEachGroupInItsMaterial) {
  std::filesystem::create_directory(folder + "art");
  std::filesystem::rename(folder + "red_green.png", folder + "art/two colours.png");
  // Paint 1 comes twice and the first counts. The picture's path starts from the folder of a.obj,
  // not from the library's.
  write("art/a.mtl",
        "newmtl Paint 1\r\nKd 1 0.5 0\r\nmap_Kd art\\two colours.png \r\nnewmtl Paint 2 \r\nTf 1 1\r\n"
        "newmtl Paint 1\r\nKd 0 0 0");
  // The material in force when a face comes decides, and it carries over into the next group:
  // right gets Paint 2.
  ASSERT_EQ("", parse("\xEF\xBB\xBFmtllib art\\a.mtl\r\n#" + std::string(20000, 'x') + "\r\n" + square +
                      "v 100 0 0 \r\nvt 0.75 0.5\r\ng\r\nf\r\ng left\r\nusemtl Paint 2\r\nusemtl Paint 1\r\n"
                      "f 1/1 2/1 3/1 4/1 \r\nusemtl Paint 2\r\ng right\r\n\tf 2 5 3"));
  ASSERT_EQ(2u, model.shapes.size());
  EXPECT_AT(model.shapes[0].material->diffuse, 1, 0.5f, 0);
  EXPECT_EQ("1 1", model.shapes[1].material->unknownParameters.at("Tf"));

  Sprite3D* sprite = show("a.obj");
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(120, 170));
  EXPECT_COLOR(Color4B::WHITE, pixel(160, 170));
  EXPECT_EQ(nullptr, sprite->getChildByName<Sprite3D*>("right")->getMesh()->getTexture());
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(ObjModelLoaderTest, GroupsShareOneMaterialHoweverOftenItIsNamed) {
  write("a.mtl", "newmtl long\nnote " + std::string(100'000, 'x') + "\nmap_Kd " + std::string(100'000, 'y'));
  std::string groups;
  for (int i = 0; i < 3; ++i) groups += "mtllib a.mtl\nusemtl long\ng\nf 1 2 3\n";
  ASSERT_EQ("", parse(square + groups));
  EXPECT_EQ(model.shapes.at(0).material, model.shapes.at(2).material);
  EXPECT_EQ(4095u, model.shapes.at(0).material->diffuseTexName.size());
}

TEST_F(ObjModelLoaderTest, AMissingLibraryIsLoggedAndCostsNoFace) {
  ASSERT_EQ("", parse(square + "f 1 2 3\nmtllib gone.mtl\n"));
  EXPECT_EQ(3u, model.shapes.at(0).indices.size());
  EXPECT_EQ("ObjModelLoader: " + folder + "a.obj: Cannot open file [" + folder + "gone.mtl]", scripts.takeLog());
}

TEST_F(ObjModelLoaderTest, AFileThatCannotBeDrawnFails) {
  EXPECT_EQ("it is missing or empty", parse(""));
  EXPECT_EQ("it has no triangle", parse(square + "f 1 2\n"));
  // With four vertices, 5 and -5 lie just outside.
  for (const char* face : {"f 1 2 5", "f 1 2 -5", "f 1/1 2 3", "f 1//-1 2 3", "f 1 2 x", "f 1 2 99999999999"})
    EXPECT_EQ("a face names a vertex that is not there", parse(square + face)) << face;

  std::string many, face = "f";
  for (int i = 1; i <= 256; ++i) many += "v 0 0 0\nvt 0 0\n";
  // Pairs 256 positions with 256 texture coordinates: 65536 corners, as many as 16-bit indices can
  // tell apart. The extra 1 has no texture coordinate and so counts as a new vertex.
  for (int i = 0; i < 65536; ++i) face += " " + std::to_string(i / 256 + 1) + "/" + std::to_string(i % 256 + 1);
  EXPECT_EQ("", parse(many + face));
  EXPECT_EQ("it has more than 65536 different vertices", parse(many + face + " 1"));
}

}  // namespace
