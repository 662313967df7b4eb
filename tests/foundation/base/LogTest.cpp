#include "engine/foundation/base/log.h"

#include <gtest/gtest.h>

#include <string>

using engine::log;

TEST(Log, ReceiverGetsWholeLinesOnceAndLongOnesCut) {
  std::string got;
  engine::setLogReceiver([&got](const char* line) {
    got += line;
    log("logged by the receiver");
  });
  testing::internal::CaptureStdout();
  log("%d of %s", 3, "four");
  EXPECT_EQ(got, "3 of four\n");
  got.clear();
  log("%s", std::string(20000, 'x').c_str());
  EXPECT_EQ(got, std::string(16380, 'x') + "\n");
  engine::setLogReceiver(nullptr);
  got.clear();
  log("last");
  EXPECT_EQ(got, "");
  std::string printed = testing::internal::GetCapturedStdout();
  EXPECT_TRUE(printed.starts_with("3 of four\nlogged by the receiver\nxxx"));
  EXPECT_TRUE(printed.ends_with("x\nlogged by the receiver\nlast\n"));
}
