// What a tile map file says: its tilesets, layers, objects and properties. Map nodes read it once and build their
// layers from it; games use it to look into a map without drawing it.
// Layer data may be XML, CSV, or base64, plain or packed with gzip or zlib. What cannot be read (other packings,
// infinite maps) leaves an empty layer and a line in the log.
#pragma once
#include <cstdint>
#include <set>
#include <string>

#include "engine/content2d/tilemap/TMXLayerInfo.h"
#include "engine/content2d/tilemap/TMXObjectGroup.h"
#include "engine/content2d/tilemap/TMXTilesetInfo.h"
#include "engine/foundation/base/Vector.h"
#include "engine/platform/files/SAXParser.h"

namespace engine {

namespace TMXOrientation {
enum : int { Orthogonal, Hexagonal, Isometric, Staggered };
}

class TMXMapInfo : public Ref, public SAXDelegator {
 public:
  static TMXMapInfo* create(const std::string& tmxFile);  // null when it cannot be read
  // A file's text; tilesets and pictures are looked for in the folder.
  static TMXMapInfo* createWithXML(const std::string& text, const std::string& resourcePath);
  TMXMapInfo();
  ~TMXMapInfo() override;
  bool initWithTMXFile(const std::string& tmxFile);
  bool initWithXML(const std::string& text, const std::string& resourcePath);
  bool parseXMLString(const std::string& text);
  bool parseXMLFile(const std::string& file);

  // ---- The map ----
  int getOrientation() const { return orientation; }  // TMXOrientation
  void setOrientation(int value) { orientation = value; }
  const Size& getMapSize() const { return mapSize; }  // in tiles
  void setMapSize(const Size& value) { mapSize = value; }
  const Size& getTileSize() const { return tileSize; }  // in pixels
  void setTileSize(const Size& value) { tileSize = value; }
  const Vector<TMXLayerInfo*>& getLayers() const { return layers; }
  void setLayers(const Vector<TMXLayerInfo*>& value) { layers = value; }
  const Vector<TMXTilesetInfo*>& getTilesets() const { return tilesets; }
  void setTilesets(const Vector<TMXTilesetInfo*>& value) { tilesets = value; }
  const Vector<TMXObjectGroup*>& getObjectGroups() const { return objectGroups; }
  void setObjectGroups(const Vector<TMXObjectGroup*>& value) { objectGroups = value; }
  const ValueMap& getProperties() const { return properties; }
  void setProperties(const ValueMap& value) { properties = value; }
  const ValueMapIntKey& getTileProperties() const { return tileProperties; }  // a map for each gid that has some
  void setTileProperties(const ValueMapIntKey& value) { tileProperties = value; }
  const std::string& getTMXFileName() const { return tmxFileName; }  // the full path; empty for a text
  void setTMXFileName(const std::string& value) { tmxFileName = value; }
  void tellOfDifference(const std::string& reason);  // from the editor's picture: one line in the log, once a map

  // ---- The state of the reader, between two of its calls ----
  enum ParentElement : int { NONE, MAP, LAYER, OBJECT_GROUP, OBJECT, TILE };      // whose properties come next
  enum DataFormat : int { PLAIN = 1, BASE64 = 2, GZIP = 4, ZLIB = 8, CSV = 16 };  // bits
  int getParentElement() const { return parentElement; }
  void setParentElement(int value) { parentElement = value; }
  int getParentGID() const { return parentGID; }  // of the tile whose properties are read
  void setParentGID(int value) { parentGID = value; }
  int getLayerAttribs() const { return layerAttribs; }  // DataFormat of the layer data read last
  void setLayerAttribs(int value) { layerAttribs = value; }
  bool isStoringCharacters() const { return storingCharacters; }
  void setStoringCharacters(bool value) { storingCharacters = value; }
  const std::string& getCurrentString() const { return currentString; }
  void setCurrentString(const std::string& value) { currentString = value; }

  void startElement(SAXParser* parser, const char* name, const char** attributes) override;
  void endElement(SAXParser* parser, const char* name) override;
  void characters(SAXParser* parser, const char* text, int length) override;

 private:
  class Attributes;
  struct Element;
  static const Element elements[];
  void beginParse(const std::string& tmxFile, const std::string& newResourcePath);
  std::string besideMap(const std::string& file) const;
  std::string mapName() const;    // for messages
  std::string whyUnread() const;  // what was parsed last

  void readMap(const Attributes& attributes);
  void readTileset(const Attributes& attributes);
  void readTile(const Attributes& attributes);
  void readGroup(const Attributes& attributes);
  void readLayer(const Attributes& attributes);
  void readObjectGroup(const Attributes& attributes);
  void readImage(const Attributes& attributes);
  void readTileOffset(const Attributes& attributes);
  void readData(const Attributes& attributes);
  void readChunk(const Attributes& attributes);
  void readObject(const Attributes& attributes);
  void readProperty(const Attributes& attributes);
  void endProperty();
  void setProperty(const Value& value);  // the one that is read
  void readPolygon(const Attributes& attributes);
  void readPolyline(const Attributes& attributes);
  void readPoints(const Attributes& attributes, const char* key);
  bool makeRoomForTiles();  // of the last layer; refuses its data when the map has too many
  void endData();
  void refuseData(const std::string& reason);
  void dropData();         // what was read of it, and what follows
  ValueMap* lastObject();  // null when there is none

  int orientation = TMXOrientation::Orthogonal;
  Size mapSize, tileSize;
  Vector<TMXLayerInfo*> layers;
  Vector<TMXTilesetInfo*> tilesets;
  Vector<TMXObjectGroup*> objectGroups;
  ValueMap properties;
  ValueMapIntKey tileProperties;
  std::string tmxFileName, resourcePath;
  std::set<std::string> toldDifferences;

  int parentElement = NONE;
  int parentGID = 0;
  int layerAttribs = 0;
  bool storingCharacters = false;
  std::string currentString;
  std::size_t cellsWithRoom = 0;                     // of all layers
  std::size_t plainTileCursor = 0;                   // the next cell for a "tile" element
  bool readingData = false;                          // within "data" of a layer that takes it
  bool readingTileset = false, readingTile = false;  // within those elements, which are then there
  bool readingProperty = false;                      // within one whose value may be its text
  std::string propertyName;
  int hiddenGroups = 0;     // how many groups lie around, from the outermost hidden one on
  std::string tilesetFile;  // the external file that is being read; empty for none
  int pendingFirstGid = 0;  // what the map says of that tileset
  int errorLine = 0;        // of what was parsed last; 0 when it is well-formed, or not there
};

}  // namespace engine
