// What an AssetsManagerEx has to tell. It reaches the EventListenerAssetsManagerEx of that updater, and no other.
#pragma once
#include "engine/events/EventCustom.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine::extension {

class AssetsManagerEx;

class EventAssetsManagerEx : public EventCustom {
 public:
  enum class EventCode {
    NO_LOCAL_MANIFEST,
    MANIFEST_DOWNLOAD_FAILED,
    MANIFEST_PARSE_FAILED,
    NEW_VERSION_FOUND,
    ALREADY_UP_TO_DATE,
    UPDATE_PROGRESS,
    ASSET_UPDATED,
    ASSET_UPDATE_FAILED,
    UPDATE_FINISHED,
    UPDATE_FAILED,
    DECOMPRESS_FAILED,
  };

  EventAssetsManagerEx(const std::string& eventName, AssetsManagerEx* manager, EventCode code,
                       const std::string& assetId, const std::string& message, int curleCode, int curlmCode,
                       float percent, float percentByFile);

  EventCode getEventCode() const { return code; }
  AssetsManagerEx* getAssetsManagerEx() const;
  const std::string& getAssetId() const { return assetId; }  // an asset's key, "@version", "@manifest", or empty
  const std::string& getMessage() const { return message; }
  int getCURLECode() const { return curleCode; }  // the transfer library's codes; 0 for none
  int getCURLMCode() const { return curlmCode; }
  float getPercent() const { return percent; }  // of the bytes
  float getPercentByFile() const { return percentByFile; }

 private:
  EventCode code;
  WeakPtr<Ref> manager;
  std::string assetId, message;
  int curleCode, curlmCode;
  float percent, percentByFile;
};

}  // namespace engine::extension
