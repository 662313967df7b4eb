// The classes of engine/ui/native.
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/bindings/ui.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/native/EditBox.h"
#include "engine/ui/native/VideoPlayer.h"
#include "engine/ui/text/WidgetFont.h"

namespace engine::script {

namespace {

using experimental::ui::VideoPlayer;
using ui::checkFontName;
using ui::EditBox;
using Kind = ui::Widget::TextureResType;

// Binds the text input box and the video player, whose script functions are kept in two different
// ways. The edit box is given a number for the handler, by registerHandler, while the player gets
// a callback that owns the function, by CallbackSetter. Font names pass through checkFontName on
// their way to the edit box, in setFont and setFontName. The format here belongs to the two
// handler rows; its places are, in order, a string, the number of arguments given and the number
// expected.
constexpr const char* editBoxCount = "%s function of EditBox  has wrong number of arguments: %d, was expecting %d\n";

// The box stores only the id that newId returns, so it never holds the Handler itself. The row
// unregisterScriptEditBoxHandler is the counterpart and takes no argument.
void registerHandler(EditBox& box, Handler handler) { box.registerScriptEditBoxHandler(handler.newId()); }

// The setter is a template argument, so the text and the placeholder share this code. The pointer
// from c_str() is only good for the duration of the call if checkFontName returns a new string, so
// a setter used here must not keep it.
template <void (EditBox::*Set)(const char*, int)>
void setFont(EditBox& box, const std::string& fontName, int fontSize) {
  (box.*Set)(checkFontName(fontName).c_str(), fontSize);
}
template <void (EditBox::*Set)(const char*)>
void setFontName(EditBox& box, const std::string& name) {
  (box.*Set)(checkFontName(name).c_str());
}

// create takes a size and either a ready sprite or a picture name. For the name, Kind::LOCAL fills
// the third parameter, so both forms manage with 2 arguments.
constexpr Row editBox[] = {
    stOver<as<EditBox*(const Size&, ui::Scale9Sprite*)>(&EditBox::create),
           with<as<EditBox*(const Size&, const std::string&, Kind)>(&EditBox::create), Kind::LOCAL>>("create", 2),

    // ---- Text ----
    fn<&EditBox::setText>("setText"),
    fn<&EditBox::getText>("getText"),
    fn<&EditBox::setPlaceHolder>("setPlaceHolder"),
    fn<&EditBox::getPlaceHolder>("getPlaceHolder"),

    // ---- Fonts ----
    fn<setFont<&EditBox::setFont>>("setFont"),
    fn<setFontName<&EditBox::setFontName>>("setFontName"),
    fn<&EditBox::setFontSize>("setFontSize"),
    fn<&EditBox::setFontColor>("setFontColor"),
    fn<setFont<&EditBox::setPlaceholderFont>>("setPlaceholderFont"),
    fn<setFontName<&EditBox::setPlaceholderFontName>>("setPlaceholderFontName"),
    fn<&EditBox::setPlaceholderFontSize>("setPlaceholderFontSize"),
    fn<&EditBox::setPlaceholderFontColor>("setPlaceholderFontColor"),

    // ---- Input ----
    fn<&EditBox::setInputMode>("setInputMode"),
    fn<&EditBox::setInputFlag>("setInputFlag"),
    fn<&EditBox::setReturnType>("setReturnType"),
    fn<&EditBox::setMaxLength>("setMaxLength"),
    fn<&EditBox::getMaxLength>("getMaxLength"),

    // ---- Events ----
    own<registerHandler>("registerScriptEditBoxHandler", editBoxCount, 1).takes("(function(event: string, sender))"),
    own<&EditBox::unregisterScriptEditBoxHandler>("unregisterScriptEditBoxHandler", editBoxCount, 0),
};

// The listener row is built from CallbackSetter directly, because listener would set its own
// message through says, and this one uses wrongCount::ofStatics.
constexpr Row videoPlayer[] = {
    st<&VideoPlayer::create>("create"),

    // ---- The movie ----
    fn<&VideoPlayer::setFileName>("setFileName"),
    fn<&VideoPlayer::getFileName>("getFileName"),
    fn<&VideoPlayer::setURL>("setURL"),
    fn<&VideoPlayer::getURL>("getURL"),

    // ---- Playing ----
    fn<&VideoPlayer::play>("play"),
    fn<&VideoPlayer::stop>("stop"),
    fn<&VideoPlayer::seekTo>("seekTo"),
    fn<&VideoPlayer::isPlaying>("isPlaying"),

    // ---- Look ----
    fn<&VideoPlayer::setKeepAspectRatioEnabled>("setKeepAspectRatioEnabled"),
    fn<&VideoPlayer::isKeepAspectRatioEnabled>("isKeepAspectRatioEnabled"),
    fn<&VideoPlayer::setFullScreenEnabled>("setFullScreenEnabled"),
    fn<&VideoPlayer::isFullScreenEnabled>("isFullScreenEnabled"),

    // ---- Events ----
    own<&CallbackSetter<&VideoPlayer::addEventListener>::set>("addEventListener", wrongCount::ofStatics, 1)
        .takes("(function(sender, event: VideoPlayer::EventType))"),
};

}  // namespace

// The player's script name begins with ccexp, unlike the other widgets, and its last argument
// differs too.
void bindUiNative(lua_State* L) {
  bindClass<EditBox>(L, "ccui.EditBox", "ccui.Widget", editBox, "ui_");
  bindClass<VideoPlayer>(L, "ccexp.VideoPlayer", "ccui.Widget", videoPlayer, "experimental_video_");
}

}  // namespace engine::script
