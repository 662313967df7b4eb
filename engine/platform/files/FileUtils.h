// The engine's one way to files. A resource name becomes a full path by way of search paths, folders for resolutions
// and a dictionary of replaced names; what is still not found there may lie in the game's bundle, or last in the
// engine's own folder `resources`. Paths that write or remove must be absolute: build them on getWritablePath(). The
// loader thread may read files by absolute paths; all else belongs to the main thread.
#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/Data.h"
#include "engine/foundation/base/Value.h"

namespace engine {

class FileUtils {
 public:
  static FileUtils* getInstance();
  static void destroyInstance();
  virtual ~FileUtils();

  // ---- Where names are looked for: search paths outside, resolution folders inside ----
  void setSearchPaths(const std::vector<std::string>& paths);
  void addSearchPath(const std::string& path, bool front = false);
  void putFirstInSearch(const std::vector<std::string>& paths);  // each path of all is then there once
  const std::vector<std::string>& getSearchPaths() const { return searchPaths; }
  void setSearchResolutionsOrder(const std::vector<std::string>& orders);
  void addSearchResolutionsOrder(const std::string& order, bool front = false);
  const std::vector<std::string>& getSearchResolutionsOrder() const { return resolutionOrders; }
  void setSearchRootPath(const char* root);  // goes before relative search paths that are set from now on
  void setFilenameLookupDictionary(const ValueMap& names);
  void loadFilenameLookupDictionaryFromFile(const std::string& name);
  const ValueMap& getFilenameLookupDictionary() const { return lookupDictionary; }
  const std::unordered_map<std::string, std::string>& getFullPathCache() const { return fullPathCache; }
  void purgeCachedEntries() { fullPathCache.clear(); }

  // ---- From names to paths ----
  std::string fullPathForFilename(const std::string& name);  // the name itself when nothing is found
  std::string findFullPathOrEmpty(const std::string& name);
  std::string fullPathFromRelativeFile(const std::string& name, const std::string& relativeFile) const;
  bool isAbsolutePath(const std::string& path) const { return path.starts_with('/'); }
  bool isFileExist(const std::string& name);
  bool isDirectoryExist(const std::string& path);

  // ---- Reading: empty when there is no such file ----
  Data getDataFromFile(const std::string& name);
  std::string getStringFromFile(const std::string& name);  // up to the first 0 byte
  // From malloc, for the caller to free. The mode is that of fopen; files are only ever read, and as they are.
  unsigned char* getFileData(const std::string& name, const char* mode, std::ptrdiff_t* size);
  Data getFileDataFromZip(const std::string& archivePath, const std::string& entryName);
  std::int64_t getFileSize(const std::string& name);  // 0 for a name that is not found, -1 for an absolute one

  // ---- Property lists ----
  virtual ValueMap getValueMapFromFile(const std::string& name) = 0;
  virtual ValueMap getValueMapFromData(const char* bytes, int length) = 0;
  virtual ValueVector getValueVectorFromFile(const std::string& name) = 0;
  virtual bool writeToFile(const ValueMap& map, const std::string& fullPath) = 0;

  // ---- Folders and files of the device: absolute paths only, false when it did not work ----
  virtual std::string getWritablePath() const = 0;  // ends in "/"
  void setWritablePath(const char* path);
  bool createDirectory(const std::string& path);
  bool removeDirectory(const std::string& path);  // with all that is in it; expects a "/" at the end
  bool removeFile(const std::string& path);
  bool renameFile(const std::string& directory, const std::string& oldName, const std::string& newName);

  void setPopupNotify(bool notify);
  bool isPopupNotify() const;

 protected:
  FileUtils();

  virtual bool fileExistsAtFullPath(const std::string& path) const = 0;
  virtual std::string fullPathInDirectory(const std::string& directory, const std::string& file) const = 0;  // or empty

  std::string writablePath;  // empty: the device's documents folder

 private:
  std::string asSearchPath(const std::string& path) const;
  std::string resolveLookupName(const std::string& name) const;
  std::string pathInSearchEntry(const std::string& name, const std::string& order, const std::string& path) const;

  ValueMap lookupDictionary;
  std::vector<std::string> resolutionOrders;  // each empty, or with a "/" at its end; so are the search paths
  std::vector<std::string> searchPaths;
  std::string defaultResourceRoot;
  std::unordered_map<std::string, std::string> fullPathCache;  // by the name that was asked for
};

}  // namespace engine
