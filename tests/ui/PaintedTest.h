// For tests of what shows pictures. They are made in memory, and known to the texture cache by names such as "/red".
#pragma once
#include <functional>

#include "engine/director/Director.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/ScriptTest.h"

class PaintedTest : public ScriptTest {
 protected:
  using Color4B = engine::Color4B;

  PaintedTest() {
    paint("/red", 50, 20, [](int, int) { return Color4B::RED; });
    paint("/green", 50, 20, [](int, int) { return Color4B::GREEN; });
    paint("/blue", 50, 20, [](int, int) { return Color4B::BLUE; });
    paint("/white", 20, 10, [](int, int) { return Color4B::WHITE; });
    paint("/halves", 200, 20, [](int x, int) { return x < 100 ? Color4B::RED : Color4B::GREEN; });
    paint("/nine", 30, 30, [](int x, int y) { return ninth(x / 10, y / 10); });
  }

  // Of "/nine": columns from the left, rows from the top.
  static Color4B ninth(int column, int row) { return Color4B(50 + 100 * column, 50 + 100 * row, 0, 255); }

  engine::Texture2D* paint(const std::string& name, int width, int height,
                           const std::function<Color4B(int x, int y)>& color) {
    std::vector<Color4B> pixels;
    for (int y = 0; y < height; y++)
      for (int x = 0; x < width; x++) pixels.push_back(color(x, y));
    auto image = engine::RefPtr<engine::Image>::adopt(new engine::Image);
    image->initWithRawData(reinterpret_cast<unsigned char*>(pixels.data()), std::ssize(pixels) * 4, width, height);
    engine::Texture2D* texture = director->getTextureCache()->addImage(image, name);
    texture->setAliasTexParameters();
    return texture;
  }

  // With its lower left corner at (100, 100).
  template <class T>
  T* show(T* node) {
    node->setAnchorPoint({0, 0});
    node->setPosition(engine::Vec2(100, 100));
    scene->addChild(node);
    frame();
    return node;
  }
};
