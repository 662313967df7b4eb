// How font settings cross the border: tables in which every field may be left out.
#pragma once
#include "engine/label/fonts/TTFConfig.h"
#include "engine/platform/FontDefinition.h"
#include "engine/scripting/runtime/convert.h"

namespace engine::script {

template <>
struct Conv<FontDefinition> : ByTable<FontDefinition> {};
template <>
struct Conv<TTFConfig> : ByTable<TTFConfig> {};

}  // namespace engine::script
