/*
 * Creates layout parameters and copies them. clone has the virtual createCloneInstance make a new
 * object of the right kind, then fills it through copyProperties, in which the derived classes
 * call the base before copying their own fields.
 */
#include "engine/ui/layout/LayoutParameter.h"

#include "engine/foundation/base/make.h"

namespace engine::ui {

LayoutParameter* LayoutParameter::create() { return autoreleased(new LayoutParameter(Type::NONE)); }

LayoutParameter* LayoutParameter::clone() {
  LayoutParameter* copy = createCloneInstance();
  copy->copyProperties(this);
  return copy;
}

void LayoutParameter::copyProperties(LayoutParameter* model) {
  if (model) margin = model->margin;
}

LinearLayoutParameter* LinearLayoutParameter::create() { return autoreleased(new LinearLayoutParameter); }

void LinearLayoutParameter::copyProperties(LayoutParameter* model) {
  LayoutParameter::copyProperties(model);
  // The cast gives null for a null model or one of another kind; the latter still hands over its
  // margin.
  if (auto* linear = dynamic_cast<LinearLayoutParameter*>(model)) gravity = linear->gravity;
}

RelativeLayoutParameter* RelativeLayoutParameter::create() { return autoreleased(new RelativeLayoutParameter); }

void RelativeLayoutParameter::copyProperties(LayoutParameter* model) {
  LayoutParameter::copyProperties(model);
  auto* relative = dynamic_cast<RelativeLayoutParameter*>(model);
  if (!relative) return;
  align = relative->align;
  relativeName = relative->relativeName;
  relativeToWidgetName = relative->relativeToWidgetName;
}

}  // namespace engine::ui
