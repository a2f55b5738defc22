#pragma once
#include <stdexcept>
#include <string>

#include "kernel/replace_file.hpp"

/// The library's files: 16 random bytes, the vector, then the text in AES-CBC. The key is written in Base64. Any thread
/// may read and write.
namespace ladle::zeph::inline manifests {

/// Both hold their cause as a nested exception.
struct FileReaderException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
struct FileWriterException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct EncryptedFileReader {
  std::string filePath, encodeKey;

  /// Throws for a file that is missing or cut. Most often also for one of another key; else it answers nonsense.
  std::string Read() const;
};

struct EncryptedFileWriter {
  std::string filePath, encodeKey;
  OnDisk when = OnDisk::Soon;

  /// The old file stays until the new one is whole. Its folder must be there.
  void Write(const std::string& text) const;
  /// A missing one is no failure.
  void RemoveTargetFile() const;
};

}  // namespace ladle::zeph::inline manifests
