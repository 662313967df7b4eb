// The classes of engine/platform: the view, the application, the device, files and settings.
#include <algorithm>

#include "engine/foundation/events/Touch.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/GLViewImpl.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/platform/files/UserDefault.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

template <>
struct TopOf<Application> {
  using type = Application;
};
template <>
struct TopOf<Device> {
  using type = Device;
};
template <>
struct TopOf<FileUtils> {
  using type = FileUtils;
};
template <>
struct TopOf<UserDefault> {
  using type = UserDefault;
};

// The surface is there before the first script, so that scripts can ask for its bits but not choose them.
template <>
struct Conv<GLContextAttrs> {
  static bool read(lua_State*, int, GLContextAttrs&) { return false; }
  static void push(lua_State* L, const GLContextAttrs& value) {
    lua_newtable(L);
    for (auto& [name, bits] : {std::pair("redBits", value.redBits), std::pair("greenBits", value.greenBits),
                               std::pair("blueBits", value.blueBits), std::pair("alphaBits", value.alphaBits),
                               std::pair("depthBits", value.depthBits), std::pair("stencilBits", value.stencilBits)})
      lua_pushinteger(L, bits), lua_setfield(L, -2, name);
  }
};

namespace {

// ---- View ----

constexpr Row glView[] = {
    fn<&GLView::setFrameSize>("setFrameSize"),
    fn<&GLView::getViewPortRect>("getViewPortRect"),
    fn<&GLView::setContentScaleFactor>("setContentScaleFactor"),
    fn<&GLView::getContentScaleFactor>("getContentScaleFactor"),
    fn<&GLView::setIMEKeyboardState>("setIMEKeyboardState"),
    fn<&GLView::setScissorInPoints>("setScissorInPoints"),
    fn<&GLView::getViewName>("getViewName"),
    fn<&GLView::isOpenGLReady>("isOpenGLReady"),
    fn<&GLView::end>("end"),
    fn<&GLView::getScaleY>("getScaleY"),
    fn<&GLView::getScaleX>("getScaleX"),
    fn<&GLView::getVisibleOrigin>("getVisibleOrigin"),
    fn<&GLView::getFrameSize>("getFrameSize"),
    fn<&GLView::setFrameZoomFactor>("setFrameZoomFactor"),
    fn<&GLView::getFrameZoomFactor>("getFrameZoomFactor"),
    fn<&GLView::getDesignResolutionSize>("getDesignResolutionSize"),
    fn<&GLView::windowShouldClose>("windowShouldClose"),
    fn<&GLView::swapBuffers>("swapBuffers"),
    fn<&GLView::setDesignResolutionSize>("setDesignResolutionSize"),
    fn<&GLView::getResolutionPolicy>("getResolutionPolicy"),
    fn<&GLView::isRetinaDisplay>("isRetinaDisplay"),
    fn<&GLView::setViewPortInPoints>("setViewPortInPoints"),
    fn<&GLView::getScissorRect>("getScissorRect"),
    fn<&GLView::getRetinaFactor>("getRetinaFactor"),
    fn<&GLView::setViewName>("setViewName"),
    fn<&GLView::getVisibleRect>("getVisibleRect"),
    fn<&GLView::getVisibleSize>("getVisibleSize"),
    fn<&GLView::isScissorEnabled>("isScissorEnabled"),
    fn<&GLView::pollEvents>("pollEvents"),
    st<&GLView::setGLContextAttrs>("setGLContextAttrs"),
    st<&GLView::getGLContextAttrs>("getGLContextAttrs"),
};
constexpr Row glViewForScripts[] = {
    own<&GLView::getAllTouches>("getAllTouches", wrongCount[2], 0),
};

constexpr Row glViewImpl[] = {
    st<&GLViewImpl::createWithRect, 1.0f>("createWithRect"),
    st<&GLViewImpl::create>("create"),
    st<&GLViewImpl::createWithFullScreen>("createWithFullScreen"),
};

// ---- Application and device ----

constexpr Row application[] = {
    fn<&Application::openURL>("openURL"),
    fn<&Application::getTargetPlatform>("getTargetPlatform"),
    fn<&Application::getCurrentLanguage>("getCurrentLanguage"),
    fn<&Application::getCurrentLanguageCode>("getCurrentLanguageCode"),
    fn<&Application::setAnimationInterval>("setAnimationInterval"),
    st<&Application::getInstance>("getInstance"),
};
constexpr Row applicationForScripts[] = {
    own<[](Application& self) {
      const auto platform = self.getTargetPlatform();
      return platform == Application::Platform::OS_IPHONE || platform == Application::Platform::OS_IPAD;
    }>("isIOS64bit", wrongCount[2], 0),
};

constexpr Row device[] = {
    st<&Device::setAccelerometerEnabled>("setAccelerometerEnabled"),
    st<&Device::setKeepScreenOn>("setKeepScreenOn"),
    st<&Device::setAccelerometerInterval>("setAccelerometerInterval"),
    st<&Device::getDPI>("getDPI"),
};

// ---- Files ----

constexpr Row fileUtils[] = {
    fn<&FileUtils::fullPathForFilename>("fullPathForFilename"),
    Row{"getStringFromFile", forms<&FileUtils::getStringFromFile>, 1, wrongCount[1], Row::AsCount},
    fn<&FileUtils::setFilenameLookupDictionary>("setFilenameLookupDictionary"),
    fn<&FileUtils::removeFile>("removeFile"),
    fn<&FileUtils::isAbsolutePath>("isAbsolutePath"),
    fn<&FileUtils::renameFile>("renameFile"),
    fn<&FileUtils::setSearchRootPath>("setSearchRootPath"),
    fn<&FileUtils::loadFilenameLookupDictionaryFromFile>("loadFilenameLookup")
        .says("cc.FileUtils:loadFilenameLookupDictionaryFromFile"),
    fn<&FileUtils::isPopupNotify>("isPopupNotify"),
    fn<&FileUtils::getValueVectorFromFile>("getValueVectorFromFile"),
    fn<&FileUtils::getSearchPaths>("getSearchPaths"),
    fn<&FileUtils::writeToFile>("writeToFile"),
    fn<&FileUtils::getValueMapFromFile>("getValueMapFromFile"),
    fn<[](FileUtils& self, const std::string& bytes, int length) {
      return self.getValueMapFromData(bytes.data(), std::clamp(length, 0, int(bytes.size())));
    }>("getValueMapFromData"),
    fn<&FileUtils::removeDirectory>("removeDirectory"),
    fn<&FileUtils::setSearchPaths>("setSearchPaths"),
    fn<&FileUtils::getFileSize>("getFileSize"),
    fn<&FileUtils::setSearchResolutionsOrder>("setSearchResolutionsOrder"),
    fn<&FileUtils::addSearchResolutionsOrder, false>("addSearchResolutionsOrder"),
    fn<&FileUtils::addSearchPath, false>("addSearchPath"),
    fn<&FileUtils::isFileExist>("isFileExist"),
    fn<&FileUtils::purgeCachedEntries>("purgeCachedEntries"),
    fn<&FileUtils::fullPathFromRelativeFile>("fullPathFromRelativeFile"),
    fn<&FileUtils::setWritablePath>("setWritablePath"),
    fn<&FileUtils::setPopupNotify>("setPopupNotify"),
    fn<&FileUtils::isDirectoryExist>("isDirectoryExist"),
    fn<&FileUtils::getSearchResolutionsOrder>("getSearchResolutionsOrder"),
    fn<&FileUtils::createDirectory>("createDirectory"),
    fn<&FileUtils::getWritablePath>("getWritablePath"),
    st<&FileUtils::destroyInstance>("destroyInstance"),
    st<&FileUtils::getInstance>("getInstance"),
};

constexpr Row userDefault[] = {
    fn<&UserDefault::setIntegerForKey>("setIntegerForKey"),
    over<as<float(const char*, float)>(&UserDefault::getFloatForKey),
         as<float(const char*)>(&UserDefault::getFloatForKey)>("getFloatForKey", 1),
    over<as<bool(const char*, bool)>(&UserDefault::getBoolForKey), as<bool(const char*)>(&UserDefault::getBoolForKey)>(
        "getBoolForKey", 1),
    fn<&UserDefault::setDoubleForKey>("setDoubleForKey"),
    fn<&UserDefault::setFloatForKey>("setFloatForKey"),
    over<as<std::string(const char*, const std::string&)>(&UserDefault::getStringForKey),
         as<std::string(const char*)>(&UserDefault::getStringForKey)>("getStringForKey", 1),
    fn<&UserDefault::setStringForKey>("setStringForKey"),
    fn<&UserDefault::flush>("flush"),
    over<as<int(const char*, int)>(&UserDefault::getIntegerForKey),
         as<int(const char*)>(&UserDefault::getIntegerForKey)>("getIntegerForKey", 1),
    over<as<double(const char*, double)>(&UserDefault::getDoubleForKey),
         as<double(const char*)>(&UserDefault::getDoubleForKey)>("getDoubleForKey", 1),
    fn<&UserDefault::setBoolForKey>("setBoolForKey"),
    st<&UserDefault::destroyInstance>("destroyInstance"),
    st<&UserDefault::getXMLFilePath>("getXMLFilePath"),
    st<&UserDefault::isXMLFileExist>("isXMLFileExist"),
};
constexpr Row userDefaultForScripts[] = {
    own<&UserDefault::getInstance>("getInstance", wrongCount[1], 0),
};

}  // namespace

void bindPlatform(lua_State* L) {
  bindClass<GLView>(L, "cc.GLView", "cc.Ref", glView);
  addRows(L, typeOf<GLView>, glViewForScripts);
  bindClass<GLViewImpl>(L, "cc.GLViewImpl", "cc.GLView", glViewImpl);
  bindClass<Application>(L, "cc.Application", "", application);
  addRows(L, typeOf<Application>, applicationForScripts);
  bindClass<Device>(L, "cc.Device", "", device);
  bindClass<FileUtils>(L, "cc.FileUtils", "", fileUtils);
  bindClass<UserDefault>(L, "cc.UserDefault", "", userDefault);
  addRows(L, typeOf<UserDefault>, userDefaultForScripts);
}

}  // namespace engine::script
