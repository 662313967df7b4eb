// Some functions take their list from a script as a CCArray, where others take a table.
#pragma once
#include "engine/foundation/base/Value.h"
#include "engine/foundation/base/Vector.h"
#include "engine/legacy/__Array.h"

namespace engine::script {

template <class T>
Vector<T*> elements(const __Array* array) {  // those of the class; none of a null array
  Vector<T*> result;
  for (std::ptrdiff_t i = 0; array && i < array->count(); ++i)
    if (auto* element = dynamic_cast<T*>(array->objectAtIndex(i))) result.pushBack(element);
  return result;
}
ValueVector toValues(const __Array* array);  // its texts, numbers and truth values

}  // namespace engine::script
