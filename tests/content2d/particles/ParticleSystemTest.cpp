/*
 * Checks how particles are born, move, age and get drawn. Most tests make a Watched with system(),
 * set its values, add a particle by hand, step the time once and read the places that the base
 * class passed to the drawing step. Values have to be set before addParticle, because a particle
 * takes its own from them at birth. The later tests use the engine's real nodes and look at
 * pixels, textures and the numbers of the presets.
 */
#include "engine/content2d/particles/ParticleSystem.h"

#include <cstdlib>

#include "engine/content2d/particles/ParticlePresets.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class Watched : public ParticleSystem {  // notes where its particles would be drawn
 public:
  std::vector<Vec2> places;
  std::vector<Particle> drawn;
  // The lists are emptied before the base class fills them, so they hold the particles of the
  // latest step and nothing older.
  void update(float delta) override {
    places.clear();
    drawn.clear();
    ParticleSystem::update(delta);
  }
  void updateQuadWithParticle(const Particle& particle, const Vec2& place) override {
    places.push_back(place);
    drawn.push_back(particle);
  }
};

void expectNear(const Vec2& expected, const Vec2& actual, const char* what) {
  EXPECT_NEAR(expected.x, actual.x, 0.01) << what;
  EXPECT_NEAR(expected.y, actual.y, 0.01) << what;
}

}  // namespace

class ParticleSystemTest : public EngineTest {
 protected:
  // A rate of 0 leaves addParticle as the way to get a particle, and a duration of -1 lets the
  // emission go on without end.
  Watched* system(int count, float life, float rate, float duration = -1) {
    auto* made = make<Watched, &ParticleSystem::initWithTotalParticles>(count);
    made->setLife(life);
    made->setEmissionRate(rate);
    made->setDuration(duration);
    scene->addChild(made);
    return made;
  }
  static RefPtr<Texture2D> texture(const Color4B& color) {
    std::vector<Color4B> pixels(8 * 8, color);
    auto made = RefPtr<Texture2D>::adopt(new Texture2D);
    made->initWithData(pixels.data(), 8 * 8 * 4, PixelFormat::RGBA8888, 8, 8);
    return made;
  }
};

TEST_F(ParticleSystemTest, EmitsByTimeUpToItsTotalAndSavesNothingUpWhileFull) {
  Watched* steady = system(10, 1.05f, 10);
  steady->update(0.35f);
  EXPECT_EQ(3, steady->getParticleCount());
  steady->update(5);  // the old ones end in this very step
  EXPECT_EQ(0, steady->getParticleCount());
  // At 10 a second, 0.01 s is worth a tenth of a particle, so the ten that appear come from time
  // the 5 s step left over, cut at the total.
  steady->update(0.01f);
  EXPECT_EQ(10, steady->getParticleCount()) << "what was left of the long step";

  Watched* burst = system(100, 10, 1000, 0.1f);
  // 0.15 s at 1000 a second would make 150 particles, but the total stops them at 100. The step
  // also passes the duration of 0.1 s, which ends the emission.
  burst->update(0.15f);
  EXPECT_FALSE(burst->isActive());
  EXPECT_TRUE(burst->isFull());
  EXPECT_FALSE(burst->addParticle());
  burst->resetSystem();
  EXPECT_TRUE(burst->isActive());
  burst->stopSystem();
  burst->updateWithNoTime();
  EXPECT_EQ(0, burst->getParticleCount());
}

TEST_F(ParticleSystemTest, EachValueDrawsOneRandomNumberInAFixedOrder) {
  Watched* one = system(1, 100, 1);
  one->setLifeVar(10);
  one->setPosVar({100, 100});
  one->setStartSize(50);
  one->setStartSizeVar(20);
  one->setEndSize(-1);
  one->setAngleVar(180);
  one->setSpeed(100);
  one->setSpeedVar(50);
  // The seed is used twice: first to note the numbers, spread over -1 to 1, then to let the
  // particle draw the same ones. They go to life (0), place (1, 2), colours (3 to 10), start size
  // (11), spins (12, 13), angle (14) and speed (15). One more draw in the engine, or another
  // order, shifts those behind it.
  std::srand(5);
  float r[17];
  for (float& value : r) value = 2 * (float(std::rand()) / 2147483648.f) - 1;
  std::srand(5);
  one->addParticle();
  one->updateWithNoTime();
  ASSERT_EQ(1u, one->drawn.size());
  const Particle& p = one->drawn[0];
  EXPECT_FLOAT_EQ(100 + 10 * r[0], p.timeToLive);
  EXPECT_FLOAT_EQ(100 * r[1], p.pos.x);
  EXPECT_FLOAT_EQ(100 * r[2], p.pos.y);
  EXPECT_FLOAT_EQ(50 + 20 * r[11], p.size) << "after the eight parts of the colours";
  EXPECT_FLOAT_EQ(0, p.deltaSize);
  EXPECT_NEAR(100 + 50 * r[15], p.dir.length(), 0.001) << "after two spins and the angle, and none for the end size";
}

TEST_F(ParticleSystemTest, ParticlesFollowTheirMode) {
  struct Case {
    const char* name;
    ParticleSettings settings;
    Vec2 afterOneSecond;
  };
  using S = ParticleSettings;
  // A step changes the speed first and the place after it, so gravity -20 leads to -20 after 1 s
  // and not to -10. In the radius mode angle 0 lies left of the source: a quarter turn at radius
  // 10 goes from (-10, 0) to (0, -10), and a radius shrinking from 40 to 0 in 2 s is 20 halfway.
  for (const Case& c : {
           Case{"speed and angle", S{.angle = {90, 0}, .speed = {10, 0}}, {0, 10}},
           Case{"gravity", S{.gravity = {0, -20}}, {0, -20}},
           Case{"circling",
                S{.mode = S::Mode::RADIUS, .startRadius = {10, 0}, .endRadius = {-1, 0}, .rotatePerSecond = {90, 0}},
                {0, -10}},
           Case{"closing in", S{.mode = S::Mode::RADIUS, .startRadius = {40, 0}, .endRadius = {0, 0}}, {-20, 0}},
       }) {
    Watched* one = system(1, 2, 0);
    one->setSettings(c.settings);
    // The settings bring a life of their own, so this has to come after them.
    one->setLife(2);
    one->addParticle();
    one->update(1);
    ASSERT_EQ(1u, one->places.size()) << c.name;
    expectNear(c.afterOneSecond, one->places[0], c.name);
  }
  // Seen from the node's origin, outwards is +x here and around is +y, so the speed after 1 s is
  // (-10, 5), and the particle has moved by as much.
  Watched* pulled = system(1, 10, 0);
  pulled->setSourcePosition({100, 0});
  pulled->setRadialAccel(-10);
  pulled->setTangentialAccel(5);
  pulled->addParticle();
  pulled->update(1);
  expectNear({90, 5}, pulled->places[0], "inwards and around");

  Watched* arrow = system(1, 10, 0);
  arrow->setAngle(90);
  arrow->setSpeed(1);
  arrow->setRotationIsDir(true);
  arrow->addParticle();
  arrow->updateWithNoTime();
  EXPECT_NEAR(-90, arrow->drawn[0].rotation, 0.001);
}

TEST_F(ParticleSystemTest, ThePositionTypeTellsWhoMovesAlong) {
  using Type = ParticleSystem::PositionType;
  struct Case {
    const char* name;
    Type type;
    Vec2 place;  // in the node, after the node moved by (10, 0) and its parent by (0, 7)
  };
  // The particle is born at the world's origin. A free one stays there, which the node, now at
  // (10, 7) with scale 2, sees at (-10, -7) / 2 = (-5, -3.5). A relative one follows the parent
  // but not the node's own 10, and that distance is not divided by the scale. A grouped one
  // follows both.
  for (const Case& c : {Case{"free", Type::FREE, {-5, -3.5f}}, Case{"relative", Type::RELATIVE, {-10, 0}},
                        Case{"grouped", Type::GROUPED, {0, 0}}}) {
    Watched* one = system(1, 10, 0);
    Node* parent = Node::create();
    scene->addChild(parent);
    RefPtr<Node> hold = one;
    parent->addChild(one);
    one->setScale(2);
    one->setPositionType(c.type);
    one->addParticle();
    one->setPosition(10, 0);
    parent->setPosition(0, 7);
    one->updateWithNoTime();
    expectNear(c.place, one->places[0], c.name);
  }
}

TEST_F(ParticleSystemTest, TheNodeLeavesWithItsLastParticleWhenAsked) {
  Watched* burst = system(5, 0.5f, 100, 0.1f);
  RefPtr<Node> kept = burst;
  burst->setAutoRemoveOnFinish(true);
  // The first frame fills the total of 5 and passes the duration of 0.1 s. With a life of 0.5 s
  // the particles still live after 0.4 s and are gone after 0.6 s, and the node with them.
  frame(0.2);
  frame(0.2);
  EXPECT_EQ(scene, burst->getParent());
  frame(0.2);
  EXPECT_EQ(nullptr, burst->getParent());
  frame();
}

TEST_F(ParticleSystemTest, ParticlesAreColouredTurnedSquaresInOneCall) {
  auto* quads = ParticleSystemQuad::createWithTotalParticles(3);
  quads->setPosition(200, 100);
  quads->setLife(10);
  quads->setStartSize(40);
  quads->setEndSize(-1);
  quads->setPositionType(ParticleSystem::PositionType::GROUPED);
  quads->setStartColor({1, 0, 0, 1});
  quads->setEndColor({1, 0, 0, 1});
  scene->addChild(quads);
  quads->addParticle();
  frame();
  EXPECT_EQ(0, director->getRenderer()->getBatchCount()) << "without a texture there is nothing to draw";
  quads->setTexture(nullptr);

  quads->setTexture(texture(Color4B::WHITE));
  quads->setSourcePosition({100, 0});
  quads->setStartSpin(45);
  quads->setEndSpin(45);
  quads->addParticle();
  frame();
  EXPECT_EQ(1, director->getRenderer()->getBatchCount());
  // The unturned square reaches 20 to each side of (200, 100), so (218, 118) is inside. The one
  // turned by 45 degrees around (300, 100) reaches 20 * 1.414 = 28.3 along the axes: (326, 100) is
  // inside, (318, 118) is not.
  EXPECT_COLOR(Color4B::RED, pixel(218, 118));
  EXPECT_COLOR(Color4B::BLACK, pixel(318, 118)) << "the turned one has its corners elsewhere";
  EXPECT_COLOR(Color4B::RED, pixel(326, 100));

  // The rate follows the total: 1 particle in a life of 10 s is 0.1 a second.
  quads->setTotalParticles(1);
  EXPECT_FLOAT_EQ(0.1f, quads->getEmissionRate());
  frame();
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(200, 100));
}

TEST_F(ParticleSystemTest, PremultipliedColoursAreDrawnAsTheyAre) {
  auto* quads = ParticleFire::createWithTotalParticles(1);
  EXPECT_TRUE(quads->isOpacityModifyRGB());
  EXPECT_TRUE(quads->isBlendAdditive());
  quads->setBlendAdditive(false);
  ParticleSettings still;
  still.life = {10, 0};
  still.startSize = {200, 0};
  still.endSize = {-1, 0};
  still.startColor = still.endColor = {1, 0.5f, 0, 0.5f};
  quads->setSettings(still);
  quads->setPosition(200, 100);
  scene->addChild(quads);
  quads->addParticle();
  frame();
  // In the middle the default texture is opaque, so what shows is the colour times its alpha.
  EXPECT_TRUE(isColor(Color4B(127, 63, 0, 255), pixel(197, 103), 6));

  EXPECT_FALSE(ParticleSun::create()->isOpacityModifyRGB());
}

TEST_F(ParticleSystemTest, PresetsFitTheWindowAndTheirCount) {
  struct Case {
    const char* name;
    ParticleSystem* system;
    int total;
    float rate;
    Vec2 position;
  };
  // The window is 480 x 320, so the snow starts 10 above its upper edge. The rates let the whole
  // count be born within 3, 4 and 5 s, and for the explosion within a tenth of a second.
  for (const Case& c : {
           Case{"fire", ParticleFire::create(), 250, 250 / 3.f, {240, 60}},
           Case{"galaxy", ParticleGalaxy::createWithTotalParticles(100), 100, 25, {240, 160}},
           Case{"explosion", ParticleExplosion::createWithTotalParticles(100), 100, 1000, {240, 160}},
           Case{"snow", ParticleSnow::createWithTotalParticles(50), 50, 10, {240, 330}},
       }) {
    EXPECT_EQ(c.total, c.system->getTotalParticles()) << c.name;
    EXPECT_FLOAT_EQ(c.rate, c.system->getEmissionRate()) << c.name;
    EXPECT_EQ(c.position, c.system->getPosition()) << c.name;
  }
  EXPECT_EQ(ParticleRain::create()->getTexture(), ParticleSmoke::create()->getTexture());
  EXPECT_EQ(nullptr, ParticleRain::createWithTotalParticles(-1));
}
