/*
 * Reads a UI file into a tree of widgets and hands its animations to the ActionManagerEx. Both
 * public readers go through widgetFromFile, which sets the folder, opens the file, chooses a
 * properties reader by version and encoding, and reads the actions last, since they look for their
 * widgets under the finished root. The folder is kept in the state of Load, while design sizes and
 * parse callbacks are members.
 */
#include "engine/editor/studio/ui-files/GUIReader.h"

#include "engine/director/Director.h"
#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/ui-actions/ActionManagerEx.h"
#include "engine/editor/studio/ui-files/WidgetPropertiesReader.h"
#include "engine/foundation/base/numbers.h"
#include "engine/ui/Widget.h"

namespace studio {

using namespace engine;

namespace {

constexpr int firstNewVersion = 250;

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(GUIReader::destroyInstance);
  return true;
}();

}  // namespace

// The folder lies outside this object and would outlive it.
GUIReader::~GUIReader() { setFilePath(""); }

// ---- Reading ----

ui::Widget* GUIReader::widgetFromJsonFile(const std::string& fileName) {
  return widgetFromFile(fileName, JsonFile::TEXT);
}

ui::Widget* GUIReader::widgetFromBinaryFile(const std::string& fileName) {
  return widgetFromFile(fileName, JsonFile::BINARY);
}

// A game's callbacks run while the widgets are made, and may end this reader.
ui::Widget* GUIReader::widgetFromFile(const std::string& fileName, JsonFile::Encoding encoding) {
  Load load(fileName);
  if (!load.ok()) return nullptr;
  setFilePath(folderOf(fileName));
  const JsonFile file(fileName, encoding);
  if (!file.ok()) return nullptr;
  const JsonCursor document = file.root();
  ui::Widget* root = nullptr;
  // From here on no member may be used once createWidget has run, as the reader may be gone; what
  // follows works with locals and statics.
  if (getVersionInteger(document["version"].asText()) >= firstNewVersion)
    root = WidgetPropertiesReader0300().createWidget(document, fileName);
  else if (encoding == JsonFile::TEXT)
    root = WidgetPropertiesReader0250().createWidget(document, fileName);
  else
    Load::refuse("a binary UI file has a version from 0.2.5.0 on, and this one has not");
  root = load.finish(root);
  // A text file is passed on even without animations, so actions read earlier under its name are
  // replaced. A binary one without them leaves those in place.
  if (const JsonCursor animation = document["animation"]; root && (encoding == JsonFile::TEXT || animation.exists()))
    ActionManagerEx::getInstance()->read(fileName, animation, root);
  return root;
}

// With fewer than three points the last part counts again, each time without its last character.
int GUIReader::getVersionInteger(const std::string& version) const {
  // Four parts with their points take at least seven characters, so "1.2.3" gives 0 and counts as
  // old.
  if (version.size() <= 6) return 0;
  std::string rest = version;
  double sum = 0;
  // "1.6.123" has two points: 1000 + 600 + 1230, and then 12 for the last part without its 3,
  // which makes 2842.
  for (const double weight : {1000, 100, 10, 1}) {
    const std::size_t point = rest.find('.');
    sum += weight * leadingInt(rest.c_str());
    // For an empty rest size() - 1 wraps round to the largest value, and substr still gives an
    // empty string.
    rest = point == std::string::npos ? rest.substr(0, rest.size() - 1) : rest.substr(point + 1);
  }
  return toInt(sum);
}

void GUIReader::setFilePath(const std::string& folder) { Load::state().uiFolder = folder; }

const std::string& GUIReader::getFilePath() const { return Load::state().uiFolder; }

Size GUIReader::getFileDesignSize(const std::string& fileName) const {
  const auto found = designSizes.find(fileName);
  return found == designSizes.end() ? Size() : found->second;
}

// ---- A game's own classes ----

void GUIReader::setParseCallback(const std::string& className, const ParseCallback& callback) {
  parseCallbacks[className] = callback;
}

// Returns a copy, which stays usable if the callback replaces itself or ends the reader while it
// runs.
GUIReader::ParseCallback GUIReader::getParseCallback(const std::string& className) const {
  const auto found = parseCallbacks.find(className);
  return found == parseCallbacks.end() ? nullptr : found->second;
}

}  // namespace studio
