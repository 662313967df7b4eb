/*
 * Shows one text in two ways: kit's field while the player edits, the box's two labels at other
 * times. Whether the field is hidden decides which is in charge. Setters store text and style in
 * the field and bring the labels up to date. openKeyboard hides the labels and shows the field;
 * when editing ends, the events go out first and onEndEditing then returns to the labels.
 * initWithSize has to run before the setters, which use the labels unchecked.
 */
#include "engine/ui/native/EditBoxImplIOS.h"

#include <algorithm>
#include <cmath>

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/label/Label.h"
#include "engine/platform/EAGLView.h"
#include "engine/ui/Helper.h"
#include "kit/app.h"

namespace engine::ui {

namespace {

using Style = kit::TextField::Style;
using Keyboard = kit::TextField::Keyboard;

// Insets the labels and, scaled, the field's text too, so that the text keeps its place when one
// replaces the other.
constexpr float padding = 5;
constexpr int labelOrder = 9999;

// The first row also stands for numbers that have none.
template <class Row, std::size_t Count, class Enum>
Row rowOf(const Row (&rows)[Count], Enum value) {
  // The cast turns a negative number into a huge one, so that one comparison covers both ends.
  return rows[std::size_t(value) < Count ? std::size_t(value) : 0];
}

}  // namespace

EditBoxImplIOS::EditBoxImplIOS(EditBox* editBox) : EditBoxImpl(editBox) { field.setHidden(true); }

EditBoxImplIOS::~EditBoxImplIOS() {
  if (editing) EditBoxImplIOS::doAnimationWhenKeyboardMove(0, 0);  // the box will not hear the keyboard go
}

// The labels come first because setFont already writes to them. A box 30 high gets letters of size
// 20.
bool EditBoxImplIOS::initWithSize(const Size& size) {
  label = addLabel(Color3B::WHITE);
  labelPlaceHolder = addLabel({166, 166, 166});
  const std::string font = field.style().font;
  setFont(font, toInt(size.height * 2 / 3));
  setPlaceholderFont(font, toInt(size.height * 2 / 3));
  setContentSize(size);
  return true;
}

Label* EditBoxImplIOS::addLabel(const Color3B& color) {
  Label* added = Label::create();
  added->setAnchorPoint({0, 0.5f});
  added->setColor(color);
  editBox->addChild(added, labelOrder);
  return added;
}

// The whole style goes over first, password setting included, and the text last, so that the label
// is filled under the final settings.
void EditBoxImplIOS::copySettings(const EditBoxImpl& other) {
  const auto& model = static_cast<const EditBoxImplIOS&>(other);
  field.setStyle(model.field.style());
  field.keyboard = model.field.keyboard;
  maxTextLength = model.maxTextLength;
  setFont(model.label->getSystemFontName(), toInt(model.label->getSystemFontSize()));
  setFontColor(model.label->getColor());
  setPlaceholderFont(model.labelPlaceHolder->getSystemFontName(), toInt(model.labelPlaceHolder->getSystemFontSize()));
  setPlaceholderFontColor(model.labelPlaceHolder->getColor());
  setPlaceHolder(model.field.style().placeholder);
  setText(model.field.text());
}

// ---- Text and fonts ----

template <class Value>
void EditBoxImplIOS::restyle(Value Style::*setting, const Value& value) {
  // placeField comes here at each visit of the box; without this test the field would get a new
  // style every time.
  if (field.style().*setting == value) return;
  Style style = field.style();
  style.*setting = value;
  field.setStyle(style);
}

void EditBoxImplIOS::setText(const std::string& text) {
  field.setText(text);
  refreshInactiveText();
}

std::string EditBoxImplIOS::getText() const {
  constexpr std::string_view object = "\ufffc";  // stands for a picture in pasted text
  std::string text = field.text();
  // The search resumes where it erased, so two such marks in a row both go.
  for (std::size_t at = 0; (at = text.find(object, at)) != std::string::npos;) text.erase(at, object.size());
  return text;
}

void EditBoxImplIOS::setPlaceHolder(const std::string& text) {
  restyle(&Style::placeholder, text);
  labelPlaceHolder->setString(text);
}

// The size goes only to the label; placeField converts it for the field, at the next visit if the
// field is showing.
void EditBoxImplIOS::setFont(const std::string& name, int size) {
  restyle(&Style::font, name);
  label->setSystemFontName(name);
  label->setSystemFontSize(float(size));
  refreshInactiveText();
}

void EditBoxImplIOS::setFontColor(const Color3B& color) {
  restyle(&Style::color, {color.r, color.g, color.b});
  label->setColor(color);
}

void EditBoxImplIOS::setPlaceholderFont(const std::string& name, int size) {
  labelPlaceHolder->setSystemFontName(name);
  labelPlaceHolder->setSystemFontSize(float(size));
}

void EditBoxImplIOS::setPlaceholderFontColor(const Color3B& color) { labelPlaceHolder->setColor(color); }

// ---- Input ----

void EditBoxImplIOS::setInputMode(EditBox::InputMode mode) {
  using enum Keyboard::Kind;
  // SINGLE_LINE is number 6 and there are six rows, 0 to 5, so it gets Default like ANY.
  field.keyboard.kind = rowOf({Default, Email, DecimalPad, PhonePad, URL, DecimalPad}, mode);
}

void EditBoxImplIOS::setInputFlag(EditBox::InputFlag flag) {
  using enum EditBox::InputFlag;
  // Flags add up and none is taken back here, but the three for capitals share one setting, so the
  // last of them wins.
  if (flag == PASSWORD) restyle(&Style::secure, true);
  if (flag == SENSITIVE) field.keyboard.corrects = false;
  if (flag == INITIAL_CAPS_WORD) field.keyboard.capitals = Keyboard::Capitals::Words;
  if (flag == INITIAL_CAPS_SENTENCE) field.keyboard.capitals = Keyboard::Capitals::Sentences;
  if (flag == INITIAL_CAPS_ALL_CHARACTERS) field.keyboard.capitals = Keyboard::Capitals::All;
  refreshInactiveText();
}

void EditBoxImplIOS::setReturnType(EditBox::KeyboardReturnType type) {
  using enum Keyboard::ReturnKey;
  field.keyboard.returnKey = rowOf({Default, Done, Send, Search, Go}, type);
}

// ---- Keyboard. Each event may remove the box, and this object ends with it ----

void EditBoxImplIOS::openKeyboard() {
  EAGLView* surface = EAGLView::current();
  if (!surface) return;
  label->setVisible(false);
  labelPlaceHolder->setVisible(false);
  // Has to precede placeField, which does nothing for a hidden field.
  field.setHidden(false);
  placeField();
  surface->addSubview(&field);
  // Keeps the box, and with it this object, until the call below is over: a script told of the
  // editing may remove the box.
  const RefPtr<Widget> box = editBox;
  if (!field.becomeFirstResponder()) onEndEditing();  // the field before it has passed the keyboard elsewhere
}

void EditBoxImplIOS::closeKeyboard() { field.resignFirstResponder(); }

void EditBoxImplIOS::doAnimationWhenKeyboardMove(float seconds, float distance) {
  // Only the box being edited may push the screen up, but the way back stays open after editing
  // has ended.
  if (EAGLView* surface = EAGLView::current(); surface && (editing || distance < 0))
    surface->doAnimationWhenKeyboardMove(seconds, distance);
}

bool EditBoxImplIOS::allowsText(const std::string& edited) {
  if (maxTextLength < 0) return true;
  std::u16string units;
  // A character outside the basic plane counts as two units: with a limit of 3, "ab" and one such
  // character make 4 and are refused. Text that can't be converted is measured in bytes.
  return (StringUtils::convertUtf8ToUtf16(edited, units) ? std::ssize(units) : std::ssize(edited)) <= maxTextLength;
}

void EditBoxImplIOS::editingBegan() {
  editing = true;
  // A keyboard that is up already would not tell this box where it is.
  if (const EAGLView* surface = EAGLView::current(); surface && surface->isKeyboardShown())
    kit::post([] {
      // This runs later, when the surface or the keyboard may be gone, so both are looked up
      // again. It captures nothing, so the box may be gone as well.
      if (EAGLView* later = EAGLView::current(); later && later->isKeyboardShown())
        later->doAnimationWhenAnotherEditBeClicked();
    });
  send("began");
}

void EditBoxImplIOS::textChanged() { send("changed"); }

void EditBoxImplIOS::editingEnded() {
  const RefPtr<Widget> box = editBox;
  editing = false;
  send("ended");
  send("return");
  // A handler may have opened the keyboard again; then the field has to stay.
  if (!editing) onEndEditing();
}

void EditBoxImplIOS::send(const char* event) {
  const RefPtr<Widget> box = editBox;
  // The handler is read afresh for each event, so one that unregisters itself during "ended" gets
  // no "return".
  ScriptCommonEventData data = {editBox->getScriptEditBoxHandler(), event, editBox};
  if (auto* scripts = ScriptEngineManager::getScriptEngine(); scripts && data.handler)
    scripts->sendEvent({COMMON_EVENT, &data});
}

// ---- What happened to the box ----

void EditBoxImplIOS::setContentSize(const Size& size) {
  label->setPosition(padding, size.height / 2);
  labelPlaceHolder->setPosition(padding, size.height / 2);
  refreshInactiveText();
  placeField();
}

void EditBoxImplIOS::updateDisplayedOpacity(std::uint8_t opacity) {
  label->updateDisplayedOpacity(opacity);
  labelPlaceHolder->updateDisplayedOpacity(opacity);
}

void EditBoxImplIOS::updateDisplayedColor(const Color3B& color) {
  label->updateDisplayedColor(color);
  labelPlaceHolder->updateDisplayedColor(color);
}

// Its letters are as large as the label's, whatever scales the box or the window.
void EditBoxImplIOS::placeField() {
  const EAGLView* surface = EAGLView::current();
  if (!surface || field.isHidden()) return;
  const AffineTransform toWorld = editBox->getNodeToWorldAffineTransform();
  // The length of the box's transformed x axis is its scale, whatever its rotation. With a scale
  // of 1.5 and a design unit of 2 points, unit is 3: size 20 becomes 60 and the inset 15.
  const double unit = std::hypot(toWorld.a, toWorld.b) * surface->designUnit().width;
  field.setFrame(surface->frameOf(*editBox));
  restyle(&Style::fontSize, label->getSystemFontSize() * unit);
  restyle(&Style::inset, padding * unit);
}

// ---- The labels ----

void EditBoxImplIOS::refreshInactiveText() {
  if (!field.isHidden()) return;
  const std::string text = getText();
  label->setVisible(!text.empty());
  labelPlaceHolder->setVisible(text.empty());

  // A text of thousands of letters is too wide for a picture. A letter is at least a quarter as wide as high.
  const float room = editBox->getContentSize().width - 2 * padding;
  // With 200 of room and size 20 this gives 41 letters. At 5 or more each they fill at least 205,
  // so the cut falls outside the box. The lower bound of 1 avoids dividing by zero.
  const std::size_t longest = 1 + toUint(room / std::max(label->getSystemFontSize(), 1.0f) * 4);
  std::string bullets;
  for (std::size_t i = 0; field.style().secure && i < std::min(text.size(), longest); ++i)
    bullets += kit::TextField::BULLET;
  label->setString(field.style().secure ? bullets : Helper::getSubStringOfUTF8String(text, 0, longest));
  if (text.empty()) return;
  // Drops the limits of the previous text, which would otherwise be measured instead of the
  // natural size. A text 260 wide in 200 of room is then held to 200 at its own height.
  label->setDimensions(0, 0);
  const Size natural = label->getContentSize();
  if (natural.width > room) label->setDimensions(toUint(room), toUint(natural.height));
}

void EditBoxImplIOS::onEndEditing() {
  // Comes first, since refreshInactiveText leaves the labels alone while the field shows.
  field.setHidden(true);
  field.removeFromSuperview();
  refreshInactiveText();
}

}  // namespace engine::ui
