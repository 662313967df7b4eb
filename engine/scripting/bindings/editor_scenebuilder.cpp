// The documents of engine/editor/scenebuilder, and the proxy that scripts load them with.
#include "engine/actions/InstantActions.h"
#include "engine/editor/scenebuilder/CCBReader.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/CCBProxy.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

// A list of nodes that goes with a list of names: each keeps its place, as a cc.Node if scripts don't know its class.
struct EveryNode {
  // Raw pointers: the list keeps no node alive, so it has to be pushed while the nodes' owner
  // still holds them.
  std::vector<Node*> nodes;
};
// Lets a bound function return EveryNode like any other result. It must be declared before the
// rows whose functions return one, since they need this conversion.
template <>
struct Conv<EveryNode> {
  // Leaves exactly one value on the Lua stack, the new table. Two nodes a and b become t[1] = a
  // and t[2] = b; an empty list becomes an empty table, not nil.
  static void push(lua_State* L, const EveryNode& list) {
    lua_createtable(L, int(list.nodes.size()), 0);
    int place = 0;
    for (Node* node : list.nodes) {
      Conv<Node*>::push(L, node);
      // The node just pushed is on top, so the table is at -2, and lua_rawseti pops the node
      // again. The place is raised before use, which starts the table at 1 as Lua lists do, and it
      // is raised for each node whatever was pushed, so that index i still belongs to name i in
      // the matching list of names.
      lua_rawseti(L, -2, ++place);
    }
  }
};

namespace {

using scenebuilder::CCBReader;
using Manager = scenebuilder::CCBAnimationManager;

// Wraps a getter, given as a member pointer at compile time, in a plain function that a row can
// bind. One template serves both the manager and the reader, as it needs nothing from the getter's
// result but begin() and end() over node pointers.
template <class Class, auto Get>
EveryNode everyNode(Class& self) {
  // The const reference works for either kind of getter: it avoids a copy if the getter returns a
  // reference, and keeps a temporary alive to the end of the function if it returns by value.
  const auto& nodes = (self.*Get)();
  // The outer braces fill EveryNode, the inner ones build its vector from the two iterators. Only
  // pointers are copied, in the container's order.
  return {{nodes.begin(), nodes.end()}};
}

// Lists of nodes go out through everyNode while their names use the plain getter, so scripts can
// pair the two by index. A new getter that returns nodes beside a list of names should be bound
// the same way.
constexpr Row animationManager[] = {
    // ---- The document ----
    fn<&Manager::getAutoPlaySequenceId>("getAutoPlaySequenceId"),
    fn<&Manager::setAutoPlaySequenceId>("setAutoPlaySequenceId"),
    fn<&Manager::getRootNode>("getRootNode"),
    fn<&Manager::setRootNode>("setRootNode"),
    fn<&Manager::getRootContainerSize>("getRootContainerSize"),
    fn<&Manager::setRootContainerSize>("setRootContainerSize"),
    fn<&Manager::getContainerSize>("getContainerSize"),
    fn<&Manager::getDocumentControllerName>("getDocumentControllerName"),
    fn<&Manager::setDocumentControllerName>("setDocumentControllerName"),

    // ---- Outlets and callbacks ----
    fn<&Manager::addDocumentOutletName>("addDocumentOutletName"),
    fn<needs<&Manager::addDocumentOutletNode>>("addDocumentOutletNode"),
    fn<&Manager::getDocumentOutletNames>("getDocumentOutletNames"),
    fn<everyNode<Manager, &Manager::getDocumentOutletNodes>>("getDocumentOutletNodes"),
    fn<&Manager::addDocumentCallbackName>("addDocumentCallbackName"),
    fn<needs<&Manager::addDocumentCallbackNode>>("addDocumentCallbackNode"),
    fn<&Manager::addDocumentCallbackControlEvents>("addDocumentCallbackControlEvents"),
    fn<&Manager::getDocumentCallbackNames>("getDocumentCallbackNames"),
    fn<everyNode<Manager, &Manager::getDocumentCallbackNodes>>("getDocumentCallbackNodes"),
    fn<&Manager::getDocumentCallbackControlEvents>("getDocumentCallbackControlEvents"),
    fn<&Manager::getKeyframeCallbacks>("getKeyframeCallbacks"),
    own<[](Manager& self, Lax<CallFunc*> action, Lax<std::string> text) {
      // The lambda exists to take both arguments as Lax, which the member's own signature does not
      // offer; they turn into the plain types in this call.
      self.setCallFuncForLuaCallbackNamed(action, text);
    }>("setCallFuncForLuaCallbackNamed", 2),

    // ---- Base values ----
    fn<&Manager::setBaseValue>("setBaseValue"),
    fn<&Manager::setObject>("setObject"),
    fn<&Manager::getBaseValue>("getBaseValue"),
    fn<&Manager::getObject>("getObject"),
    fn<needs<&Manager::moveAnimationsFromNode>>("moveAnimationsFromNode"),

    // ---- Sequences ----
    fn<&Manager::getSequenceId>("getSequenceId"),
    fn<&Manager::getSequenceDuration>("getSequenceDuration"),
    fn<&Manager::getRunningSequenceName>("getRunningSequenceName"),
    fn<&Manager::getLastCompletedSequenceName>("getLastCompletedSequenceName"),
    fn<&Manager::runAnimationsForSequenceIdTweenDuration>("runAnimationsForSequenceIdTweenDuration"),
    fn<&Manager::runAnimationsForSequenceNamedTweenDuration>("runAnimationsForSequenceNamedTweenDuration"),
    fn<&Manager::runAnimationsForSequenceNamed>("runAnimationsForSequenceNamed"),
    fn<&Manager::debug>("debug"),
};

using File = const std::string&;
using Owner = Lax<OrNil<Ref>>;

// load has two forms. The first fills a missing owner with none, so load("a.ccbi") and
// load("a.ccbi", owner) both reach the member without a size, while load("a.ccbi", owner, size)
// reaches the one that takes it. The two can't be folded into one default, because leaving out the
// size selects another C++ overload.
constexpr Row reader[] = {
    own<with<[](CCBReader& self, File file, Owner owner) { return self.readNodeGraphFromFile(file, owner.value); },
             none>,
        [](CCBReader& self, File file, Owner owner, const Size& parentSize) {
          // owner is a wrapper that can stand for nil, so the pointer has to be taken out with
          // .value.
          return self.readNodeGraphFromFile(file, owner.value, parentSize);
        }>("load", 1)
        .takes("(file: string, [owner: cc.Ref], [parentSize: Size]) → cc.Node"),

    // ---- Settings ----
    fn<&CCBReader::getAnimationManager>("getAnimationManager"),
    fn<needs<&CCBReader::setAnimationManager>>("setAnimationManager"),
    fn<&CCBReader::getCCBRootPath>("getCCBRootPath"),
    fn<&CCBReader::setCCBRootPath>("setCCBRootPath"),
    fn<&CCBReader::getOwner>("getOwner"),
    fn<&CCBReader::isScriptControlled>("isScriptControlled"),
    st<&CCBReader::getResolutionScale>("getResolutionScale"),
    st<&CCBReader::setResolutionScale>("setResolutionScale"),

    // ---- Outlets and callbacks ----
    fn<&CCBReader::addOwnerOutletName>("addOwnerOutletName"),
    fn<&CCBReader::addOwnerOutletNode>("addOwnerOutletNode"),
    fn<&CCBReader::addOwnerCallbackName>("addOwnerCallbackName"),
    fn<needs<&CCBReader::addOwnerCallbackNode>>("addOwnerCallbackNode"),
    fn<&CCBReader::addOwnerCallbackControlEvents>("addOwnerCallbackControlEvents"),
    fn<&CCBReader::addDocumentCallbackName>("addDocumentCallbackName"),
    fn<needs<&CCBReader::addDocumentCallbackNode>>("addDocumentCallbackNode"),
    fn<&CCBReader::addDocumentCallbackControlEvents>("addDocumentCallbackControlEvents"),
    fn<&CCBReader::getOwnerOutletNames>("getOwnerOutletNames"),
    fn<everyNode<CCBReader, &CCBReader::getOwnerOutletNodes>>("getOwnerOutletNodes"),
    fn<&CCBReader::getOwnerCallbackNames>("getOwnerCallbackNames"),
    fn<everyNode<CCBReader, &CCBReader::getOwnerCallbackNodes>>("getOwnerCallbackNodes"),
    fn<&CCBReader::getOwnerCallbackControlEvents>("getOwnerCallbackControlEvents"),
    fn<everyNode<CCBReader, &CCBReader::getNodesWithAnimationManagers>>("getNodesWithAnimationManagers"),
    fn<&CCBReader::getAnimationManagersForNodes>("getAnimationManagersForNodes"),
};

// The placeholders are the function's name, the count given and the count expected; a new text
// must keep their order and types. The row for create spells out its own text with one space where
// this has two, so sharing this one would change the message scripts see.
constexpr const char* ofProxy = "%s function of CCBProxy  has wrong number of arguments: %d, was expecting %d\n";

// Binding this instead of the member gives Lax arguments, and lets the row supply true when
// asOwner is left out: two arguments behave as (file, reader, true).
Node* readFile(CCBProxy& self, Lax<std::string> file, Lax<CCBReader*> reader, Lax<bool> asOwner) {
  return self.readCCBFromFile(file, reader, asOwner);
}
// The row supplies 1 for events, so setCallback(node, f) is the same as setCallback(node, f, 1).
// Other values are sums of ControlEventBits.
void setCallback(CCBProxy& self, Lax<Node*> node, Handler handler, Lax<int> events) {
  self.setCallback(node, handler, events);
}

// The number in a row is the count its error message reports as expected, and it leaves out
// arguments that have a default: readCCBFromFile says 2 though it takes a third, and so does
// setCallback.
constexpr Row proxy[] = {
    own<&CCBProxy::create>("create", "%s function of CCBProxy has wrong number of arguments: %d, was expecting %d\n",
                           0),
    own<&CCBProxy::createCCBReader>("createCCBReader", ofProxy, 0),
    own<with<readFile, true>>("readCCBFromFile", ofProxy, 2).says("cc.CCBReader:readCCBFromFile"),
    own<[](CCBProxy& self, Lax<Node*> node) { return self.getNodeTypeName(node); }>("getNodeTypeName",
                                                                                    wrongCount::indented, 1),
    own<with<setCallback, 1>>("setCallback", wrongCount::indented, 2)
        .takes(
            "(node: cc.Node, function(tag, item) or function(control, events), [events: sum of ControlEventBits = 1])"),
};

}  // namespace

// Each class is tied to its parent by name only. cc.Ref and cc.Layer are not bound by this
// function.
void bindEditorSceneBuilder(lua_State* L) {
  bindClass<Manager>(L, "cc.CCBAnimationManager", "cc.Ref", animationManager, "scenebuilder_");
  bindClass<CCBReader>(L, "cc.CCBReader", "cc.Ref", reader, "scenebuilder_");
  bindClass<CCBProxy>(L, "cc.CCBProxy", "cc.Layer", proxy, "scenebuilder_");
}

}  // namespace engine::script
