// How font settings cross the border: tables in which every field may be left out. A missing file is a mistake to tell.
#pragma once
#include "engine/label/fonts/TTFConfig.h"
#include "engine/platform/FontDefinition.h"
#include "engine/scripting/runtime/convert.h"

namespace engine::script {

template <>
struct Conv<FontDefinition> : ByTable<FontDefinition> {};
template <>
struct Conv<TTFConfig> : ByTable<TTFConfig> {};

const std::string& checkFontName(const std::string& name);  // hands it on; what is no file is a font of the system

}  // namespace engine::script
