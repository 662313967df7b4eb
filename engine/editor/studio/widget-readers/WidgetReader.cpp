#include "engine/editor/studio/widget-readers/WidgetReader.h"

#include "engine/director/Director.h"
#include "engine/editor/studio/nodes/NodeReaders.h"
#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/foundation/base/ObjectFactory.h"

namespace studio {

using namespace engine;
using namespace engine::ui;

namespace {

const ObjectFactory::TInfo types[] = {
    {"WidgetReader", WidgetReader::createInstance},
    {"Widget", Widget::create},
};

Size sizeOf(const JsonOptions& options, bool adaptScreen) {
  return adaptScreen ? Director::getInstance()->getWinSize() : options.contentSize();
}

void setPercents(Widget* widget, const JsonOptions& options) {
  widget->setSizePercent(options.point("sizePercent"));
  widget->setPositionPercent(options.point("positionPercent"));
}

void setSize(Widget* widget, const JsonOptions& options) {
  widget->setContentSize(sizeOf(options, options.format == JsonOptions::JSON && options["adaptScreen"].asBool()));
}

void setPosition(Widget* widget, const JsonOptions& options) { widget->setPosition(options.position()); }
void setBinaryName(Widget* widget, const std::string& name) { widget->setName(name.empty() ? "default" : name); }

void setLayoutParameter(Widget* widget, const JsonCursor& record) {
  LayoutParameter* parameter = nullptr;
  const auto type = LayoutParameter::Type(record["type"].asInt());
  if (type == LayoutParameter::Type::LINEAR) {
    auto* linear = LinearLayoutParameter::create();
    linear->setGravity(LinearLayoutParameter::LinearGravity(record["gravity"].asInt()));
    parameter = linear;
  } else if (type == LayoutParameter::Type::RELATIVE) {
    auto* relative = RelativeLayoutParameter::create();
    relative->setRelativeName(record["relativeName"].asText());
    relative->setRelativeToWidgetName(record["relativeToName"].asText());
    relative->setAlign(RelativeLayoutParameter::RelativeAlign(record["align"].asInt()));
    parameter = relative;
  }
  if (!parameter) return;
  parameter->setMargin({record["marginLeft"].asFloat(), record["marginTop"].asFloat(), record["marginRight"].asFloat(),
                        record["marginDown"].asFloat()});
  widget->setLayoutParameter(parameter);
}

constexpr Property common[] = {
    property<&Widget::ignoreContentAdaptWithSize>("ignoreSize", ifPresent, ifPresent),
    property<&Widget::setSizeType>("sizeType", 0, never),
    property<&Widget::setPositionType>("positionType", 0, never),
    step<setPercents>(always, never),
    step<setSize>(always, always),
    property<&Widget::setTag>("tag", 0, 0),
    property<&Widget::setActionTag>("actiontag", 0, 0),
    property<&Widget::setTouchEnabled>("touchAble", false, false),
    property<&Widget::setName>("name", "default", "default", never),
    binaryProperty<setBinaryName>("name"),
    step<setPosition>(always, always),
    property<&Widget::setScaleX>("scaleX", 1, ifPresent),
    property<&Widget::setScaleY>("scaleY", 1, ifPresent),
    property<&Widget::setRotation>("rotation", 0, ifPresent),
    property<&Widget::setVisible>("visible", ifPresent, ifPresent),
    property<&Widget::setLocalZOrder>("ZOrder", 0, 0),
    property<setLayoutParameter>("layoutParameter", ifPresent, never),
};

constexpr Property mirroring[] = {
    property<&Widget::setFlippedX>("flipX", false, false),
    property<&Widget::setFlippedY>("flipY", false, false),
};

void setBinaryGeometry(Widget* widget, const JsonOptions& options, bool adaptScreen) {
  const Vec2 position = options.position(widget->getPosition());  // before a percent can move it
  setPercents(widget, options);
  if (!widget->isIgnoreContentAdaptWithSize()) widget->setContentSize(sizeOf(options, adaptScreen));
  widget->setPosition(position);
}

void setColorAndAnchorPoint(Widget* widget, const JsonOptions& options) {
  if (options["opacity"].exists()) widget->setOpacity(std::uint8_t(options["opacity"].asInt()));
  widget->setColor(options.color("color"));
  WidgetReader::setAnchorPointForWidget(widget, options.cursor);
}

}  // namespace

// ---- JSON text ----

void WidgetReader::setPropsFromJsonDictionary(Widget* widget, const JsonCursor& options) {
  applyInRowOrder(widget, {options, JsonOptions::JSON}, common);
}

void WidgetReader::setColorPropsFromJsonDictionary(Widget* widget, const JsonCursor& cursor) {
  const JsonOptions options(cursor, JsonOptions::JSON);
  setColorAndAnchorPoint(widget, options);
  applyInRowOrder(widget, options, mirroring);
}

void WidgetReader::setPropsFromOldJsonDictionary(Widget* widget, const JsonCursor& options) {
  applyInRowOrder(widget, {options, JsonOptions::OLD_JSON}, common);
}

void WidgetReader::setAnchorPointForWidget(Widget* widget, const JsonCursor& options) {
  const JsonCursor x = options["anchorPointX"];
  const JsonCursor y = options["anchorPointY"];
  const Vec2 before = widget->getAnchorPoint();
  widget->setAnchorPoint({x.exists() ? x.asFloat() : before.x, y.exists() ? y.asFloat() : before.y});
}

// ---- Binary JSON ----

void WidgetReader::setPropsFromBinary(Widget* widget, const JsonCursor& cursor) {
  const JsonOptions options(cursor, JsonOptions::BINARY);
  widget->setColor(Color3B::WHITE);
  applyInFileOrder(widget, options, {common});
  setBinaryGeometry(widget, options, false);
}

void WidgetReader::beginSetBasicProperties(Widget* widget, const JsonOptions& options, Properties own) {
  widget->setColor(Color3B::WHITE);
  applyInFileOrder(widget, options, {common, mirroring, own});
}

void WidgetReader::endSetBasicProperties(Widget* widget, const JsonOptions& options, bool adaptScreen) {
  setBinaryGeometry(widget, options, adaptScreen);
  setColorAndAnchorPoint(widget, options);
}

// ---- Design XML and flat buffers ----

csb::OptionsOffset WidgetReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  return createCommonOptions(element, builder).o;
}

void WidgetReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  setCommonProps(static_cast<Widget*>(node), &tableOf(options));
}

Node* WidgetReader::createNodeWithFlatBuffers(const csb::AnyOptions* options) {
  Widget* widget = Widget::create();
  setPropsWithFlatBuffers(widget, options);
  return widget;
}

int WidgetReader::getResourceType(const std::string& designType) const {
  return FlatBuffersSerializer::getInstance()->getResourceType(designType);
}

flatbuffers::Offset<csb::WidgetOptions> WidgetReader::createCommonOptions(const DesignElement& element,
                                                                          csb::Builder& builder) {
  return NodeReader::createCommonOptions(element, builder, NodeReader::WITH_CALLBACKS);
}

// The size is left to the reader of each class: most widgets keep that of their picture.
void WidgetReader::setCommonProps(Widget* widget, const csb::WidgetOptions* table) {
  const csb::WidgetOptions& options = csb::orEmpty(table);
  const Vec2 scale = csb::toVec2(options.scale());
  const Vec2 rotationSkew = csb::toVec2(options.rotationSkew());
  widget->setCascadeColorEnabled(true);
  widget->setCascadeOpacityEnabled(true);
  widget->setAnchorPoint({0, 0});
  widget->setUnifySizeEnabled(true);
  widget->ignoreContentAdaptWithSize(options.ignoreSize());
  widget->setTag(options.tag());
  widget->setActionTag(options.actionTag());
  widget->setUserObject(timeline::ActionTimelineData::create(options.actionTag()));
  widget->setTouchEnabled(options.touchEnabled());
  widget->setName(csb::text(options.name()));
  widget->setPosition(csb::toVec2(options.position()));
  widget->setScaleX(scale.x);
  widget->setScaleY(scale.y);
  widget->setRotationSkewX(rotationSkew.x);
  widget->setRotationSkewY(rotationSkew.y);
  widget->setVisible(options.visible());
  widget->setLocalZOrder(options.zOrder());
  widget->setColor(csb::toColor(options.color()));
  widget->setOpacity(options.alpha());
  widget->setAnchorPoint(csb::toVec2(options.anchorPoint()));
  widget->setFlippedX(options.flipX());
  widget->setFlippedY(options.flipY());
  widget->setCallbackType(csb::text(options.callBackType()));
  widget->setCallbackName(csb::text(options.callBackName()));
}

// The common options leave unify size on, with which a widget would go on ignoring its size.
void WidgetReader::allowOwnSize(Widget* widget) {
  widget->setUnifySizeEnabled(false);
  widget->ignoreContentAdaptWithSize(false);
}

// ---- What several tables have ----

csb::Color WidgetReader::designColor(const DesignElement& element, int missingChannel) {
  const auto channel = [&](const char* name) { return std::uint8_t(element.integer(name, missingChannel)); };
  return {255, channel("R"), channel("G"), channel("B")};
}

WidgetReader::Stretching::Stretching(const DesignElement& element)
    : enabled(element.flag("Scale9Enable")),
      capInsets(element.number("Scale9OriginX"), element.number("Scale9OriginY"), element.number("Scale9Width"),
                element.number("Scale9Height")) {
  if (enabled) size = csb::FlatSize(element.child("Size").number("X"), element.child("Size").number("Y"));
}

}  // namespace studio
