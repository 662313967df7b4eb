// What the engine's headers tell and its compiled tables cannot: the names of parameters, and the members of
// enumerations with the remarks beside them. It reads headers as this project writes them, not all of C++.
#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <vector>

class Headers {
 public:
  struct Parameter {
    std::string type, name, fallback;  // "constVec2&", "offset", "{}"
  };
  struct Function {
    std::string name;
    std::vector<Parameter> parameters;
  };
  struct Class {
    std::vector<std::string> bases;  // "Node"
    std::vector<Function> functions;
  };
  struct Enumerator {
    std::string name;
    long long value;
    std::string remark;
  };
  struct Enumeration {
    std::string remark;
    std::vector<Enumerator> members;  // empty when one of the values could not be computed
  };

  void read(const std::filesystem::path& folder);  // every header below it

  // By their whole names: "engine::ui::Widget".
  std::map<std::string, Class> classes;
  std::map<std::string, Enumeration> enumerations;

  // The declarations of that name in the class, or else in the nearest of its bases that has some.
  std::vector<const Function*> find(const std::string& className, const std::string& function) const;
};
