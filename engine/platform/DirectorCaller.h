// Calls the director's main loop once every so many refreshes of the screen.
#pragma once
#include <memory>

#include "engine/foundation/base/Singleton.h"

namespace kit {
class DisplayLink;
}

namespace engine {

class DirectorCaller : public Singleton<DirectorCaller> {
 public:
  void startMainLoop();
  void stopMainLoop();
  void setAnimationInterval(double seconds);  // and starts the loop
  int getInterval() const { return interval; }
  void setInterval(int refreshes) { interval = refreshes; }  // counts from the next start

  DirectorCaller();
  ~DirectorCaller();  // ends the loop

 private:
  std::unique_ptr<kit::DisplayLink> displayLink;
  int interval = 1;  // refreshes per call
};

}  // namespace engine
