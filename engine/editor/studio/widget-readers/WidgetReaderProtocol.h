// What a widget's reader does for UI files and JSON node files, beside what NodeReaderProtocol.h asks of it. The
// folder of their pictures is Load::state().uiFolder.
#pragma once
#include "engine/editor/studio/formats/JsonCursor.h"

namespace engine::ui {
class Widget;
}

namespace studio {

class WidgetReaderProtocol {
 public:
  virtual ~WidgetReaderProtocol() = default;

  // `options` is the member of that name in the widget's record. Defaults and order differ between the two.
  virtual void setPropsFromJsonDictionary(engine::ui::Widget* widget, const JsonCursor& options) = 0;
  virtual void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) = 0;
};

}  // namespace studio
