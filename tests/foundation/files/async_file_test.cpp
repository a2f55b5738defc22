/*
 * Checks the encrypted file writer and reader against each other and against the openssl tool. A
 * file is a 16-byte IV followed by AES-256-CBC ciphertext. The fixture owns the loop, a temporary
 * folder, one writer and the latest reader, and wait() turns frames until a task has a result or
 * an exception. The tests go through queued, cancelled and removed writes, damaged files and bad
 * keys, and look at what is then on the disk.
 */
#include <cstdlib>
#include <thread>

#include <gmock/gmock.h>

#include "foundation/files/async_file_reader.hpp"
#include "foundation/files/async_file_writer.hpp"
#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/loop.hpp"
#include "services/crashes/crash_reports.hpp"
#include "support/full_disk.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

struct Save {
  int level = 0;
  std::string name;
  DESCRIBED(Save);
};
FIELDS(Save, level, name)

struct AsyncFiles : testing::Test {
  static constexpr const char* key = "AAECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh8=";  // the bytes 0 to 31

  AsyncFiles() { console::setEcho(console::Echo::Off); }
  ~AsyncFiles() override { console::setEcho(console::Echo::All); }

  /// Lets frames pass until the task is done.
  template <class T>
  T wait(Task<T> task) {
    std::optional<T> result;
    std::exception_ptr failure;
    auto waiter = makeOwned<Waiter>();
    waiter->keep(std::move(task), result, failure).forget();
    // File work can run in the background in real time while the loop's clock is virtual, so each
    // frame is followed by a real millisecond of sleep. After 5000 rounds without an outcome,
    // result.value() throws and the test fails instead of hanging.
    for (int i = 0; i < 5000 && !result && !failure; ++i) {
      loop.frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (failure) std::rethrow_exception(failure);
    return std::move(result.value());
  }
  // The coroutine writes into locals of wait() through references. The waiter is declared after
  // those locals and so is destroyed before them.
  struct Waiter : Lifetime {
    template <class T>
    Task<> keep(Task<T> task, std::optional<T>& result, std::exception_ptr& failure) {
      try {
        result = co_await std::move(task);
      } catch (...) {
        failure = std::current_exception();
      }
    }
  };
  std::optional<std::string> read(const char* withKey = key) { return wait(makeReader(withKey)->ReadJson()); }
  Owned<AsyncFileReader>& makeReader(const char* withKey = key) {
    // The reader is kept in the fixture, so it is still there while the returned task runs; making
    // another replaces it.
    return reader = makeOwned<AsyncFileReader>(path, withKey, &crashes);
  }
  // Decrypts the file without the project's own code. The tool wants key and IV in hexadecimal, so
  // the key goes from Base64 through od, and the IV is taken from the first 16 bytes of the file.
  std::string decryptOutside() {
    std::string command = "cd '" + folder.path().string() + "' && openssl enc -d -aes-256-cbc -K $(printf %s " + key +
                          " | openssl base64 -d -A | od -An -v -tx1 | tr -d ' \\n')"
                          " -iv $(head -c 16 save | od -An -v -tx1 | tr -d ' \\n') -in cut -out plain";
    // The tool must see only the ciphertext, so the IV in front is cut off.
    FileUtil::Write(folder.path() / "cut", BytesView(FileUtil::Read(path)).subspan(16));
    EXPECT_EQ(std::system(command.c_str()), 0);
    return std::string(AsText(FileUtil::Read(folder.path() / "plain")));
  }

  Loop loop{std::make_unique<VirtualClock>()};
  // The order of the members matters: path and crashes are initialised from folder, and writer
  // from path.
  TemporaryFolder folder;
  std::string path = folder.path() / "save";
  CrashReports crashes{folder.path() / "crashes"};
  Owned<AsyncFileWriter> writer = makeOwned<AsyncFileWriter>(path, key);
  Owned<AsyncFileReader> reader;
  std::string logged;
  Subscription log = console::listen([this](auto, std::string_view text) { (logged += text) += '\n'; });
};

TEST_F(AsyncFiles, OthersCanReadWhatWeWrite) {
  std::string text = std::string(990, 'x') + "Grüße 🥘";  // 1001 bytes
  // The second round writes over an existing file, the first creates it.
  for (int i = 0; i < 2; ++i) {
    WriteResult result = wait(writer->WriteJson({}, text));
    EXPECT_TRUE(result.completed && result.wroteItself);
    EXPECT_EQ(decryptOutside(), text);
  }
  Bytes first = FileUtil::Read(path);
  // After the 16 bytes of IV, padding fills the text up to 63 blocks of 16 bytes, 1008 in all.
  EXPECT_EQ(first.size(), 16u + 1008u);
  wait(writer->WriteJson({}, text));
  Bytes second = FileUtil::Read(path);
  // A fresh IV for each write makes equal texts differ from the start: block 0 is the IV itself,
  // 16 and 32 are the first two blocks of ciphertext.
  for (std::size_t block : {0, 16, 32}) EXPECT_NE(AsText(first).substr(block, 16), AsText(second).substr(block, 16));
  EXPECT_EQ(read(), text);
}

TEST_F(AsyncFiles, TheNewestOfManyTextsWins) {
  // Background work now runs in step with the loop, so what is on the disk after each frame can be
  // foretold.
  loop.setBackground(Loop::Background::InStep);
  auto stored = [this] { return Crypto::DecryptText(FileUtil::Read(path), key); };
  auto a = writer->WriteJson({}, "A"), b = writer->WriteJson({}, "B"), c = writer->WriteJson({}, "C");
  // The first write happens within the call itself, before any frame; B and C come while it is
  // still unfinished and have to wait.
  EXPECT_EQ(stored(), "A");
  loop.frame();
  EXPECT_EQ(stored(), "C") << "B never reaches the disk";
  WriteResult results[] = {wait(std::move(a)), wait(std::move(b)), wait(std::move(c))};
  EXPECT_TRUE(results[0].completed && results[0].wroteItself);
  // B was replaced by C, yet both tasks report completed. Neither wrote itself, so a caller can
  // tell that its text was superseded or carried out by another run.
  for (int i : {1, 2}) EXPECT_TRUE(results[i].completed && !results[i].wroteItself);
}

TEST_F(AsyncFiles, AQueuedTextIsWrittenEvenWhenTheOneBeforeWasCancelled) {
  wait(writer->WriteJson({}, "old"));
  CancelSource cancel;
  auto first = writer->WriteObject(cancel.token(), Save{1, "first"});
  auto second = writer->WriteObject({}, Save{2, "second"});
  // The token belongs to the first write alone; the second, queued behind it, must still be
  // written.
  cancel.cancel();
  EXPECT_FALSE(wait(std::move(first)));
  EXPECT_TRUE(wait(std::move(second)));
  EXPECT_EQ(wait(makeReader()->ReadObject<Save>())->level, 2);

  auto running = writer->WriteObject({}, Save{3, "third"});
  // The source stays cancelled from above, so this write is refused although it was queued last,
  // and it must not push out the third.
  auto cancelled = writer->WriteObject(cancel.token(), Save{4, "fourth"});
  EXPECT_FALSE(wait(std::move(cancelled)));
  wait(std::move(running));
  EXPECT_EQ(wait(makeReader()->ReadObject<Save>())->level, 3);
  // With no other write under way a cancelled token is respected as well: the level stays 3.
  EXPECT_FALSE(wait(writer->WriteObject(cancel.token(), Save{5, "fifth"})));
  EXPECT_EQ(wait(makeReader()->ReadObject<Save>())->level, 3);
}

TEST_F(AsyncFiles, WhatWaitsIsWrittenWhenItsWriterEnds) {
  writer->WriteJson({}, "running").forget();
  writer->WriteJson({}, "waiting").forget();
  // Nobody holds the tasks any more, and the writer goes while the first text may still be on its
  // way. The waiting text must not be lost with it.
  writer.reset();
  // There is no task left to wait for, so the file is read again and again until the last text
  // shows up.
  for (int i = 0; i < 5000 && read() != "waiting"; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_EQ(read(), "waiting");
}

TEST_F(AsyncFiles, ARemovedFileStaysAway) {
  writer->RemoveTargetFile();  // nothing there yet
  auto running = writer->WriteJson({}, "running"), waiting = writer->WriteJson({}, "waiting");
  // Removal counts for the write that is running and for the one that waits: both tasks end, but
  // neither may bring the file back.
  writer->RemoveTargetFile();
  wait(std::move(running));
  wait(std::move(waiting));
  EXPECT_FALSE(makeReader()->FileExists());
  wait(writer->WriteJson({}, "new"));
  EXPECT_EQ(read(), "new");
}

TEST_F(AsyncFiles, FailuresLeaveTheOldText) {
  wait(writer->WriteJson({}, "old"));
  // Eight Base64 characters are too few for the 32 bytes of an AES-256 key.
  writer = makeOwned<AsyncFileWriter>(path, "AAECAw==");
  EXPECT_THROW(wait(writer->WriteJson({}, "new")), CryptoError);
  // The second try shows that a failed write does not leave the writer stuck as busy.
  EXPECT_THROW(wait(writer->WriteJson({}, "new")), CryptoError);
  EXPECT_EQ(read(), "old");
  // The parent folder does not exist and the writer does not create it.
  writer = makeOwned<AsyncFileWriter>(folder.path() / "none/save", key);
  EXPECT_THROW(wait(writer->WriteJson({}, "new")), std::system_error);

  // A folder that is not empty occupies the target path. It is moved aside under the name with
  // ".damaged", contents included, and the write goes through.
  std::filesystem::create_directories(folder.path() / "taken/by a folder");
  writer = makeOwned<AsyncFileWriter>(folder.path() / "taken", key);
  EXPECT_TRUE(wait(writer->WriteJson({}, "new")).completed);
  EXPECT_TRUE(std::filesystem::exists(folder.path() / "taken.damaged/by a folder"));
  {
    FullDiskAt full(8);
    // A full disk gives completed == false and a log line, not an exception as the bad key and the
    // missing folder do.
    EXPECT_FALSE(wait(writer->WriteJson({}, "newer")).completed);
  }
  EXPECT_THAT(logged, StartsWith("Writing encrypted json failed. "));
  EXPECT_FALSE(std::filesystem::exists(folder.path() / "taken.new"));
}

TEST_F(AsyncFiles, TellWhatCannotBeRead) {
  EXPECT_EQ(read(), std::nullopt);
  EXPECT_EQ(logged, "Invalid path. File not found. " + path + "\n");
  wait(writer->WriteJson({}, "{\"level\": \"high\"}"));

  Bytes whole = FileUtil::Read(path);
  // The file is 48 bytes long: 16 of IV and 32 for the 17 bytes of text after padding. Sizes 0 and
  // 15 are too short for the IV, 16 leaves no ciphertext, and 47 leaves 31 bytes, which is no
  // whole number of blocks.
  const std::pair<std::size_t, const char*> cuts[] = {{0, "Reading IV Key failed. "},
                                                      {15, "Reading IV Key failed. "},
                                                      {16, "Reading encrypted file failed. "},
                                                      {whole.size() - 1, "Reading encrypted file failed. "}};
  for (auto [size, complaint] : cuts) {
    logged.clear();
    FileUtil::Write(path, BytesView(whole).first(size));
    EXPECT_EQ(read(), std::nullopt);
    EXPECT_THAT(logged, StartsWith(complaint)) << size;
  }
  FileUtil::Write(path, whole);
  // Only inequality can be asked for: a wrong key mostly breaks the padding, but now and then the
  // padding fits by chance and garbage comes out.
  EXPECT_NE(read("HwECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh8="), "{\"level\": \"high\"}");
  makeReader("no key");
  // The same reader is asked twice, so an exception must not leave it busy.
  for (int i = 0; i < 2; ++i) EXPECT_THROW(wait(reader->ReadJson()), CryptoError);

  logged.clear();
  // The text decrypts well, but "high" is no number for level, so the object is empty and the
  // failure goes both to the console and to the crash reports.
  EXPECT_FALSE(wait(makeReader()->ReadObject<Save>()));
  EXPECT_THAT(logged, StartsWith("Failed to cast read json. "));
  EXPECT_THAT(std::string(AsText(FileUtil::Read(folder.path() / "crashes"))),
              HasSubstr("DataUtility.ReadObject: Failed to cast read json. "));
}

TEST_F(AsyncFiles, ContainersMakeThem) {
  Container container;
  container.bindFactory<AsyncFileWriter, IAsyncFileWriter>();
  container.bindFactory<AsyncFileReader, IAsyncFileReader>();
  container.start();
  struct Saver {
    // The factories take file name and key at the time of the call, while the container supplies
    // the rest.
    INJECTED(Saver, (AsyncFileWriterFactory writers, AsyncFileReaderFactory readers))
        : writer(writers("file", key)), reader(readers("file", key)) {}
    Owned<IAsyncFileWriter> writer;
    Owned<IAsyncFileReader> reader;
  };
  auto saver = container.make<Saver>();
  EXPECT_EQ(saver->writer->FilePath(), saver->reader->FilePath());
}

}  // namespace
