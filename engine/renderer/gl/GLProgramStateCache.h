// The one shared GLProgramState of each program.
#pragma once
#include "engine/foundation/base/Map.h"

namespace engine {

class GLProgram;
class GLProgramState;

class GLProgramStateCache {
 public:
  static GLProgramStateCache* getInstance();
  static void destroyInstance();

  GLProgramState* getGLProgramState(GLProgram* program);  // makes it when there is none
  void addGLProgramState(GLProgram* program, GLProgramState* state);
  void removeAllGLProgramState();

 private:
  Map<GLProgram*, GLProgramState*> states;
};

}  // namespace engine
