// One picture in the GPU's memory, with what drawing it takes: size, format, filter, whether its colours are multiplied
// by alpha. Usually TextureCache makes and keeps it; render textures and fonts make their own from raw pixels. Main
// thread only.
#pragma once
#include <cstddef>
#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/platform/FontDefinition.h"
#include "engine/renderer/image/PixelFormat.h"

namespace engine {

class GLProgram;
class Image;

class Texture2D : public Ref {
 public:
  using PixelFormat = engine::PixelFormat;
  using MipmapInfo = engine::MipmapInfo;
  struct TexParams {  // GL enums
    std::uint32_t minFilter, magFilter, wrapS, wrapT;
  };

  Texture2D();
  ~Texture2D() override;
  virtual std::string getDescription() const;

  // ---- Filling: each replaces what the texture held; after a failure it keeps its former sizes and format ----
  bool initWithImage(Image* image);  // in the default alpha pixel format
  bool initWithImage(Image* image, PixelFormat format);
  // Rows without gaps, the first one at texture coordinate 0. Missing bytes are 0; null data gives an empty picture.
  bool initWithData(const void* data, std::ptrdiff_t length, PixelFormat format, int pixelsWide, int pixelsHigh,
                    const Size& contentSize = Size());  // the content is the whole texture, whatever this says
  bool initWithMipmaps(std::span<const MipmapInfo> mipmaps, PixelFormat format, int pixelsWide, int pixelsHigh);
  bool initWithString(const std::string& text, const std::string& fontName, float fontSize,
                      const Size& dimensions = Size(), TextHAlignment hAlignment = TextHAlignment::CENTER,
                      TextVAlignment vAlignment = TextVAlignment::TOP);
  bool initWithString(const std::string& text, const FontDefinition& definition);

  // Replaces a rectangle; the data has the texture's own format. False when it does not lie inside the texture.
  bool updateWithData(const void* data, int x, int y, int width, int height);
  void releaseGLTexture();

  // ---- Sampling ----
  void setTexParameters(const TexParams& parameters);
  void setAntiAliasTexParameters();  // smooth between pixels: the default
  void setAliasTexParameters();      // hard pixels
  void generateMipmap();
  bool hasMipmaps() const { return mipmapped; }

  // ---- Size and format ----
  std::uint32_t getName() const { return name; }  // 0 while there is no GL texture
  int getPixelsWide() const { return pixelsWide; }
  int getPixelsHigh() const { return pixelsHigh; }
  Size getContentSize() const;  // in points
  const Size& getContentSizeInPixels() const { return contentSize; }
  float getMaxS() const { return maxS; }
  float getMaxT() const { return maxT; }
  void setMaxS(float value) { maxS = value; }
  void setMaxT(float value) { maxT = value; }
  bool hasPremultipliedAlpha() const { return premultipliedAlpha; }
  PixelFormat getPixelFormat() const { return pixelFormat; }
  const char* getStringForFormat() const;  // null for a format without a public name
  unsigned getBitsPerPixelForFormat() const { return getBitsPerPixelForFormat(pixelFormat); }
  unsigned getBitsPerPixelForFormat(PixelFormat format) const;  // 0 for a format that textures do not know

  // The format of textures made from images with plain pixels; AUTO keeps the image's own.
  static void setDefaultAlphaPixelFormat(PixelFormat format);
  static PixelFormat getDefaultAlphaPixelFormat();

  using PixelFormatInfoMap = std::map<PixelFormat, PixelFormatInfo>;
  static const PixelFormatInfoMap& getPixelFormatInfoMap();
  // As convertPixels. `out` is the data itself where nothing was converted, else from malloc, for the caller to free.
  static PixelFormat convertDataToFormat(const unsigned char* data, std::ptrdiff_t length, PixelFormat from,
                                         PixelFormat to, unsigned char** out, std::ptrdiff_t* outLength);

  // ---- Drawing at once, past the renderer's queue; nodes use a Sprite instead ----
  void drawAtPoint(const Vec2& point);
  void drawInRect(const Rect& rect);
  GLProgram* getGLProgram() const { return program; }
  void setGLProgram(GLProgram* value);

 private:
  void setFilter(bool smooth);
  void applyFilter(bool levels);  // to the bound texture

  PixelFormat pixelFormat = PixelFormat::AUTO;
  int pixelsWide = 0, pixelsHigh = 0;
  std::uint32_t name = 0;
  float maxS = 0, maxT = 0;
  Size contentSize;
  bool premultipliedAlpha = false;
  bool mipmapped = false;
  bool antialias = true;
  RefPtr<GLProgram> program;
};

}  // namespace engine
