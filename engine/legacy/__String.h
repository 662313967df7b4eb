// A text as an object, for the containers beside it and for scripts. New code uses std::string.
#pragma once
#include <cstddef>
#include <string>

#include "engine/foundation/base/Clonable.h"
#include "engine/foundation/base/Ref.h"
#include "engine/legacy/DataVisitor.h"

namespace engine {

class __String : public Ref, public Clonable, public Visitable {
 public:
  static __String* create(const std::string& text);
  static __String* createWithData(const unsigned char* bytes, std::size_t length);  // up to the first 0 byte
  static __String* createWithContentsOfFile(const std::string& file);
  explicit __String(const std::string& text) : text(text) {}

  const char* getCString() const { return text.c_str(); }
  unsigned length() const { return unsigned(text.size()); }

  // ---- The text as another kind ----
  int intValue() const;
  unsigned uintValue() const { return unsigned(intValue()); }
  float floatValue() const { return float(doubleValue()); }
  double doubleValue() const;
  bool boolValue() const;  // false for "", "0" and "false"

  int compare(const char* other) const { return text.compare(other ? other : ""); }
  virtual bool isEqual(const Ref* object) const;
  void accept(DataVisitor& visitor) const override { visitor.visit(*this); }
  __String* clone() const override { return create(text); }

 private:
  std::string text;
};

}  // namespace engine
