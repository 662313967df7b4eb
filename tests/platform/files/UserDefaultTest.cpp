/*
 * Checks that settings keep their types in kit::Defaults and that values from an older XML file
 * move there when they are read. The tests write such a file where they need one and then go
 * through UserDefault, looking into the store itself where it matters. TearDown removes the keys,
 * both singletons and the file, so no test finds what another one left.
 */
#include "engine/platform/files/UserDefault.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/platform/files/FileUtils.h"
#include "kit/defaults.h"

using namespace engine;

namespace {

struct UserDefaultTest : testing::Test {
  void TearDown() override {
    for (const char* key : {"score", "flag", "name", "odd", "empty"}) kit::Defaults::standard().remove(key);
    UserDefault::destroyInstance();
    FileUtils::destroyInstance();
    std::remove(UserDefault::getXMLFilePath().c_str());
  }
  void writeOldFile(const std::string& content) {
    std::ofstream(UserDefault::getXMLFilePath()) << "<?xml version=\"1.0\"?>" << content;
  }
  // Looks past UserDefault into the store, which tells a value that has moved from one merely read
  // out of the old file.
  std::string stored(const char* key) {
    auto value = kit::Defaults::standard().get(key);
    return value ? value->toText() : "absent";
  }
  // GoogleTest builds a new fixture for each test, so this fetches a new instance after the last
  // TearDown destroyed the old one.
  UserDefault* settings = UserDefault::getInstance();
};

}  // namespace

TEST_F(UserDefaultTest, KeepsTypedValuesAndConvertsThem) {
  EXPECT_EQ(settings->getIntegerForKey("score"), 0);
  EXPECT_EQ(settings->getIntegerForKey("score", 9), 9);
  EXPECT_EQ(settings->getStringForKey("name", "nobody"), "nobody");
  settings->setIntegerForKey("score", -42);
  settings->setBoolForKey("flag", true);
  settings->setStringForKey("name", "17");
  settings->setFloatForKey("odd", 0.1f);
  settings->flush();
  EXPECT_EQ(settings->getIntegerForKey("score", 9), -42);
  EXPECT_EQ(settings->getDoubleForKey("score"), -42);
  EXPECT_EQ(settings->getStringForKey("score"), "-42");
  EXPECT_TRUE(settings->getBoolForKey("flag"));
  EXPECT_EQ(settings->getIntegerForKey("name"), 17);
  EXPECT_EQ(settings->getFloatForKey("odd"), 0.1f);
  settings->setIntegerForKey(nullptr, 1);
  EXPECT_EQ(settings->getIntegerForKey(nullptr, 5), 5);
}

TEST_F(UserDefaultTest, WhatCannotBeSavedWholeIsSaidAtOnce) {
  testing::internal::CaptureStdout();
  // The length of 3 keeps the byte 0 in the string; without it the literal would end after "a".
  settings->setStringForKey("name", std::string("a\0b", 3));
  EXPECT_NE(std::string::npos, testing::internal::GetCapturedStdout().find("\"name\" has a byte 0"));
  EXPECT_EQ(settings->getStringForKey("name"), "a");
}

TEST_F(UserDefaultTest, OldValuesMoveWhenTheyAreRead) {
  writeOldFile("<old><score>42</score><flag>TRUE</flag><name>a &amp; b</name><empty/></old>");
  EXPECT_EQ(settings->getStringForKey("name"), "a & b");
  EXPECT_EQ(stored("name"), "a & b");
  // The element is found, so the default true does not apply, but TRUE in capitals reads as false.
  EXPECT_FALSE(settings->getBoolForKey("flag", true));
  // An element without text counts as no value, so the default 3 comes back.
  EXPECT_EQ(settings->getIntegerForKey("empty", 3), 3);
  EXPECT_TRUE(UserDefault::isXMLFileExist());
  EXPECT_EQ(settings->getIntegerForKey("score"), 42);
  EXPECT_EQ(settings->getIntegerForKey("score"), 42);  // finds no more old values
  EXPECT_FALSE(UserDefault::isXMLFileExist());
}

TEST_F(UserDefaultTest, WritingDropsTheOldValue) {
  writeOldFile("<old><name>before</name></old>");
  settings->setStringForKey("name", "after");
  EXPECT_EQ(settings->getStringForKey("name"), "after");
}

TEST_F(UserDefaultTest, ADamagedOldFileHoldsNothing) {
  for (const char* content : {"<old><name>x</old>", ""}) {
    writeOldFile(content);
    EXPECT_EQ(settings->getStringForKey("name", "default"), "default");
  }
}
