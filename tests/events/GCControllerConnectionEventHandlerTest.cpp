#include "engine/events/GCControllerConnectionEventHandler.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "kit/drive.h"

using Observer = engine::GCControllerConnectionEventHandler;

TEST(ControllerConnections, AreToldAndTheServiceRunsOnlyWhileSomebodyObserves) {
  kit::drive::turn();
  EXPECT_FALSE(SDL_WasInit(SDL_INIT_GAMECONTROLLER));
  std::vector<int> came, left;
  Observer::getInstance()->observerConnection([&](auto& controller) { came.push_back(controller.id); },
                                              [&](auto& controller) {
                                                left.push_back(controller.id);
                                                Observer::destroyInstance();
                                              });
  kit::drive::turn();
  came.clear();  // those of this machine

  const int place = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
  const std::vector<int> plugged = {SDL_JoystickGetDeviceInstanceID(place)};
  kit::drive::turn();
  EXPECT_EQ(plugged, came);
  EXPECT_TRUE(left.empty());
  SDL_JoystickDetachVirtual(place);
  kit::drive::turn();
  EXPECT_EQ(plugged, left);
  EXPECT_FALSE(SDL_WasInit(SDL_INIT_GAMECONTROLLER));
}
