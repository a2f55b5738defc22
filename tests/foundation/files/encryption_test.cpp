/*
 * Checks the text encryption behind file names: the same text and key give the same result, and
 * damaged input raises CryptoError.
 */
#include "foundation/files/encryption.hpp"

#include <gtest/gtest.h>

#include "foundation/files/crypto.hpp"

using namespace ladle::zeph;

TEST(Encryption, MakesTheSameNamesForEver) {
  // The literal must stay as it is; another result would mean that files stored under the old name
  // are no longer found.
  EXPECT_EQ(DataUtility::GenerateEncryptedFileNameWithExtension("user1_World1", "key"), "6vPRTvQogZ4dnZl6M+Fng==.json");
  EXPECT_NE(Encryption::Encrypt("user1", "key"), Encryption::Encrypt("user1", "kez"));
  EXPECT_EQ(Encryption::GenerateSlug("a/b/c"), "abc");
}

TEST(Encryption, GoesBothWays) {
  for (std::string text : {"", "sixteen letters!", "Grüße 🥘", "a somewhat longer text than one block"}) {
    std::string encrypted = Encryption::Encrypt(text, "secret");
    // Padding adds 1 to 16 bytes, so an empty text takes 16 and one of exactly 16 letters takes
    // 32.
    EXPECT_EQ(Crypto::FromBase64(encrypted).size(), 16 * (text.size() / 16 + 1)) << text;
    EXPECT_EQ(Encryption::Decrypt(encrypted, "secret"), text);
  }
  EXPECT_THROW(Encryption::Decrypt(Encryption::Encrypt("text", "secret"), "guess"), CryptoError);
  // "AAAA" is proper Base64 but holds only 3 bytes, less than one block.
  for (const char* damaged : {"", "abc", "a b=", "AAAA", "????????????????????????"})
    EXPECT_THROW(Encryption::Decrypt(damaged, "secret"), CryptoError) << damaged;
}
