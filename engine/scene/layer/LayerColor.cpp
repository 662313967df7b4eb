/*
 * Draws a rectangle as large as the layer from four corner colours. updateColor() works these out
 * whenever the colour changes, and draw() writes them with the corners' positions into a quad
 * obtained from the renderer. Subclasses change the look by overriding updateColor() alone.
 */
#include "engine/scene/layer/LayerColor.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

namespace {

// initWithColor() is overloaded, so its name alone can't be a template argument; the lambda lets
// the arguments choose.
constexpr auto colored = [](LayerColor* layer, const auto&... arguments) { return layer->initWithColor(arguments...); };

}  // namespace

LayerColor* LayerColor::create() { return make<LayerColor>(); }
LayerColor* LayerColor::create(const Color4B& color) { return make<LayerColor, colored>(color); }
LayerColor* LayerColor::create(const Color4B& color, float width, float height) {
  return make<LayerColor, colored>(color, width, height);
}
LayerColor::LayerColor() = default;
LayerColor::~LayerColor() = default;

bool LayerColor::init() { return initWithColor({0, 0, 0, 0}); }

bool LayerColor::initWithColor(const Color4B& color) {
  const Size& window = Director::getInstance()->getWinSize();
  return initWithColor(color, window.width, window.height);
}

bool LayerColor::initWithColor(const Color4B& color, float width, float height) {
  // Sets the window's size first, which the size given here then replaces.
  Layer::init();
  // The corner colours are not multiplied by their alpha, so the blend function has to do it.
  blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
  displayedColor = realColor = Color3B(color);
  displayedOpacity = realOpacity = color.a;
  // The colour fields were set directly, so the corners must be brought up to date here. The call
  // is virtual: what a subclass needs for it has to be set before this function runs.
  updateColor();
  setContentSize({width, height});
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName("ShaderPositionColor_noMVP"));
  return true;
}

std::string LayerColor::getDescription() const { return StringUtils::format("<LayerColor | Tag = %d>", tag); }

void LayerColor::changeWidth(float width) { changeWidthAndHeight(width, contentSize.height); }
void LayerColor::changeHeight(float height) { changeWidthAndHeight(contentSize.width, height); }
void LayerColor::changeWidthAndHeight(float width, float height) { setContentSize({width, height}); }

void LayerColor::updateColor() { std::fill_n(squareColors, 4, vertexColor()); }

void LayerColor::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  const GLProgram* program = getGLProgram();
  Texture2D* texture =
      program && program->asksForTexture() ? Director::getInstance()->getTextureCache()->getWhiteTexture() : nullptr;
  // The quad is filled in place below. If there is none, there is nothing to draw into.
  auto* quad = renderer->addQuads(globalZOrder, getGLProgramState(), texture, blendFunc, 1, transform);
  if (!quad) return;
  PositionColorTexVertex* corners[] = {&quad->bottomLeft, &quad->bottomRight, &quad->topLeft, &quad->topRight};
  for (int i = 0; i < 4; ++i) {
    // The corners are transformed here, as the default program applies no matrix. Bit 0 of i means
    // right and bit 1 means top, so i = 3 is (width, height), the top right. This order must match
    // squareColors.
    transform.transformVector(i & 1 ? contentSize.width : 0, i & 2 ? contentSize.height : 0, 0, 1,
                              &corners[i]->position);
    corners[i]->color = squareColors[i];
    corners[i]->texCoords = {};
  }
}

}  // namespace engine
