// Reads XML as a stream of calls: an element begins, text, the element ends. A document that is not well-formed gives
// no calls at all.
#pragma once
#include <cstddef>
#include <string>

namespace engine {

class SAXParser;

class SAXDelegator {
 public:
  virtual ~SAXDelegator() = default;
  // All texts last for the call only. `attributes` holds name, value, name, value, …, null.
  virtual void startElement(SAXParser* parser, const char* name, const char** attributes) = 0;
  virtual void endElement(SAXParser* parser, const char* name) = 0;
  virtual void characters(SAXParser* parser, const char* text, int length) = 0;
};

class SAXParser {
 public:
  bool init(const char* encoding);  // always UTF-8
  void setDelegator(SAXDelegator* to) { delegator = to; }
  bool parse(const char* xml, std::size_t length);
  bool parse(const std::string& fileName);
  int getErrorLine() const { return errorLine; }  // where the last text was not well-formed; 0 for nowhere

 private:
  SAXDelegator* delegator = nullptr;  // expected to outlive parsing
  int errorLine = 0;
};

}  // namespace engine
