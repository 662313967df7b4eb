#include "engine/platform/files/SAXParser.h"

#include <tinyxml2.h>

#include <cstring>
#include <vector>

#include "engine/platform/files/FileUtils.h"

namespace engine {

namespace {

class XmlSaxHander : public tinyxml2::XMLVisitor {
 public:
  XmlSaxHander(SAXParser* parser, SAXDelegator* delegator) : parser(parser), delegator(delegator) {}

  bool VisitEnter(const tinyxml2::XMLElement& element, const tinyxml2::XMLAttribute* attribute) override {
    std::vector<const char*> attributes;
    for (; attribute; attribute = attribute->Next()) {
      attributes.push_back(attribute->Name());
      attributes.push_back(attribute->Value());
    }
    attributes.push_back(nullptr);
    delegator->startElement(parser, element.Name(), attributes.data());
    return true;
  }
  bool VisitExit(const tinyxml2::XMLElement& element) override {
    delegator->endElement(parser, element.Name());
    return true;
  }
  bool Visit(const tinyxml2::XMLText& text) override {
    delegator->characters(parser, text.Value(), int(std::strlen(text.Value())));
    return true;
  }
  using tinyxml2::XMLVisitor::Visit;
  using tinyxml2::XMLVisitor::VisitEnter;
  using tinyxml2::XMLVisitor::VisitExit;

 private:
  SAXParser* parser;
  SAXDelegator* delegator;
};

}  // namespace

bool SAXParser::init(const char*) { return true; }

bool SAXParser::parse(const char* xml, std::size_t length) {
  if (!delegator || !xml) return false;
  tinyxml2::XMLDocument document(true, tinyxml2::PRESERVE_WHITESPACE);
  document.Parse(xml, length);
  errorLine = document.ErrorLineNum();
  if (document.Error()) return false;
  XmlSaxHander handler(this, delegator);
  return document.Accept(&handler);
}

bool SAXParser::parse(const std::string& fileName) {
  Data data = FileUtils::getInstance()->getDataFromFile(fileName);
  return !data.isNull() && parse(reinterpret_cast<const char*>(data.getBytes()), std::size_t(data.getSize()));
}

}  // namespace engine
