// A scene's lights as the lit programs take them: whole arrays for each kind, zero where there is no light.
// MeshCommand keeps one, so that drawing allocates nothing.
#pragma once
#include <cstddef>
#include <vector>

#include "engine/foundation/math/Vec3.h"

namespace engine {

class BaseLight;
class GLProgram;

class LightUniforms {
 public:
  void gather(const std::vector<BaseLight*>& lights, unsigned mask);  // those that are on and share a bit with it
  const Vec3& getAmbient() const { return ambient; }
  void send(GLProgram* program, std::vector<int>& locations) const;  // adds the locations that it has set

 private:
  struct Arrays {
    std::size_t count = 0;  // lights that were found
    std::vector<Vec3> colors, positions, directions;
    std::vector<float> rangeInverses, innerCosines, outerCosines;

    void clear(int limit);
    bool isFull() const { return count == colors.size(); }
  };
  void add(const BaseLight& light);

  Arrays directional, point, spot;
  Vec3 ambient;
};

}  // namespace engine
