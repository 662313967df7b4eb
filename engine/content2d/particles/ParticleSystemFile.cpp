// Reading a particle effect from a property list.
#include <span>

#include "engine/content2d/particles/ParticleSystem.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/ZipUtils.h"
#include "engine/foundation/text/base64.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

namespace {

using Settings = ParticleSettings;

// The keys of ParticleSettings. First the values that have a variance, in both modes and in one of them.
struct VariedKey {
  // A pointer to member lets the one loop in Reader::read() fill any of these settings from a
  // table.
  Varied Settings::*member;
  const char *value, *variance;
};
constexpr VariedKey commonValues[] = {
    {&Settings::angle, "angle", "angleVariance"},
    {&Settings::startSize, "startParticleSize", "startParticleSizeVariance"},
    {&Settings::endSize, "finishParticleSize", "finishParticleSizeVariance"},
    {&Settings::startSpin, "rotationStart", "rotationStartVariance"},
    {&Settings::endSpin, "rotationEnd", "rotationEndVariance"},
    {&Settings::life, "particleLifespan", "particleLifespanVariance"},
};
constexpr VariedKey gravityValues[] = {
    {&Settings::speed, "speed", "speedVariance"},
    {&Settings::radialAccel, "radialAcceleration", "radialAccelVariance"},
    {&Settings::tangentialAccel, "tangentialAcceleration", "tangentialAccelVariance"},
};
// The file's maximum is the radius at birth and its minimum the one at death, so with the larger
// number in maxRadius the particles spiral inwards.
constexpr VariedKey radiusValues[] = {
    {&Settings::startRadius, "maxRadius", "maxRadiusVariance"},
    {&Settings::endRadius, "minRadius", "minRadiusVariance"},
    {&Settings::rotatePerSecond, "rotatePerSecond", "rotatePerSecondVariance"},
};

struct ColorKey {  // with "Red", "Green", "Blue" and "Alpha" behind it
  Color4F Settings::*member;
  const char* key;
};
// The part's name goes behind the whole key: "startColorRed", but "startColorVarianceRed" for the
// variance.
constexpr ColorKey colors[] = {
    {&Settings::startColor, "startColor"},
    {&Settings::startColorVariance, "startColorVariance"},
    {&Settings::endColor, "finishColor"},
    {&Settings::endColorVariance, "finishColorVariance"},
};

// Holds only a reference, so the dictionary has to outlive the reader.
struct Reader {
  const ValueMap& dictionary;

  const Value& value(const std::string& key) const { return valueOf(dictionary, key); }
  float number(const std::string& key) const { return value(key).asFloat(); }
  // The axis is a small letter right behind the key: "gravity" reads "gravityx" and "gravityy".
  Vec2 point(const std::string& key) const { return {number(key + "x"), number(key + "y")}; }
  void read(std::span<const VariedKey> keys, Settings* to) const {
    for (const VariedKey& key : keys) to->*key.member = {number(key.value), number(key.variance)};
  }
};

// Keeps the slash: "effects/fire.plist" gives "effects/". Without a slash, rfind returns npos,
// adding 1 wraps it to 0, and the result is empty.
std::string directoryOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

}  // namespace

bool ParticleSystem::initWithFile(const std::string& file) {
  // Stored before the dictionary is read, because the messages there name it and readTexture() may
  // use it as a cache key.
  plistFile = FileUtils::getInstance()->fullPathForFilename(file);
  const ValueMap dictionary = FileUtils::getInstance()->getValueMapFromFile(plistFile);
  if (dictionary.empty()) tellMistake("ParticleSystem: \"" + file + "\" is missing or no particle effect");
  // The directory comes from the name as the caller gave it, not from the full path, so a relative
  // name leads to a relative texture name.
  return initWithDictionary(dictionary, directoryOf(file));
}

bool ParticleSystem::initWithDictionary(const ValueMap& dictionary, const std::string& directory) {
  const Reader reader{dictionary};
  // Has to come first: it puts mode and blending back to their defaults, which the lines below
  // overwrite, and it sets totalParticles, from which the emission rate is computed. When the
  // count is refused, nothing else is read.
  if (!initWithTotalParticles(reader.value("maxParticles").asInt())) return false;
  configName = reader.value("configName").asString();
  settings.duration = reader.number("duration");
  // Set before the texture, since setTexture() may exchange this pair to suit the texture's alpha.
  blendFunc = {toUint(reader.number("blendFuncSource")), unsigned(reader.value("blendFuncDestination").asInt())};
  for (const ColorKey& color : colors) {
    auto part = [&](const char* name) { return reader.number(std::string(color.key) + name); };
    settings.*color.member = {part("Red"), part("Green"), part("Blue"), part("Alpha")};
  }
  reader.read(commonValues, &settings);
  settings.positionVariance = reader.point("sourcePositionVariance");
  // This moves the node itself; the member sourcePosition is not touched.
  setPosition(reader.point("sourcePosition"));

  // The file holds the enumerator's number, 0 for gravity and 1 for radius, so the order in Mode
  // is part of the file format.
  switch (reader.value("emitterType").asInt()) {
    case int(Mode::GRAVITY):
      settings.mode = Mode::GRAVITY;
      reader.read(gravityValues, &settings);
      settings.gravity = reader.point("gravity");
      settings.rotationIsDir = reader.value("rotationIsDir").asBool();
      break;
    case int(Mode::RADIUS):
      settings.mode = Mode::RADIUS;
      reader.read(radiusValues, &settings);
      // Only the three values are read again as integers; their variances keep their fractions.
      if (!configName.empty())  // the editors that write a name leave fractions behind which they do not mean
        for (const VariedKey& key : radiusValues) (settings.*key.member).value = float(reader.value(key.value).asInt());
      break;
    default:
      tellMistake("ParticleSystem: " + plistFile + " has an unknown emitter type");
      return false;
  }
  // The rate that just keeps the system full: 150 particles that live 3 seconds need 50 a second.
  // Both the count and the life must have been read by now.
  settings.emissionRate = float(totalParticles) / settings.life.value;

  if (isBatched()) return true;  // the batch has the texture
  opacityModifyRGB = false;
  if (!readTexture(dictionary, directory)) {
    tellMistake("ParticleSystem: the picture within " + plistFile + " cannot be read");
    return false;
  }
  const Value& flipped = reader.value("yCoordFlipped");
  // Without the key, particles move the normal way; -1 in the file turns them round.
  moveSign = flipped.isNull() ? 1 : flipped.asInt();
  return true;
}

// True without a texture too, as long as there is no broken one.
bool ParticleSystem::readTexture(const ValueMap& dictionary, const std::string& directory) {
  const Reader reader{dictionary};
  std::string name = reader.value("textureFileName").asString();
  // A path within the name is dropped in favour of the given directory: "art/spark.png" with
  // "effects/" becomes "effects/spark.png". Without a directory the name is used as it stands.
  if (!name.empty() && !directory.empty()) name = directory + name.substr(name.rfind('/') + 1);
  const std::string embedded = reader.value("textureImageData").asString();
  TextureCache* cache = Director::getInstance()->getTextureCache();
  FileUtils* files = FileUtils::getInstance();
  // Where the picture comes along, a missing file is nothing to tell anybody about.
  if (!name.empty() && (embedded.empty() || cache->getTextureForKey(name) || files->isFileExist(name))) {
    // The caller's setting is put back right after the load. A failed load is no end yet: the
    // embedded picture, if there is one, gets its turn below.
    const bool notify = files->isPopupNotify();
    files->setPopupNotify(false);
    Texture2D* found = cache->addImage(name);
    files->setPopupNotify(notify);
    if (found) {
      setTexture(found);
      return true;
    }
  }
  if (embedded.empty()) return true;

  const Data packed = base64Decode(embedded);
  // The embedded picture is wrapped twice, compressed and then written as base64, so it is
  // unwrapped in the reverse order before the image is decoded.
  const Data picture = ZipUtils::inflateMemory(packed.span());
  auto image = RefPtr<Image>::adopt(new Image);
  if (picture.isNull() || !image->initWithImageData(picture.getBytes(), picture.getSize())) return false;
  // Pictures without a name must not be taken for each other.
  const std::string& key = name.empty() ? plistFile : name;
  // With neither a texture name nor a file, as when a dictionary is passed in directly, there is
  // nothing to tell pictures apart by. The texture then bypasses the cache and belongs to this
  // system.
  if (key.empty()) {
    auto own = RefPtr<Texture2D>::adopt(new Texture2D);
    if (own->initWithImage(image)) setTexture(own);
  } else if (Texture2D* shared = cache->addImage(image, key)) {
    setTexture(shared);
  }
  return true;
}

}  // namespace engine
