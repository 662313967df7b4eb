// What the director knows of a scene transition: a scene that shows two others, one leaving and one coming, and at last
// makes room for the one that comes. TransitionScene has this as its second base.
//
// The director enters and exits the transition like any scene and leaves both scenes to it. A transition ends itself
// with Director::replaceScene(getInScene()). Any other change of scenes meanwhile ends it at once:
// completeTransition(), then onExit() as always; then the in-scene counts as the running scene, and the change happens
// from there.
#pragma once

namespace engine {

class Scene;

class SceneTransition {
 public:
  virtual ~SceneTransition() = default;

  virtual Scene* getInScene() const = 0;   // the director cleans it up when nothing brings it after all
  virtual Scene* getOutScene() const = 0;  // the director cleans it up when it is not coming back

  // Just before the transition enters. `outScene` is the scene that runs now, which may have changed since the
  // transition was made; null when there is none.
  virtual void beginTransition(Scene* outScene) = 0;

  // Gives both scenes their final place, size and visibility, as the end of the animation does. May come a second time.
  virtual void completeTransition() = 0;

  double secondsHalted = 0;  // for the director: how long the game's time has stood still
};

}  // namespace engine
