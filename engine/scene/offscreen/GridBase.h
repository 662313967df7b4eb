// What a grid effect draws a node into: a texture of the size of the window, which then appears as a mesh that the
// effect bends. A texture of another size takes the lower left part of the scene that it has room for. NodeGrid calls
// it around the drawing of its children. This class draws nothing; Grid3D has vertices that neighbours share,
// TiledGrid3D has tiles that can come apart.
#pragma once
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/Mat4.h"

namespace engine {

class Grabber;
class Node;
class Texture2D;

class GridBase : public Ref {
 public:
  static GridBase* create(const Size& gridSize);
  static GridBase* create(const Size& gridSize, Texture2D* texture, bool flipped);
  GridBase();
  ~GridBase() override;
  // False without at least one cell, or with more points than a draw call reaches.
  bool initWithSize(const Size& gridSize);
  bool initWithSize(const Size& gridSize, Texture2D* texture, bool flipped);

  bool isActive() const { return active; }
  void setActive(bool value);
  // How many more effects begin with the shape that the effect before them left.
  int getReuseGrid() const { return reuseGrid; }
  void setReuseGrid(int count) { reuseGrid = count; }
  const Size& getGridSize() const { return gridSize; }  // in cells
  void setGridSize(const Size& size) { gridSize = size; }
  const Vec2& getStep() const { return step; }  // the size of a cell, in points
  void setStep(const Vec2& size) { step = size; }
  bool isTextureFlipped() const { return textureFlipped; }
  void setTextureFlipped(bool flipped);

  void followWindow();  // to its present size, unless the texture is the game's own
  void beforeDraw();
  void afterDraw(Node* target);
  void set2DProjection();
  Mat4 getProjection() const;  // of the scene's plane, into the texture

  virtual void beforeBlit() {}
  virtual void afterBlit() {}
  virtual void blit() {}
  virtual void reuse() {}
  virtual void calculateVertexPoints() {}  // flat again, for the present size and step

 protected:
  // For make: both forms of initWithSize.
  static constexpr auto sized = [](auto* grid, const auto&... arguments) { return grid->initWithSize(arguments...); };

  virtual bool hasShape() const { return true; }
  virtual void stretch(const Vec2& /*factors*/) {}  // the shape, as it is

  bool active = false;
  int reuseGrid = 0;
  Size gridSize;
  Vec2 step;
  Size covered;  // the part of the scene that the texture shows, from (0, 0) on
  RefPtr<Texture2D> texture;
  bool textureFlipped = false;

 private:
  static RefPtr<Texture2D> pictureOfWindow();  // null when GL can't
  bool cover(const Size& scene, const Size& gridSize, Texture2D* texture, bool flipped);

  bool coversWindow = false;
  RefPtr<Grabber> grabber;
  Mat4 projection;  // of before the capture
};

}  // namespace engine
