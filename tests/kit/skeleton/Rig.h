// Skeletons from texts, without the engine. JSON is written with ' in place of ". Every page has 100 x 200 pixels.
//   Skeleton& skeleton = make("'bones':[{'name':'root'}]");
#pragma once
#include <gtest/gtest.h>

#include "kit/skeleton/Skeleton.h"

// Loads a skeleton from the strings json and atlas through a Host that keeps files and textures in
// memory. make() writes the JSON, loads it and builds the figure, which is already posed;
// references into the figure hold until the next make().
class Rig : public testing::Test {
 protected:
  using Text = const std::string&;
  using Points = std::vector<kit::skeleton::Point>;

  kit::skeleton::Loaded loadFiles(float scale = 1) {
    const auto createTexture = [this](Text path) -> kit::skeleton::Host::Page {
      // A path that does not begin with art/page gives an empty Page, which counts as unreadable.
      // Otherwise the texture is its own path, so a test can see which page a region got.
      if (!path.starts_with("art/page")) return {};
      ++textures;
      return {new std::string(path), 100, 200};
    };
    const auto disposeTexture = [this](void* texture) {
      --textures;
      delete static_cast<std::string*>(texture);
    };
    const auto readFile = [this](Text path) { return path == "art/a.atlas" ? atlas : json; };
    return kit::skeleton::load("art/a.json", "art/a.atlas", scale, {readFile, createTexture, disposeTexture});
  }
  void write(Text members) {
    json = "{" + members + "}";
    std::ranges::replace(json, '\'', '"');
  }
  kit::skeleton::Skeleton& make(Text members, float scale = 1) {
    write(members);
    kit::skeleton::Loaded loaded = loadFiles(scale);
    if (!loaded.data) throw std::runtime_error(loaded.failure);
    data = std::move(loaded.data);
    return figure.emplace(*data);
  }

  // Nothing is reset first, so successive calls build on one another.
  void apply(Text animation, float time, float weight = 1) {
    data->findAnimation(animation)->apply(*figure, time, weight, false);
    figure->pose();
  }
  Points vertices(int slot) const {
    // mostVertices is room enough for each attachment; the returned range tells how much of it was
    // used.
    Points room(data->mostVertices);
    room.resize(figure->computeVertices(figure->slots[slot], room).size());
    return room;
  }
  // Lists of different lengths are not near; a failure prints the actual points.
  static testing::AssertionResult near(const Points& expected, const Points& actual) {
    if (std::ranges::equal(expected, actual, [](auto a, auto b) { return std::hypot(a.x - b.x, a.y - b.y) < 2e-3; }))
      return testing::AssertionSuccess();
    auto failure = testing::AssertionFailure();
    for (auto [x, y] : actual) failure << "(" << x << ", " << y << ") ";
    return failure;
  }

  std::string json, atlas = "page.png\nformat: RGBA8888\na\n xy: 0, 0\n size: 10, 10\n";
  // Stands ahead of data, whose destruction ends in disposeTexture and counts this down.
  int textures = 0;  // that are held
  // Stands ahead of figure, which points into it and has to be destroyed first.
  std::unique_ptr<const kit::skeleton::SkeletonData> data;
  std::optional<kit::skeleton::Skeleton> figure;
};
