// Converts a design XML file, as the editor saves it while one works, into the bytes of a ".csb" file in memory. Each
// node's options are written by its reader (NodeReaderProtocol.h); a class without one is kept as a plain node. The
// functions of CSLoader and ActionTimelineCache that end in ForSimulator show such a file without exporting it.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/editor/studio/formats/CsbFile.h"
#include "engine/editor/studio/formats/DesignElement.h"
#include "engine/foundation/base/Singleton.h"

namespace studio {

enum class ResourceUse {
  PICTURE,           // has the type that the element says, and the sheet of a sprite frame is listed in the file
  UNPACKED_PICTURE,  // the same, but one that is marked for packing stays a file
  UNLISTED,          // has that type too, but no sheet is listed
  ALWAYS_A_FILE,     // whatever the element says
};

class FlatBuffersSerializer : public engine::Singleton<FlatBuffersSerializer> {
 public:
  // ---- Converting. A file that is missing, broken or without content is a log line, and null or not ok ----
  csb::Builder* createFlatBuffersWithXMLFileForSimulator(const std::string& designFile);  // until the next conversion
  void deleteFlatBufferBuilder() { lastBuilder = nullptr; }
  CsbFile simulate(const std::string& designFile);  // turns on `isSimulator`; the result outlasts other conversions

  // ---- For readers ----
  // From the attributes "Path", "Plist" and "Type"; for an element that does not exist, with empty texts.
  flatbuffers::Offset<csb::ResourceData> createResourceData(const DesignElement& element, csb::Builder& builder,
                                                            ResourceUse use);
  int getResourceType(const std::string& designType, ResourceUse use = ResourceUse::PICTURE) const;
  static std::string getGUIClassName(const std::string& className);

  bool isSimulator = false;           // pictures that will be packed into a sheet are still files of their own
  std::vector<std::string> textures;  // the sheets that the conversion under way has met

 private:
  std::unique_ptr<csb::Builder> lastBuilder;
};

}  // namespace studio
