/*
 * Reads animations into timelines of keys in order of time, bound to a bone, slot or constraint by
 * number. It relies on the name tables and the skins being filled already. A shared template reads
 * the time and the curve of each key, while a function of the caller reads its value. Timelines
 * without keys are dropped, except those for draw order and events, which an animation has once
 * each.
 */
#include "kit/skeleton/Reader.h"

namespace kit::skeleton {

namespace {

// Four numbers are the two control points of a curve, as x and y in turn. A missing curve counts
// as linear.
Curve readCurve(const Field& field) {
  if (field.isList()) {
    const std::vector<float> numbers = field.numbers();
    if (numbers.size() != 4) field.refuse("holds no four numbers");
    return Curve::bezier({numbers[0], numbers[1]}, {numbers[2], numbers[3]});
  }
  const std::string_view word = field.text("linear");
  if (word == "stepped") return Curve::stepped();
  if (word != "linear") field.refuse("names no curve: " + quoted(word));
  return {};
}

// The animation lasts at least until the last key.
template <class ReadValue>
auto readTimeline(const Field& list, int target, Animation& animation, ReadValue readValue) {
  Timeline<std::invoke_result_t<ReadValue, const Field&>> timeline{target, {}};
  // Starting at 0 also refuses negative times. Equal times pass: 0, 0.5, 0.5 is fine, but 0.4
  // after 0.5 is not.
  float latest = 0;
  for (const Field& key : list.items()) {
    const float time = key["time"].number();
    if (time < latest) key.refuse("goes back in time");
    latest = time;
    timeline.keys.push_back({time, readValue(key), readCurve(key["curve"])});
  }
  animation.duration = std::max(animation.duration, latest);
  return timeline;
}

template <class T>
void keep(std::vector<T>& timelines, T timeline) {
  if (!timeline.keys.empty()) timelines.push_back(std::move(timeline));
}

}  // namespace

// What a key leaves out comes from `usual`. Its text is charged to the budget because a tiny key
// may copy a long one.
Event Reader::readEvent(const Field& field, const Event& usual) {
  takeRoom(usual.stringValue.size(), field);
  return {usual.name, field["int"].integer(usual.intValue), field["float"].number(usual.floatValue),
          std::string(field["string"].text(usual.stringValue))};
}

Animation Reader::readAnimation(const Field& field) {
  Animation animation;
  animation.name = field.name();
  for (const Field& ofBone : field["bones"].members()) readBoneTimelines(ofBone, animation);
  for (const Field& ofSlot : field["slots"].members()) readSlotTimelines(ofSlot, animation);
  for (const Field& list : field["ik"].members())
    keep(animation.pulls, readTimeline(list, constraints.byKey(list), animation, readPull));
  for (const Field& ofSkin : field["ffd"].members()) readDeformations(ofSkin, animation);

  // Both spellings are read; the first wins if both are there.
  const Field orders = field["drawOrder"].exists() ? field["drawOrder"] : field["draworder"];
  // The target 0 says nothing here, since the draw order belongs to the whole skeleton.
  animation.drawOrders = readTimeline(orders, 0, animation, [this](const Field& key) { return readDrawOrder(key); });
  animation.events = readTimeline(field["events"], 0, animation,
                                  [this](const Field& key) { return readEvent(key, events.byText(key["name"])); });
  return animation;
}

void Reader::readBoneTimelines(const Field& field, Animation& animation) const {
  const int bone = bones.byKey(field);
  const auto read = [&](const char* name, auto& timelines, auto readValue) {
    keep(timelines, readTimeline(field[name], bone, animation, readValue));
  };
  // Of these, only translations are lengths, so they alone take the scale.
  read("rotate", animation.rotations, [](const Field& key) { return key["angle"].number(0); });
  read("translate", animation.translations, [this](const Field& key) { return key.point(0, scale); });
  read("scale", animation.scales, [](const Field& key) { return key.point(1); });
  read("flipX", animation.flipsX, [](const Field& key) { return key["x"].flag(false); });
  read("flipY", animation.flipsY, [](const Field& key) { return key["y"].flag(false); });
}

void Reader::readSlotTimelines(const Field& field, Animation& animation) {
  const int slot = slots.byKey(field);
  keep(animation.colors,
       readTimeline(field["color"], slot, animation, [](const Field& key) { return key["color"].color(); }));
  // A key whose name is null or missing gives `none`.
  keep(animation.attachments,
       readTimeline(field["attachment"], slot, animation, [&](const Field& key) { return keyIn(key["name"], slot); }));
}

void Reader::readDeformations(const Field& field, Animation& animation) {
  const Skin* skin = skins.byKey(field);
  for (const Field& ofSlot : field.members()) {
    const int slot = slots.byKey(ofSlot);
    for (const Field& list : ofSlot.members()) {
      // The mesh must be in this very skin. A pair seen for the first time gets a new key, which
      // no skin holds, and so is refused.
      const Attachment* mesh = skin->find(keyOf(slot, list.name()));
      if (!mesh || (mesh->kind != Attachment::Kind::MESH && mesh->kind != Attachment::Kind::SKINNED_MESH))
        list.refuse("names no mesh");
      const auto readShifts = [&](const Field& key) {
        const int offset = key["offset"].integer(0);
        std::vector<float> numbers = key["vertices"].numbers(scale);
        // The offset counts single numbers, not points. A mesh of 4 points has 8: from offset 6,
        // two numbers fit and three do not. In a skinned mesh the points are those of the
        // influences.
        if (offset < 0 || offset + numbers.size() > 2 * mesh->points.size()) key.refuse("reaches beyond its mesh");
        return Shifts{std::size_t(offset), std::move(numbers)};
      };
      keep(animation.deformations, {readTimeline(list, slot, animation, readShifts), mesh});
      // The most points that a deformation of this slot can shift, so that a skeleton can reserve
      // the room at the start.
      data.slots[slot].mostShifts = std::max(data.slots[slot].mostShifts, mesh->points.size());
    }
  }
}

// Answers which slot stands at each place, from back to front. Every key makes a full list,
// however few moves it names, hence the charge to the budget.
std::vector<int> Reader::readDrawOrder(const Field& key) {
  takeRoom(data.slots.size() * sizeof(int), key);
  std::vector<int> order(data.slots.size(), none);
  std::vector<bool> placed(order.size());
  for (const Field& move : key["offsets"].items()) {
    const int slot = slots.byText(move["slot"]);
    // Counted in 64 bits, as the sum could overflow an int.
    const std::int64_t place = std::int64_t(slot) + move["offset"].integer();
    if (place < 0 || place >= std::ssize(order)) move.refuse("leads to a place out of range");
    if (order[place] != none) move.refuse("takes a place twice");
    if (placed[slot]) move.refuse("moves a slot twice");
    order[place] = slot;
    placed[slot] = true;
  }
  // The slots that were not moved fill the free places in their usual order. Of four slots, moving
  // slot 0 by 2 gives 1, 2, 0, 3. There are as many free places as slots left, because no place or
  // slot was taken twice, so `next` stays in range.
  int next = 0;
  for (int& slot : order) {
    if (slot != none) continue;
    while (placed[next]) ++next;
    slot = next++;
  }
  return order;
}

}  // namespace kit::skeleton
