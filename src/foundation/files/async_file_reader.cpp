/*
 * Reads an encrypted file in the background and gives its decrypted text, and separately lays JSON
 * text onto a described object. ReadJson lets one read run at a time for each reader. A read that
 * fails with a runtime_error or is cancelled is logged and gives nullopt, while ReadOnto answers
 * false when the text doesn't fit the type.
 */
#include "foundation/files/async_file_reader.hpp"

#include <filesystem>
#include <stdexcept>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "kernel/background.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle::zeph::inline util {
namespace {

/// The file's text; what it throws as a runtime_error is a line for the log.
std::string readFile(const std::string& path, std::string_view key) {
  // Stands before the try, so this message gets no prefix from the catch below.
  if (!std::filesystem::exists(path)) throw std::runtime_error("Invalid path. File not found. " + path);
  // Names the current stage for the catch, which puts it before the reason. It moves on once the
  // first block is known to be there.
  const char* failing = "Reading IV Key failed. ";
  try {
    Bytes content = FileUtil::Read(path);
    auto tooShort = [&] { return std::runtime_error(path + " has only " + toText(content.size()) + " bytes"); };
    if (content.size() < Crypto::aesBlock) throw tooShort();
    failing = "Reading encrypted file failed. ";
    // AES blocks have 16 bytes: a file of 10 fails at the IV, one of 20 has an IV but no full
    // block after it, and from 32 on decryption is tried.
    if (content.size() < 2 * Crypto::aesBlock) throw tooShort();
    return Crypto::DecryptText(content, key);
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(failing + std::string(error.what()));
  }
}

}  // namespace

AsyncFileReader::AsyncFileReader(std::string filePath, std::string encryptionKey, CrashReporter* crashes)
    : encryptionKey_(std::move(encryptionKey)), filePath_(std::move(filePath)), crashes_(crashes) {}

bool AsyncFileReader::FileExists() const {
  return std::filesystem::exists(filePath_);
}

Task<std::optional<std::string>> AsyncFileReader::ReadJson(CancelToken token) {
  // A second call on the same reader waits for its turn here instead of failing.
  co_await when([this] { return !reading_; }, token);
  While reading(reading_);
  // Checked outside the try, so a bad key reaches the caller as an exception and not as nullopt.
  Crypto::ReadAesKey(encryptionKey_);  // throws when it is none
  try {
    // The lambda takes copies of path and key, so the background work doesn't reach into this
    // reader.
    co_return co_await inBackground([path = filePath_, key = encryptionKey_] {
      return readFile(path, key);
    }).endedBy(token);
  } catch (const std::runtime_error& failure) {
    console::error(failure.what());
  } catch (const OperationCancelled&) {
    console::error("Reading encrypted file failed. It was cancelled: " + filePath_);
  }
  co_return std::nullopt;
}

bool AsyncFileReader::ReadOnto(const Description& type, void* object, std::string_view text) {
  JsonProblems problems = fromJson(type, object, text, filePath_, {});
  if (problems.empty()) return true;
  std::string failure = "Failed to cast read json. " + join(problems, "\n");
  console::error(failure);
  // The reporter is optional; without one, the problems go to the console only.
  if (crashes_) crashes_->report(std::make_exception_ptr(std::runtime_error("DataUtility.ReadObject: " + failure)));
  return false;
}

}  // namespace ladle::zeph::inline util
