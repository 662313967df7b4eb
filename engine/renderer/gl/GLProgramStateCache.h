// The one shared GLProgramState of each program.
#pragma once
#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

class GLProgram;
class GLProgramState;

class GLProgramStateCache : public Singleton<GLProgramStateCache> {
 public:
  ~GLProgramStateCache();
  GLProgramState* getGLProgramState(GLProgram* program);  // makes it when there is none
  void addGLProgramState(GLProgram* program, GLProgramState* state);
  void removeAllGLProgramState();

 private:
  Map<GLProgram*, GLProgramState*> states;  // a state retains its program, so no key outlives its object
};

}  // namespace engine
