/*
 * Encrypts with a key and a vector that both come from the password, so equal input gives equal
 * output in every run. File names depend on this: a file is found again by making its name once
 * more. The forms for text hash the password with SHA-256, pass the bytes to the forms for bytes,
 * and carry the encrypted result as Base64.
 */
#include "foundation/files/encryption.hpp"

#include <algorithm>

#include "foundation/files/crypto.hpp"

namespace ladle::zeph::inline util {
namespace {

/// Files of earlier versions are found by names that were made with it: it never changes.
constexpr std::uint8_t salt[] = {1, 2, 3, 4, 5, 6, 7, 8};
constexpr std::size_t keySize = 32;

/// Deriving is slow on purpose, and the same password comes again and again.
const Bytes& Derive(BytesView password) {
  // Each thread remembers one password, so no lock is needed. The test for an empty derived
  // catches the first call, where an empty password would equal the empty last.
  thread_local Bytes last, derived;
  if (derived.empty() || !std::ranges::equal(password, last)) {
    // 48 bytes in one go: Secret takes the first 32 as the key and the other 16 as the vector.
    derived = Crypto::DeriveKey(password, salt, 1000, keySize + Crypto::aesBlock);
    last.assign(password.begin(), password.end());
  }
  return derived;
}

struct Secret {
  explicit Secret(BytesView password) : all(Derive(password)) {}
  BytesView key() const { return BytesView(all).first(keySize); }
  BytesView vector() const { return BytesView(all).subspan(keySize); }
  // A copy, because the next other password on this thread overwrites what Derive refers to.
  Bytes all;
};

}  // namespace

Bytes Encryption::Encrypt(BytesView bytesToBeEncrypted, BytesView passwordBytes) {
  Secret secret(passwordBytes);
  return Crypto::EncryptAes(bytesToBeEncrypted, secret.key(), secret.vector());
}
Bytes Encryption::Decrypt(BytesView bytesToBeDecrypted, BytesView passwordBytes) {
  Secret secret(passwordBytes);
  return Crypto::DecryptAes(bytesToBeDecrypted, secret.key(), secret.vector());
}

std::string Encryption::Encrypt(std::string_view plainText, std::string_view password) {
  return Crypto::ToBase64(Encrypt(AsBytes(plainText), Crypto::Sha256(AsBytes(password))));
}
std::string Encryption::Decrypt(std::string_view encryptedText, std::string_view password) {
  return std::string(AsText(Decrypt(Crypto::FromBase64(encryptedText), Crypto::Sha256(AsBytes(password)))));
}

std::string Encryption::GenerateSlug(std::string_view phrase) {
  std::string slug(phrase);
  // Base64 uses "/" as a letter, which would split the name into folders. Without it the name can
  // no longer be decrypted, only made again and compared.
  std::erase_if(slug, [](char letter) { return letter == '/' || letter == '\0'; });
  return slug;
}

std::string DataUtility::GenerateEncryptedFileNameWithExtension(std::string_view fileName,
                                                                std::string_view encryptionKey) {
  return Encryption::GenerateSlug(Encryption::Encrypt(fileName, encryptionKey)) + ".json";
}

}  // namespace ladle::zeph::inline util
