#include "engine/editor/studio/armature/DataReaderHelper.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/editor/studio/armature/ArmatureDataManager.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/platform/files/FileUtils.h"

using namespace engine;

namespace studio {

namespace {

using Reader = void (*)(const Data&, LoadContext&);

Reader readerOf(const std::string& path) {
  if (path.ends_with(".xml")) return addDataFromXml;
  if (path.ends_with(".json") || path.ends_with(".ExportJson")) return addDataFromJson;
  if (path.ends_with(".csb")) return addDataFromBinary;
  return nullptr;
}

LoadContext contextOf(const std::string& path) {
  LoadContext context;
  context.filename = path;
  context.baseFilePath = path.substr(0, path.rfind('/') + 1);
  return context;
}

LoadContext readOnMainThread(Reader reader, const Data& content, const std::string& path) {
  LoadContext context = contextOf(path);
  context.findArmature = [](const std::string& name) {
    const ArmatureDataManager* manager = ArmatureDataManager::getInstance();
    if (!manager->getArmatureData(name)) DataReaderHelper::getInstance()->addAllUnderWay();
    return manager->getArmatureData(name);
  };
  reader(content, context);
  return context;
}

void publish(const LoadContext& context, bool withSheets) {
  ArmatureDataManager* manager = ArmatureDataManager::getInstance();
  const std::string& file = context.filename;
  for (ArmatureData* armature : context.armatures) manager->addArmatureData(armature->name, armature, file);
  for (AnimationData* animation : context.animations) manager->addAnimationData(animation->name, animation, file);
  for (TextureData* texture : context.textures) manager->addTextureData(texture->name, texture, file);
  if (!withSheets) return;
  for (const std::string& sheet : context.sheets)
    manager->addSpriteFrameFromFile(sheet + ".plist", sheet + ".png", file);
}

}  // namespace

DataReaderHelper::~DataReaderHelper() {
  {
    std::lock_guard lock(mutex);
    needQuit = true;
  }
  sleepCondition.notify_one();
  if (loadingThread.joinable()) loadingThread.join();
}

void DataReaderHelper::addDataFromFile(const std::string& filePath) {
  const Reader reader = readerOf(filePath);
  bool withSheets = ArmatureDataManager::getInstance()->isAutoLoadSpriteFile();
  if (!configFileList.insert(filePath).second) {
    AsyncRequest* request = findRequest(filePath);
    if (!request || !reader) return;
    request->dropped = true;
    withSheets = request->autoLoadSpriteFile;  // a sheet that was named instead is there already
  }
  if (!reader) return tellMistake(filePath + ": an armature file ends in .xml, .json, .ExportJson or .csb");
  publish(readOnMainThread(reader, FileUtils::getInstance()->getDataFromFile(filePath), filePath), withSheets);
}

void DataReaderHelper::addAllUnderWay() {
  for (std::size_t i = 0; i < requests.size(); ++i)
    if (!requests[i].dropped) addDataFromFile(requests[i].filename);
}

void DataReaderHelper::addDataFromFileAsync(const std::string& imagePath, const std::string& plistPath,
                                            const std::string& filePath, Ref* target, const Selector& selector) {
  if (!configFileList.insert(filePath).second) {
    if (target && selector) selector.call(target, progress());
    return;
  }
  if (asyncRefTotalCount++ == 0)
    Director::getInstance()->getScheduler()->schedule(&DataReaderHelper::addDataAsyncCallBack, this, 0, false);
  requests.push_back(
      {filePath, imagePath, plistPath, target, selector, ArmatureDataManager::getInstance()->isAutoLoadSpriteFile()});

  Job job{FileUtils::getInstance()->getDataFromFile(filePath), contextOf(filePath), callingLine()};
  {
    std::lock_guard lock(mutex);
    requestQueue.push_back(std::move(job));
  }
  sleepCondition.notify_one();
  if (!loadingThread.joinable()) loadingThread = std::thread(&DataReaderHelper::loadData, this);
}

void DataReaderHelper::removeConfigFile(const std::string& filePath) {
  configFileList.erase(filePath);
  if (AsyncRequest* request = findRequest(filePath)) request->dropped = true;
}

void DataReaderHelper::loadData() {
  std::unique_lock lock(mutex);
  while (true) {
    sleepCondition.wait(lock, [this] { return needQuit || !requestQueue.empty(); });
    if (needQuit) return;
    Job job = std::move(requestQueue.front());
    requestQueue.pop_front();
    lock.unlock();
    {
      const OnBehalfOf script(job.askedBy);
      const Reader reader = readerOf(job.context.filename);
      (reader ? reader : addDataFromXml)(job.fileContent, job.context);
    }
    lock.lock();
    resultQueue.push_back(std::move(job));
  }
}

void DataReaderHelper::addDataAsyncCallBack(float) {
  std::optional<Job> job = takeResult();
  if (!job) return;
  const AsyncRequest request = std::move(requests.front());
  requests.pop_front();

  const OnBehalfOf script(job->askedBy);
  if (!request.dropped) {
    if (job->context.needsOtherFile)
      job->context = readOnMainThread(addDataFromXml, job->fileContent, request.filename);
    if (!request.imagePath.empty() && !request.plistPath.empty())
      ArmatureDataManager::getInstance()->addSpriteFrameFromFile(request.plistPath, request.imagePath,
                                                                 request.filename);
    publish(job->context, request.autoLoadSpriteFile);
  }

  // The game may end the manager when it hears of this: the scheduler keeps us until we return.
  if (request.target && request.selector) request.selector.call(request.target, progress());
  if (!requests.empty()) return;
  asyncRefTotalCount = 0;
  Director::getInstance()->getScheduler()->unschedule(&DataReaderHelper::addDataAsyncCallBack, this);
}

std::optional<DataReaderHelper::Job> DataReaderHelper::takeResult() {
  std::lock_guard lock(mutex);
  if (resultQueue.empty()) return std::nullopt;
  Job job = std::move(resultQueue.front());
  resultQueue.pop_front();
  return job;
}

DataReaderHelper::AsyncRequest* DataReaderHelper::findRequest(const std::string& filePath) {
  const auto found = std::ranges::find_if(
      requests, [&](const AsyncRequest& request) { return request.filename == filePath && !request.dropped; });
  return found == requests.end() ? nullptr : &*found;
}

float DataReaderHelper::progress() const {
  return requests.empty() ? 1 : float(asyncRefTotalCount - requests.size()) / float(asyncRefTotalCount);
}

}  // namespace studio
