#include "engine/debug/consoleCommands.h"

#include <cmath>
#include <cstdint>
#include <sstream>
#include <string>
#include <vector>

#include "engine/debug/Console.h"
#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/utils.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/platform/GLView.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/Scene.h"

namespace engine {

namespace {

using namespace std::string_literals;
using StringUtils::format;

constexpr const char* prompt = "> ";  // long answers begin with one of their own

// What a command works with: the console, who asked, and what stood behind the command's name.
struct Call {
  Console& console;
  int client;
  const std::string& arguments;
  Director& director;

  void answer(const std::string& text) const { console.send(client, text); }
};

// ---- About the engine ----

void help(const Call& call) {
  call.answer("\nAvailable commands:\n\0"s);
  for (auto& [name, command] : call.console.getCommands()) {
    std::string tabs = name.size() < 24 ? std::string(3 - name.size() / 8, '\t') : "";
    call.answer("\t" + name + tabs + command.help + "\n");
  }
}

void version(const Call& call) { call.answer(engineVersion() + "\n"s); }
void config(const Call& call) { call.answer(prompt + Configuration::getInstance()->getInfo()); }
void leave(const Call& call) { call.console.disconnect(call.client); }

void debugMessages(const Call& call) {
  if (call.arguments == "on" || call.arguments == "off")
    call.console.setForwardingLog(call.arguments == "on");
  else
    call.answer(format("Debug message is: %s\n", call.console.isForwardingLog() ? "on" : "off"));
}

// ---- The director ----

void director(const Call& call) {
  if (call.arguments == "help" || call.arguments == "-h")
    call.answer(
        "available director directives:\n"
        "\tpause, pause all scheduled timers, the draw rate will be 4 FPS to reduce CPU consumption\n"
        "\tend, exit this app.\n"
        "\tresume, resume all scheduled timers\n"
        "\tstop, Stops the animation. Nothing will be drawn.\n"
        "\tstart, Restart the animation again, Call this function only if [director stop] was called earlier\n");
  if (call.arguments == "pause") call.director.pause();
  if (call.arguments == "resume") call.director.resume();
  if (call.arguments == "stop") call.director.stopAnimation();
  if (call.arguments == "start") call.director.startAnimation();
  if (call.arguments == "end") call.director.end();
}

void statistics(const Call& call) {
  if (call.arguments == "on" || call.arguments == "off")
    call.director.setDisplayStats(call.arguments == "on");
  else
    call.answer(format("FPS is: %s\n", call.director.isDisplayStats() ? "on" : "off"));
}

void projection(const Call& call) {
  constexpr const char* names[] = {"2d", "3d", "custom"};
  if (call.arguments.empty())
    call.answer(format("Current projection: %s\n", names[int(call.director.getProjection())]));
  else if (call.arguments == "2d" || call.arguments == "3d")
    call.director.setProjection(call.arguments == "2d" ? Director::Projection::_2D : Director::Projection::_3D);
  else
    call.answer(format("Unsupported argument: '%s'. Supported arguments: '2d' or '3d'\n", call.arguments.c_str()));
}

void resolution(const Call& call) {
  GLView* view = call.director.getOpenGLView();
  if (!view) return call.answer("There is no GL view.\n");
  if (call.arguments.empty()) {
    Size points = call.director.getWinSize(), pixels = call.director.getWinSizeInPixels();
    Size design = view->getDesignResolutionSize();
    Rect visible = view->getVisibleRect();
    return call.answer(
        format("Window Size:\n\t%d x %d (points)\n\t%d x %d (pixels)\n\t%d x %d (design resolution)\n"
               "Resolution Policy: %d\nVisible Rect:\n\torigin: %d x %d\n\tsize: %d x %d\n",
               toInt(points.width), toInt(points.height), toInt(pixels.width), toInt(pixels.height),
               toInt(design.width), toInt(design.height), int(view->getResolutionPolicy()), toInt(visible.origin.x),
               toInt(visible.origin.y), toInt(visible.size.width), toInt(visible.size.height)));
  }
  std::istringstream numbers(call.arguments);
  int width, height, policy;
  if (numbers >> width >> height >> policy)
    view->setDesignResolutionSize(float(width), float(height), ResolutionPolicy(policy));
  else
    call.answer("resolution: invalid arguments.\n");
}

int answerTree(const Call& call, const Node* node, std::size_t depth) {
  call.answer(std::string(depth, '-') + " " + node->getDescription() + "\n");
  int count = 1;
  for (Node* child : node->getChildren()) count += answerTree(call, child, depth + 1);
  return count;
}

void sceneGraph(const Call& call) {
  call.answer(prompt + "\n"s);
  const Scene* scene = call.director.getRunningScene();
  call.answer(format("Total Nodes: %d\n", scene ? answerTree(call, scene, 0) : 0));
}

// ---- Caches ----

// Both kinds print what they hold, or empty themselves.
template <void (*Flush)(const Call&), void (*Print)(const Call&)>
void cache(const Call& call) {
  if (call.arguments == "flush") return Flush(call);
  if (!call.arguments.empty())
    return call.answer(
        format("Unsupported argument: '%s'. Supported arguments: 'flush' or nothing", call.arguments.c_str()));
  call.answer(prompt);
  Print(call);
}

void flushFiles(const Call&) { FileUtils::getInstance()->purgeCachedEntries(); }
void printFiles(const Call& call) {
  auto* files = FileUtils::getInstance();
  std::string text = "\nSearch Paths:\n";
  for (auto& path : files->getSearchPaths()) text += path + "\n";
  text += "\nResolution Order:\n";
  for (auto& order : files->getSearchResolutionsOrder()) text += order + "\n";
  text += "\nWriteble Path:\n" + files->getWritablePath() + "\n\nFull Path Cache:\n";
  for (auto& [name, path] : files->getFullPathCache()) text += name + " -> " + path + "\n";
  call.answer(text);
}

void flushTextures(const Call& call) { call.director.getTextureCache()->removeAllTextures(); }
void printTextures(const Call& call) { call.answer(call.director.getTextureCache()->getCachedTextureInfo()); }

// ---- Touches ----

bool readFloat(const std::string& text, float* number) {
  std::istringstream stream(text);
  return stream >> std::noskipws >> *number && stream.peek() == std::istringstream::traits_type::eof();
}

void touch(const Call& call) {
  if (call.arguments == "help" || call.arguments == "-h")
    return call.answer(
        "available touch directives:\n"
        "\ttap x y: simulate touch tap at (x,y)\n"
        "\tswipe x1 y1 x2 y2: simulate touch swipe from (x1,y1) to (x2,y2).\n");
  std::vector<std::string> words;
  std::istringstream stream(call.arguments);
  for (std::string word; std::getline(stream, word, ' ');) words.push_back(word);
  if (words.empty() || (words[0] != "tap" && words[0] != "swipe")) return;

  const std::size_t count = words[0] == "tap" ? 2 : 4;
  float numbers[4];
  bool valid = words.size() == count + 1;
  for (std::size_t i = 0; valid && i < count; ++i) valid = readFloat(words[i + 1], &numbers[i]);
  if (!valid) return call.answer("touch: invalid arguments.\n");
  RefPtr<GLView> view = call.director.getOpenGLView();
  if (!view) return;

  static std::intptr_t lastFinger = -1;  // the mouse; real fingers have none below
  const std::intptr_t finger = --lastFinger;
  auto [x, y, endX, endY] = numbers;
  view->handleTouchesBegin(1, &finger, &x, &y);
  if (count == 4) {
    // One move for each whole point of the longer side, up to the end.
    const float length = std::min(std::max(std::abs(endX - x), std::abs(endY - y)), 10000.f);
    for (float way = 1; way < length; ++way) {
      float nowX = x + (endX - x) * way / length, nowY = y + (endY - y) * way / length;
      view->handleTouchesMove(1, &finger, &nowX, &nowY);
    }
    x = endX;
    y = endY;
  }
  view->handleTouchesEnd(1, &finger, &x, &y);
}

// ---- All of them ----

struct Row {
  const char *name, *help;
  void (*run)(const Call&);
};
constexpr Row rows[] = {
    {"config", "Print the Configuration object", config},
    {"debugmsg", "Whether or not to forward the debug messages on the console. Args: [on | off]", debugMessages},
    {"director", "director commands, type -h or [director help] to list supported directives", director},
    {"exit", "Close connection to the console", leave},
    {"fileutils", "Flush or print the FileUtils info. Args: [flush | ] ", cache<flushFiles, printFiles>},
    {"fps", "Turn on / off the FPS. Args: [on | off] ", statistics},
    {"help", "Print this message", help},
    {"projection", "Change or print the current projection. Args: [2d | 3d]", projection},
    {"resolution", "Change or print the window resolution. Args: [width height resolution_policy | ]", resolution},
    {"scenegraph", "Print the scene graph", sceneGraph},
    {"texture", "Flush or print the TextureCache info. Args: [flush | ] ", cache<flushTextures, printTextures>},
    {"touch", "simulate touch event via console, type -h or [touch help] to list supported directives", touch},
    {"upload", "upload file. Args: [filename base64_encoded_data]", nullptr},  // the server's own
    {"version", "print version string ", version},
};

}  // namespace

void addBuiltInCommands(Console& console) {
  for (const Row& row : rows)
    console.addCommand({row.name, row.help, [&console, run = row.run](int client, const std::string& arguments) {
                          if (run && Director::hasInstance())
                            run({console, client, arguments, *Director::getInstance()});
                        }});
}

}  // namespace engine
