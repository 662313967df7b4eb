// Tells a Layout how to place one widget: the margins around it and, by kind, its side in a row or a stack, or its
// place against the parent or a named sibling. Give it to the widget with setLayoutParameter.
// A change takes effect at the layout's next pass: ask for one with requestDoLayout.
#pragma once
#include <string>

#include "engine/foundation/base/Ref.h"

namespace engine::ui {

struct Margin {
  float left = 0, top = 0, right = 0, bottom = 0;
  bool operator==(const Margin&) const = default;
};

class LayoutParameter : public Ref {
 public:
  enum class Type { NONE, LINEAR, RELATIVE };

  static LayoutParameter* create();
  LayoutParameter* clone();
  virtual LayoutParameter* createCloneInstance() { return create(); }
  virtual void copyProperties(LayoutParameter* model);

  void setMargin(const Margin& value) { margin = value; }
  const Margin& getMargin() const { return margin; }
  Type getLayoutType() const { return layoutParameterKind; }

 protected:
  explicit LayoutParameter(Type kind) : layoutParameterKind(kind) {}

 private:
  Margin margin;
  const Type layoutParameterKind;
};

class LinearLayoutParameter : public LayoutParameter {
 public:
  // The side on which a widget stands. In a stack, TOP, BOTTOM and CENTER_VERTICAL count as LEFT; in a row, the others
  // count as TOP.
  enum class LinearGravity { NONE, LEFT, TOP, RIGHT, BOTTOM, CENTER_VERTICAL, CENTER_HORIZONTAL };

  static LinearLayoutParameter* create();
  LayoutParameter* createCloneInstance() override { return create(); }
  void copyProperties(LayoutParameter* model) override;

  void setGravity(LinearGravity value) { gravity = value; }
  LinearGravity getGravity() const { return gravity; }

 private:
  LinearLayoutParameter() : LayoutParameter(Type::LINEAR) {}

  LinearGravity gravity = LinearGravity::NONE;
};

class RelativeLayoutParameter : public LayoutParameter {
 public:
  enum class RelativeAlign {
    NONE,  // as PARENT_TOP_LEFT
    PARENT_TOP_LEFT,
    PARENT_TOP_CENTER,
    PARENT_TOP_RIGHT,
    PARENT_LEFT_CENTER,
    PARENT_CENTER,
    PARENT_RIGHT_CENTER,
    PARENT_BOTTOM_LEFT,
    PARENT_BOTTOM_CENTER,
    PARENT_BOTTOM_RIGHT,
    ABOVE_LEFT,  // this and all below: beside another widget; the last word names the edges in line
    ABOVE_CENTER,
    ABOVE_RIGHT,
    LEFT_OF_TOP,
    LEFT_OF_CENTER,
    LEFT_OF_BOTTOM,
    RIGHT_OF_TOP,
    RIGHT_OF_CENTER,
    RIGHT_OF_BOTTOM,
    BELOW_LEFT,
    BELOW_CENTER,
    BELOW_RIGHT,
  };

  static RelativeLayoutParameter* create();
  LayoutParameter* createCloneInstance() override { return create(); }
  void copyProperties(LayoutParameter* model) override;

  void setAlign(RelativeAlign value) { align = value; }
  RelativeAlign getAlign() const { return align; }
  void setRelativeToWidgetName(const std::string& name) { relativeToWidgetName = name; }  // the sibling's relative name
  const std::string& getRelativeToWidgetName() const { return relativeToWidgetName; }
  void setRelativeName(const std::string& name) { relativeName = name; }  // by which siblings know this widget
  const std::string& getRelativeName() const { return relativeName; }

 private:
  RelativeLayoutParameter() : LayoutParameter(Type::RELATIVE) {}

  RelativeAlign align = RelativeAlign::NONE;
  std::string relativeToWidgetName, relativeName;
};

// What a layout manager needs of the things it places.
class LayoutParameterProtocol {
 public:
  virtual LayoutParameter* getLayoutParameter() const = 0;

 protected:
  ~LayoutParameterProtocol() = default;
};

}  // namespace engine::ui
