#pragma once
#include <string>
#include <string_view>

#include "foundation/files/bytes.hpp"

namespace ladle::zeph::inline util {

/// Encrypts with a password, the same in every run: for names that hide what they stand for and are found again. What
/// deserves a real secret goes into an encrypted file instead (async_file_writer.hpp).
namespace Encryption {

/// In Base64. Decrypting throws CryptoError where the password is another or the text is damaged.
std::string Encrypt(std::string_view plainText, std::string_view password);
std::string Decrypt(std::string_view encryptedText, std::string_view password);
Bytes Encrypt(BytesView bytesToBeEncrypted, BytesView passwordBytes);
Bytes Decrypt(BytesView bytesToBeDecrypted, BytesView passwordBytes);

/// Without what a file name may not hold.
std::string GenerateSlug(std::string_view phrase);

}  // namespace Encryption

namespace DataUtility {
std::string GenerateEncryptedFileNameWithExtension(std::string_view fileName, std::string_view encryptionKey);
}

}  // namespace ladle::zeph::inline util
