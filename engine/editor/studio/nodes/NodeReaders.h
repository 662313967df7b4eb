// The readers of the nodes that are no widgets. NodeReader has the options that all nodes share, and the others run it
// on the first field of their tables.
#pragma once
#include "engine/editor/studio/nodes/NodeReaderProtocol.h"

namespace studio {

class ComAudio;

class NodeReader : public ReaderOf<NodeReader, csb::WidgetOptions> {
 public:
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
  engine::Node* createNodeWithFlatBuffers(const csb::AnyOptions* options) override;

  // ---- For other readers ----
  enum Callbacks { WITHOUT_CALLBACKS, WITH_CALLBACKS };  // only widgets have them
  static flatbuffers::Offset<csb::WidgetOptions> createCommonOptions(const DesignElement& element,
                                                                     csb::Builder& builder,
                                                                     Callbacks callbacks = WITHOUT_CALLBACKS);
  static void setCommonProps(engine::Node* node, const csb::WidgetOptions* options);
};

// Unless they say otherwise, they make a plain node and give it the common options of their table.
template <class Self, class Table>
class NodeReaderOf : public ReaderOf<Self, Table, NodeReader> {
 public:
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override {
    NodeReader::setCommonProps(node, this->tableOf(options).nodeOptions());
  }
};

class SingleNodeReader : public NodeReaderOf<SingleNodeReader, csb::SingleNodeOptions> {
 public:
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
};

class SpriteReader : public NodeReaderOf<SpriteReader, csb::SpriteOptions> {
 public:
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
  engine::Node* createNodeWithFlatBuffers(const csb::AnyOptions* options) override;
  int getResourceType(const std::string& designType) const;
};

class ParticleReader : public NodeReaderOf<ParticleReader, csb::ParticleSystemOptions> {
 public:
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  engine::Node* createNodeWithFlatBuffers(const csb::AnyOptions* options) override;
};

class GameMapReader : public NodeReaderOf<GameMapReader, csb::GameMapOptions> {
 public:
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  engine::Node* createNodeWithFlatBuffers(const csb::AnyOptions* options) override;
};

// ---- These two are not in the factory, and the loader makes their nodes itself ----

class ProjectNodeReader : public NodeReaderOf<ProjectNodeReader, csb::ProjectNodeOptions> {
 public:
  // Names the nested file as it is called once it is exported: "hero.csb".
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  engine::Node* createNodeWithFlatBuffers(const csb::AnyOptions*) override { return nullptr; }
  static csb::OptionsOffset createOptions(const DesignElement& element, csb::Builder& builder,
                                          const std::string& fileName);
};

class ComAudioReader : public NodeReaderOf<ComAudioReader, csb::ComAudioOptions> {
 public:
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  engine::Node* createNodeWithFlatBuffers(const csb::AnyOptions*) override { return nullptr; }
  ComAudio* createComAudioWithFlatBuffers(const csb::AnyOptions* options) const;
};

}  // namespace studio
