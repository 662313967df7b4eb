// Files, settings, view, textures, programs, console and the free functions, as scripts use them.
#include "engine/debug/Console.h"
#include "engine/director/Director.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/ScriptTest.h"

using namespace engine;

class ScriptServices : public ScriptTest {};

TEST_F(ScriptServices, FilesAreWrittenReadAndRemoved) {
  // Lua evaluates the returned list from left to right, so removeFile has run before isFileExist
  // asks. The list inside the map has to survive the way through the file as well.
  EXPECT_EQ("true 3 x true false", run(R"(
    local files = cc.FileUtils:getInstance()
    local path = files:getWritablePath() .. 'saved.plist'
    local written = files:writeToFile({score = 3, names = {'x', 'y'}}, path)
    local read = files:getValueMapFromFile(path)
    return written, read.score, read.names[1], files:removeFile(path), files:isFileExist(path))"));
  // The second argument is the length of the data. Three characters are no complete plist, so the
  // map comes back empty, and a length far beyond the text must still give 5.
  EXPECT_EQ("nil 5", run(R"(
    local files = cc.FileUtils:getInstance()
    local text = '<plist version="1.0"><dict><key>a</key><integer>5</integer></dict></plist>'
    return files:getValueMapFromData(text, 3).a, files:getValueMapFromData(text, 1000000).a)"));
  // A missing file reads as an empty string and raises no error.
  EXPECT_EQ("", run("return cc.FileUtils:getInstance():getStringFromFile('missing.txt')"));
  EXPECT_EQ("test:1: cc.FileUtils:getStringFromFile has wrong number of arguments: 1, was expecting 1\n",
            error("cc.FileUtils:getInstance():getStringFromFile({})"));
}

TEST_F(ScriptServices, ObjectsWithoutCountAreEmptyOnceTheirClassEndedThem) {
  // The settings stay in a global because the next two scripts need this very handle after its
  // object has ended. An unknown key gives 0, or the default that the call passes.
  EXPECT_EQ("7 0 x", run(R"(
    settings = cc.UserDefault:getInstance()
    settings:setIntegerForKey('lives', 7)
    return settings:getIntegerForKey('lives'), settings:getIntegerForKey('none'), settings:getStringForKey('none', 'x'))"));
  // Destroying an instance turns the handles that scripts still hold into null ones. Asking for
  // the instance again makes a new object, whose handle is not null.
  EXPECT_EQ("true false", run(R"(
    local files = cc.FileUtils:getInstance()
    cc.FileUtils:destroyInstance()
    cc.UserDefault:destroyInstance()
    return tolua.isnull(files) and tolua.isnull(settings), tolua.isnull(cc.UserDefault:getInstance()))"));
  // A method called on such a handle ends in a script error that names the method, before any
  // member of the ended object is touched.
  EXPECT_EQ("test:1: invalid 'self' in function 'flush'", error("settings:flush()"));
}

TEST_F(ScriptServices, TheViewTellsItsSizeAndTouches) {
  touchBegan(30, 40);
  // Adding 0.5 before math.floor rounds to the nearest whole number, so a small float error in the
  // touch's place does not matter.
  EXPECT_EQ("480 1 30 24", run(R"(
    local view = cc.Director:getInstance():getOpenGLView()
    local touches = view:getAllTouches()
    return view:getFrameSize().width, #touches, math.floor(touches[1]:getLocation().x + 0.5),
        cc.GLView:getGLContextAttrs().depthBits)"));
  // The attributes have no defaults here: an empty table is refused.
  EXPECT_EQ("test:1: invalid arguments in function 'lua_engine_GLView_setGLContextAttrs'",
            error("cc.GLView:setGLContextAttrs({})"));
  EXPECT_EQ("true en",
            run("local app = cc.Application:getInstance() return app:isIOS64bit(), app:getCurrentLanguageCode()"));
}

TEST_F(ScriptServices, TexturesLoadBesideTheGame) {
  // The script only prepares: the text texture gets its width from fontDimensions, the screenshot
  // is asked for, and load waits as a function until the picture exists. A load that fails calls
  // back without a texture, which is noted as 'none' to tell it from a callback that has not come
  // yet.
  run(R"(
    local path = cc.FileUtils:getInstance():getWritablePath() .. 'texture.png'
    local text = cc.Texture2D:new()
    text:initWithString('A', {fontName = 'DejaVu Sans', fontSize = 20, fontDimensions = {width = 32, height = 16}})
    size = text:getContentSize()
    cache = cc.Director:getInstance():getTextureCache()
    function save(texture) loaded = texture end
    cc.utils:captureScreen(function(good, file) saved = good and file == path end, path)
    results = {}
    function load()
      for _, name in ipairs {path, 'missing.png'} do
        cache:addImageAsync(name, function(texture) results[name] = texture and texture:getPixelsWide() or 'none' end)
      end
    end
    function result() return results[path], results['missing.png'] end)");
  // The capture needs a drawn frame. It comes before load, which reads the file that the capture
  // writes.
  frame();
  EXPECT_EQ("true 32", run("load() return saved, size.width"));
  // The parentheses cut result() to its first value, so the loop goes on until the picture has
  // arrived and the missing one is noted, in whichever order. The limit of 2000 frames turns a
  // callback that never comes into a failed check below instead of an endless test.
  for (int i = 0; i < 2000 && run("return (result()) and results['missing.png']") != "none"; ++i) frame(0.001);
  // The picture is as wide as the view's frame, 480.
  EXPECT_EQ("480 none", run("return result()"));
}

TEST_F(ScriptServices, ProgramsAndTheirStatesTakeValuesByNameAndPlace) {
  // The nonsense shader gives nil instead of a program. The good one has two uniforms, tint and
  // mask, and tint is set both by its name and by the location 0. Once the program is in the cache
  // as 'mine', a state can be had by that name and counts the same two uniforms.
  EXPECT_EQ("nil 2 2 cc.GLProgram", run(R"(
    local vertex = 'attribute vec4 a_position; void main() { gl_Position = a_position; }'
    local fragment = 'uniform vec3 tint; uniform sampler2D mask; void main() { gl_FragColor = vec4(tint, 1) * texture2D(mask, tint.xy); }'
    local broken = cc.GLProgram:createWithByteArrays(vertex, 'nonsense')
    local program = cc.GLProgram:createWithByteArrays(vertex, fragment)
    local state = cc.GLProgramState:create(program)
    state:setUniformVec3('tint', {x = 1, y = 0, z = 0})
    state:setUniformVec3(0, {x = 1, y = 0, z = 0})
    state:setUniformTexture('mask', cc.Texture2D:new())
    state:apply(cc.Node:create():getNodeToWorldTransform())
    cc.GLProgramCache:getInstance():addGLProgram(program, 'mine')
    return broken, state:getUniformCount(), cc.GLProgramState:getOrCreateWithGLProgramName('mine'):getUniformCount(),
        tolua.type(cc.GLProgramCache:getInstance():getGLProgram('mine')))"));
  // The value is missing, so one argument stands against two. The message names
  // setUniformLocationWith1i although the script called setUniformLocationI32.
  EXPECT_EQ("test:1: cc.GLProgram:setUniformLocationWith1i has wrong number of arguments: 1, was expecting 2 \n",
            error("cc.GLProgram:new():setUniformLocationI32(1)"));
}

TEST_F(ScriptServices, AConsoleCommandCallsAScript) {
  run(R"(
    console = cc.Director:getInstance():getConsole()
    console:addCommand({name = 'first'}, function(client, arguments) ran = client .. arguments end)
    console:wait('soon'))");
  const auto& commands = director->getConsole()->getCommands();
  // This has to be an ASSERT, since at() below throws when the command is not there.
  ASSERT_TRUE(commands.contains("first"));
  // The callback is called directly, with no client connected: the number 3 and the text are
  // joined by the script to "3 now".
  commands.at("first").callback(3, " now");
  EXPECT_EQ("3 now", run("return ran"));
}

TEST_F(ScriptServices, NodesAreFoundByPattern) {
  // Without a pattern, or without any argument, the answer is still a table, an empty one, so a
  // script can take its length.
  EXPECT_EQ("2 0 0", run(R"(
    for _, name in ipairs {'ball1', 'wall', 'ball2'} do
      local node = cc.Node:create() node:setName(name) scene:addChild(node)
    end
    return #cc.utils:findChildren(scene, 'ball[0-9]'), #cc.utils:findChildren(scene), #cc.utils:findChildren())"));
}

TEST_F(ScriptServices, SpritesOfABatchComeWithAReference) {
  // The count is first taken after addChild, so the batch's own reference is already in it.
  // getDescendants then adds one to the sprite, which the script has to release to get back to the
  // difference 0.
  EXPECT_EQ("1 1 0", run(R"(
    local texture = cc.Texture2D:new()
    local batch = cc.SpriteBatchNode:createWithTexture(texture)
    local sprite = cc.Sprite:createWithTexture(texture)
    batch:addChild(sprite)
    local before = sprite:getReferenceCount()
    local found = batch:getDescendants()
    local between = sprite:getReferenceCount()
    found[1]:release()
    return #found, between - before, sprite:getReferenceCount() - before)"));
}

TEST_F(ScriptServices, MatricesAndVectorsAreCalculatedInTables) {
  // Wrong or missing arguments give no results at all, which select('#', ...) shows as 0; the
  // extra parentheses around vec3_cross({}) turn that into one nil. A trailing table takes the
  // result. With w = 1 the vector is a point and moves, 1 + 5 = 6; with w = 0 it is a direction
  // and stays 1.
  const std::pair<const char*, const char*> cases[] = {
      {"local v = vec3_cross({x = 1, y = 0, z = 0}, {x = 0, y = 1, z = 0}) return v.x, v.y, v.z", "0 0 1"},
      {"return vec3_cross({x = 1, y = 0, z = 0}, {x = 0, y = 1, z = 0}, {}).z, (vec3_cross({}))", "1 nil"},
      {"return mat4_getInversed(moved)[13], select('#', mat4_getInversed({1, 2, 3}))", "-5 0"},
      {"return mat4_transformVector(moved, 1, 0, 0, 1, {}).x, mat4_transformVector(moved, {x = 1, w = 0}, {}).x",
       "6 1"},
      {"local s, r, t = mat4_decompose(moved, {}, {}, {}) return s.x, r.w, t.x", "1 1 5"},
      {"return select('#', mat4_transformVector()), select('#', mat4_decompose(moved, {}, {}))", "0 0"},
  };
  // Columns come one after another, so the shift of 5 along x is element 13 counted from 1, and
  // its inverse has -5 there.
  run("moved = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 5, 0, 0, 1}");
  for (auto& [code, result] : cases) EXPECT_EQ(result, run(code)) << code;
}
