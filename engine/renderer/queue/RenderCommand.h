// What a node hands to the renderer while it is visited: what to draw, and its place among the others. Nodes keep their
// commands as members, `init` them anew for every drawing and queue them with Renderer::addCommand.
// A command that is initialised again while it is queued leaves a copy of itself there. When the command ends, it and
// its copies leave the queue.
#pragma once
#include <memory>

namespace engine {

class RenderFrame;

class RenderCommand {
 public:
  enum class Type { NONE, QUAD, CUSTOM, BATCH, GROUP, MESH, PRIMITIVE, TRIANGLES };

  virtual ~RenderCommand() {
    if (queuedIn) leaveQueue();
    if (copies || original) dropCopies();
  }
  RenderCommand& operator=(const RenderCommand&) = delete;

  Type getType() const { return type; }
  float getGlobalOrder() const { return globalOrder; }
  bool isQueued() const { return queuedIn; }  // waits to be drawn, or is being drawn

  // Transparent commands are drawn after all others of their group, with the depth test, the highest order first.
  bool isTransparent() const { return transparent; }
  void setTransparent(bool value) { transparent = value; }

  virtual void execute() {}  // for the kinds that draw themselves

 protected:
  explicit RenderCommand(Type type) : type(type) {}
  RenderCommand(const RenderCommand& other)  // the copy is not queued
      : type(other.type), globalOrder(other.globalOrder), transparent(other.transparent) {}

  void start(float order) {  // the first thing that every init does
    if (queuedIn) leaveCopy();
    globalOrder = order;
  }
  virtual std::unique_ptr<RenderCommand> copy() const = 0;

 private:
  friend class RenderFrame;
  void leaveQueue();
  void leaveCopy();
  void dropCopies();

  Type type;
  float globalOrder = 0;
  bool transparent = false;
  RenderFrame* queuedIn = nullptr;    // null while it is not queued
  int queue = 0, place = 0;           // where it stands, also after sorting
  RenderCommand* copies = nullptr;    // that the command left in a queue: the first of a list
  RenderCommand* next = nullptr;      // in that list
  RenderCommand* original = nullptr;  // of a copy, while both live
};

}  // namespace engine
