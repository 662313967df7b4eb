// The classes and functions of engine/debug.
#include <chrono>
#include <thread>

#include "engine/debug/Console.h"
#include "engine/debug/capture.h"
#include "engine/debug/nodeSearch.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

constexpr Row console[] = {
    fn<&Console::listenOnTCP>("listenOnTCP"),
    fn<&Console::listenOnFileDescriptor>("listenOnFileDescriptor"),
    fn<&Console::stop>("stop"),
    fn<&Console::log>("log"),
};
constexpr Row consoleForScripts[] = {
    own<[](Console& self, ValueMap command, Handler callback) {
      self.addCommand({command["name"].asString(), command["help"].asString(),
                       [callback](int client, const std::string& arguments) { callback(client, arguments); }});
    }>("addCommand", wrongCount::ofStaticForms, 2)
        .takes("({name, help}, function(client: integer, arguments: string))"),
    own<&Console::send>("send", wrongCount::ofStaticForms, 2),
    own<[](Console&, int seconds) { std::this_thread::sleep_for(std::chrono::seconds(seconds)); }>(
        "wait", wrongCount::ofStaticForms, 1)
        .takes("(seconds: integer)"),
};

// The functions of cc.utils take any number of arguments.
template <class T>
T argument(const Rest& arguments, int number) {  // or an empty value
  T value{};
  const int index = arguments.first + number - 1;
  return index <= arguments.last && Conv<T>::read(arguments.L, index, value) ? value : T{};
}

void captureScreen(Rest arguments) {
  const auto captured = argument<Handler>(arguments, 1);
  engine::utils::captureScreen([captured](bool saved, const std::string& path) { captured(saved, path); },
                               argument<std::string>(arguments, 2));
}
std::vector<Node*> findChildren(Rest arguments) {
  const Node* node = argument<Node*>(arguments, 1);
  return node ? engine::utils::findChildren(*node, argument<std::string>(arguments, 2)) : std::vector<Node*>();
}
constexpr Row utils[] = {
    own<captureScreen>("captureScreen", "", 0).takes("(function(saved: boolean, path: string), file: string)"),
    own<findChildren>("findChildren", "", 0).takes("(node: cc.Node, name: string)"),
};

}  // namespace

void bindDebug(lua_State* L) {
  bindClass<Console>(L, "cc.Console", "cc.Ref", console);
  addRows(L, typeOf<Console>, consoleForScripts);
  bindTable(L, "cc.utils", utils);
}

}  // namespace engine::script
