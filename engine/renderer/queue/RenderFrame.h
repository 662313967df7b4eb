// All that waits for one rendering: queues of commands and of vertices, in the order in which they came. Renderer fills
// one and draws another; nobody else needs this.
#pragma once
#include <cstddef>
#include <memory>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Vertex.h"

namespace engine {

class GLProgramState;
class QuadCommand;
class RenderCommand;
class Texture2D;
class TrianglesCommand;

class RenderFrame {
 public:
  // Queues come in pairs, one for each group: an even number, and the odd one behind it for what is transparent, which
  // is drawn after the rest.
  static constexpr int ROOT = 0;
  static constexpr int transparentOf(int queue) { return queue | 1; }
  static constexpr bool isTransparent(int queue) { return queue & 1; }

  struct Material {
    Material(GLProgramState* state, unsigned textureName, const BlendFunc& blend, const Mat4& modelView);
    bool equals(const Material& other) const;  // whether one set-up serves both

    RefPtr<GLProgramState> state;
    bool plain;  // the program has no uniforms that differ between nodes: all its states are the same
    unsigned textureName;
    BlendFunc blend;
    Mat4 modelView;
  };

  // One place in a queue: a command, vertices, or nothing any more (a command that has left).
  struct Entry {
    float order;
    int arrival;  // keeps equals in the order in which they came
    RenderCommand* command = nullptr;
    int material = -1;  // of the vertices
    bool triangles = false;
    std::ptrdiff_t first = 0, count = 0;  // vertices: of whole quads, or three for each triangle
  };
  using Queue = std::vector<Entry>;

  struct Vertices {
    PositionColorTexVertex* add(std::ptrdiff_t count) {  // not initialised
      if (used + count > capacity) grow(used + count);
      used += count;
      return data.get() + used - count;
    }
    void grow(std::ptrdiff_t needed);

    std::unique_ptr<PositionColorTexVertex[]> data;
    std::ptrdiff_t used = 0, capacity = 0;
  };

  RenderFrame();
  ~RenderFrame();

  // ---- Filling ----
  int takeQueue();
  bool hasQueue(int queue) const { return queue >= 0 && queue < queuesTaken; }
  PositionColorTexVertex* addVertices(int queue, float order, bool triangles, GLProgramState* state,
                                      unsigned textureName, const BlendFunc& blend, const Mat4& transform,
                                      std::ptrdiff_t count, Texture2D* texture = nullptr);
  void add(RenderCommand* command, int queue);
  void remove(RenderCommand* command);
  void replaceByCopy(RenderCommand* command, std::unique_ptr<RenderCommand> copy);
  void clear();

  // ---- Drawing ----
  void sort();  // all queues, and the vertices into the order in which they are drawn

  std::vector<Queue> queues;
  std::vector<Material> materials;
  Vertices quads, triangles;

 private:
  void addQuads(const QuadCommand& command, int queue);
  void addTriangles(const TrianglesCommand& command, int queue);
  template <class Function>
  void eachDrawn(int queue, bool triangles, Function function);
  void arrange(Vertices& vertices, bool triangles);

  int queuesTaken;
  std::vector<RefPtr<Texture2D>> textures;  // held until they are drawn: the materials know them by name
  Vertices arranged;                        // where vertices are put in order
  std::vector<std::unique_ptr<RenderCommand>> copies;
};

}  // namespace engine
