// Several things that are muted and switched off as one.
#pragma once
#include <utility>

#include "engine/audio/simple/CDAudioInterruptProtocol.h"
#include "engine/foundation/base/Vector.h"

namespace simpleaudio {

class CDAudioInterruptTargetGroup : public CDAudioInterruptProtocol {
 public:
  void addAudioInterruptTarget(CDAudioInterruptProtocol* target) {
    target->setMute(muted);
    target->setEnabled(switchedOn);
    children.pushBack(target);
  }
  void removeAudioInterruptTarget(CDAudioInterruptProtocol* target) { children.eraseObject(target); }

  bool mute() const override { return muted; }
  void setMute(bool mute) override {
    if (std::exchange(muted, mute) == mute) return;
    for (auto* child : children) child->setMute(mute);
  }
  bool enabled() const override { return switchedOn; }
  void setEnabled(bool enabled) override {
    if (std::exchange(switchedOn, enabled) == enabled) return;
    for (auto* child : children) child->setEnabled(enabled);
  }

 private:
  engine::Vector<CDAudioInterruptProtocol*> children;
  bool muted = false, switchedOn = true;
};

}  // namespace simpleaudio
