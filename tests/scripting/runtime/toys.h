// A small world of classes for the tests of the binder: a tree, objects of several bases, classes that scripts don't
// know, an object that is not counted.
#pragma once
#include <map>
#include <string>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/Vec3.h"

namespace toys {
using engine::Color3B, engine::Rect, engine::Ref, engine::RefPtr, engine::Size, engine::Vec2, engine::Vec3;

template <class T>
T* made() {
  T* object = new T;
  object->autorelease();
  return object;
}

class Node : public Ref {
 public:
  static Node* create() { return made<Node>(); }
  ~Node() override {
    for (Node* child : children) child->parent = nullptr;
  }

  void addChild(Node* child) { addChild(child, 0); }
  void addChild(Node* child, int z) {
    if (!child || child->parent || child == this) return;
    child->parent = this;
    child->localZ = z;
    children.pushBack(child);
  }
  void addChild(Node* child, int z, int tag) {
    addChild(child, z);
    if (child) child->tag = tag;
  }
  void addChild(Node* child, int z, const std::string& name) {
    addChild(child, z);
    if (child) child->name = name;
  }
  void removeAllChildren() {
    for (Node* child : children) child->parent = nullptr;
    children.clear();
  }
  const engine::Vector<Node*>& getChildren() const { return children; }
  Node* getChildByTag(int wanted) const {
    for (Node* child : children)
      if (child->tag == wanted) return child;
    return nullptr;
  }
  void removeChildByTag(int wanted, bool) {
    if (Node* child = getChildByTag(wanted)) {
      child->parent = nullptr;
      children.eraseObject(child);
    }
  }
  Node* getParent() const { return parent; }

  int getTag() const { return tag; }
  void setTag(int to) { tag = to; }
  const std::string& getName() const { return name; }
  void setName(const std::string& to) { name = to; }
  int getLocalZOrder() const { return localZ; }
  void setUserObject(Ref* to) { userObject = to; }

  void setPosition(const Vec2& to) { position = to; }
  void setPosition(float x, float y) { position = {x, y}; }
  const Vec2& getPosition() const { return position; }
  void setContentSize(const Size& to) { contentSize = to; }
  const Size& getContentSize() const { return contentSize; }
  Rect getBoundingBox() const { return {position, contentSize}; }
  void setVisible(bool to) { visible = to; }
  bool isVisible() const { return visible; }

 private:
  engine::Vector<Node*> children;
  Node* parent = nullptr;
  RefPtr<Ref> userObject;
  std::string name;
  int tag = -1, localZ = 0;
  Vec2 position;
  Size contentSize;
  bool visible = true;
};

class Tinted {  // a second base, so that a sprite's Ref is not where the sprite begins
 public:
  virtual ~Tinted() = default;
  Color3B tint;
};
class Sprite : public Tinted, public Node {
 public:
  static Sprite* create() { return made<Sprite>(); }
  static Sprite* create(const std::string&) { return create(); }
  void setFlippedX(bool to) { flipped = to; }
  bool isFlippedX() const { return flipped; }

 private:
  bool flipped = false;
};
class Spark : public Sprite {};  // has no script class of its own

class Action : public Ref {};
class RotateTo : public Action {
 public:
  static RotateTo* create(float, float) { return made<RotateTo>(); }
  static RotateTo* create(float, float, float) { return made<RotateTo>(); }
  static RotateTo* create(float, const Vec3&) { return made<RotateTo>(); }
};
class TintTo : public Action {
 public:
  static TintTo* create(float, unsigned char, unsigned char, unsigned char) { return made<TintTo>(); }
};
class Forever : public Action {  // needs an inner action
 public:
  static Forever* create(Action* inner) {
    auto action = made<Forever>();
    inner->retain();
    inner->release();
    action->inner = inner;
    return action;
  }
  Action* getInnerAction() const { return inner; }

 private:
  RefPtr<Action> inner;
};

class Director : public Ref {  // a Ref that scripts do not see as one
 public:
  static Director* getInstance();
  void end() {}
};
class LinkedDirector : public Director {};  // has no script class either
inline Director* Director::getInstance() {
  static LinkedDirector director;
  return &director;
}

class Key : public Ref {
 public:
  enum class Code { None, Back = 6 };
  Key(Code, bool) {}
};

class Settings {  // not counted: there is one, until destroyInstance
 public:
  static Settings* getInstance() { return instance ? instance : instance = new Settings; }
  static void destroyInstance() {
    delete instance;
    instance = nullptr;
  }
  ~Settings();

  void setInteger(const char* key, int value) { integers[key] = value; }
  int getInteger(const char* key, int other) { return integers.contains(key) ? integers[key] : other; }
  void flush() {}

 private:
  static inline Settings* instance = nullptr;
  std::map<std::string, int> integers;
};

}  // namespace toys
