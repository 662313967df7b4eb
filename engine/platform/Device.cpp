#include "engine/platform/Device.h"

#include "engine/director/Configuration.h"
#include "engine/foundation/base/numbers.h"
#include "engine/platform/AccelerometerDispatcher.h"
#include "engine/platform/FontDefinition.h"
#include "kit/device.h"
#include "kit/surface.h"
#include "kit/text.h"

namespace engine {

int Device::getDPI() {
  static const int density = toInt(kit::mainScreen().scale * (kit::isPad() ? 132 : 163));
  return density;
}

void Device::setAccelerometerEnabled(bool enabled) {
  AccelerometerDispatcher::getInstance()->setAccelerometerEnabled(enabled);
}
void Device::setAccelerometerInterval(float seconds) {
  AccelerometerDispatcher::getInstance()->setAccelerometerInterval(seconds);
}
void Device::setKeepScreenOn(bool keep) { kit::setIdleTimerDisabled(keep); }

Data Device::getTextureDataForText(const std::string& text, const FontDefinition& definition, TextAlign align,
                                   int& width, int& height, bool& hasPremultipliedAlpha) {
  kit::TextStyle style;
  style.font = definition.fontName;
  style.size = definition.fontSize;
  style.width = toInt(definition.fontDimensions.width);
  style.height = toInt(definition.fontDimensions.height);
  style.horizontal = decltype(style.horizontal)(int(align) & 15);
  style.vertical = decltype(style.vertical)(int(align) >> 4);
  style.fill = {definition.fontFillColor.r, definition.fontFillColor.g, definition.fontFillColor.b};
  if (definition.strokeEnabled) {
    style.stroke = definition.strokeSize;
    style.strokeColor = {definition.strokeColor.r, definition.strokeColor.g, definition.strokeColor.b};
  }
  const int largest = Configuration::getInstance()->getMaxTextureSize();
  if (largest > 0) style.largestSide = largest;

  const kit::Bitmap bitmap = kit::drawText(text, style);
  Data data;
  if (bitmap.pixels.empty()) return data;
  width = bitmap.width;
  height = bitmap.height;
  hasPremultipliedAlpha = true;
  data.copy(bitmap.pixels.data(), std::ptrdiff_t(bitmap.pixels.size()));
  return data;
}

}  // namespace engine
