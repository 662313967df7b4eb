/*
 * Keeps one state for each program and makes it at the first request, so that all who ask for the
 * same program share its values.
 */
#include "engine/renderer/gl/GLProgramStateCache.h"

#include "engine/foundation/base/RefPtr.h"
#include "engine/renderer/gl/GLProgramState.h"

namespace engine {

GLProgramStateCache::~GLProgramStateCache() = default;

GLProgramState* GLProgramStateCache::getGLProgramState(GLProgram* program) {
  if (!program) return nullptr;
  GLProgramState* state = states.at(program);
  if (state && state->getGLProgram() == program) return state;  // a script may have given the shared state another one
  auto fresh = RefPtr<GLProgramState>::adopt(new GLProgramState);
  fresh->init(program);
  // Stored before it is returned, because the caller gets a plain pointer and the local reference
  // ends here.
  states.insert(program, fresh);
  return fresh;
}

void GLProgramStateCache::addGLProgramState(GLProgram* program, GLProgramState* state) {
  if (program && state) states.insert(program, state);
}

void GLProgramStateCache::removeAllGLProgramState() { states.clear(); }

}  // namespace engine
