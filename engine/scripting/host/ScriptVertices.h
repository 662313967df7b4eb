// What scripts draw from with the table `gl`: their buffers and vertex attributes. GL learns of the attributes for the
// length of one draw call only, so scripts and the engine never disturb each other, and no number from a script makes
// GL read past a buffer: one that is too short for a draw call grows, with zeros.
// What cannot be drawn is an exception, which the script gets as an error.
#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/Singleton.h"

namespace engine {

class GLProgramState;

class ScriptVertices : public Singleton<ScriptVertices> {
 public:
  static constexpr std::int64_t mostBytes = 1 << 28, mostVertices = 1 << 24;  // more is a mistake

  // ---- Buffers: those of the engine are out of reach ----
  unsigned createBuffer();
  void bindBuffer(unsigned target, unsigned name);
  void deleteBuffer(unsigned name);
  void setData(unsigned target, std::span<const float> values, unsigned usage);
  void replaceData(unsigned target, std::int64_t firstByte, std::span<const float> values);

  // ---- Attributes ----
  void enable(unsigned flags) { enabled = flags; }  // these and no others
  void enable(unsigned index, bool on);
  void point(unsigned index, int size, unsigned type, bool normalized, int stride, std::int64_t offset);
  void take(const GLProgramState& state, bool enable);  // those of a state that a script applies

  // ---- Drawing ----
  void drawArrays(unsigned mode, int first, int count);
  // Without indices, those in the bound buffer.
  void drawElements(unsigned mode, int count, unsigned type, std::span<const unsigned> indices);

 private:
  struct Buffer {
    unsigned name;
    std::vector<std::uint8_t> bytes;  // what GL has: it cannot be asked
    unsigned usage;
  };
  struct Attribute {
    std::shared_ptr<Buffer> buffer;                    // null: the values, or nothing to read from
    std::shared_ptr<const std::vector<float>> values;  // in memory
    int size;
    unsigned type;
    bool normalized;
    int stride;
    std::int64_t offset;
  };
  bool set(unsigned index, const Attribute& attribute);   // false for what GL would refuse
  Buffer* bound(unsigned target);                         // null for none
  static void reach(Buffer& buffer, std::int64_t bytes);  // makes it as long at least
  void show(std::int64_t vertices);                       // the attributes, to GL

  static constexpr unsigned most = 16;
  std::unordered_map<unsigned, std::shared_ptr<Buffer>> buffers;
  std::shared_ptr<Buffer> arrayBuffer, elementBuffer;  // null while none is bound
  Attribute attributes[most] = {};
  unsigned enabled = 0;
};

}  // namespace engine
