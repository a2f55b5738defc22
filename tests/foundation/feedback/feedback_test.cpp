#include <gmock/gmock.h>

#include "engine/device/device.hpp"
#include "foundation/feedback/feedback_manager.hpp"
#include "foundation/feedback/mail_sender.hpp"
#include "kernel/clock.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/online/local_player.hpp"
#include "support/recording_logger.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

struct FeedbackTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  TemporaryFolder folder;
  HeadlessDevice device;
  Owned<CloudStorage> cloud = makeOwned<CloudStorage>(std::vector{folder.path()}, device);
  LocalLogSender sender{*cloud, device, "eu-store"};
  RecordingLogger logger;
  LocalAuthentication authentication{AuthUserInfo{"u1"}};
  ZephFeedbackManager feedback{sender, logger, authentication, device, "help@copper-ladle.example"};
  std::vector<bool> answers;

  void SetUp() override { logger.files = {{"zeph1.log", "one"}, {"zeph2.log", "two"}, {"zeph3.log", ""}}; }
  static Task<> send(ZephFeedbackManager& feedback, UserIdFirst first, std::vector<bool>& answers) {
    answers.push_back(co_await feedback.SendLogFiles("monday", first));
  }
  void send(UserIdFirst first = UserIdFirst::No) { send(feedback, first, answers).forget(); }
  bool has(const char* file) { return std::filesystem::exists(folder.path() / "eu-store/log-files" / file); }
};

TEST_F(FeedbackTest, SendsTheLastLogsOnceAtATime) {
  cloud->line().delay = 1;
  send(UserIdFirst::Yes);
  send();
  EXPECT_EQ(answers, std::vector{false});
  EXPECT_EQ(logger.lines, "W: FeedbackManager: Last Feedback Send Action still not finished\n");
  loop.run(1.1);
  EXPECT_EQ(answers, (std::vector{false, true}));
  EXPECT_TRUE(has("u1/monday/zeph1.log") && has("u1/monday/zeph2.log") && !has("u1/monday/zeph3.log"));
  send();
  loop.run(1.1);
  EXPECT_TRUE(answers.back() && has("monday/u1/zeph1.log"));
}

TEST_F(FeedbackTest, SaysSoWhenNotAllHasArrived) {
  cloud->line().isDown = true;
  send();
  loop.run(0.1);
  cloud->line() = {.delay = 10};
  send();
  loop.run(6.1);
  device.setReachability(Reachability::None);
  send();
  authentication.setUser({});
  send();
  authentication.setUser(AuthUserInfo{"u1"});
  logger.files.clear();
  send();
  EXPECT_EQ(answers, std::vector(5, false));
  EXPECT_EQ(logger.lines, "W: FeedbackManager: User is not logged in. Can't Send Feedback\n");
}

TEST_F(FeedbackTest, OpensAMailToSupport) {
  feedback.OpenDefaultMailApplication("u1", "2+2 ist für mich\n5?", "DE");
  feedback.OpenDefaultMailApplication("", "", "");
  EXPECT_THAT(device.opened(),
              testing::ElementsAre("mailto:help@copper-ladle.example?subject=UserID%3A%20u1%2C%20Region%3A%20DE"
                                   "&body=2%2B2%20ist%20f%C3%BCr%20mich%0A5%3F",
                                   "mailto:help@copper-ladle.example?subject=UserID%3A%20%2C%20Region%3A%20&body="));
}

}  // namespace
