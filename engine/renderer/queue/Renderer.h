// Collects what the nodes want drawn while the scene is visited, and draws it at the end of the visit: ascending by
// global order, equals in the order in which they came. Quads that follow each other with the same material are one
// draw call. There is one renderer, the director's. Sprites use addQuads; everything else queues commands.
#pragma once
#include <cstddef>
#include <memory>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/VertexStream.h"

namespace engine {

class GLProgramState;
class MeshCommand;
class QuadCommand;
class RenderCommand;
class TrianglesCommand;
struct Size;

class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;
  Renderer& operator=(const Renderer&) = delete;

  void initGLView();  // until then nothing is drawn

  // ---- Queuing ----
  // Room for `count` quads in the queue, to be written before anything else is added. They are final: transformed to
  // where the projection expects them. The program sees an identity model-view matrix. Null when there is nothing to
  // draw.
  PositionColorTexQuad* addQuads(float globalOrder, GLProgramState* state, unsigned textureName, const BlendFunc& blend,
                                 int count);
  void addCommand(RenderCommand* command);
  void addCommand(RenderCommand* command, int queueId);

  // What is added in between belongs to a group (GroupCommand.h).
  void pushGroup(int queueId);
  void popGroup();

  // Whether a node of that size shows on the screen. Always true unless the scene's default camera is visiting.
  bool checkVisibility(const Mat4& transform, const Size& size) const;

  // ---- Drawing ----
  void render();  // draws everything queued and empties the queues
  void clean();   // empties the queues

  // ---- Statistics: whoever calls GL to draw counts it here ----
  void addBatchCount(std::ptrdiff_t count) { batches += count; }
  void addVertexCount(std::ptrdiff_t count) { vertices += count; }
  std::ptrdiff_t getBatchCount() const { return batches; }
  std::ptrdiff_t getVertexCount() const { return vertices; }
  void resetCounters() { batches = vertices = 0; }

 private:
  friend class RenderCommand;
  friend class GroupCommand;

  struct Material {
    RefPtr<GLProgramState> state;
    unsigned textureName;
    BlendFunc blend;
    Mat4 modelView;
  };
  struct Entry {  // one place in a queue
    float order;
    int sequence;            // where it was added: keeps equals in their order
    RenderCommand* command;  // null: vertices, or a command that has left
    int material;            // of vertices, else -1
    bool triangles;
    std::ptrdiff_t first, count;  // vertices: in quads, or in corners of triangles
  };
  using Queue = std::vector<Entry>;

  // Vertices of one frame, and the GL buffers that take them in turn.
  template <class Vertex>
  struct Vertices {
    std::unique_ptr<Vertex[]> data;
    std::ptrdiff_t used = 0, capacity = 0;
    Vertex* add(std::ptrdiff_t count);
  };

  int takeQueue();
  void leave(RenderCommand* command, std::unique_ptr<RenderCommand> substitute);

  std::vector<Queue> queues;  // 0 is the root
  int queuesTaken = 1;
  std::vector<int> groups = {0};  // the last one takes what is added

  std::ptrdiff_t batches = 0, vertices = 0;
};

}  // namespace engine
