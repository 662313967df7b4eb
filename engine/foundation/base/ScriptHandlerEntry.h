// Owns a script handler and releases it in the end.
#pragma once
#include "engine/foundation/base/Ref.h"

namespace engine {

class ScriptHandlerEntry : public Ref {
 public:
  explicit ScriptHandlerEntry(int handler);
  ~ScriptHandlerEntry() override;

  int getHandler() const { return handler; }
  int getEntryId() const { return scriptEntryId; }

 private:
  int handler;        // 0: none
  int scriptEntryId;  // unique in the process, from 1
};

}  // namespace engine
