/*
 * Sets program, uniforms, blending, texture and attribute pointers, then issues one draw call per
 * range that is not empty. GL reads straight from the caller's arrays, so they must stay valid
 * until the function returns.
 */
#include "engine/renderer/gl/drawVertices.h"

#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/queue/Renderer.h"

namespace engine {

void drawVertices(const VertexDrawing& drawing) {
  if (!drawing.program) return;
  // Comes before the uniforms, which GL sets on the program in use.
  drawing.program->use();
  if (drawing.modelView)
    drawing.program->setUniformsForBuiltins(*drawing.modelView);
  else
    drawing.program->setUniformsForBuiltins();
  if (drawing.blend) GL::blendFunc(drawing.blend->src, drawing.blend->dst);
  if (drawing.texture) GL::bindTexture2D(drawing.texture);

  unsigned flags = 0;
  for (auto& attribute : drawing.attributes) flags |= 1u << attribute.index;
  GL::enableVertexAttribs(flags);
  // With a buffer bound, the addresses would count as offsets into it.
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  if (drawing.indices) glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
  // Only bytes are normalized, so a colour byte of 255 reaches the program as 1.
  for (auto& attribute : drawing.attributes)
    glVertexAttribPointer(attribute.index, attribute.components, attribute.type, attribute.type == GL_UNSIGNED_BYTE,
                          attribute.stride, attribute.first);

  auto renderer = Director::getInstance()->getRenderer();
  for (auto [first, count] : drawing.ranges) {
    if (count <= 0) continue;
    // With indices, first moves the pointer by whole indices; without them, it is a vertex number.
    if (drawing.indices)
      glDrawElements(drawing.mode, count, GL_UNSIGNED_SHORT, drawing.indices + first);
    else
      glDrawArrays(drawing.mode, first, count);
    renderer->addBatchCount(1);
    renderer->addVertexCount(count);
  }
}

}  // namespace engine
