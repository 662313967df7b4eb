// The game's settings: small values by name that outlive the program. Reading converts between kinds (plist.h).
// They are saved by synchronize(), when the game goes to the background, and at exit. Several copies of a game may run:
// each saves only what it has changed, and then knows what the others have saved. A damaged file is kept under another
// name; one that cannot be opened is left alone, and nothing is saved then.
#pragma once
#include <optional>
#include <set>
#include <string>

#include "kit/plist.h"

namespace kit {

class Defaults {
 public:
  static Defaults& standard();

  std::optional<Plist> get(const std::string& key) const;
  void set(const std::string& key, Plist value);
  void remove(const std::string& key);
  bool synchronize();  // true also when nothing had changed

 private:
  friend void openBundle(const std::string&, const std::string&);
  void load(const std::string& file);
  bool read(Plist::Dictionary& saved);  // leaves `saved` alone when there is no file; false: there is one, not read
  std::string path;
  Plist::Dictionary values;
  std::set<std::string> changed;  // keys, also of removed values
  bool mayReplace = true;         // false while the file may hold what was not read
};

}  // namespace kit
