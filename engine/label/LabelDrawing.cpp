// How a label looks: its effects, the programs behind them, single letters as sprites, and its drawing.
#include <map>

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/label/Label.h"
#include "engine/label/fonts/FontAtlas.h"
#include "engine/label/fonts/FontAtlasCache.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

namespace {

Vec4 toVec4(const Color4B& color) {
  Color4F value(color);
  return {value.r, value.g, value.b, value.a};
}

void setColors(GLProgramState* state, const Color4B& text, const Color4B& effect) {
  state->setUniformVec4("u_textColor", toVec4(text));
  state->setUniformVec4("u_effectColor", toVec4(effect));
}

// Labels of the same program and colours share one state, so that they can go out in one draw call.
GLProgramState* stateOf(const std::string& program, const Color4B& text = Color4B::WHITE,
                        const Color4B& effect = Color4B::WHITE) {
  GLProgramState* plain = GLProgramState::getOrCreateWithGLProgramName(program);
  if (!plain) return nullptr;
  auto number = [](const Color4B& color) { return unsigned(color.r << 24 | color.g << 16 | color.b << 8 | color.a); };
  static auto* states = new std::map<std::tuple<GLProgram*, unsigned, unsigned>, WeakPtr<GLProgramState>>;
  std::tuple key(plain->getGLProgram(), number(text), number(effect));
  if (auto found = states->find(key); found != states->end() && found->second) return found->second;
  std::erase_if(*states, [](auto& entry) { return !entry.second; });
  GLProgramState* state = GLProgramState::create(plain->getGLProgram());
  if (state) {
    setColors(state, text, effect);
    (*states)[key] = state;
  }
  return state;
}

Color4B times(const Color4B& a, const Color4B& b) {
  return {std::uint8_t(a.r * b.r / 255), std::uint8_t(a.g * b.g / 255), std::uint8_t(a.b * b.b / 255),
          std::uint8_t(a.a * b.a / 255)};
}

template <class Recolor>
void queueQuads(Renderer* renderer, float globalOrder, const std::vector<RefPtr<TextureAtlas>>& pages,
                const Mat4& transform, GLProgramState* state, const BlendFunc& blend, const Vec2& shift,
                Recolor recolor) {
  static_assert(sizeof(PositionColorTexQuad) == 4 * sizeof(PositionColorTexVertex));
  const float* m = transform.m;
  for (TextureAtlas* page : pages) {
    int count = int(page->getTotalQuads());
    if (!count || !page->getTexture()) continue;
    auto* quads = renderer->addQuads(globalOrder, state, page->getTexture(), blend, count, transform);
    if (!quads) continue;
    const float u = shift.x / float(page->getTexture()->getPixelsWide());
    const float v = shift.y / float(page->getTexture()->getPixelsHigh());
    auto* out = reinterpret_cast<PositionColorTexVertex*>(quads);
    auto* in = reinterpret_cast<const PositionColorTexVertex*>(page->getQuads());
    for (auto* end = in + 4 * std::ptrdiff_t(count); in != end; ++in, ++out) {
      auto [x, y, z] = in->position;
      *out = {{m[0] * x + m[4] * y + m[8] * z + m[12], m[1] * x + m[5] * y + m[9] * z + m[13],
               m[2] * x + m[6] * y + m[10] * z + m[14]},
              recolor(in->color),
              {in->texCoords.u + u, in->texCoords.v + v}};
    }
  }
}

}  // namespace

// ---- Effects ----

void Label::setTextColor(const Color4B& color) {
  if (textColor == color) return;
  if (!fontAtlas && Color3B(textColor) != Color3B(color)) markContentDirty();
  textColor = color;
  if (fontAtlas && currLabelEffect != LabelEffect::NORMAL && glProgramState == effectState) updateShaderProgram();
}

void Label::enableShadow(const Color4B& color, const Size& offset, int) {
  shadowEnabled = true;
  shadowColor = Color3B(color);
  shadowOpacity = float(color.a) / 255;
  shadowOffset = offset * Director::getInstance()->getContentScaleFactor();
}

void Label::enableOutline(const Color4B& color, int size) {
  if (size > 0 && currentLabelType == LabelType::TTF && fontConfig.outlineSize != size) {
    TTFConfig config = fontConfig;
    config.outlineSize = size;
    // Asked first: a label whose font can't be used loses its former one.
    const RefPtr<FontAtlas> outlined = FontAtlasCache::getFontAtlasTTF(config);
    if (!outlined) return;
    setTTFConfig(config);
  }
  effectColor = color;
  if (size > 0) {
    outlineSize = size;
    currLabelEffect = LabelEffect::OUTLINE;
  }
  if (!fontAtlas) markContentDirty();
  updateShaderProgram();
}

void Label::enableGlow(const Color4B& color) {
  if (currentLabelType != LabelType::TTF) return;
  if (!fontConfig.distanceFieldEnabled) {
    TTFConfig config = fontConfig;
    config.outlineSize = 0;
    config.distanceFieldEnabled = true;
    setTTFConfig(config);
  }
  currLabelEffect = LabelEffect::GLOW;
  effectColor = color;
  updateShaderProgram();
}

void Label::disableEffect() {
  if (currLabelEffect == LabelEffect::OUTLINE && currentLabelType == LabelType::TTF) {
    TTFConfig config = fontConfig;
    config.outlineSize = 0;
    setTTFConfig(config);
  }
  currLabelEffect = LabelEffect::NORMAL;
  shadowEnabled = false;
  if (!fontAtlas) markContentDirty();
  updateShaderProgram();
}

void Label::updateShaderProgram() {
  bool trueType = currentLabelType == LabelType::TTF;
  if (trueType && currLabelEffect == LabelEffect::OUTLINE) {
    effectState = stateOf("ShaderLabelOutline", textColor, effectColor);
    shadowState = stateOf("ShaderLabelOutline");
  } else if (trueType && currLabelEffect == LabelEffect::GLOW) {
    effectState = stateOf("ShaderLabelDFGlow", textColor, effectColor);
    shadowState = stateOf("ShaderLabelDFGlow");
  } else if (trueType) {
    effectState = shadowState = stateOf(fontConfig.distanceFieldEnabled ? "ShaderLabelDFNormal" : "ShaderLabelNormal");
  } else {
    effectState = GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor");
    shadowState = stateOf("ShaderLabelNormal");  // the letters' shape, whatever their colours
  }
  setGLProgramState(effectState);
}

void Label::setBlendFunc(const BlendFunc& value) {
  blendFuncDirty = true;
  SpriteBatchNode::setBlendFunc(value);
}

void Label::setOpacityModifyRGB(bool modify) {
  if (opacityModifyRGB == modify) return;
  opacityModifyRGB = modify;
  updateColor();
}

void Label::updateColor() {
  Color4B color = vertexColor();
  for (TextureAtlas* page : pages) {
    PositionColorTexQuad* quad = page->getQuads();
    for (auto* end = quad + page->getTotalQuads(); quad != end; ++quad)
      quad->topLeft.color = quad->bottomLeft.color = quad->topRight.color = quad->bottomRight.color = color;
  }
  for (Node* letter : getChildren()) static_cast<Sprite*>(letter)->setDirty(true);  // it may have a colour of its own
}

// ---- Letters: the children, each with its index as tag ----

bool Label::isLetter(int index) const {
  return index >= 0 && std::size_t(index) < lettersInfo.size() && lettersInfo[std::size_t(index)].def.validDefinition;
}

Sprite* Label::getLetter(int index) {
  if (!fontAtlas) return nullptr;
  updateIfOutdated();
  if (!isLetter(index)) return nullptr;
  if (Node* known = getChildByTag(index)) return static_cast<Sprite*>(known);
  Sprite* sprite = Sprite::create();
  placeLetterSprite(sprite, index);
  Node::addChild(sprite, 0, index);
  return sprite;
}

void Label::placeLetterSprite(Sprite* sprite, int index) {
  const LetterInfo& letter = lettersInfo[std::size_t(index)];
  const FontLetterDefinition& def = letter.def;
  sprite->setBatchNode(nullptr);  // in a batch node a sprite keeps its texture
  sprite->setTexture(fontAtlas->getTexture(def.textureID));
  sprite->setTextureRect({def.U, def.V, def.width, def.height});
  sprite->setVertexRect({{def.U, def.V}, letter.contentSize});  // a distance field shows at another size than it has
  sprite->setContentSize(letter.contentSize);
  sprite->setBatchNode(this);
  sprite->setTextureAtlas(pages[std::size_t(def.textureID)]);
  sprite->setAtlasIndex(letter.atlasIndex);
  sprite->setPosition(letter.position.x + letter.contentSize.width / 2,
                      letter.position.y - letter.contentSize.height / 2);
  sprite->setDirty(true);
}

void Label::addChild(Node*, int, int) { log("Label: a label takes no children"); }
void Label::addChild(Node*, int, const std::string&) { log("Label: a label takes no children"); }

void Label::removeChild(Node* child, bool cleanup) {
  if (!children.contains(child)) return;
  auto* letter = static_cast<Sprite*>(child);
  PositionColorTexQuad nothing;  // its place in the atlas stays, for the sake of the others
  if (letter->getTextureAtlas() && letter->getAtlasIndex() >= 0)
    letter->getTextureAtlas()->updateQuad(&nothing, letter->getAtlasIndex());
  std::erase(descendants, letter);  // a script can add sprites past addChild
  letter->setBatchNode(nullptr);
  Node::removeChild(child, cleanup);
}

void Label::removeAllChildrenWithCleanup(bool cleanup) {
  const Vector<Node*> letters = getChildren();
  for (Node* letter : letters) removeChild(letter, cleanup);
}

// ---- Drawing ----

void Label::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible) return rest(typeid(Label));
  bool drawn = !originalUTF8String.empty() && isVisitableByVisitingCamera();
  if (drawn) updateIfOutdated();
  unsigned flags = processParentFlags(parentTransform, parentFlags);
  if (!drawn) {
    transformUpdated |= bool(flags & TRANSFORM_CHANGED);  // for the text to come
    if (originalUTF8String.empty()) rest(typeid(Label));
    return;
  }
  if (shadowEnabled) {
    // The shadow of letters falls where the parent's axes point, that of a system font turns with the label.
    Mat4 base = fontAtlas ? parentTransform : modelViewTransform;
    base.translate(shadowOffset.width, shadowOffset.height, 0);
    shadowTransform = fontAtlas ? transform(base) : base;
  }
  draw(renderer, modelViewTransform, flags);
  if (!flags && !insideBounds) rest(typeid(Label));
}

// A pixel whose middle lies on the left or the lower edge of a letter is drawn, and rounding must not fetch it from the
// next letter of the picture. The corners of a letter move by the same, so that each of its pixels keeps its size.
Vec2 Label::shiftIntoLetters(const Mat4& transform) const {
  // Other letters have room around them.
  if (currentLabelType != LabelType::BMFONT && currentLabelType != LabelType::CHARMAP) return {};
  constexpr float shift = 0.001f;
  const float* m = transform.m;
  return {m[0] + m[1] < 0 ? -shift : shift, m[4] + m[5] < 0 ? shift : -shift};  // a label may be mirrored
}

void Label::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  if (flags & TRANSFORM_CHANGED) insideBounds = renderer->checkVisibility(transform, contentSize);
  if (!insideBounds && Camera::cullsByWindow()) return;
  for (Node* letter : getChildren()) letter->updateTransform();
  if (shadowEnabled) drawShadow(renderer);

  // A plain text colour goes into the vertices; then labels of many colours are one draw call.
  bool tinted = currentLabelType == LabelType::TTF && currLabelEffect == LabelEffect::NORMAL;
  if (glProgramState && glProgramState != effectState)  // the game's own program may ask for the colours
    setColors(glProgramState, tinted ? Color4B::WHITE : textColor, effectColor);
  const Vec2 shift = shiftIntoLetters(transform);
  if (tinted && textColor != Color4B::WHITE)
    queueQuads(renderer, globalZOrder, pages, transform, glProgramState, blendFunc, shift,
               [this](const Color4B& color) { return times(color, textColor); });
  else
    queueQuads(renderer, globalZOrder, pages, transform, glProgramState, blendFunc, shift,
               [](const Color4B& color) { return color; });
}

void Label::drawShadow(Renderer* renderer) const {
  int textOpacity = currentLabelType == LabelType::TTF ? textColor.a : 255;
  Color4B color(shadowColor);
  color.a = std::uint8_t(shadowOpacity * float(displayedOpacity * textOpacity / 255));
  queueQuads(renderer, globalZOrder, pages, shadowTransform, shadowState, BlendFunc::ALPHA_NON_PREMULTIPLIED,
             shiftIntoLetters(shadowTransform), [color](const Color4B&) { return color; });
}

}  // namespace engine
