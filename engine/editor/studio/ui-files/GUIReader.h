// Makes the widgets of a screen that the editor saved as a UI file, in JSON or in binary JSON:
//   ui::Widget* root = GUIReader::getInstance()->widgetFromJsonFile("ui/menu.json");
// Pictures are looked for beside the file, and its UI actions go to the ActionManagerEx. A file that is refused gives
// null, and a widget that can't be made is left out with its children; both are logged. Node files, whose binary form
// also ends in ".csb", are read by CSLoader.
#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/Singleton.h"
#include "engine/foundation/math/Geometry.h"

namespace engine::ui {
class Widget;
}

namespace studio {

class GUIReader : public engine::Ref, public engine::Singleton<GUIReader> {
 public:
  using ParseCallback =
      std::function<void(const std::string& className, engine::Ref* widget, const kit::json::Value& customProperty)>;

  static void destroyInstance() { Singleton::destroyInstance(); }  // forgets the property functions of custom classes
  ~GUIReader() override;

  // ---- Reading. Both set the file path to the file's folder ----
  engine::ui::Widget* widgetFromJsonFile(const std::string& fileName);    // null for a file that is refused
  engine::ui::Widget* widgetFromBinaryFile(const std::string& fileName);  // binary JSON, not flat buffers
  int getVersionInteger(const std::string& version) const;                // 1230 for "1.2.3.0"
  void setFilePath(const std::string& folder);                            // each file that is read sets it anew
  const std::string& getFilePath() const;

  // ---- The size that a file was made for: the window's if it names none, 0 x 0 if it was not read ----
  void storeFileDesignSize(const std::string& fileName, const engine::Size& size) { designSizes[fileName] = size; }
  engine::Size getFileDesignSize(const std::string& fileName) const;

  // ---- A game's own classes, which it registers in the ObjectFactory ----
  // One without a reader is read as the kind of widget that it derives from, and then its callback is called.
  void setParseCallback(const std::string& className, const ParseCallback& callback);
  ParseCallback getParseCallback(const std::string& className) const;

 private:
  engine::ui::Widget* widgetFromFile(const std::string& fileName, JsonFile::Encoding encoding);

  std::map<std::string, engine::Size> designSizes;
  std::map<std::string, ParseCallback> parseCallbacks;
};

}  // namespace studio
