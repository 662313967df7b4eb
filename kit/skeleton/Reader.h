// Fills the data of a skeleton from its parsed file, and throws a Refusal at the first thing that is wrong. Only `load`
// uses it. Its animations are read in ReaderAnimations.cpp.
#pragma once
#include <span>

#include "kit/skeleton/Atlas.h"
#include "kit/skeleton/Field.h"
#include "kit/skeleton/SkeletonData.h"

namespace kit::skeleton {

class Reader {
 public:
  Reader(SkeletonData& data, const Atlas& atlas, std::span<const Host::Page> pages, float scale)
      : data(data), atlas(atlas), pages(pages), scale(scale) {}
  void read(const Field& root);

 private:
  void takeRoom(std::size_t bytes, const Field& field);

  // ---- The setup pose ----
  Placement readPlacement(const Field& field) const;
  void readBone(const Field& field);
  void readConstraint(const Field& field);
  static Pull readPull(const Field& field);
  void readSlot(const Field& field);
  int keyOf(int slot, std::string_view name);
  int keyIn(const Field& name, int slot) { return name.exists() ? keyOf(slot, name.text()) : none; }

  // ---- Skins ----
  void readSkin(const Field& field);
  Attachment readAttachment(const Field& field) const;
  void readRegion(const Field& field, const Atlas::Region& region, Attachment& attachment) const;
  void readMesh(const Field& field, const Atlas::Region& region, Attachment& mesh) const;
  void readInfluences(const Field& list, Attachment& mesh) const;

  // ---- Animations ----
  Event readEvent(const Field& field, const Event& usual);
  Animation readAnimation(const Field& field);
  void readBoneTimelines(const Field& field, Animation& animation) const;
  void readSlotTimelines(const Field& field, Animation& animation);
  void readDeformations(const Field& field, Animation& animation);
  std::vector<int> readDrawOrder(const Field& key);

  SkeletonData& data;
  const Atlas& atlas;
  std::span<const Host::Page> pages;
  float scale;
  std::size_t room = 64 << 20;  // in bytes, for what grows with the whole skeleton though the file hardly mentions it

  Names<int> bones{"bone"}, constraints{"constraint"}, slots{"slot"};
  Names<const Skin*> skins{"skin"};
  Names<Event> events{"event"};
  std::map<std::pair<int, std::string_view>, int> keys;  // by slot and name
};

}  // namespace kit::skeleton
