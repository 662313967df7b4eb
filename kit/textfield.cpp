/*
 * Holds the text of a one-line field, edits it at its end and draws it on demand. Typed, pasted
 * and finished composed text goes through `paste` to `edit`, where the delegate may refuse it.
 * Changes only set `outdated`; `picture` draws anew when that is set or the size in pixels
 * differs. Delegate calls that may end the field come last in their methods, so no member is
 * touched afterwards.
 */
#include "kit/textfield.h"

#include <glib.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "kit/surface.h"

namespace kit {

namespace {

constexpr double largestSide = 8192;  // pixels
constexpr std::array<std::uint8_t, 3> placeholderColor = {166, 166, 166};

// In UTF-8 the later bytes of a character have the form 10xxxxxx: of C3 A9 only C3 counts.
bool startsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

// Where the last so many characters begin.
std::size_t startOfLast(const std::string& text, std::size_t count) {
  // Goes back byte by byte and stops on a first byte, so no character is cut in half. A text with
  // fewer characters gives 0.
  std::size_t start = text.size();
  while (start > 0 && count > 0) count -= startsCharacter(text[--start]);
  return start;
}

// Line breaks, tabs and the like become blanks.
std::string oneLine(std::string text) {
  // Unsigned, because as negative chars the bytes of non-ASCII letters would count as less than a
  // blank.
  std::ranges::replace_if(
      text, [](unsigned char byte) { return byte < ' '; }, ' ');
  return text;
}

// With the upper left corner of `source` at x, y; what sticks out is cut off.
void copyInto(Bitmap& target, const Bitmap& source, int x, int y) {
  // At x = -4 a source 14 wide fills a target 10 wide with its columns 4 to 13. Pixels are
  // replaced, not blended.
  const int left = std::max(x, 0), right = std::min(x + source.width, target.width);
  for (int row = std::max(y, 0); left < right && row < std::min(y + source.height, target.height); ++row)
    std::copy_n(&source.pixels[(std::size_t(row - y) * source.width + left - x) * 4], (right - left) * 4,
                &target.pixels[(std::size_t(row) * target.width + left) * 4]);
}

Bitmap filled(int width, int height, const std::array<std::uint8_t, 3>& color) {
  Bitmap bitmap = {width, height, {}};
  for (int i = 0; i < width * height; ++i)
    bitmap.pixels.insert(bitmap.pixels.end(), {color[0], color[1], color[2], 255});
  return bitmap;
}

}  // namespace

void TextField::setText(const std::string& text) {
  if (content == text) return;
  content = text;
  outdated = true;
}

void TextField::setStyle(const Style& style) {
  // The comparison covers all fields of `Style`, so a new one causes a redraw without a change
  // here.
  if (look == style) return;
  look = style;
  outdated = true;
}

// ---- Editing ----

void TextField::didBecomeFirstResponder() {
  // Set before the call, so that resigning within it still reports an end.
  editing = true;
  delegate.editingBegan();
}

void TextField::didResignFirstResponder() {
  // Text still being composed is dropped, not taken over.
  setMarkedText("");
  // A field that loses its place before its beginning was told has no end to tell.
  if (std::exchange(editing, false)) delegate.editingEnded();
}

void TextField::insertText(const std::string& text) {
  if (text == "\n")
    resignFirstResponder();
  else
    paste(text);
}

// While text is being composed, this drops the whole composition and leaves the content alone.
void TextField::deleteBackward() {
  if (!marked.empty())
    setMarkedText("");
  else if (!content.empty())
    edit(content.substr(0, startOfLast(content, 1)));
}

void TextField::setMarkedText(const std::string& text) {
  marked = text;
  outdated = true;
}

// `text` must not refer to `marked`, which is emptied first; `unmarkText` therefore passes a copy.
void TextField::paste(const std::string& text) {
  setMarkedText("");
  if (!text.empty() && g_utf8_validate(text.data(), gssize(text.size()), nullptr)) edit(content + oneLine(text));
}

void TextField::edit(const std::string& edited) {
  if (!delegate.allowsText(edited)) return;
  setText(edited);
  delegate.textChanged();
}

// ---- Picture ----

const ViewPicture* TextField::picture() {
  const double scale = mainScreen().scale;
  const Size pixels = {std::round((frame().width - 2 * look.inset) * scale), std::round(frame().height * scale)};
  const auto fits = [](double side) { return side >= 1 && side <= largestSide; };
  if (!fits(pixels.width) || !fits(pixels.height) || !fits(look.fontSize * scale)) return nullptr;
  // The flag is tested first, so it is cleared even when the size differs too.
  if (std::exchange(outdated, false) || drawnPixels != pixels) draw(pixels, scale);
  // On whole pixels, or the letters would be blurred.
  const auto snapped = [scale](double origin, double offset) {
    // With origin 10.3, offset 5 and scale 2, 30.6 rounds to 31, which is 15.5 points, so 5.2 is
    // returned, relative to the origin.
    return std::round((origin + offset) * scale) / scale - origin;
  };
  const double height = drawn.bitmap.height / scale;
  drawn.place = {snapped(frame().x, look.inset), snapped(frame().y, (frame().height - height) / 2),
                 drawn.bitmap.width / scale, height};
  return &drawn;
}

std::string TextField::shownText(std::size_t mostCharacters) const {
  std::string text = content + marked;
  text.erase(0, startOfLast(text, mostCharacters));
  if (!look.secure) return oneLine(text);
  std::string bullets;
  for (char byte : text)
    if (startsCharacter(byte)) bullets += BULLET;
  return bullets;
}

// A text that is too long shows its end.
void TextField::draw(const Size& pixels, double scale) {
  const double size = look.fontSize * scale;
  // Keeps the layout short however long the text: 160 pixels at size 34 take the last 30
  // characters.
  const std::string text = shownText(std::size_t(pixels.width / size * 6) + 2);  // hardly a letter is narrower
  const Bitmap letters = text.empty()
                             ? drawText(look.placeholder, {.font = look.font, .size = size, .fill = placeholderColor})
                             : drawText(text, {.font = look.font, .size = size, .fill = look.color});
  const Bitmap caret =
      filled(int(std::ceil(size / 14)), int(std::min(std::ceil(size * 1.1), pixels.height)), look.color);

  const int width = std::min(letters.width + caret.width, int(pixels.width));
  const int height = std::min(std::max(letters.height, caret.height), int(pixels.height));
  // Letters 200 wide and a caret of 3 in 160 pixels put the caret at 157 and the letters at -43,
  // which cuts their start. A placeholder begins at 0 instead, under the caret, and loses its end.
  const int caretX = text.empty() ? 0 : width - caret.width;
  drawn.bitmap = {width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
  copyInto(drawn.bitmap, letters, text.empty() ? 0 : caretX - letters.width, (height - letters.height) / 2);
  copyInto(drawn.bitmap, caret, caretX, (height - caret.height) / 2);
  drawn.markChanged();
  drawnPixels = pixels;
}

}  // namespace kit
