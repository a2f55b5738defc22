#pragma once
#include <optional>
#include <string>

#include "kernel/injection/injected.hpp"
#include "kernel/json.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline util {

/// Reads what an IAsyncFileWriter has written with the same key. Reads of one reader take turns.
class IAsyncFileReader : public Lifetime {
 public:
  virtual ~IAsyncFileReader() = default;
  virtual const std::string& FilePath() const = 0;
  virtual bool FileExists() const = 0;
  /// None, and a line in the log, where there is no such file or it cannot be read. Throws for a key that is none.
  virtual Task<std::optional<std::string>> ReadJson(CancelToken token = {}) = 0;
  /// None also where the text does not describe a whole T.
  template <class T>
  Task<std::optional<T>> ReadObject() {
    std::optional<std::string> text = co_await ReadJson();
    T object{};
    if (!text || !ReadOnto(describe<T>(), &object, *text)) co_return std::nullopt;
    co_return std::move(object);
  }

 protected:
  virtual bool ReadOnto(const Description& type, void* object, std::string_view text) = 0;
};

class AsyncFileReader : public IAsyncFileReader {
 public:
  INJECTED(AsyncFileReader, (std::string filePath, std::string encryptionKey, CrashReporter* crashes));

  const std::string& FilePath() const override { return filePath_; }
  bool FileExists() const override;
  Task<std::optional<std::string>> ReadJson(CancelToken token = {}) override;

 protected:
  bool ReadOnto(const Description& type, void* object, std::string_view text) override;

  std::string encryptionKey_, filePath_;
  bool reading_ = false;

 private:
  CrashReporter* crashes_;
};

/// What is bound with bindFactory<AsyncFileReader, IAsyncFileReader>(), or with a class derived from it.
using AsyncFileReaderFactory = Factory<IAsyncFileReader, std::string, std::string>;

}  // namespace ladle::zeph::inline util
