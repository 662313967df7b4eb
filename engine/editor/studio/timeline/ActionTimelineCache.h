// Reads the animation of a node file once, and hands out copies, so that every tree of that file plays its own. The
// key is the file's name as it was given. A file that is missing or broken is a log line and an empty action, and is
// tried again the next time. The usual way in is CSLoader::createTimeline.
#pragma once
#include <string>

#include "engine/editor/studio/timeline/ActionTimeline.h"
#include "engine/editor/studio/timeline/readAction.h"
#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Singleton.h"

namespace studio {
class JsonFile;
}

namespace studio::timeline {

class ActionTimelineCache : public engine::Singleton<ActionTimelineCache> {
 public:
  ~ActionTimelineCache();
  void init() {}  // has nothing to do: the frame types are a constant table

  // ---- Actions to run ----
  ActionTimeline* createAction(const std::string& fileName);  // by its suffix; null when that is no node file's
  ActionTimeline* createActionFromJson(const std::string& fileName);
  ActionTimeline* createActionWithFlatBuffersFile(const std::string& fileName);
  ActionTimeline* createActionWithFlatBuffersForSimulator(const std::string& designFile);  // read anew each time

  // ---- The kept actions themselves, read when there is none of that name ----
  ActionTimeline* loadAnimationActionWithFile(const std::string& fileName);  // the kept action itself: run a clone
  ActionTimeline* loadAnimationActionWithContent(const std::string& fileName, const std::string& json);  // likewise
  ActionTimeline* loadAnimationActionWithDocument(const std::string& fileName, const JsonFile& file);
  ActionTimeline* loadAnimationActionWithFlatBuffersFile(const std::string& fileName);  // likewise

  // ---- One timeline of a file: null for one that is left out ----
  static Timeline* loadTimeline(const JsonCursor& record) { return readTimeline(record); }
  static Timeline* loadTimelineWithFlatBuffers(const csb::TimeLine& table) { return readTimeline(table); }

  // ---- Forgetting ----
  void removeAction(const std::string& fileName) { actions.erase(fileName); }
  void purge() { actions.clear(); }  // forgets all; clones play on

 private:
  engine::Map<std::string, ActionTimeline*> actions;
};

}  // namespace studio::timeline
