/*
 * Looks an action up by file name, reads the file on a miss, and clones the result for whoever
 * wants to run it. The create calls choose a reader by the encoding and go through the matching
 * load call. The load calls share one map, so an action kept under a name answers for that name
 * whichever reader is asked. The simulator call goes round the map and reads afresh.
 */
#include "engine/editor/studio/timeline/ActionTimelineCache.h"

#include "engine/director/Director.h"
#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/editor/studio/nodes/FlatBuffersSerializer.h"
#include "engine/editor/studio/timeline/readAction.h"
#include "engine/foundation/base/ScriptEngineManager.h"

namespace studio::timeline {

using namespace engine;

namespace {

// The constant exists for its initializer, which runs at program start and has the cache destroyed
// when the director ends.
[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(ActionTimelineCache::destroyInstance);
  return true;
}();

}  // namespace

ActionTimelineCache::~ActionTimelineCache() {
  if (ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine()) scripts->forgetObject(this);
}

// ---- Actions to run ----

ActionTimeline* ActionTimelineCache::createAction(const std::string& fileName) {
  const auto encoding = nodeFileEncoding(fileName);
  if (!encoding) return nullptr;
  return encoding == NodeFileEncoding::JSON ? createActionFromJson(fileName)
                                            : createActionWithFlatBuffersFile(fileName);
}

ActionTimeline* ActionTimelineCache::createActionFromJson(const std::string& fileName) {
  // There is no null to test for: readAction answers an action even when the file gave it nothing.
  return loadAnimationActionWithFile(fileName)->clone();
}

ActionTimeline* ActionTimelineCache::createActionWithFlatBuffersFile(const std::string& fileName) {
  return loadAnimationActionWithFlatBuffersFile(fileName)->clone();
}

ActionTimeline* ActionTimelineCache::createActionWithFlatBuffersForSimulator(const std::string& designFile) {
  return readAction(FlatBuffersSerializer::getInstance()->simulate(designFile).root().action());
}

// ---- The kept actions ----

ActionTimeline* ActionTimelineCache::loadAnimationActionWithFile(const std::string& fileName) {
  if (ActionTimeline* kept = actions.at(fileName)) return kept;
  return loadAnimationActionWithDocument(fileName, JsonFile(fileName, JsonFile::TEXT));
}

ActionTimeline* ActionTimelineCache::loadAnimationActionWithContent(const std::string& fileName,
                                                                    const std::string& json) {
  // The name alone decides: while an action is kept under it, the given text is not even parsed.
  if (ActionTimeline* kept = actions.at(fileName)) return kept;
  return loadAnimationActionWithDocument(fileName, JsonFile(fileName, json));
}

ActionTimeline* ActionTimelineCache::loadAnimationActionWithDocument(const std::string& fileName,
                                                                     const JsonFile& file) {
  // Asked again here because a caller may come directly with a document of its own.
  if (ActionTimeline* kept = actions.at(fileName)) return kept;
  ActionTimeline* action = readAction(file.root()["action"]);
  if (file.ok()) actions.insert(fileName, action);
  return action;
}

ActionTimeline* ActionTimelineCache::loadAnimationActionWithFlatBuffersFile(const std::string& fileName) {
  if (ActionTimeline* kept = actions.at(fileName)) return kept;
  const LoadBudget budget(fileName);
  const CsbFile file(fileName);
  ActionTimeline* action = readAction(file.root().action());
  // Reading may have been cut short, so the partial action is dropped for an empty one and not
  // kept. This must be asked while the budget object still lives.
  if (LoadBudget::isSpent()) return ActionTimeline::create();
  if (file.ok()) actions.insert(fileName, action);
  return action;
}

}  // namespace studio::timeline
