#include "engine/director/Configuration.h"

#include "engine/foundation/base/utils.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

namespace {

std::string glText(GLenum name) {
  auto* text = reinterpret_cast<const char*>(glGetString(name));
  return text ? text : "";
}

int glNumber(GLenum name) {
  GLint value = 0;
  glGetIntegerv(name, &value);
  return value;
}

}  // namespace

bool Configuration::init() {
  infoDictionary["engine.version"] = engineVersion();
  infoDictionary["engine.compiled_with_profiler"] = false;
  infoDictionary["engine.compiled_with_gl_state_cache"] = true;
  infoDictionary["engine.build_type"] = "RELEASE";
  return true;
}

void Configuration::gatherGPUInfo() {
  extensionString = glText(GL_EXTENSIONS);
  infoDictionary["gl.vendor"] = glText(GL_VENDOR);
  infoDictionary["gl.renderer"] = glText(GL_RENDERER);
  infoDictionary["gl.version"] = glText(GL_VERSION);
  infoDictionary["gl.max_texture_size"] = maxTextureSize = glNumber(GL_MAX_TEXTURE_SIZE);
  infoDictionary["gl.max_texture_units"] = maxTextureUnits = glNumber(GL_MAX_COMBINED_TEXTURE_IMAGE_UNITS);
  infoDictionary["gl.max_samples_allowed"] = maxSamplesAllowed = glNumber(GL_MAX_SAMPLES_EXT);

  npot = true;
  infoDictionary["gl.supports_NPOT"] = true;
  struct Ability {
    const char* key;
    std::initializer_list<const char*> extensions;  // any of them
    bool& supported;
  };
  for (const Ability& ability : {
           Ability{"gl.supports_ETC1", {"GL_OES_compressed_ETC1_RGB8_texture"}, etc1},
           Ability{"gl.supports_S3TC", {"GL_EXT_texture_compression_s3tc"}, s3tc},
           Ability{"gl.supports_ATITC", {"GL_AMD_compressed_ATC_texture"}, atitc},
           Ability{"gl.supports_PVRTC", {"GL_IMG_texture_compression_pvrtc"}, pvrtc},
           Ability{
               "gl.supports_BGRA8888", {"GL_IMG_texture_format_BGRA888", "GL_EXT_texture_format_BGRA8888"}, bgra8888},
           Ability{"gl.supports_discard_framebuffer", {"GL_EXT_discard_framebuffer"}, discardFramebuffer},
           Ability{"gl.supports_vertex_array_object", {"vertex_array_object"}, vertexArrayObject},
       }) {
    ability.supported = false;
    for (const char* extension : ability.extensions) ability.supported |= checkForGLExtension(extension);
    infoDictionary[ability.key] = ability.supported;
  }
  mappedBuffers = checkForGLExtension("GL_EXT_buffer_storage");
  multiDraw = checkForGLExtension("GL_EXT_multi_draw_arrays");
  software = glText(GL_RENDERER).starts_with("llvmpipe");
}

bool Configuration::checkForGLExtension(const std::string& name) const {
  return !extensionString.empty() && extensionString.find(name) != std::string::npos;
}

const Value& Configuration::getValue(const std::string& key, const Value& defaultValue) const {
  auto found = infoDictionary.find(key);
  return found == infoDictionary.end() ? defaultValue : found->second;
}

std::string Configuration::getInfo() const { return Value(infoDictionary).getDescription(); }

}  // namespace engine
