// The classes of engine/renderer: images, textures, shader programs and their states.
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/scripting/runtime/fonts.h"

namespace engine::script {

namespace {

// ---- Images and textures ----

constexpr Row image[] = {
    ctor<Image>(),
    fn<&Image::initWithImageFile>("initWithImageFile"),
    fn<&Image::getWidth>("getWidth"),
    fn<&Image::getHeight>("getHeight"),
    fn<&Image::getNumberOfMipmaps>("getNumberOfMipmaps"),
    fn<&Image::getFileType>("getFileType"),
    fn<&Image::getRenderFormat>("getRenderFormat"),
    fn<&Image::getBitPerPixel>("getBitPerPixel"),
    fn<&Image::hasAlpha>("hasAlpha"),
    fn<&Image::isCompressed>("isCompressed"),
    fn<&Image::hasPremultipliedAlpha>("hasPremultipliedAlpha"),
    fn<&Image::saveToFile, true>("saveToFile"),
    st<&Image::setPVRImagesHavePremultipliedAlpha>("setPVRImagesHavePremultipliedAlpha"),
};

// Overloaded methods are chosen by full signature. initWithString takes either a text with a
// FontDefinition or the six-parameter form, whose last three values are supplied as none, CENTER
// and TOP. Six less three leaves the 3 in the row: text, font name and size are enough for that
// form. For getBitsPerPixelForFormat the const belongs to the signature, and leaving it out would
// match no overload; without an argument it asks about the texture's own format, with one about
// the format given.
constexpr Row texture2D[] = {
    ctor<Texture2D>(),
    fn<&Texture2D::getDescription>("getDescription"),

    // ---- Filling ----
    over<as<bool(Image*)>(&Texture2D::initWithImage), as<bool(Image*, PixelFormat)>(&Texture2D::initWithImage)>(
        "initWithImage", 1),
    over<as<bool(const std::string&, const FontDefinition&)>(&Texture2D::initWithString),
         with<as<bool(const std::string&, const std::string&, float, const Size&, TextHAlignment, TextVAlignment)>(
                  &Texture2D::initWithString),
              none, TextHAlignment::CENTER, TextVAlignment::TOP>>("initWithString", 3),
    fn<&Texture2D::releaseGLTexture>("releaseGLTexture"),

    // ---- Sampling ----
    fn<&Texture2D::setAntiAliasTexParameters>("setAntiAliasTexParameters"),
    fn<&Texture2D::setAliasTexParameters>("setAliasTexParameters"),
    fn<&Texture2D::generateMipmap>("generateMipmap"),
    fn<&Texture2D::hasMipmaps>("hasMipmaps"),

    // ---- Size and format ----
    fn<&Texture2D::getName>("getName"),
    fn<&Texture2D::getPixelsWide>("getPixelsWide"),
    fn<&Texture2D::getPixelsHigh>("getPixelsHigh"),
    fn<&Texture2D::getContentSize>("getContentSize"),
    fn<&Texture2D::getContentSizeInPixels>("getContentSizeInPixels"),
    fn<&Texture2D::getMaxS>("getMaxS"),
    fn<&Texture2D::getMaxT>("getMaxT"),
    fn<&Texture2D::setMaxS>("setMaxS"),
    fn<&Texture2D::setMaxT>("setMaxT"),
    fn<&Texture2D::hasPremultipliedAlpha>("hasPremultipliedAlpha"),
    fn<&Texture2D::getPixelFormat>("getPixelFormat"),
    fn<&Texture2D::getStringForFormat>("getStringForFormat"),
    over<as<unsigned() const>(&Texture2D::getBitsPerPixelForFormat),
         as<unsigned(PixelFormat) const>(&Texture2D::getBitsPerPixelForFormat)>("getBitsPerPixelForFormat", 0),
    st<&Texture2D::setDefaultAlphaPixelFormat>("setDefaultAlphaPixelFormat"),
    st<&Texture2D::getDefaultAlphaPixelFormat>("getDefaultAlphaPixelFormat"),

    // ---- Drawing at once ----
    fn<&Texture2D::drawAtPoint>("drawAtPoint"),
    fn<&Texture2D::drawInRect>("drawInRect"),
    fn<&Texture2D::getGLProgram>("getGLProgram"),
    fn<&Texture2D::setGLProgram>("setGLProgram"),
};

// addImage has two forms, an Image with a string or a string alone, and the 1 is the count of the
// shorter. Loading with a callback is not in this table: addImageAsync needs a Lua function turned
// into a C++ one, which textureCacheForScripts does.
constexpr Row textureCache[] = {
    ctor<TextureCache>(),
    fn<&TextureCache::getDescription>("getDescription"),
    over<as<Texture2D*(Image*, const std::string&)>(&TextureCache::addImage),
         as<Texture2D*(const std::string&)>(&TextureCache::addImage)>("addImage", 1),
    fn<&TextureCache::reloadTexture>("reloadTexture"),
    fn<&TextureCache::unbindImageAsync>("unbindImageAsync"),
    fn<&TextureCache::unbindAllImageAsync>("unbindAllImageAsync"),
    fn<&TextureCache::waitForQuit>("waitForQuit"),
    fn<&TextureCache::getTextureForKey>("getTextureForKey"),
    fn<&TextureCache::removeTexture>("removeTexture"),
    fn<&TextureCache::removeTextureForKey>("removeTextureForKey"),
    fn<&TextureCache::removeAllTextures>("removeAllTextures"),
    fn<&TextureCache::removeUnusedTextures>("removeUnusedTextures"),
    fn<&TextureCache::getCachedTextureInfo>("getCachedTextureInfo"),
};
// Both forms take two arguments, the 2 in the row, and differ in the second. With nil the image is
// loaded with a null callback, so the script is not told when it is done; with a function, that
// function is wrapped as the callback. The three places in the message are for the function's
// name, the count given and the count expected, so their order and types must stay as they are.
constexpr Row textureCacheForScripts[] = {
    own<[](TextureCache& self, const std::string& path, Nil) { self.addImageAsync(path, nullptr); },
        [](TextureCache& self, const std::string& path, Handler loaded) {
          // The handler is captured by value because the callback can run after this lambda has
          // returned, when the parameter is gone; a capture by reference would dangle. The texture
          // pointer is passed on without a test, so a null one would reach the handler as it is.
          self.addImageAsync(path, [loaded](Texture2D* texture) { loaded(texture); });
        }>("addImageAsync", "%s function of TextureCache has wrong number of arguments: %d, was expecting %d\n", 2)
        .takes("(file: string, function(texture: cc.Texture2D) or nil)"),
};

// ---- Programs ----

constexpr Row glProgram[] = {
    ctor<GLProgram>(),
    st<&GLProgram::createWithByteArrays>("createWithByteArrays"),
    st<&GLProgram::createWithFilenames>("createWithFilenames"),
    fn<&GLProgram::initWithByteArrays>("initWithByteArrays"),
    fn<&GLProgram::initWithFilenames>("initWithFilenames"),
    fn<&GLProgram::bindAttribLocation>("bindAttribLocation"),
    fn<&GLProgram::link>("link"),
    fn<&GLProgram::updateUniforms>("updateUniforms"),
    fn<&GLProgram::reset>("reset"),
    fn<&GLProgram::getVertexShaderLog>("getVertexShaderLog"),
    fn<&GLProgram::getFragmentShaderLog>("getFragmentShaderLog"),
    fn<&GLProgram::use>("use"),
    over<as<void(const Mat4&)>(&GLProgram::setUniformsForBuiltins), as<void()>(&GLProgram::setUniformsForBuiltins)>(
        "setUniformsForBuiltins", 0),
    fn<&GLProgram::getAttribLocation>("getAttribLocation"),
    fn<&GLProgram::setUniformLocationWith1i>("setUniformLocationI32").says("cc.GLProgram:setUniformLocationWith1i"),
};

// getInstance gives scripts the shared cache, while the ctor row also lets them make one of their
// own.
constexpr Row glProgramCache[] = {
    ctor<GLProgramCache>(),
    st<&GLProgramCache::getInstance>("getInstance"),
    st<&GLProgramCache::destroyInstance>("destroyInstance"),
    fn<&GLProgramCache::getGLProgram>("getGLProgram"),
    fn<&GLProgramCache::addGLProgram>("addGLProgram"),
    fn<&GLProgramCache::loadDefaultGLPrograms>("loadDefaultGLPrograms"),
    fn<&GLProgramCache::reloadDefaultGLPrograms>("reloadDefaultGLPrograms"),
};

// A uniform goes by its location or its name.
constexpr Row glProgramState[] = {
    st<&GLProgramState::create>("create"),
    st<&GLProgramState::getOrCreateWithGLProgramName>("getOrCreateWithGLProgramName"),
    st<&GLProgramState::getOrCreateWithGLProgram>("getOrCreateWithGLProgram"),
    fn<&GLProgramState::setGLProgram>("setGLProgram"),
    fn<&GLProgramState::getGLProgram>("getGLProgram"),
    fn<&GLProgramState::getUniformCount>("getUniformCount"),
    over<as<void(int, int)>(&GLProgramState::setUniformInt),
         as<void(const std::string&, int)>(&GLProgramState::setUniformInt)>("setUniformInt", 2),
    over<as<void(int, float)>(&GLProgramState::setUniformFloat),
         as<void(const std::string&, float)>(&GLProgramState::setUniformFloat)>("setUniformFloat", 2),
    over<as<void(int, const Vec2&)>(&GLProgramState::setUniformVec2),
         as<void(const std::string&, const Vec2&)>(&GLProgramState::setUniformVec2)>("setUniformVec2", 2),
    over<as<void(int, const Vec3&)>(&GLProgramState::setUniformVec3),
         as<void(const std::string&, const Vec3&)>(&GLProgramState::setUniformVec3)>("setUniformVec3", 2),
    over<as<void(int, const Vec4&)>(&GLProgramState::setUniformVec4),
         as<void(const std::string&, const Vec4&)>(&GLProgramState::setUniformVec4)>("setUniformVec4", 2),
    over<as<void(int, const Mat4&)>(&GLProgramState::setUniformMat4),
         as<void(const std::string&, const Mat4&)>(&GLProgramState::setUniformMat4)>("setUniformMat4", 2),
    // By name only: a number is a name, too.
    over<as<void(const std::string&, unsigned)>(&GLProgramState::setUniformTexture),
         as<void(const std::string&, Texture2D*)>(&GLProgramState::setUniformTexture)>("setUniformTexture", 2),
    fn<&GLProgramState::getVertexAttribCount>("getVertexAttribCount"),
    fn<&GLProgramState::getVertexAttribsFlags>("getVertexAttribsFlags"),
    fn<&GLProgramState::apply>("apply"),
    fn<&GLProgramState::applyGLProgram>("applyGLProgram"),
    fn<&GLProgramState::applyAttributes, true>("applyAttributes"),
    fn<[](GLProgramState& state) { state.applyUniforms(); }>("applyUniforms"),
};

}  // namespace

// Binds the classes from images and textures up to program states, each naming cc.Ref as its base.
// The tables are constants of this file, so a row added to one of them needs no change here, but a
// new table does.
void bindRenderer(lua_State* L) {
  bindClass<Image>(L, "cc.Image", "cc.Ref", image);
  bindClass<Texture2D>(L, "cc.Texture2D", "cc.Ref", texture2D);
  bindClass<TextureCache>(L, "cc.TextureCache", "cc.Ref", textureCache);
  // Has to name the same class as the bindClass call above it and come after it, since it adds
  // addImageAsync to a class already bound.
  addRows(L, typeOf<TextureCache>, textureCacheForScripts);
  // In glProgram one script name differs from its method: setUniformLocationI32 calls
  // setUniformLocationWith1i, and the says text carries the C++ name. Scripts depend on the
  // shorter one. setUniformsForBuiltins can be called with a matrix or with nothing, hence its 0.
  bindClass<GLProgram>(L, "cc.GLProgram", "cc.Ref", glProgram);
  bindClass<GLProgramCache>(L, "cc.GLProgramCache", "cc.Ref", glProgramCache);
  // The setters for numbers, vectors and matrices have two forms that both take two arguments, so
  // the count cannot tell a location from a name; only the type of the first argument can. Lua
  // accepts a number where a string is wanted, so setUniformInt(3, 7) would fit the name form too.
  // The location form is therefore listed first, and a new setter should keep that order.
  // applyUniforms goes through a lambda that calls it without arguments and returns nothing to the
  // script.
  bindClass<GLProgramState>(L, "cc.GLProgramState", "cc.Ref", glProgramState);
}

}  // namespace engine::script
