#include "engine/foundation/base/Data.h"

#include <gtest/gtest.h>

using engine::Data;

TEST(Data, CopiesAreIndependentAndMovedFromBuffersAreEmpty) {
  const unsigned char bytes[] = {1, 2, 3};
  Data first;
  first.copy(bytes, 3);
  Data second = first;
  second.getBytes()[0] = 9;
  EXPECT_EQ(first.getBytes()[0], 1);
  Data third = std::move(first);
  EXPECT_TRUE(first.isNull());
  EXPECT_EQ(third.getSize(), 3);
  third.copy(third.getBytes() + 1, 2);
  EXPECT_EQ(third.getBytes()[0], 2);
  third.copy(bytes, 0);
  EXPECT_TRUE(third.isNull());
}
