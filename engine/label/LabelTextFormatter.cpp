#include "engine/label/LabelTextFormatter.h"

#include <algorithm>
#include <cmath>

#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/label/fonts/Font.h"

namespace engine {

void LabelTextFormatter::layOut() {
  letters.clear();
  size = {};
  lineCount = 0;
  if (text.empty()) return;
  place();
  const std::size_t length = text.size();
  const bool wraps = maxLineWidth && size.width > float(maxLineWidth);
  std::vector<std::size_t> numbers;
  if (wraps) {
    numbers = wrap();
    place();
  }
  if (width || (lineCount >= 2 && hAlignment != TextHAlignment::LEFT)) align();
  if (!wraps) return;
  std::vector<LetterInfo> numbered(length);  // as in the text that was set: a game knows no other
  for (std::size_t i = 0; i < letters.size(); ++i)
    if (letters[i].def.validDefinition) numbered[numbers[i]] = letters[i];
  letters = std::move(numbered);
}

int LabelTextFormatter::countLines(const std::u16string& text) {
  return text.empty() ? 0 : 1 + int(std::count(text.begin(), text.end() - 1, u'\n'));
}

// Null when the font lacks the letter. A blank that it lacks is as wide as its space.
static const FontLetterDefinition* findLetter(const FontAtlas& atlas, char16_t letter) {
  const FontLetterDefinition* definition = atlas.getLetterDefinitionForChar(letter);
  if (definition && definition->validDefinition) return definition;
  return letter != ' ' && StringUtils::isUnicodeWhiteSpace(letter) ? findLetter(atlas, ' ') : nullptr;
}

// Line after line from the left, each letter where the pen is.
void LabelTextFormatter::place() {
  letters.clear();
  lineCount = countLines(text);
  std::vector<int> kernings = atlas->getFont()->getHorizontalKerningForTextUTF16(text);

  // In pixels of the font, upwards.
  float totalHeight = lineHeight * float(lineCount), top = totalHeight, boxHeight = float(height) / pixelScale;
  if (height) {
    if (totalHeight > boxHeight) totalHeight = lineHeight * std::floor(boxHeight / lineHeight);
    top = vAlignment == TextVAlignment::TOP      ? boxHeight
          : vAlignment == TextVAlignment::CENTER ? (boxHeight + totalHeight) / 2
                                                 : totalHeight;
  }
  float pen = 0, longestLine = 0;
  bool firstLine = true, lineHasLetter = false;
  int clipTop = 0, clipBottom = 0;

  for (std::size_t i = 0; i < text.size(); ++i) {
    LetterInfo& letter = letters.emplace_back();
    if (text[i] == '\n') {
      top -= lineHeight;
      if (height && top < lineHeight * 0.99f) break;  // the next line would not fit; sums are not exact
      pen = 0;
      firstLine = lineHasLetter = false;
      continue;
    }
    if (text[i] == '\r') continue;  // a line from Windows ends with one
    const FontLetterDefinition* definition = findLetter(*atlas, text[i]);
    if (!definition) {
      tellMissing(i);
      continue;
    }
    letter.def = *definition;
    letter.contentSize = {definition->width * letterScale, definition->height * letterScale};
    letter.position = {(pen + std::trunc(definition->offsetX) + float(kernings[i])) * pixelScale,
                       (top - std::trunc(definition->offsetY)) * pixelScale};
    if (definition->height > 0) {
      int offset = toInt(definition->offsetY);
      if (firstLine) clipTop = lineHasLetter ? std::min(clipTop, offset) : offset;
      clipBottom = lineHasLetter ? std::min(clipBottom, definition->clipBottom) : definition->clipBottom;
      lineHasLetter = true;
    }
    pen += float(kernings[i]);
    longestLine =
        std::max({longestLine, pen + float(definition->xAdvance), pen + letter.contentSize.width / pixelScale});
    pen += float(definition->xAdvance) + additionalKerning;
  }

  size = {longestLine * pixelScale, height ? float(height) : totalHeight * pixelScale};
  if (clipMargin) {
    size.height -= std::trunc(float(clipTop + clipBottom) * pixelScale);
    for (LetterInfo& letter : letters) letter.position.y -= float(clipBottom) * pixelScale;
  }
}

void LabelTextFormatter::tellMissing(std::size_t index) const {
  std::string utf8;
  // An emoji has two units, and is told at the first.
  if (!StringUtils::convertUtf16ToUtf8(text.substr(index, 1), utf8) &&
      !StringUtils::convertUtf16ToUtf8(text.substr(index, 2), utf8))
    return;
  if (!fontFile.empty()) utf8 += " (" + std::string(fontFile) + ")";
  tellMistake("WARNING: can't find letter definition in font file for letter: " + utf8, askedBy);
}

// Blanks at which no line may break: French has them before "!" and "?".
static bool holdsTogether(char16_t blank) { return blank == 0x00A0 || blank == 0x2007 || blank == 0x202F; }

// Breaks lines before the word that does not fit. Blanks end a word; each CJK character is a word of its own. A word
// that is alone in its line stays whole. Returns the numbers that the units had before; a new break has none of them.
std::vector<std::size_t> LabelTextFormatter::wrap() {
  const std::size_t newBreak = text.size();
  std::vector<std::size_t> numbers;
  numbers.reserve(text.size() + 16);
  std::size_t lineBegin = 0, wordBegin = 0;  // among the numbers
  float lineStart = 0, wordStart = 0;        // points
  bool wordEnded = true;
  for (std::size_t i = 0; i < letters.size(); ++i) {
    char16_t unit = text[i];
    if (unit == '\n') {
      numbers.push_back(i);
      lineBegin = numbers.size();
      wordEnded = true;
      continue;
    }
    if (!letters[i].def.validDefinition) continue;
    float left = letters[i].position.x, right = left + letters[i].contentSize.width;
    bool blank = StringUtils::isUnicodeWhiteSpace(unit), cjk = StringUtils::isCjkCharacter(unit);
    if (numbers.size() == lineBegin) lineStart = left;
    if (wordEnded || cjk || breakInsideWords) {
      wordBegin = numbers.size();
      wordStart = left;
    }
    wordEnded = (blank && !holdsTogether(unit)) || cjk;
    if (!blank && right - lineStart > float(maxLineWidth) && wordBegin > lineBegin) {
      std::size_t lineEnd = wordBegin;
      while (lineEnd > lineBegin && StringUtils::isUnicodeWhiteSpace(text[numbers[lineEnd - 1]])) --lineEnd;
      auto afterLine =
          numbers.erase(numbers.begin() + std::ptrdiff_t(lineEnd), numbers.begin() + std::ptrdiff_t(wordBegin));
      // A line of nothing but blanks is not worth a line.
      if (lineEnd > lineBegin) {
        numbers.insert(afterLine, newBreak);
        lineBegin = lineEnd + 1;
      }
      wordBegin = lineBegin;
      lineStart = wordStart;
    }
    numbers.push_back(i);
  }
  std::u16string wrapped;
  wrapped.reserve(numbers.size());
  for (std::size_t number : numbers) wrapped += number == newBreak ? u'\n' : text[number];
  text = std::move(wrapped);
  return numbers;
}

void LabelTextFormatter::align() {
  size.width = std::max(size.width, float(width));
  if (hAlignment == TextHAlignment::LEFT) return;
  for (std::size_t begin = 0, end; begin < letters.size(); begin = end + 1) {
    end = std::min(text.find('\n', begin), letters.size());
    std::size_t last = end;  // behind the last letter that shows
    while (last > begin && !letters[last - 1].def.validDefinition) --last;
    if (last == begin) continue;
    float free = size.width - letters[last - 1].position.x - letters[last - 1].contentSize.width;
    float shift = hAlignment == TextHAlignment::CENTER ? free / 2 : free;
    for (std::size_t i = begin; i < end; ++i) letters[i].position.x += shift;
  }
}

}  // namespace engine
