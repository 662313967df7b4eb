/*
 * Gives updaters plain file operations, a lock on a folder, digests and the unpacking of zip
 * archives. Failure comes back as a value, such as false, -1 or an empty string, for the caller to
 * check. extractZip() walks through an archive and leaves each entry to extractEntry(), which has
 * pathInside() judge its name and writes it through an OutputFile. OutputFile and FolderLock each
 * own one descriptor, where -1 means none.
 */
#include "engine/network/update/storage.h"

#include <fcntl.h>
#include <glib.h>
#include <strings.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <memory>

#include "engine/foundation/text/zipEntry.h"
#include "engine/network/transfer/Worker.h"
#include "kit/files.h"

namespace engine::extension {

using network::Worker;

// ---- Paths ----

std::string adjustPath(const std::string& path) { return path.empty() || path.ends_with('/') ? path : path + '/'; }

// Without a slash find_last_of() answers npos, and adding 1 wraps it to 0, which gives the empty
// result.
std::string directoryOf(const std::string& path) { return path.substr(0, path.find_last_of("/\\") + 1); }

std::optional<std::string> pathInside(std::string_view path) {
  if (path.find('\0') != path.npos) return std::nullopt;  // the system would read another path than the one checked
  std::string slashes(path);
  std::ranges::replace(slashes, '\\', '/');
  std::string plain = std::filesystem::path(slashes).relative_path().lexically_normal();
  // lexically_normal() leaves ".." only at the front, so no other place needs a look: "/a\..\b"
  // becomes "b", "a/../../b" becomes "../b" and is refused, while a name like "..b" passes.
  if (plain == ".." || plain.starts_with("../")) return std::nullopt;
  return plain;
}

// ---- Files ----

bool makeFolders(const std::string& path) {
  if (!path.starts_with('/')) return false;
  std::error_code error;
  std::filesystem::create_directories(path, error);
  return !error;
}

std::int64_t sizeOfFile(const std::string& path) {
  struct stat status;
  return stat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode) ? status.st_size : -1;
}

bool writeText(const std::string& path, std::string_view text) {
  return path.starts_with('/') &&
         kit::writeFileAtomically(path, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}

// A file of 12 bytes, written 34 seconds and 56 nanoseconds into the epoch, gives "12 34 56". The
// time catches a change that keeps the size.
std::string stampOf(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) != 0 || !S_ISREG(status.st_mode)) return "";
  const timespec& written = status.st_mtim;
  return std::to_string(status.st_size) + ' ' + std::to_string(written.tv_sec) + ' ' + std::to_string(written.tv_nsec);
}

Stamps stampsIn(const std::string& folder) {
  Stamps stamps;
  std::error_code error;
  for (std::filesystem::recursive_directory_iterator entry(folder, error), end; entry != end; entry.increment(error))
    if (entry->is_regular_file(error)) stamps[entry->path().lexically_relative(folder)] = stampOf(entry->path());
  return stamps;
}

bool OutputFile::open(const std::string& path, bool append) {
  close();
  if (path.starts_with('/'))
    descriptor = ::open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | (append ? O_APPEND : O_TRUNC), 0666);
  else
    errno = EACCES;
  return descriptor >= 0;
}

bool OutputFile::write(Worker& worker, std::string_view bytes) {
  return worker.unlessCancelled([&] {
    while (!bytes.empty()) {
      // write() may take only a part: 60 of 100 bytes, say, and the next round offers the other
      // 40. An interrupted call is repeated, but 0 counts as failure, or the loop might not end.
      const ssize_t written = ::write(descriptor, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written <= 0) return false;
      bytes.remove_prefix(written);
    }
    return true;
  });
}

// The descriptor is forgotten before it is closed, so the destructor can't close it twice. With
// nothing open the answer is false.
bool OutputFile::close() { return descriptor >= 0 && ::close(std::exchange(descriptor, -1)) == 0; }

// The folder itself is locked: a file in it might be deleted, and locked anew by the next one. On a disk that knows no
// locks an update is still possible.
bool FolderLock::take(const std::string& folder) {
  // flock() belongs to one opening of the folder: a lock still held from before would refuse the
  // new one even within this object. For the same reason isHeld() sees this program's own lock.
  release();
  if (!folder.starts_with('/')) return false;
  descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const bool free = descriptor >= 0 && (flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK);
  if (!free) release();
  return free;
}

bool FolderLock::isHeld(const std::string& folder) {
  const int other = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const bool free = other >= 0 && flock(other, LOCK_EX | LOCK_NB) == 0;
  if (other >= 0) close(other);
  return !free;
}

void FolderLock::release() {
  if (descriptor >= 0) close(std::exchange(descriptor, -1));
}

// ---- Digests ----

bool isMd5(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

bool fileHasMd5(const std::string& path, const std::string& digest, const Worker& worker) {
  const std::unique_ptr<GChecksum, void (*)(GChecksum*)> sum(g_checksum_new(G_CHECKSUM_MD5), g_checksum_free);
  std::ifstream file(path, std::ios::binary);
  char chunk[1 << 16];
  // A short read at the end sets the fail bit too, so gcount() decides: 70000 bytes come as 65536,
  // 4464 and 0.
  while (!worker.isCancelled() && file.read(chunk, sizeof chunk).gcount() > 0)
    g_checksum_update(sum.get(), reinterpret_cast<const guchar*>(chunk), file.gcount());
  // A read error, or a cancellation before the end, leaves eof() false, so half a digest is never
  // compared.
  return file.eof() && strcasecmp(g_checksum_get_string(sum.get()), digest.c_str()) == 0;
}

std::uint64_t fixedHash(std::string_view text) {  // FNV-1a
  std::uint64_t hash = 0xcbf29ce484222325;
  // As plain char, bytes above 127 would be negative on some platforms and give another hash
  // there.
  for (const unsigned char byte : text) hash = (hash ^ byte) * 0x100000001b3;
  return hash;
}

// ---- Archives ----

static bool extractEntry(unzFile archive, const std::string& root, const std::string& folder, Worker& worker) {
  const std::string name = currentZipEntryName(archive);
  const auto inside = pathInside(folder + name);
  if (name.empty() || !inside) return false;
  const std::string path = root + *inside;
  if (name.ends_with('/') || name.ends_with('\\')) return worker.unlessCancelled([&] { return makeFolders(path); });

  OutputFile file;
  unz_file_info64 entry;
  if (!worker.unlessCancelled([&] { return makeFolders(directoryOf(path)) && file.open(path); })) return false;
  if (unzGetCurrentFileInfo64(archive, &entry, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) return false;
  if (unzOpenCurrentFile(archive) != UNZ_OK) return false;
  char chunk[1 << 16];
  std::uint64_t total = 0;
  int count;
  while ((count = unzReadCurrentFile(archive, chunk, sizeof chunk)) > 0) {
    // A return from here leaves the entry open; unzClose() in extractZip() closes it.
    if (!file.write(worker, {chunk, std::size_t(count)})) return false;
    total += count;
  }
  // Closing compares the checksum, but only of an entry that was as long as it said.
  return count == 0 && total == entry.uncompressed_size && unzCloseCurrentFile(archive) == UNZ_OK && file.close();
}

bool extractZip(const std::string& archive, const std::string& root, const std::string& folder, Worker& worker) {
  const std::unique_ptr<void, int (*)(unzFile)> zip(unzOpen64(archive.c_str()), unzClose);
  unz_global_info64 whole;
  if (!zip || unzGetGlobalInfo64(zip.get(), &whole) != UNZ_OK) return false;
  // unzOpen64() stands at the first entry already, so only later rounds step on. An archive
  // without entries succeeds.
  for (std::uint64_t i = 0; i < whole.number_entry; ++i)
    if ((i > 0 && unzGoToNextFile(zip.get()) != UNZ_OK) || !extractEntry(zip.get(), root, folder, worker)) return false;
  return true;
}

}  // namespace engine::extension
