// Reads Wavefront ".obj" files and their material libraries: groups of triangles that share one pool of vertices.
// Bundle3D::loadObj turns the result into a model's records.
#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/foundation/math/Vec3.h"

namespace engine {

struct ObjMaterial {
  std::string name;
  Vec3 ambient, diffuse, specular, transmittance, emission;
  float shininess = 1, ior = 1, dissolve = 1;
  int illum = 0;
  std::string ambientTexName, diffuseTexName, specularTexName, normalTexName;
  std::map<std::string, std::string> unknownParameters;
};

struct ObjShape {  // a group or an object of the file
  std::string name;
  std::shared_ptr<const ObjMaterial> material = std::make_shared<ObjMaterial>();  // of its last face; never null
  std::vector<std::uint16_t> indices;                                             // triangles
};

struct ObjShapes {
  std::vector<float> positions;           // three for each vertex of the pool
  std::vector<float> normals, texCoords;  // three and two for each; empty when no corner has any
  std::vector<ObjShape> shapes;
};

class ObjModelLoader {
 public:
  using Materials = std::map<std::string, ObjMaterial>;

  // Both answer what is wrong, and an empty text when nothing is. `materialFolder` goes before a library's name;
  // without one, the libraries of a model lie beside it. A missing library is logged and leaves the model sound.
  static std::string parseObj(ObjShapes& shapes, const std::string& fileName, const char* materialFolder = nullptr);
  static std::string parseMtl(Materials& materials, const std::string& fileName, const char* materialFolder = nullptr);
};

}  // namespace engine
