#include "tools/reference/Types.h"

#include <cxxabi.h>

#include <algorithm>
#include <memory>
#include <regex>
#include <stdexcept>

namespace {

const std::map<std::string, std::string> plainTypes = {
    {"void", ""},
    {"bool", "boolean"},
    {"float", "number"},
    {"double", "number"},
    {"unsigned char", "integer"},
    {"short", "integer"},
    {"unsigned short", "integer"},
    {"int", "integer"},
    {"unsigned int", "integer"},
    {"long", "integer"},
    {"unsigned long", "integer"},
    {"char const*", "string"},
    {"basic_string", "string"},
    {"Value", "any"},
    {"unordered_map", "table"},
    {"Numbers", "list of number"},
    {"Indices", "list of integer"},
    {"EveryNode", "list of cc.Node"},
    {"Payload", "string or list of integer"},
    {"Any", "any"},
    {"Nil", "nil"},
    {"Renderer*", "nil"},
    {"PhysicsContactData const*", "PhysicsContactData"},
};

struct ValueType {
  const char *name, *shape;
};
constexpr ValueType valueTypes[] = {
    {"Vec2", "`{x, y}`"},
    {"Vec3", "`{x, y, z}`"},
    {"Vec4", "`{x, y, z, w}`"},
    {"Quaternion", "`{x, y, z, w}`"},
    {"Size", "`{width, height}`"},
    {"Rect", "`{x, y, width, height}`"},
    {"Color3B", "`{r, g, b}`, 0 to 255"},
    {"Color4B", "`{r, g, b, a}`, 0 to 255"},
    {"Color4F", "`{r, g, b, a}`, 0 to 1"},
    {"BlendFunc", "`{src, dst}`, each a BlendFactor"},
    {"Margin", "`{left, top, right, bottom}`"},
    {"AffineTransform", "`{a, b, c, d, tx, ty}`"},
    {"Mat4", "a list of 16 numbers, column after column"},
    {"TTFConfig", "`{fontFilePath, fontSize, glyphs, customGlyphs, distanceFieldEnabled, outlineSize}`"},
    {"FontDefinition",
     "`{fontName, fontSize, fontAlignmentH, fontAlignmentV, fontFillColor, fontDimensions, shadowEnabled, "
     "shadowOffset, shadowBlur, shadowOpacity, strokeEnabled, strokeColor, strokeSize}`"},
    {"PhysicsShapeMaterial", "`{density, restitution, friction}`"},
    {"PhysicsContactData", "`{points, normal, POINT_MAX}`: a list of Vec2 on shape A, and the direction from A to B"},
    {"GLContextAttrs", "`{redBits, greenBits, blueBits, alphaBits, depthBits, stencilBits}`"},
};

// Names for scripts. The other enumerations go by their own name behind that of their class: CheckBoxEvent, CameraType.
const std::map<std::string, std::string> enumerationNames = {
    {"engine::ApplicationProtocol::Platform", "Platform"},
    {"engine::Director::MatrixStackType", "MatrixStackType"},
    {"engine::Director::Projection", "Projection"},
    {"engine::Event::Type", "EventType"},
    {"engine::EventKeyboard::KeyCode", "Key"},
    {"engine::EventMouse::MouseEventType", "MouseEvent"},
    {"engine::EventTouch::EventCode", "TouchEvent"},
    {"engine::LanguageType", "Language"},
    {"engine::LuaMinXmlHttpRequest::ReadyState", "ReadyState"},
    {"engine::LuaMinXmlHttpRequest::ResponseType", "ResponseType"},
    {"engine::LuaWebSocket::HandlerKind", "WebSocketEvent"},
    {"engine::ParticleSettings::Mode", "ParticleMode"},
    {"engine::ParticleSystem::PositionType", "ParticlePositionType"},
    {"engine::PhysicsContact::EventCode", "PhysicsContactEvent"},
    {"engine::experimental::AudioEngine::AudioState", "AudioState"},
    {"engine::extension::AssetsManagerEx::State", "UpdateState"},
    {"engine::extension::ControlEventBits", "ControlEvent"},
    {"engine::extension::ControlStateKind", "ControlState"},
    {"engine::extension::EventAssetsManagerEx::EventCode", "UpdateEvent"},
    {"engine::extension::ScrollView::Direction", "TableViewDirection"},
    {"engine::extension::TableView::VerticalFillOrder", "TableViewFillOrder"},
    {"engine::ui::LayoutComponent::ReferenceCorner", "ReferenceCorner"},
    {"engine::ui::LinearLayoutParameter::LinearGravity", "LinearGravity"},
    {"engine::ui::RelativeLayoutParameter::RelativeAlign", "RelativeAlign"},
    {"engine::ui::Widget::TextureResType", "TextureResType"},
    {"kit::skeleton::ReportType", "SkeletonEvent"},
};

// Of "a<b, c>" or "a (b, c)": "b" and "c". `start` is set to where their bracket opens.
std::vector<std::string> lastArguments(const std::string& type, std::size_t& start) {
  std::vector<std::string> arguments;
  std::size_t end = type.size() - 1;
  int depth = 0;
  for (start = type.size(); start-- > 0;) {
    const char letter = type[start];
    depth += int(letter == '>' || letter == ')') - int(letter == '<' || letter == '(');
    if (depth > 1 || (depth == 1 && letter != ',')) continue;
    const std::size_t first = type.find_first_not_of(' ', start + 1), last = type.find_last_not_of(' ', end - 1);
    arguments.insert(arguments.begin(), type.substr(first, last + 1 - first));
    end = start;
    if (depth == 0) break;
  }
  return arguments;
}

std::string lastWord(const std::string& name) { return name.substr(name.rfind(':') + 1); }

std::string withoutNamespaces(const std::string& name) {
  static const std::regex namespaces("^([a-z]\\w*::)+");
  return std::regex_replace(name, namespaces, "");
}

}  // namespace

std::string nameOf(const std::type_info& type) {
  const std::unique_ptr<char, decltype(&free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), free);
  return name.get();
}

Signature::Signature(const std::type_info& function) {
  const std::string name = nameOf(function);
  std::size_t start = 0;
  arguments = lastArguments(name, start);
  result = name.substr(0, start - 1);
  owner = arguments.front().substr(0, arguments.front().size() - 1);
  arguments.erase(arguments.begin());
}

std::string Types::describe(const std::string& type) {
  std::size_t start = type.size();
  const std::vector<std::string> inner = type.ends_with('>') ? lastArguments(type, start) : std::vector<std::string>();
  const std::string name = lastWord(type.substr(0, start));

  if (const auto plain = plainTypes.find(name); plain != plainTypes.end()) return plain->second;
  if (std::ranges::count(valueTypes, name, &ValueType::name)) return name;
  if (headers.enumerations.contains(type)) return noteEnumeration(type);
  if (type.ends_with('*')) {
    const auto bound = classes.find(type.substr(0, type.size() - (type.ends_with(" const*") ? 7 : 1)));
    if (bound != classes.end()) return bound->second;
  }
  if (name == "vector" || name == "Vector") return "list of " + describe(inner[0]);
  if (name == "Given" || name == "Owned") return describe(inner[0] + "*");
  if (name == "Lax" || name == "optional") return describe(inner[0]);
  if (name == "OrNil") return describe(inner[0] + "*") + " or nil";
  if (name == "tuple") {
    std::string all;
    for (const std::string& each : inner) all += (all.empty() ? "" : ", ") + describe(each);
    return all;
  }
  throw std::runtime_error("the type " + type + ", which tells too little: say the form with .takes");
}

std::string Types::noteEnumeration(const std::string& type) {
  static const std::regex colons("::");
  std::string name = std::regex_replace(withoutNamespaces(type), colons, "");
  if (name.ends_with("EventType")) name.resize(name.size() - 4);
  if (const auto own = enumerationNames.find(type); own != enumerationNames.end()) name = own->second;
  enumerations.emplace(name, type);
  return name;
}

std::string Types::withScriptNames(std::string words) {
  static const std::regex capitalised("([a-z]+\\.|(\\w+::)*)[A-Z]\\w+");  // with "cc.", a class matches none
  std::string text;
  for (std::smatch word; std::regex_search(words, word, capitalised); words = word.suffix()) {
    const std::string name = word.str();
    const auto found = std::ranges::find_if(headers.enumerations, [&](const auto& each) {
      return withoutNamespaces(each.first) == withoutNamespaces(name);
    });
    text += word.prefix().str() + (found != headers.enumerations.end() ? noteEnumeration(found->first) : name);
  }
  return text + words;
}

std::string Types::valuesTable() {
  std::string text = "| type | in a script |\n| --- | --- |\n";
  for (const auto& [name, shape] : valueTypes) text += std::string("| ") + name + " | " + shape + " |\n";
  return text;
}
