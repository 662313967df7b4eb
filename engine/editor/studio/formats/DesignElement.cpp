/*
 * Reads a design file through sets of XML elements rather than single ones. `collect` gathers the
 * matching children of all elements in the set, and the attribute getters then look through the
 * whole set by way of `text`. An empty set passes through both loops untouched, which is how a
 * missing element ends at the caller's default.
 */
#include "engine/editor/studio/formats/DesignElement.h"

#include <tinyxml2.h>

#include <cstdlib>

#include "engine/editor/studio/formats/JsonCursor.h"

namespace studio {

DesignElement::DesignElement(const tinyxml2::XMLElement* element) {
  if (element) elements.push_back(element);
}

std::vector<DesignElement> DesignElement::each() const { return {elements.begin(), elements.end()}; }

// ---- Attributes. The library's own conversions would take "true" and "0x10" ----

const char* DesignElement::text(const char* attribute, const char* otherwise) const {
  // Of X="1", no X and X="3" the result is "3"; an element without the attribute leaves the
  // earlier value standing.
  const char* last = otherwise;
  for (const tinyxml2::XMLElement* element : elements)
    if (const char* value = element->Attribute(attribute)) last = value;
  return last;
}

int DesignElement::integer(const char* attribute, int otherwise) const {
  const char* value = text(attribute, nullptr);
  // The default is for a missing attribute only: "12px" gives 12, but "abc" gives 0.
  return value ? leadingInt(value) : otherwise;
}

float DesignElement::number(const char* attribute, float otherwise) const {
  const char* value = text(attribute, nullptr);
  return value ? float(std::atof(value)) : otherwise;
}

bool DesignElement::flag(const char* attribute, bool otherwise) const {
  const char* value = text(attribute, nullptr);
  return value ? std::string_view(value) == "True" : otherwise;
}

// ---- Child elements ----

DesignElement DesignElement::child(std::string_view name) const { return collect(name, ""); }
DesignElement DesignElement::property(std::string_view name) const { return collect(name, "Children"); }
DesignElement DesignElement::children() const { return collect("", ""); }

// `until` ends the search within one parent, and the next parent is still searched. With Size,
// Children, Size inside, `property("Size")` finds only the first. An empty `until` matches no
// element, so all are seen.
DesignElement DesignElement::collect(std::string_view name, std::string_view until) const {
  DesignElement found;
  for (const tinyxml2::XMLElement* element : elements)
    for (auto* inner = element->FirstChildElement(); inner && inner->Name() != until;
         inner = inner->NextSiblingElement())
      if (name.empty() || inner->Name() == name) found.elements.push_back(inner);
  return found;
}

}  // namespace studio
