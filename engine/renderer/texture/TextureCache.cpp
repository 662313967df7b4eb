/*
 * Keeps one texture for each full path or key and gives out plain pointers to them. A synchronous
 * load reads the file and stores the texture at once. An asynchronous one puts a request in a
 * queue and its path in the loader's; the loader thread decodes files to images, and deliver(),
 * scheduled on the main thread, turns them into textures. Images carry no name, so the two queues
 * must stay in step: each request with decodes set takes exactly one image, in the order of
 * asking.
 */
#include "engine/renderer/texture/TextureCache.h"

#include <condition_variable>
#include <mutex>
#include <system_error>
#include <thread>

#include "engine/director/Director.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

// Null when the file is missing or broken. The caller owns the one reference, which may change threads with it.
static Image* readImage(const std::string& fullPath) {
  auto* image = new Image;
  if (image->initWithImageFileAtFullPath(fullPath)) return image;
  image->release();
  return nullptr;
}

// Decodes files in the order of the requests. It knows paths and fresh images, nothing that the main thread uses.
class TextureCache::Loader {
 public:
  // Starting the thread may throw std::system_error, which addImageAsync catches.
  Loader() : thread([this] { run(); }) {}

  ~Loader() {
    {
      // Set under the lock, or the thread could test its condition just before and then sleep
      // through the notification.
      std::lock_guard lock(mutex);
      quits = true;
    }
    changed.notify_one();
    // A file that is being decoded is finished first and its image still joins the list; paths
    // that wait are dropped. After the join nobody else touches the images, so they can be
    // released without the lock.
    thread.join();
    for (Image* image : images)
      if (image) image->release();
  }

  void request(const std::string& fullPath) {
    {
      std::lock_guard lock(mutex);
      paths.push_back(fullPath);
    }
    changed.notify_one();
  }

  bool take(Image*& image) {  // false while the next one is not ready
    std::lock_guard lock(mutex);
    if (images.empty()) return false;
    // May be null, which is an answer too: true with null means that the file could not be read.
    image = images.front();
    images.pop_front();
    return true;
  }

 private:
  void run() {
    std::unique_lock lock(mutex);
    for (;;) {
      // The condition is tested before sleeping as well, so a request made while a file was being
      // decoded is not missed.
      changed.wait(lock, [this] { return quits || !paths.empty(); });
      if (quits) return;
      std::string path = std::move(paths.front());
      paths.pop_front();
      // Decoding is slow. Without the lock, request() and take() do not hold up the main thread
      // meanwhile.
      lock.unlock();
      Image* image = readImage(path);
      lock.lock();
      images.push_back(image);
    }
  }

  std::mutex mutex;  // guards the next three
  std::deque<std::string> paths;
  std::deque<Image*> images;  // null for a file that could not be read
  bool quits = false;
  std::condition_variable changed;
  std::thread thread;  // last: it uses the others from its start on
};

TextureCache::TextureCache() = default;
// Defined here, where Loader is complete; destroying the loader waits for its thread.
TextureCache::~TextureCache() = default;

std::string TextureCache::getDescription() const {
  return StringUtils::format("<TextureCache | Number of textures = %d>", int(textures.size()));
}

// ---- Loading ----

Texture2D* TextureCache::addImage(const std::string& path) {
  std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
  if (Texture2D* texture = textures.at(fullPath)) return texture;
  // Adopts the one reference that readImage hands over, so the image goes as soon as the texture
  // is made.
  auto image = RefPtr<Image>::adopt(fullPath.empty() ? nullptr : readImage(fullPath));
  Texture2D* texture = image ? store(image, fullPath) : nullptr;
  if (!texture) tellMistake("TextureCache: cannot load " + path);
  return texture;
}

Texture2D* TextureCache::addImage(Image* image, const std::string& key) {
  // A key that is taken wins: the stored texture is returned and the image is not looked at.
  if (Texture2D* texture = textures.at(key)) return texture;
  Texture2D* texture = store(image, key);
  if (!texture) tellMistake("TextureCache: no texture can be made of the image for " + key);
  return texture;
}

Texture2D* TextureCache::getWhiteTexture() {
  static const std::string key = "/cc_2x2_white_image";
  if (Texture2D* texture = textures.at(key)) return texture;
  // Two by two pixels of four bytes, all at their highest: white and opaque.
  unsigned char white[16];
  std::fill(std::begin(white), std::end(white), 0xFF);
  auto image = RefPtr<Image>::adopt(new Image);
  image->initWithRawData(white, sizeof white, 2, 2);
  return addImage(image, key);
}

Texture2D* TextureCache::store(Image* image, const std::string& key) {
  auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
  if (!texture->initWithImage(image)) return nullptr;
  // The map's reference keeps the texture once the local one ends. Callers get no reference of
  // their own, so whoever needs it beyond its removal must retain it.
  textures.insert(key, texture);
  return texture;
}

bool TextureCache::reloadTexture(const std::string& path) {
  std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
  Texture2D* texture = textures.at(fullPath);
  // Nothing is cached under this path, so this becomes an ordinary first load.
  if (!texture) return addImage(path) != nullptr;
  auto image = RefPtr<Image>::adopt(readImage(fullPath));
  // When the file cannot be read, the texture is not touched and keeps its pixels.
  if (image && texture->initWithImage(image)) return true;
  tellMistake("TextureCache: cannot reload " + path);
  return false;
}

// ---- Loading beside the game ----

void TextureCache::addImageAsync(const std::string& path, const Callback& callback) {
  std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
  // Held during the callback, which may remove it from the cache.
  if (RefPtr<Texture2D> texture = textures.at(fullPath)) {
    if (callback) callback(texture);
    return;
  }
  bool decodes = FileUtils::getInstance()->isAbsolutePath(fullPath);  // else it was not found
  // Of two waiting requests for the same file only the first decodes. The second comes up later in
  // the queue and by then finds the texture in the cache.
  for (const Request& earlier : requests) decodes &= earlier.fullPath != fullPath;
  if (decodes) {
    try {
      if (!loader) loader = std::make_unique<Loader>();
      loader->request(fullPath);
    } catch (const std::system_error&) {
      decodes = false;  // no thread to be had: the delivery loads the file itself
    }
  }
  requests.push_back({fullPath, callback, decodes, callingLine()});
  // Anew each time, in case somebody unscheduled everything.
  Director::getInstance()->getScheduler()->schedule(&TextureCache::deliver, this, 0, false);
}

// Handles only the request at the front. While its image is not ready, those behind it wait too,
// and the next frame tries again.
void TextureCache::deliver(float) {
  RefPtr<TextureCache> self(this);  // the callback may end the director
  if (requests.empty()) return;
  const OnBehalfOf script(requests.front().askedBy);
  Texture2D* texture = textures.at(requests.front().fullPath);
  if (requests.front().decodes) {
    Image* decoded;
    // Taken even if the texture has come into the cache by another way since; left in the loader,
    // the image would go to the next request.
    if (!loader->take(decoded)) return;
    auto image = RefPtr<Image>::adopt(decoded);
    if (!texture) texture = image ? store(image, requests.front().fullPath) : nullptr;
    if (!texture) tellMistake("TextureCache: cannot load " + requests.front().fullPath);
  } else if (!texture) {
    texture = addImage(requests.front().fullPath);  // not found, or removed again since another request brought it
  }
  // The request leaves the queue before its callback runs, since the callback may ask for more
  // images or clear the queue.
  Callback callback = std::move(requests.front().callback);
  requests.pop_front();
  // Also before the callback: if that calls addImageAsync, its new schedule must not be undone
  // here.
  if (requests.empty()) Director::getInstance()->getScheduler()->unschedule(&TextureCache::deliver, this);
  // The callback may remove the texture from the cache while it still uses it.
  RefPtr<Texture2D> kept(texture);
  if (callback) callback(texture);
}

void TextureCache::unbindImageAsync(const std::string& path) {
  std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
  // The request itself stays in the queue, because its image still has to be taken in its turn.
  for (Request& request : requests)
    if (request.fullPath == fullPath) request.callback = nullptr;
}

void TextureCache::unbindAllImageAsync() {
  for (Request& request : requests) request.callback = nullptr;
}

void TextureCache::waitForQuit() {
  // Loader and requests go together: a request left with decodes set would make deliver() use a
  // loader that is gone.
  loader.reset();
  requests.clear();
}

// ---- Looking up and removing ----

std::string TextureCache::storedKey(const std::string& key) const {
  return textures.contains(key) ? key : FileUtils::getInstance()->fullPathForFilename(key);
}

Texture2D* TextureCache::getTextureForKey(const std::string& key) const { return textures.at(storedKey(key)); }

void TextureCache::removeTexture(Texture2D* texture) {
  for (auto& [key, stored] : textures)
    if (stored == texture) {
      // Erases by a copy, since key lies in the very entry that is destroyed. The loop must end
      // here, as its iterator is no longer valid.
      textures.erase(std::string(key));
      return;
    }
}

void TextureCache::removeTextureForKey(const std::string& key) { textures.erase(storedKey(key)); }

void TextureCache::removeAllTextures() { textures.clear(); }

void TextureCache::removeUnusedTextures() {
  // Goes over the keys rather than the map, which changes on the way. A count of 1 is the map's
  // own reference.
  for (const std::string& key : textures.keys())
    if (textures.at(key)->getReferenceCount() == 1) textures.erase(key);
}

std::string TextureCache::getCachedTextureInfo() const {
  std::string text;
  unsigned total = 0;
  for (auto& [key, texture] : textures) {
    unsigned bits = texture->getBitsPerPixelForFormat();
    // In bits: 256 x 256 at 32 bits is 2097152, which makes 262144 bytes or 256 KB.
    unsigned size = unsigned(texture->getPixelsWide()) * unsigned(texture->getPixelsHigh()) * bits;
    total += size / 8;
    text += StringUtils::format(
        "\"%s\" rc=%lu id=%lu %lu x %lu @ %ld bpp => %lu KB\n", key.c_str(),
        static_cast<unsigned long>(texture->getReferenceCount()), static_cast<unsigned long>(texture->getName()),
        static_cast<unsigned long>(texture->getPixelsWide()), static_cast<unsigned long>(texture->getPixelsHigh()),
        long(bits), static_cast<unsigned long>(size / 8192));
  }
  return text + StringUtils::format("TextureCache dumpDebugInfo: %ld textures, for %lu KB (%.2f MB)\n",
                                    long(textures.size()), static_cast<unsigned long>(total / 1024), total / 1048576.0);
}

}  // namespace engine
