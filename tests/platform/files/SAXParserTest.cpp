/*
 * Checks the parser with a recorder that turns the callbacks back into tag-like text, so one
 * string comparison covers names, attributes, text and their order. The rows are parsed twice,
 * first without a delegator, which must fail even for good XML, and then with one. Malformed and
 * empty input must return false without a callback. A file that is missing must fail as well.
 */
#include "engine/platform/files/SAXParser.h"

#include <gtest/gtest.h>

#include <cstring>

using namespace engine;

namespace {

struct Recorder : SAXDelegator {
  void startElement(SAXParser*, const char* name, const char** attributes) override {
    calls += std::string("<") + name;
    // Names and values come in turn and a null name ends them, hence the step of 2.
    for (; *attributes; attributes += 2) calls += std::string(" ") + attributes[0] + "=" + attributes[1];
    calls += ">";
  }
  void endElement(SAXParser*, const char* name) override { calls += std::string("</") + name + ">"; }
  void characters(SAXParser*, const char* text, int length) override {
    calls += std::string(text, std::size_t(length));
  }
  std::string calls;
};

}  // namespace

TEST(SAXParser, CallsInDocumentOrder) {
  struct {
    const char *xml, *calls;
    bool good;
  } rows[] = {
      {"<?xml version='1.0'?><a x='1' y='&lt;'>one<!-- no --><b/> two </a>", "<a x=1 y=<>one<b></b> two </a>", true},
      {"<a><b></a>", "", false},
      {"", "", false},
  };
  for (auto& row : rows) {
    Recorder recorder;
    SAXParser parser;
    EXPECT_TRUE(parser.init("UTF-8"));
    EXPECT_FALSE(parser.parse(row.xml, std::strlen(row.xml)));  // nobody listens yet
    parser.setDelegator(&recorder);
    EXPECT_EQ(parser.parse(row.xml, std::strlen(row.xml)), row.good);
    EXPECT_EQ(recorder.calls, row.calls);
  }
  Recorder recorder;
  SAXParser parser;
  parser.setDelegator(&recorder);
  EXPECT_FALSE(parser.parse("no/such/file.tmx"));
  EXPECT_TRUE(parser.parse("files/values.plist"));
  EXPECT_TRUE(recorder.calls.ends_with("</plist>"));
}
