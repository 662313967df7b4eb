#include "engine/renderer/texture/Texture2D.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>
#include <vector>

#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/Data.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/platform/Device.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/drawVertices.h"
#include "engine/renderer/image/Image.h"

namespace engine {

static PixelFormat defaultAlphaPixelFormat = PixelFormat::AUTO;

Texture2D::Texture2D() = default;
Texture2D::~Texture2D() { releaseGLTexture(); }

std::string Texture2D::getDescription() const {
  return StringUtils::format("<Texture2D | Name = %u | Dimensions = %ld x %ld | Coordinates = (%.2f, %.2f)>", name,
                             long(pixelsWide), long(pixelsHigh), double(maxS), double(maxT));
}

// ---- Filling ----

bool Texture2D::initWithImage(Image* image) { return initWithImage(image, defaultAlphaPixelFormat); }

bool Texture2D::initWithImage(Image* image, PixelFormat format) {
  if (!image) return false;
  int maxSide = Configuration::getInstance()->getMaxTextureSize();
  if (image->getWidth() > maxSide || image->getHeight() > maxSide) return false;

  PixelFormat own = image->getRenderFormat();
  if (image->getNumberOfMipmaps() > 1)
    return initWithMipmaps(image->getMipmaps(), own, image->getWidth(), image->getHeight());
  std::span<const std::uint8_t> data(image->getData(), std::size_t(image->getDataLen()));
  std::vector<std::uint8_t> converted;
  PixelFormat result = image->isCompressed() ? own : convertPixels(data, own, format, converted);
  if (result != own) data = converted;
  if (!initWithData(data.data(), std::ptrdiff_t(data.size()), result, image->getWidth(), image->getHeight()))
    return false;
  premultipliedAlpha = !image->isCompressed() && image->hasPremultipliedAlpha();
  return true;
}

bool Texture2D::initWithData(const void* data, std::ptrdiff_t length, PixelFormat format, int wide, int high,
                             const Size&) {
  MipmapInfo level{static_cast<const unsigned char*>(data), data ? length : 0};
  return initWithMipmaps({&level, 1}, format, wide, high);
}

// The bytes that GL reads for one level.
static std::size_t levelLength(const PixelFormatInfo& info, int width, int height) {
  auto w = std::size_t(width), h = std::size_t(height), bits = std::size_t(info.bitsPerPixel);
  if (!info.compressed) return w * bits / 8 * h;
  std::size_t blockWidth = bits == 2 ? 8 : 4;  // PVRTC: 8 bytes a block, at least 2 x 2 of them
  return std::max<std::size_t>(w / blockWidth, 2) * std::max<std::size_t>(h / 4, 2) * 8;
}

bool Texture2D::initWithMipmaps(std::span<const MipmapInfo> mipmaps, PixelFormat format, int wide, int high) {
  auto* info = pixelFormatInfo(format);
  int maxSide = Configuration::getInstance()->getMaxTextureSize();
  if (mipmaps.empty() || !info || wide < 0 || high < 0 || wide > maxSide || high > maxSide) return false;
  if (info->compressed && !Configuration::getInstance()->supportsPVRTC()) return false;

  // GL would show a picture black whose smaller copies do not go down to one pixel. It is shown without them.
  const bool complete = mipmaps.size() > 1 && std::ssize(mipmaps) >= std::bit_width(unsigned(std::max(wide, high)));
  releaseGLTexture();
  glGenTextures(1, &name);
  GL::selectTexture2D(name);
  applyFilter(complete);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);  // rows without gaps, whatever their length
  while (glGetError() != GL_NO_ERROR) {
    // Left by somebody else: it says nothing about this texture.
  }

  int width = wide, height = high, number = 0;
  for (const MipmapInfo& level : mipmaps) {
    std::size_t needed = levelLength(*info, width, height);
    const void* data = level.address;
    std::vector<std::uint8_t> padded;  // GL reads the whole level: a file cut short gets zeros in place of its end
    if (!data || level.length < std::ptrdiff_t(needed)) {
      padded.resize(needed);
      if (data && level.length > 0) std::memcpy(padded.data(), data, std::size_t(level.length));
      data = padded.data();
    }
    if (info->compressed)
      glCompressedTexImage2D(GL_TEXTURE_2D, number, info->internalFormat, width, height, 0, GLsizei(needed), data);
    else
      glTexImage2D(GL_TEXTURE_2D, number, GLint(info->internalFormat), width, height, 0, info->glFormat, info->glType,
                   data);
    if (glGetError() != GL_NO_ERROR) return false;
    width = std::max(width / 2, 1);
    height = std::max(height / 2, 1);
    ++number;
  }

  contentSize = Size(float(wide), float(high));
  pixelsWide = wide;
  pixelsHigh = high;
  pixelFormat = format;
  maxS = maxT = 1;
  premultipliedAlpha = false;
  mipmapped = complete;
  setGLProgram(GLProgramCache::getInstance()->getGLProgram("ShaderPositionTexture"));
  return true;
}

bool Texture2D::initWithString(const std::string& text, const std::string& fontName, float fontSize,
                               const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment) {
  FontDefinition definition;
  definition.fontName = fontName;
  definition.fontSize = toInt(fontSize);
  definition.fontDimensions = dimensions;
  definition.fontAlignmentH = hAlignment;
  definition.fontAlignmentV = vAlignment;
  return initWithString(text, definition);
}

bool Texture2D::initWithString(const std::string& text, const FontDefinition& definition) {
  if (text.empty()) return false;
  int vertical;
  switch (definition.fontAlignmentV) {
    case TextVAlignment::TOP:
      vertical = 0x10;
      break;
    case TextVAlignment::CENTER:
      vertical = 0x30;
      break;
    case TextVAlignment::BOTTOM:
      vertical = 0x20;
      break;
    default:
      return false;  // a script may give any number
  }
  int horizontal = definition.fontAlignmentH == TextHAlignment::LEFT     ? 1
                   : definition.fontAlignmentH == TextHAlignment::CENTER ? 3
                                                                         : 2;
  float scale = Director::getInstance()->getContentScaleFactor();
  FontDefinition inPixels = definition;
  inPixels.fontSize = toInt(float(definition.fontSize) * scale);
  inPixels.fontDimensions = definition.fontDimensions * scale;
  inPixels.strokeSize *= scale;
  inPixels.shadowEnabled = false;

  int width = 0, height = 0;
  bool premultiplied = false;
  Data bitmap = Device::getTextureDataForText(text, inPixels, Device::TextAlign(vertical | horizontal), width, height,
                                              premultiplied);
  if (bitmap.isNull()) return false;
  std::vector<std::uint8_t> converted;
  PixelFormat format = convertPixels(bitmap.span(), PixelFormat::RGBA8888, defaultAlphaPixelFormat, converted);
  std::span<const std::uint8_t> pixels = converted.empty() ? bitmap.span() : converted;
  if (!initWithData(pixels.data(), std::ptrdiff_t(pixels.size()), format, width, height)) return false;
  premultipliedAlpha = premultiplied;
  return true;
}

bool Texture2D::updateWithData(const void* data, int x, int y, int width, int height) {
  auto* info = pixelFormatInfo(pixelFormat);
  if (!name || !data || !info || info->compressed) return false;
  if (x < 0 || y < 0 || width < 0 || height < 0 || width > pixelsWide - x || height > pixelsHigh - y) return false;
  GL::selectTexture2D(name);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, info->glFormat, info->glType, data);
  return true;
}

void Texture2D::releaseGLTexture() {
  if (name) GL::deleteTexture(name);
  name = 0;
}

// ---- Sampling ----

void Texture2D::setTexParameters(const TexParams& parameters) {
  GL::selectTexture2D(name);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GLint(parameters.minFilter));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GLint(parameters.magFilter));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GLint(parameters.wrapS));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GLint(parameters.wrapT));
}

void Texture2D::setAntiAliasTexParameters() { setFilter(true); }
void Texture2D::setAliasTexParameters() { setFilter(false); }

void Texture2D::setFilter(bool smooth) {
  if (antialias == smooth) return;
  antialias = smooth;
  if (!name) return;
  GL::selectTexture2D(name);
  applyFilter(mipmapped);
}

void Texture2D::applyFilter(bool levels) {
  int smooth = levels ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR, hard = levels ? GL_NEAREST_MIPMAP_NEAREST : GL_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, antialias ? smooth : hard);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, antialias ? GL_LINEAR : GL_NEAREST);
}

void Texture2D::generateMipmap() {
  if (!name) return;
  GL::selectTexture2D(name);
  glGenerateMipmap(GL_TEXTURE_2D);
  mipmapped = true;
}

// ---- Size and format ----

Size Texture2D::getContentSize() const { return contentSize / Director::getInstance()->getContentScaleFactor(); }

const char* Texture2D::getStringForFormat() const {
  auto* info = pixelFormatInfo(pixelFormat);
  return info ? info->text : nullptr;
}

unsigned Texture2D::getBitsPerPixelForFormat(PixelFormat format) const {
  auto* info = pixelFormatInfo(format);
  return info ? unsigned(info->bitsPerPixel) : 0;
}

void Texture2D::setDefaultAlphaPixelFormat(PixelFormat format) { defaultAlphaPixelFormat = format; }
PixelFormat Texture2D::getDefaultAlphaPixelFormat() { return defaultAlphaPixelFormat; }

const Texture2D::PixelFormatInfoMap& Texture2D::getPixelFormatInfoMap() {
  static const PixelFormatInfoMap map = [] {
    PixelFormatInfoMap rows;
    for (const PixelFormatInfo& row : pixelFormatTable()) rows.emplace(row.format, row);
    return rows;
  }();
  return map;
}

PixelFormat Texture2D::convertDataToFormat(const unsigned char* data, std::ptrdiff_t length, PixelFormat from,
                                           PixelFormat to, unsigned char** out, std::ptrdiff_t* outLength) {
  *out = const_cast<unsigned char*>(data);
  *outLength = length;
  std::vector<std::uint8_t> pixels;
  if (!data || length <= 0 || convertPixels({data, std::size_t(length)}, from, to, pixels) == from) return from;
  auto* converted = static_cast<unsigned char*>(std::malloc(pixels.size()));
  if (!converted) return from;
  std::ranges::copy(pixels, converted);
  *out = converted;
  *outLength = std::ssize(pixels);
  return to;
}

// ---- Drawing at once ----

void Texture2D::setGLProgram(GLProgram* value) { program = value; }

void Texture2D::drawAtPoint(const Vec2& point) {
  drawInRect(Rect(point, Size(float(pixelsWide) * maxS, float(pixelsHigh) * maxT)));
}

void Texture2D::drawInRect(const Rect& rect) {
  if (!name || !program) return;
  Vec2 corners[] = {rect.origin,
                    {rect.getMaxX(), rect.getMinY()},
                    {rect.getMinX(), rect.getMaxY()},
                    {rect.getMaxX(), rect.getMaxY()}};
  Tex2F coordinates[] = {{0, maxT}, {maxS, maxT}, {0, 0}, {maxS, 0}};
  drawVertices({.program = program,
                .texture = name,
                .attributes = {{VERTEX_ATTRIB_POSITION, corners}, {VERTEX_ATTRIB_TEX_COORD, coordinates}},
                .mode = GL_TRIANGLE_STRIP,
                .ranges = {{0, 4}}});
}

}  // namespace engine
