/*
 * Turns particles into textured, coloured quads and queues them for the renderer as one command.
 * Alone, a system keeps its quads in a vector of its own; in a batch node they stand in a block of
 * the node's atlas, and firstQuad hides the difference. Texture corners are written when the
 * texture, the number of particles or the home of the quads changes, while updateQuadWithParticle
 * writes place and colour for one particle at a time. Before drawing, fitColors settles whether
 * the colours are multiplied by alpha.
 */
#include "engine/content2d/particles/ParticleSystemQuad.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/content2d/particles/ParticleBatchNode.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/math/angles.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace engine {

// ---- Creation ----

ParticleSystemQuad* ParticleSystemQuad::create() { return make<ParticleSystemQuad>(); }

ParticleSystemQuad* ParticleSystemQuad::create(const std::string& plistFile) {
  return make<ParticleSystemQuad, &ParticleSystemQuad::initWithFile>(plistFile);
}

ParticleSystemQuad* ParticleSystemQuad::create(const ValueMap& dictionary) {
  return make<ParticleSystemQuad, &ParticleSystemQuad::initWithDictionary>(dictionary, "");
}

ParticleSystemQuad* ParticleSystemQuad::createWithTotalParticles(int count) {
  return make<ParticleSystemQuad, &ParticleSystemQuad::initWithTotalParticles>(count);
}

ParticleSystemQuad::ParticleSystemQuad() = default;
ParticleSystemQuad::~ParticleSystemQuad() = default;

bool ParticleSystemQuad::initWithTotalParticles(int count) {
  static const std::string program = "ShaderPositionTextureColor_noMVP";
  if (!ParticleSystem::initWithTotalParticles(count)) return false;
  // The storage must exist before writeTexCoords fills it; firstQuad would otherwise have nothing
  // to point at.
  if (!isBatched()) quads.assign(std::size_t(count), {});
  writeTexCoords();
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
  return true;
}

std::string ParticleSystemQuad::getDescription() const {
  return StringUtils::format("<ParticleSystemQuad | Tag = %d, Total Particles = %d>", tag, totalParticles);
}

void ParticleSystemQuad::setTotalParticles(int count) {
  ParticleSystem::setTotalParticles(count);
  if (!isBatched()) quads.resize(std::size_t(totalParticles));
  writeTexCoords();
  // Births then balance deaths when the system is full: 100 particles that live 4 seconds need 25
  // new ones a second. It counts with totalParticles as the base class left it, not with the
  // argument.
  settings.emissionRate = float(totalParticles) / settings.life.value;
  resetSystem();
}

// ---- Texture ----

void ParticleSystemQuad::setTexture(Texture2D* value) {
  setTextureWithRect(value, value ? Rect(Vec2(), value->getContentSize()) : Rect());
}

void ParticleSystemQuad::setTextureWithRect(Texture2D* value, const Rect& rect) {
  // Textures are compared by GL name, so another rectangle of the same texture moves just the
  // corners. Null is passed on as well and leaves the corners as they were.
  if (!value || !texture || texture->getName() != value->getName()) ParticleSystem::setTexture(value);
  if (!value) return;
  const float scale = Director::getInstance()->getContentScaleFactor();
  const float wide = float(value->getPixelsWide()), high = float(value->getPixelsHigh());
  if (!(wide > 0 && high > 0)) return;
  // Points become pixels and then fractions of the texture. At scale 2, a rectangle from x 16 that
  // is 32 wide, in a texture of 128 pixels, runs from 16 * 2 / 128 = 0.25 to 48 * 2 / 128 = 0.75.
  texFrom = {rect.origin.x * scale / wide, rect.origin.y * scale / high};
  texTo = {rect.getMaxX() * scale / wide, rect.getMaxY() * scale / high};
  writeTexCoords();
}

void ParticleSystemQuad::setDisplayFrame(SpriteFrame* frame) {
  Texture2D* value = frame ? frame->getTexture() : nullptr;
  // A frame from the texture already in use changes nothing, so a rectangle set earlier stays in
  // force.
  if (value && (!texture || texture->getName() != value->getName())) setTexture(value);
}

void ParticleSystemQuad::writeTexCoords() {
  PositionColorTexQuad* first = firstQuad();
  if (!first) return;
  // Quads of particles not yet born are filled too, so that the update of a particle need not
  // touch texture corners.
  for (PositionColorTexQuad& quad : std::span(first, std::size_t(totalParticles))) {
    quad.topLeft.texCoords = texFrom;
    quad.topRight.texCoords = {texTo.u, texFrom.v};
    quad.bottomLeft.texCoords = {texFrom.u, texTo.v};
    quad.bottomRight.texCoords = texTo;
  }
}

// ---- Quads ----

PositionColorTexQuad* ParticleSystemQuad::firstQuad() {
  if (!isBatched()) return quads.data();
  ParticleBatchNode* batch = getBatchNode();
  TextureAtlas* atlas = batch ? batch->getTextureAtlas() : nullptr;
  // The atlas is open to everyone, who may have made it smaller.
  if (!atlas || getAtlasIndex() + totalParticles > atlas->getCapacity()) return nullptr;
  return atlas->getQuads() + getAtlasIndex();
}

static inline void writeColor(const Color4F& value, bool multiplied, PositionColorTexQuad& quad) {
  // Half transparent full red is stored with a red of about 127 when multiplied and 255 when not;
  // alpha is the same in both cases.
  const float strength = multiplied ? value.a * 255 : 255;
  const Color4B color(toByte(value.r * strength), toByte(value.g * strength), toByte(value.b * strength),
                      toByte(value.a * 255));
  quad.topLeft.color = quad.topRight.color = quad.bottomLeft.color = quad.bottomRight.color = color;
}

void ParticleSystemQuad::updateQuadWithParticle(const Particle& p, const Vec2& at) {
  PositionColorTexQuad* first = firstQuad();
  if (!first) return;
  // Outside a batch particleIndex must be the index of p during this call, although draw and
  // fitColors read it as the number of living particles.
  PositionColorTexQuad& quad = first[isBatched() ? p.atlasIndex : particleIndex];
  writeColor(p.color, colorsMultiplied, quad);

  // From the middle to the upper right corner; a quarter turn leads to each next one.
  Vec2 corner(p.size / 2, p.size / 2);
  if (p.rotation != 0) {
    // Rotation is in degrees clockwise, hence the minus. For size 10 and rotation 90 the cosine is
    // 0 and the sine -1, so the corner (5, 5) goes to (5, -5), the lower right.
    const float radians = -p.rotation * radiansPerDegree, c = std::cos(radians), s = std::sin(radians);
    corner = {corner.x * c - corner.y * s, corner.x * s + corner.y * c};
  }
  auto place = [&at](PositionColorTexVertex& vertex, float x, float y) {
    vertex.position.x = at.x + x;
    vertex.position.y = at.y + y;
  };
  // With the corner at (5, -5), the top left follows at (5, 5). One sine and one cosine thus serve
  // all four corners.
  place(quad.topRight, corner.x, corner.y);
  place(quad.topLeft, -corner.y, corner.x);
  place(quad.bottomLeft, -corner.x, -corner.y);
  place(quad.bottomRight, corner.y, -corner.x);
}

void ParticleSystemQuad::fitColors(const BlendFunc& told, const BlendFunc& drawn) {
  // Where nobody asked for ordinary transparency, the game may want colours that are not multiplied: they glow.
  const BlendFunc& ordinary = BlendFunc::ALPHA_NON_PREMULTIPLIED;
  const bool wantsOrdinary = blendFunc == ordinary || told == ordinary;
  // Premultiplied blending adds the colour as it stands. If ordinary transparency was wanted, the
  // colours must carry their alpha already, or faint particles would come out too bright.
  const bool multiplied = opacityModifyRGB || (wantsOrdinary && drawn == BlendFunc::ALPHA_PREMULTIPLIED);
  if (colorsMultiplied == multiplied) return;
  colorsMultiplied = multiplied;
  // The particles may have to wait for their next update, as in a game that is paused.
  if (PositionColorTexQuad* first = firstQuad())
    for (int i = 0; i < particleIndex; ++i) {
      const Particle& p = particles[std::size_t(i)];
      writeColor(p.color, multiplied, first[isBatched() ? p.atlasIndex : i]);
    }
}

void ParticleSystemQuad::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  if (!particleIndex || !texture || isBatched()) return;
  const BlendFunc& drawn = drawnBlendFunc();
  // The quads must have fitting colours before the command is given them.
  fitColors(blendFunc, drawn);
  quadCommand.init(globalZOrder, texture->getName(), glProgramState, drawn, quads.data(), particleIndex, transform);
  renderer->addCommand(&quadCommand);
}

// ---- In a batch node ----

void ParticleSystemQuad::joinBatch(ParticleBatchNode* batch, int first) {
  // From here on firstQuad points into the atlas, while the vector still holds the old quads for
  // the loop below to copy.
  ParticleSystem::joinBatch(batch, first);
  writeTexCoords();
  // Until the next update the particles stand as they are.
  if (PositionColorTexQuad* block = firstQuad())
    for (int i = 0; i < particleIndex; ++i) {
      block[i] = quads[std::size_t(i)];
      for (auto* vertex : {&block[i].topLeft, &block[i].topRight, &block[i].bottomLeft, &block[i].bottomRight}) {
        // Alone, the quads are moved by the transform given to draw. In the atlas they go without
        // it, so the position is added: a corner at 5 in a system at 100 lands at 105.
        vertex->position.x += position.x;
        vertex->position.y += position.y;
      }
    }
  quads = {};
}

void ParticleSystemQuad::leaveBatch() {
  // The batch is asked before the base class leaves it, and the reference keeps the texture alive
  // in between.
  RefPtr<Texture2D> former = getBatchNode() ? getBatchNode()->getTexture() : nullptr;
  ParticleSystem::leaveBatch();
  particleIndex = 0;  // nothing to draw until the next update
  quads.assign(std::size_t(totalParticles), {});
  // The new quads have no texture corners yet. setTexture writes those of the whole picture; the
  // other branch repeats the ones last chosen.
  if (former && former != texture)
    setTexture(former);
  else
    writeTexCoords();
}

}  // namespace engine
