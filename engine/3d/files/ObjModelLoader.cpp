/*
 * Parses ".obj" text and its material libraries into shapes that index one pool of vertices.
 * readLines cuts the file into statements and hands each to ObjReader, which gathers positions,
 * normals, texture coordinates and faces by group. Nothing reaches the pool until finish has seen
 * the whole file: it first checks the corners of the kept faces, then cuts those faces into
 * triangles and merges equal corners. The text is handled as views into the file's bytes, so
 * whatever outlives the reading has to be copied.
 */
#include "engine/3d/files/ObjModelLoader.h"

#include <algorithm>
#include <charconv>
#include <string_view>
#include <utility>

#include "engine/3d/files/records.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/base/utils.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

namespace {

// ---- Lines and words ----

std::string_view takeUpTo(std::string_view& text, std::string_view ends) {  // the end itself is dropped
  // Without an end in the text, all of it is taken and nothing is left. With "/" as the end,
  // "1/2/3" yields "1" and leaves "2/3".
  const std::string_view taken = text.substr(0, text.find_first_of(ends));
  text.remove_prefix(std::min(taken.size() + 1, text.size()));
  return taken;
}

// A cursor over one line: word and number use up what they read, while rest only skips blanks.
class Line {
 public:
  // For a line of blanks, find_last_not_of gives npos, and adding 1 wraps to 0, so the text is
  // empty. Counting "\r" as a blank takes care of lines that end in "\r\n".
  explicit Line(std::string_view line) : text(line.substr(0, line.find_last_not_of(blanks) + 1)) {}

  std::string_view rest() {
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text;
  }
  std::string_view word() {  // empty at the end
    rest();
    return takeUpTo(text, blanks);
  }
  float number() { return float(utils::atof(std::string(word()).c_str())); }
  // The braces matter: they fix the order of the three calls from left to right, and each call
  // uses up a word.
  Vec3 vector() { return {number(), number(), number()}; }

 private:
  static constexpr std::string_view blanks = " \t\r";
  std::string_view text;
};

template <class Read>  // gets the first word and the rest of each line that says something
void readLines(const Data& file, const Read& read) {
  std::string_view text(reinterpret_cast<const char*>(file.getBytes()), file.span().size());
  // A UTF-8 byte order mark would otherwise stick to the first word and hide that statement.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  while (!text.empty()) {
    Line line(takeUpTo(text, "\n"));
    const std::string_view statement = line.word();
    if (!statement.empty() && !statement.starts_with('#')) read(statement, line);
  }
}

std::string asPath(std::string_view name) {
  std::string path(name);
  std::ranges::replace(path, '\\', '/');
  return path;
}

// ---- Materials ----

constexpr std::size_t longestPath = 4095;  // each group that shows a picture keeps its name

// Ties a statement's word to the field it fills, so that a table for each type of value can drive
// the reading.
template <class T>
struct Statement {
  std::string_view word;
  T ObjMaterial::*field;
};
constexpr Statement<Vec3> colors[] = {{"Ka", &ObjMaterial::ambient},
                                      {"Kd", &ObjMaterial::diffuse},
                                      {"Ks", &ObjMaterial::specular},
                                      {"Kt", &ObjMaterial::transmittance},
                                      {"Ke", &ObjMaterial::emission}};
constexpr Statement<float> numbers[] = {{"Ni", &ObjMaterial::ior},
                                        {"Ns", &ObjMaterial::shininess},
                                        {"Tr", &ObjMaterial::dissolve},
                                        {"d", &ObjMaterial::dissolve}};
constexpr Statement<std::string> textures[] = {{"map_Ka", &ObjMaterial::ambientTexName},
                                               {"map_Kd", &ObjMaterial::diffuseTexName},
                                               {"map_Ks", &ObjMaterial::specularTexName},
                                               {"map_Ns", &ObjMaterial::normalTexName}};

void readProperty(ObjMaterial& material, std::string_view statement, Line& line) {
  // Gives a pointer to the material's field, or null when the table lacks the word. The table's
  // type decides which kind of value is read below.
  const auto among = [&](const auto& statements) {
    const auto found = std::ranges::find_if(statements, [&](const auto& known) { return known.word == statement; });
    return found == std::end(statements) ? nullptr : &(material.*found->field);
  };
  if (Vec3* color = among(colors))
    *color = line.vector();
  else if (float* number = among(numbers))
    *number = line.number();
  else if (std::string* texture = among(textures))
    *texture = asPath(line.rest().substr(0, longestPath));
  else if (statement == "illum")
    material.illum = toInt(line.number());
  else if (!line.rest().empty())
    material.unknownParameters.emplace(statement, line.rest());
}

// ---- Geometry ----

struct ObjVertexIndex {                           // a corner of a face
  int position = -1, texCoord = -1, normal = -1;  // -1: it has none
  auto operator<=>(const ObjVertexIndex&) const = default;
};
using Face = std::vector<ObjVertexIndex>;

// Collects the faces first: only the whole file tells which attributes its vertices have.
class ObjReader {
 public:
  ObjReader(const std::string& fileName, const std::string& materialFolder)
      : fileName(fileName), materialFolder(materialFolder) {}

  void read(std::string_view statement, Line& line) {
    if (statement == "v") {
      positions.push_back(line.vector());
    } else if (statement == "vn") {
      normals.push_back(line.vector());
    } else if (statement == "vt") {
      texCoords.push_back({line.number(), line.number()});
    } else if (statement == "f") {
      readFace(line);
    } else if (statement == "g" || statement == "o") {
      groups.emplace_back().shape.name = line.word();
      // The new group has only a default material so far; its first face will fetch the current
      // one.
      materialChanged = true;
    } else if (statement == "usemtl") {
      const auto found = library->find(std::string(line.rest()));
      // The pointer aims at an entry in the library but shares ownership of the whole library,
      // which therefore lives as long as a shape uses one of its materials. An unknown name gets a
      // default material.
      material = found == library->end() ? std::make_shared<ObjMaterial>() : Material(library, &found->second);
      materialChanged = true;
    } else if (statement == "mtllib") {
      readLibrary(asPath(line.word()));
    }
  }

  std::string finish(ObjShapes& pool) {
    // Checked here and not in readFace, since a face may name a vertex that is defined further
    // down. addFace and placeOf index the lists without looking again.
    for (const Group& group : groups)
      for (const Face& face : group.faces)
        if (!std::ranges::all_of(face, [&](const ObjVertexIndex& corner) { return exists(corner); }))
          return "a face names a vertex that is not there";
    for (Group& group : groups) {
      // Drops groups without faces, among them the initial one when the file opens with a group of
      // its own.
      if (!group.isUsed) continue;
      for (Face& face : group.faces) addFace(face, group.shape, pool);
      pool.shapes.push_back(std::move(group.shape));
    }
    if (places.empty()) return "it has no triangle";
    // Indices have 16 bits, so 65536 vertices take 0 to 65535. Beyond that the places have wrapped
    // around, and parseObj throws the shapes away.
    return places.size() > 65536 ? "it has more than 65536 different vertices" : "";
  }

 private:
  using Material = std::shared_ptr<const ObjMaterial>;
  using Library = std::shared_ptr<ObjModelLoader::Materials>;

  struct Group {
    ObjShape shape;
    std::vector<Face> faces;  // of three corners and more
    bool isUsed = false;      // also by smaller ones
  };

  void readLibrary(const std::string& name) {
    const auto [known, isNew] = libraries.try_emplace(name, std::make_shared<ObjModelLoader::Materials>());
    library = known->second;
    // Parsing again would clear the map while materials chosen earlier still point into it. A
    // library that could not be opened stays known as an empty one, so it is logged once.
    if (!isNew) return;
    std::string error = ObjModelLoader::parseMtl(*library, name, materialFolder.c_str());
    // The message ends in a line break, which is cut off here.
    if (!error.empty()) tellMistake("ObjModelLoader: " + fileName + ": " + error.erase(error.size() - 1));
  }

  // Counts from 1, or back from the last one so far. What is no such number lies beyond every list.
  static int indexOf(std::string_view text, std::size_t count) {
    int number = 0;
    // Covers empty text, words that are no number, and numbers too large for an int.
    if (std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc()) return nowhere;
    // "1" gives 0, and "0" is read as the first one too.
    if (number >= 0) return std::max(number - 1, 0);
    // With 4 entries, "-1" gives 3 and "-4" gives 0. "-5" would give -1, which means that the
    // corner has none, so it becomes nowhere instead.
    return int(count) + number >= 0 ? int(count) + number : nowhere;
  }

  void readFace(Line& line) {
    Face face;
    // A corner reads "7", "7/2", "7//3" or "7/2/3". In "7//3" the middle is empty, so texCoord
    // stays -1.
    for (std::string_view word = line.word(); !word.empty() && !word.starts_with('#'); word = line.word()) {
      ObjVertexIndex& corner = face.emplace_back();
      corner.position = indexOf(takeUpTo(word, "/"), positions.size());
      if (const auto text = takeUpTo(word, "/"); !text.empty()) corner.texCoord = indexOf(text, texCoords.size());
      if (!word.empty()) corner.normal = indexOf(word, normals.size());
    }
    if (face.empty()) return;
    Group& group = groups.back();
    // Set before the size is tested: a group with nothing but faces of one or two corners still
    // becomes a shape, with a material but no indices.
    group.isUsed = true;
    if (std::exchange(materialChanged, false)) group.shape.material = material;
    if (face.size() < 3) return;
    // Only faces that are kept count here, since these flags decide which lists the pool fills.
    for (const ObjVertexIndex& corner : face) {
      if (corner.texCoord >= 0) hasTexCoords = true;
      if (corner.normal >= 0) hasNormals = true;
    }
    group.faces.push_back(std::move(face));
  }

  bool exists(const ObjVertexIndex& corner) const {
    // The sizes have to be signed. Against an unsigned size, the -1 of an absent attribute would
    // turn into a huge number and fail the test.
    return corner.position < std::ssize(positions) && corner.texCoord < std::ssize(texCoords) &&
           corner.normal < std::ssize(normals);
  }

  Vec3 normalOf(const Face& face) const {
    const auto edgeTo = [&](std::size_t i) { return positions[face[i].position] - positions[face[0].position]; };
    Vec3 sum;
    // Each cross product is as long as twice its triangle's area, so large triangles weigh more in
    // the sum. The corners (0,0,0), (1,0,0), (0,1,0) give (0,0,1).
    for (std::size_t i = 2; i < face.size(); ++i) {
      Vec3 area;
      Vec3::cross(edgeTo(i - 1), edgeTo(i), &area);
      sum += area;
    }
    return sum.getNormalized();
  }

  void addFace(Face& face, ObjShape& shape, ObjShapes& pool) {
    // Once the pool has normals, each vertex needs one. The corners without get a shared normal
    // computed from the face; its index is the list's size now and becomes valid with the push
    // below.
    if (hasNormals && std::ranges::count(face, -1, &ObjVertexIndex::normal)) {
      for (ObjVertexIndex& corner : face)
        if (corner.normal < 0) corner.normal = int(normals.size());
      normals.push_back(normalOf(face));
    }
    // The corners 0, 1, 2, 3 become the triangles 0 1 2 and 0 2 3.
    for (std::size_t i = 2; i < face.size(); ++i)  // a fan
      for (const ObjVertexIndex& corner : {face[0], face[i - 1], face[i]})
        shape.indices.push_back(placeOf(corner, pool));
  }

  std::uint16_t placeOf(const ObjVertexIndex& corner, ObjShapes& pool) {
    // The size is taken before the insertion, so a new corner gets the next free place. That
    // matches the pool because the lists below grow by one vertex for each new entry.
    const auto [entry, isNew] = places.try_emplace(corner, std::uint16_t(places.size()));
    if (!isNew) return entry->second;
    const auto append = [](std::vector<float>& list, const Vec3& v) { list.insert(list.end(), {v.x, v.y, v.z}); };
    append(pool.positions, positions[corner.position]);
    if (hasNormals) append(pool.normals, normals[corner.normal]);
    // A corner without texture coordinates still adds a pair when others have them, to keep the
    // lists in step.
    const Vec2 texCoord = corner.texCoord < 0 ? Vec2() : texCoords[corner.texCoord];
    if (hasTexCoords) pool.texCoords.insert(pool.texCoords.end(), {texCoord.x, texCoord.y});
    return entry->second;
  }

  static constexpr int nowhere = std::numeric_limits<int>::max();

  const std::string fileName, materialFolder;
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> texCoords;
  bool hasNormals = false, hasTexCoords = false;  // any corner
  // Starts with one group, so that faces ahead of the first "g" or "o" have a place to go.
  std::vector<Group> groups{1};                   // the last one takes the faces
  std::map<std::string, Library> libraries;       // by name
  // Starts empty rather than null, since "usemtl" may come before any "mtllib".
  Library library = std::make_shared<ObjModelLoader::Materials>();
  Material material = std::make_shared<ObjMaterial>();
  bool materialChanged = false;                    // it is not yet that of the last group
  std::map<ObjVertexIndex, std::uint16_t> places;  // in the pool
};

}  // namespace

std::string ObjModelLoader::parseObj(ObjShapes& shapes, const std::string& fileName, const char* materialFolder) {
  shapes = {};
  const std::string path = FileUtils::getInstance()->fullPathForFilename(fileName);
  const Data file = FileUtils::getInstance()->getDataFromFile(path);
  if (file.isNull()) return "it is missing or empty";
  ObjReader reader(fileName, materialFolder ? materialFolder : folderOf(path));
  readLines(file, [&](std::string_view statement, Line& line) { reader.read(statement, line); });
  const std::string error = reader.finish(shapes);
  if (!error.empty()) shapes = {};
  return error;
}

std::string ObjModelLoader::parseMtl(Materials& materials, const std::string& fileName, const char* materialFolder) {
  materials.clear();
  // The folder is joined as it stands, so it must bring its own closing slash.
  const std::string path = (materialFolder ? materialFolder : "") + fileName;
  if (!FileUtils::getInstance()->isFileExist(path)) return "Cannot open file [" + path + "]\n";
  ObjMaterial material;
  const auto keep = [&] { materials.try_emplace(material.name, material); };  // the first of a name
  readLines(FileUtils::getInstance()->getDataFromFile(path), [&](std::string_view statement, Line& line) {
    if (statement != "newmtl") return readProperty(material, statement, line);
    // The first call stores what came before any "newmtl", under an empty name.
    keep();
    material = {};
    material.name = line.rest();
  });
  // The last material has no "newmtl" after it to store it.
  keep();
  return {};
}

}  // namespace engine
