// Transitions that take a picture of a scene at the start and let it fade or be wiped away. When no picture can be
// made, the new scene just appears after the duration.
#pragma once
#include "engine/content2d/transitions/TransitionScene.h"

namespace engine {

class ProgressTimer;
class RenderTexture;
class Sprite;

class PictureTransition : public TransitionScene {
 protected:
  static RenderTexture* takePicture(Scene* scene);  // of the whole window; null when GL can't
};

class TransitionCrossFade : public TransitionKind<TransitionCrossFade, PictureTransition> {
 public:
  using Scene::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  void animate() override;

 private:
  bool hasPictures = false;  // they stand in for the scenes
};

// ---- Wipes ----

class TransitionProgress : public TransitionKind<TransitionProgress, PictureTransition> {
 protected:
  void sceneOrder() override { inSceneOnTop = false; }
  void animate() override;
  virtual void prepareProgress();  // whose picture, and from where to where it is wiped
  virtual ProgressTimer* makeProgressTimer(RenderTexture* picture);  // null: no wipe

  // The timer that all kinds begin with.
  static ProgressTimer* makeBar(RenderTexture* picture, const Vec2& midpoint, const Vec2& changeRate);
  static ProgressTimer* makeHand(RenderTexture* picture, bool reverse);

  Scene* captured = nullptr;  // one of the two
  float from = 0, to = 0;     // percent
};

class TransitionProgressRadialCCW : public TransitionKind<TransitionProgressRadialCCW, TransitionProgress> {
 protected:
  ProgressTimer* makeProgressTimer(RenderTexture* picture) override;
};
class TransitionProgressRadialCW : public TransitionKind<TransitionProgressRadialCW, TransitionProgress> {
 protected:
  ProgressTimer* makeProgressTimer(RenderTexture* picture) override;
};
class TransitionProgressHorizontal : public TransitionKind<TransitionProgressHorizontal, TransitionProgress> {
 protected:
  ProgressTimer* makeProgressTimer(RenderTexture* picture) override;
};
class TransitionProgressVertical : public TransitionKind<TransitionProgressVertical, TransitionProgress> {
 protected:
  ProgressTimer* makeProgressTimer(RenderTexture* picture) override;
};
// The new scene grows from the middle.
class TransitionProgressInOut : public TransitionKind<TransitionProgressInOut, TransitionProgress> {
 protected:
  void prepareProgress() override;
  ProgressTimer* makeProgressTimer(RenderTexture* picture) override;
};
// The old scene shrinks to the middle.
class TransitionProgressOutIn : public TransitionKind<TransitionProgressOutIn, TransitionProgress> {
 protected:
  ProgressTimer* makeProgressTimer(RenderTexture* picture) override;
};

}  // namespace engine
