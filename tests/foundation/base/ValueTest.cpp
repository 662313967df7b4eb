#include "engine/foundation/base/Value.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/foundation/base/utils.h"

using namespace engine;

TEST(Value, ConvertsBetweenKinds) {
  const double nan = std::numeric_limits<double>::quiet_NaN();
  struct {
    Value value;
    int byte, whole;
    double number;
    bool flag;
    const char* text;
  } rows[] = {
      {Value(), 0, 0, 0, false, ""},
      {Value(static_cast<unsigned char>(65)), 65, 65, 65, true, "A"},
      {Value(257), 1, 257, 257, true, "257"},
      {Value(-3), 253, -3, -3, true, "-3"},
      {Value(1.5f), 1, 1, 1.5, true, "1.5000000"},
      {Value(-2.75f), 254, -2, -2.75, true, "-2.7500000"},
      {Value(0.25), 0, 0, 0.25, true, "0.2500000000000000"},
      {Value(1e20), 255, std::numeric_limits<int>::max(), 1e20, true, "100000000000000000000.0000000000000000"},
      {Value(nan), 0, 0, nan, true, "nan"},
      {Value(true), 1, 1, 1, true, "true"},
      {Value(false), 0, 0, 0, false, "false"},
      {Value("12abc"), 12, 12, 12, true, "12abc"},
      {Value("1.123456789"), 1, 1, 1.1234567, true, "1.123456789"},
      {Value("0"), 0, 0, 0, false, "0"},
      {Value("false"), 0, 0, 0, false, "false"},
      {Value("False"), 0, 0, 0, true, "False"},
      {Value(static_cast<const char*>(nullptr)), 0, 0, 0, true, ""},
      {Value(ValueVector{Value(1)}), 0, 0, 0, false, ""},
  };
  for (auto& row : rows) {
    SCOPED_TRACE(row.text);
    EXPECT_EQ(row.value.asByte(), row.byte);
    EXPECT_EQ(row.value.asInt(), row.whole);
    if (row.number == row.number) {
      EXPECT_EQ(row.value.asDouble(), row.number);
      EXPECT_EQ(row.value.asFloat(), float(row.number));
    }
    EXPECT_EQ(row.value.asBool(), row.flag);
    EXPECT_EQ(row.value.asString(), row.text);
  }
}

TEST(Value, CopiesAreDeepAndMovedFromValuesAreNull) {
  Value first(ValueMap{{"list", Value(ValueVector{Value(1)})}});
  Value second = first;
  second.asValueMap()["list"].asValueVector()[0] = 2;
  EXPECT_EQ(first.asValueMap()["list"].asValueVector()[0].asInt(), 1);
  first = first;
  Value third = std::move(first);
  EXPECT_TRUE(first.isNull());
  third = std::move(third.asValueMap()["list"]);  // a part of itself
  EXPECT_EQ(third.asValueVector().size(), 1u);
  third = Value(third.asValueVector()[0]);
  EXPECT_EQ(third.asInt(), 1);
}

TEST(Value, DescribesNestedValuesWithTabs) {
  Value value(ValueVector{Value(1), Value(ValueMap{{"a", Value("b")}}), Value()});
  EXPECT_EQ(value.getDescription(), "\n[\n\t0: 1\n\t1: \n\t{\n\t\ta: b\n\t}\n\t2: \n]\n");
}

TEST(Utils, AtofCutsTheFractionButNotTheExponent) {
  struct {
    const char* text;
    double number;
  } rows[] = {{nullptr, 0},    {"", 0},       {"1.123456789", 1.1234567},          {"6.123234e-17", 6.123234e-17},
              {"-0.5x", -0.5}, {"1e3", 1000}, {"6.12323456789e-17", 6.1232345e-17}};
  for (auto& row : rows) EXPECT_EQ(utils::atof(row.text), row.number) << (row.text ? row.text : "null");
  EXPECT_EQ(utils::atof((std::string(300, '0') + "7.5").c_str()), 7.5);
}

TEST(Utils, NextPowerOfTwo) {
  const unsigned rows[][2] = {{0, 0}, {1, 1}, {2, 2}, {3, 4}, {64, 64}, {65, 128}, {1u << 31, 1u << 31}};
  for (auto& [x, power] : rows) EXPECT_EQ(ccNextPOT(x), power);
}
