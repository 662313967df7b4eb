// The pieces of a RichText: a text in one font and colour, a picture, or any node. They don't change once made.
#pragma once
#include <cstdint>
#include <string>

#include "engine/scene/core/Node.h"

namespace engine::ui {

class RichElement : public Ref {
 public:
  enum class Type { TEXT, IMAGE, CUSTOM };

  bool init(int tag, const Color3B& color, std::uint8_t opacity);

  const Type type;
  int tag = 0;  // for the game
  Color3B color = Color3B(0, 0, 0);
  std::uint8_t opacity = 0;

 protected:
  explicit RichElement(Type type) : type(type) {}
};

class RichElementText : public RichElement {
 public:
  static RichElementText* create(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text,
                                 const std::string& fontName, float fontSize);
  RichElementText() : RichElement(Type::TEXT) {}
  bool init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text, const std::string& fontName,
            float fontSize);

  std::string text;
  std::string fontName;  // a TrueType file, or a font of the system
  float fontSize = 0;
};

class RichElementImage : public RichElement {
 public:
  static RichElementImage* create(int tag, const Color3B& color, std::uint8_t opacity, const std::string& filePath);
  RichElementImage() : RichElement(Type::IMAGE) {}
  bool init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& filePath);

  std::string filePath;
  std::string askedBy;  // the line of the script: the picture is loaded when the text is laid out
};

class RichElementCustomNode : public RichElement {
 public:
  static RichElementCustomNode* create(int tag, const Color3B& color, std::uint8_t opacity, Node* node);
  RichElementCustomNode() : RichElement(Type::CUSTOM) {}
  bool init(int tag, const Color3B& color, std::uint8_t opacity, Node* node);  // false without a node

  RefPtr<Node> customNode;
};

}  // namespace engine::ui
