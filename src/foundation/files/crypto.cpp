/*
 * Puts OpenSSL's digests, AES-CBC, key derivation, random bytes and Base64 behind plain functions,
 * where check turns a reported failure into a CryptoError. Encrypting and decrypting share one
 * routine, aes, and differ in its direction. EncryptText and DecryptText build the file format on
 * top of it: the vector in the first block, the encrypted text behind it.
 */
#include "foundation/files/crypto.hpp"

#include <algorithm>
#include <memory>

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace ladle::zeph::inline util {
namespace {

/// Left to itself, the library would clean up at the program's end before the last files are written in the background.
[[maybe_unused]] const int staysToTheEnd = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

void check(bool isFine, const char* failure) {
  if (!isFine) throw CryptoError(failure);
}

// The algorithm gives the size of the answer: 16 bytes for MD5, 32 for SHA-256.
Bytes digest(const EVP_MD* kind, BytesView data) {
  Bytes result(std::size_t(EVP_MD_get_size(kind)));
  check(EVP_Digest(data.data(), data.size(), result.data(), nullptr, kind, nullptr), "no digest of this kind");
  return result;
}

// The order matters: the values 0 and 1 go to OpenSSL as its flag for decrypting or encrypting.
enum class Direction { Decrypt, Encrypt };

// The length of the key alone chooses the variant of AES. ReadAesKey also relies on the throw for
// other lengths.
const EVP_CIPHER* cipherFor(BytesView key) {
  if (key.size() == 16) return EVP_aes_128_cbc();
  if (key.size() == 24) return EVP_aes_192_cbc();
  if (key.size() == 32) return EVP_aes_256_cbc();
  throw CryptoError("an AES key has 16, 24 or 32 bytes");
}

Bytes aes(Direction direction, BytesView data, BytesView key, BytesView vector, std::size_t reserved) {
  check(vector.size() == Crypto::aesBlock, "an AES vector has 16 bytes");

  // Frees the context also when one of the checks below throws.
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> run(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  check(run && EVP_CipherInit_ex(run.get(), cipherFor(key), nullptr, key.data(), vector.data(), int(direction)),
        "AES cannot be used here");
  // Padding adds 1 to 16 bytes, so one more block is always enough. For 20 bytes of text with 16
  // reserved, the buffer has 52 bytes; the two calls below write 16 each, and the result is cut to
  // 48.
  Bytes result(reserved + data.size() + Crypto::aesBlock);
  int size = 0, rest = 0;
  check(EVP_CipherUpdate(run.get(), result.data() + reserved, &size, data.data(), int(data.size())), "AES failed");
  // When decrypting, OpenSSL holds the last block back until this call, which checks its padding
  // and cuts it off. A wrong key or a damaged end usually shows here.
  check(EVP_CipherFinal_ex(run.get(), result.data() + reserved + size, &rest), "the padding is wrong");
  result.resize(reserved + std::size_t(size + rest));
  return result;
}

}  // namespace

Bytes Crypto::Md5(BytesView data) {
  return digest(EVP_md5(), data);
}
Bytes Crypto::Sha256(BytesView data) {
  return digest(EVP_sha256(), data);
}

std::string Crypto::Sha256Text(std::string_view text) {
  return ToHex(Sha256(AsBytes(text)));
}

std::string Crypto::ToHex(BytesView data) {
  constexpr const char* digits = "0123456789abcdef";
  std::string text;
  // The high half comes first: 0xA7 becomes "a7".
  for (std::uint8_t byte : data) text += {digits[byte >> 4], digits[byte & 15]};
  return text;
}

Bytes Crypto::DeriveKey(BytesView password, BytesView salt, int iterations, std::size_t size) {
  Bytes key(size);
  check(PKCS5_PBKDF2_HMAC_SHA1(reinterpret_cast<const char*>(password.data()), int(password.size()), salt.data(),
                               int(salt.size()), iterations, int(size), key.data()),
        "no key could be derived");
  return key;
}

Bytes Crypto::RandomBytes(std::size_t count) {
  Bytes bytes(count);
  check(RAND_bytes(bytes.data(), int(count)) == 1, "the system gives no random bytes");
  return bytes;
}

Bytes Crypto::EncryptAes(BytesView plain, BytesView key, BytesView vector, std::size_t reserved) {
  return aes(Direction::Encrypt, plain, key, vector, reserved);
}
Bytes Crypto::DecryptAes(BytesView encrypted, BytesView key, BytesView vector) {
  return aes(Direction::Decrypt, encrypted, key, vector, 0);
}

Bytes Crypto::EncryptText(std::string_view text, std::string_view key) {
  // Drawn anew for each call, so the same text under the same key gives different bytes each time.
  Bytes vector = RandomBytes(aesBlock);
  // Leaves room for the vector at the front, which saves copying the encrypted text into a second
  // buffer.
  Bytes content = EncryptAes(AsBytes(text), FromBase64(key), vector, vector.size());
  std::copy(vector.begin(), vector.end(), content.begin());
  return content;
}
std::string Crypto::DecryptText(BytesView content, std::string_view key) {
  // One block for the vector and at least one for the text, since padding fills a whole block even
  // for an empty text.
  check(content.size() >= 2 * aesBlock, "this is too short for an encrypted text");
  Bytes plain = DecryptAes(content.subspan(aesBlock), FromBase64(key), content.first(aesBlock));
  std::string_view text = AsText(plain);
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // a mark that other programs begin UTF-8 with
  return std::string(text);
}

Bytes Crypto::ReadAesKey(std::string_view base64) {
  Bytes key = FromBase64(base64);
  // Called just for its exception, so that a key of the wrong length fails here and not at its
  // first use.
  cipherFor(key);
  return key;
}

std::string Crypto::ToBase64(BytesView data) {
  // Each group of three bytes, begun or full, becomes four letters. For 16 bytes that is 6 groups,
  // so 24 letters and the zero, which the resize below cuts off.
  std::string text((data.size() + 2) / 3 * 4 + 1, '\0');  // with the zero that OpenSSL sets behind it
  int size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), data.data(), int(data.size()));
  text.resize(std::size_t(size));
  return text;
}

Bytes Crypto::FromBase64(std::string_view text) {
  // For "QUI=" this is 1: OpenSSL reports 3 bytes, and 2 are left. For "QQ==" it is 2, and 1 byte
  // is left.
  std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=');
  Bytes bytes(text.size() / 4 * 3);
  int size = text.size() % 4
                 ? -1
                 : EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
  check(size >= 0, "this is no Base64 text");
  bytes.resize(std::size_t(size) - padding);  // OpenSSL counts the bytes that the padding stands for
  return bytes;
}

}  // namespace ladle::zeph::inline util
