/*
 * Checks that the feedback manager hands the recent log files to a sender under the right folder,
 * answers false whenever something is missing, and builds a mail link for support. The fixture
 * replaces the sender, logger and device by recording ones and runs on a virtual clock. Each
 * send() starts a task that appends its answer when it ends, so the answers stand in order of
 * completion, not of calling.
 */
#include <set>

#include <gmock/gmock.h>

#include "engine/device/device.hpp"
#include "foundation/feedback/feedback_manager.hpp"
#include "foundation/feedback/mail_sender.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"
#include "services/online/local_player.hpp"
#include "support/recording_logger.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

/// Takes a second for each file.
struct Sender final : Lifetime, IZephLogSender {
  Task<TaskResult> SendLogFiles(std::string userId, std::string filePath, std::string fileName, std::string,
                                CancelToken, UserIdFirst first, std::optional<std::string>) override {
    // The wait keeps a send unfinished until the loop runs, which lets a test call again in the
    // meantime.
    co_await seconds(1);
    // The stored name shows the folder order: with UserIdFirst::Yes it is "u1/monday/zeph1.log",
    // otherwise "monday/u1/zeph1.log".
    files.insert((first == UserIdFirst::Yes ? userId + "/" + filePath : filePath + "/" + userId) + "/" + fileName);
    co_return result;
  }
  std::set<std::string> files;
  TaskResult result = TaskResult::Success;
};

struct FeedbackTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  HeadlessDevice device;
  Sender sender;
  RecordingLogger logger;
  LocalAuthentication authentication{AuthUserInfo{"u1"}};
  ZephFeedbackManager feedback{sender, logger, authentication, device, "help@copper-ladle.example"};
  std::vector<bool> answers;

  // The third log is empty, and empty logs are expected not to be sent.
  void SetUp() override { logger.files = {{"zeph1.log", "one"}, {"zeph2.log", "two"}, {"zeph3.log", ""}}; }
  static Task<> send(ZephFeedbackManager& feedback, UserIdFirst first, std::vector<bool>& answers) {
    answers.push_back(co_await feedback.SendLogFiles("monday", first));
  }
  void send(UserIdFirst first = UserIdFirst::No) { send(feedback, first, answers).forget(); }
  bool has(const char* file) { return sender.files.contains(file); }
};

TEST_F(FeedbackTest, SendsTheLastLogsOnceAtATime) {
  send(UserIdFirst::Yes);
  send();
  // The second call is refused at once, before the loop has run, so its false comes ahead of the
  // first call's true.
  EXPECT_EQ(answers, std::vector{false});
  EXPECT_EQ(logger.lines, "W: FeedbackManager: Last Feedback Send Action still not finished\n");
  // Two files at a second each are there after 1.1 seconds, which holds only if they are sent side
  // by side.
  loop.run(1.1);
  EXPECT_EQ(answers, (std::vector{false, true}));
  EXPECT_TRUE(has("u1/monday/zeph1.log") && has("u1/monday/zeph2.log") && !has("u1/monday/zeph3.log"));
  send();
  loop.run(1.1);
  EXPECT_TRUE(answers.back() && has("monday/u1/zeph1.log"));
}

TEST_F(FeedbackTest, SaysSoWhenNotAllHasArrived) {
  for (TaskResult result : {TaskResult::Fail, TaskResult::Cancel}) {
    sender.result = result;
    send();
    loop.run(1.1);
  }
  authentication.setUser({});
  send();
  authentication.setUser(AuthUserInfo{"u1"});
  logger.files.clear();
  send();
  // The four refusals are a failed send, a cancelled one, a missing user and an empty set of logs.
  // Only the missing user leaves a line in the log.
  EXPECT_EQ(answers, std::vector(4, false));
  EXPECT_EQ(logger.lines, "W: FeedbackManager: User is not logged in. Can't Send Feedback\n");
}

TEST_F(FeedbackTest, OpensAMailToSupport) {
  feedback.OpenDefaultMailApplication("u1", "2+2 ist für mich\n5?", "DE");
  feedback.OpenDefaultMailApplication("", "", "");
  // Subject and body are percent-encoded byte by byte: the plus becomes %2B, ü its two UTF-8 bytes
  // %C3%BC, and the line break %0A. Empty values still give a complete link.
  EXPECT_THAT(device.opened(),
              testing::ElementsAre("mailto:help@copper-ladle.example?subject=UserID%3A%20u1%2C%20Region%3A%20DE"
                                   "&body=2%2B2%20ist%20f%C3%BCr%20mich%0A5%3F",
                                   "mailto:help@copper-ladle.example?subject=UserID%3A%20%2C%20Region%3A%20&body="));
}

}  // namespace
