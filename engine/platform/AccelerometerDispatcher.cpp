#include "engine/platform/AccelerometerDispatcher.h"

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "kit/device.h"

namespace engine {

void AccelerometerDispatcher::setAccelerometerEnabled(bool enabled) {
  if (enabled)
    kit::startAccelerometer([](const kit::Tilt& sample) { getInstance()->accelerometer(sample); });
  else
    kit::stopAccelerometer();
}

void AccelerometerDispatcher::setAccelerometerInterval(float seconds) { kit::setAccelerometerInterval(seconds); }

void AccelerometerDispatcher::accelerometer(const kit::Tilt& sample) {
  if (!Director::hasInstance()) return;
  Acceleration turned = {sample.x, sample.y, sample.z, sample.time};
  switch (kit::orientation()) {
    case kit::Orientation::Portrait:
      break;
    case kit::Orientation::PortraitUpsideDown:
      turned.x = -sample.x;
      turned.y = -sample.y;
      break;
    case kit::Orientation::LandscapeRight:
      turned.x = -sample.y;
      turned.y = sample.x;
      break;
    case kit::Orientation::LandscapeLeft:
      turned.x = sample.y;
      turned.y = -sample.x;
      break;
  }
  const auto event = RefPtr<EventAcceleration>::adopt(new EventAcceleration(turned));
  Director::getInstance()->getEventDispatcher()->dispatchEvent(event);
}

}  // namespace engine
