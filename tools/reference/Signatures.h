// The forms of a script's function as the pages write them: ":setTag(tag: integer)".
#pragma once
#include "engine/scripting/runtime/bind.h"
#include "tools/reference/Types.h"

class Signatures {
 public:
  Signatures(const Headers& headers, Types& types) : headers(headers), types(types) {}

  // A function, and the names of its parameters where no header tells them: one list for each count of arguments.
  struct Mention {
    std::string name;
    std::vector<std::vector<std::string>> parameters;
  };

  // They throw std::runtime_error, with the reason, for what a reader could not understand.
  std::vector<std::string> of(const engine::script::Type& type, const std::string& actual,
                              const engine::script::Row& row, const Mention& mention);
  std::string of(const engine::script::Property& property);

 private:
  const Headers::Function* declarationOf(const std::string& actual, const engine::script::Row& row,
                                         const Signature& signature) const;
  std::string argumentsOf(const engine::script::Form& form, const Signature& signature,
                          const Headers::Function* declared, const Mention& mention);
  std::string resultOf(const Signature& signature);

  const Headers& headers;
  Types& types;
};
