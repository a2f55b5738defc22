/*
 * Drives a whole headless game through its settings screen, developer's panel and account deletion
 * by tapping paths and typing commands, then checks texts, balances, saves and cloud documents.
 * Each test builds its own Player, whose helpers open the screen, make the player recognisably
 * rich and read what the cloud holds. Restart is the usual proof that something was really kept or
 * really removed. The deletion tests also make services slow, silent or failing, to check that a
 * deletion either completes or leaves the old account usable.
 */
#include <filesystem>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/feedback/feedback_manager.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/session_info.hpp"
#include "game/settings/device_wipe.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/authentication.hpp"
#include "services/online/player_id.hpp"
#include "services/store/store.hpp"
#include "support/finish.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using testing::HasSubstr;
using testing::IsEmpty;
using zeph::BigNum;

namespace {

struct Player : RunningGame {
  using RunningGame::RunningGame;
  void OpenSettings() {
    Do("run 1");
    Tap("Gear/Settings");
  }
  // The cast is to a reference, so it throws std::bad_cast if the game runs on another kind of
  // device.
  const std::vector<std::string>& Opened() { return dynamic_cast<HeadlessDevice&>(Get<Device>()).opened(); }
  std::string User() { return Get<zeph::IAuthenticationManager>().GetActiveUser()->userId; }

  /// All that the cloud has of a user.
  std::string CloudOf(const std::string& user) {
    // Joins the name and fields of every document found, so an empty string means that none of the
    // three collections knows the user, and a collection's name in the result proves that it does.
    std::string all;
    for (const char* collection : {"user-data", "user-data-develop", "zeph-ids"}) {
      const DocumentSnapshot found = finish(Get<DocumentStore>().get(collection, user));
      if (found.exists) all += collection + toJson(found.fields);
    }
    return all;
  }
  // The default-constructed iterator marks the end of the folder. The order of the entries is
  // unspecified, so callers may not count on which one comes first.
  std::vector<std::filesystem::path> Saves() {
    return {std::filesystem::directory_iterator(Get<Device>().dataFolder() + "/Saves"), {}};
  }
  /// Saved here and in the cloud.
  void BecomeRich() {
    Do("console add-gem 5000");
    Restart();
  }
  // Tells the player of BecomeRich from a new one, which works as long as a new player starts with
  // fewer than 5000.
  bool IsRich() { return Balance("HC") >= BigNum(5000); }
  // Returns right after the confirming tap; a caller that expects the deletion to be complete must
  // run the game on.
  void Delete() {
    Tap("Body/Delete");
    Tap("Body/Yes");
  }
};

TEST(Settings, TheLanguageAndTheSwitchesOutliveTheSession) {
  Player game;
  game.OpenSettings();
  game.Tap("Switches/Music");
  game.Tap("Choice/Face");
  // Opening the list of languages must not raise a fault, even before one is chosen.
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Rows/1");
  EXPECT_EQ(game.Text("Choice/Face"), "Deutsch");
  game.Restart();
  game.OpenSettings();
  EXPECT_EQ(game.Text("Account/Panel/Plate"), "Einstellungen");
  EXPECT_TRUE(game.Shows("Music/Off"));
}

TEST(Settings, JapaneseComesWithItsFontAndNotWithout) {
  Player game({.cloud = packedFolder() / "cloud"});
  game.OpenSettings();
  game.Tap("Choice/Face");
  game.Tap("Rows/2");
  // Refusing the download must leave the language as it was.
  game.Tap("Ask/Reject");
  EXPECT_EQ(game.Text("Choice/Face"), "English");
  game.Tap("Choice/Face");
  game.Tap("Rows/2/Download");
  game.Tap("Ask/Download");
  game.Do("run 3");
  EXPECT_EQ(game.Text("Choice/Face"), "日本語");
  // Without a network at the next start, the font can only come from what the device has kept.
  game.Do("at-start network off");
  game.Restart();
  game.OpenSettings();
  EXPECT_EQ(game.Text("Choice/Face"), "日本語");
}

TEST(Settings, FollowingPaysOnceOverAllLinksAndStarts) {
  Player game;
  const BigNum before = game.Balance("HC");
  game.OpenSettings();
  game.Tap("Follow/Photos");
  game.Tap("Follow/Videos");
  EXPECT_EQ(game.Opened().size(), 2u);
  game.Restart();
  game.OpenSettings();
  EXPECT_TRUE(game.Shows("Follow/Claimed"));
  game.Tap("Follow/Friends");
  // Three links tapped over two starts bring 30 in total, not 30 for each link or each start.
  EXPECT_EQ(game.Balance("HC"), before + BigNum(30));
}

TEST(Settings, NameTheWholeReleaseThatIsPlayed) {
  Player game;
  game.OpenSettings();
  std::string text = game.Text("Version/Text");
  // Spaces and line breaks depend on the layout of the label, so they are dropped before
  // comparing; the version itself must therefore contain none.
  std::erase_if(text, [](char letter) { return letter == ' ' || letter == '\n'; });
  EXPECT_EQ(text, "Version" + game.Get<SessionInfo>().DeterminedVersion());
}

TEST(Settings, FeedbackBecomesAMail) {
  Player game;
  game.OpenSettings();
  // Both subpages hide the main page, and closing either must bring it back instead of leaving the
  // settings.
  for (const char* leadsBack : {"Feedback", "Delete"}) {
    game.Tap(std::string("Body/") + leadsBack);
    EXPECT_FALSE(game.Sees("Body/Privacy"));
    game.Tap(leadsBack == std::string("Feedback") ? "FeedbackPopup/Panel/Close" : "AreYouSure/Panel/Close");
    EXPECT_TRUE(game.Sees("Body/Privacy")) << leadsBack;
  }
  game.Tap("Body/Feedback");
  game.Tap("Body/Letter");
  // The typed & and = must arrive as %26 and %3D; unescaped, the text would end the body early and
  // add a cc field to the mail.
  game.Do("type a&cc=b");
  game.Tap("Body/Send");
  // Opened again and sent without typing, the second mail must not repeat the first letter.
  game.Do("open FeedbackPopup");
  game.Do("run 1");
  game.Tap("Body/Send");
  ASSERT_EQ(game.Opened().size(), 2u);
  EXPECT_THAT(game.Opened()[0], testing::AllOf(HasSubstr(game.User()), HasSubstr("EU"), HasSubstr("body=a%26cc%3Db")));
  EXPECT_THAT(game.Opened()[1], testing::EndsWith("body=E%23"));
}

TEST(Settings, ALetterThatNoProgramTakesStays) {
  Player game;
  auto& device = dynamic_cast<HeadlessDevice&>(game.Get<Device>());
  device.setHasPrograms(false);
  game.Do("open FeedbackPopup");
  game.Do("run 1");
  game.Tap("Body/Letter");
  game.Do("type hello");
  game.Tap("Body/Send");
  // When no program takes the mail, the player is shown the address to write to instead.
  EXPECT_THAT(game.Text("crash/Panel/Body/Message"), HasSubstr(game.Get<zeph::ZephFeedbackManager>().MailAddress()));
  game.Tap("crash/Panel/Body/Button");
  device.setHasPrograms(true);
  game.Tap("Body/Send");
  // The text is not typed again, so body=hello proves that the letter survived the refusal. A
  // single entry shows that the refused attempt was not recorded as opened.
  EXPECT_THAT(game.Opened(), testing::ElementsAre(testing::EndsWith("body=hello")));
}

TEST(Settings, OnlyTheAccessCodeGivesACustomerTheDevelopersPanel) {
  Player game({.build = BuildType::CustomerRelease});
  game.OpenSettings();
  EXPECT_FALSE(game.Shows("ClearData"));
  // Six taps copy the user's ID but do not yet show the code field; the seventh, below, does.
  for (int tap = 0; tap < 6; ++tap) game.Do("tap Body/Player");
  EXPECT_EQ(game.Get<Device>().clipboard(), game.User());
  EXPECT_FALSE(game.Shows("Body/Code"));
  game.Tap("Body/Player");
  game.Do("type STIR-7-TIMES");
  game.Tap("Code/Open");
  // The code is case-sensitive: the same letters in capitals open nothing.
  EXPECT_FALSE(game.Sees("DebugUI/Handle"));
  game.Tap("Code/Field");
  game.Do("type stir-7-times");
  // The enter key submits the code just as the button did above.
  game.Do("key enter");
  game.Tap("Account/Panel/Close");

  game.Tap("DebugUI/Handle");
  // Even with the panel open, a customer's build does not offer the console.
  EXPECT_FALSE(game.Shows("Panel/Console"));
  const std::string currency = game.Text("MoneyCurrency");
  game.Tap("MoneyAmount");
  game.Do("type 5");
  game.Tap("MoneyExponent");
  game.Do("type 12");
  game.Tap("AddMoney");
  // Amount 5 with exponent 12 adds 5e12. The upper bound leaves room for what the player already
  // had, but not for a second payment.
  EXPECT_GE(game.Balance(currency), BigNum(5e12));
  EXPECT_LT(game.Balance(currency), BigNum(6e12));
}

TEST(Settings, WithoutAnAccessCodeAnEmptyFieldOpensNothing) {
  // Declared before the game, so the folder is removed only after the game that was given it is
  // gone.
  TemporaryFolder content;
  content.write("support.json", "{}");
  Player game({.content = {content.path()}, .build = BuildType::CustomerRelease});
  game.OpenSettings();
  for (int tap = 0; tap < 7; ++tap) game.Do("tap Body/Player");
  // Submits the untouched field: with no code configured, empty input must not count as a match.
  game.Tap("Code/Open");
  EXPECT_FALSE(game.Sees("DebugUI/Handle"));
  game.Tap("Account/Panel/Close");
  EXPECT_FALSE(game.Shows("Body/Code"));
  EXPECT_TRUE(game.Sees("Body/Feedback"));
}

TEST(DeveloperPanel, UnlocksAWorldTravelsThereAndClearsTheDevice) {
  Player game;
  game.BecomeRich();
  game.Do("run 1");
  game.Tap("DebugUI/Handle");
  game.Tap("Panel/Unlocks");
  EXPECT_EQ(game.Text("Others/World"), "ItalyWorld");
  game.Tap("Others/Unlock");
  game.Do("run 1");
  // The panel offers the next locked world once the one before it is unlocked.
  EXPECT_EQ(game.Text("Others/World"), "JapanWorld");
  game.Tap("Panel/World/Face");
  game.Tap("Rows/1");
  game.Tap("SwitchWorld");
  game.Do("run 8");
  EXPECT_EQ(game.Get<universe::IWorldManager>().WorldIdentifier(), "ItalyWorld");

  game.Tap("DebugUI/Handle");
  // Clearing is tried while the game is paused and must still bring the player back to the first
  // world.
  game.Tap("Panel/Pause");
  game.Tap("Panel/Clear");
  game.Do("run 5");
  EXPECT_EQ(game.Get<universe::IWorldManager>().WorldIdentifier(), "USWorld");
  EXPECT_FALSE(game.IsRich());
}

TEST(DeveloperPanel, ARewardIsPaidOnceByTheNextStart) {
  Player game;
  game.Do("run 1");
  game.Tap("DebugUI/Handle");
  const std::string currency = game.Text("RewardCurrency");
  game.Tap("RewardExponent");
  game.Do("type 9");
  game.Tap("AddReward");
  // The first start pays the reward and the second must not: a repeat would bring the balance to
  // at least 2e9 and break the upper bound.
  for (int start = 0; start < 2; ++start) {
    game.Restart();
    EXPECT_GE(game.Balance(currency), BigNum(1e9));
    EXPECT_LT(game.Balance(currency), BigNum(2e9));
  }
}

TEST(Deletion, LeavesNothingAndNothingComesBack) {
  Player game;
  game.BecomeRich();
  const std::string user = game.User(), player = game.Get<zeph::IZephIDManager>().ZephID();
  ASSERT_THAT(game.CloudOf(user), HasSubstr("USWorld"));
  // A copy under an unfamiliar name shows whether deletion empties the whole folder or just the
  // saves of known worlds.
  const std::string leftover = game.Get<Device>().dataFolder() + "/Saves/another-world";
  std::filesystem::copy(game.Saves().front(), leftover);
  game.OpenSettings();
  game.Tap("Switches/Music");
  game.Tap("Choice/Face");
  game.Tap("Rows/1");
  // Leaves a recognisable line in the log, which must be gone after the deletion.
  game.Get<zeph::IZephLogger>().I("Robin Baker");
  game.Delete();
  game.Do("run 40");

  EXPECT_FALSE(game.IsRich());
  EXPECT_NE(game.User(), user);
  EXPECT_NE(game.Get<zeph::IZephIDManager>().ZephID(), player);
  // The second argument is what a missing entry yields, so 1 means that the switch turned off
  // above is back at its default.
  EXPECT_EQ(game.Get<Preferences>().integer("Music Enabled", 1), 1);
  EXPECT_EQ(game.Text("Buttons/Pantry"), "Pantry");
  EXPECT_FALSE(std::filesystem::exists(leftover));
  // The new player's progress must survive a restart, which would fail if the old save came back
  // or saving had stopped.
  game.Do("console add-gem 77");
  const BigNum anew = game.Balance("HC");
  game.Restart();
  EXPECT_EQ(game.Balance("HC"), anew);
  EXPECT_EQ(game.CloudOf(user), "");
  EXPECT_THAT(game.Get<zeph::IZephLogger>().ReadLogs(),
              testing::AllOf(HasSubstr("Session Ended"), testing::Not(HasSubstr("Robin Baker"))));
  // The successor needs a cloud document of its own, tied to the new ID and not to the deleted
  // one.
  const DocumentSnapshot successor = finish(game.Get<DocumentStore>().get("user-data-develop", game.User()));
  EXPECT_THAT(toJson(successor.fields), HasSubstr("USWorld"));
  EXPECT_EQ(successor.fields["zeph-id"].text(), game.Get<zeph::IZephIDManager>().ZephID());
}

TEST(Deletion, TakesWhatWasBoughtAlsoWhereOnlyTheDeviceKnewOfIt) {
  Player game;
  const Subscription asking = game.Get<Store>().whenPricesAreReady([] {});
  game.OpenSettings();
  // While the document service gives no answer, the purchase cannot be completed and stays in
  // unfinished(), known to the device alone.
  game.Do(R"(documents {"isSilent": true})");
  game.Get<world::StorePurchaseSystem>().Buy("gems-100", {"gems-100", "", "", false, "0"}).forget();
  game.Tap("Body/Delete");
  ASSERT_EQ(game.Get<Store>().unfinished().size(), 1u);
  game.Do(R"(documents {"isSilent": false})");
  game.Tap("Body/Yes");
  game.Do("run 10");
  EXPECT_THAT(game.Get<Store>().unfinished(), IsEmpty());
  EXPECT_THAT(game.Get<PersistentUniverseStateData>().storePurchasesData, IsEmpty());
}

TEST(Deletion, ThatCannotBeFinishedLeavesThePlayerAllHeHad) {
  Player game;
  game.BecomeRich();
  const std::string user = game.User();
  game.Do("console switch-world ItalyWorld");
  game.Do("run 2");
  // A change in the second world gives it progress of its own, so that the cloud can be checked
  // for both worlds later.
  ++game.driver().world().Data().StateData->progressionCounter;
  game.Do("console switch-world USWorld");
  game.OpenSettings();
  game.Do("network off");
  game.Delete();
  EXPECT_THAT(game.Text("Body/Why"), HasSubstr("internet"));

  game.Do("network wifi");
  game.Do(R"(sign-in {"failure": "busy"})");  // the very last step
  // The question is still open after the first failure, so the second attempt needs only another
  // Yes.
  game.Tap("Body/Yes");
  EXPECT_THAT(game.Text("Body/Why"), HasSubstr("try again"));
  game.Do("run 3");
  // Sign-in fails at the end of the deletion, yet both worlds and the ID entry must be in the
  // cloud afterwards.
  EXPECT_THAT(game.CloudOf(user),
              testing::AllOf(HasSubstr(R"("USWorld":)"), HasSubstr(R"("ItalyWorld":)"), HasSubstr("zeph-ids")));

  game.Do("console add-gem 5000");
  game.Restart();
  EXPECT_EQ(game.User(), user);
  // 5000 from BecomeRich and 5000 more after the failed attempts: the old gems are still there and
  // new ones are still saved.
  EXPECT_GE(game.Balance("HC"), BigNum(10000));
}

TEST(Deletion, ThatWasGivenUpIsNotCarriedOutLate) {
  Player game;
  game.BecomeRich();
  const std::string user = game.User();
  game.OpenSettings();
  game.Tap("Body/Delete");
  for (const std::string service : {"sign-in", "documents"}) {
    // The answer takes 7 seconds, but after 4.5 the game must already have given up. The next 4
    // seconds bring the total to 8.5, so the late answer falls within them.
    game.Do(service + R"( {"delay": 7})");
    game.Tap("Body/Yes");
    game.Do("run 4.5");
    EXPECT_THAT(game.Text("Body/Why"), HasSubstr("try again"));
    game.Do(service + R"( {"delay": 0, "failure": "busy"})");  // a refusal that comes late concerns nobody any more
    game.Do("run 4");
    game.Do(service + R"( {"failure": ""})");
    // Leaves time for a deletion still under way to do its harm before the account and its
    // documents are checked.
    game.Do("run 14");
    ASSERT_TRUE(game.Get<zeph::IAuthenticationManager>().IsLoggedIn());
    EXPECT_EQ(game.User(), user);
    EXPECT_THAT(game.CloudOf(user), testing::AllOf(HasSubstr("USWorld"), HasSubstr("zeph-ids"))) << service;
  }
}

TEST(Deletion, IsFinishedAlsoIfTheGameIsPutAwayMeanwhile) {
  Player game;
  game.BecomeRich();
  const std::string user = game.User();
  game.OpenSettings();
  game.Do(R"(documents {"delay": 1})");
  game.Delete();
  // The pattern [^}]* cannot cross a closing brace, so the disabled state found belongs to the
  // Keep button and not to a later element.
  EXPECT_THAT(toJson(game.Do("see")), testing::ContainsRegex(R"(Body/Keep[^}]*"enabled":false)")) << "it is too late";
  EXPECT_FALSE(game.Sees("AreYouSure/Panel/Close"));
  // The game is put away while the slowed documents are still being deleted, and the deletion must
  // be complete after its return.
  game.Do("put-away 600");
  game.Do("run 10");
  EXPECT_EQ(game.CloudOf(user), "");
  EXPECT_FALSE(game.IsRich());
}

TEST(Deletion, OnTheDeviceIsFinishedByTheNextStartIfTheGameDies) {
  Player game;
  game.BecomeRich();
  // Only the order is given, with no deletion through the screens, so the wipe itself has to
  // happen in the restart.
  game.Get<DeviceWipe>().Order();
  game.Restart();
  EXPECT_FALSE(game.IsRich());
}

}  // namespace
