// The classes of engine/editor/studio/nodes.
#include "engine/editor/studio/nodes/CSLoader.h"
#include "engine/editor/studio/timeline/ActionTimeline.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/ui/Widget.h"

namespace engine::script {

// CSLoader is its own top type. This specialization has to stand before any use that would
// instantiate TopOf<CSLoader>, bindClass<CSLoader> below included.
template <>
struct TopOf<CSLoader> {
  using type = CSLoader;
};

namespace {

// st rows are called on the class, fn rows on an instance. createTimeline alone goes through own,
// which lets it bring its own wrong-count text and the count of 1 that goes with it.
constexpr Row csLoader[] = {
    st<&CSLoader::getInstance>("getInstance"),
    st<&CSLoader::destroyInstance>("destroyInstance"),
    fn<&CSLoader::init>("init"),
    fn<&CSLoader::purge>("purge"),
    st<&CSLoader::createNode>("createNode"),
    own<&CSLoader::createTimeline>("createTimeline", wrongCount::ofStatics, 1),
    fn<&CSLoader::createNodeWithFlatBuffersFile>("createNodeWithFlatBuffersFile"),
    fn<&CSLoader::createNodeWithFlatBuffersForSimulator>("createNodeWithFlatBuffersForSimulator"),
    fn<&CSLoader::bindCallback>("bindCallback"),
    fn<&CSLoader::createNodeFromJson>("createNodeFromJson"),
    fn<&CSLoader::loadNodeWithFile>("loadNodeWithFile"),
    fn<&CSLoader::loadNodeWithContent>("loadNodeWithContent"),
    fn<&CSLoader::setRecordJsonPath>("setRecordJsonPath"),
    fn<&CSLoader::isRecordJsonPath>("isRecordJsonPath"),
    fn<&CSLoader::setJsonPath>("setJsonPath"),
    fn<&CSLoader::getJsonPath>("getJsonPath"),
};

}  // namespace

// The table sits in an unnamed namespace, so it can be reached from outside only through this
// function.
void bindEditorNodes(lua_State* L) { bindClass<CSLoader>(L, "cc.CSLoader", "", csLoader, "csloader_"); }

}  // namespace engine::script
