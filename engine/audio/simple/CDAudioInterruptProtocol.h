// What can be muted and switched off as one: engines, sources, and groups of them.
#pragma once
#include "engine/foundation/base/Ref.h"

namespace simpleaudio {

class CDAudioInterruptProtocol : public engine::Ref {
 public:
  virtual bool mute() const = 0;
  virtual void setMute(bool mute) = 0;  // silent, but time goes on
  virtual bool enabled() const = 0;
  virtual void setEnabled(bool enabled) = 0;  // switched off, it stops and plays nothing
};

}  // namespace simpleaudio
