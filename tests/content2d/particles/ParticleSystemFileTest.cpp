// Particle effects from property lists.
#include <filesystem>
#include <fstream>

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "tests/renderer/image/samples.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class ParticleSystemFileTest : public EngineTest {
 protected:
  ParticleSystemFileTest() {
    std::filesystem::create_directories(folder / "effects");
    FileUtils::getInstance()->addSearchPath(folder.string());
  }
  ~ParticleSystemFileTest() override { std::filesystem::remove_all(folder); }

  static samples::Bytes picture(int side) {
    return samples::png({side, side, 8, samples::RGBA, samples::Bytes(std::size_t(side * side * 4), 255)});
  }
  static std::string base64(const samples::Bytes& bytes) {
    const char* digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
      unsigned group = 0;
      for (std::size_t k = i; k < i + 3; ++k) group = group << 8 | (k < bytes.size() ? bytes[k] : 0u);
      for (int shift : {18, 12, 6, 0}) text += digits[group >> shift & 63];
      for (std::size_t missing = i + 3; missing > bytes.size(); --missing)
        text[text.size() + bytes.size() - missing] = '=';
    }
    return text;
  }
  void write(const std::string& name, const samples::Bytes& bytes) {
    std::ofstream(folder / name, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
  }
  void writeEffect(const std::string& name, const std::string& keys) {
    std::ofstream(folder / name) << "<?xml version=\"1.0\"?><plist version=\"1.0\"><dict><key>maxParticles</key>"
                                    "<integer>5</integer>"
                                 << keys << "</dict></plist>";
  }
  static std::string text(const std::string& key, const std::string& value) {
    return "<key>" + key + "</key><string>" + value + "</string>";
  }

  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("particles" + std::to_string(getpid()));
};

TEST_F(ParticleSystemFileTest, EveryKeyReachesItsSetting) {
  ValueMap radius = {{"maxParticles", Value(20)},
                     {"emitterType", Value("1")},
                     {"maxRadius", Value(12.7)},
                     {"minRadius", Value(3)},
                     {"rotatePerSecond", Value(90.5)},
                     {"particleLifespan", Value(4)},
                     {"sourcePositionx", Value(100)},
                     {"sourcePositiony", Value(50)},
                     {"startColorAlpha", Value(0.5)},
                     {"finishColorVarianceGreen", Value(0.25)},
                     {"blendFuncSource", Value(770)},
                     {"blendFuncDestination", Value(1)},
                     {"speed", Value(9)}};
  auto* circling = ParticleSystemQuad::create(radius);
  ASSERT_NE(nullptr, circling);
  EXPECT_EQ(ParticleSystem::Mode::RADIUS, circling->getEmitterMode());
  EXPECT_FLOAT_EQ(12.7f, circling->getStartRadius());
  EXPECT_FLOAT_EQ(5, circling->getEmissionRate());
  EXPECT_EQ(Vec2(100, 50), circling->getPosition());
  EXPECT_EQ(Vec2(), circling->getSourcePosition());
  EXPECT_FLOAT_EQ(0.5f, circling->getStartColor().a);
  EXPECT_FLOAT_EQ(0.25f, circling->getEndColorVar().g);
  EXPECT_TRUE(circling->isBlendAdditive());
  EXPECT_FLOAT_EQ(0, circling->getSpeed()) << "a value of the other mode";

  radius["configName"] = "named";
  EXPECT_FLOAT_EQ(12, ParticleSystemQuad::create(radius)->getStartRadius()) << "such editors mean whole numbers";
  radius["emitterType"] = 2;
  EXPECT_EQ(nullptr, ParticleSystemQuad::create(radius));

  auto* empty = ParticleSystemQuad::create("missing.plist");
  ASSERT_NE(nullptr, empty);
  scene->addChild(empty);
  frame();
  EXPECT_EQ(0, empty->getParticleCount());
}

TEST_F(ParticleSystemFileTest, TheTextureIsLookedForBesideTheFile) {
  write("effects/dot.png", picture(4));
  struct Case {
    const char *effect, *texture;
    int side;  // 0: no texture
  };
  for (const Case& c : {Case{"effects/a.plist", "dot.png", 4}, Case{"effects/a.plist", "elsewhere/dot.png", 4},
                        Case{"b.plist", "effects/dot.png", 4}, Case{"b.plist", "dot.png", 0}}) {
    writeEffect(c.effect, text("textureFileName", c.texture));
    auto* system = ParticleSystemQuad::create(c.effect);
    ASSERT_NE(nullptr, system);
    EXPECT_EQ(c.side, system->getTexture() ? system->getTexture()->getPixelsWide() : 0) << c.effect << c.texture;
  }
}

TEST_F(ParticleSystemFileTest, EmbeddedTexturesWithoutANameAreTheirOwn) {
  for (int side : {2, 6}) {
    std::string name = "embedded" + std::to_string(side) + ".plist";
    writeEffect(name, text("textureImageData", base64(samples::gzip(picture(side)))));
    auto* system = ParticleSystemQuad::create(name);
    ASSERT_NE(nullptr, system);
    ASSERT_NE(nullptr, system->getTexture());
    EXPECT_EQ(side, system->getTexture()->getPixelsWide());
  }
  writeEffect("broken.plist", text("textureImageData", base64({1, 2, 3, 4, 5, 6, 7})));
  EXPECT_EQ(nullptr, ParticleSystemQuad::create("broken.plist"));
}
