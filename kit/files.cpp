#include "kit/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "kit/defaults.h"

namespace fs = std::filesystem;

namespace kit {

namespace {

struct Folders {
  std::string name, bundle, documents, caches;
} all;

std::string userFolder(const char* variable, const char* below) {
  if (const char* chosen = getenv(variable); chosen && chosen[0] == '/') return chosen;
  const char* home = getenv("HOME");
  if (!home || home[0] != '/') {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : "/tmp";
  }
  return std::string(home) + "/" + below;
}

std::string make(const fs::path& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  if (error) fprintf(stderr, "can't make the folder %s: %s\n", folder.c_str(), error.message().c_str());
  return folder;
}

// A name of several parts or of dots would leave the user's folder. Its stand-in begins with a point, as no other does.
std::string folderName(const std::string& name) {
  if (!name.starts_with('.') && name.find('/') == name.npos) return name;
  std::string escaped = ".";
  for (char letter : name)
    escaped += letter == '/' ? "%2F" : letter == '.' ? "%2E" : letter == '%' ? "%25" : std::string(1, letter);
  return escaped;
}

bool isFileAt(int descriptor, const std::string& path) {
  struct stat opened, named;
  return fstat(descriptor, &opened) == 0 && lstat(path.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
}

const Folders& folders() {
  if (all.bundle.empty()) openBundle(".", "game");
  return all;
}

}  // namespace

const std::string& programFolder() {
  static const std::string folder = fs::read_symlink("/proc/self/exe").parent_path();
  return folder;
}

void openBundle(const std::string& folder, const std::string& name) {
  std::error_code error;
  fs::path bundle = fs::weakly_canonical(fs::absolute(folder, error), error);
  if (!bundle.has_filename()) bundle = bundle.parent_path();
  const std::string title = name.empty() ? "game" : name, own = folderName(title);
  const fs::path data = fs::path(userFolder("XDG_DATA_HOME", ".local/share")) / own;
  all = {title, bundle, make(data / "Documents"), make(fs::path(userFolder("XDG_CACHE_HOME", ".cache")) / own)};
  Defaults::standard().load(data / "Settings.plist");
}

const std::string& bundleName() { return folders().name; }
const std::string& bundleFolder() { return folders().bundle; }
const std::string& documentsFolder() { return folders().documents; }
const std::string& cachesFolder() { return folders().caches; }

std::string bundlePath(const std::string& file, const std::string& directory) {
  if (file.empty()) return "";
  const std::string path = (fs::path(bundleFolder()) / directory / file).string();
  struct stat status;
  return stat(path.c_str(), &status) == 0 ? path : "";
}

std::vector<std::uint8_t> readFile(const std::string& path, std::error_code& error) {
  std::vector<std::uint8_t> bytes;
  const std::uintmax_t size = fs::file_size(path, error);  // fails for all that is no plain file
  if (error) return bytes;
  std::FILE* file = std::fopen(path.c_str(), "rb");
  if (file && size) {
    bytes.resize(size);
    bytes.resize(std::fread(bytes.data(), 1, size, file));
  }
  if (!file || std::ferror(file)) {
    error = {errno, std::generic_category()};
    bytes.clear();
  }
  if (file) std::fclose(file);
  return bytes;
}

bool writeFileAtomically(const std::string& path, std::span<const std::uint8_t> bytes) {
  std::error_code error;
  const fs::path real = fs::canonical(path, error);
  const auto replacement = FileReplacement::begin(error ? path : real.string());
  if (!replacement) return false;
  replacement->write(bytes);
  return replacement->finish();
}

// ---- FileReplacement ----

std::unique_ptr<FileReplacement> FileReplacement::begin(const std::string& path) {
  std::error_code error;
  if (path.find('\0') != path.npos || fs::is_directory(fs::symlink_status(path, error))) return nullptr;
  if (fs::is_other(path, error)) return nullptr;  // /dev/null and /dev/stdout are not ours to replace
  constexpr int mostWriters = 16;                 // of one file at a time
  for (int number = 0; number < mostWriters; ++number) {
    const std::string draftPath = path + ".unfinished" + std::to_string(number);
    const int draft = open(draftPath.c_str(), O_WRONLY | O_CREAT | O_NOFOLLOW | O_CLOEXEC, 0600);
    if (draft < 0) continue;
    const bool taken = flock(draft, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    // The writer before may have finished between the opening and the lock: then this is the real file.
    if (!taken && isFileAt(draft, draftPath) && ftruncate(draft, 0) == 0)
      return std::unique_ptr<FileReplacement>(new FileReplacement(path, draftPath, draft));
    close(draft);
  }
  return nullptr;
}

FileReplacement::FileReplacement(std::string path, std::string draftPath, int draft)
    : path(std::move(path)), draftPath(std::move(draftPath)), draft(draft) {}

FileReplacement::~FileReplacement() {
  if (!finished && isFileAt(draft, draftPath)) unlink(draftPath.c_str());
  close(draft);
}

void FileReplacement::write(std::span<const std::uint8_t> bytes) {
  while (good && !bytes.empty()) {
    const ssize_t written = ::write(draft, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    good = written > 0;
    if (good) bytes = bytes.subspan(written);
  }
}

bool FileReplacement::finish() {
  struct stat before;
  const mode_t mode = lstat(path.c_str(), &before) == 0 && S_ISREG(before.st_mode) ? before.st_mode & 0777 : 0644;
  // The draft's name is an ordinary one, which another writer may have given to its own file meanwhile.
  finished = good && fchmod(draft, mode) == 0 && fsync(draft) == 0 && isFileAt(draft, draftPath) &&
             rename(draftPath.c_str(), path.c_str()) == 0;
  return finished;
}

}  // namespace kit
