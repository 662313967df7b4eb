// setBlendFunc as scripts call it on every class that blends: two GL factors.
#pragma once
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

template <class T>
constexpr Row setBlendFunc = own<[](T& object, int source, int destination) {
                               object.setBlendFunc({unsigned(source), unsigned(destination)});
                             }>("setBlendFunc", "'setBlendFunc' has wrong number of arguments: %d, was expecting %d\n",
                                2)
                                 .takes("(source: BlendFactor, destination: BlendFactor)");

}  // namespace engine::script
