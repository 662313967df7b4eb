// setBlendFunc(source, destination) of every class that blends: addRows(L, typeOf<Sprite>, blending<Sprite>).
#pragma once
#include "engine/foundation/math/Color.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

template <class T>
constexpr Row blending[] = {
    own<[](T& self, int source, int destination) {
      self.setBlendFunc({unsigned(source), unsigned(destination)});
    }>("setBlendFunc", "'setBlendFunc' has wrong number of arguments: %d, was expecting %d\n", 2),
};

}  // namespace engine::script
