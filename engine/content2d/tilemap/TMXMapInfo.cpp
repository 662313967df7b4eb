/*
 * Reads a TMX map from XML events into lists of tilesets, layers and object groups, with their
 * properties. startElement finds the reading method in a table; flags and parentElement remember
 * where the parser stands, because an event does not tell. Tiles, objects and properties go to the
 * last entry of their list, so an entry is added before its content is read. Text is gathered
 * while storingCharacters is set and decoded when its element ends. A tileset in a file of its own
 * is read by a second parse into this same object. What cannot be shown as intended is reported,
 * and reading goes on.
 */
#include "engine/content2d/tilemap/TMXMapInfo.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <optional>

#include "engine/director/Director.h"
#include "engine/foundation/base/ByteReader.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/base/utils.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/foundation/text/ZipUtils.h"
#include "engine/foundation/text/base64.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

// A layer of 4000 x 4000 just fits and takes 64 million bytes. As a double it can be compared with
// products that would overflow an int.
constexpr double mostCells = 16e6;  // of a layer, and of all layers with data together

// ---- Creation ----

TMXMapInfo* TMXMapInfo::create(const std::string& tmxFile) {
  return make<TMXMapInfo, &TMXMapInfo::initWithTMXFile>(tmxFile);
}

TMXMapInfo* TMXMapInfo::createWithXML(const std::string& text, const std::string& path) {
  return make<TMXMapInfo, &TMXMapInfo::initWithXML>(text, path);
}

TMXMapInfo::TMXMapInfo() = default;
TMXMapInfo::~TMXMapInfo() = default;

bool TMXMapInfo::initWithTMXFile(const std::string& tmxFile) {
  beginParse(tmxFile, "");
  if (parseXMLFile(tmxFileName)) return true;
  tellMistake("TMXMapInfo: \"" + tmxFile + "\" " + whyUnread());
  return false;
}

bool TMXMapInfo::initWithXML(const std::string& text, const std::string& path) {
  beginParse("", path);
  if (parseXMLString(text)) return true;
  tellMistake("TMXMapInfo: the text of a map " + whyUnread());
  return false;
}

void TMXMapInfo::beginParse(const std::string& tmxFile, const std::string& path) {
  // An empty argument leaves the stored name or path as it is.
  if (!tmxFile.empty()) tmxFileName = FileUtils::getInstance()->fullPathForFilename(tmxFile);
  if (!path.empty()) resourcePath = path;
  currentString.clear();
  // A parse that broke off may have left these set, and the next one would then begin in the
  // middle of a tileset or a text.
  storingCharacters = readingData = readingTileset = readingTile = readingProperty = false;
  hiddenGroups = 0;
  layerAttribs = PLAIN;
  parentElement = NONE;
}

bool TMXMapInfo::parseXMLString(const std::string& text) {
  SAXParser parser;
  parser.setDelegator(this);
  const bool parsed = !text.empty() && parser.init("UTF-8") && parser.parse(text.data(), text.size());
  errorLine = parser.getErrorLine();
  return parsed;
}

bool TMXMapInfo::parseXMLFile(const std::string& file) {
  // Each call has a parser of its own, because readTileset comes here while the map's parser is
  // still at work.
  SAXParser parser;
  parser.setDelegator(this);
  const bool parsed = parser.init("UTF-8") && parser.parse(FileUtils::getInstance()->fullPathForFilename(file));
  errorLine = parser.getErrorLine();
  return parsed;
}

std::string TMXMapInfo::whyUnread() const {
  return errorLine ? "is damaged in line " + std::to_string(errorLine) : "is missing or empty";
}

// ---- Elements ----

class TMXMapInfo::Attributes {
 public:
  // The pointer is kept without a copy, so an object of this class is for use during one event.
  explicit Attributes(const char** pairs) : pairs(pairs) {}

  const char* find(const char* name) const {  // null when it is absent
    // Names and values take turns and a null ends them: for "width", "10", "height", "20", null
    // the loop looks at entries 0 and 2 and stops at 4.
    for (const char** pair = pairs; pair && pair[0] && pair[1]; pair += 2)
      if (!std::strcmp(pair[0], name)) return pair[1];
    return nullptr;
  }
  std::string text(const char* name) const {
    const char* value = find(name);
    return value ? value : "";
  }
  Value value(const char* name) const {  // a null value when it is absent
    const char* value = find(name);
    return value ? Value(value) : Value();
  }
  // An absent attribute is read as empty text, which makes this and the next two return 0.
  float number(const char* name) const { return float(utils::atof(text(name).c_str())); }
  int integer(const char* name) const { return saturate<int>(double(std::atoll(text(name).c_str()))); }
  // Gids carry flags in their highest bits and exceed an int: 2147483649 is tile 1 with the top
  // bit set, and all 32 bits must be kept.
  std::uint32_t bits(const char* name) const { return std::uint32_t(std::atoll(text(name).c_str())); }
  Size size(const char* width, const char* height) const { return {number(width), number(height)}; }
  // An element without the attribute is visible.
  bool isVisible() const { return !find("visible") || value("visible").asBool(); }

 private:
  const char** pairs;
};

struct TMXMapInfo::Element {
  const char* name;
  void (TMXMapInfo::*read)(const Attributes&);
  bool inTileset;  // whether it means something there; the shapes of tiles are no objects of the map
};

// clang-format off
constexpr TMXMapInfo::Element TMXMapInfo::elements[] = {
    {"map", &TMXMapInfo::readMap, false},
    {"tileset", &TMXMapInfo::readTileset, true},
    {"tile", &TMXMapInfo::readTile, true},
    {"group", &TMXMapInfo::readGroup, false},
    {"layer", &TMXMapInfo::readLayer, false},
    {"objectgroup", &TMXMapInfo::readObjectGroup, false},
    {"image", &TMXMapInfo::readImage, true},
    {"tileoffset", &TMXMapInfo::readTileOffset, true},
    {"data", &TMXMapInfo::readData, false},
    {"chunk", &TMXMapInfo::readChunk, false},
    {"object", &TMXMapInfo::readObject, false},
    {"property", &TMXMapInfo::readProperty, true},
    {"polygon", &TMXMapInfo::readPolygon, false},
    {"polyline", &TMXMapInfo::readPolyline, false},
};
// clang-format on

void TMXMapInfo::startElement(SAXParser*, const char* name, const char** attributes) {
  if (readingProperty) {  // one with fields, each of which is a property
    // What was gathered up to here is the space before the first field, not a value. The outer
    // property is stored with a null value, and readingProperty is then off when its end comes.
    currentString.clear();
    endProperty();
  }
  // Elements that are not in the table are passed over, but their children still arrive here one
  // by one.
  for (const Element& element : elements)
    if (!std::strcmp(element.name, name) && (element.inTileset || !readingTileset))
      return (this->*element.read)(Attributes(attributes));
}

void TMXMapInfo::endElement(SAXParser*, const char* elementName) {
  const std::string name = elementName;
  if (name == "tileset") {
    readingTileset = readingTile = false;
  } else if (name == "tile") {
    readingTile = false;
  } else if (name == "data") {
    endData();
  } else if (name == "property" && readingProperty) {
    // Properties with a value attribute were stored at their start and do not come here.
    endProperty();
  } else if (name == "group" && hiddenGroups > 0) {
    --hiddenGroups;
  } else if (!readingTileset && (name == "map" || name == "layer" || name == "objectgroup" || name == "object")) {
    // A property that comes after this and before the next owner has no owner, and setProperty
    // drops it. Inside a tileset these names belong to the shapes of a tile, whose end must not
    // take the properties from that tile.
    parentElement = NONE;
  }
}

void TMXMapInfo::characters(SAXParser*, const char* text, int length) {
  // A parser may hand over one text in several pieces, so they are joined.
  if (storingCharacters) currentString.append(text, std::size_t(std::max(length, 0)));
}

void TMXMapInfo::readMap(const Attributes& attributes) {
  constexpr const char* names[] = {"orthogonal", "hexagonal", "isometric", "staggered"};  // by TMXOrientation
  const std::string text = attributes.text("orientation");
  auto found = std::ranges::find(names, text);
  if (found != std::end(names))
    orientation = int(found - names);
  else if (!text.empty())
    tellMistake("TMXMapInfo: " + mapName() + " has the unknown orientation " + text);
  mapSize = attributes.size("width", "height");
  tileSize = attributes.size("tilewidth", "tileheight");
  parentElement = MAP;

  // There is one way for each orientation to shift rows or columns; editors know more.
  const std::string axis = attributes.text("staggeraxis"), shifted = attributes.text("staggerindex");
  // Other settings are reported but still drawn this way. A staggered map with axis x, for
  // instance, is shown as if it had axis y.
  const char* expectedAxis = orientation == TMXOrientation::Hexagonal ? "x" : "y";
  if ((!axis.empty() && axis != expectedAxis) || (!shifted.empty() && shifted != "odd"))
    tellOfDifference("a " + text + " map is drawn with stagger axis " + expectedAxis + " and index odd");
}

void TMXMapInfo::tellOfDifference(const std::string& reason) {
  // insert tells whether the reason is new, so a map with 500 objects from templates gives one
  // message instead of 500.
  if (toldDifferences.insert(reason).second)
    tellMistake("TMXMapInfo: " + mapName() + " will look different: " + reason);
}

std::string TMXMapInfo::mapName() const { return tmxFileName.empty() ? "a map" : tmxFileName; }

// ---- Tilesets ----

std::string TMXMapInfo::besideMap(const std::string& file) const {
  const auto slash = tmxFileName.rfind('/');
  // Paths in a map count from its folder: "../a.png" in "maps/one.tmx" becomes "maps/../a.png".
  // resourcePath serves when the map's name has no folder or the map came as text.
  if (slash != std::string::npos) return tmxFileName.substr(0, slash + 1) + file;
  return resourcePath.empty() ? file : resourcePath + "/" + file;
}

void TMXMapInfo::readTileset(const Attributes& attributes) {
  // Otherwise a property of this tileset would be stored with that tile.
  if (parentElement == TILE) parentElement = MAP;  // the last tile of the tileset before
  const std::string source = attributes.text("source");
  const int firstGid = std::max(attributes.integer("firstgid"), 0);
  if (!source.empty()) {
    // A name in tilesetFile means that the second parse is running. Going on here would never end
    // for a file that names itself.
    if (!tilesetFile.empty()) return tellMistake("TMXMapInfo: " + tilesetFile + " is no tileset but names another one");
    tilesetFile = FileUtils::getInstance()->fullPathForFilename(besideMap(source));
    // The first gid stands in the map and not in the tileset's file, so it waits here for the call
    // that the second parse will make.
    pendingFirstGid = firstGid;
    if (!parseXMLFile(tilesetFile))
      tellMistake("TMXMapInfo: " + mapName() + ": the tileset " + source + " " + whyUnread());
    // Cleared after a failure too, or the next tileset of the map would be taken for one inside
    // this file.
    tilesetFile.clear();
    return;
  }
  auto tileset = RefPtr<TMXTilesetInfo>::adopt(new TMXTilesetInfo);
  tileset->name = attributes.text("name");
  tileset->firstGid = std::uint32_t(tilesetFile.empty() ? firstGid : pendingFirstGid);
  tileset->spacing = attributes.integer("spacing");
  tileset->margin = attributes.integer("margin");
  tileset->tileSize = attributes.size("tilewidth", "tileheight");
  // readImage and readTile work on the last tileset, so it has to be in the list before its
  // children arrive.
  tilesets.pushBack(tileset);
  readingTileset = true;
}

void TMXMapInfo::readImage(const Attributes& attributes) {
  if (!readingTileset) return;  // of an image layer
  TMXTilesetInfo* tileset = tilesets.back();
  // Pictures of single tiles are passed over. They are worth a message just when the tileset has
  // no picture for all of its tiles.
  if (readingTile) {
    if (tileset->sourceImage.empty())
      tellOfDifference("the tileset " + tileset->name + " has a picture for each tile and is not drawn");
    return;
  }
  if (attributes.find("trans")) tellOfDifference("an image's trans colour is not made transparent");
  const std::string source = attributes.text("source");
  tileset->sourceImage = besideMap(source);
  // The picture may also lie beside the tileset's file: "sets/a.tsx" with "a.png" gives
  // "sets/a.png". Without a slash, npos + 1 is 0 and the source alone remains.
  if (!tilesetFile.empty()) tileset->alternativeImage = tilesetFile.substr(0, tilesetFile.rfind('/') + 1) + source;
}

void TMXMapInfo::readTileOffset(const Attributes& attributes) {
  if (attributes.integer("x") || attributes.integer("y")) tellOfDifference("a tileset's tileoffset is not read");
}

void TMXMapInfo::readTile(const Attributes& attributes) {
  if (readingTileset) {
    // Ids count from 0 within the tileset: id 4 in a tileset that begins at 101 is gid 105.
    parentGID = int(tilesets.back()->firstGid + attributes.bits("id"));
    // The entry is made even for a tile without properties, and replaces an earlier one for the
    // same gid.
    tileProperties[parentGID] = Value(ValueMap());
    parentElement = TILE;
    readingTile = true;
  } else if (readingData && makeRoomForTiles()) {
    std::vector<std::uint32_t>& tiles = layers.back()->tiles;
    // Inside data, a tile element is the next cell of the layer. Without a gid it is empty, and
    // those beyond the last cell are dropped.
    if (plainTileCursor < tiles.size()) tiles[plainTileCursor++] = attributes.bits("gid");
  }
}

// ---- Layers ----

void TMXMapInfo::readGroup(const Attributes& attributes) {
  // Counting starts at the outermost hidden group and then takes in the visible ones inside it, so
  // that each end tag has its match. A visible group within a hidden one makes 2, and layers show
  // again when both have ended.
  if (hiddenGroups > 0 || !attributes.isVisible()) ++hiddenGroups;
}

void TMXMapInfo::readLayer(const Attributes& attributes) {
  auto layer = RefPtr<TMXLayerInfo>::adopt(new TMXLayerInfo);
  layer->name = attributes.text("name");
  layer->visible = attributes.isVisible() && hiddenGroups == 0;
  if (attributes.find("opacity")) layer->opacity = toByte(attributes.number("opacity") * 255);
  layer->offset = {attributes.number("x"), attributes.number("y")};

  const Size size = attributes.size("width", "height");
  // The product is compared before anything becomes an int. A size that is not a number fails
  // these comparisons and is refused as well.
  if (size.width >= 1 && size.height >= 1 && double(size.width) * double(size.height) <= mostCells) {
    layer->layerSize = {float(int(size.width)), float(int(size.height))};
  } else {
    tellMistake("TMXMapInfo: " + mapName() + ": the layer " + layer->name +
                StringUtils::format(" cannot be %g x %g tiles large", double(size.width), double(size.height)));
  }
  // A layer with a refused size is added all the same. Otherwise its properties and data would end
  // up in the layer before it.
  layers.pushBack(layer);
  parentElement = LAYER;
}

void TMXMapInfo::readData(const Attributes& attributes) {
  if (parentElement != LAYER || layers.empty()) return;
  const std::string encoding = attributes.text("encoding"), packing = attributes.text("compression");
  // Set before any refusal, since refuseData turns it off again and the tile elements that follow
  // are then ignored.
  readingData = true;
  plainTileCursor = 0;
  currentString.clear();
  layerAttribs = PLAIN;
  // Without an encoding the cells come as tile elements, and readTile makes room at the first of
  // them. A layer that turns out to have chunks then takes none.
  if (encoding.empty() || !makeRoomForTiles()) return;
  if (encoding != "base64" && encoding != "csv")
    return refuseData("the encoding " + encoding + " is not read; save the map with CSV, base64 or XML");
  layerAttribs = encoding == "csv" ? CSV : BASE64;
  if (packing == "gzip")
    layerAttribs |= GZIP;
  else if (packing == "zlib")
    layerAttribs |= ZLIB;
  else if (!packing.empty())
    return refuseData("the compression " + packing + " is not read; save the map with zlib or gzip");
  storingCharacters = true;
}

void TMXMapInfo::readChunk(const Attributes&) {
  if (!readingData) return;
  tellOfDifference("it is infinite, and its layers stay empty; give it a size in the map editor");
  // This ends the reading of the data, so the remaining chunks and their tiles pass without
  // effect.
  dropData();
}

bool TMXMapInfo::makeRoomForTiles() {
  TMXLayerInfo* layer = layers.back();
  // readTile asks for each cell, but the cells are counted once.
  if (!layer->tiles.empty()) return true;
  const auto cells = std::size_t(layer->layerSize.width) * std::size_t(layer->layerSize.height);
  // The limit holds for the sum: four layers of 2000 x 2000 fill it, and a fifth is refused.
  if (double(cellsWithRoom + cells) > mostCells) {
    refuseData("the map has more than 16 million cells");
    return false;
  }
  cellsWithRoom += cells;
  layer->tiles.resize(cells);
  return true;
}

void TMXMapInfo::refuseData(const std::string& reason) {
  tellMistake("TMXMapInfo: " + mapName() + ": the layer " + layers.back()->name + " stays empty: " + reason);
  dropData();
}

void TMXMapInfo::dropData() {
  readingData = storingCharacters = false;
  currentString.clear();
}

// Numbers with commas between them. Returns how many there are, or nothing when the text is no such list. Cells beyond
// the last number stay empty, and numbers beyond the last cell are dropped.
static std::optional<std::size_t> readNumbers(const std::string& text, std::vector<std::uint32_t>& tiles) {
  const char *at = text.data(), *end = at + text.size();
  const auto skipSpaces = [&] {
    // strchr also finds the zero that ends its list, so zero characters in the text are skipped
    // like spaces.
    at = std::find_if(at, end, [](char letter) { return !std::strchr(" \t\r\n", letter); });
  };
  std::size_t count = 0;
  for (skipSpaces(); at != end; skipSpaces(), ++count) {
    std::uint32_t gid = 0;
    // A minus sign or a number beyond 32 bits is an error here, and so is a missing number.
    const auto [behind, error] = std::from_chars(at, end, gid);
    at = behind;
    skipSpaces();
    // The comma is consumed on the way. "1,2," counts two numbers, as a comma may end the list;
    // "1,,2" and "1 2" are no lists.
    if (error != std::errc() || (at != end && *at++ != ',')) return std::nullopt;
    if (count < tiles.size()) tiles[count] = gid;
  }
  return count;
}

void TMXMapInfo::endData() {
  if (readingData && storingCharacters) {
    std::vector<std::uint32_t>& tiles = layers.back()->tiles;
    std::optional<std::size_t> count;
    if (layerAttribs & CSV) {
      count = readNumbers(currentString, tiles);
      if (!count) {
        // readNumbers fills in cells as it goes, so the ones before the fault have to be emptied
        // again.
        std::ranges::fill(tiles, 0);
        return refuseData("its data is no list of numbers");
      }
    } else {
      Data bytes = base64Decode(currentString);
      // Four bytes for each cell: a layer of 100 x 100 should unpack to 40000.
      if (layerAttribs & (GZIP | ZLIB)) bytes = ZipUtils::inflateMemoryWithSizeHint(bytes.span(), tiles.size() * 4);
      if (bytes.isNull()) return refuseData("its data is damaged");
      ByteReader reader(bytes.span());
      for (std::uint32_t& tile : tiles) tile = reader.u32();  // 0 past the end
      // Left over bytes are not counted: 10 bytes make 2 tiles.
      count = bytes.span().size() / sizeof(std::uint32_t);
    }
    // After a gap all tiles stand in the wrong place. A layer without cells has been told of already.
    if (*count != tiles.size() && !tiles.empty())
      tellMistake("TMXMapInfo: " + mapName() + ": the layer " + layers.back()->name + " has " + std::to_string(*count) +
                  " tiles in place of " + std::to_string(tiles.size()));
  }
  constexpr std::uint32_t turned = 0x30000000;  // on hexagons these bits mean 60 and 120 degrees
  // Cells from tile elements are looked at too, since readingData is set for them even though no
  // text was gathered.
  if (readingData && orientation == TMXOrientation::Hexagonal &&
      std::ranges::any_of(layers.back()->tiles, [](std::uint32_t gid) { return gid & turned; }))
    tellOfDifference("turned hexagons are not drawn as such");
  dropData();
}

// ---- Objects ----

void TMXMapInfo::readObjectGroup(const Attributes& attributes) {
  auto group = RefPtr<TMXObjectGroup>::adopt(new TMXObjectGroup);
  group->setGroupName(attributes.text("name"));
  // The group's offset is given in tiles and kept in pixels: x 2 with tiles 32 wide is 64. The map
  // element must have been read by then.
  group->setPositionOffset({attributes.number("x") * tileSize.width, attributes.number("y") * tileSize.height});
  objectGroups.pushBack(group);
  parentElement = OBJECT_GROUP;
}

void TMXMapInfo::readObject(const Attributes& attributes) {
  if (objectGroups.empty()) return;
  if (attributes.find("template")) tellOfDifference("what objects take from templates is not read");
  TMXObjectGroup* group = objectGroups.back();
  const float scale = Director::getInstance()->getContentScaleFactor();
  const Vec2& offset = group->getPositionOffset();
  const float x = float(attributes.integer("x")), y = float(attributes.integer("y"));
  const float width = float(attributes.integer("width")), height = float(attributes.integer("height"));
  ValueMap object;
  // An absent attribute gives a null value, so the three keys exist in each object.
  for (const char* key : {"name", "type", "gid"}) object[key] = attributes.value(key);
  object["x"] = (x + offset.x) / scale;
  // The file measures down from the top to the upper edge, the result up from the bottom to the
  // lower edge. In a map of 10 rows of 32, an object at y 64 with height 32 and no offset gets 320
  // - 64 - 32 = 224, or 112 at scale 2.
  object["y"] = (mapSize.height * tileSize.height - y - offset.y - height) / scale;
  object["width"] = width / scale;
  object["height"] = height / scale;
  group->getObjects().push_back(Value(std::move(object)));
  parentElement = OBJECT;
}

ValueMap* TMXMapInfo::lastObject() {
  if (objectGroups.empty() || objectGroups.back()->getObjects().empty()) return nullptr;
  Value& object = objectGroups.back()->getObjects().back();
  object.reset(Value::Type::MAP);
  // The pointer leads into the group's list and is good until another object is added.
  return &object.asValueMap();
}

void TMXMapInfo::readPolygon(const Attributes& attributes) { readPoints(attributes, "points"); }
void TMXMapInfo::readPolyline(const Attributes& attributes) { readPoints(attributes, "polylinePoints"); }

void TMXMapInfo::readPoints(const Attributes& attributes, const char* key) {
  ValueMap* object = lastObject();
  const std::string text = attributes.text("points");
  if (!object || text.empty()) return;
  const Vec2& offset = objectGroups.back()->getPositionOffset();
  // atoll stops at the first character that is no digit, so "12.7" counts as 12, and "12,5" gives
  // its x without being cut up.
  const auto moved = [](const char* number, float by) { return toInt(double(std::atoll(number)) + toInt(by)); };
  ValueVector points;
  for (std::size_t begin = 0, end; begin <= text.size(); begin = end + 1) {
    // After the last pair there is no space to find. end is then the size of the text, and begin
    // moves past it, which ends the loop.
    end = std::min(text.find(' ', begin), text.size());
    const std::string pair = text.substr(begin, end - begin);
    const auto comma = pair.find(',');
    ValueMap point;
    if (!pair.empty() && comma != 0) point["x"] = moved(pair.c_str(), offset.x);
    // Unlike the y of the object itself, this one keeps the direction and the pixels of the file.
    if (comma != std::string::npos) point["y"] = moved(pair.c_str() + comma + 1, offset.y);
    points.push_back(Value(std::move(point)));
  }
  (*object)[key] = Value(std::move(points));
}

// ---- Properties ----

void TMXMapInfo::readProperty(const Attributes& attributes) {
  propertyName = attributes.text("name");
  // While a layer's data is read, currentString belongs to that data. A property without a value
  // must not clear it there and is stored as null at once.
  if (attributes.find("value") || readingData) return setProperty(attributes.value("value"));
  readingProperty = storingCharacters = true;  // a text of several lines is the element's content
  currentString.clear();
}

void TMXMapInfo::endProperty() {
  readingProperty = storingCharacters = false;
  // An element without any text gives a null value, not an empty string.
  setProperty(currentString.empty() ? Value() : Value(currentString));
  currentString.clear();
}

void TMXMapInfo::setProperty(const Value& value) {
  switch (parentElement) {
    case MAP:
      // emplace keeps the first of two properties with the same name, here and for layers and
      // groups. For objects and tiles the last one wins.
      properties.emplace(propertyName, value);
      break;
    case LAYER:
      if (!layers.empty()) layers.back()->properties.emplace(propertyName, value);
      break;
    case OBJECT_GROUP:
      if (!objectGroups.empty()) objectGroups.back()->getProperties().emplace(propertyName, value);
      break;
    case OBJECT:
      // Properties share the map with the object's own keys, so one named "x" replaces the
      // position.
      if (ValueMap* object = lastObject()) (*object)[propertyName] = value;
      break;
    case TILE:
      // The entry may be of another type, and asValueMap needs a map.
      tileProperties[parentGID].reset(Value::Type::MAP);
      tileProperties[parentGID].asValueMap()[propertyName] = value;
      break;
    default:
      break;
  }
}

}  // namespace engine
