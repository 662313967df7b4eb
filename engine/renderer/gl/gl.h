// OpenGL ES 2 as the engine uses it, and the places that vertex attributes have in every program.
// The state that GLStateCache.h lists is changed through its functions alone.
#pragma once
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

namespace engine {

enum VertexAttribIndex : unsigned {
  VERTEX_ATTRIB_POSITION,
  VERTEX_ATTRIB_COLOR,
  VERTEX_ATTRIB_TEX_COORD,
  VERTEX_ATTRIB_TEX_COORD1,
  VERTEX_ATTRIB_TEX_COORD2,
  VERTEX_ATTRIB_TEX_COORD3,
  VERTEX_ATTRIB_NORMAL,
  VERTEX_ATTRIB_BLEND_WEIGHT,
  VERTEX_ATTRIB_BLEND_INDEX,
};

}  // namespace engine
