// Makes the node of a record and gives it the record's properties. This one makes plain nodes and knows what all nodes
// have; those of other classes stand in loaders.h. A loader keeps nothing, so one serves all records of its class:
//   class ShipLoader : public LoaderOf<ShipLoader, SpriteLoader> {
//    public:
//     static constexpr PropertyRow properties[] = {property<PropertyType::FLOAT, &Ship::setSpeed>("speed")};
//     Node* createNode(Node*, CCBReader*) override { return Ship::create(); }
#pragma once
#include <span>
#include <string_view>

#include "engine/editor/scenebuilder/Property.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"

namespace scenebuilder {

class CCBReader;

// ---- Rows ----

struct PropertyRow {
  PropertyType type;
  std::string_view name;
  bool (*suits)(engine::Node* node);
  void (*set)(engine::Node& node, const PropertyValue& value);  // Expects a node that suits and a value of the type
};
using PropertyRows = std::span<const PropertyRow>;
const PropertyRow* findRow(PropertyRows rows, PropertyType type, std::string_view name);

// The class and the argument of a setter: a member function, or a function that takes the node first.
template <class Class, class Result, class Argument>
std::pair<Class*, std::decay_t<Argument>> setterParts(Result (Class::*)(Argument));
template <class Class, class Argument>
std::pair<Class*, std::decay_t<Argument>> setterParts(void (*)(Class&, Argument));
template <class Lambda>
requires std::is_class_v<Lambda>
auto setterParts(Lambda lambda) -> decltype(setterParts(+lambda));

template <PropertyType Type, auto Set>
constexpr PropertyRow property(std::string_view name) {
  using Class = std::remove_pointer_t<typename decltype(setterParts(Set))::first_type>;
  using Argument = typename decltype(setterParts(Set))::second_type;  // an enumeration comes as an integer
  return {Type, name, [](engine::Node* node) { return dynamic_cast<Class*>(node) != nullptr; },
          [](engine::Node& node, const PropertyValue& value) {
            std::invoke(Set, dynamic_cast<Class&>(node), static_cast<Argument>(std::get<int(Type)>(value)));
          }};
}

// ---- Loaders ----

class NodeLoader : public engine::Ref {
 public:
  static NodeLoader* create() { return engine::autoreleased(new NodeLoader); }

  engine::Node* loadNode(engine::Node* parent, CCBReader* reader) { return createNode(parent, reader); }
  // Answers the custom properties: the integers, floats, checks and strings that no row takes.
  virtual engine::ValueMap parseProperties(engine::Node* node, engine::Node* parent, CCBReader* reader);
  static void skipProperties(CCBReader* reader);

 protected:
  virtual engine::Node* createNode(engine::Node* parent, CCBReader* reader);
  virtual const PropertyRow* findProperty(PropertyType type, std::string_view name) const;
};

// A loader whose rows, `Self::properties`, come before those of its base.
template <class Self, class Base = NodeLoader>
class LoaderOf : public Base {
 public:
  static Self* create() { return engine::autoreleased(new Self); }

 protected:
  const PropertyRow* findProperty(PropertyType type, std::string_view name) const override {
    if constexpr (requires { Self::properties; })
      if (const PropertyRow* row = findRow(Self::properties, type, name)) return row;
    return Base::findProperty(type, name);
  }
};

}  // namespace scenebuilder
