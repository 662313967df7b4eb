// A reader knows one class of nodes in flat-buffer files: it writes their options table from design XML, verifies it,
// and makes the node from it. Loader and converter find it in the ObjectFactory, as the class's name with "Reader":
//   class SpriteReader : public ReaderOf<SpriteReader, csb::SpriteOptions> { … };
//   const ObjectFactory::TInfo type("SpriteReader", SpriteReader::createInstance);
// A game's own reader serves the nodes whose custom class name it has.
#pragma once
#include <string>

#include "engine/editor/studio/formats/CsbFile.h"
#include "engine/editor/studio/formats/DesignElement.h"
#include "engine/foundation/base/Ref.h"

namespace engine {
class Node;
}

namespace studio {

class NodeReaderProtocol {
 public:
  virtual ~NodeReaderProtocol() = default;

  virtual csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) = 0;

  // `options` is null where a file has none. The two below expect options that the same reader has verified.
  virtual bool verifyOptions(const csb::AnyOptions* options, flatbuffers::Verifier& verifier) const = 0;
  virtual void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) = 0;
  virtual engine::Node* createNodeWithFlatBuffers(const csb::AnyOptions* options) = 0;  // null when it can't
};

class ReaderBase : public engine::Ref, public NodeReaderProtocol {};

// Gives a reader its one instance, and ties the table that it verifies to the one that it reads. `Base` may be another
// reader whose table is the beginning of `Table`, or whose operations that read a table are all overridden.
template <class Self, class Table, class Base = ReaderBase>
class ReaderOf : public Base {
 public:
  static Self* getInstance() {
    static Self* const instance = new Self;  // has no state, and never ends
    return instance;
  }
  static engine::Ref* createInstance() { return getInstance(); }

  bool verifyOptions(const csb::AnyOptions* options, flatbuffers::Verifier& verifier) const override {
    return verifier.VerifyTable(reinterpret_cast<const Table*>(options));
  }
  static const Table& tableOf(const csb::AnyOptions* options) {
    return csb::orEmpty(reinterpret_cast<const Table*>(options));
  }
};

// ---- Finding readers ----
std::string getGUIClassName(const std::string& className);  // today's name of a widget: "Layout" for "Panel"
engine::Ref* findReader(const std::string& className);      // also by an older name; null when there is none
NodeReaderProtocol* findNodeReader(const std::string& className);

}  // namespace studio
