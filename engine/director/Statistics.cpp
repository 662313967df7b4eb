#include "engine/director/Statistics.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <vector>

#include "engine/director/Director.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

namespace {

// The sheet holds one row of cells, the first of them for '.'.
constexpr int sheetWidth = 999, sheetHeight = 54, cellWidth = 12, cellHeight = 32;
constexpr char firstCharacter = '.';

struct Glyph {
  char character;
  const char* rows[7];
};
constexpr Glyph letters[] = {
    {'.', {"", "", "", "", "", " ##", " ##"}},
    {'/', {"", "    #", "   #", "  #", " #", "#", ""}},
    {'0', {" ###", "#   #", "#  ##", "# # #", "##  #", "#   #", " ###"}},
    {'1', {"  #", " ##", "  #", "  #", "  #", "  #", " ###"}},
    {'2', {" ###", "#   #", "    #", "   #", "  #", " #", "#####"}},
    {'3', {"#####", "   #", "  #", "   #", "    #", "#   #", " ###"}},
    {'4', {"   #", "  ##", " # #", "#  #", "#####", "   #", "   #"}},
    {'5', {"#####", "#", "####", "    #", "    #", "#   #", " ###"}},
    {'6', {"  ##", " #", "#", "####", "#   #", "#   #", " ###"}},
    {'7', {"#####", "    #", "   #", "  #", " #", " #", " #"}},
    {'8', {" ###", "#   #", "#   #", " ###", "#   #", "#   #", " ###"}},
    {'9', {" ###", "#   #", "#   #", " ####", "    #", "   #", " ##"}},
    {':', {"", " ##", " ##", "", " ##", " ##", ""}},
    {'G', {" ###", "#   #", "#", "# ###", "#   #", "#   #", " ####"}},
    {'L', {"#", "#", "#", "#", "#", "#", "#####"}},
    {'a', {"", "", " ###", "    #", " ####", "#   #", " ####"}},
    {'c', {"", "", " ###", "#", "#", "#   #", " ###"}},
    {'e', {"", "", " ###", "#   #", "#####", "#", " ###"}},
    {'l', {" ##", "  #", "  #", "  #", "  #", "  #", " ###"}},
    {'r', {"", "", "# ##", "##  #", "#", "#", "#"}},
    {'s', {"", "", " ###", "#", " ###", "    #", "####"}},
    {'t', {" #", " #", "###", " #", " #", " #  #", "  ##"}},
    {'v', {"", "", "#   #", "#   #", "#   #", " # #", "  #"}},
};

// Each dot is two pixels wide and high; a shadow keeps the text readable on white. The first column of a cell stays
// clear, for smooth filtering reaches into the neighbour.
void drawGlyph(std::vector<unsigned char>& pixels, const Glyph& glyph) {
  int left = (glyph.character - firstCharacter) * cellWidth + 1, top = (cellHeight - 14) / 2;
  for (int layer = 0; layer < 2; ++layer)
    for (int row = 0; row < 7; ++row)
      for (int column = 0; glyph.rows[row][column]; ++column) {
        if (glyph.rows[row][column] == ' ') continue;
        for (int dot = 0; dot < 4; ++dot) {
          int x = left + 2 * column + dot % 2 + (layer == 0), y = top + 2 * row + dot / 2 + (layer == 0);
          unsigned char* pixel = &pixels[4 * std::size_t(y * sheetWidth + x)];
          std::fill(pixel, pixel + 3, layer ? 255 : 0);
          pixel[3] = 255;
        }
      }
}

}  // namespace

Statistics::Statistics() = default;
Statistics::~Statistics() = default;

void Statistics::makeGlyphs(Director& director) {
  std::vector<unsigned char> pixels(4 * sheetWidth * sheetHeight);
  for (const Glyph& glyph : letters) drawGlyph(pixels, glyph);
  auto image = RefPtr<Image>::adopt(new Image);
  if (image->initWithRawData(pixels.data(), std::ptrdiff_t(pixels.size()), sheetWidth, sheetHeight, 8, true))
    glyphs = director.getTextureCache()->addImage(image, "/cc_fps_images");
  program = GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor_noMVP");
}

void Statistics::draw(Director& director) {
  smoothDelta = director.getDeltaTime() * 0.1f + smoothDelta * 0.9f;
  frameRate = 1 / smoothDelta;
  untilNow += director.getDeltaTime();
  if (untilNow > 0.1f) {
    std::snprintf(frames, sizeof frames, "%.1f / %.3f", frameRate, secondsPerFrame);
    untilNow = 0;
  }
  Renderer* renderer = director.getRenderer();
  std::snprintf(calls, sizeof calls, "GL calls:%6lu", static_cast<unsigned long>(renderer->getBatchCount()));
  std::snprintf(vertices, sizeof vertices, "GL verts:%6lu", static_cast<unsigned long>(renderer->getVertexCount()));

  if (!glyphs) makeGlyphs(director);
  if (!glyphs || !program) return;

  float scale = 1 / director.getContentScaleFactor();
  float lineHeight = float(int(22 * scale));
  Vec2 corner = director.getVisibleOrigin();
  for (const char* line : {frames, calls, vertices}) {
    auto blanks = std::count(line, line + std::strlen(line), ' ');
    auto* quad = renderer->addQuads(0, program, glyphs, BlendFunc::ALPHA_PREMULTIPLIED,
                                    int(std::strlen(line) - std::size_t(blanks)));
    if (!quad) return;
    for (int place = 0; line[place]; ++place) {
      if (line[place] == ' ') continue;
      Rect cell(float((line[place] - firstCharacter) * cellWidth), 0, cellWidth, cellHeight);
      Vec2 offset(float(place * cellWidth) * scale, 0);
      *quad++ = cellQuad({corner + offset, cell.size * scale}, cell, {sheetWidth, sheetHeight}, Color4B::WHITE);
    }
    corner.y += lineHeight;
  }
}

void Statistics::endFrame(float seconds) { secondsPerFrame = seconds * 0.1f + secondsPerFrame * 0.9f; }

}  // namespace engine
