#pragma once
#include <memory>
#include <optional>
#include <string>

#include "kernel/injection/injected.hpp"
#include "kernel/json.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline util {

struct WriteResult {
  bool completed = false;    // neither cancelled nor failed
  bool wroteItself = false;  // and not just handed to the write that was under way
};

/// Keeps one text in one encrypted file. Texts that come while it writes wait, and only the newest of them is written.
///
/// The file begins with 16 random bytes, the vector; the rest is the text in AES-CBC with PKCS#7 padding. The key is
/// given as Base64. Until the new content is whole and on the disk, the old one stays.
class IAsyncFileWriter : public Lifetime {
 public:
  virtual ~IAsyncFileWriter() = default;
  virtual const std::string& FilePath() const = 0;
  /// Throws for a key that is none, and where no file can be made; other failures are logged.
  virtual Task<WriteResult> WriteJson(CancelToken token, std::string plainText) = 0;
  /// Whether the object, or a newer one, is in the file now.
  template <class T>
  Task<bool> WriteObject(CancelToken token, const T& target) {
    return WriteLatest(std::move(token), toJson(target));
  }
  /// Nothing that was to be written before brings it back.
  virtual void RemoveTargetFile() = 0;

 protected:
  virtual Task<bool> WriteLatest(CancelToken token, std::string json) = 0;
};

class AsyncFileWriter : public IAsyncFileWriter {
 public:
  INJECTED(AsyncFileWriter, (std::string filePath, std::string encryptionKey));
  /// What still waits is written all the same.
  ~AsyncFileWriter() override;

  const std::string& FilePath() const override { return filePath_; }
  Task<WriteResult> WriteJson(CancelToken token, std::string plainText) override;
  void RemoveTargetFile() override;

 protected:
  struct Waiting {
    std::string text;
    CancelToken token;
  };

  Task<bool> WriteLatest(CancelToken token, std::string json) override;

  std::string encryptionKey_, filePath_;
  bool currentlyOngoing_ = false;
  bool lastResult_ = false;  // of the write that ended last
  std::optional<Waiting> nextInQueue_;

 private:
  struct Disk;
  Task<bool> Write(Waiting next);
  std::shared_ptr<Disk> disk_;
};

/// What is bound with bindFactory<AsyncFileWriter, IAsyncFileWriter>(), or with a class derived from it.
using AsyncFileWriterFactory = Factory<IAsyncFileWriter, std::string, std::string>;

}  // namespace ladle::zeph::inline util
