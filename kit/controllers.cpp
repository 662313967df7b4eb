#include "kit/controllers.h"

#include <cstdio>
#include <map>

#include "kit/internal.h"

namespace kit {

namespace {

struct Service {
  Service() : started(internal::startVideo() && SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0) {
    if (!started) fprintf(stderr, "game controllers are not seen: %s\n", SDL_GetError());
  }
  ~Service() {
    if (started) SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
  }

  const bool started;
  Signal<ControllerNotice> notices;
  std::map<int, GameController> connected;  // by id: one that is gone can't be asked for its name
};

std::weak_ptr<Service> running;

}  // namespace

std::shared_ptr<void> observeControllers(Signal<ControllerNotice>::Listener listener) {
  auto service = running.lock();
  if (!service) running = service = std::make_shared<Service>();
  using Observation = std::pair<std::shared_ptr<Service>, Signal<ControllerNotice>::Listening>;
  return std::make_shared<Observation>(service, service->notices.listen(std::move(listener)));
}

void internal::reportController(const SDL_JoyDeviceEvent& event) {
  const auto service = running.lock();
  if (!service) return;
  if (event.type == SDL_JOYDEVICEREMOVED) {
    if (const auto gone = service->connected.extract(event.which)) service->notices.tell({gone.mapped(), false});
  } else if (SDL_IsGameController(event.which)) {  // here it is a place in the system's list
    const char* name = SDL_GameControllerNameForIndex(event.which);
    const GameController controller = {SDL_JoystickGetDeviceInstanceID(event.which), name ? name : ""};
    if (service->connected.emplace(controller.id, controller).second) service->notices.tell({controller, true});
  }
}

}  // namespace kit
