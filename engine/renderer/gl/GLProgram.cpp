/*
 * Compiles and links shader programs, lists the attributes and uniforms they use, and sends
 * uniform values. A program goes through initialising, optional attribute bindings, link() and
 * then updateUniforms(), because locations are only known after linking. On the way to the
 * compiler, completeSource() puts the engine's declarations in front of each source. Afterwards
 * the setters all pass through mustSend(), which compares a value with the last one sent to that
 * location and makes the program current only when there is something to send. Every link empties
 * that memory and raises linkCount, by which holders of locations notice that theirs are out of
 * date.
 */
#include "engine/renderer/gl/GLProgram.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <sstream>
#include <string_view>
#include <utility>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "kit/surface.h"

namespace engine {

namespace {

// A uniform that both stages use must have one precision in both, and sources ask for a different one in each.
constexpr const char* precision =
    "#define mediump highp\n"
    "#define lowp highp\n"
    "precision highp float;\n"
    "precision highp int;\n"
    "precision highp sampler2D;\n";  // the software driver would round each texel to 16 bits, which takes time

// A uniform that a source does not use is not active after linking and has location -1, so
// declaring all of them does no harm. CC_AmbientColor is not among them: a source that uses it
// declares it itself.
constexpr const char* builtinUniforms =
    "uniform mat4 CC_PMatrix;\n"
    "uniform mat4 CC_MVMatrix;\n"
    "uniform mat4 CC_MVPMatrix;\n"
    "uniform mat3 CC_NormalMatrix;\n"
    "uniform vec4 CC_Time;\n"
    "uniform vec4 CC_SinTime;\n"
    "uniform vec4 CC_CosTime;\n"
    "uniform vec4 CC_Random01;\n"
    "uniform sampler2D CC_Texture0;\n"
    "uniform sampler2D CC_Texture1;\n"
    "uniform sampler2D CC_Texture2;\n"
    "uniform sampler2D CC_Texture3;\n"
    "#line 1\n";  // messages count the lines of the source itself

// In the order of GLProgram::Builtin.
constexpr const char* builtinNames[] = {
    "CC_AmbientColor", "CC_PMatrix",  "CC_MVMatrix", "CC_MVPMatrix", "CC_NormalMatrix", "CC_Time",    "CC_SinTime",
    "CC_CosTime",      "CC_Random01", "CC_Texture0", "CC_Texture1",  "CC_Texture2",     "CC_Texture3"};

// Fixed indices let vertex data be bound without asking each program. The two spellings of
// a_texCoord share one index, so a program should use only one of them.
constexpr struct {
  const char* name;
  unsigned index;
} predefinedAttributes[] = {
    {"a_position", VERTEX_ATTRIB_POSITION},    {"a_color", VERTEX_ATTRIB_COLOR},
    {"a_texCoord", VERTEX_ATTRIB_TEX_COORD},   {"a_texcoord", VERTEX_ATTRIB_TEX_COORD},
    {"a_texCoord1", VERTEX_ATTRIB_TEX_COORD1}, {"a_texCoord2", VERTEX_ATTRIB_TEX_COORD2},
    {"a_texCoord3", VERTEX_ATTRIB_TEX_COORD3}, {"a_normal", VERTEX_ATTRIB_NORMAL},
};

// Each becomes a space, also within a directive. The lines behind keep their numbers.
std::string withoutComments(std::string_view source) {
  std::string result;
  // Line ends inside a block comment are held back until the next real line end, so that a comment
  // cannot cut a directive in two. A #define with a two-line comment before its value stays on one
  // line and is followed by two line ends.
  std::ptrdiff_t linesInComments = 0;
  for (std::size_t i = 0; i < source.size(); ++i) {
    const std::string_view next = source.substr(i, 2);
    if (next == "/*") {
      // A comment that is never closed reaches to the end of the source, and the loop then stops.
      const std::size_t end = std::min(source.find("*/", i + 2), source.size());
      linesInComments += std::ranges::count(source.substr(i, end - i), '\n');
      result += ' ';
      // This is the closing slash; the loop's own step moves past it.
      i = end + 1;
      continue;
    }
    // Jumps to the line end, which is then copied like any other. If there is none, the comment
    // was the last thing in the source.
    if (next == "//") i = source.find('\n', i);
    if (i == source.npos) break;
    if (source[i] == '\n') result.append(std::size_t(std::exchange(linesInComments, 0)), '\n');
    // Drops the carriage return of a Windows line end, so that a continuation backslash stands
    // directly before the line feed, where completeSource() looks for it.
    if (next != "\r\n") result += source[i];
  }
  return result;
}

// #version and #extension are only valid before all declarations, so they go in front of the uniforms, where a blank
// line stays behind. Conditions may stand around them: so all other directives stand there, too, and what they define
// is forgotten again before the source itself comes.
std::string completeSource(std::string source) {
  if (source.starts_with("\xEF\xBB\xBF")) source.erase(0, 3);  // a byte order mark
  source = withoutComments(source);
  std::string directives, undefine;
  bool needed = false;
  for (std::size_t start = 0, end; start < source.size(); start = end + 1) {
    end = std::min(source.find('\n', start), source.size());
    // A backslash at the end joins the next line to this one, so a macro of several lines is taken
    // as one directive.
    while (end > start && end < source.size() && source[end - 1] == '\\')
      end = std::min(source.find('\n', end + 1), source.size());
    const std::size_t hash = source.find_first_not_of(" \t", start);
    // Blank lines end here too: the first character that is no space or tab is then the line end
    // itself, or there is none.
    if (hash >= end || source[hash] != '#') continue;
    directives += source.substr(start, end - start) + "\n";
    // Reading by words also accepts blanks after the hash, as in "#  define".
    std::istringstream words(source.substr(hash + 1, end - hash - 1));
    std::string directive, name;
    words >> directive >> name;
    // For "#define F(a, b) ..." the second word is "F(a,", which is cut to F and gives "#undef F".
    if (directive == "define") undefine += "#undef " + name.substr(0, name.find('(')) + "\n";
    if (directive != "version" && directive != "extension") continue;
    // Overwritten rather than erased, so that the offsets of this loop stay valid.
    std::fill(source.begin() + std::ptrdiff_t(start), source.begin() + std::ptrdiff_t(end), ' ');
    needed = true;
  }
  // With neither #version nor #extension nothing has to move, and the directives only stand where
  // the source has them.
  if (!needed) directives = undefine = "";
  // A source with #version and "#define N 4" thus becomes: both lines, "#undef N", the precision,
  // the uniforms, a blank line and "#define N 4" again. Without the #undef, an #ifndef N in the
  // source would decide differently the second time.
  return directives + undefine + precision + builtinUniforms + source;
}

template <class GetLength, class GetText>
std::string infoLog(unsigned name, GetLength getLength, GetText getText) {
  int length = 0;
  // For name 0 the length stays 0 and the log is empty, so the logs can be asked for at any time.
  if (name) getLength(name, GL_INFO_LOG_LENGTH, &length);
  if (length < 1) return {};
  std::string text(std::size_t(length), '\0');
  getText(name, length, &length, text.data());
  // The first length counts the closing null, the second does not: a log of 3 characters reports
  // 4, then 3.
  text.resize(std::size_t(length));
  return text;
}
std::string shaderLog(unsigned shader) { return infoLog(shader, glGetShaderiv, glGetShaderInfoLog); }

}  // namespace

// ---- Building ----

GLProgram* GLProgram::createWithByteArrays(const std::string& vertexSource, const std::string& fragmentSource) {
  auto program = make<GLProgram, &GLProgram::initWithByteArrays>(vertexSource.c_str(), fragmentSource.c_str());
  if (!program || !program->link()) return nullptr;
  // Comes last because it asks for locations and sets the samplers, and both need a linked
  // program.
  program->updateUniforms();
  return program;
}

GLProgram* GLProgram::createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile) {
  auto program = make<GLProgram, &GLProgram::initWithFilenames>(vertexFile, fragmentFile);
  if (!program || !program->link()) return nullptr;
  program->updateUniforms();
  return program;
}

GLProgram::~GLProgram() {
  // Only a program that was never linked still has shaders here.
  deleteShaders();
  if (program) GL::deleteProgram(program);
}

// May be called again on the same object: what it had built before is deleted first. After a
// failure the new program object and the shaders made so far stay, so that their logs can be read;
// the next initialising or the destructor removes them.
bool GLProgram::initWithByteArrays(const char* vertexSource, const char* fragmentSource) {
  deleteShaders();
  if (program) GL::deleteProgram(program);
  context = kit::holdContext();
  program = glCreateProgram();
  // A new program starts with initial values, so what was sent to the old one says nothing about
  // it.
  sent.clear();
  if (vertexSource && !compile(vertexShader, GL_VERTEX_SHADER, vertexSource)) return false;
  if (fragmentSource && !compile(fragmentShader, GL_FRAGMENT_SHADER, fragmentSource)) return false;
  return true;
}

bool GLProgram::initWithFilenames(const std::string& vertexFile, const std::string& fragmentFile) {
  std::string vertexSource = FileUtils::getInstance()->getStringFromFile(vertexFile);
  std::string fragmentSource = FileUtils::getInstance()->getStringFromFile(fragmentFile);
  if (vertexSource.empty() || fragmentSource.empty()) {
    tellMistake("GLProgram: no shader source in " + (vertexSource.empty() ? vertexFile : fragmentFile));
    return false;
  }
  return initWithByteArrays(vertexSource.c_str(), fragmentSource.c_str());
}

// The shader is written to the member before compiling, so after a failure its log can still be
// read and deleteShaders() still finds it.
bool GLProgram::compile(unsigned& shader, unsigned type, const char* source) {
  std::string complete = completeSource(source);
  const char* text = complete.c_str();
  shader = glCreateShader(type);
  if (!shader) {
    tellMistake("GLProgram: there is no GL view yet: call Director::setOpenGLView before you make the first node");
    return false;
  }
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int status = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &status);
  if (!status) {
    tellMistake(std::string("GLProgram: the ") + (type == GL_VERTEX_SHADER ? "vertex" : "fragment") +
                " shader does not compile:\n" + shaderLog(shader));
    return false;
  }
  glAttachShader(program, shader);
  return true;
}

// GL keeps a deleted shader for as long as it is attached to a program. That is why link() can
// call this and the program can still be linked again later.
void GLProgram::deleteShaders() {
  if (vertexShader) glDeleteShader(vertexShader);
  if (fragmentShader) glDeleteShader(fragmentShader);
  vertexShader = fragmentShader = 0;
}

// Takes effect at the next link(), so it belongs between initialising and linking. For the names
// in predefinedAttributes it has no effect, as link() binds those afterwards.
void GLProgram::bindAttribLocation(const std::string& name, unsigned index) {
  if (program) glBindAttribLocation(program, index, name.c_str());
}

bool GLProgram::link() {
  if (!program) return false;
  for (auto [name, index] : predefinedAttributes) glBindAttribLocation(program, index, name);
  glLinkProgram(program);
  int status = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &status);
  if (!status)
    tellMistake("GLProgram: the program does not link:\n" + infoLog(program, glGetProgramiv, glGetProgramInfoLog));
  // Also counts a failed link. It ends isBuiltin() as well: marked at link 1 and linked again, the
  // counts are 1 and 2 until markAsBuiltin() is called anew.
  ++linkCount;
  sent.clear();  // linking gives every uniform its initial value back
  parseVertexAttribs();
  parseUniforms();
  deleteShaders();
  return status;
}

void GLProgram::parseVertexAttribs() {
  attributes.clear();
  int count = 0, longest = 0;
  glGetProgramiv(program, GL_ACTIVE_ATTRIBUTES, &count);
  glGetProgramiv(program, GL_ACTIVE_ATTRIBUTE_MAX_LENGTH, &longest);
  // The spare byte keeps the buffer from being empty when there are no attributes. The text ends
  // at the first null, so names are taken out with c_str().
  std::string name(std::size_t(longest) + 1, '\0');
  for (int i = 0; i < count; ++i) {
    VertexAttrib attribute;
    glGetActiveAttrib(program, unsigned(i), longest, nullptr, &attribute.size, &attribute.type, name.data());
    attribute.name = name.c_str();
    // The loop counter is only the place in GL's list; the index for vertex data has to be asked
    // for by name.
    attribute.index = unsigned(glGetAttribLocation(program, name.c_str()));
    attributes[attribute.name] = attribute;
  }
}

void GLProgram::parseUniforms() {
  uniforms.clear();
  hasSampler = false;
  int count = 0, longest = 0;
  glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
  glGetProgramiv(program, GL_ACTIVE_UNIFORM_MAX_LENGTH, &longest);
  std::string name(std::size_t(longest) + 1, '\0');
  for (int i = 0; i < count; ++i) {
    Uniform uniform;
    glGetActiveUniform(program, unsigned(i), longest, nullptr, &uniform.size, &uniform.type, name.data());
    uniform.name = name.c_str();
    // Stands before the next line's skip, so that the engine's CC_Texture0 counts as well.
    if (uniform.type == GL_SAMPLER_2D) hasSampler = true;
    if (uniform.name.starts_with("CC_") || uniform.name.starts_with("gl_")) continue;
    uniform.location = glGetUniformLocation(program, name.c_str());
    // GL reports an array as "u_colors[0]"; it is stored as "u_colors". The location above was
    // asked for under the full name.
    if (uniform.name.ends_with(']')) uniform.name.resize(uniform.name.rfind('['));
    uniforms[uniform.name] = uniform;
  }
}

// Has to follow each link, which may move locations and sets every sampler back to unit 0.
void GLProgram::updateUniforms() {
  for (int i = 0; i < BUILTIN_COUNT; ++i) builtins[i] = getUniformLocation(builtinNames[i]);
  use();
  // CC_Texture0 to CC_Texture3 read texture units 0 to 3. This counts on TEXTURE0 to TEXTURE3
  // being neighbours in the enum.
  for (int i = 0; i < 4; ++i) setUniformLocationWith1i(builtins[TEXTURE0 + i], i);
}

// Setting the names to 0 keeps initWithByteArrays() from deleting objects of a lost context.
// linkCount stays, so the next link gives a number that no holder of locations has seen.
void GLProgram::reset() {
  program = vertexShader = fragmentShader = 0;
  std::fill(std::begin(builtins), std::end(builtins), -1);
  sent.clear();
}

std::string GLProgram::getVertexShaderLog() const { return shaderLog(vertexShader); }
std::string GLProgram::getFragmentShaderLog() const { return shaderLog(fragmentShader); }

// ---- Use ----

void GLProgram::use() { GL::useProgram(program); }

void GLProgram::setUniformsForBuiltins() {
  setUniformsForBuiltins(Director::getInstance()->getMatrix(Director::MatrixStackType::MODELVIEW));
}

void GLProgram::setUniformsForBuiltins(const Mat4& modelView) { setUniformsForBuiltins(modelView, modelView); }

void GLProgram::setUniformsForBuiltins(const Mat4& modelView, const Mat4& placing) {
  auto director = Director::getInstance();
  // Saves the matrix products and the inverse for programs that do not use them.
  auto has = [this](Builtin uniform) { return builtins[uniform] >= 0; };

  if (has(P_MATRIX) || has(MVP_MATRIX)) {
    const Mat4& projection = director->getMatrix(Director::MatrixStackType::PROJECTION);
    setUniformLocationWithMatrix4fv(builtins[P_MATRIX], projection.m, 1);
    // Vertices go through `placing` first, then the projection. With the identity as `placing`,
    // this is the projection alone.
    if (has(MVP_MATRIX)) setUniformLocationWithMatrix4fv(builtins[MVP_MATRIX], (projection * placing).m, 1);
  }
  setUniformLocationWithMatrix4fv(builtins[MV_MATRIX], modelView.m, 1);
  if (has(NORMAL_MATRIX)) {
    // Normals need the inverse transpose to stay perpendicular to a surface that is scaled
    // unevenly: a scale of 2 along x becomes 0.5 for them.
    Mat4 normal = modelView;
    normal.m[12] = normal.m[13] = normal.m[14] = 0;
    normal.inverse();
    normal.transpose();
    const float* m = normal.m;
    // The first three numbers of each of the first three columns; m[3], m[7] and m[11] belong to
    // the fourth row.
    const float upperLeft[] = {m[0], m[1], m[2], m[4], m[5], m[6], m[8], m[9], m[10]};
    setUniformLocationWithMatrix3fv(builtins[NORMAL_MATRIX], upperLeft, 1);
  }
  if (has(TIME) || has(SIN_TIME) || has(COS_TIME)) {
    // Time counted in frames, not read from a clock: 120 frames of 1/60 second give t = 2, and
    // CC_Time becomes 0.2, 2, 4, 8.
    float t = float(director->getTotalFrames() * director->getAnimationInterval());
    setUniformLocationWith4f(builtins[TIME], t / 10, t, t * 2, t * 4);
    setUniformLocationWith4f(builtins[SIN_TIME], t / 8, t / 4, t / 2, std::sin(t));
    setUniformLocationWith4f(builtins[COS_TIME], t / 8, t / 4, t / 2, std::cos(t));
  }
  if (has(RANDOM01)) {
    float values[4];
    for (float& value : values) value = float(std::rand()) * 4.656613e-10f;
    setUniformLocationWith4fv(builtins[RANDOM01], values, 1);
  }
}

// ---- What the program asks for ----

const GLProgram::Uniform* GLProgram::getUniform(std::string_view name) const {
  // The result points into the map, which link() empties: it must not be kept beyond the next
  // link.
  auto found = uniforms.find(name);
  return found == uniforms.end() ? nullptr : &found->second;
}

const GLProgram::VertexAttrib* GLProgram::getVertexAttrib(std::string_view name) const {
  auto found = attributes.find(name);
  return found == attributes.end() ? nullptr : &found->second;
}

int GLProgram::getAttribLocation(const std::string& name) const {
  return program ? glGetAttribLocation(program, name.c_str()) : -1;
}

// Also finds the engine's CC_ uniforms, which getUniform() does not list; updateUniforms() depends
// on that.
int GLProgram::getUniformLocation(const std::string& name) const {
  return program ? glGetUniformLocation(program, name.c_str()) : -1;
}

// ---- Uniform values ----

unsigned GLProgram::timesForgotten = 0;
// Each program compares this count with its own sentSince at its next setter call, so no list of
// programs is needed.
void GLProgram::forgetSentValues() { ++timesForgotten; }

// True means that the caller has to send the value now, for it is already noted as sent. A value
// sent twice gives true, then false; after forgetSentValues() it gives true again.
bool GLProgram::mustSend(int location, const void* value, std::size_t size) {
  if (location < 0 || !value || !size) return false;
  if (sentSince != timesForgotten) sent.clear();
  sentSince = timesForgotten;
  // A location not seen before gets an empty entry, whose size differs from every size that comes
  // this far.
  auto& last = sent[location];
  // Compares bytes, not numbers: 0.0 and -0.0 count as different and are sent. Another element
  // count is a difference, too.
  if (last.size() == size && std::memcmp(last.data(), value, size) == 0) return false;
  auto bytes = static_cast<const unsigned char*>(value);
  last.assign(bytes, bytes + size);
  // The glUniform calls write to the current program, so this must happen before the caller sends.
  use();
  return true;
}

void GLProgram::setUniformLocationWith1i(int location, int value) {
  if (mustSend(location, &value, sizeof value)) glUniform1i(location, value);
}
void GLProgram::setUniformLocationWith2iv(int location, const int* values, int count) {
  // The count is checked first because a negative one would turn into a huge unsigned size. Two
  // vectors of two ints are 16 bytes.
  if (count > 0 && mustSend(location, values, 8u * count)) glUniform2iv(location, count, values);
}
void GLProgram::setUniformLocationWith3iv(int location, const int* values, int count) {
  if (count > 0 && mustSend(location, values, 12u * count)) glUniform3iv(location, count, values);
}
void GLProgram::setUniformLocationWith4iv(int location, const int* values, int count) {
  if (count > 0 && mustSend(location, values, 16u * count)) glUniform4iv(location, count, values);
}
void GLProgram::setUniformLocationWith1f(int location, float x) {
  if (mustSend(location, &x, sizeof x)) glUniform1f(location, x);
}
void GLProgram::setUniformLocationWith2f(int location, float x, float y) {
  // Gathered in an array so that mustSend() can compare all components at once.
  const float values[] = {x, y};
  if (mustSend(location, values, sizeof values)) glUniform2fv(location, 1, values);
}
void GLProgram::setUniformLocationWith3f(int location, float x, float y, float z) {
  const float values[] = {x, y, z};
  if (mustSend(location, values, sizeof values)) glUniform3fv(location, 1, values);
}
void GLProgram::setUniformLocationWith4f(int location, float x, float y, float z, float w) {
  const float values[] = {x, y, z, w};
  if (mustSend(location, values, sizeof values)) glUniform4fv(location, 1, values);
}
void GLProgram::setUniformLocationWith1fv(int location, const float* values, int count) {
  if (count > 0 && mustSend(location, values, 4u * count)) glUniform1fv(location, count, values);
}
void GLProgram::setUniformLocationWith3fv(int location, const float* values, int count) {
  if (count > 0 && mustSend(location, values, 12u * count)) glUniform3fv(location, count, values);
}
void GLProgram::setUniformLocationWith4fv(int location, const float* values, int count) {
  if (count > 0 && mustSend(location, values, 16u * count)) glUniform4fv(location, count, values);
}
void GLProgram::setUniformLocationWithMatrix2fv(int location, const float* values, int count) {
  // Four floats are 16 bytes for each matrix. The false means no transposing: the values come
  // column by column.
  if (count > 0 && mustSend(location, values, 16u * count)) glUniformMatrix2fv(location, count, false, values);
}
void GLProgram::setUniformLocationWithMatrix3fv(int location, const float* values, int count) {
  if (count > 0 && mustSend(location, values, 36u * count)) glUniformMatrix3fv(location, count, false, values);
}
void GLProgram::setUniformLocationWithMatrix4fv(int location, const float* values, int count) {
  if (count > 0 && mustSend(location, values, 64u * count)) glUniformMatrix4fv(location, count, false, values);
}

}  // namespace engine
