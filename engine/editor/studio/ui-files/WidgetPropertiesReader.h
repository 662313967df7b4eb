// Builds the tree of one UI file for GUIReader, inside its Load. The two versions of the format differ in the classes
// that they know, in the keys of the options, and in where a child's position counts from.
#pragma once
#include <string>

#include "engine/editor/studio/formats/JsonCursor.h"

namespace engine::ui {
class Widget;
}

namespace studio {

class WidgetPropertiesReader {
 public:
  virtual ~WidgetPropertiesReader() = default;

  // Both take JSON text and binary JSON, and give null for a widget that can't be made.
  engine::ui::Widget* createWidget(const JsonCursor& document, const std::string& fileName);
  engine::ui::Widget* widgetFromJsonDictionary(const JsonCursor& record);  // with its children

 protected:
  virtual engine::ui::Widget* widgetFromOptions(const std::string& className, const JsonCursor& options) = 0;
  virtual void attach(engine::ui::Widget* parent, engine::ui::Widget* child) = 0;

  static engine::ui::Widget* createGUI(const std::string& className);  // from the ObjectFactory; also by an older name
};

// Before the version 0.2.5: a fixed list of classes, and JSON text only.
class WidgetPropertiesReader0250 : public WidgetPropertiesReader {
 protected:
  engine::ui::Widget* widgetFromOptions(const std::string& className, const JsonCursor& options) override;
  void attach(engine::ui::Widget* parent, engine::ui::Widget* child) override;
};

class WidgetPropertiesReader0300 : public WidgetPropertiesReader {
 protected:
  engine::ui::Widget* widgetFromOptions(const std::string& className, const JsonCursor& options) override;
  void attach(engine::ui::Widget* parent, engine::ui::Widget* child) override;
};

}  // namespace studio
