/*
 * Turns a scene record into a node to show and ties that node to the component's owner.
 * serialize() picks the way by resource type: type 0 goes through loadFile(), which chooses a
 * loader by class name and path, and type 1 makes a sprite from a frame of a sheet. The node made
 * is kept in renderNode; onEnter() adds it to the owner and onExit() takes it away. Files that
 * don't fit their class give null, and serialize() then returns false.
 */
#include "engine/editor/studio/scenes/ComRender.h"

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/armature/Armature.h"
#include "engine/editor/studio/armature/ArmatureAnimation.h"
#include "engine/editor/studio/armature/ArmatureDataManager.h"
#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/editor/studio/scenes/SerData.h"
#include "engine/editor/studio/ui-files/GUIReader.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Widget.h"

namespace studio {

using namespace engine;

namespace {

const ObjectFactory::TInfo type("ComRender", ComRender::createInstance);

std::string resolved(const char* path) { return path ? FileUtils::getInstance()->fullPathForFilename(path) : ""; }

// Finds the marker anywhere in the path, not only at its end, and heeds its case.
bool holds(const std::string& path, const char* marker) { return path.find(marker) != std::string::npos; }

// The extension is compared in upper case, so ".json" and ".ExportJson" are both text. Without a
// value the callers give up before opening anything.
std::optional<JsonFile::Encoding> encodingOf(const std::string& path) {
  const std::string extension = upperCaseExtension(path);
  if (extension == ".JSON" || extension == ".EXPORTJSON") return JsonFile::TEXT;
  if (extension == ".CSB") return JsonFile::BINARY;
  return std::nullopt;
}

Node* loadParticles(const std::string& path) {
  Node* particles = ParticleSystemQuad::create(path);
  if (particles) particles->setPosition(0, 0);  // the game object has the place
  return particles;
}

// The first armature of the file.
Node* loadArmature(const std::string& path, const char* movement) {
  // The file is read here only to learn the armature's name; ArmatureDataManager then loads the
  // data by path.
  const auto encoding = encodingOf(path);
  if (!encoding) return nullptr;
  const JsonFile file(path, *encoding);
  if (!file.ok() && encoding == JsonFile::TEXT) tellMistake("read json file[" + path + "] error!\n");
  // Null as the default marks a missing name. A file that could not be read ends here as well.
  const char* name = file.root()["armature_data"].at(0)["name"].asText(nullptr);
  if (!name) return nullptr;
  // Has to come before Armature::create(), which is given only a name and relies on the data
  // registered here.
  ArmatureDataManager::getInstance()->addArmatureFileInfo(path);
  Armature* armature = Armature::create(name);
  // With an empty movement name the armature is made but nothing is played.
  if (armature && armature->getAnimation() && *movement) armature->getAnimation()->play(movement);
  return armature;
}

Node* loadWidgets(const std::string& path) {
  const auto encoding = encodingOf(path);
  if (!encoding) return nullptr;
  GUIReader* reader = GUIReader::getInstance();
  return encoding == JsonFile::TEXT ? reader->widgetFromJsonFile(path) : reader->widgetFromBinaryFile(path);
}

// The class name and the path must agree: "CCSprite" with a ".tmx" path gives null. Armatures and
// widgets have their extension checked in their own loaders.
Node* loadFile(const SerData& data, const std::string& path) {
  const std::string_view kind = data.className();
  if (kind == "CCSprite" && (holds(path, ".png") || holds(path, ".pvr.ccz"))) return Sprite::create(path);
  if (kind == "CCTMXTiledMap" && holds(path, ".tmx")) return TMXTiledMap::create(path);
  if (kind == "CCParticleSystemQuad" && holds(path, ".plist")) return loadParticles(path);
  if (kind == "CCArmature") return loadArmature(path, data.record.member("selectedactionname", 6).asText());
  if (kind == "GUIComponent") return loadWidgets(path);
  return nullptr;
}

// Here plistFile is the sheet and path is the name of a frame in it. The picture is expected
// beside the sheet: "ui/a.plist" is loaded with "ui/a.png".
Node* loadSpriteFrame(const SerData::FileData& file) {
  const std::string sheet = resolved(file.plistFile);
  if (!file.path || !holds(sheet, ".plist")) return nullptr;
  SpriteFrameCache* frames = SpriteFrameCache::getInstance();
  frames->addSpriteFramesWithFile(sheet, sheet.substr(0, sheet.find(".plist")) + ".png");
  // A frame's name resolves to another one when there is also a file of that name.
  const std::string name = resolved(file.path);
  // The resolved name is tried first, and the name as written serves when the cache has no such
  // frame.
  return Sprite::createWithSpriteFrameName(frames->getSpriteFrameByName(name) ? name : file.path);
}

}  // namespace

ComRender* ComRender::create() { return make<ComRender>(); }

ComRender* ComRender::create(Node* node, const char* name) {
  ComRender* render = create();
  render->setNode(node);
  render->setName(name);
  return render;
}

ComRender::ComRender() { name = "CCComRender"; }
ComRender::~ComRender() = default;

void ComRender::onEnter() {
  if (owner && renderNode) owner->addChild(renderNode);
}

// The node is removed with cleanup, but renderNode still holds a reference, so it survives and a
// later onEnter() can add it again.
void ComRender::onExit() {
  if (owner && renderNode) owner->removeChild(renderNode, true);
}

// Either path is enough to go on, since a sprite frame needs the sheet and the other kinds the
// file. When no node can be made, a former one stays, though the name has already changed.
bool ComRender::serialize(void* serData) {
  if (!serData) return false;
  const SerData& data = *static_cast<const SerData*>(serData);
  const SerData::FileData file = data.fileData(4);
  if (!data.className() || (!file.path && !file.plistFile)) return false;
  setName(data.name());

  Node* node = nullptr;
  if (file.resourceType == 0) node = loadFile(data, resolved(file.path));
  if (file.resourceType == 1 && data.className() == std::string_view("CCSprite")) node = loadSpriteFrame(file);
  if (node) setNode(node);
  return node;
}

// The RefPtr retains the new node and lets go of the former one. When the component is already
// attached, the new node is not added until the next onEnter().
void ComRender::setNode(Node* node) { renderNode = node; }
Node* ComRender::getNode() const { return renderNode; }

}  // namespace studio
