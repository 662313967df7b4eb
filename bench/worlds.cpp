// What a frame with a large tile map, or with many particles, costs, offscreen:
//   scripts/build release worlds && build/release/worlds [columns and rows] [frames]
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "bench/bench.h"
#include "engine/content2d/fastmap/TMXTiledMap.h"
#include "engine/content2d/particles/ParticleBatchNode.h"
#include "engine/content2d/particles/ParticlePresets.h"
#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

using namespace engine;

namespace {

std::string mapText(int side) {
  const std::string size = " width='" + std::to_string(side) + "' height='" + std::to_string(side) + "'>";
  std::string text = "<map orientation='orthogonal' tilewidth='32' tileheight='32'" + size +
                     "<tileset firstgid='1' tilewidth='32' tileheight='32'><image source='bench-tiles.png'/></tileset>"
                     "<layer name='ground'" +
                     size + "<data>";
  for (int i = 0; i < side * side; ++i) text += i % 3 ? "<tile gid='1'/>" : "<tile gid='2'/>";
  return text + "</data></layer></map>";
}

template <class Move>
void measure(BenchEngine& bench, const char* name, Node* node, int frames, Move move) {
  bench.scene->addChild(node);
  bench.frame();
  const double start = milliseconds(CLOCK_MONOTONIC), before = milliseconds(CLOCK_THREAD_CPUTIME_ID);
  for (int i = 0; i < frames; ++i) {
    move(i);
    bench.frame();
  }
  std::printf("%-34s %td draw calls, %.2f ms a frame, %.2f on the engine's own thread\n", name,
              bench.director->getRenderer()->getBatchCount(), (milliseconds(CLOCK_MONOTONIC) - start) / frames,
              (milliseconds(CLOCK_THREAD_CPUTIME_ID) - before) / frames);
  node->removeFromParent();
}

template <class Map>
void measureMap(BenchEngine& bench, const std::string& kind, int side, int frames) {
  const double before = milliseconds(CLOCK_THREAD_CPUTIME_ID);
  auto* map = Map::createWithXML(mapText(side), "");
  std::printf("%s of %d x %d tiles: loaded in %.0f ms\n", kind.c_str(), side, side,
              milliseconds(CLOCK_THREAD_CPUTIME_ID) - before);
  RefPtr<Node> kept = map;
  const float end = float(side) * 32 - 960;
  measure(bench, "  at rest", map, frames, [](int) {});
  measure(bench, "  scrolling", map, frames, [&](int i) { map->setPosition(std::fmod(float(i) * -7, end), -100); });
  map->setScale(640 / (float(side) * 32));
  measure(bench, "  all of it, moving", map, frames, [&](int i) { map->setPosition(float(i % 100), 0); });
}

}  // namespace

int main(int count, char** arguments) {
  const int side = count > 1 ? std::atoi(arguments[1]) : 150, frames = count > 2 ? std::atoi(arguments[2]) : 300;
  BenchEngine bench;
  bench.start();

  // The maps find their tiles in the cache.
  const std::vector<Color4B> tiles(64 * 32, Color4B::GREEN);
  auto image = RefPtr<Image>::adopt(new Image);
  image->initWithRawData(&tiles[0].r, 64 * 32 * 4, 64, 32);
  bench.director->getTextureCache()->addImage(image, "bench-tiles.png");
  measureMap<TMXTiledMap>(bench, "map", side, frames);
  measureMap<experimental::TMXTiledMap>(bench, "fast map", side, frames);

  auto* batch = ParticleBatchNode::createWithTexture(ParticleFire::create()->getTexture(), 10000);
  auto* loose = Node::create();
  RefPtr<Node> kept = loose;
  for (Node* parent : {static_cast<Node*>(batch), loose})
    for (int i = 0; i < 20; ++i) {
      auto* fire = ParticleFire::createWithTotalParticles(500);
      fire->setPosition(float(i) * 45, 100);
      while (fire->addParticle()) continue;
      parent->addChild(fire);
    }
  measure(bench, "20 fires of 500, in a batch", batch, frames, [](int) {});
  measure(bench, "20 fires of 500, by themselves", loose, frames, [](int) {});
}
