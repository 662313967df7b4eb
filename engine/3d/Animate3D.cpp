#include "engine/3d/Animate3D.h"

#include <cfloat>

#include "engine/3d/Skeleton3D.h"
#include "engine/3d/Sprite3D.h"
#include "engine/director/Director.h"

namespace engine {

// ---- Creation ----

namespace {

float upTo(float most, float value) { return value > 0 ? std::min(value, most) : 0; }  // 0 also for no number

}  // namespace

Animate3D* Animate3D::create(Animation3D* animation) {
  if (!animation) return nullptr;
  auto* action = autoreleased(new Animate3D);
  action->animation = animation;
  action->initWithDuration(animation->getDuration());
  return action;
}

Animate3D* Animate3D::create(Animation3D* animation, float fromTime, float duration) {
  Animate3D* action = create(animation);
  const float whole = action ? animation->getDuration() : 0;
  if (whole == 0) return action;
  const float from = upTo(whole, fromTime), seconds = upTo(whole - from, fromTime < 0 ? duration + fromTime : duration);
  action->start = from / whole;
  action->length = seconds / whole;
  action->initWithDuration(seconds);
  return action;
}

Animate3D* Animate3D::createWithFrames(Animation3D* animation, int startFrame, int endFrame, float frameRate) {
  const float perFrame = frameRate > 0 ? 1 / frameRate : 0;
  return create(animation, float(startFrame) * perFrame, (float(endFrame) - float(startFrame)) * perFrame);
}

Animate3D::Animate3D() = default;
Animate3D::~Animate3D() = default;

Animate3D* Animate3D::clone() const {
  Animate3D* copy = create(animation);
  copy->start = start;
  copy->length = length;
  copy->speed = speed;
  copy->playsReverse = playsReverse;
  copy->weight = weight;
  copy->duration = duration;
  copy->elapsed = elapsed;
  return copy;
}

Animate3D* Animate3D::reverse() const {
  Animate3D* copy = clone();
  copy->playsReverse = !playsReverse;
  return copy;
}

void Animate3D::setSpeed(float value) {
  speed = std::abs(value);
  playsReverse = value < 0;
}

// ---- Playing ----

void Animate3D::startWithTarget(Node* node) {
  // A repeating action starts it anew in the frame in which it reached an end, with or without a stop in between.
  const bool comesRound = (lastTime == 1 || lastTime == 0) && lastFrame == Director::getInstance()->getTotalFrames();
  ActionInterval::startWithTarget(node);
  lastTime.reset();
  tracks.clear();
  sprite = dynamic_cast<Sprite3D*>(node);
  if (!sprite) return;
  if (const Skeleton3D* skeleton = sprite->getSkeleton())
    for (unsigned i = 0; Bone3D* bone = skeleton->getBoneByIndex(i); ++i)
      if (const auto* curves = animation->getBoneCurves(bone->getName())) tracks.push_back({bone, curves});
  sprite->getCrossFade().started(*this, comesRound);
}

void Animate3D::step(float delta) { ActionInterval::step(delta * speed); }

void Animate3D::update(float time) {
  if (!target || !sprite) return;
  sprite->getCrossFade().updated(*this);
  if (state != State::RUNNING) advanceFade(time);
  lastTime = time;
  lastFrame = Director::getInstance()->getTotalFrames();
  if (weight > 0) post(start + (playsReverse ? 1 - time : time) * length);
}

void Animate3D::post(float fraction) {
  for (const auto& [bone, curves] : tracks) {
    float move[3] = {}, turn[4] = {0, 0, 0, 1}, size[3] = {1, 1, 1};
    if (curves->translation) curves->translation->evaluate(fraction, move, CurveInterpolation::LINEAR);
    if (curves->rotation) curves->rotation->evaluate(fraction, turn, CurveInterpolation::SLERP);
    if (curves->scale) curves->scale->evaluate(fraction, size, CurveInterpolation::LINEAR);
    const Vec3 translation(move[0], move[1], move[2]), scale(size[0], size[1], size[2]);
    const Quaternion rotation(turn[0], turn[1], turn[2], turn[3]);
    bone->setBlendState(&translation, &rotation, &scale, this, weight);
  }
}

// ---- Fading ----

void Animate3D::enter(State value) {
  state = value;
  if (state != State::FADE_OUT) weight = state == State::RUNNING ? 1 : 0;
  fadeFrom = weight;
  fadeSeconds = 0;
  fadeCounts = false;
}

void Animate3D::advanceFade(float time) {
  // A single pose has no time of its own in which it could fade.
  if (fadeCounts && lastTime)
    fadeSeconds += duration > FLT_EPSILON ? std::abs(time - *lastTime) * duration : getTransitionTime();
  if (time > 0) fadeCounts = true;
  const float done = upTo(1, fadeSeconds / getTransitionTime());
  weight = state == State::FADE_IN ? done : fadeFrom * (1 - done);
  if (state == State::FADE_IN && done == 1) state = State::RUNNING;
}

}  // namespace engine
