#include "engine/network/update/EventAssetsManagerEx.h"

#include "engine/network/update/AssetsManagerEx.h"

namespace engine::extension {

EventAssetsManagerEx::EventAssetsManagerEx(const std::string& eventName, AssetsManagerEx* manager, EventCode code,
                                           const std::string& assetId, const std::string& message, int curleCode,
                                           int curlmCode, float percent, float percentByFile)
    : EventCustom(eventName),
      code(code),
      manager(manager),
      assetId(assetId),
      message(message),
      curleCode(curleCode),
      curlmCode(curlmCode),
      percent(percent),
      percentByFile(percentByFile) {}

AssetsManagerEx* EventAssetsManagerEx::getAssetsManagerEx() const {
  return static_cast<AssetsManagerEx*>(manager.get());
}

}  // namespace engine::extension
