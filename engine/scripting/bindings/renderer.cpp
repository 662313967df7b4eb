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
    fn<&Image::hasPremultipliedAlpha>("hasPremultipliedAlpha"),
    fn<&Image::saveToFile, true>("saveToFile"),
    fn<&Image::hasAlpha>("hasAlpha"),
    fn<&Image::isCompressed>("isCompressed"),
    fn<&Image::getHeight>("getHeight"),
    fn<&Image::initWithImageFile>("initWithImageFile"),
    fn<&Image::getWidth>("getWidth"),
    fn<&Image::getBitPerPixel>("getBitPerPixel"),
    fn<&Image::getFileType>("getFileType"),
    fn<&Image::getNumberOfMipmaps>("getNumberOfMipmaps"),
    fn<&Image::getRenderFormat>("getRenderFormat"),
    st<&Image::setPVRImagesHavePremultipliedAlpha>("setPVRImagesHavePremultipliedAlpha"),
};

constexpr Row texture2D[] = {
    ctor<Texture2D>(),
    fn<&Texture2D::getMaxT>("getMaxT"),
    fn<&Texture2D::getStringForFormat>("getStringForFormat"),
    over<as<bool(Image*)>(&Texture2D::initWithImage), as<bool(Image*, PixelFormat)>(&Texture2D::initWithImage)>(
        "initWithImage", 1),
    fn<&Texture2D::getMaxS>("getMaxS"),
    fn<&Texture2D::releaseGLTexture>("releaseGLTexture"),
    fn<&Texture2D::hasPremultipliedAlpha>("hasPremultipliedAlpha"),
    fn<&Texture2D::getPixelsHigh>("getPixelsHigh"),
    over<as<unsigned() const>(&Texture2D::getBitsPerPixelForFormat),
         as<unsigned(PixelFormat) const>(&Texture2D::getBitsPerPixelForFormat)>("getBitsPerPixelForFormat", 0),
    fn<&Texture2D::getName>("getName"),
    over<as<bool(const std::string&, const FontDefinition&)>(&Texture2D::initWithString),
         with<as<bool(const std::string&, const std::string&, float, const Size&, TextHAlignment, TextVAlignment)>(
                  &Texture2D::initWithString),
              none, TextHAlignment::CENTER, TextVAlignment::TOP>>("initWithString", 3),
    fn<&Texture2D::setMaxT>("setMaxT"),
    fn<&Texture2D::drawInRect>("drawInRect"),
    fn<&Texture2D::getContentSize>("getContentSize"),
    fn<&Texture2D::setAliasTexParameters>("setAliasTexParameters"),
    fn<&Texture2D::setAntiAliasTexParameters>("setAntiAliasTexParameters"),
    fn<&Texture2D::generateMipmap>("generateMipmap"),
    fn<&Texture2D::getDescription>("getDescription"),
    fn<&Texture2D::getPixelFormat>("getPixelFormat"),
    fn<&Texture2D::setGLProgram>("setGLProgram"),
    fn<&Texture2D::getContentSizeInPixels>("getContentSizeInPixels"),
    fn<&Texture2D::getPixelsWide>("getPixelsWide"),
    fn<&Texture2D::drawAtPoint>("drawAtPoint"),
    fn<&Texture2D::getGLProgram>("getGLProgram"),
    fn<&Texture2D::hasMipmaps>("hasMipmaps"),
    fn<&Texture2D::setMaxS>("setMaxS"),
    st<&Texture2D::setDefaultAlphaPixelFormat>("setDefaultAlphaPixelFormat"),
    st<&Texture2D::getDefaultAlphaPixelFormat>("getDefaultAlphaPixelFormat"),
};

constexpr Row textureCache[] = {
    ctor<TextureCache>(),
    fn<&TextureCache::reloadTexture>("reloadTexture"),
    fn<&TextureCache::unbindAllImageAsync>("unbindAllImageAsync"),
    fn<&TextureCache::removeTextureForKey>("removeTextureForKey"),
    fn<&TextureCache::removeAllTextures>("removeAllTextures"),
    fn<&TextureCache::getDescription>("getDescription"),
    fn<&TextureCache::getCachedTextureInfo>("getCachedTextureInfo"),
    over<as<Texture2D*(Image*, const std::string&)>(&TextureCache::addImage),
         as<Texture2D*(const std::string&)>(&TextureCache::addImage)>("addImage", 1),
    fn<&TextureCache::unbindImageAsync>("unbindImageAsync"),
    fn<&TextureCache::getTextureForKey>("getTextureForKey"),
    fn<&TextureCache::removeUnusedTextures>("removeUnusedTextures"),
    fn<&TextureCache::removeTexture>("removeTexture"),
    fn<&TextureCache::waitForQuit>("waitForQuit"),
};
constexpr Row textureCacheForScripts[] = {
    own<[](TextureCache& self, const std::string& path, Handler loaded) {
      self.addImageAsync(path, [loaded](Texture2D* texture) { loaded(texture); });
    }>("addImageAsync", wrongCount[7], 2),
};

// ---- Programs ----

constexpr Row glProgram[] = {
    ctor<GLProgram>(),
    fn<&GLProgram::getFragmentShaderLog>("getFragmentShaderLog"),
    fn<&GLProgram::initWithByteArrays>("initWithByteArrays"),
    fn<&GLProgram::initWithFilenames>("initWithFilenames"),
    fn<&GLProgram::use>("use"),
    fn<&GLProgram::getVertexShaderLog>("getVertexShaderLog"),
    over<as<void(const Mat4&)>(&GLProgram::setUniformsForBuiltins), as<void()>(&GLProgram::setUniformsForBuiltins)>(
        "setUniformsForBuiltins", 0),
    fn<&GLProgram::updateUniforms>("updateUniforms"),
    fn<&GLProgram::setUniformLocationWith1i>("setUniformLocationI32").says("cc.GLProgram:setUniformLocationWith1i"),
    fn<&GLProgram::reset>("reset"),
    fn<&GLProgram::bindAttribLocation>("bindAttribLocation"),
    fn<&GLProgram::getAttribLocation>("getAttribLocation"),
    fn<&GLProgram::link>("link"),
    st<&GLProgram::createWithByteArrays>("createWithByteArrays"),
    st<&GLProgram::createWithFilenames>("createWithFilenames"),
};

constexpr Row glProgramCache[] = {
    ctor<GLProgramCache>(),
    fn<&GLProgramCache::addGLProgram>("addGLProgram"),
    fn<&GLProgramCache::getGLProgram>("getGLProgram"),
    fn<&GLProgramCache::reloadDefaultGLPrograms>("reloadDefaultGLPrograms"),
    fn<&GLProgramCache::loadDefaultGLPrograms>("loadDefaultGLPrograms"),
    st<&GLProgramCache::destroyInstance>("destroyInstance"),
    st<&GLProgramCache::getInstance>("getInstance"),
};

// A uniform goes by its location or its name.
constexpr Row glProgramState[] = {
    // By name only: a number is a name, too.
    over<as<void(const std::string&, unsigned)>(&GLProgramState::setUniformTexture),
         as<void(const std::string&, Texture2D*)>(&GLProgramState::setUniformTexture)>("setUniformTexture", 2),
    over<as<void(int, const Mat4&)>(&GLProgramState::setUniformMat4),
         as<void(const std::string&, const Mat4&)>(&GLProgramState::setUniformMat4)>("setUniformMat4", 2),
    fn<&GLProgramState::applyUniforms>("applyUniforms"),
    fn<&GLProgramState::applyGLProgram>("applyGLProgram"),
    fn<&GLProgramState::getUniformCount>("getUniformCount"),
    fn<&GLProgramState::applyAttributes, true>("applyAttributes"),
    over<as<void(int, float)>(&GLProgramState::setUniformFloat),
         as<void(const std::string&, float)>(&GLProgramState::setUniformFloat)>("setUniformFloat", 2),
    over<as<void(int, const Vec3&)>(&GLProgramState::setUniformVec3),
         as<void(const std::string&, const Vec3&)>(&GLProgramState::setUniformVec3)>("setUniformVec3", 2),
    over<as<void(int, int)>(&GLProgramState::setUniformInt),
         as<void(const std::string&, int)>(&GLProgramState::setUniformInt)>("setUniformInt", 2),
    fn<&GLProgramState::getVertexAttribCount>("getVertexAttribCount"),
    over<as<void(int, const Vec4&)>(&GLProgramState::setUniformVec4),
         as<void(const std::string&, const Vec4&)>(&GLProgramState::setUniformVec4)>("setUniformVec4", 2),
    fn<&GLProgramState::setGLProgram>("setGLProgram"),
    over<as<void(int, const Vec2&)>(&GLProgramState::setUniformVec2),
         as<void(const std::string&, const Vec2&)>(&GLProgramState::setUniformVec2)>("setUniformVec2", 2),
    fn<&GLProgramState::getVertexAttribsFlags>("getVertexAttribsFlags"),
    fn<&GLProgramState::apply>("apply"),
    fn<&GLProgramState::getGLProgram>("getGLProgram"),
    st<&GLProgramState::create>("create"),
    st<&GLProgramState::getOrCreateWithGLProgramName>("getOrCreateWithGLProgramName"),
    st<&GLProgramState::getOrCreateWithGLProgram>("getOrCreateWithGLProgram"),
};

}  // namespace

void bindRenderer(lua_State* L) {
  bindClass<Image>(L, "cc.Image", "cc.Ref", image);
  bindClass<Texture2D>(L, "cc.Texture2D", "cc.Ref", texture2D);
  bindClass<TextureCache>(L, "cc.TextureCache", "cc.Ref", textureCache);
  addRows(L, typeOf<TextureCache>, textureCacheForScripts);
  bindClass<GLProgram>(L, "cc.GLProgram", "cc.Ref", glProgram);
  bindClass<GLProgramCache>(L, "cc.GLProgramCache", "cc.Ref", glProgramCache);
  bindClass<GLProgramState>(L, "cc.GLProgramState", "cc.Ref", glProgramState);
}

}  // namespace engine::script
