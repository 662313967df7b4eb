#include "engine/network/update/Staging.h"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/network/transfer/Worker.h"
#include "engine/network/update/storage.h"

namespace engine::extension {

namespace fs = std::filesystem;
using network::Worker;

namespace {

constexpr const char* purposeFile = "purpose";
constexpr const char* recordFile = "complete";  // lists the files to delete, each with a zero byte after it

bool removeAll(const fs::path& path) {
  std::error_code error;
  fs::remove_all(path, error);
  return !error;
}

// Moves what a folder holds into another one, in the place of what has the same name there. It may be begun again
// after any step.
bool moveContents(const fs::path& from, const fs::path& to, const fs::path& spared = {}) {
  std::error_code error;
  std::vector<fs::directory_entry> entries;
  for (fs::directory_iterator entry(from, error), end; entry != end; entry.increment(error)) entries.push_back(*entry);
  if (error) return error == std::errc::no_such_file_or_directory;
  for (const auto& entry : entries) {
    const fs::path target = to / entry.path().filename();
    if (target == spared) continue;
    const bool isFolder = entry.is_directory(error), ontoFolder = fs::is_directory(target, error);
    if (isFolder && ontoFolder) {
      if (!moveContents(entry, target)) return false;
      continue;
    }
    if (isFolder != ontoFolder) removeAll(target);
    if (rename(entry.path().c_str(), target.c_str()) != 0) return false;
  }
  return true;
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
    : storage(storage), folder(storage.starts_with('/') ? storage + name + '/' : "") {}

// ---- Gathering ----

bool Staging::isFor(const std::string& purpose) const {
  std::string line;
  return !folder.empty() && std::getline(std::ifstream(folder + purposeFile), line) && line == purpose;
}

bool Staging::begin(const std::string& purpose) const {
  discard();
  std::error_code error;
  return !folder.empty() && !fs::exists(folder, error) && makeFolders(files()) &&
         writeText(folder + purposeFile, purpose);
}

void Staging::discard() const {
  if (folder.empty()) return;
  // These first: half a folder must not pass for a whole one.
  for (const char* file : {purposeFile, recordFile}) unlink((folder + file).c_str());
  removeAll(folder);
}

bool Staging::extract(const std::string& archive, const std::string& into, Worker& worker) const {
  const std::string scratch = folder + "extracted/";
  return worker.unlessCancelled([&] { return !folder.empty() && removeAll(scratch); }) &&
         extractZip(archive, scratch, into, worker) &&
         worker.unlessCancelled([&] { return moveContents(scratch, files()); });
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
  std::string record;
  for (const std::string& path : obsolete) {
    // What is replaced is not listed: a second attempt would delete the new file.
    const auto inside = pathInside(path);
    if (inside && sizeOfFile(files() + *inside) < 0) record += *inside + '\0';
  }
  return writeText(folder + recordFile, record) && withFile(folder, [](int file) { return fsync(file) == 0; });
}

bool Staging::isCommitted() const { return !folder.empty() && sizeOfFile(folder + recordFile) >= 0; }

bool Staging::install(const std::string& nameOfLast) const {
  if (!isCommitted()) return true;
  std::ifstream record(folder + recordFile, std::ios::binary);
  for (std::string path; std::getline(record, path, '\0');) removeStored(storage, path);
  if (!record.eof() || !moveContents(files(), storage, fs::path(folder).parent_path())) return false;
  if (sizeOfFile(last()) >= 0 && rename(last().c_str(), (storage + nameOfLast).c_str()) != 0) return false;
  discard();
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
