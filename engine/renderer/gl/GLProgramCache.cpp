/*
 * Keeps shader programs by key and builds the engine's own ones when they are first asked for, or
 * all together in loadDefaultGLPrograms(). Programs added from outside share the same keys, and
 * one stored under a built-in key is found before the built-in list is searched.
 */
#include "engine/renderer/gl/GLProgramCache.h"

#include "engine/director/Configuration.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/log.h"
#include "engine/renderer/gl/BuiltinPrograms.h"
#include "engine/renderer/gl/GLProgram.h"

namespace engine {

namespace {

std::string lightMacros() {
  auto configuration = Configuration::getInstance();
  return "#define MAX_DIRECTIONAL_LIGHT_NUM " + std::to_string(configuration->getMaxSupportDirLightInShader()) +
         "\n#define MAX_POINT_LIGHT_NUM " + std::to_string(configuration->getMaxSupportPointLightInShader()) +
         "\n#define MAX_SPOT_LIGHT_NUM " + std::to_string(configuration->getMaxSupportSpotLightInShader()) + "\n";
}

void build(GLProgram* program, const BuiltinProgram& builtin) {
  // Both stages get the same limits, so light arrays sized by them agree.
  std::string macros = builtin.lit ? lightMacros() : "";
  if (!program->initWithByteArrays((macros + builtin.vertex).c_str(), (macros + builtin.fragment).c_str()) ||
      !program->link())
    return log("GLProgramCache: the built-in program %s could not be built", builtin.key.c_str());
  program->updateUniforms();
  // Comes after linking, because the mark is the current link count. A failed build returns
  // earlier and stays unmarked.
  program->markAsBuiltin();
}

}  // namespace

GLProgramCache::~GLProgramCache() = default;

GLProgram* GLProgramCache::getGLProgram(const std::string& key) {
  if (GLProgram* program = programs.at(key)) return program;
  for (const BuiltinProgram& builtin : builtinPrograms())
    if (builtin.key == key) return add(builtin);
  return nullptr;
}

void GLProgramCache::addGLProgram(GLProgram* program, const std::string& key) {
  if (program) programs.insert(key, program);
}

GLProgram* GLProgramCache::add(const BuiltinProgram& builtin) {
  auto program = RefPtr<GLProgram>::adopt(new GLProgram);
  build(program, builtin);
  // Must come before the return: the local RefPtr gives up its reference there.
  programs.insert(builtin.key, program);
  return program;
}

void GLProgramCache::loadDefaultGLPrograms() {
  for (const BuiltinProgram& builtin : builtinPrograms())
    if (!programs.contains(builtin.key)) add(builtin);
}

void GLProgramCache::reloadDefaultGLPrograms() {
  for (const BuiltinProgram& builtin : builtinPrograms()) {
    GLProgram* program = programs.at(builtin.key);
    // Programs not built so far are left for getGLProgram().
    if (!program) continue;
    // The object itself stays, so pointers to it remain valid.
    program->reset();
    build(program, builtin);
  }
}

}  // namespace engine
