/*
 * Reads the setup pose, skins and events of a skeleton and turns names into numbers on the way.
 * Bones, constraints, slots, skins, events and animations come in this order because later ones
 * look up names in the tables that earlier ones filled. Pictures are matched to slots by a key for
 * each pair of slot and name, shared by the skins. Lengths are scaled while they are read, and
 * texture coordinates go from pixels of a packed picture to fractions of its page.
 */
#include "kit/skeleton/Reader.h"

namespace kit::skeleton {

namespace {

using Kind = Attachment::Kind;

constexpr std::size_t mostMeshVertices = 65536;  // their numbers have 16 bits

const Names<Kind> kinds{"type of attachment",
                        {{"region", Kind::REGION},
                         {"boundingbox", Kind::BOUNDING_BOX},
                         {"mesh", Kind::MESH},
                         {"skinnedmesh", Kind::SKINNED_MESH}}};

std::vector<Point> readPairs(const Field& list, float factor = 1) {
  const std::vector<float> numbers = list.required().numbers(factor);
  if (numbers.size() % 2) list.refuse("holds no pairs");
  std::vector<Point> pairs;
  for (std::size_t i = 0; i < numbers.size(); i += 2) pairs.push_back({numbers[i], numbers[i + 1]});
  return pairs;
}

}  // namespace

void Reader::read(const Field& root) {
  // Only the bones must be there; any other section may be missing and then counts as empty.
  for (const Field& bone : root["bones"].required().items()) readBone(bone);
  for (const Field& constraint : root["ik"].items()) readConstraint(constraint);
  for (const Field& slot : root["slots"].items()) readSlot(slot);
  for (const Field& skin : root["skins"].members()) readSkin(skin);
  // These values become the usual ones for the keys of animations that fire the event.
  for (const Field& event : root["events"].members())
    events.all.emplace(event.name(), readEvent(event, {std::string(event.name()), 0, 0, ""}));
  for (const Field& animation : root["animations"].members())
    data.animations.emplace(animation.name(), readAnimation(animation));
}

void Reader::takeRoom(std::size_t bytes, const Field& field) {
  // One budget serves the whole reading and is never refilled. Comparing before subtracting keeps
  // the unsigned number from wrapping around.
  if (bytes > room) field.refuse("makes more of the file than it can hold");
  room -= bytes;
}

// ---- The setup pose ----

Placement Reader::readPlacement(const Field& field) const {
  return {field.point(0, scale), field["rotation"].number(0), {field["scaleX"].number(1), field["scaleY"].number(1)}};
}

void Reader::readBone(const Field& field) {
  const std::string_view name = field["name"].text();
  const Field parent = field["parent"];
  // The parent must already be in the table, so a bone's parent has a smaller number than the
  // bone. Posing in one forward pass and the search for moved bones rely on it.
  BoneData bone{.name = std::string(name),
                .parent = parent.exists() ? bones.byText(parent) : none,
                .length = field["length"].number(0, scale),
                .setup = readPlacement(field),
                .inheritRotation = field["inheritRotation"].flag(true),
                .inheritScale = field["inheritScale"].flag(true)};
  bone.setup.flipX = field["flipX"].flag(false);
  bone.setup.flipY = field["flipY"].flag(false);
  // A second bone of the same name is still stored, to keep numbers and positions equal, but the
  // name goes on meaning the first.
  bones.all.emplace(name, int(data.bones.size()));
  data.bones.push_back(std::move(bone));
}

void Reader::readConstraint(const Field& field) {
  const std::vector<Field> chain = field["bones"].items();
  if (chain.empty() || chain.size() > 2) field["bones"].refuse("must name one bone or two");
  const int bone = bones.byText(chain[0]);
  const int child = chain.size() == 2 ? bones.byText(chain[1]) : none;
  if (child != none && data.bones[child].parent != bone) chain[1].refuse("is no child of the first bone");

  // Gathers the bone and everything below it in one pass. Numbers are added in rising order, which
  // the binary search needs. With the parents none, 0, 0, 1 and bone 1, the result is 1 and 3.
  std::vector<int> moved{bone};
  for (int other = bone + 1; other < int(data.bones.size()); ++other)
    if (std::ranges::binary_search(moved, data.bones[other].parent)) moved.push_back(other);

  // A short constraint near the root can list almost every bone, so the lists are charged to the
  // budget.
  takeRoom(moved.size() * sizeof(int), field);
  constraints.all.emplace(field["name"].text(), int(data.constraints.size()));
  data.constraints.push_back({bone, child, bones.byText(field["target"]), readPull(field), std::move(moved)});
}

Pull Reader::readPull(const Field& field) { return {field["mix"].number(1), field["bendPositive"].flag(true)}; }

void Reader::readSlot(const Field& field) {
  const std::string_view name = field["name"].text();
  const int slot = int(data.slots.size());
  slots.all.emplace(name, slot);
  data.slots.push_back({.name = std::string(name),
                        .bone = bones.byText(field["bone"]),
                        .color = field["color"].color(),
                        .key = keyIn(field["attachment"], slot),
                        .additive = field["additive"].flag(false) || field["blend"].text("") == "additive"});
}

// Answers the number of a known pair, or gives a new pair the next free one, counting from 0. The
// same slot and name thus have one key in any skin, which lets a change of skin find the
// counterpart.
int Reader::keyOf(int slot, std::string_view name) {
  return keys.try_emplace({slot, name}, int(keys.size())).first->second;
}

// ---- Skins ----

void Reader::readSkin(const Field& field) {
  Skin& skin = data.skins[std::string(field.name())];
  skins.all.emplace(field.name(), &skin);
  for (const Field& ofSlot : field.members()) {
    const int slot = slots.byKey(ofSlot);
    for (const Field& entry : ofSlot.members()) {
      Attachment attachment = readAttachment(entry);
      const int key = attachment.key = keyOf(slot, entry.name());
      // These maxima tell how much room the vertices and indices of any one attachment can need.
      data.mostVertices = std::max(data.mostVertices, attachment.vertexCount());
      data.mostIndices = std::max(data.mostIndices, attachment.triangles.size());
      skin.attachments.emplace(key, std::move(attachment));
    }
  }
}

Attachment Reader::readAttachment(const Field& field) const {
  Attachment attachment;
  attachment.kind = kinds.find(field["type"].text("region"), field["type"]);
  // What is not drawn needs only its points, neither a region nor a texture.
  if (!attachment.isDrawn()) {
    attachment.points = readPairs(field["vertices"], scale);
    return attachment;
  }

  // The path comes first, then the name, then the key of the entry. The inner fallback is worked
  // out beforehand, so a name that is no text is refused even beside a good path.
  const std::string_view name = field["path"].text(field["name"].text(field.name()));
  const auto found = atlas.regions.find(name);
  if (found == atlas.regions.end()) field.refuse("names no region of the atlas: " + quoted(name));
  const Atlas::Region& region = found->second;
  if (attachment.kind == Kind::REGION)
    readRegion(field, region, attachment);
  else
    readMesh(field, region, attachment);

  // So far they are pixels of the packed picture.
  const Host::Page& page = pages[region.page];
  for (Point& point : attachment.texCoords) {
    const Point pixel = region.inPage(point);
    point = {pixel.x / float(page.width), pixel.y / float(page.height)};
  }
  attachment.texture = page.texture;
  attachment.color = field["color"].color();
  return attachment;
}

void Reader::readRegion(const Field& field, const Atlas::Region& region, Attachment& attachment) const {
  const Point size{field["width"].number(32, scale), field["height"].number(32, scale)};
  // The length in the bone of one pixel of the uncut picture. Since the uncut size is at least 1,
  // this cannot divide by zero.
  const Point pixel{size.x / region.uncut.x, size.y / region.uncut.y};
  const Matrix inBone(readPlacement(field));
  for (const Point corner : {Point{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
    // The borders that were cut off still count, so the picture stays centred as if whole. If 80
    // of 100 pixels are left, 10 were cut off at the left and the width is 50, x runs from -20 to
    // 20.
    attachment.points.push_back(inBone * ((region.offset + corner * region.size) * pixel - size * 0.5f));
    attachment.texCoords.push_back(Point{corner.x, 1 - corner.y} * region.size);
  }
  attachment.triangles = {0, 1, 2, 2, 3, 0};
}

void Reader::readMesh(const Field& field, const Atlas::Region& region, Attachment& mesh) const {
  // The offset counts from the bottom, but texture coordinates from the top. Of 100 pixels in
  // height, with 70 packed and 10 cut off below, 20 are missing above.
  const Point cutOff{region.offset.x, region.uncut.y - region.offset.y - region.size.y};  // at the left and the top
  for (const Point& fraction : readPairs(field["uvs"])) mesh.texCoords.push_back(fraction * region.uncut - cutOff);
  const std::size_t count = mesh.texCoords.size();
  // Must come before the triangles: indices below this count fit into the 16 bits they are cast
  // to.
  if (count > mostMeshVertices) field.refuse("has more than 65,536 vertices");

  if (mesh.kind == Kind::SKINNED_MESH)
    readInfluences(field["vertices"], mesh);
  else
    mesh.points = readPairs(field["vertices"], scale);
  if (mesh.vertexCount() != count) field["vertices"].refuse("and uvs disagree");

  for (const Field& vertex : field["triangles"].required().items())
    mesh.triangles.push_back(std::uint16_t(vertex.index(count)));
  if (mesh.triangles.size() % 3) field["triangles"].refuse("holds no whole triangles");
}

// The list holds, for each vertex, a number of bones and then four numbers for each: bone, x, y
// and weight. Each influence gets a point of its own, so `points` runs parallel to `influences`
// and not to the vertices.
void Reader::readInfluences(const Field& list, Attachment& mesh) const {
  const std::vector<Field> numbers = list.required().items();
  int vertex = 0;
  for (auto next = numbers.begin(); next != numbers.end(); ++vertex) {
    // Limits the count to the groups that are really left, so the loop below cannot run past the
    // end. With 9 numbers left, the count itself included, at most 2 bones are allowed.
    const std::size_t room = std::size_t(numbers.end() - next - 1) / 4;  // for so many bones
    for (int left = next++->index(room + 1); left > 0; --left, next += 4) {
      mesh.influences.push_back({vertex, next[0].index(data.bones.size()), next[3].number()});
      mesh.points.push_back({next[1].number({}, scale), next[2].number({}, scale)});
    }
  }
  if (std::size_t(vertex) != mesh.texCoords.size()) list.refuse("and uvs disagree");
}

}  // namespace kit::skeleton
