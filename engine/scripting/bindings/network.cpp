// The classes of engine/network: requests, web sockets, and the two updaters.
#include "engine/legacy/__String.h"
#include "engine/network/update/AssetsManager.h"
#include "engine/network/update/EventListenerAssetsManagerEx.h"
#include "engine/scripting/bindings/arrays.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/LuaMinXmlHttpRequest.h"
#include "engine/scripting/host/LuaWebSocket.h"
#include "engine/scripting/host/Payload.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/host/socketModules.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

using namespace extension;

namespace {

// ---- Requests ----

using Request = LuaMinXmlHttpRequest;
using Text = Lax<std::string>;

// The adjacent literals join at compile time, so name has to be a string literal itself, not a
// variable. WRONG_COUNT("open") begins with 'open' function of XMLHttpRequest. The two %d stay in
// the text as places for the count that was given and the count that was expected, in that order,
// so a changed wording must keep both.
#define WRONG_COUNT(name) "'" name "' function of XMLHttpRequest wrong number of arguments: %d, was expecting %d\n"

// Sends a body when exactly one argument is given. Rest holds the stack positions of the
// arguments, first and last included: with a range starting at 2, one argument gives 2 and 2, none
// gives 2 and 1, and two give 2 and 3. In the last two cases nothing is read and the body goes out
// as it was constructed.
void send(Request& self, Rest arguments) {
  Text body;
  if (arguments.first == arguments.last) Conv<Text>::read(arguments.L, arguments.first, body);
  self.send(body);
}
// Acts when the range is empty, that is when first lies above last. With an argument the call does
// nothing and raises no error.
void abortRequest(Request& self, Rest arguments) {
  if (arguments.first > arguments.last) self.abort();
}
// Gives the response in the shape that responseType asks for. ARRAY_BUFFER sets asList, so the
// bytes go over as a list; JSON is handed over as text like the remaining types, and decoding it
// is left to the script.
std::optional<Payload> getResponse(Request& self) {
  const bool asList = self.responseType == Request::ResponseType::ARRAY_BUFFER;
  const bool waits = asList || self.responseType == Request::ResponseType::JSON;
  // Half a JSON text or half a buffer is of no use, so these two types have no value before DONE.
  // The other types skip this test and show the text the request holds at that moment.
  if (waits && self.getReadyState() != Request::ReadyState::DONE) return std::nullopt;
  return Payload{self.getResponseText(), asList};
}

// The number at the end of a row is the count of arguments after the object itself. The function
// for open ends in Rest, so arguments after the url are accepted and not used. The functions send
// and abort take Rest too and judge the count in their own code.
constexpr Row request[] = {
    quiet<construct<Request>>("new").says("XMLHttpRequest"),
    own<[](Request& self, Text method, Text url, Rest) { self.open(method, url); }>("open", WRONG_COUNT("open"), 2)
        .takes("(method: string, url: string)"),
    own<[](Request& self, Text name, Text value) { self.setRequestHeader(name, value); }>(
        "setRequestHeader", WRONG_COUNT("setRequestHeader"), 2)
        .takes("(name: string, value: string)"),
    own<send>("send", "", 0).takes("([body: string])"),
    own<abortRequest>("abort", "", 0).takes("()"),
    own<&Request::getAllResponseHeaders>("getAllResponseHeaders", WRONG_COUNT("getAllResponseHeaders"), 0),
    own<[](Request& self, Text name) { return self.getResponseHeader(name); }>("getResponseHeader",
                                                                               WRONG_COUNT("getResponseHeader"), 1),
    own<[](Request& self, Handler handler) {
      // The function is filed under the pair of this request and XMLHTTPREQUEST_READY_STATE. The
      // row for unregisterScriptHandler has to use the same pair, or it would not find the entry.
      ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, handler, HandlerType::XMLHTTPREQUEST_READY_STATE);
    }>("registerScriptHandler", WRONG_COUNT("registerScriptHandler"), 1)
        .takes("(function())"),
    own<[](Request& self) {
      ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&self, HandlerType::XMLHTTPREQUEST_READY_STATE);
    }>("unregisterScriptHandler", WRONG_COUNT("unregisterScriptHandler"), 0),
};

// The member pointer is a template argument, so each field gets a plain function of its own and
// nothing has to be captured. V is the type read from the script, which is then converted to the
// type of the field.
template <auto Field, class V>
void store(Request& self, Lax<V> value) {
  self.*Field = value;
}
// Getter and setter are built from the same Field, so a property cannot read one member and write
// another. The setter expects one argument, the new value.
template <auto Field, class V>
constexpr Property setting(const char* name, const char* message) {  // takes whatever is stored
  return {fn<&FieldOf<Field>::get>(name), own<store<Field, V>>(name, message, 1)};
}
// The computed rows name just a getter, while the three setting rows can also be written. The
// property responseText gives the text in whatever state the request is; response goes through
// getResponse and may have no value yet.
constexpr Property requestProperties[] = {
    computed<&Request::getReadyState>("readyState"),
    computed<&Request::getStatus>("status"),
    computed<&Request::getStatusText>("statusText"),
    computed<&Request::getResponseText>("responseText"),
    computed<getResponse>("response"),
    setting<&Request::responseType, Request::ResponseType>("responseType", WRONG_COUNT("setResponseType")),
    setting<&Request::timeout, unsigned>("timeout", WRONG_COUNT("setTimeout")),
    setting<&Request::withCredentials, bool>("withCredentials", WRONG_COUNT("setWithCredentials")),
};

// ---- Web sockets ----

using HandlerKind = LuaWebSocket::HandlerKind;

// All three create functions end here. The socket is passed to its own init as the first argument,
// so it is the object that init reports to. The pointer to protocols is good only during the call,
// because callers pass temporaries. The object made with new leaves as Owned, which carries its
// ownership to the caller.
Owned<LuaWebSocket> openSocket(const std::string& url, const std::vector<std::string>& protocols) {
  auto* socket = new LuaWebSocket;
  socket->init(*socket, url, &protocols);
  return {socket};
}
// Copies the texts into strings of its own, in the order of the list, since openSocket wants a
// vector and not a CCArray.
Owned<LuaWebSocket> openWithArray(std::string url, __Array* protocols) {
  std::vector<std::string> names;
  for (const __String* name : elements<__String>(protocols)) names.push_back(name->getCString());
  return openSocket(url, names);
}

// As told<F>, but nil in place of the socket is no error: nothing happens, and the answer is the one given here.
template <auto F, int... Answer>
constexpr Form formUnlessNil = [] {
  // Starts from the form that told<F> builds and exchanges just its run function, so whatever else
  // the form holds stays as it is for the other told rows.
  Form form = told<F>("").forms[0];
  form.run = [](const Call& call) {
    // Position 1 is the object in a call with a colon. The test is true for a real nil; a call
    // with no arguments at all has no value there, which Lua does not count as nil, so it goes on
    // to the usual form. That form is fetched anew because the lambda captures nothing.
    if (!lua_isnil(call.L, 1)) return told<F>("").forms[0].run(call);
    (lua_pushinteger(call.L, Answer), ...);
    // The count must match what was pushed above: getReadyState has the answer -1 and returns 1,
    // while sendString has no answer, pushes nothing and returns 0.
    return int(sizeof...(Answer));
  };
  return form;
}();
// Replaces the forms of the usual row by the single one that checks for nil. The row stores a
// pointer, which stays good because formUnlessNil is a variable with static lifetime and not a
// local.
template <auto F, int... Answer>
constexpr Row unlessNil(const char* name) {
  Row row = told<F>(name);
  row.forms = {&formUnlessNil<F, Answer...>, 1};
  return row;
}

// Scripts give the function first and the kind second, while setHandler wants them the other way
// round, so the lambda swaps them. Unregistering is setHandler with an empty handler for that
// kind.
constexpr Row webSocket[] = {
    told<[](std::string url) { return openSocket(url, {}); }>("create").takes("(url: string) → cc.WebSocket"),
    told<[](std::string url, std::string protocol) { return openSocket(url, {protocol}); }>("createByAProtocol")
        .takes("(url: string, protocol: string) → cc.WebSocket"),
    told<openWithArray>("createByProtocolArray").takes("(url: string, protocols: CCArray of CCString) → cc.WebSocket"),
    unlessNil<[](LuaWebSocket& self) { return self.getReadyState(); }, -1>("getReadyState"),
    unlessNil<&LuaWebSocket::sendString>("sendString"),
    unlessNil<[](LuaWebSocket& self) { self.close(); }>("close"),
    unlessNil<[](LuaWebSocket& self, Handler handler, HandlerKind kind) { self.setHandler(kind, handler); }>(
        "registerScriptHandler")
        .takes("(function(message: string or list of bytes), kind: LuaWebSocket::HandlerKind)"),
    unlessNil<[](LuaWebSocket& self, HandlerKind kind) { self.setHandler(kind, {}); }>("unregisterScriptHandler"),
};

// ---- The package updater ----

class LuaAssetsManagerDelegateProtocol : public Ref, public AssetsManagerDelegateProtocol {
 public:
  // The three events share tell and differ in their kind and arguments: progress passes the
  // percentage, success nothing, and an error its code.
  void onProgress(int percent) override { tell(HandlerType::ASSETSMANAGER_PROGRESS, percent); }
  void onSuccess() override { tell(HandlerType::ASSETSMANAGER_SUCCESS); }
  void onError(AssetsManager::ErrorCode error) override { tell(HandlerType::ASSETSMANAGER_ERROR, error); }

 private:
  // The delegate itself is the key, so a function is found only if setDelegate registered it under
  // this same object and kind.
  void tell(HandlerType kind, auto... arguments) { ScriptHandlerMgr::getInstance()->call(this, kind, arguments...); }
};

// Takes one function for one kind of event. A script calls it once per kind, and later calls reuse
// the delegate of the first, so the functions registered before stay in force.
void setDelegate(AssetsManager& self, Handler handler, Lax<int> kind) {
  // The cast gives null both when there is no delegate and when the delegate is of another class.
  // In either case a new one is made and takes its place.
  RefPtr delegate = dynamic_cast<LuaAssetsManagerDelegateProtocol*>(self.getDelegate());
  if (!delegate) {
    // A new Ref starts with one reference. adopt takes that one over instead of adding a second,
    // which nobody would release.
    delegate = RefPtr<LuaAssetsManagerDelegateProtocol>::adopt(new LuaAssetsManagerDelegateProtocol);
    // The user object keeps the delegate alive after the local RefPtr lets go at the end of this
    // function. This occupies the user object of the updater, so a script that sets another one
    // there takes that hold away.
    self.setUserObject(delegate);
    self.setDelegate(delegate);
  }
  // The kind from the script is a distance from ASSETSMANAGER_PROGRESS: 0 is progress itself, 1
  // the enumerator after it. The order in HandlerType therefore has to agree with the numbers that
  // scripts use.
  const auto type = HandlerType(unsigned(HandlerType::ASSETSMANAGER_PROGRESS) + unsigned(kind.value));
  ScriptHandlerMgr::getInstance()->registerScriptHandler(delegate, handler, type);
}

constexpr Row assetsManager[] = {
    ctor<AssetsManager, std::string, std::string, std::string>().takes(
        "(packageUrl: string, versionFileUrl: string, storagePath: string) → cc.AssetsManager"),
    st<[](std::string packageUrl, std::string versionFileUrl, std::string storagePath, Any, Any, Any) {
      // The last three arguments are accepted as anything and dropped, and empty callbacks go in
      // their place. Script functions come in through setDelegate instead.
      return AssetsManager::create(packageUrl, versionFileUrl, storagePath, {}, {}, {});
    }>("create")
        .takes("(packageUrl: string, versionFileUrl: string, storagePath: string, nil, nil, nil) → cc.AssetsManager"),
    fn<&AssetsManager::checkUpdate>("checkUpdate"),
    fn<[](AssetsManager& self) { self.update(); }>("update"),
    fn<&AssetsManager::getPackageUrl>("getPackageUrl"),
    fn<&AssetsManager::setPackageUrl>("setPackageUrl"),
    fn<&AssetsManager::getStoragePath>("getStoragePath"),
    fn<&AssetsManager::setStoragePath>("setStoragePath"),
    fn<&AssetsManager::getVersionFileUrl>("getVersionFileUrl"),
    fn<&AssetsManager::setVersionFileUrl>("setVersionFileUrl"),
    fn<&AssetsManager::getVersion>("getVersion"),
    fn<&AssetsManager::deleteVersion>("deleteVersion"),
    fn<&AssetsManager::getConnectionTimeout>("getConnectionTimeout"),
    fn<&AssetsManager::setConnectionTimeout>("setConnectionTimeout"),
    own<setDelegate>("setDelegate", 2)
        .takes("(function(percent or error: AssetsManager::ErrorCode), kind: AssetsManagerEvent)"),
};

// ---- The manifest updater ----

constexpr Row manifest[] = {
    fn<&Manifest::isVersionLoaded>("isVersionLoaded"),     fn<&Manifest::isLoaded>("isLoaded"),
    fn<&Manifest::getPackageUrl>("getPackageUrl"),         fn<&Manifest::getManifestFileUrl>("getManifestFileUrl"),
    fn<&Manifest::getVersionFileUrl>("getVersionFileUrl"), fn<&Manifest::getVersion>("getVersion"),
};

// No row here takes a function. Scripts hear of the progress of an update through
// cc.EventListenerAssetsManagerEx, whose create takes the manager and the function.
constexpr Row assetsManagerEx[] = {
    st<&AssetsManagerEx::create>("create"),
    fn<&AssetsManagerEx::checkUpdate>("checkUpdate"),
    fn<&AssetsManagerEx::update>("update"),
    fn<&AssetsManagerEx::downloadFailedAssets>("downloadFailedAssets"),
    fn<&AssetsManagerEx::getState>("getState"),
    fn<&AssetsManagerEx::getStoragePath>("getStoragePath"),
    fn<&AssetsManagerEx::getLocalManifest>("getLocalManifest"),
    fn<&AssetsManagerEx::getRemoteManifest>("getRemoteManifest"),
};

constexpr Row updateEvent[] = {
    fn<&EventAssetsManagerEx::getEventCode>("getEventCode"),
    fn<&EventAssetsManagerEx::getAssetsManagerEx>("getAssetsManagerEx"),
    fn<&EventAssetsManagerEx::getAssetId>("getAssetId"),
    fn<&EventAssetsManagerEx::getMessage>("getMessage"),
    fn<&EventAssetsManagerEx::getCURLECode>("getCURLECode"),
    fn<&EventAssetsManagerEx::getCURLMCode>("getCURLMCode"),
    fn<&EventAssetsManagerEx::getPercent>("getPercent"),
    fn<&EventAssetsManagerEx::getPercentByFile>("getPercentByFile"),
};

constexpr Row updateListener[] = {
    quiet<[](AssetsManagerEx* manager, Handler handler) {
      // The handler is captured by value because the listener calls it long after create has
      // returned; a reference to the parameter would dangle by then.
      return EventListenerAssetsManagerEx::create(manager, [handler](EventAssetsManagerEx* event) { handler(event); });
    }>("create")
        .says("create")
        .takes("(cc.AssetsManagerEx, function(event: cc.EventAssetsManagerEx)) → cc.EventListenerAssetsManagerEx"),
};

}  // namespace

void bindNetwork(lua_State* L) {
  preloadSocketModules(L);
  bindClass<Request>(L, "cc.XMLHttpRequest", "cc.Ref", request);
  // Properties are added to a class that is already bound, so this has to follow bindClass for
  // Request.
  addProperties(L, typeOf<Request>, requestProperties);
  bindClass<LuaWebSocket>(L, "cc.WebSocket", "", webSocket);

  // The five updater classes share this module text; the two classes above are bound without one.
  // Base classes are named by text as well, so the compiler does not notice a misspelt one.
  constexpr const char* module = "assetsmanager_";
  bindClass<AssetsManager>(L, "cc.AssetsManager", "cc.Node", assetsManager, module);
  bindClass<Manifest>(L, "cc.Manifest", "cc.Ref", manifest, module);
  bindClass<AssetsManagerEx>(L, "cc.AssetsManagerEx", "cc.Ref", assetsManagerEx, module);
  bindClass<EventAssetsManagerEx>(L, "cc.EventAssetsManagerEx", "cc.EventCustom", updateEvent, module);
  bindClass<EventListenerAssetsManagerEx>(L, "cc.EventListenerAssetsManagerEx", "cc.EventListenerCustom",
                                          updateListener, module);
}

}  // namespace engine::script
