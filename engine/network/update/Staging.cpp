#include "engine/network/update/Staging.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cassert>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/network/transfer/Worker.h"

namespace engine::extension {

namespace fs = std::filesystem;
using network::Worker;

namespace {

constexpr const char* purposeFile = "purpose";
constexpr const char* recordFile = "complete";  // lists the files to delete, each with a zero byte after it
constexpr auto longestInstallation = std::chrono::seconds(10);

// What the updaters themselves keep in a storage folder. An update that brought such a file, or a folder in its place,
// would stand in the way of all later ones.
bool belongsToUpdater(std::string_view path) {
  constexpr std::string_view names[] = {".update",
                                        ".update-package",
                                        "project.manifest",
                                        "project.manifest.temp",
                                        "project.manifest.temp.temp",
                                        "project.manifest.copy",
                                        "version.manifest",
                                        "version.manifest.temp",
                                        "engine-update-temp-package.zip"};
  return std::ranges::find(names, path.substr(0, path.find('/'))) != std::end(names);
}

bool removeAll(const fs::path& path) {
  std::error_code error;
  fs::remove_all(path, error);
  return !error;
}

// Moves a file or a folder to the place of what has that name. A folder's contents join those of the other one. It may
// be begun again after any step.
bool moveTo(const fs::path& from, const fs::path& to, bool replaces = true) {
  std::error_code error;
  if (!fs::exists(from, error)) return !error;
  const bool isFolder = fs::is_directory(from, error), ontoFolder = fs::is_directory(to, error);
  if (!isFolder || !ontoFolder) {
    if (!replaces && fs::exists(to, error)) return true;
    if (isFolder != ontoFolder) removeAll(to);
    return rename(from.c_str(), to.c_str()) == 0;
  }
  std::vector<fs::path> names;
  for (fs::directory_iterator entry(from, error), end; entry != end; entry.increment(error))
    names.push_back(entry->path().filename());
  return !error &&
         std::ranges::all_of(names, [&](const fs::path& name) { return moveTo(from / name, to / name, replaces); });
}

template <class Action>
bool withFile(const fs::path& path, Action action) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return false;
  const bool done = action(file);
  close(file);
  return done;
}

}  // namespace

Staging::Staging(const std::string& storage, const std::string& name)
    : storage(storage), folder(storage.starts_with('/') ? storage + name + '/' : "") {
  assert(storage.empty() || storage.ends_with('/'));
}

bool Staging::isSafe() const { return folder.empty() || FolderLock::isHeld(storage); }

// ---- Gathering ----

bool Staging::isFor(const std::string& purpose) const {
  std::string line;
  return !folder.empty() && std::getline(std::ifstream(folder + purposeFile), line) && line == purpose;
}

bool Staging::begin(const std::string& purpose) const {
  assert(purpose.find('\n') == purpose.npos);
  discard();
  std::error_code error;
  if (!folder.empty() && !fs::exists(folder, error) && makeFolders(files()) && writeText(folder + purposeFile, purpose))
    return true;
  discard();
  return false;
}

void Staging::discard() const {
  assert(isSafe());
  if (folder.empty()) return;
  // These first: half a folder must not pass for a whole one.
  for (const char* file : {purposeFile, recordFile}) unlink((folder + file).c_str());
  removeAll(folder);
}

std::optional<Stamps> Staging::extract(const std::string& archive, const std::string& into, Worker& worker,
                                       bool replaces) const {
  const std::string scratch = folder + "extracted/";
  Stamps extracted;
  const bool done =
      worker.unlessCancelled([&] { return !folder.empty() && removeAll(scratch) && makeFolders(scratch); }) &&
      extractZip(archive, scratch, into, worker) && worker.unlessCancelled([&] {
        extracted = stampsIn(scratch);
        return moveTo(scratch, files(), replaces);
      });
  // What did not fit would leave the disk full.
  const bool cleaned = worker.unlessCancelled([&] { return !folder.empty() && removeAll(scratch); });
  return done && cleaned ? std::optional(std::move(extracted)) : std::nullopt;
}

bool Staging::flush(const Worker& worker) const {
  std::error_code error;
  std::vector<fs::path> paths = {files()};
  for (fs::recursive_directory_iterator entry(files(), error), end; entry != end; entry.increment(error))
    paths.push_back(*entry);
  if (error) return false;
  // All are sent on their way before the first is waited for. To flush the whole disk would be one call, but one that
  // waits for other programs' files too, and that can't be cancelled.
  for (const fs::path& path : paths)
    if (!worker.isCancelled())
      withFile(path, [](int file) { return !sync_file_range(file, 0, 0, SYNC_FILE_RANGE_WRITE); });
  for (const fs::path& path : paths)
    if (worker.isCancelled() || !withFile(path, [](int file) { return fsync(file) == 0; })) return false;
  return true;
}

// ---- Installing ----

bool Staging::commit(const std::vector<std::string>& obsolete) const {
  assert(isSafe());
  std::error_code error;
  for (fs::directory_iterator entry(files(), error), end; entry != end; entry.increment(error))
    if (belongsToUpdater(entry->path().filename().string()) && !removeAll(*entry)) return false;
  std::string record;
  for (const std::string& path : obsolete) {
    // What is replaced is not listed: a second attempt would delete the new file.
    const auto inside = pathInside(path);
    if (inside && !belongsToUpdater(*inside) && sizeOfFile(files() + *inside) < 0) record += *inside + '\0';
  }
  return writeText(folder + recordFile, record) && withFile(folder, [](int file) { return fsync(file) == 0; });
}

bool Staging::isCommitted() const { return !folder.empty() && sizeOfFile(folder + recordFile) >= 0; }

bool Staging::install(const std::string& nameOfLast) const {
  if (!isCommitted()) return true;
  assert(isSafe());
  std::ifstream record(folder + recordFile, std::ios::binary);
  for (std::string path; std::getline(record, path, '\0');) removeStored(storage, path);
  const bool allDeleted = record.eof();
  bool done = allDeleted && moveTo(files(), storage);
  if (sizeOfFile(last()) >= 0) done = moveTo(last(), storage + nameOfLast) && done;
  if (done)
    discard();
  else if (allDeleted)
    writeText(folder + recordFile, "");  // until the next attempt, the player may save files under the old names
  return done;
}

bool Staging::take(FolderLock& lock) const {
  const auto end = std::chrono::steady_clock::now() + longestInstallation;
  while (!lock.take(storage)) {
    if (!isCommitted() || std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

void removeStored(const std::string& storage, const std::string& path) {
  const auto inside = pathInside(path);
  if (!inside || !storage.starts_with('/')) return;
  unlink((storage + *inside).c_str());
  fs::path parent = fs::path(*inside).parent_path();
  while (!parent.empty() && rmdir((storage + parent.string()).c_str()) == 0) parent = parent.parent_path();
}

}  // namespace engine::extension
