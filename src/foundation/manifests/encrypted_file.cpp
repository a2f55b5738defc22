#include "foundation/manifests/encrypted_file.hpp"

#include <filesystem>
#include <mutex>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "kernel/replace_file.hpp"

namespace ladle::zeph::inline manifests {

std::string EncryptedFileReader::Read() const {
  if (!std::filesystem::is_regular_file(filePath)) throw FileReaderException("Invalid file path: " + filePath);
  Crypto::ReadAesKey(encodeKey);  // one that is none is not the file's fault
  try {
    return Crypto::DecryptText(FileUtil::Read(filePath), encodeKey);
  } catch (const std::runtime_error&) {
    std::throw_with_nested(FileReaderException("Reading encrypted file failed"));
  }
}

void EncryptedFileWriter::Write(const std::string& text) const {
  Bytes content = Crypto::EncryptText(text, encodeKey);
  static std::mutex turn;  // two writers of one file would share the unfinished one
  std::lock_guard lock(turn);
  FileReplacement file(filePath);
  try {
    file.write(AsText(content), when);
    file.putInPlace();
  } catch (const std::runtime_error&) {
    std::throw_with_nested(FileWriterException("Writing encrypted file failed"));
  }
}

void EncryptedFileWriter::RemoveTargetFile() const {
  FileUtil::Delete(filePath);
}

}  // namespace ladle::zeph::inline manifests
