// Calls the director's main loop once every so many refreshes of the screen.
#pragma once
#include <memory>

namespace kit {
class DisplayLink;
}

namespace engine {

class DirectorCaller {
 public:
  static DirectorCaller* sharedDirectorCaller();
  static void destroy();

  void startMainLoop();
  void stopMainLoop();
  void setAnimationInterval(double seconds);  // and starts the loop
  int getInterval() const { return interval; }

  DirectorCaller();
  ~DirectorCaller();

 private:
  void callDirector();

  std::unique_ptr<kit::DisplayLink> displayLink;
  int interval = 1;  // refreshes per call
};

}  // namespace engine
