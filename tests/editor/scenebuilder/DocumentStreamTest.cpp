/*
 * Pins the binary format from both sides: the stream decodes bytes laid out by hand, and the
 * Writer must produce such bytes, so the two can't share a mistake unnoticed.
 */
#include "tests/editor/scenebuilder/Documents.h"

namespace documents {

TEST(DocumentStreamTest, ReadsBytesThatWereWrittenByHand) {
  // An integer is a run of zero bits, a one, and as many digits, low bit first, starting on a
  // fresh byte. 0x14 holds 5, which is 4 unsigned and 2 signed. The text of three bytes ends for
  // the caller at its zero, but the stream moves past 'b' to the 7.
  const Bytes bytes = {0x01, 0x14, 0x02, 0x06, 0x00, 0x01, 0x00,                    // 0, 4, -1, 1, 255
                       0,    1,    2,    3,    4,    0x14, 9,    0, 0, 0x20, 0x40,  // 0, 1, -1, 0.5, 2, 2.5
                       0,    0,    0,    3,    'a',  0,    'b',  7};
  DocumentStream stream;
  stream.open(bytes);
  for (int number : {0, 4}) EXPECT_EQ(number, stream.readInt(false));
  for (int number : {-1, 1}) EXPECT_EQ(number, stream.readInt(true));
  EXPECT_EQ(255, stream.readInt(false));
  for (float number : {0.f, 1.f, -1.f, 0.5f, 2.f, 2.5f}) EXPECT_EQ(number, stream.readFloat());
  EXPECT_EQ("", stream.readUTF8());
  EXPECT_EQ("a", stream.readUTF8());
  EXPECT_TRUE(stream.readBool());
  EXPECT_TRUE(stream.ok());
  // Reading past the end yields 0 and sets the failure.
  EXPECT_EQ(0, stream.readInt(false));
  EXPECT_EQ("it ends too early", stream.getFailure());
}

TEST(DocumentStreamTest, TheWriterOfTheTestsAgreesWithADocumentWrittenByHand) {
  const Bytes bytes = {'i',  'b',  'c',  'c',  0x0c, 0,                                        // version 5, no script
                       0x06, 0,    6,    'C',  'C',  'N', 'o', 'd', 'e', 0, 3, 't', 'a', 'g',  // two strings
                       0x01, 0x02,                                                             // no timelines
                       0x01, 0x01, 0x01, 0x02, 0x01,   // the class, no outlet, no tracks, one property
                       0x1c, 0x02, 0,    0x04, 0x01};  // an integer, "tag", all platforms, -2; no children
  EXPECT_EQ(bytes, bytesOf({.root = {.properties = {tag(-2)}}}));
}

}  // namespace documents
