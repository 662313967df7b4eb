// Collects what the nodes want drawn while the scene is visited, and draws it at the end of the visit: ascending by
// global order, equals in the order in which they came. Quads that follow each other with the same material are one
// draw call. There is one renderer, the director's. Sprites use addQuads; everything else queues commands.
#pragma once
#include <cstddef>
#include <memory>
#include <vector>

#include "engine/renderer/gl/VertexRing.h"
#include "engine/renderer/queue/RenderFrame.h"

namespace engine {

class MeshCommand;
class Texture2D;
struct Size;

class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;
  Renderer& operator=(const Renderer&) = delete;

  void initGLView();  // until then nothing is drawn

  // ---- Queuing ----
  // Room for `count` quads in the queue, to be written before anything else is added; null without quads or program.
  // They are final: transformed to where the projection expects them. A game's own program may ask for `modelView`,
  // which has brought them there. The texture is held until they are drawn: a script may change the text of a label and
  // visit it again in the same frame.
  PositionColorTexQuad* addQuads(float globalOrder, GLProgramState* state, Texture2D* texture, const BlendFunc& blend,
                                 int count, const Mat4& modelView = Mat4::IDENTITY);
  void addCommand(RenderCommand* command);
  void addCommand(RenderCommand* command, int queueId);

  // What is added in between belongs to a group (GroupCommand.h).
  void pushGroup(int queueId);
  void popGroup();

  // Whether a node of that size shows in the window. Always true when a camera of the game's own looks on.
  bool checkVisibility(const Mat4& transform, const Size& size) const;

  // ---- Drawing ----
  void beginFrame();
  void render();  // draws what is queued and empties the queues; what is added meanwhile waits for the next rendering
  void clean();   // empties the queues

  // ---- Statistics: whoever calls GL to draw counts it here ----
  void addBatchCount(std::ptrdiff_t count) { batches += count; }
  void addVertexCount(std::ptrdiff_t count) { vertices += count; }
  std::ptrdiff_t getBatchCount() const { return batches; }
  std::ptrdiff_t getVertexCount() const { return vertices; }
  void addSentVertexCount(std::ptrdiff_t count) { sentVertices += count; }  // that went into a buffer of GL
  std::ptrdiff_t getSentVertexCount() const { return sentVertices; }
  void resetCounters() { batches = vertices = sentVertices = 0; }

 private:
  friend class GroupCommand;
  int takeQueue() { return waiting->takeQueue(); }

  struct Run {  // vertices that go out in one draw call
    int material = -1;
    bool triangles = false;
    std::ptrdiff_t first = 0, count = 0;
  };

  // What GL has from a rendering of the frame before. A picture that stands still is not sent again.
  struct Sent {
    struct Set {
      VertexRing ring;
      RenderFrame::Vertices vertices;
    } quads, triangles;
  };

  static void send(RenderFrame::Vertices& vertices, Sent::Set& last);  // may exchange their memory
  void draw(int queue);
  void drawGroup(int queue);
  void drawTransparent(int queue);
  void drawRun();
  void flush();

  // A script may end the view in the middle of a frame; the pages of the rings must outlast that.
  std::shared_ptr<void> context;

  // Two, since what is drawn may queue commands: those wait for the next rendering.
  RenderFrame frames[2];
  RenderFrame* waiting = &frames[0];              // takes what is added
  RenderFrame* drawing = nullptr;                 // null unless render() is at work
  std::vector<int> groups = {RenderFrame::ROOT};  // the last one is the queue that takes what is added

  bool ready = false;
  Sent sent[4];  // for each rendering of a frame: one a camera, and the director's. Further ones share the last
  std::size_t rendering = 0;    // the one at work or the next
  Run run;                      // not drawn yet
  MeshCommand* mesh = nullptr;  // whose batch is open

  std::ptrdiff_t batches = 0, vertices = 0, sentVertices = 0;
};

}  // namespace engine
