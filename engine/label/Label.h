// The text node. It shows UTF-8 text in a TrueType font, a bitmap font, a character map or a font of the system, over
// several lines, aligned, wrapped, with outline, glow or shadow:
//   auto title = Label::createWithTTF("Hello", "fonts/title.ttf", 24);
// Setters only note what changed; the text is laid out when it is next drawn or measured.
// For a text that changes all the time and needs digits only, LabelAtlas is cheaper still.
#pragma once
#include <string>
#include <vector>

#include "engine/label/LabelProtocol.h"
#include "engine/label/LabelTextFormatter.h"
#include "engine/label/fonts/TTFConfig.h"
#include "engine/platform/FontDefinition.h"
#include "engine/scene/sprite/SpriteBatchNode.h"

namespace engine {

class FontAtlas;
class Sprite;
struct PositionColorTexQuad;

enum class LabelEffect { NORMAL, OUTLINE, GLOW = 3 };

class Label : public SpriteBatchNode, public LabelProtocol {
 public:
  enum class LabelType { TTF, BMFONT, CHARMAP, STRING_TEXTURE };  // the last one: a font of the system

  // Null when the font can't be used.
  static Label* create();  // in the system's "Helvetica", 12 points
  static Label* createWithSystemFont(const std::string& text, const std::string& font, float fontSize,
                                     const Size& dimensions = Size(), TextHAlignment hAlignment = TextHAlignment::LEFT,
                                     TextVAlignment vAlignment = TextVAlignment::TOP);
  static Label* createWithTTF(const std::string& text, const std::string& fontFile, float fontSize,
                              const Size& dimensions = Size(), TextHAlignment hAlignment = TextHAlignment::LEFT,
                              TextVAlignment vAlignment = TextVAlignment::TOP);
  static Label* createWithTTF(const TTFConfig& config, const std::string& text,
                              TextHAlignment alignment = TextHAlignment::LEFT, int maxLineWidth = 0);
  static Label* createWithBMFont(const std::string& fontFile, const std::string& text,
                                 TextHAlignment alignment = TextHAlignment::LEFT, int maxLineWidth = 0,
                                 const Vec2& imageOffset = Vec2());
  static Label* createWithCharMap(const std::string& plistFile);
  static Label* createWithCharMap(Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter);
  static Label* createWithCharMap(const std::string& imageFile, int itemWidth, int itemHeight, int firstCharacter);
  Label();
  ~Label() override;
  bool init() override;
  std::string getDescription() const override;

  // ---- Font: false when it can't be used; the label then shows its text in the system's font, without effects ----
  virtual bool setTTFConfig(const TTFConfig& config);
  virtual const TTFConfig& getTTFConfig() const { return fontConfig; }
  virtual bool setBMFontFilePath(const std::string& fontFile, const Vec2& imageOffset = Vec2());
  const std::string& getBMFontFilePath() const { return bmFontPath; }
  virtual bool setCharMap(const std::string& plistFile);
  virtual bool setCharMap(Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter);
  virtual bool setCharMap(const std::string& imageFile, int itemWidth, int itemHeight, int firstCharacter);
  // For an atlas that the game has put together. Expects a page for each of its letters.
  bool setFontAtlas(const RefPtr<FontAtlas>& atlas, LabelType type);
  // Another name or size also changes a label of another kind into one with a system font.
  virtual void setSystemFontName(const std::string& font);
  virtual const std::string& getSystemFontName() const { return systemFont; }
  virtual void setSystemFontSize(float size);
  virtual float getSystemFontSize() const { return systemFontSize; }
  virtual void requestSystemFontRefresh();
  virtual void setFontDefinition(const FontDefinition& definition);  // all settings of a system font at once
  FontDefinition getFontDefinition() const;
  FontAtlas* getFontAtlas() const { return fontAtlas; }  // null for a system font
  LabelType getLabelType() const { return currentLabelType; }

  // ---- Text ----
  void setString(const std::string& text) override;
  const std::string& getString() const override { return originalUTF8String; }
  int getStringLength() const;  // UTF-16 units, with the breaks of wrapping; no letter has a number beyond it
  int getStringNumLines();

  // ---- Layout: whole points; 0 is no limit ----
  void setDimensions(unsigned width, unsigned height);  // a box; lines wrap at its width
  Size getDimensions() const { return {float(labelWidth), float(labelHeight)}; }
  void setWidth(unsigned width) { setDimensions(width, labelHeight); }
  unsigned getWidth() const { return labelWidth; }
  void setHeight(unsigned height) { setDimensions(labelWidth, height); }
  unsigned getHeight() const { return labelHeight; }
  void setMaxLineWidth(unsigned width);  // lines wrap there; without effect while the box has a width
  unsigned getMaxLineWidth() const { return maxLineWidth; }
  void setAlignment(TextHAlignment horizontal) { setAlignment(horizontal, vAlignment); }
  void setAlignment(TextHAlignment horizontal, TextVAlignment vertical);
  void setHorizontalAlignment(TextHAlignment alignment) { setAlignment(alignment, vAlignment); }
  TextHAlignment getHorizontalAlignment() const { return hAlignment; }
  TextHAlignment getTextAlignment() const { return hAlignment; }
  void setVerticalAlignment(TextVAlignment alignment) { setAlignment(hAlignment, alignment); }
  TextVAlignment getVerticalAlignment() const { return vAlignment; }
  void setLineBreakWithoutSpace(bool anywhere);  // lines may break inside words
  void setLineHeight(float fontPixels);          // until the font changes
  float getLineHeight() const;                   // 0 for a system font
  void setAdditionalKerning(float fontPixels);   // between all letters
  float getAdditionalKerning() const { return additionalKerning; }
  void setClipMarginEnabled(bool enabled) { clipMarginEnabled = enabled; }  // TrueType: no room above and below
  bool isClipMarginEnabled() const { return clipMarginEnabled; }

  // ---- Colour and effects. A shadow goes with any of the others; outline and glow exclude each other ----
  virtual void setTextColor(const Color4B& color);
  const Color4B& getTextColor() const { return textColor; }
  virtual void enableShadow(const Color4B& color = Color4B::BLACK, const Size& offset = Size(2, -2),
                            int blurRadius = 0);                    // always sharp
  virtual void enableOutline(const Color4B& color, int size = -1);  // without a size only the colour changes
  virtual void enableGlow(const Color4B& color);                    // TrueType only
  virtual void disableEffect();                                     // the shadow too
  void setBlendFunc(const BlendFunc& value) override;
  void setOpacityModifyRGB(bool modify) override;
  bool isOpacityModifyRGB() const override { return opacityModifyRGB; }

  // ---- Letters ----
  // One letter as a sprite, for actions, by its number in the text that was set, in UTF-16 units. Null for a system
  // font and where nothing is drawn. It has its place until the next layout.
  virtual Sprite* getLetter(int index);
  virtual void updateContent();  // lays the text out now

  // ---- Node ----
  const Size& getContentSize() const override;
  Rect getBoundingBox() const override;
  using SpriteBatchNode::addChild;
  void addChild(Node* child, int localZOrder, int tag) override;  // labels take no children
  void addChild(Node* child, int localZOrder, const std::string& name) override;
  void removeChild(Node* child, bool cleanup = true) override;
  void removeAllChildrenWithCleanup(bool cleanup) override;
  void sortAllChildren() override {}
  using SpriteBatchNode::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using SpriteBatchNode::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  void updateColor() override;

 private:
  void reset();
  void showTexture(Texture2D* texture);
  void markContentDirty();
  void updateIfOutdated() const;
  void layOutLetters();
  void drawSystemText();
  int addQuad(std::size_t page, const PositionColorTexQuad& quad);  // its index there
  bool isLetter(int index) const;
  void placeLetterSprite(Sprite* sprite, int index);
  void updateShaderProgram();
  Vec2 shiftIntoLetters(const Mat4& transform) const;  // of all texture coordinates, in texels
  void drawShadow(Renderer* renderer) const;

  // ---- Font ----
  LabelType currentLabelType = LabelType::STRING_TEXTURE;
  RefPtr<FontAtlas> fontAtlas;
  unsigned atlasGeneration = 0;  // of the atlas at the last layout
  TTFConfig fontConfig;
  float fontScale = 1;  // of a distance field, which is drawn at one size for all
  std::string bmFontPath;
  std::string systemFont = "Helvetica";
  float systemFontSize = 12;

  // ---- Text and layout ----
  std::string originalUTF8String;
  std::string askedBy;                // the line of the script: what the font lacks is found later
  std::u16string currentUTF16String;  // with the breaks of wrapping
  bool contentDirty = true;
  unsigned labelWidth = 0, labelHeight = 0;
  unsigned maxLineWidth = 0;
  TextHAlignment hAlignment = TextHAlignment::LEFT;
  TextVAlignment vAlignment = TextVAlignment::TOP;
  float commonLineHeight = 0;
  float additionalKerning = 0;
  bool lineBreakWithoutSpaces = false;
  bool clipMarginEnabled = false;
  int currNumLines = 0;
  std::vector<LetterInfo> lettersInfo;  // one for each unit of the text as it was set; fewer when its box is full

  // ---- Drawing ----
  std::vector<RefPtr<TextureAtlas>> pages;  // the quads on each texture; the first is the batch node's own
  bool opacityModifyRGB = false;
  bool blendFuncDirty = false;  // it was set by the game and stays
  Color4B textColor = Color4B::WHITE;
  LabelEffect currLabelEffect = LabelEffect::NORMAL;
  Color4B effectColor;
  int outlineSize = 0;
  RefPtr<GLProgramState> effectState;  // the last one that the label chose; the game may have set another
  bool shadowEnabled = false;
  Color3B shadowColor;
  float shadowOpacity = 0;
  Size shadowOffset;
  Mat4 shadowTransform;
  RefPtr<GLProgramState> shadowState;
};

}  // namespace engine
