/*
 * Draws a picture stretched to the size of its node, cut into nine slices so that the corners keep
 * their size, or unstretched through the source sprite when slicing is off. The file, frame and
 * batch initialisers lead through init to updateWithSprite, which stores the source and its
 * geometry. Setters that affect the layout only mark it dirty. The next visit of a visible node
 * computes strips and bounds before it draws, and draw tests those bounds against the window. The
 * source sprite is no child of the node, so colour, global order and camera mask are handed to it
 * here.
 */
#include "engine/ui/Scale9Sprite.h"

#include <algorithm>
#include <cmath>

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace engine::ui {

// ---- Creation ----

namespace {

// An overloaded member function cannot be deduced as a template argument. These lambdas can be
// passed to make and pick the overload at the call.
constexpr auto withFile = [](Scale9Sprite* node, const auto&... arguments) { return node->initWithFile(arguments...); };
constexpr auto withFrame = [](Scale9Sprite* node, const auto&... arguments) {
  return node->initWithSpriteFrame(arguments...);
};
constexpr auto withFrameName = [](Scale9Sprite* node, const auto&... arguments) {
  return node->initWithSpriteFrameName(arguments...);
};

// A zero rectangle stands for "not given": the whole texture as a picture, thirds as cap insets.
bool isZero(const Rect& rect) { return rect.equals(Rect()); }

}  // namespace

Scale9Sprite* Scale9Sprite::create() { return make<Scale9Sprite>(); }
Scale9Sprite* Scale9Sprite::create(const std::string& file, const Rect& rect, const Rect& insets) {
  return make<Scale9Sprite, withFile>(file, rect, insets);
}
Scale9Sprite* Scale9Sprite::create(const std::string& file, const Rect& rect) { return create(file, rect, Rect()); }
Scale9Sprite* Scale9Sprite::create(const Rect& insets, const std::string& file) { return create(file, Rect(), insets); }
Scale9Sprite* Scale9Sprite::create(const std::string& file) { return create(file, Rect(), Rect()); }
Scale9Sprite* Scale9Sprite::createWithSpriteFrame(SpriteFrame* frame, const Rect& insets) {
  return make<Scale9Sprite, withFrame>(frame, insets);
}
Scale9Sprite* Scale9Sprite::createWithSpriteFrame(SpriteFrame* frame) { return createWithSpriteFrame(frame, Rect()); }
Scale9Sprite* Scale9Sprite::createWithSpriteFrameName(const std::string& name, const Rect& insets) {
  return make<Scale9Sprite, withFrameName>(name, insets);
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrameName(const std::string& name) {
  Scale9Sprite* node = createWithSpriteFrameName(name, Rect());
  if (!node) log("Could not allocate Scale9Sprite()");
  return node;
}

// The new node uses the same source sprite, not a copy. Rotation, offset and untrimmed size go
// along, so a trimmed frame keeps its place.
Scale9Sprite* Scale9Sprite::resizableSpriteWithCapInsets(const Rect& insets) const {
  return make<Scale9Sprite>(sprite.get(), textureRect, textureRotated, frameOffset, originalSize, insets);
}

Scale9Sprite::Scale9Sprite() { Node::setAnchorPoint({0.5f, 0.5f}); }

Scale9Sprite::~Scale9Sprite() = default;

bool Scale9Sprite::init() { return init(nullptr, Rect(), Rect()); }

bool Scale9Sprite::init(Sprite* source, const Rect& rect, const Rect& insets) {
  return init(source, rect, false, insets);
}

// Without a frame nothing counts as trimmed: no offset, and the original size is that of the
// rectangle.
bool Scale9Sprite::init(Sprite* source, const Rect& rect, bool rotated, const Rect& insets) {
  return init(source, rect, rotated, Vec2(), rect.size, insets);
}

bool Scale9Sprite::init(Sprite* source, const Rect& rect, bool rotated, const Vec2& offset, const Size& size,
                        const Rect& insets) {
  // No source is still a success: the node exists and draws nothing. On a node that has a picture,
  // a null source leaves that picture in place.
  if (source) updateWithSprite(source, rect, rotated, offset, size, insets);
  return true;
}

bool Scale9Sprite::initWithFile(const std::string& file, const Rect& rect, const Rect& insets) {
  // A zero rectangle is passed on as it is; updateWithSprite puts the size of the texture in its
  // place.
  return init(isZero(rect) ? Sprite::create(file) : Sprite::create(file, rect), rect, insets);
}

bool Scale9Sprite::initWithFile(const std::string& file, const Rect& rect) { return initWithFile(file, rect, Rect()); }

bool Scale9Sprite::initWithFile(const Rect& insets, const std::string& file) {
  return initWithFile(file, Rect(), insets);
}

bool Scale9Sprite::initWithFile(const std::string& file) { return initWithFile(file, Rect(), Rect()); }

bool Scale9Sprite::initWithSpriteFrame(SpriteFrame* frame, const Rect& insets) {
  // The null test comes first because the arguments read the frame. Offset and original size
  // describe the picture before its transparent border was trimmed.
  return frame && init(Sprite::createWithSpriteFrame(frame), frame->getRect(), frame->isRotated(), frame->getOffset(),
                       frame->getOriginalSize(), insets);
}

bool Scale9Sprite::initWithSpriteFrame(SpriteFrame* frame) { return initWithSpriteFrame(frame, Rect()); }

bool Scale9Sprite::initWithSpriteFrameName(const std::string& name, const Rect& insets) {
  return initWithSpriteFrame(SpriteFrameCache::getInstance()->getSpriteFrameByName(name), insets);
}

bool Scale9Sprite::initWithSpriteFrameName(const std::string& name) { return initWithSpriteFrameName(name, Rect()); }

bool Scale9Sprite::initFromBatchNode(SpriteBatchNode* batch, const Rect& rect, bool rotated, const Rect& insets) {
  if (!batch) return false;
  // Only the texture of the batch is used; the node does not join the batch.
  Texture2D* texture = batch->getTexture();
  Sprite* source =
      isZero(rect) ? Sprite::createWithTexture(texture) : Sprite::createWithTexture(texture, rect, rotated);
  return init(source, rect, rotated, insets);
}

bool Scale9Sprite::initFromBatchNode(SpriteBatchNode* batch, const Rect& rect, const Rect& insets) {
  return initFromBatchNode(batch, rect, false, insets);
}

// ---- The picture ----

bool Scale9Sprite::updateWithSprite(Sprite* source, const Rect& rect, bool rotated, const Rect& insets) {
  return updateWithSprite(source, rect, rotated, Vec2(), rect.size, insets);
}

bool Scale9Sprite::updateWithSprite(Sprite* source, const Rect& rect, bool rotated, const Vec2& offset,
                                    const Size& size, const Rect& insets) {
  static const std::string program = "ShaderPositionTextureColor_noMVP";
  // A sprite without a texture counts as none. The old picture is dropped even when this returns
  // false.
  sprite = source && source->getTexture() ? source : nullptr;
  layOutLater();
  if (!sprite) return false;

  // drawSlices multiplies the corners by the node's matrix itself, so the program must not apply
  // it again.
  if (!sliceProgram) sliceProgram = GLProgramState::getOrCreateWithGLProgramName(program);
  capInsets = insets;
  textureRect = isZero(rect) ? Rect(Vec2(), sprite->getTexture()->getContentSize()) : rect;
  textureRotated = rotated;
  frameOffset = offset;
  // Needs textureRect from above, which by now has the texture's size if no rectangle was given.
  originalSize = size.equals(Size()) ? textureRect.size : size;
  // A new picture resets the node to its natural size, whatever size was set before.
  setPreferredSize(originalSize);
  if (globalZOrder) sprite->setGlobalZOrder(globalZOrder);
  updateColor();
  return true;
}

void Scale9Sprite::setSpriteFrame(SpriteFrame* frame, const Rect& insets) {
  // The insets are taken after the frame, because the right and bottom borders are measured from
  // the new original size.
  if (initWithSpriteFrame(frame, insets)) takeInsets(insets);
}

Sprite* Scale9Sprite::getSprite() {
  layOutLater();  // the caller may change it, and it has no parent to tell
  return sprite;
}

void Scale9Sprite::setScale9Enabled(bool enabled) {
  if (scale9Enabled == enabled) return;
  scale9Enabled = enabled;
  // Switching slicing on returns the node to the picture's natural size; switching it off keeps
  // the current size.
  if (enabled && sprite) setPreferredSize(originalSize);
  layOutLater();
}

// ---- Sizes ----

void Scale9Sprite::setPreferredSize(const Size& size) {
  // setContentSize alone leaves preferredSize untouched; here both get the same value.
  setContentSize(size);
  preferredSize = size;
}

void Scale9Sprite::setBarSize(const Size& size, bool fromRight) {
  // A bar narrower than its two borders is laid out at their full width and then cropped. With a
  // picture 30 wide and a centre of 10, the borders take 20. A bar of 12 gives a cut of 8 and a
  // node 20 wide, of which 0 to 12 shows, or 8 to 20 when it grows from the right. Wider bars have
  // no cut.
  const float borders = originalSize.width - centreSlice().size.width;
  const float cut = std::max(0.0f, borders - size.width);
  (fromRight ? cutLeft : cutRight) = cut;
  (fromRight ? cutRight : cutLeft) = 0;
  setPreferredSize({size.width + cut, size.height});
}

void Scale9Sprite::setContentSize(const Size& size) {
  Node::setContentSize(size);
  layOutLater();
}

void Scale9Sprite::setAnchorPoint(const Vec2& fraction) {
  Node::setAnchorPoint(fraction);
  // Slices are laid out from the node's origin and need no anchor. The unsliced source is placed
  // by its own anchor, which follows the node's.
  if (scale9Enabled || !sprite) return;
  sprite->setAnchorPoint(fraction);
  layOutLater();
}

// ---- Cap insets ----

void Scale9Sprite::setCapInsets(const Rect& insets) {
  if (sprite) {
    capInsets = insets;
    // The node keeps its current content size; only the remembered size goes back.
    preferredSize = originalSize;
    layOutLater();
  }
  takeInsets(insets);
}

// Turns the centre rectangle into four border widths. For a picture 30 wide, a centre at 10 with
// width 12 gives left 10 and right 8.
void Scale9Sprite::takeInsets(const Rect& insets) {
  insetLeft = insets.origin.x;
  insetTop = insets.origin.y;
  insetRight = originalSize.width - insets.origin.x - insets.size.width;
  insetBottom = originalSize.height - insets.origin.y - insets.size.height;
}

// `inset` refers to one of the four border fields, so it must be written after takeInsets, which
// overwrites them all. Setting left to 5 on a 30 by 30 picture without insets gives the centre {5,
// 0, 25, 30}.
void Scale9Sprite::setInset(float& inset, float value) {
  // The other three borders stay as they are. Without cap insets there are none yet.
  if (sprite) takeInsets(isZero(capInsets) ? Rect(Vec2(), originalSize) : capInsets);
  inset = value;
  // With no border left, the zero rectangle brings back the division into thirds.
  if (!insetLeft && !insetTop && !insetRight && !insetBottom) return setCapInsets(Rect());
  setCapInsets(
      {insetLeft, insetTop, originalSize.width - insetLeft - insetRight, originalSize.height - insetTop - insetBottom});
}

// ---- Mirroring ----

void Scale9Sprite::setFlippedX(bool flipped) {
  // The scale is read under the old flag and set again under the new one, so the order of these
  // lines matters.
  const float scale = getScaleX();
  flippedX = flipped;
  setScaleX(scale);
}

void Scale9Sprite::setFlippedY(bool flipped) {
  const float scale = getScaleY();
  flippedY = flipped;
  setScaleY(scale);
}

// Unlike the version with two values, this one scales z too.
void Scale9Sprite::setScale(float scale) {
  setScale(scale, scale);
  setScaleZ(scale);
}

void Scale9Sprite::setScale(float x, float y) {
  setScaleX(x);
  setScaleY(y);
}

// ---- Drawing ----

template <class Call>
void Scale9Sprite::callSource(Call call) {
  // A call that comes back here while the source is busy does nothing. The sprite is tested first:
  // otherwise the flag would be set without a source and never cleared.
  if (!sprite || std::exchange(callingSource, true)) return;
  call(sprite.get());
  callingSource = false;
}

// May be called many times between frames; the layout itself is done once, in refreshSlices.
void Scale9Sprite::layOutLater() {
  positionsDirty = true;
  markMoved();  // the new bounds are tested against the window
}

void Scale9Sprite::refreshSlices() {
  // The flag is cleared even without a sprite, since updateWithSprite sets it again.
  if (!std::exchange(positionsDirty, false) || !sprite) return;
  if (scale9Enabled) return layoutSlices();
  // The source's anchor goes to the same fraction of the node. With anchor 0.5, a source 40 wide
  // in a node of 100 sits at 50 and covers 30 to 70.
  const Vec2& anchor = sprite->getAnchorPoint();
  sprite->setPosition(contentSize.width * anchor.x, contentSize.height * anchor.y);
  bounds = sprite->getBoundingBox();
}

Rect Scale9Sprite::centreSlice() const {
  if (!isZero(capInsets)) return capInsets;
  // Without insets a picture 30 wide has its centre from 10 to 20.
  const float width = originalSize.width / 3, height = originalSize.height / 3;
  return {width, height, width, height};
}

void Scale9Sprite::Strip::crop(float from, float to) {
  // Strips without length would divide by zero below, and the middle strip of a node that is too
  // small runs backwards.
  if (empty() || !(end > start)) return;
  const float scale = (sourceEnd - sourceStart) / (end - start);
  const float newStart = std::max(start, from), newEnd = std::min(end, to);
  // The source end is computed first, as it needs the old start values. Cropping a strip 0 to 10
  // with source 0 to 5 at 4 gives source 2 to 5.
  sourceEnd = sourceStart + (newEnd - start) * scale;
  sourceStart += (newStart - start) * scale;
  start = newStart;
  end = newEnd;
}

void Scale9Sprite::layoutSlices() {
  const Size& whole = originalSize;
  const Size& trimmed = textureRect.size;
  const Rect centre = centreSlice();
  // False only if the centre reaches past the picture in both directions; the strips then ignore
  // the trimming.
  const bool clipped = centre.getMaxX() <= whole.width || centre.getMaxY() <= whole.height;

  // One axis, in the untrimmed picture: the centre lies from `first` to `second`, what the sheet holds begins at
  // `trim`.
  auto cut = [clipped](float first, float second, float length, float trim, float trimmedLength, float wanted) {
    const float lines[] = {0, first, second, length};
    const float places[] = {0, first, wanted - (length - second), wanted};
    Strips strips;
    for (int i = 0; i < 3; i++) {
      // With 2 trimmed on the left, the first strip runs from 2 to 10 in the picture and from 0 to
      // 8 in the sheet.
      const float from = clipped ? std::max(lines[i], trim) : lines[i];
      const float to = clipped ? std::min(lines[i + 1], trim + trimmedLength) : lines[i + 1];
      // Also keeps the division below from meeting two equal lines.
      if (!(to > from)) continue;
      const float stretch = (places[i + 1] - places[i]) / (lines[i + 1] - lines[i]);
      // Each end from its own line, so that neighbours meet exactly.
      strips[i] = {from - trim, to - trim, places[i] + (from - lines[i]) * stretch,
                   places[i + 1] - (lines[i + 1] - to) * stretch};
    }
    return strips;
  };
  // A frame's offset points upwards, and rows are counted downwards.
  const float trimLeft = std::ceil((whole.width - trimmed.width) / 2 + frameOffset.x);
  // Of 30 rows with 20 kept and an offset of 3, 2 are missing at the top.
  const float trimTop = std::ceil((whole.height - trimmed.height) / 2 - frameOffset.y);
  columns = cut(centre.getMinX(), centre.getMaxX(), whole.width, trimLeft, trimmed.width, contentSize.width);
  // The limits are in the node's coordinates, as the strips are by now.
  if (cutLeft || cutRight)
    for (Strip& column : columns) column.crop(cutLeft, contentSize.width - cutRight);
  rows = cut(centre.getMinY(), centre.getMaxY(), whole.height, trimTop, trimmed.height, contentSize.height);
  for (Strip& row : rows) {
    // The node's y axis points up, so from here on a row's start is its upper edge and lies above
    // its end.
    row.start = contentSize.height - row.start;
    row.end = contentSize.height - row.end;
  }

  // Both ends of each strip are compared, because rows now run downwards and strips can cross in a
  // small node.
  auto reach = [](const Strips& strips) {
    return std::minmax(
        {strips[0].start, strips[0].end, strips[1].start, strips[1].end, strips[2].start, strips[2].end});
  };
  const auto [left, right] = reach(columns);
  const auto [bottom, top] = reach(rows);
  bounds = {left, bottom, right - left, top - bottom};
}

void Scale9Sprite::setGlobalZOrder(float order) {
  Node::setGlobalZOrder(order);
  // The unsliced source issues its own drawing and needs the order itself.
  if (sprite) sprite->setGlobalZOrder(order);
}

void Scale9Sprite::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  // Comes before the tree is visited, because draw uses the bounds and strips. A hidden node stays
  // dirty until it is shown.
  if (visible) refreshSlices();
  const bool still = visitTree(renderer, parentTransform, parentFlags);
  // Only a node that has nothing to draw may rest: hidden, without a picture, or outside the
  // window at the last test.
  if (still && (!visible || !sprite || !insideBounds)) rest(typeid(Scale9Sprite));
}

void Scale9Sprite::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  if (!sprite) return;
  if (flags & TRANSFORM_CHANGED) {
    // The test takes a size but no origin, so the matrix is moved to the corner of the bounds.
    // Without a changed transform the last answer stands.
    Mat4 atBounds = transform;
    atBounds.translate(bounds.origin.x, bounds.origin.y, 0);
    insideBounds = renderer->checkVisibility(atBounds, bounds.size);
  }
  // A script that has the source sprite may move it at any time, and nobody would hear of it.
  if (!scale9Enabled && sprite->luaId) insideBounds = true;
  if (!insideBounds && Camera::cullsByWindow()) return;
  if (scale9Enabled) return drawSlices(renderer, transform);
  if (sprite->getCameraMask() != cameraMask) sprite->setCameraMask(cameraMask);
  callSource([this](Sprite* source) {
    // The reference keeps the source's own program state alive while the node's replaces it, so
    // that it can be put back after the visit.
    const RefPtr<GLProgramState> own = source->getGLProgramState();
    if (glProgramState) source->setGLProgramState(glProgramState);
    source->visit();
    source->setGLProgramState(own);
  });
}

void Scale9Sprite::drawSlices(Renderer* renderer, const Mat4& transform) const {
  // Column and row. The corners come last: in a node that is too small they cover the rest.
  static constexpr std::pair<int, int> order[] = {{1, 1}, {1, 0}, {1, 2}, {0, 1}, {2, 1},
                                                  {0, 0}, {2, 0}, {0, 2}, {2, 2}};
  auto filled = [](const Strips& strips) { return 3 - std::ranges::count_if(strips, &Strip::empty); };
  // Must equal the number of quads the loop below writes; both leave out empty columns and rows.
  const int count = int(filled(columns) * filled(rows));
  Texture2D* texture = sprite->getTexture();
  // A texture without pixels would divide by zero in the units below.
  if (!count || !texture->getPixelsWide() || !texture->getPixelsHigh()) return;
  const bool premultiplied = texture->hasPremultipliedAlpha();
  auto* quad = renderer->addQuads(globalZOrder, glProgramState ? glProgramState : sliceProgram, texture,
                                  BlendFunc::alpha(premultiplied), count, transform);
  if (!quad) return;

  // Premultiplied textures need the colour scaled by the opacity too: red 200 at opacity 128
  // becomes 100. Otherwise 255 leaves the colour as it is.
  const int strength = premultiplied ? displayedOpacity : 255;
  const Color4B color(displayedColor.r * strength / 255, displayedColor.g * strength / 255,
                      displayedColor.b * strength / 255, displayedOpacity);
  const float factor = Director::getInstance()->getContentScaleFactor();
  // Rectangles are in points and the texture in pixels: with factor 2 and 256 pixels, x 64 becomes
  // 0.5.
  const float unitX = factor / float(texture->getPixelsWide()), unitY = factor / float(texture->getPixelsHigh());
  const float* m = transform.m;
  auto vertex = [&](float x, float y, float sourceX, float sourceY) {
    // A rotated frame lies in the sheet turned by a quarter: the picture's x runs down and its y
    // runs from right to left. For a picture 40 by 20, the top left corner is found at (20, 0) and
    // the bottom left at (0, 0).
    const Vec2 texel = textureRect.origin +
                       (textureRotated ? Vec2(textureRect.size.height - sourceY, sourceX) : Vec2(sourceX, sourceY));
    const Vec3 place(m[0] * x + m[4] * y + m[12], m[1] * x + m[5] * y + m[13], m[2] * x + m[6] * y + m[14]);
    return decltype(quad->topLeft){place, color, {texel.x * unitX, texel.y * unitY}};
  };
  for (const auto& [across, down] : order) {
    const Strip &column = columns[across], &row = rows[down];
    if (column.empty() || row.empty()) continue;
    quad->topLeft = vertex(column.start, row.start, column.sourceStart, row.sourceStart);
    quad->bottomLeft = vertex(column.start, row.end, column.sourceStart, row.sourceEnd);
    quad->topRight = vertex(column.end, row.start, column.sourceEnd, row.sourceStart);
    quad->bottomRight = vertex(column.end, row.end, column.sourceEnd, row.sourceEnd);
    // Moves on only after a filled slice, so the quads stay without gaps.
    quad++;
  }
}

// The picture takes the node's colour and opacity whether it cascades or not.
void Scale9Sprite::updateColor() {
  // This serves the unsliced source; drawSlices reads the node's displayed colour and opacity
  // directly.
  callSource([this](Sprite* source) {
    source->updateDisplayedColor(displayedColor);
    source->updateDisplayedOpacity(displayedOpacity);
  });
}

void Scale9Sprite::disableCascadeOpacity() {
  Node::disableCascadeOpacity();
  // The source holds its own copy of the opacity, so it is passed on again once the base class is
  // done.
  updateColor();
}

}  // namespace engine::ui
