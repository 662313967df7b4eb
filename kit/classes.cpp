#include "kit/classes.h"

namespace kit {

namespace {

using Methods = std::map<std::string, ClassMethod>;
std::map<std::string, Methods>& classes() {
  static std::map<std::string, Methods> all;
  return all;
}

}  // namespace

void addClassMethod(const std::string& className, const std::string& selector, ClassMethod method) {
  classes()[className][selector] = std::move(method);
}
bool isClass(const std::string& name) { return classes().contains(name); }
ClassMethod findClassMethod(const std::string& className, const std::string& selector) {
  const auto found = classes().find(className);
  if (found == classes().end()) return {};
  const auto method = found->second.find(selector);
  return method == found->second.end() ? ClassMethod() : method->second;
}

}  // namespace kit
