// The classes of engine/platform: the view, the application, the device, files and settings.
#include <algorithm>

#include "engine/events/Touch.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/GLViewImpl.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/platform/files/UserDefault.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

// Names the class itself as its own TopOf type, as the next three specializations do for theirs.
// C++ requires an explicit specialization to be declared before the first use that would
// instantiate the general template, so these stay above the tables and the bind calls.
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
  // Refuses whatever lies on the stack and leaves the output untouched, which is why the state and
  // the index have no names. The setGLContextAttrs row in glView can therefore exist without any
  // script value ever turning into attributes.
  static bool read(lua_State*, int, GLContextAttrs&) { return false; }
  // Gives scripts a fresh table with one field for each bit count, keyed by the C++ field name.
  // Attributes with redBits 8 and depthBits 24 become a table where redBits is 8 and depthBits is
  // 24. Changing that table does not change the attributes it was made from.
  static void push(lua_State* L, const GLContextAttrs& value) {
    // The table has to be on the stack before the loop, because the setField calls fill it.
    lua_newtable(L);
    // The braced list works only if all its elements have one type. std::pair turns each literal
    // into a const char*, so names of different length still agree, and the bit fields must share
    // a type as well; a new field of another type would need a cast. The pairs are copies held by
    // the list for as long as the loop runs.
    for (auto& [name, bits] : {std::pair("redBits", value.redBits), std::pair("greenBits", value.greenBits),
                               std::pair("blueBits", value.blueBits), std::pair("alphaBits", value.alphaBits),
                               std::pair("depthBits", value.depthBits), std::pair("stencilBits", value.stencilBits)}) {
      setField(L, name, bits);
    }
  }
};

namespace {

// ---- View ----

constexpr Row glView[] = {
    st<&GLView::setGLContextAttrs>("setGLContextAttrs"),
    st<&GLView::getGLContextAttrs>("getGLContextAttrs"),

    // ---- Surface ----
    fn<&GLView::end>("end"),
    fn<&GLView::isOpenGLReady>("isOpenGLReady"),
    fn<&GLView::swapBuffers>("swapBuffers"),
    fn<&GLView::setIMEKeyboardState>("setIMEKeyboardState"),
    fn<&GLView::windowShouldClose>("windowShouldClose"),
    fn<&GLView::pollEvents>("pollEvents"),
    fn<&GLView::getViewName>("getViewName"),
    fn<&GLView::setViewName>("setViewName"),

    // ---- Frame, in pixels ----
    fn<&GLView::getFrameSize>("getFrameSize"),
    fn<&GLView::setFrameSize>("setFrameSize"),
    fn<&GLView::setFrameZoomFactor>("setFrameZoomFactor"),
    fn<&GLView::getFrameZoomFactor>("getFrameZoomFactor"),
    fn<&GLView::getRetinaFactor>("getRetinaFactor"),
    fn<&GLView::setContentScaleFactor>("setContentScaleFactor"),
    fn<&GLView::getContentScaleFactor>("getContentScaleFactor"),
    fn<&GLView::isRetinaDisplay>("isRetinaDisplay"),

    // ---- Design, in points ----
    fn<&GLView::setDesignResolutionSize>("setDesignResolutionSize"),
    fn<&GLView::getDesignResolutionSize>("getDesignResolutionSize"),
    fn<&GLView::getResolutionPolicy>("getResolutionPolicy"),
    fn<&GLView::getVisibleSize>("getVisibleSize"),
    fn<&GLView::getVisibleOrigin>("getVisibleOrigin"),
    fn<&GLView::getVisibleRect>("getVisibleRect"),

    // ---- Where the design lies in the frame ----
    fn<&GLView::getViewPortRect>("getViewPortRect"),
    fn<&GLView::getScaleX>("getScaleX"),
    fn<&GLView::getScaleY>("getScaleY"),
    fn<&GLView::setViewPortInPoints>("setViewPortInPoints"),
    fn<&GLView::setScissorInPoints>("setScissorInPoints"),
    fn<&GLView::isScissorEnabled>("isScissorEnabled"),
    fn<&GLView::getScissorRect>("getScissorRect"),
};
// Kept apart from glView and added by bindPlatform with addRows once the class itself is bound.
constexpr Row glViewForScripts[] = {
    quiet<&GLView::getAllTouches>("getAllTouches"),
};

// A function pointer carries no default arguments, so the 1.0f for createWithRect is written in
// the row. A default changed in the C++ declaration would not reach scripts through it.
constexpr Row glViewImpl[] = {
    st<&GLViewImpl::create>("create"),
    st<&GLViewImpl::createWithFullScreen>("createWithFullScreen"),
    st<&GLViewImpl::createWithRect, 1.0f>("createWithRect"),
};

// ---- Application and device ----

constexpr Row application[] = {
    st<&Application::getInstance>("getInstance"),
    fn<&Application::setAnimationInterval>("setAnimationInterval"),
    fn<&Application::getCurrentLanguage>("getCurrentLanguage"),
    fn<&Application::getCurrentLanguageCode>("getCurrentLanguageCode"),
    fn<&Application::getTargetPlatform>("getTargetPlatform"),
    fn<&Application::openURL>("openURL"),
};
// isIOS64bit has no method of that name behind it here; a lambda that takes the Application as
// self works out the answer.
constexpr Row applicationForScripts[] = {
    quiet<[](Application& self) {
      // The answer rests on the target platform alone: OS_IPHONE and OS_IPAD give true and every
      // other value gives false. The width of the processor is not asked for.
      const auto platform = self.getTargetPlatform();
      return platform == Application::Platform::OS_IPHONE || platform == Application::Platform::OS_IPAD;
    }>("isIOS64bit"),
};

// No row here makes or hands out a Device, unlike application and fileUtils, which have
// getInstance.
constexpr Row device[] = {
    st<&Device::getDPI>("getDPI"),
    st<&Device::setAccelerometerEnabled>("setAccelerometerEnabled"),
    st<&Device::setAccelerometerInterval>("setAccelerometerInterval"),
    st<&Device::setKeepScreenOn>("setKeepScreenOn"),
};

// ---- Files ----

constexpr Row fileUtils[] = {
    st<&FileUtils::getInstance>("getInstance"),
    fn<&FileUtils::createDirectory>("createDirectory"),
    st<&FileUtils::destroyInstance>("destroyInstance"),

    // ---- Where names are looked for ----
    fn<&FileUtils::setSearchPaths>("setSearchPaths"),
    fn<&FileUtils::addSearchPath, false>("addSearchPath"),
    fn<&FileUtils::getSearchPaths>("getSearchPaths"),
    fn<&FileUtils::setSearchResolutionsOrder>("setSearchResolutionsOrder"),
    fn<&FileUtils::addSearchResolutionsOrder, false>("addSearchResolutionsOrder"),
    fn<&FileUtils::getSearchResolutionsOrder>("getSearchResolutionsOrder"),
    fn<&FileUtils::setSearchRootPath>("setSearchRootPath"),
    fn<&FileUtils::setFilenameLookupDictionary>("setFilenameLookupDictionary"),
    fn<&FileUtils::loadFilenameLookupDictionaryFromFile>("loadFilenameLookup")
        .says("cc.FileUtils:loadFilenameLookupDictionaryFromFile"),
    fn<&FileUtils::purgeCachedEntries>("purgeCachedEntries"),

    // ---- From names to paths ----
    fn<&FileUtils::fullPathForFilename>("fullPathForFilename"),
    fn<&FileUtils::fullPathFromRelativeFile>("fullPathFromRelativeFile"),
    fn<&FileUtils::isAbsolutePath>("isAbsolutePath"),
    fn<&FileUtils::isFileExist>("isFileExist"),
    fn<&FileUtils::isDirectoryExist>("isDirectoryExist"),

    // ---- Reading ----
    Row{"getStringFromFile", forms<&FileUtils::getStringFromFile>, 1, wrongCount::usual, Row::AsCount},
    fn<&FileUtils::getFileSize>("getFileSize"),

    // ---- Property lists ----
    fn<&FileUtils::getValueMapFromFile>("getValueMapFromFile"),
    fn<[](FileUtils& self, const std::string& bytes, int length) {
      // The length comes from the script, so it is clamped to the bytes really held before the raw
      // pointer is passed on. For a string of 10 bytes, a length of 4 stays 4, 50 becomes 10 and
      // -3 becomes 0; an empty string always gives 0. Without the clamp a length that is too large
      // would let the reader run past the end of the string.
      return self.getValueMapFromData(bytes.data(), std::clamp(length, 0, int(bytes.size())));
    }>("getValueMapFromData"),
    fn<&FileUtils::getValueVectorFromFile>("getValueVectorFromFile"),
    fn<&FileUtils::writeToFile>("writeToFile"),

    // ---- Folders and files of the device ----
    fn<&FileUtils::getWritablePath>("getWritablePath"),
    fn<&FileUtils::setWritablePath>("setWritablePath"),
    fn<&FileUtils::removeDirectory>("removeDirectory"),
    fn<&FileUtils::removeFile>("removeFile"),
    fn<&FileUtils::renameFile>("renameFile"),
    fn<&FileUtils::setPopupNotify>("setPopupNotify"),
    fn<&FileUtils::isPopupNotify>("isPopupNotify"),
};

// Each getter has two overloads, one with a fallback value and one with the key alone, so both
// signatures are spelled out to choose between them. The 1 is the argument count of the shorter
// form: getIntegerForKey("level", 5) fits the first signature and getIntegerForKey("level") the
// second. The setters have a single form and need no such choice. getInstance is not in this table
// but in userDefaultForScripts.
constexpr Row userDefault[] = {
    st<&UserDefault::destroyInstance>("destroyInstance"),
    over<as<bool(const char*, bool)>(&UserDefault::getBoolForKey), as<bool(const char*)>(&UserDefault::getBoolForKey)>(
        "getBoolForKey", 1),
    over<as<int(const char*, int)>(&UserDefault::getIntegerForKey),
         as<int(const char*)>(&UserDefault::getIntegerForKey)>("getIntegerForKey", 1),
    over<as<float(const char*, float)>(&UserDefault::getFloatForKey),
         as<float(const char*)>(&UserDefault::getFloatForKey)>("getFloatForKey", 1),
    over<as<double(const char*, double)>(&UserDefault::getDoubleForKey),
         as<double(const char*)>(&UserDefault::getDoubleForKey)>("getDoubleForKey", 1),
    over<as<std::string(const char*, const std::string&)>(&UserDefault::getStringForKey),
         as<std::string(const char*)>(&UserDefault::getStringForKey)>("getStringForKey", 1),
    fn<&UserDefault::setBoolForKey>("setBoolForKey"),
    fn<&UserDefault::setIntegerForKey>("setIntegerForKey"),
    fn<&UserDefault::setFloatForKey>("setFloatForKey"),
    fn<&UserDefault::setDoubleForKey>("setDoubleForKey"),
    fn<&UserDefault::setStringForKey>("setStringForKey"),
    fn<&UserDefault::flush>("flush"),
    st<&UserDefault::getXMLFilePath>("getXMLFilePath"),
    st<&UserDefault::isXMLFileExist>("isXMLFileExist"),
};
// Scripts get hold of the settings object through this row, which takes no arguments, as the 0
// says. Without the addRows call at the end of bindPlatform they would have no getInstance for
// UserDefault.
constexpr Row userDefaultForScripts[] = {
    own<&UserDefault::getInstance>("getInstance", 0),
};

}  // namespace

// Hands each table to bindClass under its script name. Three classes, GLView, Application and
// UserDefault, have a second table, and addRows always follows the bindClass call of the same
// class, so that the extra rows go to a class already bound.
void bindPlatform(lua_State* L) {
  bindClass<GLView>(L, "cc.GLView", "cc.Ref", glView);
  addRows(L, typeOf<GLView>, glViewForScripts);
  // Comes after GLView because it names cc.GLView as its base; the rows of glView and
  // glViewForScripts are not repeated in glViewImpl.
  bindClass<GLViewImpl>(L, "cc.GLViewImpl", "cc.GLView", glViewImpl);
  bindClass<Application>(L, "cc.Application", "", application);
  addRows(L, typeOf<Application>, applicationForScripts);
  bindClass<Device>(L, "cc.Device", "", device);
  // Two rows of this table leave the usual pattern. loadFilenameLookup is a shorter script name
  // than the C++ method has, and the full name appears only in its says text. getStringFromFile is
  // written out as a plain Row, so a change to the fields of Row has to be carried over to it by
  // hand.
  bindClass<FileUtils>(L, "cc.FileUtils", "", fileUtils);
  bindClass<UserDefault>(L, "cc.UserDefault", "", userDefault);
  addRows(L, typeOf<UserDefault>, userDefaultForScripts);
}

}  // namespace engine::script
