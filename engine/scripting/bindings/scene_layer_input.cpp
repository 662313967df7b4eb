// The script functions of a layer for touches, keys and the accelerometer.
#include "engine/platform/Device.h"
#include "engine/scene/layer/LayerMultiplex.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

using Settings = LayerInput::Settings;
using Touches = LayerInput::Touches;

// Reads one touch setting, chosen by a pointer to member, so that one template serves enabled,
// mode and swallows. It asks getScriptSettings, which may have nothing to give, whereas the
// setters go through getScriptInput.
template <auto Setting>
auto touchSetting(Layer& layer) {
  const auto settings = layer.getScriptSettings();
  // The optional keeps two answers apart: one that holds false means the setting is off, an empty
  // one means there are no settings yet.
  return settings ? std::optional(settings->touches.*Setting) : std::nullopt;
}
// Does the same for members that lie directly in Settings, here keyboard and accelerometer,
// instead of in its touches part.
template <auto Setting>
auto setting(Layer& layer) {
  const auto settings = layer.getScriptSettings();
  return settings ? std::optional((*settings).*Setting) : std::nullopt;
}
// The row states T, bool or int, because it is the type read from the script. The pointer to
// member tells LayerInput::setTouch which setting to change.
template <auto Setting, class T>
void setTouch(Layer& layer, Lax<T> value) {
  layer.getScriptInput().setTouch(Setting, value.value);
}

// Files the function under the layer and a kind fixed at compile time. The matching drop has to
// use the same kind, or the function stays registered.
template <HandlerType kind>
void keep(Layer& layer, Handler handler) {
  ScriptHandlerMgr::getInstance()->registerScriptHandler(&layer, handler, kind);
}
template <HandlerType kind>
void drop(Layer& layer) {
  ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&layer, kind);
}

// Most rows act on the layer they are called on, but setAccelerometerInterval ignores it: the
// interval goes to Device, so a value set through one layer is not kept per layer.
constexpr Row layer[] = {
    own<touchSetting<&Touches::enabled>>("isTouchEnabled", 0),
    own<setTouch<&Touches::enabled, bool>>("setTouchEnabled", 1),
    own<touchSetting<&Touches::mode>>("getTouchMode", 0)
        .takes("() → Layer::TouchMode, or nil until the layer was set up for input"),
    own<setTouch<&Touches::mode, int>>("setTouchMode", 1).takes("(mode: Layer::TouchMode)"),
    own<touchSetting<&Touches::swallows>>("isSwallowsTouches", 0),
    own<setTouch<&Touches::swallows, bool>>("setSwallowsTouches", 1),
    own<setting<&Settings::keyboard>>("isKeyboardEnabled", 0),
    own<[](Layer& self, Lax<bool> enabled) { self.getScriptInput().setKeyboardEnabled(enabled); }>("setKeyboardEnabled",
                                                                                                   1),
    own<setting<&Settings::accelerometer>>("isAccelerometerEnabled", 0),
    own<[](Layer& self, Lax<bool> enabled) { self.getScriptInput().setAccelerometerEnabled(enabled); }>(
        "setAccelerometerEnabled", 1),
    own<[](Layer&, Lax<float> seconds) { Device::setAccelerometerInterval(seconds); }>("setAccelerometerInterval", 1),
    own<drop<HandlerType::TOUCHES>>("unregisterScriptTouchHandler", 0),
    own<drop<HandlerType::KEYPAD>>("unregisterScriptKeypadHandler", 0),
    own<drop<HandlerType::ACCELEROMETER>>("unregisterScriptAccelerateHandler", 0),
    // The function is called once the layer's touches are enabled.
    own<with<[](Layer& self, Handler handler, Lax<bool> severalFingers, Lax<int> priority, Lax<bool> swallows) {
      LayerInput& input = self.getScriptInput();
      // setTouches takes the touch settings as a whole, so the current enabled value is read back
      // and passed along; registering a function thus does not switch touches on or off. The
      // braces are filled by position. With the defaults false, 0 and true the call passes
      // enabled, mode 1, priority 0 and swallows true; severalFingers = true gives mode 0.
      input.setTouches({input.getSettings().touches.enabled, severalFingers ? 0 : 1, priority, swallows});
      keep<HandlerType::TOUCHES>(self, handler);
    },
             false, 0, true>>("registerScriptTouchHandler", 1)
        .takes("(function(phase: 'began', 'moved', 'ended' or 'cancelled', x, y) → claims, [severalFingers = false], "
               "[priority = 0], [swallows = true])"),
    own<keep<HandlerType::KEYPAD>>("registerScriptKeypadHandler", 1)
        .takes("(function(key: 'backClicked' or 'menuClicked'))"),
    own<keep<HandlerType::ACCELEROMETER>>("registerScriptAccelerateHandler", 1).takes("(function(x, y, z, seconds))"),
};

// Takes the raw range of arguments instead of typed parameters, as the number of layers is open.
// Both ends of the range are inclusive.
constexpr Row layerMultiplex[] = {
    own<[](Some arguments) {
      Vector<Layer*> layers;
      for (int i = arguments.first; i <= arguments.last; ++i) {
        // Plain values such as nil, numbers or strings are skipped without an error.
        if (!lua_isuserdata(arguments.L, i)) continue;
        // Userdata is held to a stricter rule: if it cannot be read as a Ref, the whole call fails
        // and no multiplex is created.
        if (Ref * object; !Conv<Ref*>::read(arguments.L, i, object))
          throw ScriptError("error in tolua_engine_LayerMultiplex_create \n");
        // A Ref that does not read as a Layer, or that reads as null, is left out. So (a, nil, b)
        // with two layers gives a list of two, and the positions for switchTo follow that list,
        // not the argument positions.
        if (Layer * layer; Conv<Layer*>::read(arguments.L, i, layer) && layer) layers.pushBack(layer);
      }
      return LayerMultiplex::createWithArray(layers);
    }>("create", 1)
        .takes("(layer: cc.Layer, …)"),
};

}  // namespace

// Extends classes by their C++ type and gives neither script name nor base; those come from
// bindSceneLayer.
void bindSceneLayerInput(lua_State* L) {
  addRows(L, typeOf<Layer>, layer);
  addRows(L, typeOf<LayerMultiplex>, layerMultiplex);
}

}  // namespace engine::script
