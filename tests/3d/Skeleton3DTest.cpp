#include "engine/3d/Skeleton3D.h"

#include "engine/3d/MeshSkin.h"
#include "engine/3d/files/records.h"
#include "tests/3d/ModelTest.h"

using namespace engine;

namespace {

class Skeleton3DTest : public EngineTest {
 protected:
  Mat4 blended() {
    skeleton->updateBoneMatrix();
    return root->getWorldMatrix();
  }
  RefPtr<Skeleton3D> skeleton =
      Skeleton3D::create({{"root", movedBy(1), {}, {{"left", movedBy(0, 2), {}, {}}, {"right", {}, {}, {}}}}});
  Bone3D* root = skeleton->getRootBone(0);
  const char tags[2] = {};
};

TEST_F(Skeleton3DTest, ChildrenStandBeforeTheirParentAndMoveWithIt) {
  EXPECT_EQ(2, skeleton->getBoneIndex(root));
  EXPECT_TRUE(!skeleton->getBoneByIndex(3) && !skeleton->getRootBone(1) && !skeleton->getBoneByName("Left"));
  EXPECT_AT(originOf(skeleton->getBoneByIndex(0)->getWorldMatrix()), 1, 2, 0);

  MeshSkin* skin = MeshSkin::create(skeleton, {"left", "root"}, {movedBy(-1, -2), movedBy(-1)});
  EXPECT_EQ(root, skin->findRootBone());
  const Vec3 twice(2, 2, 2);
  root->setBlendState(nullptr, nullptr, &twice, tags, 0.5f);  // alone, its weight does not count
  blended();
  blended();
  EXPECT_AT(originOf(skeleton->getBoneByName("left")->getWorldMatrix()), 0, 4, 0);
  EXPECT_EQ(Vec4(2, 0, 0, -2), skin->getMatrixPalette()[3]);
  EXPECT_EQ(nullptr, MeshSkin::create(skeleton, {"none"}, {}));
}

TEST_F(Skeleton3DTest, PostsAreBlendedByWeightAndRotationsTakeTheShortWay) {
  const Vec3 far(4, 0, 0), wrong(0, 9, 0);
  const Quaternion quarterTurn(0, 0, -0.7071068f, -0.7071068f);  // with the other sign than no turn has
  root->setBlendState(&wrong, nullptr, nullptr, tags, 5);
  root->setBlendState(&Vec3::ZERO, nullptr, nullptr, tags, 1);
  root->setBlendState(&far, nullptr, nullptr, tags + 1, 3);
  EXPECT_AT(originOf(blended()), 3, 0, 0);

  root->setBlendState(nullptr, nullptr, nullptr, tags, 1);
  root->setBlendState(nullptr, &quarterTurn, nullptr, tags + 1, 1);
  Vec3 right(1, 0, 0);
  blended().transformVector(&right);
  EXPECT_AT(right, 0.707f, 0.707f, 0);
}

TEST_F(Skeleton3DTest, PostsOfEarlierFramesThatNobodyTookUpAreDropped) {
  const Vec3 old(9, 0, 0), present(0, 3, 0);
  root->setBlendState(&old, nullptr, nullptr, tags, 1);
  frame();
  root->setBlendState(&present, nullptr, nullptr, tags + 1, 1);
  EXPECT_AT(originOf(blended()), 0, 3, 0);
}

}  // namespace
