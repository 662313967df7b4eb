/*
 * Reads a JSON manifest into fields, compares it with another and writes it back with the progress
 * of a download. load() takes the version part and parse() adds the assets, the package URL and
 * the search paths, while the parsed document is kept beside the fields. The two setters change an
 * asset and note its key in assetsToSave. Nothing of that reaches the disk until saveToFile()
 * carries the noted assets over into the document and writes it whole, with members that no code
 * here reads.
 */
#include "engine/network/update/Manifest.h"

#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <algorithm>

#include "engine/platform/files/FileUtils.h"
#include "kit/json.h"

namespace engine::extension {

namespace json = kit::json;

namespace {

constexpr const char* stateKey = "downloadState";
constexpr const char* extractedKey = "extracted";

std::string textOf(const json::Value& value, std::string_view otherwise = "") {
  return std::string(json::text(value).value_or(otherwise));
}

std::string_view takeNumber(std::string_view& text) {  // the digits at its start, without leading zeros
  const std::string_view digits = text.substr(0, text.find_first_not_of("0123456789"));
  text.remove_prefix(digits.size());
  // For a number of zeros only, such as "000", min() turns npos into the length, since substr()
  // throws beyond it, and the result is empty. "007.1" gives "7" and leaves ".1" in `text`.
  return digits.substr(std::min(digits.find_first_not_of('0'), digits.size()));
}

// AddMember() doesn't look for a member of that name, so without the check a second save would
// write the key twice. The name is kept by reference and must outlive the document.
void setMember(json::Value& object, const char* name, json::Value value, json::Document::AllocatorType& allocator) {
  if (object.HasMember(name))
    object[name] = value;
  else
    object.AddMember(rapidjson::StringRef(name), value, allocator);
}

}  // namespace

struct Manifest::Document : json::Document {};

Manifest::Manifest(const std::string& path) {
  if (!path.empty()) parse(path);
}
Manifest::~Manifest() = default;

// ---- Files ----

bool Manifest::load(const std::string& path) {
  clear();
  FileUtils* files = FileUtils::getInstance();
  if (!files->isFileExist(path) || files->getFileSize(path) > mostBytes) return false;
  document = std::make_unique<Document>();
  if (json::parse(std::string_view(files->getStringFromFile(path)), *document) || !document->IsObject()) return false;

  remoteManifestUrl = textOf(json::member(*document, "remoteManifestUrl"));
  remoteVersionUrl = textOf(json::member(*document, "remoteVersionUrl"));
  version = textOf(json::member(*document, "version"));
  engineVersion = textOf(json::member(*document, "engineVersion"));
  std::unordered_map<std::string, std::string> versions;  // of a name that comes twice, the first counts
  // emplace() answers the old pair for a name that is there already, so "a": "1" followed by "a":
  // "2" puts ("a", "1") into the list twice.
  for (const auto& group : json::members(json::member(*document, "groupVersions")))
    groups.push_back(*versions.emplace(textOf(group.name), textOf(group.value, "0")).first);
  versionLoaded = true;
  return true;
}

void Manifest::parseVersion(const std::string& path) { load(path); }

void Manifest::parse(const std::string& path) {
  if (!load(path) || !readAssets()) return clear();
  if (!directoryOf(path).empty()) root = directoryOf(path);
  // clear() leaves packageUrl as it was, so a file that names none keeps the one of an earlier
  // parse(). urlOf() needs the slash that is added here.
  packageUrl = adjustPath(textOf(json::member(*document, "packageUrl"), packageUrl));
  for (const auto& item : json::items(json::member(*document, "searchPaths")))
    if (item.IsString()) searchPaths.push_back(textOf(item));
  loaded = true;
}

bool Manifest::readAssets() {
  for (const auto& [name, record] : json::members(json::member(*document, "assets"))) {
    const std::string key = textOf(name);
    const auto state = json::integer(json::member(record, stateKey));
    Asset asset = {textOf(json::member(record, "md5")), textOf(json::member(record, "path"), key),
                   json::boolean(json::member(record, "compressed")).value_or(false), DownloadState(state.value_or(0))};
    // One path that leaves the folder rejects the whole manifest, since parse() clears it then. A
    // bad name among the extracted files is merely dropped.
    if (!pathInside(asset.path)) return false;
    if (state) statesLoaded = true;
    for (const auto& [file, stamp] : json::members(json::member(record, extractedKey)))
      if (const auto inside = pathInside(textOf(file))) asset.extracted[*inside] = textOf(stamp);
    assets.emplace(key, std::move(asset));
  }
  return true;
}

void Manifest::clear() {
  versionLoaded = loaded = statesLoaded = false;
  remoteManifestUrl = remoteVersionUrl = version = engineVersion = "";
  groups.clear();
  assets.clear();
  searchPaths.clear();
  assetsToSave.clear();
  document = nullptr;
}

bool Manifest::saveToFile(const std::string& fullPath) {
  if (!versionLoaded) return false;
  if (!assetsToSave.empty()) {
    auto& allocator = document->GetAllocator();
    // Keys get into assetsToSave only if `assets` has them, and those were read from this member,
    // so it exists and at() below finds each.
    for (auto& [name, record] : (*document)["assets"].GetObject()) {
      const std::string key = textOf(name);
      if (!record.IsObject() || !assetsToSave.contains(key)) continue;
      const Asset& asset = assets.at(key);
      setMember(record, stateKey, json::Value(int(asset.downloadState)), allocator);
      if (!asset.compressed) continue;
      json::Value files(rapidjson::kObjectType);
      const auto copyOf = [&](const std::string& text) { return json::Value(text.data(), text.size(), allocator); };
      for (const auto& [path, stamp] : asset.extracted) files.AddMember(copyOf(path), copyOf(stamp), allocator);
      setMember(record, extractedKey, std::move(files), allocator);
    }
    // The document has the changes by now: if the writing below fails, the next call still writes
    // them.
    assetsToSave.clear();
  }
  rapidjson::StringBuffer text;
  rapidjson::PrettyWriter writer(text);
  if (!document->Accept(writer)) return false;
  text.Put('\n');
  return writeText(fullPath, {text.GetString(), text.GetSize()});
}

// ---- What it says ----

std::string Manifest::urlOf(const Asset& asset) const {
  std::string url = packageUrl;
  for (const char letter : asset.path) {  // what is encoded already, such as "%20", stays
    // Left as they are, "#" and "?" would end the path and begin a fragment or a query.
    // "img\a#1.png" becomes "img/a%231.png".
    if (letter == '#')
      url += "%23";
    else if (letter == '?')
      url += "%3F";
    else
      url += letter == '\\' ? '/' : letter;
  }
  return url;
}

void Manifest::prependSearchPaths(const std::string& overlay) const {
  std::vector<std::string> paths;
  const auto add = [&](const std::string& path) {
    if (!overlay.empty()) paths.push_back(overlay + path);
    paths.push_back(root + path);
  };
  // With the overlay "/o/", the root "/s/" and the search path "res" the order is "/o/res/",
  // "/s/res/", "/o/", "/s/".
  for (const std::string& path : searchPaths) add(adjustPath(path));
  add("");
  FileUtils::getInstance()->putFirstInSearch(paths);
}

// ---- Against another ----

bool Manifest::versionEquals(const Manifest* other) const {
  return version == other->version && groups == other->groups;
}

// Equal parts are taken off both fronts. Of "1.10" and "1.9" that leaves "10" against "9": without
// leading zeros the longer number is the larger, so nothing is converted and nothing can overflow.
// "1.02" and "1.2" count as equal. The rest is compared as text: "1.2.1" has ".1" left and is
// newer than "1.2".
bool Manifest::isNewerThan(const Manifest* other) const {
  std::string_view mine = version, theirs = other->version;
  const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
  while (!mine.empty() && !theirs.empty()) {
    if (isDigit(mine[0]) && isDigit(theirs[0])) {
      const std::string_view one = takeNumber(mine), two = takeNumber(theirs);
      if (one != two) return one.size() == two.size() ? one > two : one.size() > two.size();
    } else if (mine[0] == theirs[0]) {
      mine.remove_prefix(1);
      theirs.remove_prefix(1);
    } else {
      break;
    }
  }
  return mine > theirs;
}

Manifest::Diff Manifest::genDiff(const Manifest* newer) const {
  Diff diff;
  for (const auto& [key, asset] : assets)
    if (!newer->assets.contains(key)) diff[key] = {asset, DiffType::DELETED};
  for (const auto& [key, asset] : newer->assets) {
    const auto old = assets.find(key);
    if (old == assets.end())
      diff[key] = {asset, DiffType::ADDED};
    else if (old->second.md5 != asset.md5)
      diff[key] = {asset, DiffType::MODIFIED};
  }
  return diff;
}

// The zero bytes keep fields apart: "a" with "bc" would otherwise hash like "ab" with "c".
// Download states and extracted files stay out, so progress doesn't change the result.
std::string Manifest::fingerprint() const {
  std::string versions = version;
  for (const auto& [name, groupVersion] : groups) versions += '\0' + name + '\0' + groupVersion;
  std::uint64_t sum = fixedHash(versions);  // a sum, since the assets come in no order
  for (const auto& [key, asset] : assets)
    sum += fixedHash(char(asset.compressed) + key + '\0' + asset.path + '\0' + asset.md5);
  return std::to_string(sum);
}

// ---- As the record of an unfinished update ----

void Manifest::setAssetDownloadState(const std::string& key, DownloadState state) {
  // An unknown key is ignored here, while setExtracted() throws for one, by way of at().
  const auto asset = assets.find(key);
  if (asset == assets.end()) return;
  asset->second.downloadState = state;
  assetsToSave.insert(key);
}

void Manifest::setExtracted(const std::string& key, const Stamps& files) {
  assets.at(key).extracted = files;
  assetsToSave.insert(key);
}

void Manifest::collectResumeUnits(Downloader::DownloadUnits* units) const {
  for (const auto& [key, asset] : assets)
    if (asset.downloadState != DownloadState::DOWNLOADED)
      units->insert(
          {key, {urlOf(asset), root + asset.path, key, asset.downloadState == DownloadState::DOWNLOADING, asset.md5}});
}

}  // namespace engine::extension
