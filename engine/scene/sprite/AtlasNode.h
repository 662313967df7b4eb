// The base of nodes that draw equal tiles of one texture: character-map labels, tile maps from an atlas. A subclass
// writes the quads into the texture atlas in updateAtlasValues; this class draws the first of them.
#pragma once
#include <string>

#include "engine/renderer/queue/QuadCommand.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class TextureAtlas;

class AtlasNode : public Node, public TextureProtocol {
 public:
  // Null when the file isn't there, or for tiles without a size. Tile sizes are in points.
  static AtlasNode* create(const std::string& tileFile, int tileWidth, int tileHeight, int itemsToRender);
  AtlasNode();
  ~AtlasNode() override;
  bool initWithTileFile(const std::string& tileFile, int tileWidth, int tileHeight, int itemsToRender);
  bool initWithTexture(Texture2D* texture, int tileWidth, int tileHeight, int itemsToRender);

  virtual void updateAtlasValues() {}

  Texture2D* getTexture() const override;
  void setTexture(Texture2D* texture) override;
  const BlendFunc& getBlendFunc() const override { return blendFunc; }
  void setBlendFunc(const BlendFunc& value) override { blendFunc = value; }
  TextureAtlas* getTextureAtlas() const { return textureAtlas; }
  void setTextureAtlas(TextureAtlas* atlas);
  std::ptrdiff_t getQuadsToDraw() const { return quadsToDraw; }
  void setQuadsToDraw(std::ptrdiff_t count) { quadsToDraw = count; }

  // ---- Colour: with a premultiplied texture the node's colour is multiplied by its opacity ----
  const Color3B& getColor() const override;
  void setColor(const Color3B& color) override;
  void setOpacity(std::uint8_t opacity) override;
  bool isOpacityModifyRGB() const override { return opacityModifyRGB; }
  void setOpacityModifyRGB(bool modify) override;

  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  // Tile sizes are then in pixels. Takes effect in initWithTexture.
  void setIgnoreContentScaleFactor(bool ignore) { ignoreContentScaleFactor = ignore; }

  int itemsPerRow = 0, itemsPerColumn = 0;  // of the texture
  int itemWidth = 0, itemHeight = 0;
  Color3B colorUnmodified = Color3B(255, 255, 255);  // as set
  RefPtr<TextureAtlas> textureAtlas;
  bool opacityModifyRGB = false;
  BlendFunc blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
  std::ptrdiff_t quadsToDraw = 0;

 private:
  void updateBlendFunc();
  void calculateMaxItems();

  bool ignoreContentScaleFactor = false;
  QuadCommand quadCommand;
};

}  // namespace engine
