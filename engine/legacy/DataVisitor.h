// Tells the kinds of these containers and boxes apart without casts: `accept` calls the `visit` of the object's own
// kind. A visitor overrides those that it cares for; what lies inside a container is not visited unless it asks.
#pragma once

namespace engine {

class __Array;
class __Dictionary;
class __String;
template <class T>
class ValueBox;

class DataVisitor {
 public:
  virtual ~DataVisitor() = default;
  virtual void visit(const __Array&) {}
  virtual void visit(const __Dictionary&) {}
  virtual void visit(const __String&) {}
  virtual void visit(const ValueBox<int>&) {}
  virtual void visit(const ValueBox<float>&) {}
  virtual void visit(const ValueBox<double>&) {}
  virtual void visit(const ValueBox<bool>&) {}
};

class Visitable {
 public:
  virtual ~Visitable() = default;
  virtual void accept(DataVisitor& visitor) const = 0;
};

}  // namespace engine
