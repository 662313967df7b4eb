// Other names for working on the top of the director's model-view stack, for a game's own GL drawing.
#pragma once
#include "engine/director/Director.h"

namespace engine {

inline void kmGLPushMatrix() { Director::getInstance()->pushMatrix(Director::MatrixStackType::MODELVIEW); }
inline void kmGLPopMatrix() { Director::getInstance()->popMatrix(Director::MatrixStackType::MODELVIEW); }

inline void kmGLLoadMatrix(const Mat4& matrix) {
  Director::getInstance()->loadMatrix(Director::MatrixStackType::MODELVIEW, matrix);
}

inline void kmGLTranslatef(float x, float y, float z) {
  Mat4 moved;
  Mat4::createTranslation(x, y, z, &moved);
  Director::getInstance()->multiplyMatrix(Director::MatrixStackType::MODELVIEW, moved);
}

}  // namespace engine
