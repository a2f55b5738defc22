#include <gmock/gmock.h>

#include "player.hpp"

using namespace ladle;
using testing::HasSubstr;
using testing::Not;
using zeph::ForceDownload;

namespace {

struct CloudDocument : Player, testing::Test {
  std::string stored(const char* user = "account") {
    auto line = std::exchange(store->line(), {});
    DocumentSnapshot found = finish(store->get("user-data", user));
    store->line() = line;
    return found.exists ? toJson(found.fields) : "none";
  }
  void store_(const char* fields, const char* user = "account") {
    finish(store->set("user-data", user, JsonNode::parse(fields)));
  }
  bool contains(const char* field) { return finish(document().ContainsField(field)); }
};

TEST_F(CloudDocument, IsMadeForANewPlayer) {
  EXPECT_FALSE(contains("Universe"));
  EXPECT_EQ(stored(), R"({"game-version":"null","zeph-id":"ada"})");
  EXPECT_TRUE(finish(document().UpdateField("Score", 5)));
  finish(document().UpdateVersionNumber("3.000125d2.14b1.0040"));
  EXPECT_EQ(stored(), R"({"Score":5,"game-version":"3.000125d2.14b1.0040","zeph-id":"ada"})");
  EXPECT_TRUE(finish(document().RemoveFields({"Score"})));
  EXPECT_EQ(finish(document().GetFieldOfUser("account", "zeph-id")).text(), "ada");
  EXPECT_EQ((*finish(document().FetchFieldsOfUser("account")))["zeph-id"].text(), "ada");
  store->line().failure = "busy";
  EXPECT_FALSE(finish(document().FetchFieldsOfUser("account"))) << "it may have some";
  store->line() = {};
  EXPECT_TRUE(finish(document().RemoveUserData()));
  EXPECT_EQ(stored(), "none");
}

TEST_F(CloudDocument, ThatIsTooSlowIsNeitherReadNorReplaced) {
  store_(R"({"Universe": "{}"})");
  store->line().delay = 2.5;
  double start = loop.clock().time();
  EXPECT_FALSE(contains("Universe"));
  EXPECT_NEAR(loop.clock().time() - start, 2, 0.1);
  EXPECT_FALSE(document().SettleField("Universe"));
  EXPECT_FALSE(finish(document().UpdateField("Score", 5)));
  EXPECT_EQ(stored(), R"({"Universe":"{}"})");

  store->line() = {};
  EXPECT_TRUE(contains("Universe"));
  EXPECT_TRUE(document().SettleField("Universe") && document().IsFieldSettled("Universe"));
  EXPECT_EQ(stored(), R"({"Universe":"{}","zeph-id":"ada"})");
}

TEST_F(CloudDocument, StaysAsItWasReadWhenAnEarlierQuestionIsAnsweredLateOrNever) {
  for (double delay : {1.5, 3.}) {
    SCOPED_TRACE(delay);
    begin();
    store->line() = {};
    store_(R"({"Universe": "own", "zeph-id": "ada"})");
    store->line().delay = delay;
    const Task<bool> early = document().ContainsField("Universe");
    store->line() = {};
    EXPECT_TRUE(contains("Universe") && document().SettleField("Universe"));
    store_(R"({"Universe": "another device's", "zeph-id": "ada"})");
    loop.run(2.5);
    ASSERT_TRUE(early.isDone());
    EXPECT_EQ(document().GetField("Universe").text(), "own");
    const std::optional<JsonNode> changes = finish(document().FetchChangesOfOtherDevices());
    ASSERT_TRUE(changes);
    EXPECT_EQ((*changes)["Universe"].text(), "another device's");
  }
}

TEST_F(CloudDocument, IsAskedForUntilItComesWhereThePlayerHasSaves) {
  device.setReachability(Reachability::None);
  alerts.pressed = [this] { device.setReachability(Reachability::Wifi); };
  finish(document().SetupAccessForCurrentUser({}, ForceDownload::Yes));
  EXPECT_EQ(alerts.told, "No connection [Try again]");
  EXPECT_FALSE(document().IsSnapshotValid());
  EXPECT_EQ(stored(), "none") << "one who must have saves is given no new document";
}

TEST_F(CloudDocument, IsNoLongerAskedForInANewSession) {
  contains("Universe");
  store->line().failure = "broken";
  alerts.pressed = [this] { game->get<zeph::SessionReloader>().ReloadSession().forget(); };
  account.setUser(zeph::AuthUserInfo{"other"}, ForceDownload::Yes);
  finish(document().WaitForStateChange({}));
  EXPECT_EQ(alerts.told, "No connection [Try again]");
}

TEST_F(CloudDocument, RefusesChangesThatItCannotConfirm) {
  contains("Universe");
  store->line().isSilent = true;
  EXPECT_FALSE(finish(document().UpdateField("Score", 5)));
  store->line() = {.failure = "no more room"};
  EXPECT_FALSE(finish(document().UpdateField("Score", 5)));
  EXPECT_THAT(log.lines, HasSubstr("E: no more roomError Occurred When Saving to Server: Score"));
  store->line() = {};
  finish(document().UpdateField("Score", 1));
  document().Lock();
  EXPECT_FALSE(finish(document().UpdateField("Score", 5)));
  EXPECT_FALSE(finish(document().RemoveFields({"Score"})));
  EXPECT_FALSE(finish(document().RemoveUserData()));
  EXPECT_THAT(stored(), HasSubstr(R"("Score":1)"));
  document().Unlock();
  account.setUser({});
  EXPECT_FALSE(finish(document().UpdateField("Score", 5)));
}

TEST_F(CloudDocument, FollowsWhoIsSignedIn) {
  store_(R"({"Score": 7, "zeph-id": "bea"})", "other");
  contains("Universe");
  account.setUser(zeph::AuthUserInfo{"other"}, ForceDownload::Yes);
  finish(document().WaitForStateChange({}));
  finish(document().EnsureLoggedInUser({}));
  EXPECT_EQ(document().CurrentZephUser(), "other");
  EXPECT_EQ(document().GetField("Score").integer(), 7);
  finish(document().UpdateField("Score", 8));
  EXPECT_THAT(stored("account"), Not(HasSubstr("Score")));

  log.lines.clear();
  account.setUser(zeph::AuthUserInfo{"other"});
  finish(document().WaitForStateChange({}));
  EXPECT_THAT(log.lines, Not(HasSubstr("Setting up access")));
}

}  // namespace
