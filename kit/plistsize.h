// Measures a property list before the library reads it. The library recurses as deep as a file tells it, and copies a
// part of a binary file for each mention of it, so that a few bytes can ask for all the stack or all the memory.
#pragma once
#include <string_view>

namespace kit {

// False for what no honest file comes near, and for some of what the library would refuse anyway.
bool isModestXmlPlist(std::string_view file);
bool isModestBinaryPlist(std::string_view file);

}  // namespace kit
