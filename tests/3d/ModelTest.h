// Tests with model files. "arm.c3t" faces the camera: a red upper arm from x = 0 to 100 on the bone "shoulder", and a
// green hand from there to 140 on the bone "hand", both 40 high. Other files are written by the tests themselves.
#pragma once
#include <filesystem>
#include <fstream>

#include "engine/3d/AttachNode.h"
#include "engine/3d/Mesh.h"
#include "engine/3d/Sprite3D.h"
#include "engine/director/Director.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/ScriptTest.h"

inline testing::AssertionResult isNear(const engine::Vec3& expected, const engine::Vec3& actual) {
  if ((expected - actual).length() < 0.01f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "it is " << actual.x << ", " << actual.y << ", " << actual.z;
}
#define EXPECT_AT(actual, ...) EXPECT_TRUE(isNear({__VA_ARGS__}, actual))

inline engine::Vec3 originOf(const engine::Mat4& transform) {
  return {transform.m[12], transform.m[13], transform.m[14]};
}

inline engine::Mat4 movedBy(float x, float y = 0, float z = 0) {
  engine::Mat4 transform;
  transform.translate(x, y, z);
  return transform;
}

class ModelTest : public ScriptTest {
 protected:
  ModelTest() {
    std::filesystem::create_directories(folder);
    std::filesystem::copy(TEST_DATA "/3d", folder);
    engine::FileUtils::getInstance()->addSearchPath(folder, true);
  }
  ~ModelTest() override { std::filesystem::remove_all(folder); }

  std::string write(const std::string& name, std::string_view content) {  // answers the full path
    std::ofstream(folder + name, std::ios::binary) << content;
    return folder + name;
  }
  std::string armWith(const std::string& part, const std::string& replacement) {  // the text of that file, changed
    std::string text = engine::FileUtils::getInstance()->getStringFromFile("arm.c3t");
    const std::size_t place = text.find(part);
    EXPECT_NE(std::string::npos, place) << part;
    return place == std::string::npos ? text : text.replace(place, part.size(), replacement);
  }
  engine::Sprite3D* show(const std::string& model = "arm.c3t", float x = 100, float y = 160) {
    engine::Sprite3D* sprite = engine::Sprite3D::create(model);
    sprite->setPosition(x, y);
    scene->addChild(sprite);
    return sprite;
  }

  const std::string folder = engine::FileUtils::getInstance()->getWritablePath() + "models/";
};
