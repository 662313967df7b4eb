/*
 * Moves a skeleton towards the pose of one moment of an animation. Each timeline is asked for the
 * given time and acts on its target in one of two ways: interpolated values are blended by weight
 * into what the skeleton already holds, while values that jump are set outright, whatever the
 * weight. So a second animation applied with a growing weight fades over the first.
 */
#include "kit/skeleton/Animation.h"

#include "kit/skeleton/Skeleton.h"

namespace kit::skeleton {

namespace {

struct Application {
  // For values that are interpolated: change(the target's number, the moment).
  void blend(const auto& timelines, auto change) const {
    for (const auto& timeline : timelines)
      if (const auto moment = timeline.at(time)) change(timeline.target, *moment);
  }

  // For values that jump: set(the target's number, a key's value).
  void jump(const auto& timeline, auto set) const {
    // The lists hold no empty timeline, but drawOrders stands alone and may be empty, and back()
    // needs a key.
    if (timeline.keys.empty()) return;
    if (begunAnew) set(timeline.target, timeline.keys.back().value);  // a long step may have skipped it
    // Comes second, so that the present moment wins over the last key. Where there is no moment,
    // the last key's value stays.
    if (const auto moment = timeline.at(time)) set(timeline.target, moment->from);
  }
  void jumpAll(const auto& timelines, auto set) const {
    for (const auto& timeline : timelines) jump(timeline, set);
  }

  void toBones() const;
  void toSlots() const;
  void toMeshes() const;

  const Animation& animation;
  Skeleton& skeleton;
  float time, weight;
  bool begunAnew;
};

void Application::toBones() const {
  auto& bones = skeleton.bones;
  blend(animation.rotations, [&](int bone, const auto& moment) {
    float& rotation = bones[bone].own.rotation;
    // Keys are relative to the setup pose, here and for positions: a setup x of 100 and a key of
    // 20 make the goal 120. Scales multiply instead, 2 and 1.5 making 3.
    const float goal = bones[bone].data->setup.rotation + angleBetween(moment.from, moment.to, moment.way);
    rotation = angleBetween(rotation, goal, weight);
  });
  blend(animation.translations, [&](int bone, const auto& moment) {
    Point& position = bones[bone].own.position;
    const Point goal = bones[bone].data->setup.position + between(moment.from, moment.to, moment.way);
    position = between(position, goal, weight);
  });
  blend(animation.scales, [&](int bone, const auto& moment) {
    Point& scale = bones[bone].own.scale;
    scale = between(scale, bones[bone].data->setup.scale * between(moment.from, moment.to, moment.way), weight);
  });
  jumpAll(animation.flipsX, [&](int bone, bool flip) { bones[bone].own.flipX = flip; });
  jumpAll(animation.flipsY, [&](int bone, bool flip) { bones[bone].own.flipY = flip; });

  auto& pulls = skeleton.pulls;
  blend(animation.pulls, [&](int constraint, const auto& moment) {
    float& mix = pulls[constraint].mix;
    // Not relative to the setup: the keys hold the mix itself.
    mix = between(mix, between(moment.from.mix, moment.to.mix, moment.way), weight);
  });
  jumpAll(animation.pulls, [&](int constraint, Pull pull) { pulls[constraint].bendPositive = pull.bendPositive; });
}

void Application::toSlots() const {
  auto& slots = skeleton.slots;
  blend(animation.colors, [&](int slot, const auto& moment) {
    for (float Color::*channel : {&Color::r, &Color::g, &Color::b, &Color::a}) {
      float& level = slots[slot].color.*channel;
      const float goal = between(moment.from.*channel, moment.to.*channel, moment.way);
      level = std::clamp(between(level, goal, weight), 0.f, 1.f);
    }
  });
  jumpAll(animation.attachments, [&](int slot, int key) { slots[slot].show(skeleton.findAttachment(key)); });
  jump(animation.drawOrders, [&](int, const std::vector<int>& order) { skeleton.drawOrder = order; });
}

void Application::toMeshes() const {
  for (const Deformation& timeline : animation.deformations) {
    Slot& slot = skeleton.slots[timeline.target];
    const auto moment = timeline.at(time);
    // The shifts belong to the points of one mesh, so they must not reach a slot that shows
    // another.
    if (!moment || slot.attachment != timeline.mesh) continue;
    // One shift for each point of the mesh. The keys may store fewer numbers, as Shifts gives 0
    // for the others.
    slot.shifts.resize(timeline.mesh->points.size());
    for (std::size_t i = 0; i < slot.shifts.size(); ++i)
      slot.shifts[i] = between(slot.shifts[i], between(moment->from[i], moment->to[i], moment->way), weight);
  }
}

}  // namespace

void Animation::apply(Skeleton& skeleton, float time, float weight, bool begunAnew) const {
  const Application application{*this, skeleton, time, weight, begunAnew};
  application.toBones();
  application.toSlots();
  application.toMeshes();  // after the slots have their attachments
}

}  // namespace kit::skeleton
