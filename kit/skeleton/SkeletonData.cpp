#include "kit/skeleton/SkeletonData.h"

#include <cstdlib>

#include "kit/skeleton/Reader.h"

namespace kit::skeleton {

namespace {

template <class Map, class Key>
const typename Map::mapped_type* findIn(const Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : &found->second;
}

std::string readFile(const std::string& path, const Host& host) {
  std::string text = host.readFile(path);
  if (text.empty()) throw Refusal{"it cannot be read"};
  return text;
}

void checkGeneration(const Field& root) {
  const std::string version(root["skeleton"]["spine"].text(""));
  if (std::strtol(version.c_str(), nullptr, 10) >= 3 || root["skins"].isList()) throw laterGeneration(version);
}

}  // namespace

const Attachment* Skin::find(int key) const { return findIn(attachments, key); }
const Skin* SkeletonData::findSkin(std::string_view name) const { return findIn(skins, name); }
const Animation* SkeletonData::findAnimation(std::string_view name) const { return findIn(animations, name); }

Loaded load(const std::string& skeletonFile, const std::string& atlasFile, float scale, const Host& host) {
  std::string file = skeletonFile;  // that a refusal is about
  try {
    // The skeleton comes first: of a later generation it can tell the version, which the atlas cannot.
    json::Document document;
    if (const auto error = json::parse(readFile(file, host), document)) throw Refusal{"it is no JSON: " + *error};
    const Field root(document);
    checkGeneration(root);

    file = atlasFile;
    const Atlas atlas(readFile(file, host));
    auto data = std::make_unique<SkeletonData>();
    std::vector<Host::Page> pages;
    for (const std::string& picture : atlas.pages) {
      const Host::Page page = host.createTexture(atlasFile.substr(0, atlasFile.rfind('/') + 1) + picture);
      if (page.texture) data->textures.emplace_back(page.texture, host.disposeTexture);
      if (!page.texture || page.width <= 0 || page.height <= 0)
        throw Refusal{"its page " + quoted(picture) + " cannot be read"};
      pages.push_back(page);
    }

    file = skeletonFile;
    Reader(*data, atlas, pages, scale).read(root);
    return {std::move(data), {}};
  } catch (const Refusal& refusal) {
    std::string line = file + ": " + refusal.reason;
    std::ranges::replace_if(
        line, [](unsigned char letter) { return letter < ' '; }, '?');  // names in a file may hold anything
    return {nullptr, line};
  }
}

}  // namespace kit::skeleton
