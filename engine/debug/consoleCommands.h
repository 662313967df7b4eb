// The commands that every debug console has.
#pragma once

namespace engine {

class Console;

void addBuiltInCommands(Console& console);

}  // namespace engine
