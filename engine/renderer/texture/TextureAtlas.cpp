/*
 * Keeps an array of quads as long as the capacity, with the first totalQuads of them in use, and
 * passes it to a GL stream for drawing. Edits change only the array and mark the stream dirty, so
 * many edits between two draws cost one transfer. Both ways of drawing go through send(), which
 * binds the texture and hands over the quads. Bounds for leaving out hidden quads are measured
 * only once the quads have stopped changing.
 */
#include "engine/renderer/texture/TextureAtlas.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/texture/QuadBounds.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

TextureAtlas::TextureAtlas() = default;
// Defined here because deleting the bounds needs the whole of QuadBounds, which the header only
// declares.
TextureAtlas::~TextureAtlas() = default;

bool TextureAtlas::initWithTexture(Texture2D* newTexture, std::ptrdiff_t capacity) {
  texture = newTexture;
  totalQuads = 0;
  return resizeCapacity(capacity);
}

std::string TextureAtlas::getDescription() const {
  return StringUtils::format("<TextureAtlas | totalQuads = %d>", int(totalQuads));
}

void TextureAtlas::setTexture(Texture2D* value) { texture = value; }

bool TextureAtlas::resizeCapacity(std::ptrdiff_t capacity) {
  constexpr std::ptrdiff_t most = 1 << 22;  // 400 MB: a script's mistake, not a picture
  if (capacity < 0 || capacity > most) return false;
  try {
    // A resize that throws leaves the array as it was, so the old capacity still holds after
    // false.
    quads.resize(std::size_t(capacity));
  } catch (const std::exception&) {
    return false;
  }
  totalQuads = std::min(totalQuads, capacity);
  stream.setDirty();
  return true;
}

PositionColorTexQuad* TextureAtlas::getQuads() {
  // Writes through the pointer cannot be noticed, so the mark is set as it is handed out. A later
  // resizeCapacity may move the array and leave the pointer dangling.
  stream.setDirty();
  return quads.data();
}

// ---- Editing ----

void TextureAtlas::updateQuad(const PositionColorTexQuad* quad, std::ptrdiff_t index) {
  if (!quad || index < 0 || index >= getCapacity()) return;
  quads[std::size_t(index)] = *quad;
  // With 3 in use, an update at index 5 makes it 6; one at index 1 leaves it at 3.
  totalQuads = std::max(totalQuads, index + 1);
  stream.setDirty();
}

void TextureAtlas::insertQuad(const PositionColorTexQuad* quad, std::ptrdiff_t index) {
  if (!quad || index < 0 || index > totalQuads || totalQuads >= getCapacity()) return;
  PositionColorTexQuad copy = *quad;  // it may be one of those that move
  auto at = quads.begin() + index, end = quads.begin() + totalQuads;
  // Copied from the last one down, as each quad lands on its neighbour's place. The check above
  // left room for the one at end.
  std::copy_backward(at, end, end + 1);
  *at = copy;
  ++totalQuads;
  stream.setDirty();
}

void TextureAtlas::removeQuadsAtIndex(std::ptrdiff_t index, std::ptrdiff_t amount) {
  if (index < 0 || index >= totalQuads || amount <= 0) return;
  // With 5 in use, index 3 and amount 10 remove 2.
  amount = std::min(amount, totalQuads - index);
  auto at = quads.begin() + index;
  std::copy(at + amount, quads.begin() + totalQuads, at);
  totalQuads -= amount;
  stream.setDirty();
}

void TextureAtlas::increaseTotalQuadsWith(std::ptrdiff_t amount) {
  totalQuads = std::clamp(totalQuads + amount, std::ptrdiff_t(0), getCapacity());
  stream.setDirty();
}

void TextureAtlas::fillWithEmptyQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t amount) {
  if (index < 0 || index >= getCapacity() || amount <= 0) return;
  // Changes contents only: totalQuads stays, and what would reach past the capacity is cut off.
  std::fill_n(quads.begin() + index, std::min(amount, getCapacity() - index), PositionColorTexQuad());
  stream.setDirty();
}

void TextureAtlas::moveQuadsFromIndex(std::ptrdiff_t oldIndex, std::ptrdiff_t amount, std::ptrdiff_t newIndex) {
  if (oldIndex < 0 || newIndex < 0 || amount <= 0 || std::max(oldIndex, newIndex) + amount > getCapacity()) return;
  auto from = quads.begin() + oldIndex, to = quads.begin() + newIndex;
  // The run trades places with what lies between: A B C D E with oldIndex 1, amount 2 and newIndex
  // 3 becomes A D E B C.
  if (from < to)
    std::rotate(from, from + amount, to + amount);
  else
    std::rotate(to, from, from + amount);
  stream.setDirty();
}

void TextureAtlas::moveQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t newIndex) {
  if (index < 0 || newIndex < 0 || index > totalQuads || newIndex + totalQuads - index > getCapacity()) return;
  auto from = quads.begin() + index, end = quads.begin() + totalQuads, to = quads.begin() + newIndex;
  // The ranges may overlap, so the direction of the copy follows that of the move. With 5 in use,
  // index 2 and newIndex 4 fill places 4 to 6 while totalQuads stays 5; the caller raises it.
  if (from < to)
    std::copy_backward(from, end, to + (end - from));
  else
    std::copy(from, end, to);
  stream.setDirty();
}

// ---- Drawing ----

void TextureAtlas::drawNumberOfQuads(std::ptrdiff_t count, std::ptrdiff_t start) {
  start = std::max(start, std::ptrdiff_t(0));
  // A start past the last quad makes this negative, and nothing is drawn.
  count = std::min(count, totalQuads - start);
  if (count <= 0 || !texture) return;
  send();
  stream.drawQuads(start, count);
}

void TextureAtlas::drawShowingQuads(const Mat4& toPicture) {
  // Quads that change with every frame would have to be measured with every frame.
  if (stream.isDirty() || !totalQuads || !texture) return drawQuads();
  send();
  if (!bounds) bounds = std::make_unique<QuadBounds>();
  if (!std::exchange(measured, true)) bounds->measure({quads.data(), std::size_t(totalQuads)});
  stream.drawShowingQuads(bounds->showing(toPicture), totalQuads);
}

// Expects a texture; both callers check for one first.
void TextureAtlas::send() {
  GL::bindTexture2D(texture->getName());
  // New quads are about to go out, so the old bounds no longer fit; the next drawShowingQuads that
  // finds nothing dirty measures again.
  if (stream.isDirty()) measured = false;
  stream.update(quads.data(), totalQuads * 4);
}

}  // namespace engine
