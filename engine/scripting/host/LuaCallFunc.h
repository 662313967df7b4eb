// The action behind cc.CallFunc. ScriptHandlerMgr keeps its script function, where a game may replace or remove it.
#pragma once
#include "engine/actions/InstantActions.h"

namespace engine {

class LuaCallFunc : public CallFuncN {
 public:
  using Function = std::function<void(LuaCallFunc* action, Node* target)>;  // calls the script
  static LuaCallFunc* create(const Function& function);
  bool setFunction(const Function& value);

  void execute() override;
  FiniteTimeAction* clone() const override;  // null without a script function

 private:
  Function function;
};

}  // namespace engine
