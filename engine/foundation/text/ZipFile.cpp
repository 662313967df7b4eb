/*
 * Lets minizip read a zip archive straight from a span of bytes, through file functions that keep
 * a position in memory. Opening indexes the entries by name, and reading looks up the stored
 * position, goes there and inflates the entry. Indexing, reading and walking the names all move
 * the archive's one current entry.
 */
#include "engine/foundation/text/ZipFile.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <unordered_map>

#include "engine/foundation/text/zipEntry.h"

namespace engine {

// ---- Entries ----

Data readCurrentZipEntry(unzFile archive) {
  unz_file_info64 info;
  if (unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) return Data();
  // The declared size is checked before it decides how much memory to ask for.
  if (info.uncompressed_size > mostInflatedBytes || unzOpenCurrentFile(archive) != UNZ_OK) return Data();
  auto size = std::size_t(info.uncompressed_size);
  auto* bytes = static_cast<unsigned char*>(std::malloc(std::max<std::size_t>(size, 1)));
  std::size_t done = 0;
  while (bytes && done < size) {
    int count = unzReadCurrentFile(archive, bytes + done, unsigned(size - done));
    if (count <= 0) break;
    done += std::size_t(count);
  }
  // The entry is closed even after a failed read. Both conditions count: a short entry is dropped
  // as well as one with a wrong checksum.
  bool whole = unzCloseCurrentFile(archive) == UNZ_OK && done == size;  // closing compares the checksum
  Data data;
  if (whole)
    data.fastSet(bytes, std::ptrdiff_t(size));
  else
    std::free(bytes);
  return data;
}

std::string currentZipEntryName(unzFile archive) {
  unz_file_info64 info;
  if (unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) return "";
  // The first call tells the length of the name, the second fills a string of just that size.
  std::string name(info.size_filename, '\0');
  if (unzGetCurrentFileInfo64(archive, &info, name.data(), name.size(), nullptr, 0, nullptr, 0) != UNZ_OK) return "";
  return name;
}

// ---- An archive in memory, as minizip's file functions see it ----

namespace {

// A view and a read position; the archive's bytes are not copied.
struct Memory {
  std::span<const std::uint8_t> bytes;
  std::uint64_t at = 0;
};

void* openMemory(void* memory, const void*, int) { return memory; }

uLong readMemory(void*, void* stream, void* to, uLong size) {
  auto* memory = static_cast<Memory*>(stream);
  if (memory->at >= memory->bytes.size()) return 0;
  // A read across the end is cut short: at 90 of 100 bytes, a request for 20 gives 10.
  auto count = std::min<std::size_t>(size, memory->bytes.size() - memory->at);
  std::memcpy(to, memory->bytes.data() + memory->at, count);
  memory->at += count;
  return count;
}

ZPOS64_T tellMemory(void*, void* stream) { return static_cast<Memory*>(stream)->at; }

long seekMemory(void*, void* stream, ZPOS64_T offset, int origin) {
  auto* memory = static_cast<Memory*>(stream);
  std::uint64_t from = origin == ZLIB_FILEFUNC_SEEK_SET   ? 0
                       : origin == ZLIB_FILEFUNC_SEEK_CUR ? memory->at
                                                          : memory->bytes.size();
  // The second test catches a sum that wraps around. The end itself is a valid position: from 40
  // of 100 bytes, an offset of 60 succeeds and 61 fails.
  if (from + offset > memory->bytes.size() || from + offset < from) return -1;
  memory->at = from + offset;
  return 0;
}

int closeMemory(void*, void*) { return 0; }
int memoryError(void*, void*) { return 0; }

}  // namespace

// ---- ZipFile ----

struct ZipFile::State {
  // minizip keeps a pointer to this member, so it must not move while the archive is open. The
  // destructor closes the archive before the members go.
  Memory memory;
  unzFile archive = nullptr;
  std::unordered_map<std::string, unz64_file_pos> entries;

  ~State() {
    if (archive) unzClose(archive);
  }
};

ZipFile::ZipFile() : state(std::make_unique<State>()) {}
// Defined here because destroying the unique_ptr needs the complete State.
ZipFile::~ZipFile() = default;

std::unique_ptr<ZipFile> ZipFile::createFromMemory(std::span<const std::uint8_t> bytes) {
  std::unique_ptr<ZipFile> file(new ZipFile);
  State& state = *file->state;
  state.memory.bytes = bytes;
  zlib_filefunc64_def functions{openMemory, readMemory,  nullptr,     tellMemory,
                                seekMemory, closeMemory, memoryError, &state.memory};
  state.archive = bytes.empty() ? nullptr : unzOpen2_64("", &functions);
  if (!state.archive) return nullptr;
  file->indexEntries();
  return file;
}

void ZipFile::indexEntries(const std::string& prefix) {
  state->entries.clear();
  unzFile archive = state->archive;
  for (int found = unzGoToFirstFile(archive); found == UNZ_OK; found = unzGoToNextFile(archive)) {
    unz64_file_pos position;
    std::string name = currentZipEntryName(archive);
    // Of entries with the same name, the last one in the archive wins.
    if (name.starts_with(prefix) && unzGetFilePos64(archive, &position) == UNZ_OK) state->entries[name] = position;
  }
}

Data ZipFile::readEntry(const std::string& name) {
  auto found = state->entries.find(name);
  if (name.empty() || found == state->entries.end()) return Data();
  if (unzGoToFilePos64(state->archive, &found->second) != UNZ_OK) return Data();
  return readCurrentZipEntry(state->archive);
}

std::string ZipFile::firstEntryName() {
  return unzGoToFirstFile(state->archive) == UNZ_OK ? currentZipEntryName(state->archive) : "";
}

// Goes on from the current entry, so firstEntryName() must come first. A readEntry() in between
// moves the walk to the entry it read.
std::string ZipFile::nextEntryName() {
  return unzGoToNextFile(state->archive) == UNZ_OK ? currentZipEntryName(state->archive) : "";
}

}  // namespace engine
