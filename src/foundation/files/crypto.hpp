#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "foundation/files/bytes.hpp"

namespace ladle::zeph::inline util {

/// A wrong key, damaged data, or an argument that makes no sense.
class CryptoError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// The usual algorithms under their names. Any thread may use them.
namespace Crypto {

Bytes Md5(BytesView data);
Bytes Sha256(BytesView data);
/// In 64 small hexadecimal digits.
std::string Sha256Text(std::string_view text);
/// PBKDF2 with HMAC-SHA-1.
Bytes DeriveKey(BytesView password, BytesView salt, int iterations, std::size_t size);
Bytes RandomBytes(std::size_t count);

constexpr std::size_t aesBlock = 16;
/// AES-CBC with PKCS#7 padding. Keys have 16, 24 or 32 bytes, vectors 16. The first `reserved` bytes of the answer are
/// left to the caller.
Bytes EncryptAes(BytesView plain, BytesView key, BytesView vector, std::size_t reserved = 0);
Bytes DecryptAes(BytesView encrypted, BytesView key, BytesView vector);
/// The key that is written in Base64.
Bytes ReadAesKey(std::string_view base64);

/// Bytes for a file: a random vector, then the text encrypted with it. The key is written in Base64.
Bytes EncryptText(std::string_view text, std::string_view key);
std::string DecryptText(BytesView content, std::string_view key);

/// Two small hexadecimal digits for each byte.
std::string ToHex(BytesView data);
std::string ToBase64(BytesView data);
Bytes FromBase64(std::string_view text);

}  // namespace Crypto

}  // namespace ladle::zeph::inline util
