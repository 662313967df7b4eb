// Gathers textured triangles and draws them with as few calls as their textures and its capacity allow. It draws at
// once, with the blending as it is: use it while a command is executed, from `begin` to a last `flush`.
#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Vertex.h"
#include "kit/skeleton/values.h"

namespace engine {
class GLProgram;
class Texture2D;
}  // namespace engine

namespace spine {

class PolygonBatch : public engine::Ref {
 public:
  using Points = std::span<const kit::skeleton::Point>;

  static PolygonBatch* createWithCapacity(std::size_t capacity);  // in vertices, and as many triangles

  void begin(engine::GLProgram* program, const engine::Mat4& transform);
  // Expects at most 65,536 positions, a texture coordinate for each, and indices among them.
  void add(const engine::Texture2D* texture, Points positions, Points texCoords, std::span<const std::uint16_t> indices,
           const engine::Color4B& color);
  void flush();

 private:
  explicit PolygonBatch(std::size_t capacity);

  std::size_t capacity;
  std::vector<engine::Position2DColorTexVertex> vertices;
  std::vector<std::uint16_t> triangles;
  const engine::Texture2D* texture = nullptr;  // of all that is gathered
  engine::GLProgram* program = nullptr;
  engine::Mat4 transform;
};

}  // namespace spine
