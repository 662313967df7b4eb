#include "engine/foundation/text/xxtea.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using engine::Bytes, engine::xxtea_decrypt, engine::xxtea_encrypt;

Bytes bytes(std::string_view text) { return {text.begin(), text.end()}; }

TEST(CipherTest, MatchesAnIndependentImplementation) {
  const Bytes expected = {0x4e, 0xfd, 0x46, 0x8e, 0x1c, 0xe8, 0x44, 0xfb, 0x23, 0xbe, 0x4d, 0xdc};
  EXPECT_EQ(expected, xxtea_encrypt(bytes("Hello"), "0123456789abcdef"));
}

TEST(CipherTest, TextsOfEveryLengthComeBack) {
  for (std::size_t size = 1; size < 40; ++size) {
    const Bytes text(size, 0xA5);
    EXPECT_EQ(text, xxtea_decrypt(xxtea_encrypt(text, "key"), "key")) << size;
  }
}

TEST(CipherTest, AKeyCountsToItsSixteenthByteAndIsFilledUpWithZeros) {
  const Bytes text = bytes("text");
  EXPECT_EQ(xxtea_encrypt(text, "0123456789abcdef"), xxtea_encrypt(text, "0123456789abcdef more"));
  EXPECT_EQ(xxtea_encrypt(text, "short"), xxtea_encrypt(text, std::string("short\0\0", 7)));
}

TEST(CipherTest, AWrongKeyAndDamageGiveNothing) {
  Bytes cipher = xxtea_encrypt(bytes("a text of some length"), "key");
  EXPECT_FALSE(xxtea_decrypt(cipher, "another"));
  cipher.resize(cipher.size() - 4);
  EXPECT_FALSE(xxtea_decrypt(cipher, "key"));
  EXPECT_FALSE(xxtea_decrypt(bytes("1234"), "key"));
  EXPECT_FALSE(xxtea_decrypt({}, "key"));
}

}  // namespace
