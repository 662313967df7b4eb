// An element of a design XML file, with the editor's ways of writing values. No call fails: a missing element has no
// attributes, and a missing attribute gives the caller's default.
//   const float width = element.child("Size").number("X");
// `child` stands for all children of a name at once, and of their attributes the last one holds.
#pragma once
#include <string_view>
#include <vector>

namespace tinyxml2 {
class XMLElement;
}

namespace studio {

class DesignElement {
 public:
  DesignElement() = default;
  DesignElement(const tinyxml2::XMLElement* element);  // valid as long as its document

  bool exists() const { return !elements.empty(); }
  std::vector<DesignElement> each() const;  // of those that it stands for, in the order of the file

  // ---- Attributes. Numbers are read from the start of the text, and only "True" is true ----
  const char* text(const char* attribute, const char* otherwise = "") const;
  int integer(const char* attribute, int otherwise = 0) const;
  float number(const char* attribute, float otherwise = 0) const;
  bool flag(const char* attribute, bool otherwise = false) const;

  // ---- Child elements ----
  DesignElement child(std::string_view name) const;
  DesignElement property(std::string_view name) const;  // the same, of those that stand before "Children"
  DesignElement children() const;                       // all, whatever their names

 private:
  DesignElement collect(std::string_view name, std::string_view until) const;

  std::vector<const tinyxml2::XMLElement*> elements;
};

}  // namespace studio
