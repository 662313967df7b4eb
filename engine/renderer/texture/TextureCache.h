// The director's one store of textures, by the full path of their file or by any key. addImage loads at once;
// addImageAsync decodes on a loader thread and delivers one texture a frame. Main thread only.
#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Ref.h"

namespace engine {

class Image;
class Texture2D;

class TextureCache : public Ref {
 public:
  using Callback = std::function<void(Texture2D*)>;  // null when the file could not be loaded

  TextureCache();
  ~TextureCache() override;
  virtual std::string getDescription() const;

  // ---- Loading: null for a missing or broken file ----
  Texture2D* addImage(const std::string& path);
  Texture2D* addImage(Image* image, const std::string& key);
  bool reloadTexture(const std::string& path);  // the same texture object gets the file's new pixels
  Texture2D* getWhiteTexture();                 // what is drawn with where there is no texture

  // ---- Loading beside the game ----
  // Calls back within this call when the texture is there already, else in a later frame.
  virtual void addImageAsync(const std::string& path, const Callback& callback);
  // The file goes on loading, but nobody is called: for those who asked and end before the answer.
  virtual void unbindImageAsync(const std::string& path);
  virtual void unbindAllImageAsync();
  void waitForQuit();  // ends the loader thread; what has not been delivered is dropped

  // ---- Looking up and removing: a key is taken as it stands, then as a path ----
  Texture2D* getTextureForKey(const std::string& key) const;
  void removeTexture(Texture2D* texture);
  void removeTextureForKey(const std::string& key);
  void removeAllTextures();
  void removeUnusedTextures();  // those that only the cache holds
  std::string getCachedTextureInfo() const;

 private:
  class Loader;
  struct Request {
    std::string fullPath;
    Callback callback;
    bool decodes;         // in the loader; false when there is no file or an earlier request brings it
    std::string askedBy;  // the line of the script
  };
  void deliver(float);  // the first finished request, once a frame
  Texture2D* store(Image* image, const std::string& key);
  std::string storedKey(const std::string& key) const;  // empty when absent

  Map<std::string, Texture2D*> textures;
  std::deque<Request> requests;    // in the order of their delivery; the loader knows only paths
  std::unique_ptr<Loader> loader;  // null while nothing was ever loaded beside the game
};

}  // namespace engine
