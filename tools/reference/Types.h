// C++ types as scripts see them: "std::vector<engine::Node*>" is "list of cc.Node".
#pragma once
#include <map>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "tools/reference/Headers.h"

std::string nameOf(const std::type_info& type);  // as C++ writes it

struct Signature {
  explicit Signature(const std::type_info& function);  // that of a script::Form

  std::string result, owner;  // the owner is "void" for a function that needs no object
  std::vector<std::string> arguments;
};

class Types {
 public:
  explicit Types(const Headers& headers) : headers(headers) {}
  void addClass(const std::string& type, const std::string& scriptName) { classes[type] = scriptName; }

  // Throws std::runtime_error for a type that tells too little.
  std::string describe(const std::string& type);
  std::string withScriptNames(std::string words);  // "mode: Layer::TouchMode" is "mode: LayerTouchMode"

  // Those that were named since the last call: from the name for scripts to that in C++.
  std::map<std::string, std::string> takeEnumerations() { return std::exchange(enumerations, {}); }
  static std::string valuesTable();  // the values that travel as tables, in Markdown

 private:
  std::string noteEnumeration(const std::string& type);

  const Headers& headers;
  std::map<std::string, std::string> classes;
  std::map<std::string, std::string> enumerations;
};
