// Where an update gathers its files while the game still reads the old ones: a hidden folder in the storage folder.
// Once all are there and on the disk, commit() records that in one step, and from then on install() leads to the new
// version, however often the program is killed in it. Until then the old version is untouched.
// All that changes files expects the folder's lock to be held.
// It holds two paths and no state, so that workers can take a copy.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/network/update/storage.h"

namespace engine::extension {

class Staging {
 public:
  Staging(const std::string& storage, const std::string& name);  // expects a "/" at the end of the storage path

  // ---- Gathering ----
  // The purpose tells updates apart; it is one line.
  bool isFor(const std::string& purpose) const;
  bool begin(const std::string& purpose) const;  // with an empty folder; leaves none if it fails
  void discard() const;
  std::string files() const { return folder + "files/"; }  // what lies here will lie in the storage folder
  std::string last() const { return folder + "last"; }     // a file that is installed after all others
  // All of an archive's entries go to files() + into, or none. Answers the stamps of these files. Without `replaces`,
  // what is there already stays.
  std::optional<Stamps> extract(const std::string& archive, const std::string& into, network::Worker& worker,
                                bool replaces = true) const;
  bool flush(const network::Worker& worker) const;  // waits for the disk

  // ---- Installing ----
  bool commit(const std::vector<std::string>& obsolete) const;  // the files to delete, counted from the storage folder
  bool isCommitted() const;
  // Deletes, then moves, then gives last() this name, if there is such a file. True also when nothing is committed.
  // What can't be moved stays in files(): with that folder searched before the storage folder, the new version is
  // whole.
  bool install(const std::string& nameOfLast = "") const;
  // At the start of a game: another copy of it may be installing, which is waited for.
  bool take(FolderLock& lock) const;

 private:
  bool isSafe() const;  // nobody else is at it

  std::string storage;
  std::string folder;  // empty when the storage path is not absolute: then nothing is ever written
};

// Deletes a file of a storage folder, and the folders in it that are empty then. The path is from a manifest.
void removeStored(const std::string& storage, const std::string& path);

}  // namespace engine::extension
