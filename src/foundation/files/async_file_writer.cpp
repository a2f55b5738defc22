/*
 * Writes texts to one encrypted file in the background, with one WriteJson call at a time driving
 * the loop. That call hands its text to a Disk job through Write; calls that come meanwhile leave
 * theirs in nextInQueue_, where a newer text takes the place of an older one until the loop picks
 * it up. The jobs share Disk with the writer and may outlive it. The numbers in Disk decide which
 * text may still reach the file.
 */
#include "foundation/files/async_file_writer.hpp"

#include <atomic>
#include <mutex>
#include <system_error>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "kernel/background.hpp"
#include "kernel/console.hpp"
#include "kernel/replace_file.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline util {

/// The file as background threads write it. Texts are numbered, so that none ever replaces a newer one.
struct AsyncFileWriter::Disk {
  std::string path;
  long latest = 0;                  // of the main thread
  std::atomic<long> withdrawn = 0;  // this one and all before it
  std::mutex sync;
  long written = 0;

  // The lock lets one job at a time touch the file. If job 5 got it first, written is 5 and job 4
  // gives up.
  bool replace(long number, BytesView content) {
    std::lock_guard lock(sync);
    if (number < written || number <= withdrawn) return false;
    FileReplacement fresh(path);
    try {
      fresh.write(AsText(content), OnDisk::Now);
      // The text may have been withdrawn while it was being written, so this is asked again just
      // before the old file is replaced.
      if (number <= withdrawn) return false;
      fresh.putInPlace();
      written = number;
      return true;
    } catch (const std::system_error& error) {
      console::error("Writing encrypted json failed. " + std::string(error.what()));
      return false;
    }
  }

  static auto job(std::shared_ptr<Disk> disk, std::string text, std::string key) {
    // Taken in the calling thread and not when the job runs, so the numbers follow the order of
    // the calls whichever job starts first.
    long number = ++disk->latest;
    return [disk = std::move(disk), number, text = std::move(text), key = std::move(key)] {
      return disk->replace(number, Crypto::EncryptText(text, key));
    };
  }
};

AsyncFileWriter::AsyncFileWriter(std::string filePath, std::string encryptionKey)
    : encryptionKey_(std::move(encryptionKey)), filePath_(std::move(filePath)), disk_(std::make_shared<Disk>()) {
  disk_->path = filePath_;
}

AsyncFileWriter::~AsyncFileWriter() {
  if (!nextInQueue_ || nextInQueue_->token.isCancelled()) return;
  // The job owns copies of all it uses, because the writer is gone when it runs.
  inBackground([path = filePath_, write = Disk::job(disk_, std::move(nextInQueue_->text), encryptionKey_)] {
    try {
      write();
    } catch (...) {  // nobody waits for it any more
      console::report(std::current_exception(), "writing " + path);
    }
  });
}

Task<WriteResult> AsyncFileWriter::WriteJson(CancelToken token, std::string plainText) {
  if (currentlyOngoing_) {
    nextInQueue_ = {std::move(plainText), token};
    bool isIdle = co_await nextFrameWhen([this] { return !currentlyOngoing_; }, std::move(token)).quietly();
    co_return WriteResult{isIdle, false};
  }
  currentlyOngoing_ = true;
  bool isAllWritten = true;
  std::exception_ptr failure;
  std::optional<Waiting> next = Waiting{std::move(plainText), std::move(token)};
  // The exchange empties the slot. An optional that was merely moved from still counts as full,
  // and the loop would go on with a hollow text.
  for (; next; next = std::exchange(nextInQueue_, {})) {
    try {
      lastResult_ = co_await Write(std::move(*next));
    } catch (const std::exception&) {  // thrown again below, when the newer text has had its turn
      lastResult_ = false;
      failure = std::current_exception();
    }
    isAllWritten = isAllWritten && lastResult_;
  }
  // This comes before the rethrow, or later calls would queue behind a loop that no longer runs.
  currentlyOngoing_ = false;
  if (failure) std::rethrow_exception(failure);
  co_return WriteResult{isAllWritten, isAllWritten};
}

Task<bool> AsyncFileWriter::Write(Waiting next) {
  if (next.token.isCancelled()) co_return false;
  auto writing = inBackground(Disk::job(disk_, std::move(next.text), encryptionKey_));
  // Disk::job has just raised latest, and nothing was awaited since, so this is the number of the
  // job above.
  long number = disk_->latest;
  std::optional<bool> isWritten = co_await writing.endedBy(next.token).quietly();
  // A cancelled wait does not stop the job itself; withdrawing its number keeps it from replacing
  // the file later.
  if (!isWritten) disk_->withdrawn = number;
  co_return isWritten.value_or(false);
}

Task<bool> AsyncFileWriter::WriteLatest(CancelToken token, std::string json) {
  WriteResult result = co_await WriteJson(token, std::move(json));
  // A text that was handed over has wroteItself false, so the result of the loop's last write
  // answers for it.
  co_return !token.isCancelled() && (result.wroteItself || lastResult_);
}

void AsyncFileWriter::RemoveTargetFile() {
  nextInQueue_.reset();
  // Withdrawn before the lock is taken: a job that has yet to check gives up, and one past its
  // check finishes first, so that its file is deleted here.
  disk_->withdrawn = disk_->latest;
  std::lock_guard lock(disk_->sync);
  FileUtil::Delete(filePath_);
}

}  // namespace ladle::zeph::inline util
