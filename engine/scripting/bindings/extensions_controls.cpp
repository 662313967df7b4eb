// The controls of engine/extensions.
#include "engine/events/Touch.h"
#include "engine/extensions/ControlButton.h"
#include "engine/extensions/ControlColourPicker.h"
#include "engine/extensions/ControlPotentiometer.h"
#include "engine/extensions/ControlSlider.h"
#include "engine/extensions/ControlStepper.h"
#include "engine/extensions/ControlSwitch.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/ui/Scale9Sprite.h"

namespace engine::script {

namespace {

using namespace extension;
using File = const std::string&;

// Exposes the extension controls, from buttons to colour pickers, to Lua. Tables pair C++ members
// with script names, and bindExtensionsControls registers Control first and the other classes as
// its children. Events take a path of their own: a script passes a sum of event bits, and
// kindOfBit turns the position of a bit into the HandlerType under which ScriptHandlerMgr keeps
// the function. Bit 0 gives CONTROL_EVENT_BASE itself and bit 3 gives the base plus 3, so the enum
// must reserve CONTROL_EVENT_COUNT consecutive values from there.
HandlerType kindOfBit(int bit) { return HandlerType(int(HandlerType::CONTROL_EVENT_BASE) + bit); }

// One call can register a function for several events. With events = 5, bits 0 and 2 are set, so
// the function is stored twice, under the base and under the base plus 2. Bits from
// CONTROL_EVENT_COUNT upwards are not looked at, and a sum of 0 registers nothing.
void registerHandler(Control& control, Handler handler, Lax<ControlEventBits> events) {
  for (int bit = 0; bit < CONTROL_EVENT_COUNT; ++bit)
    if (hasBit(events, bit)) ScriptHandlerMgr::getInstance()->registerScriptHandler(&control, handler, kindOfBit(bit));
}

// The return ends the loop at the first set bit. With events = 6, bit 1 is unregistered and bit 2
// keeps its function, so a script that registered for several events calls this once for each. If
// no bit in range is set, nothing happens.
void unregisterHandler(Control& control, Lax<ControlEventBits> events) {  // of the lowest event only
  for (int bit = 0; bit < CONTROL_EVENT_COUNT; ++bit)
    if (hasBit(events, bit)) return ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&control, kindOfBit(bit));
}

// These rows are the base of all the controls below, so event handling is bound once for all of
// them. Registering expects two arguments, the function and the events. Unregistering expects only
// the event, because a stored function is found by control and kind. Both rows carry their own
// message for a wrong count.
constexpr Row control[] = {
    st<&Control::create>("create"),
    fn<&Control::setEnabled>("setEnabled"),
    fn<&Control::isEnabled>("isEnabled"),
    fn<&Control::setSelected>("setSelected"),
    fn<&Control::isSelected>("isSelected"),
    fn<&Control::setHighlighted>("setHighlighted"),
    fn<&Control::isHighlighted>("isHighlighted"),
    fn<&Control::getState>("getState"),
    fn<&Control::needsLayout>("needsLayout"),
    fn<&Control::hasVisibleParents>("hasVisibleParents"),
    fn<&Control::sendActionsForControlEvents>("sendActionsForControlEvents"),
    own<registerHandler>("registerControlEventHandler",
                         "%s function of Control has wrong number of arguments: %d, was expecting %d\n", 2)
        .takes("(function(control, events), events: sum of ControlEventBits)"),
    own<unregisterHandler>("unregisterControlEventHandler",
                           "%s function of Control  has wrong number of arguments: %d, was expecting %d\n", 1)
        .takes("(event: one of ControlEventBits)"),
    fn<needs<&Control::getTouchLocation>>("getTouchLocation"),
    fn<needs<&Control::isTouchInside>>("isTouchInside"),
};

// create has forms for zero, one, two and three arguments, so the count alone selects the
// overload: nothing, a Scale9Sprite, a node with a Scale9Sprite, or two strings and a float. The
// two forms that take objects go through needs. A further form of one of these lengths could no
// longer be told apart by count.
constexpr Row controlButton[] = {
    stOver<as<ControlButton*()>(&ControlButton::create),
           needs<as<ControlButton*(ui::Scale9Sprite*)>(&ControlButton::create)>,
           needs<as<ControlButton*(Node*, ui::Scale9Sprite*)>(&ControlButton::create)>,
           as<ControlButton*(const std::string&, const std::string&, float)>(&ControlButton::create)>("create", 3),
    fn<&ControlButton::setTitleForState>("setTitleForState"),
    fn<&ControlButton::getTitleForState>("getTitleForState"),
    fn<&ControlButton::setTitleColorForState>("setTitleColorForState"),
    fn<&ControlButton::getTitleColorForState>("getTitleColorForState"),
    fn<needs<&ControlButton::setTitleLabelForState>>("setTitleLabelForState"),
    fn<&ControlButton::getTitleLabelForState>("getTitleLabelForState"),
    fn<&ControlButton::setTitleTTFForState>("setTitleTTFForState"),
    fn<&ControlButton::getTitleTTFForState>("getTitleTTFForState"),
    fn<&ControlButton::setTitleTTFSizeForState>("setTitleTTFSizeForState"),
    fn<&ControlButton::getTitleTTFSizeForState>("getTitleTTFSizeForState"),
    fn<&ControlButton::setTitleBMFontForState>("setTitleBMFontForState"),
    fn<&ControlButton::getTitleBMFontForState>("getTitleBMFontForState"),
    fn<needs<&ControlButton::setBackgroundSpriteForState>>("setBackgroundSpriteForState"),
    fn<&ControlButton::getBackgroundSpriteForState>("getBackgroundSpriteForState"),
    fn<needs<&ControlButton::setBackgroundSpriteFrameForState>>("setBackgroundSpriteFrameForState"),
    fn<&ControlButton::getCurrentTitle>("getCurrentTitle"),
    fn<&ControlButton::getCurrentTitleColor>("getCurrentTitleColor"),
    fn<needs<&ControlButton::setTitleLabel>>("setTitleLabel"),
    fn<&ControlButton::getTitleLabel>("getTitleLabel"),
    fn<needs<&ControlButton::setBackgroundSprite>>("setBackgroundSprite"),
    fn<&ControlButton::getBackgroundSprite>("getBackgroundSprite"),
    fn<&ControlButton::setMargins>("setMargins"),
    fn<&ControlButton::getVerticalMargin>("getVerticalMargin"),
    fn<&ControlButton::getHorizontalOrigin>("getHorizontalOrigin"),
    fn<&ControlButton::setPreferredSize>("setPreferredSize"),
    fn<&ControlButton::getPreferredSize>("getPreferredSize"),
    fn<&ControlButton::setLabelAnchorPoint>("setLabelAnchorPoint"),
    fn<&ControlButton::getLabelAnchorPoint>("getLabelAnchorPoint"),
    fn<&ControlButton::setAdjustBackgroundImage>("setAdjustBackgroundImage"),
    fn<&ControlButton::doesAdjustBackgroundImage>("doesAdjustBackgroundImage"),
    fn<&ControlButton::setZoomOnTouchDown>("setZoomOnTouchDown"),
    fn<&ControlButton::getZoomOnTouchDown>("getZoomOnTouchDown"),
    fn<&ControlButton::setScaleRatio>("setScaleRatio"),
    fn<&ControlButton::getScaleRatio>("getScaleRatio"),
    fn<&ControlButton::isPushed>("isPushed"),
};

// ---- Values ----

constexpr Row controlSlider[] = {
    stOver<needs<as<ControlSlider*(Sprite*, Sprite*, Sprite*)>(&ControlSlider::create)>,
           as<ControlSlider*(File, File, File)>(&ControlSlider::create),
           needs<as<ControlSlider*(Sprite*, Sprite*, Sprite*, Sprite*)>(&ControlSlider::create)>,
           as<ControlSlider*(File, File, File, File)>(&ControlSlider::create)>("create", 4),
    fn<&ControlSlider::setValue>("setValue"),
    fn<&ControlSlider::getValue>("getValue"),
    fn<&ControlSlider::setMinimumValue>("setMinimumValue"),
    fn<&ControlSlider::getMinimumValue>("getMinimumValue"),
    fn<&ControlSlider::setMaximumValue>("setMaximumValue"),
    fn<&ControlSlider::getMaximumValue>("getMaximumValue"),
    fn<&ControlSlider::setMinimumAllowedValue>("setMinimumAllowedValue"),
    fn<&ControlSlider::getMinimumAllowedValue>("getMinimumAllowedValue"),
    fn<&ControlSlider::setMaximumAllowedValue>("setMaximumAllowedValue"),
    fn<&ControlSlider::getMaximumAllowedValue>("getMaximumAllowedValue"),
    fn<needs<&ControlSlider::setThumbSprite>>("setThumbSprite"),
    fn<&ControlSlider::getThumbSprite>("getThumbSprite"),
    fn<needs<&ControlSlider::setSelectedThumbSprite>>("setSelectedThumbSprite"),
    fn<&ControlSlider::getSelectedThumbSprite>("getSelectedThumbSprite"),
    fn<needs<&ControlSlider::setProgressSprite>>("setProgressSprite"),
    fn<&ControlSlider::getProgressSprite>("getProgressSprite"),
    fn<needs<&ControlSlider::setBackgroundSprite>>("setBackgroundSprite"),
    fn<&ControlSlider::getBackgroundSprite>("getBackgroundSprite"),
    fn<needs<&ControlSlider::locationFromTouch>>("locationFromTouch"),
};

// The limits, the step and the wrap flag have setters but no getters here, so a script that needs
// them later has to remember what it set. Only the value itself can be read back.
constexpr Row controlStepper[] = {
    st<needs<&ControlStepper::create>>("create"),
    fn<&ControlStepper::setValue>("setValue"),
    fn<&ControlStepper::getValue>("getValue"),
    fn<&ControlStepper::setValueWithSendingEvent>("setValueWithSendingEvent"),
    fn<&ControlStepper::setMinimumValue>("setMinimumValue"),
    fn<&ControlStepper::setMaximumValue>("setMaximumValue"),
    fn<&ControlStepper::setStepValue>("setStepValue"),
    fn<&ControlStepper::setWraps>("setWraps"),
    fn<&ControlStepper::isContinuous>("isContinuous"),
    fn<needs<&ControlStepper::setMinusSprite>>("setMinusSprite"),
    fn<&ControlStepper::getMinusSprite>("getMinusSprite"),
    fn<needs<&ControlStepper::setPlusSprite>>("setPlusSprite"),
    fn<&ControlStepper::getPlusSprite>("getPlusSprite"),
    fn<needs<&ControlStepper::setMinusLabel>>("setMinusLabel"),
    fn<&ControlStepper::getMinusLabel>("getMinusLabel"),
    fn<needs<&ControlStepper::setPlusLabel>>("setPlusLabel"),
    fn<&ControlStepper::getPlusLabel>("getPlusLabel"),
    fn<&ControlStepper::startAutorepeat>("startAutorepeat"),
    fn<&ControlStepper::stopAutorepeat>("stopAutorepeat"),
    fn<&ControlStepper::updateLayoutUsingTouchLocation>("updateLayoutUsingTouchLocation"),
};

// The full form of create, with four required sprites and two optional labels. plainSwitch leads
// here too, so the check on the sprites is written only once.
ControlSwitch* switchWithLabels(Sprite* mask, Sprite* on, Sprite* off, Sprite* thumb, OrNil<Label> onLabel,
                                OrNil<Label> offLabel) {
  // A missing sprite is reported as a wrong argument count and never reaches
  // ControlSwitch::create. The labels are not tested, because they may be nil.
  if (!mask || !on || !off || !thumb) throw WrongCount();
  return ControlSwitch::create(mask, on, off, thumb, onLabel, offLabel);
}
// A function of its own, because a default argument is not part of a function's type and so could
// not give stOver a form with four parameters.
ControlSwitch* plainSwitch(Sprite* mask, Sprite* on, Sprite* off, Sprite* thumb) {
  // The empty braces make two OrNil labels that hold nothing.
  return switchWithLabels(mask, on, off, thumb, {}, {});
}

// create accepts four sprites, or four sprites and both labels. Five arguments fit neither form,
// so a script that wants only one label passes nil for the other.
constexpr Row controlSwitch[] = {
    stOver<plainSwitch, switchWithLabels>("create", 6),
    over<with<&ControlSwitch::setOn, false>>("setOn", 2),
    fn<&ControlSwitch::isOn>("isOn"),
    fn<&ControlSwitch::hasMoved>("hasMoved"),
    fn<needs<&ControlSwitch::locationFromTouch>>("locationFromTouch"),
};

// Has a minimum and a maximum like the slider, but no separate allowed range within them. The
// sprite and timer setters go through needs, while the numeric ones are bound bare.
constexpr Row controlPotentiometer[] = {
    st<&ControlPotentiometer::create>("create"),
    fn<&ControlPotentiometer::setValue>("setValue"),
    fn<&ControlPotentiometer::getValue>("getValue"),
    fn<&ControlPotentiometer::setMinimumValue>("setMinimumValue"),
    fn<&ControlPotentiometer::getMinimumValue>("getMinimumValue"),
    fn<&ControlPotentiometer::setMaximumValue>("setMaximumValue"),
    fn<&ControlPotentiometer::getMaximumValue>("getMaximumValue"),
    fn<needs<&ControlPotentiometer::setThumbSprite>>("setThumbSprite"),
    fn<&ControlPotentiometer::getThumbSprite>("getThumbSprite"),
    fn<needs<&ControlPotentiometer::setProgressTimer>>("setProgressTimer"),
    fn<&ControlPotentiometer::getProgressTimer>("getProgressTimer"),
    fn<&ControlPotentiometer::setPreviousLocation>("setPreviousLocation"),
    fn<&ControlPotentiometer::getPreviousLocation>("getPreviousLocation"),
};

// ---- Colours ----

constexpr Row controlHuePicker[] = {
    st<needs<&ControlHuePicker::create>>("create"),
    fn<&ControlHuePicker::setHue>("setHue"),
    fn<&ControlHuePicker::getHue>("getHue"),
    fn<&ControlHuePicker::setHuePercentage>("setHuePercentage"),
    fn<&ControlHuePicker::getHuePercentage>("getHuePercentage"),
    fn<needs<&ControlHuePicker::setBackground>>("setBackground"),
    fn<&ControlHuePicker::getBackground>("getBackground"),
    fn<needs<&ControlHuePicker::setSlider>>("setSlider"),
    fn<&ControlHuePicker::getSlider>("getSlider"),
    fn<&ControlHuePicker::getStartPos>("getStartPos"),
};

// Apart from create, this table only reads: saturation, brightness and the parts of the picker
// have getters but no setters. The hue picker above differs, since its hue, background and slider
// can be set.
constexpr Row controlSaturationBrightnessPicker[] = {
    st<needs<&ControlSaturationBrightnessPicker::create>>("create"),
    fn<&ControlSaturationBrightnessPicker::getSaturation>("getSaturation"),
    fn<&ControlSaturationBrightnessPicker::getBrightness>("getBrightness"),
    fn<&ControlSaturationBrightnessPicker::getBackground>("getBackground"),
    fn<&ControlSaturationBrightnessPicker::getOverlay>("getOverlay"),
    fn<&ControlSaturationBrightnessPicker::getShadow>("getShadow"),
    fn<&ControlSaturationBrightnessPicker::getSlider>("getSlider"),
    fn<&ControlSaturationBrightnessPicker::getStartPos>("getStartPos"),
};

// The lower-case c in setcolourPicker and getcolourPicker is how the C++ members are spelled, and
// the script names repeat it. Changing the string would break scripts that call it.
constexpr Row controlColourPicker[] = {
    st<&ControlColourPicker::create>("create"),
    fn<needs<&ControlColourPicker::setcolourPicker>>("setcolourPicker"),
    fn<&ControlColourPicker::getcolourPicker>("getcolourPicker"),
    fn<needs<&ControlColourPicker::setHuePicker>>("setHuePicker"),
    fn<&ControlColourPicker::getHuePicker>("getHuePicker"),
    fn<needs<&ControlColourPicker::setBackground>>("setBackground"),
    fn<&ControlColourPicker::getBackground>("getBackground"),
};

}  // namespace

void bindExtensionsControls(lua_State* L) {
  // One constant for all the calls below, so that the controls cannot end up with different module
  // strings.
  constexpr const char* module = "extension_";
  // Goes first, as the classes below all name cc.Control as their parent. Through cc.Layer the
  // controls also take their place among the scene's layers.
  bindClass<Control>(L, "cc.Control", "cc.Layer", control, module);
  bindClass<ControlButton>(L, "cc.ControlButton", "cc.Control", controlButton, module);
  bindClass<ControlSlider>(L, "cc.ControlSlider", "cc.Control", controlSlider, module);
  bindClass<ControlStepper>(L, "cc.ControlStepper", "cc.Control", controlStepper, module);
  bindClass<ControlSwitch>(L, "cc.ControlSwitch", "cc.Control", controlSwitch, module);
  bindClass<ControlPotentiometer>(L, "cc.ControlPotentiometer", "cc.Control", controlPotentiometer, module);
  bindClass<ControlHuePicker>(L, "cc.ControlHuePicker", "cc.Control", controlHuePicker, module);
  bindClass<ControlSaturationBrightnessPicker>(L, "cc.ControlSaturationBrightnessPicker", "cc.Control",
                                               controlSaturationBrightnessPicker, module);
  // Registered under cc.Control and not under either of the pickers above. A script therefore
  // reaches the hue through getHuePicker and then getHue, not on this object directly.
  bindClass<ControlColourPicker>(L, "cc.ControlColourPicker", "cc.Control", controlColourPicker, module);
}

}  // namespace engine::script
