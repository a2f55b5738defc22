/*
 * Checks the logger from the call to the file on disk. start() builds a container with the logger
 * and opens a session, end() destroys the container, which writes what is still waiting, and
 * returns the newest file without its dates. Each session has a numbered file in the archive
 * folder. The tests cover formatting, batching by count and by interval, the archive, console
 * output, several threads and places where no file can be written.
 */
#include <chrono>
#include <regex>
#include <thread>

#include <gmock/gmock.h>
#include <sys/stat.h>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "foundation/logging/log_file_io.hpp"
#include "foundation/logging/log_message.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/logging/logger_installer.hpp"
#include "foundation/logging/zeph_logger.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"
#include "services/crashes/crash_reports.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

using namespace std::chrono_literals;

struct Logging : testing::Test {
  Logging() {
    console::setEcho(console::Echo::Off);
    // Long enough that no test sees a save by time unless it sets a shorter interval itself.
    settings.autoSaveInterval = 60'000;
  }
  ~Logging() override { console::setEcho(console::Echo::All); }

  IZephLogger& start() {
    container = std::make_unique<Container>();
    // The crash reporter belongs to the fixture, so its file can still be read when the container
    // is gone.
    container->bindInstance<CrashReporter>(crashes);
    container->install<ZephLoggerInstaller>(settings, folder.path().string());
    container->start();
    return container->get<IZephLogger>();
  }
  /// What the session's file holds, without the dates.
  std::string end() {
    // Reading comes after the reset, because lines may wait in memory until the session ends.
    container.reset();
    return withoutDates(newest());
  }
  std::string newest() {
    std::vector<std::string> files = archive();
    return files.empty() ? "" : read(files.back());
  }
  /// Whether the line is written soon, while the session goes on.
  bool comes(const std::string& line) {
    // The writing happens on another thread, so the file is looked at every millisecond, up to
    // 5000 times.
    for (int i = 0; i < 5000; ++i, std::this_thread::sleep_for(1ms))
      if (newest().find(line + "\n") != std::string::npos) return true;
    return false;
  }
  static std::string withoutDates(const std::string& text) {
    return std::regex_replace(text, std::regex(R"(\d{8} \d\d:\d\d:\d\d\.\d{3} \| )"), "");
  }
  std::string read(const std::string& name) {
    return std::string(AsText(FileUtil::Read(folder.path() / "archive" / name)));
  }
  std::vector<std::string> archive() {
    std::vector<std::string> names;
    for (auto& entry : std::filesystem::directory_iterator(folder.path() / "archive"))
      names.push_back(entry.path().filename());
    // Shorter names come first, so that zeph3.log stands before zeph12.log; newest() relies on the
    // highest number being last.
    std::sort(names.begin(), names.end(),
              [](auto& a, auto& b) { return std::pair(a.size(), a) < std::pair(b.size(), b); });
    return names;
  }

  TemporaryFolder folder;
  LoggerSettings settings;
  CrashReports crashes{folder.path() / "crashes"};
  std::unique_ptr<Container> container;
  std::string said;
  // Declared after said, so the listener ends before the text it appends to is destroyed.
  Subscription heard = console::listen([this](auto, std::string_view text) { (said += text) += '\n'; });
};

constexpr const char* begun = "I | ZephLogger Initialized.\nI | Session Started!\n";
constexpr const char* ended = "I | Session Ended!\n";

TEST_F(Logging, EveryLineReachesTheSessionsFile) {
  IZephLogger& log = start();
  log.D("x");
  // Doubled braces stand for single ones, so {{0}} comes out as {0} and is not filled.
  log.W("{0} of {1}, {{0}}", {3, "four"});
  log.I("no arguments: {0}");
  // With an argument missing the whole text stays as written, even the place that could be filled.
  // An unclosed brace has the same effect.
  log.I("too few: {0} {1}", {true});
  log.I("open: {0", {1});
  log.E("It broke", {}, std::make_exception_ptr(std::runtime_error("the reason")));
  // The exception adds a line of its own with type and message, and also reaches the crash reports
  // below.
  EXPECT_EQ(end(), std::string(begun) + "I | x\nW | 3 of four, {0}\nI | no arguments: {0}\nI | too few: {0} {1}\n" +
                       "I | open: {0\nE | It broke\nstd.runtime_error: the reason\n" + ended);
  EXPECT_TRUE(std::regex_search(newest(), std::regex(R"(^2\d{7} \d\d:\d\d:\d\d\.\d{3} \| I \| ZephLogger)")));
  std::string reports(AsText(FileUtil::Read(folder.path() / "crashes")));
  EXPECT_THAT(reports, HasSubstr("std.runtime_error: the reason"));
  // Console output is off by default, so a session with a working file says nothing there.
  EXPECT_EQ(said, "");
}

TEST_F(Logging, ListenersHearTheLinesOfTheFileUntilTheyLeave) {
  start().I("table {0}", {4});
  std::string lines, linesOfWhoLeft;
  auto& log = container->get<ZephLogger>();
  Subscription staying = log.LogListener([&](const std::string& line) { lines += line + "\n"; });
  log.LogListener([&](const std::string& line) { linesOfWhoLeft += line; }).end();
  EXPECT_THAT(end(), HasSubstr("I | table 4\n"));
  // The listener joined after the two opening lines were logged and yet hears them. Lines reach
  // listeners when they are written, and with fewer than ten waiting nothing had been written
  // before.
  EXPECT_EQ(lines, newest());
  EXPECT_EQ(linesOfWhoLeft, "");
}

TEST_F(Logging, ManyLinesAreWrittenAtOnceAndAFewAfterTheInterval) {
  IZephLogger* log = &start();
  for (int i = 1; i <= 8; ++i) log->I("quick {0}", {i});  // with the first two lines that makes ten
  EXPECT_TRUE(comes("quick 8"));
  log->I("lonely");
  std::this_thread::sleep_for(50ms);
  // A single line starts no write; it waits for the interval or for nine more.
  EXPECT_THAT(newest(), Not(HasSubstr("lonely")));
  for (int i = 1; i <= 9; ++i) log->I("more {0}", {i});
  EXPECT_TRUE(comes("more 9")) << "the sleeping writer wakes for ten lines";

  log->I("last");
  auto before = std::chrono::steady_clock::now();
  container.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - before, 10s);  // the end does not wait for the interval
  EXPECT_THAT(newest(), HasSubstr("last"));

  // With a short interval the two opening lines are written without ten having gathered.
  settings.autoSaveInterval = 20;
  log = &start();
  EXPECT_TRUE(comes("Session Started!"));
}

TEST_F(Logging, EachSessionHasAFileAndTheOldestGo) {
  start();
  end();
  EXPECT_THAT(archive(), ElementsAre("zeph1.log"));
  for (const char* name : {"archive/zeph12.log", "archive/zeph3.log", "archive/zeph7.log", "archive/notes.txt"}) {
    // The pauses give the files distinct times, by which the oldest can be told.
    std::this_thread::sleep_for(10ms);
    folder.write(name, name);
  }
  start();
  end();
  // The new number follows the highest one present, 12, not the number of files.
  EXPECT_THAT(archive(), ElementsAre("notes.txt", "zeph1.log", "zeph3.log", "zeph7.log", "zeph12.log", "zeph13.log"));
  std::this_thread::sleep_for(10ms);
  start();
  end();
  // The sixth log pushes out zeph1.log, the oldest, so five remain. notes.txt is no log: it is
  // neither counted nor deleted.
  EXPECT_THAT(archive(), ElementsAre("notes.txt", "zeph3.log", "zeph7.log", "zeph12.log", "zeph13.log", "zeph14.log"));
}

TEST_F(Logging, TheArchiveIsReadWhileTheSessionGoesOn) {
  folder.write("archive/zeph2.log", "two");
  folder.write("archive/zeph10.log", "ten");
  // With one entry being enough for a write, the lines are in the file long before the interval is
  // over.
  settings.maxEntryCount = 1;
  settings.recevierEmail = "help@example.com";
  IZephLogger& log = start();
  EXPECT_TRUE(comes("Session Started!"));
  // The last logs include that of the running session: here zeph10 and the new zeph11. Asking for
  // more than there are gives all three.
  auto logs = log.GetLastLogs(2);
  EXPECT_EQ(logs.size(), 2u);
  EXPECT_EQ(logs["zeph10.log"], "ten");
  EXPECT_EQ(withoutDates(logs["zeph11.log"]), begun);
  EXPECT_EQ(log.GetLastLogs(100).size(), 3u);
  // The files are joined by number, with a line break after each.
  EXPECT_EQ(withoutDates(log.ReadLogs()), "two\nten\n" + std::string(begun) + "\n");

  log.SendLogs();
  std::string mail(AsText(FileUtil::Read(folder.path() / "zeph.eml")));
  EXPECT_THAT(mail, HasSubstr("To: help@example.com\r\n"));
  EXPECT_THAT(mail, HasSubstr("filename=\"zeph10.log\""));
  // Each log is attached to the mail as Base64 between line breaks.
  EXPECT_THAT(mail, HasSubstr("\r\n" + Crypto::ToBase64(AsBytes("ten")) + "\r\n"));

  LogFileIO& files = container->get<LogFileIO>();
  // The copy comes first, since moving takes the session's content away. Logging then goes on in a
  // fresh file, which holds only what came later.
  files.CopyTo(folder.path() / "copy");
  files.MoveTo(folder.path() / "moved");
  EXPECT_EQ(FileUtil::Read(folder.path() / "copy"), FileUtil::Read(folder.path() / "moved"));
  log.I("later");
  EXPECT_EQ(end(), "I | later\n" + std::string(ended));
}

TEST_F(Logging, HearsTheConsolesErrorsButNotItself) {
  IZephLogger& log = start();
  EXPECT_FALSE(log.IsConsoleLoggingEnabled());
  log.EnableConsoleLogs(true);
  log.E("{0} shown", {1});
  log.W("careful");
  // The console shows the template unfilled and coloured, while the file below has the argument
  // filled in.
  EXPECT_EQ(said, "<color=#f9365d>{0} shown</color>\n<color=#ffef3f>careful</color>\n");
  console::info("plain");
  console::warn("a warning");
  console::error("an error with {0}");
  console::report(std::make_exception_ptr(std::runtime_error("lost")), "cooking");
  // Of the console's own lines only errors are taken over, with braces left alone. The logger's
  // coloured output does not come back as a second entry, and a reported exception leaves two
  // lines.
  EXPECT_EQ(end(), std::string(begun) + "E | 1 shown\nW | careful\nE | an error with {0}\n" +
                       "E | Condition while cooking: lost, StackTrace \nE | while cooking: lost\n" + ended);
}

TEST_F(Logging, ThreadsLogSideBySide) {
  IZephLogger& log = start();
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([&log, thread] {
      for (int i = 0; i < 500; ++i) log.I("{0}:{1}", {thread, i});
    });
  }
  // Reading the archive while four threads log must neither block them nor lose lines.
  log.GetLastLogs(1);
  for (auto& thread : threads) thread.join();
  std::istringstream lines(end());
  int next[4] = {}, thread, i;
  for (std::string line; std::getline(lines, line);)
    if (std::sscanf(line.c_str(), "I | %d:%d", &thread, &i) == 2) EXPECT_EQ(next[thread]++, i);
  EXPECT_THAT(next, testing::Each(500));
}

TEST_F(Logging, WhatIsNoFileMakesWayForTheLog) {
  std::filesystem::create_directories(folder.path() / "archive/zeph1.log/folder");
  // Opening a named pipe for writing normally blocks until someone reads it, so a logger that
  // simply opened this path could hang.
  ASSERT_EQ(mkfifo((folder.path() / "archive/zeph2.log").c_str(), 0600), 0);
  for (const char* file : {"zeph1.log", "zeph2.log"}) {
    // Neither the folder nor the pipe counts as an earlier session: the first start takes the
    // number 1 and the second the number 2, each clearing its path.
    start().I(file);
    container.reset();
    EXPECT_THAT(read(file), HasSubstr(file));
  }
}

TEST_F(Logging, GoesOnWithoutAFile) {
  // A plain file named archive keeps the folder from being created. The session reports this on
  // the console and goes on.
  folder.write("archive", "a file where the folder should be");
  start().I("nowhere");
  EXPECT_THAT(said, HasSubstr("Cannot create streamWriter : "));
  container.reset();

  // Without the file logger, lines go to the console without being switched on, and asking for
  // logs throws because there is no archive.
  settings.useFileLogger = false;
  IZephLogger& log = start();
  said.clear();
  log.D("{0}", {1});
  EXPECT_EQ(said, "<color=#ffaf0f>{0}</color>\n");
  EXPECT_THROW(log.GetLastLogs(1), std::logic_error);
}

TEST_F(Logging, AdaptersChatterInDevelopmentOnly) {
  Loop loop(std::make_unique<VirtualClock>());
  for (bool isProduction : {false, true}) {
    settings.isProduction = isProduction;
    start();
    auto& develop = container->get<IZephDevelopLogger>();
    develop.DevelopLog(LogType::DEBUG, "here");
    develop.DevelopLog(LogType(7), "odd");
    // A line from another thread is not logged at once but waits for the loop's next frame, so it
    // comes after the line logged below.
    std::thread([&] { develop.DevelopLog(LogType::ERROR, "from afar"); }).join();
    container->get<IZephLogger>().I("before the next frame");
    loop.frame();
    // The container ends before another frame runs, so this line is never written. The frame at
    // the end of the round must cope with the logger being gone.
    std::thread([&] { develop.DevelopLog(LogType::ERROR, "too late"); }).join();
    std::string chatter = isProduction ? "" : "I | here\nE | Invalid Log Type: 7\n";
    EXPECT_EQ(end(), begun + chatter + "I | before the next frame\n" + (isProduction ? "" : "E | from afar\n") + ended);
    loop.frame();
  }
}

TEST(LogMessage, NumbersTakeTheFormThatTheirPlaceNames) {
  // F1 rounds 2.26 to 2.3, D3 pads to three digits without counting the sign, giving -007, and a
  // text ignores a number format.
  EXPECT_EQ(Filled("{0:F1} {0:0.000} {1:D2} {2:D3} {1:D} {3:F1}", {2.26, 7, -7, "leek"}), "2.3 2.260 07 -007 7 leek");
  // A positive width puts the value to the right, a negative one to the left, after formatting:
  // "1.0" becomes "1.0 ". A width that is no number leaves the place untouched.
  EXPECT_EQ(Filled("[{0, 3}|{0,-4:F1}]", {1}), "[  1|1.0 ]");
  EXPECT_EQ(Filled("{0,x}", {1}), "{0,x}");
}

}  // namespace
