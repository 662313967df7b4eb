/*
 * Stores what is needed to draw a texture atlas and draws it later. init takes program, blending,
 * atlas and matrix; execute sets the GL state from them and lets the atlas draw. Without a program
 * or an atlas, execute does nothing.
 */
#include "engine/renderer/queue/BatchCommand.h"

#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/GuardBand.h"
#include "engine/renderer/texture/TextureAtlas.h"

namespace engine {

BatchCommand::BatchCommand() : RenderCommand(Type::BATCH) {}
BatchCommand::BatchCommand(const BatchCommand& other) = default;
BatchCommand::~BatchCommand() = default;
std::unique_ptr<RenderCommand> BatchCommand::copy() const { return std::make_unique<BatchCommand>(*this); }

void BatchCommand::init(float globalOrder, GLProgram* newProgram, const BlendFunc& newBlend, TextureAtlas* newAtlas,
                        const Mat4& newModelView) {
  start(globalOrder);
  program = newProgram;
  blend = newBlend;
  atlas = newAtlas;
  modelView = newModelView;
}

void BatchCommand::execute() {
  if (!program || !atlas) return;
  const Mat4 toPicture = Director::getInstance()->getMatrix(Director::MatrixStackType::PROJECTION) * modelView;
  GuardBand band(program);
  // Must precede the uniforms, which GL sets on the program in use.
  program->use();
  program->setUniformsForBuiltins(modelView);
  GL::blendFunc(blend.src, blend.dst);
  // Only this way of drawing needs the combined matrix.
  if (program->placesByModelView())
    atlas->drawShowingQuads(toPicture);
  else
    atlas->drawQuads();
}

}  // namespace engine
