// One number or truth value as an object, for the containers beside it.
#pragma once
#include "engine/foundation/base/Clonable.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/make.h"
#include "engine/legacy/DataVisitor.h"

namespace engine {

template <class T>
class ValueBox : public Ref, public Clonable, public Visitable {
 public:
  static ValueBox* create(T value) { return autoreleased(new ValueBox(value)); }
  explicit ValueBox(T value) : value(value) {}
  T getValue() const { return value; }
  void accept(DataVisitor& visitor) const override { visitor.visit(*this); }
  ValueBox* clone() const override { return create(value); }

 private:
  T value;
};

using __Integer = ValueBox<int>;
using __Float = ValueBox<float>;
using __Double = ValueBox<double>;
using __Bool = ValueBox<bool>;

}  // namespace engine
