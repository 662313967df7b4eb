#include "engine/ui/text/UICCTextField.h"

#include <algorithm>
#include <string_view>

#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/ui/Helper.h"

namespace engine::ui {

using StringUtils::countUtf8Characters;

UICCTextField* UICCTextField::create(const std::string& placeHolder, const std::string& fontName, float fontSize) {
  return make<UICCTextField, &UICCTextField::initWithPlaceHolder>(placeHolder, fontName, fontSize);
}

// ---- Text ----

// Typing and deleting end here too.
void UICCTextField::setString(const std::string& text) {
  TextFieldTTF::setString(text);
  if (!passwordEnabled || getString().empty()) return;
  Label::setString(std::string(std::size_t(countUtf8Characters(cutToFit(getString(), 0))), passwordMask));
}

std::string UICCTextField::cutToFit(const std::string& text, int present) const {
  const int room = std::max(maxLength, present) - present;
  if (!maxLengthEnabled || countUtf8Characters(text) <= room) return text;
  return Helper::getSubStringOfUTF8String(text, 0, std::size_t(room));
}

void UICCTextField::setPasswordStyleText(const std::string& mask) {
  if (mask.size() == 1 && mask[0] >= '!' && mask[0] <= '~') passwordMask = mask[0];
}

// ---- Keyboard ----

bool UICCTextField::attachWithIME() {
  if (!attached) return TextFieldTTF::attachWithIME();
  // It leaves the keyboard and takes it again, but to the game nothing has happened.
  const Pending before = pending;
  const bool done = TextFieldTTF::attachWithIME();
  pending = before;
  return done;
}

void UICCTextField::insertText(const char* text, std::size_t length) {
  std::string typed(text, std::find(text, text + length, '\0'));
  if (typed != "\n" && maxLengthEnabled) {
    const int present = countUtf8Characters(getString());
    if (present >= maxLength) return;
    typed = cutToFit(typed, present);
  }
  TextFieldTTF::insertText(typed.data(), typed.size());
}

bool UICCTextField::onTextFieldAttachWithIME(TextFieldTTF*) {
  pending.attach = true;
  return false;
}

bool UICCTextField::onTextFieldDetachWithIME(TextFieldTTF*) {
  pending.detach = true;
  return false;
}

bool UICCTextField::onTextFieldInsertText(TextFieldTTF*, const char* text, std::size_t length) {
  if (std::string_view(text, length) == "\n") return false;
  pending.insert = true;
  return maxLengthEnabled && getCharCount() >= maxLength;
}

bool UICCTextField::onTextFieldDeleteBackward(TextFieldTTF*, const char*, std::size_t) {
  pending.deletion = true;
  return false;
}

// ---- Node ----

void UICCTextField::onEnter() {
  setDelegate(this);
  TextFieldTTF::onEnter();
}

void UICCTextField::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  const bool still = !parentFlags && !transformUpdated;
  TextFieldTTF::visit(renderer, parentTransform, parentFlags);
  if (!visible || Label::getString().empty() || (still && !insideBounds)) rest(typeid(UICCTextField));
}

}  // namespace engine::ui
