#include <gtest/gtest.h>

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/legacy/ValueBox.h"
#include "engine/legacy/__Array.h"
#include "engine/legacy/__Dictionary.h"
#include "engine/legacy/__String.h"
#include "engine/legacy/ccArray.h"

using namespace engine;

namespace {

struct Plain : Ref {
  Plain() = default;
};

struct OlderContainers : testing::Test {
  void TearDown() override { PoolManager::getInstance()->getCurrentPool()->clear(); }
  static std::string text(const __Array* array) {
    std::string all;
    for (std::ptrdiff_t i = 0; i < array->count(); ++i)
      all += static_cast<__String*>(array->objectAtIndex(i))->getCString();
    return all;
  }
  static __Array* letters(const std::string& all) {
    __Array* array = __Array::create();
    for (char letter : all) array->addObject(__String::create(std::string(1, letter)));
    return array;
  }
};

}  // namespace

TEST_F(OlderContainers, StringsReadAsNumbers) {
  struct {
    const char* text;
    int whole;
    double number;
    bool flag;
  } rows[] = {
      {"", 0, 0, false}, {"0", 0, 0, false}, {"false", 0, 0, false}, {"no", 0, 0, true}, {"-2.5", -2, -2.5, true}};
  for (auto& row : rows) {
    __String* string = __String::create(row.text);
    EXPECT_EQ(string->intValue(), row.whole);
    EXPECT_EQ(string->doubleValue(), row.number);
    EXPECT_EQ(string->boolValue(), row.flag) << row.text;
    EXPECT_TRUE(string->isEqual(string->clone()));
  }
  const unsigned char bytes[] = {'a', 'b', 0, 'c'};
  EXPECT_STREQ(__String::createWithData(bytes, 4)->getCString(), "ab");
  EXPECT_EQ(__String::createWithData(nullptr, 4), nullptr);
  EXPECT_FALSE(__String::create("1")->isEqual(__Integer::create(1)));
}

TEST_F(OlderContainers, ArrayGrowsShrinksAndRearranges) {
  __Array* array = letters("abcdefg");
  EXPECT_EQ(array->capacity(), 7);
  array->addObject(__String::create("h"));
  EXPECT_EQ(array->capacity(), 14);
  array->fastRemoveObjectAtIndex(0);
  EXPECT_EQ(text(array), "hbcdefg");
  array->exchangeObject(array->objectAtIndex(0), array->lastObject());
  array->removeObjectAtIndex(1);
  EXPECT_EQ(text(array), "gcdefh");
  array->insertObject(__String::create("x"), 6);
  array->replaceObjectAtIndex(0, __String::create("y"), false);
  array->reverseObjects();
  EXPECT_EQ(text(array), "xhfedcy");
  array->reduceMemoryFootprint();
  EXPECT_EQ(array->capacity(), 7);
  array->addObjectsFromArray(array);
  EXPECT_EQ(array->count(), 14);
  array->removeObjectsInArray(array);
  EXPECT_EQ(array->count(), 0);
  array->reduceMemoryFootprint();
  EXPECT_EQ(array->capacity(), 1);
}

TEST_F(OlderContainers, ArraySurvivesWrongIndexesAndNull) {
  __Array* array = letters("ab");
  for (std::ptrdiff_t index : {-1, 2, 99}) {
    array->removeObjectAtIndex(index);
    array->fastRemoveObjectAtIndex(index);
    array->replaceObjectAtIndex(index, array);
    array->exchangeObjectAtIndex(0, index);
    EXPECT_EQ(array->objectAtIndex(index), nullptr);
  }
  array->insertObject(array, 3);
  array->addObject(nullptr);
  array->addObjectsFromArray(nullptr);
  array->removeObject(nullptr);
  EXPECT_EQ(text(array), "ab");
  EXPECT_EQ(__Array::create()->randomObject(), nullptr);
  EXPECT_EQ(__Array::create()->lastObject(), nullptr);
  __Array::create()->removeLastObject();
  EXPECT_TRUE(array->containsObject(array->randomObject()));
}

TEST_F(OlderContainers, ArraysCompareByTheirFirstObjects) {
  __Array *two = letters("ab"), *three = __Array::create();
  three->addObjectsFromArray(two);
  EXPECT_TRUE(two->isEqualToArray(three));
  three->addObject(two->lastObject());
  EXPECT_TRUE(two->isEqualToArray(three));
  EXPECT_FALSE(three->isEqualToArray(two));
}

TEST_F(OlderContainers, ClonesLeaveOutWhatCannotBeCloned) {
  auto plain = RefPtr<Plain>::adopt(new Plain);
  __Array* array = letters("ab");
  array->insertObject(plain, 1);
  __Array* copy = array->clone();
  EXPECT_EQ(text(copy), "ab");
  EXPECT_NE(copy->objectAtIndex(0), array->objectAtIndex(0));

  __Dictionary* dictionary = __Dictionary::create();
  dictionary->setObject(__Integer::create(4), "four");
  dictionary->setObject(plain, "plain");
  dictionary->setObject(__Bool::create(true), 7);
  __Dictionary* other = dictionary->clone();
  EXPECT_EQ(static_cast<__Integer*>(other->objectForKey("four"))->getValue(), 4);
  EXPECT_TRUE(static_cast<__Bool*>(other->objectForKey(7))->getValue());
  EXPECT_EQ(other->objectForKey("plain"), nullptr);
}

TEST_F(OlderContainers, DictionaryFindsLongKeysAndCountsReferences) {
  auto first = RefPtr<Plain>::adopt(new Plain), second = RefPtr<Plain>::adopt(new Plain);
  __Dictionary* dictionary = __Dictionary::create();
  std::string key(300, 'k');
  EXPECT_EQ(dictionary->objectForKey(key), nullptr);
  dictionary->removeObjectForKey(key);
  dictionary->setObject(first, key);
  dictionary->setObject(first, key);
  EXPECT_EQ(first->getReferenceCount(), 2u);
  dictionary->setObject(second, key);
  EXPECT_EQ(first->getReferenceCount(), 1u);
  EXPECT_EQ(dictionary->objectForKey(key), second);
  dictionary->removeObjectForKey(key);
  EXPECT_EQ(second->getReferenceCount(), 1u);
}

TEST_F(OlderContainers, ReadsArraysFromPropertyLists) {
  EXPECT_EQ(text(__Array::createWithContentsOfFile("files/list.plist")), "one2");
  EXPECT_EQ(__Array::createWithContentsOfFile("no.plist")->count(), 0);
  EXPECT_STREQ(__String::createWithContentsOfFile("files/ui/x.txt")->getCString(), "plain");
}

TEST_F(OlderContainers, PlainValuesGrowBeforeTheLastPlace) {
  ccCArray* array = ccCArrayNew(0);
  int values[8];
  for (int& value : values) ccCArrayInsertValueAtIndex(array, &value, 0);
  EXPECT_EQ(array->capacity, 14);
  ccCArrayRemoveValueAtIndex(array, 0);
  EXPECT_EQ(array->count, 7);
  EXPECT_EQ(array->items[0], &values[6]);
  EXPECT_EQ(array->items[6], &values[0]);
  ccCArrayFree(array);
}

TEST_F(OlderContainers, AVisitorMeetsEachObjectAsItsOwnKind) {
  struct Printer : DataVisitor {
    void visit(const __Array& array) override {
      for (std::ptrdiff_t i = 0; i < array.count(); ++i)
        dynamic_cast<Visitable&>(*array.objectAtIndex(i)).accept(*this);
    }
    void visit(const __String& string) override { text += string.getCString(); }
    void visit(const __Integer& number) override { text += std::to_string(number.getValue()); }
    void visit(const __Dictionary&) override { text += "{}"; }
    std::string text;
  } printer;
  __Array* array = letters("a");
  for (Ref* object :
       std::vector<Ref*>{__Integer::create(1), __Bool::create(true), letters("bc"), __Dictionary::create()})
    array->addObject(object);
  array->accept(printer);
  EXPECT_EQ("a1bc{}", printer.text);
}
