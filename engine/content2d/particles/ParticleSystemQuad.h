// The particle system that one sees: each particle is a textured square. All of them are one draw call, and those of
// several systems too inside a ParticleBatchNode.
#pragma once
#include "engine/content2d/particles/ParticleSystem.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/queue/QuadCommand.h"

namespace engine {

class EventCustom;
class SpriteFrame;

class ParticleSystemQuad : public ParticleSystem {
 public:
  static ParticleSystemQuad* create();  // 150 particles at most
  static ParticleSystemQuad* create(const std::string& plistFile);
  static ParticleSystemQuad* create(const ValueMap& dictionary);
  static ParticleSystemQuad* createWithTotalParticles(int count);
  ParticleSystemQuad();
  ~ParticleSystemQuad() override;
  bool initWithTotalParticles(int count) override;
  std::string getDescription() const override;

  void setTotalParticles(int count) override;  // also sets the emission rate to count / life, and begins anew

  // ---- Texture: rectangles are in points ----
  void setTexture(Texture2D* value) override;  // all of it
  void setTextureWithRect(Texture2D* value, const Rect& rect);
  void setDisplayFrame(SpriteFrame* frame);      // the whole texture of the frame
  void listenRendererRecreated(EventCustom*) {}  // no GL buffers are kept that could be lost

  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  void updateQuadWithParticle(const Particle& particle, const Vec2& position) override;
  void fitColors(const BlendFunc& told, const BlendFunc& drawn) override;
  void joinBatch(ParticleBatchNode* batch, int firstQuad) override;
  void leaveBatch() override;

 private:
  PositionColorTexQuad* firstQuad();  // of this system, wherever they stand; null when there are none
  void writeTexCoords();

  std::vector<PositionColorTexQuad> quads;  // one for each particle; none in a batch
  Tex2F texFrom, texTo = {1, 1};            // the picture's upper left and lower right corner in the texture
  bool colorsMultiplied = false;            // those of the quads, by their alpha
  QuadCommand quadCommand;
};

}  // namespace engine
