#include "engine/events/IMEDelegate.h"

#include "engine/events/IMEDispatcher.h"

namespace engine {

IMEDelegate::IMEDelegate() { IMEDispatcher::sharedDispatcher()->addDelegate(this); }
IMEDelegate::~IMEDelegate() { IMEDispatcher::sharedDispatcher()->removeDelegate(this); }

bool IMEDelegate::attachWithIME() { return IMEDispatcher::sharedDispatcher()->attachDelegateWithIME(this); }
bool IMEDelegate::detachWithIME() { return IMEDispatcher::sharedDispatcher()->detachDelegateWithIME(this); }

const std::string& IMEDelegate::getContentText() {
  static const std::string none;
  return none;
}

}  // namespace engine
