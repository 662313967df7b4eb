// Class methods that are called by name with one dictionary or nothing: the way from a game to the native side of its
// shell, such as sharing or the name of the package.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "kit/plist.h"

namespace kit {

using ClassMethod = std::function<std::optional<Plist>(const Plist::Dictionary& arguments)>;

// A selector that ends with ":" takes a dictionary; one without gets an empty one.
void addClassMethod(const std::string& className, const std::string& selector, ClassMethod method);

bool isClass(const std::string& name);
ClassMethod findClassMethod(const std::string& className, const std::string& selector);  // empty when there is none

}  // namespace kit
