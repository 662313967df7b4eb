// The pixels of one image file, ready to become a texture (Texture2D::initWithImage) or to be saved. The file's kind is
// told from its bytes, not its name; gzip and CCZ wrappings are taken off. Formats that the GPU cannot use are decoded
// to plain pixels. One init for each object; TextureCache makes images on its loader thread.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/renderer/image/PixelFormat.h"

namespace engine {

class Image : public Ref {
 public:
  enum class Format : int { JPG, PNG, TIFF, WEBP, PVR, ETC, S3TC, ATITC, TGA, RAW_DATA, UNKNOWN };

  Image();
  ~Image() override;

  // ---- Reading: false, and an image without pixels, when the bytes are no usable image ----
  bool initWithImageFile(const std::string& path);
  bool initWithImageFileAtFullPath(const std::string& fullPath);  // looks the path up nowhere: for other threads
  bool initWithImageData(const unsigned char* bytes, std::ptrdiff_t length);
  // RGBA8888 rows, top first. False when `length` is shorter than the picture.
  bool initWithRawData(const unsigned char* bytes, std::ptrdiff_t length, int width, int height,
                       int bitsPerComponent = 8, bool premultiplied = false);
  // What the bound frame buffer shows. GL's first row is the lowest one: unless flipped, the image is upside down.
  bool initWithFrameBuffer(int width, int height, bool flip = true);

  // ---- Pixels: rows top first (TGA: bottom first) without gaps ----
  const unsigned char* getData() const { return data.data(); }
  std::ptrdiff_t getDataLen() const { return std::ptrdiff_t(data.size()); }
  int getWidth() const { return width; }
  int getHeight() const { return height; }
  // The levels of a container that has such; empty for plain images. They point into the image's data.
  const std::vector<MipmapInfo>& getMipmaps() const { return mipmaps; }
  int getNumberOfMipmaps() const { return int(mipmaps.size()); }

  // ---- Format ----
  Format getFileType() const { return fileType; }
  PixelFormat getRenderFormat() const { return renderFormat; }
  int getBitPerPixel() const;  // 0 for a format that textures do not know
  bool hasAlpha() const;
  bool isCompressed() const;
  bool hasPremultipliedAlpha() const { return premultipliedAlpha; }
  const std::string& getFilePath() const { return filePath; }

  // ---- Writing ----
  // PNG when the path holds ".png", else JPEG; `toRGB` leaves the alpha channel out. False when it was not written.
  bool saveToFile(const std::string& path, bool toRGB = true) const;

  // PVR files of version 2 do not tell whether their colours are multiplied by alpha: this does, for all of them.
  static void setPVRImagesHavePremultipliedAlpha(bool premultiplied);

 private:
  std::vector<std::uint8_t> data;
  std::vector<MipmapInfo> mipmaps;
  int width = 0, height = 0;
  Format fileType = Format::UNKNOWN;
  PixelFormat renderFormat = PixelFormat::NONE;
  bool premultipliedAlpha = true;
  std::string filePath;
};

}  // namespace engine
