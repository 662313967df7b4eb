// A UI action: a named animation of the widgets of one UI file, with an ActionNode for each of them. It starts them,
// looks in every frame whether all are done, and then ends or starts over. ActionManagerEx finds it by its name.
// It does not keep its widgets alive: when the last of them has gone it stops, without its completion function.
#pragma once
#include <string>

#include "engine/editor/studio/ui-actions/ActionNode.h"

namespace engine {
class CallFunc;
class Scheduler;
}  // namespace engine

namespace studio {

class ActionObject : public engine::Ref {
 public:
  ActionObject();
  ~ActionObject() override;

  // ---- Reading an element of "actionlist"; its widgets are looked for under the root ----
  void read(JsonCursor record, engine::Ref* root);
  void initWithDictionary(const kit::json::Value& record, engine::Ref* root) { read(record, root); }
  void initWithBinary(const BinaryJsonLoader* loader, const BinaryJsonNode* record, engine::Ref* root) {
    read({loader, record}, root);
  }

  // ---- Settings ----
  void setName(const std::string& value) { name = value; }
  const std::string& getName() const { return name; }
  void setLoop(bool value) { loop = value; }
  bool getLoop() const { return loop; }
  void setUnitTime(float seconds);  // of one frame index; ends the run under way
  float getUnitTime() const { return unitTime; }
  void addActionNode(ActionNode* node);
  void removeActionNode(ActionNode* node);

  // ---- Time, in seconds ----
  void setCurrentTime(float time) { currentTime = time; }
  float getCurrentTime() const { return currentTime; }  // what was set last: playing does not advance it
  float getTotalTime() const { return totalTime; }      // as it was read
  void updateToFrameByTime(float time);                 // puts the widgets into the state of that time

  // ---- Playing ----
  void play();                              // from the start
  void play(engine::CallFunc* completion);  // called at the end of every run, also of later plays
  void pause();                             // only changes what isPlaying tells: the widgets move on
  void stop();
  bool isPlaying() const { return playing; }
  void simulationActionUpdate(float delta);  // the look of each frame

 private:
  bool hasLostAllWidgets() const;

  engine::Vector<ActionNode*> nodes;
  std::string name;
  bool loop = false;
  bool playing = false;
  unsigned commands = 0;  // counts play, pause and stop: tells whether the completion function gave one
  float unitTime = 0.1f;
  float currentTime = 0;
  float totalTime = 0;
  engine::RefPtr<engine::Scheduler> scheduler;
  engine::RefPtr<engine::CallFunc> completionFunction;
};

}  // namespace studio
