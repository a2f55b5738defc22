#include <numeric>
#include <optional>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/leaderboard/leaderboard_accessor.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/online/authentication/sign_in_with_apple_manager.hpp"
#include "game/online/social/account_linking.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/settings/player_data_system.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/replace_file.hpp"
#include "kernel/stored_file.hpp"
#include "kernel/text.hpp"
#include "services/accounts/account_register.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/player_id.hpp"
#include "services/social/logins.hpp"
#include "support/finish.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

namespace fs = std::filesystem;
using zeph::ZephSignInWithAppleManager;

TEST(Nonce, SkipsBytesBeyondItsAlphabet) {
  int draws = 0;
  auto draw = [&](std::size_t count) {
    zeph::Bytes bytes(count);
    std::iota(bytes.begin(), bytes.end(), ++draws == 2 ? 64 : 0);
    return bytes;
  };
  const std::string nonce = ZephSignInWithAppleManager::GenerateRandomString(32, draw);
  EXPECT_EQ(nonce, "0123456789ABCDEF0123456789ABCDEF");
  EXPECT_EQ(ZephSignInWithAppleManager::GenerateSHA256NonceFromRawNonce(nonce),
            "cd6c1f7d1dc6717d6371d2647910ca71ba3bf0b611083d322466b8843b4285b6");
}

/// Two devices of one cloud, played in turn. Their restaurants are told apart by the gems. The tablet's got further and
/// was saved later, so it would win wherever the two were taken for copies of one.
struct TwoDevices : testing::Test {
  static constexpr int phoneGems = 57, tabletGems = 950;
  static inline const std::string replace = "Panel/Body/Replace";

  void Start(const char* device, std::vector<std::string> atStart = {}, Tutorials tutorials = Tutorials::Off) {
    game.reset();
    game.emplace(Driver::Settings{.data = folder.path() / "now" / device,
                                  .sharedCloud = folder.path() / "now/cloud",
                                  .tutorials = tutorials,
                                  .platform = Platform::Iphone,
                                  .watchesStart = watchesStart,
                                  .atStart = std::move(atStart)});
  }
  void LinkThePhoneAndPlayOnTheTablet(bool withDeviceAccount = false) {
    Start("phone");
    game->Do("console add-gem 7");
    ASSERT_EQ(Connect("robin", withDeviceAccount), LinkOutcome::Linked);
    KillAndStart("tablet");  // so that only the link has told the cloud
    game->Do("console add-gem 900");
    game->driver().world().Data().UniverseStateData->totalCustomerServedCount = {"", 80};
    game->driver().world().Data().UniverseStateData->progressionCounter += 100;
    game->driver().world().Data().StateData->progressionCounter += 100;
    game->Do("put-away 60");
  }
  /// The next game finds the files as they are at this moment.
  void KillAndStart(const char* device, std::vector<std::string> atStart = {}) {
    fs::copy(folder.path() / "now", folder.path() / "left", fs::copy_options::recursive);
    game.reset();
    fs::remove_all(folder.path() / "now");
    fs::rename(folder.path() / "left", folder.path() / "now");
    Start(device, std::move(atStart));
  }

  Task<LinkOutcome> Choose(const std::string& person, bool withDeviceAccount = false) {
    auto& linking = game->Get<AccountLinking>();
    Task<LinkOutcome> attempt = withDeviceAccount ? linking.ConnectApple() : linking.ConnectFacebook();
    auto tapOnceThere = [&](const std::string& key) {
      for (int wait = 0; wait < 200 && !attempt.isDone() && !game->Sees(key); ++wait) game->Do("run 0.1");
      if (attempt.isDone()) return;
      game->Do("run 0.6");
      game->Do("tap " + key);
    };
    tapOnceThere(person);
    tapOnceThere(replace);
    return attempt;
  }
  LinkOutcome Connect(const std::string& person, bool withDeviceAccount = false) {
    const LinkOutcome outcome = finish(Choose(person, withDeviceAccount));
    game->Do("run 0.5");  // and until the world is back
    return outcome;
  }

  /// The store takes so long to approve it.
  void Order(const std::string& pack, double seconds = 0) {
    const Subscription asking = Project<Store>().whenPricesAreReady([] {});
    game->Do("run 0.2");
    game->Do("store {\"seconds\": " + toText(seconds) + "}");
    game->Get<StorePurchaseSystem>().Buy(pack, {pack, "", "", false, "-1"}).forget();
    game->Do("run 0.2");
  }

  template <class T>
  T& Project() {
    return game->driver().host().container().get<T>();
  }
  std::string User() { return Project<zeph::IAuthenticationManager>().GetActiveUser()->userId; }
  zeph::BigNum GemsInCloud(const std::string& account) {
    const DocumentSnapshot document = finish(Project<DocumentStore>().get("user-data-develop", account));
    PersistentUniverseStateData universe;
    static_cast<void>(fromJson(universe, document.fields["Universe"].text()));
    return universe.persistentCurrencyData.Find("HC")->Amount();
  }
  void ExpectBothAccountsUnharmed() {
    game->Do("documents {\"delay\": 0.02}");
    EXPECT_TRUE(finish(game->driver().world().DataSaver().QueueSaveDataToServer()));
    EXPECT_EQ(GemsInCloud("phone"), phoneGems);
    EXPECT_EQ(GemsInCloud("tablet"), tabletGems);
  }

  void DeleteThePhonesAccountOnTheTablet() {
    LinkThePhoneAndPlayOnTheTablet();
    ASSERT_EQ(Connect("robin"), LinkOutcome::Switched);
    ASSERT_EQ(finish(game->Get<PlayerDataSystem>().DeleteAccount({})), PlayerDataSystem::Deletion::Done);
    game->Do("run 0.5");
  }
  void ExpectANewPlayerAndNoPhoneInTheCloud() {
    EXPECT_EQ(game->Balance("HC"), 50);
    EXPECT_EQ(Project<AccountRegister>().ownerOf(zeph::FacebookProviderID, "robin"), "");
    for (const char* collection : {"user-data-develop", "zeph-ids"})
      EXPECT_FALSE(finish(Project<DocumentStore>().get(collection, "phone")).exists) << collection;
  }

  TemporaryFolder folder;
  std::optional<RunningGame> game;
  bool watchesStart = false;
};

struct EitherLogin : TwoDevices, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(, EitherLogin, testing::Bool());

TEST_P(EitherLogin, BringsTheRestaurantToTheSecondDevice) {
  LinkThePhoneAndPlayOnTheTablet(GetParam());
  EXPECT_EQ(Connect("robin", GetParam()), LinkOutcome::Switched);
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  ExpectBothAccountsUnharmed();
  EXPECT_THAT(
      game->Get<zeph::IZephLogger>().ReadLogs(),
      testing::AllOf(testing::HasSubstr("signed in successfully phone"), testing::Not(testing::HasSubstr("Robin"))))
      << "logs are sent with the player's feedback";

  game->Do("console add-gem 3");
  Start("phone");
  EXPECT_EQ(game->Balance("HC"), phoneGems + 3);
}

TEST_P(EitherLogin, AsksOnceMoreBeforeARestaurantIsLost) {
  LinkThePhoneAndPlayOnTheTablet(GetParam());
  auto ask = [this] {
    auto& linking = game->Get<AccountLinking>();
    Task<LinkOutcome> attempt = GetParam() ? linking.ConnectApple() : linking.ConnectFacebook();
    game->Do("run 0.6");
    game->Do("tap robin");
    game->Do("run 2");
    return attempt;
  };
  Task<LinkOutcome> attempt = ask();
  EXPECT_THAT(game->Text("replace/Panel/Body/Here"), testing::HasSubstr("950"));
  EXPECT_THAT(game->Text("replace/Panel/Body/There"), testing::HasSubstr("57"));
  EXPECT_THAT(game->Text("replace/Panel/Body/Warning"), testing::HasSubstr("lost forever"));
  EXPECT_THAT(game->TakeFaults(), testing::IsEmpty());
  game->Tap("replace/Panel/Close");
  EXPECT_EQ(finish(std::move(attempt)), LinkOutcome::Failed);

  Task<LinkOutcome> second = ask();
  game->Do("documents {\"isSilent\": true}");
  game->Tap(replace);
  EXPECT_EQ(finish(std::move(second)), LinkOutcome::Failed) << "the cloud was there when he was asked";
  game->Do("documents {\"isSilent\": false}");

  ask().forget();
  KillAndStart("tablet");
  EXPECT_EQ(User(), "tablet");
  EXPECT_EQ(game->Balance("HC"), tabletGems);
}

TEST_F(TwoDevices, ARestaurantThatHasServedNobodyIsNoLoss) {
  Start("phone");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
  Start("tablet");
  for (const char* warning : {"Nothing is lost", "what you bought with money comes along"}) {
    Task<LinkOutcome> attempt = game->Get<AccountLinking>().ConnectFacebook();
    game->Do("run 0.6");
    game->Tap("robin");
    EXPECT_THAT(game->Text("Panel/Body/Warning"), testing::HasSubstr(warning));
    EXPECT_THAT(game->TakeFaults(), testing::IsEmpty());
    game->Tap("Panel/Body/Keep");
    EXPECT_EQ(finish(std::move(attempt)), LinkOutcome::Failed);
    Order("gems-100");
  }
}

TEST_P(EitherLogin, MayKeepThePlayerElsewhereForLong) {
  Start("phone");
  auto& linking = game->Get<AccountLinking>();
  Task<LinkOutcome> attempt = GetParam() ? linking.ConnectApple() : linking.ConnectFacebook();
  game->Do("run 0.6");
  game->Do("put-away 600");
  game->Do("run 1");
  game->Do("tap robin");
  EXPECT_EQ(finish(std::move(attempt)), LinkOutcome::Linked);
  game->Do("run 1");
  EXPECT_EQ(game->Signals("SessionReloadStarted").size(), 1u);
}

TEST_P(EitherLogin, GoesWithTheSessionThatHasAskedForIt) {
  Start("phone");
  for (int session = 0; session < 2; ++session) {
    auto& linking = game->Get<AccountLinking>();
    (GetParam() ? linking.ConnectApple() : linking.ConnectFacebook()).forget();
    game->Do("run 0.6");
    EXPECT_TRUE(game->Sees("robin")) << "the second asks anew";
    Project<zeph::SessionReloader>().ReloadSession().forget();
    game->Do("run 1");
    EXPECT_FALSE(game->Sees("robin"));
  }
}

TEST_F(TwoDevices, TheRestaurantIsThereThoughTheCloudFallsSilentBeforeTheNewSession) {
  LinkThePhoneAndPlayOnTheTablet();
  game->Do("documents {\"delay\": 1.5}");
  ASSERT_EQ(finish(Choose("robin")), LinkOutcome::Switched);
  game->Do("documents {\"delay\": 100}");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  ExpectBothAccountsUnharmed();
}

/// Who began offline has an id that is not the name of his account. With one made up in its place, the next start would
/// not find what was played until then.
struct SlowCloud : TwoDevices {
  static inline const std::vector<std::string> slow{R"(documents {"delay": 6})", R"(sign-in {"delay": 2.5})"};

  void SetUp() override {
    Start("phone", {"network off"});
    game->Do("documents {\"delay\": 1.2}");
    game->Do("network wifi");
    ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
    id = PlayerId();
    ASSERT_NE(id, "phone");
    KillAndStart("tablet", slow);
  }
  std::string PlayerId() { return Project<zeph::IZephIDManager>().ZephID(); }
  std::string id;
};

TEST_F(SlowCloud, StillLetsThePlayerIntoHisOtherAccount) {
  ASSERT_EQ(Connect("robin"), LinkOutcome::Switched);
  EXPECT_EQ(PlayerId(), id);
}

TEST_F(SlowCloud, StillTellsTheIdAfterAChangeThatWasCutShort) {
  Task<LinkOutcome> attempt = Choose("robin");
  while (User() != "phone" && !attempt.isDone()) game->driver().host().loop().frame();
  ASSERT_FALSE(attempt.isDone());
  std::move(attempt).forget();
  KillAndStart("tablet", {"documents {\"delay\": 8}"});
  EXPECT_EQ(PlayerId(), id);
}

TEST_F(TwoDevices, WhoSignsInOnASlowCloudHasHisRestaurantThere) {
  Start("phone", {R"(documents {"delay": 3})"});
  game->Do("console add-gem 7");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
  game->Do("run 10");
  KillAndStart("tablet");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Switched);
  EXPECT_EQ(game->Balance("HC"), phoneGems);
}

TEST_F(TwoDevices, AnAnswerThatComesTooLateChangesNobody) {
  LinkThePhoneAndPlayOnTheTablet();
  game->Do("sign-in {\"delay\": 6}");
  EXPECT_EQ(Connect("robin"), LinkOutcome::Failed) << "the link has timed out";

  game->Do("sign-in {\"delay\": 1}");
  Task<LinkOutcome> attempt = Choose("robin");
  game->Do("sign-in {\"delay\": 6}");
  EXPECT_EQ(finish(std::move(attempt)), LinkOutcome::Failed) << "the sign-in has timed out";
  game->Do("run 6");
  EXPECT_EQ(User(), "tablet");
  ExpectBothAccountsUnharmed();
}

/// So many frames after the device's user has changed; the next start cannot ask the cloud for the player's id.
struct KilledWhileSwitching : TwoDevices, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, KilledWhileSwitching, testing::Values(0, 20, 45));

TEST_P(KilledWhileSwitching, MixesNoAccounts) {
  LinkThePhoneAndPlayOnTheTablet();
  Order("tickets-65");
  game->Do("documents {\"delay\": 0.5}");
  Task<LinkOutcome> attempt = Choose("robin");
  Loop& loop = game->driver().host().loop();
  while (User() != "phone" && !attempt.isDone()) loop.frame();
  for (int frame = 0; frame < GetParam(); ++frame) loop.frame();
  ASSERT_FALSE(attempt.isDone());
  std::move(attempt).forget();

  KillAndStart("tablet", {"documents {\"delay\": 1.5}"});
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  game->Do("run 1");
  EXPECT_TRUE(game->Get<StorePurchaseSystem>().IsPending("tickets-65")) << "it comes along";
  ExpectBothAccountsUnharmed();
}

TEST_P(EitherLogin, LeavesNoRestaurantWhileTheCloudIsSilent) {
  LinkThePhoneAndPlayOnTheTablet(GetParam());
  game->Do("documents {\"isSilent\": true}");
  const bool isAskedFirst = !GetParam();
  EXPECT_EQ(isAskedFirst ? Connect("robin") : finish(game->Get<AccountLinking>().ConnectApple()), LinkOutcome::Failed);
  EXPECT_EQ(User(), "tablet");
  game->Do("documents {\"isSilent\": false}");
  ExpectBothAccountsUnharmed();
}

/// His game tries to save in the cloud every now and then; in between it waits for up to a minute.
struct AfterASilence : TwoDevices, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, AfterASilence, testing::Values(45, 200));

TEST_P(AfterASilence, ThePlayerEntersHisAccountAsSoonAsTheCloudAnswers) {
  LinkThePhoneAndPlayOnTheTablet();
  Start("third", {R"(documents {"isSilent": true})"});
  game->Do("run " + toText(GetParam()));
  game->Do(R"(documents {"isSilent": false})");
  EXPECT_EQ(Connect("robin"), LinkOutcome::Switched);
  EXPECT_EQ(game->Balance("HC"), phoneGems);
}

TEST_F(TwoDevices, WhoLinksAfterASilenceFindsHisRestaurantElsewhereAtOnce) {
  Start("phone", {R"(documents {"isSilent": true})"});
  game->Do("run 157");
  game->Do(R"(documents {"isSilent": false})");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
  EXPECT_FALSE(finish(Project<DocumentStore>().get("user-data-develop", "phone")).fields["Universe"].isNull());
}

/// The account's saves stay out of reach after the sign-in, and the game dies at the question to try again.
TEST_F(TwoDevices, AnAccountWhoseSavesHaveNotComeIsNoNewRestaurant) {
  LinkThePhoneAndPlayOnTheTablet();
  Task<LinkOutcome> attempt = Choose("robin");
  Loop& loop = game->driver().host().loop();
  while (User() != "phone" && !attempt.isDone()) loop.frame();
  game->Do("documents {\"isSilent\": true}");
  game->Do("run 30");
  ASSERT_FALSE(attempt.isDone());
  EXPECT_EQ(game->Text("Body/Message"), "Make sure you have a stable internet connection and retry.");
  std::move(attempt).forget();

  KillAndStart("tablet", {"documents {\"isSilent\": true}"});
  EXPECT_EQ(game->Text("Body/Message"),
            "Your progress could not be loaded. Please check your connection and try again.");
  EXPECT_THAT(game->TakeFaults(), testing::ElementsAre(testing::HasSubstr("[142]")));
  game->Do("documents {\"isSilent\": false, \"delay\": 4}");  // a slow line is no reason to keep him out
  game->Do("at-start");
  game->Do("run 1");
  game->Tap("Body/Button");
  game->Do("run 1");
  EXPECT_EQ(game->Balance("HC"), phoneGems);

  KillAndStart("tablet", {"network off"});
  EXPECT_EQ(game->Balance("HC"), phoneGems) << "the device has them now";
  game->Do("network wifi");
  ExpectBothAccountsUnharmed();
}

TEST_F(TwoDevices, AWorldThatIsEnteredMeanwhileSavesNothingForTheNewAccount) {
  LinkThePhoneAndPlayOnTheTablet();
  game->Do("documents {\"delay\": 0.5}");
  Task<LinkOutcome> attempt = Choose("robin");
  Loop& loop = game->driver().host().loop();
  while (Project<zeph::IZephIDManager>().ZephID() != "phone" && !attempt.isDone()) loop.frame();
  ASSERT_FALSE(attempt.isDone());
  std::move(attempt).forget();
  game->Do("documents {\"failure\": \"busy\"}");
  game->Do("console switch-world PRWorld");
  game->Do("run 3");
  ASSERT_EQ(game->driver().world().WorldIdentifier(), "PRWorld");
  finish(game->driver().world().DataSaver().SaveDataToLocal());
  EXPECT_THAT(game->TakeFaults(), testing::Each(testing::HasSubstr("busy")));
  EXPECT_EQ(Project<Preferences>().text(zeph::AccountSwitch::AwaitedKey), "phone") << "its saves have yet to come";

  KillAndStart("tablet");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  ExpectBothAccountsUnharmed();
}

/// The store answers before he has signed in, in the midst of that, or when he is there.
TEST_F(TwoDevices, WhoLeavesARestaurantForGoodTakesAlongWhatHePaidFor) {
  LinkThePhoneAndPlayOnTheTablet();
  Order("gems-550");
  ASSERT_TRUE(game->Get<StorePurchaseSystem>().Claim("gems-550"));
  Order("gems-100");
  Order("tickets-65", 3);
  Order("tokens-20", 12);
  Task<LinkOutcome> attempt = game->Get<AccountLinking>().ConnectFacebook();
  game->Do("run 0.6");
  game->Tap("robin");
  EXPECT_THAT(game->Text("replace/Panel/Body/Warning"), testing::HasSubstr("what you bought with money comes along"));
  EXPECT_THAT(game->TakeFaults(), testing::IsEmpty());
  game->Tap(replace);
  ASSERT_EQ(finish(std::move(attempt)), LinkOutcome::Switched);
  game->Do("run 15");
  for (int start = 0; start < 3; ++start) {
    if (game->Sees("OfflineIncome/Panel/Body/Buttons/Collect")) game->Tap("OfflineIncome/Panel/Body/Buttons/Collect");
    game->Do("run 8");
    while (game->Sees("ShopPurchasedItems/Panel/Body/Claim")) game->Tap("ShopPurchasedItems/Panel/Body/Claim");
    game->Do("run 8");
    EXPECT_EQ(game->Balance("HC"), phoneGems + 650);
    EXPECT_EQ(game->driver().world().Data().UniverseStateData->storePurchasesData.size(), 4u);
    EXPECT_THAT(Project<Store>().unfinished(), testing::IsEmpty());
    Start(start == 0 ? "tablet" : "phone");
    game->Do("run 5");
  }
}

TEST_F(TwoDevices, APurchaseWaitsForTheAccountThatOrderedIt) {
  Start("phone");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
  game->Get<AccountLinking>().UnlinkFacebook();
  Order("gems-550", 8);
  ASSERT_EQ(Connect("ada"), LinkOutcome::Switched);
  while (Project<Store>().unfinished().empty()) game->Do("run 0.1");
  game->Do("run 0.2");
  game->Restart();  // before there was a moment to tell him
  game->Do("run 5");
  EXPECT_THAT(game->Text("ordered-elsewhere/Panel/Body/Where"), testing::HasSubstr("another account"));
  EXPECT_THAT(game->TakeFaults(), testing::IsEmpty());
  game->Tap("ordered-elsewhere/Panel/Body/Understood");
  game->Restart();
  game->Do("run 5");
  EXPECT_FALSE(game->Shows("ordered-elsewhere")) << "he has been told";
  EXPECT_THAT(game->driver().world().Data().UniverseStateData->storePurchasesData, testing::IsEmpty());

  game->Get<AccountLinking>().UnlinkFacebook();
  ASSERT_EQ(Connect("robin"), LinkOutcome::Switched);
  game->Do("run 4");
  game->Tap("ShopPurchasedItems/Panel/Body/Claim");
  EXPECT_EQ(game->Balance("HC"), 600);
}

/// His score asks for the new account's document before anybody has heard of the sign-in.
TEST_F(TwoDevices, AGuestWhoIsServedInTheMidstOfASignInKeepsNobodyOut) {
  LinkThePhoneAndPlayOnTheTablet();
  game->Do("documents {\"delay\": 0.5}");
  Task<LinkOutcome> attempt = Choose("robin");
  while (User() != "phone" && !attempt.isDone()) game->driver().host().loop().frame();
  game->Get<IUserDataAccess>().UpdateField("Score", 5).forget();
  ASSERT_EQ(finish(std::move(attempt)), LinkOutcome::Switched);
  game->Do("run 2");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
}

TEST_F(TwoDevices, AfterUnlinkingTheSameIdentityComesBackAndAnotherBeginsAnew) {
  Start("phone");
  game->Do("console add-gem 7");
  EXPECT_EQ(Connect("sam"), LinkOutcome::Failed) << "he is locked out";
  EXPECT_EQ(Connect("Panel/Close"), LinkOutcome::Failed);
  EXPECT_EQ(game->Get<Clock>().scale(), 1);
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);

  game->Get<AccountLinking>().UnlinkFacebook();
  EXPECT_FALSE(game->Get<AccountLinking>().IsFacebookConnected());
  game->Do("sign-in {\"delay\": 7}");
  Task<LinkOutcome> attempt = game->Get<AccountLinking>().ConnectFacebook();
  game->Do("run 0.6");
  game->Tap("ada");
  game->Do("run 8");
  EXPECT_TRUE(attempt.isDone()) << "he isn't told that she has no restaurant while nobody knows";
  game->Do("sign-in {\"delay\": 0, \"failure\": \"nobody should ask\"}");
  EXPECT_EQ(Connect("robin"), LinkOutcome::Linked);
  game->Do("sign-in {\"failure\": \"\"}");

  for (auto [person, gems] : {std::pair{"ada", 50}, {"robin", phoneGems}}) {
    game->Get<AccountLinking>().UnlinkFacebook();
    EXPECT_EQ(Connect(person), LinkOutcome::Switched);
    EXPECT_EQ(game->Balance("HC"), gems);
    EXPECT_TRUE(game->Get<AccountLinking>().IsFacebookConnected());
  }
}

TEST_F(TwoDevices, AGameThatStoodOpenYieldsToTheDeviceThatGotFurther) {
  Start("phone");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
  PersistentUniverseStateData further;
  static_cast<void>(fromJson(further, toJson(*game->driver().world().Data().UniverseStateData)));
  further.progressionCounter += 100;
  further.dailyRewardsClaimed = 3;
  JsonNode fields = JsonNode::object();
  fields.set("Universe", toJson(further));
  finish(Project<DocumentStore>().update("user-data-develop", "phone", fields));

  game->driver().world().DataSaver().AsyncSaveData({.forceToServer = true}).forget();
  game->Do("run 2");
  EXPECT_THAT(game->Signals("SessionReloadStarted"), testing::SizeIs(1));
  EXPECT_EQ(game->driver().world().Data().UniverseStateData->dailyRewardsClaimed, 3);
  game->Do("console add-gem 7");
  EXPECT_TRUE(finish(game->driver().world().DataSaver().QueueSaveDataToServer()));
  EXPECT_EQ(GemsInCloud("phone"), phoneGems);
}

TEST_F(TwoDevices, APackBoughtOnThePhoneIsThereThoughTheTabletGotFurther) {
  for (const char* device : {"phone", "tablet"}) {
    Start(device);
    ASSERT_NE(Connect("robin"), LinkOutcome::Failed);
  }
  Start("tablet", {"network off"});
  game->Do("console add-gem 5");
  game->driver().world().Data().UniverseStateData->progressionCounter += 100;

  Start("phone");
  game->Get<IUICanvasManager>().RequestCanvas("Shop", ShopUIData{"Footer", "HC"});
  game->Do("run 1");
  game->Tap("gems-15000/Buy");
  game->Do("run 1");
  game->Tap("ShopPurchasedItems/Panel/Body/Claim");
  EXPECT_EQ(game->Balance("HC"), 15050);
  EXPECT_THAT(game->Signals("ShopPurchaseEvent"), testing::SizeIs(1));

  Start("tablet");
  game->Do("run 3");
  game->Tap("ShopPurchasedItems/Panel/Body/Claim");
  EXPECT_THAT(game->Signals("ShopPurchaseEvent"), testing::IsEmpty()) << "its money has been told of";
  for (const char* device : {"tablet", "phone", "tablet"}) {
    EXPECT_EQ(game->Balance("HC"), 15055);
    Start(device);
    game->Do("run 3");
  }
}

TEST_F(TwoDevices, TheCloudHearsOfAWorldThatWasPlayedAndLeftWithoutANetwork) {
  Start("phone");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
  for (bool isRestarted : {false, true}) {
    game->Do("network off");
    game->Do("console switch-world ItalyWorld");
    game->Do("run 2");
    PersistentStateData& italy = *game->driver().world().Data().StateData;
    const int level = ++italy.level;
    game->Do("console switch-world USWorld");
    game->Do("run 2");
    if (isRestarted) game->Restart();
    game->Do("network wifi");
    game->Do("put-away 5");
    game->Do("run 2");
    const DocumentSnapshot document = finish(Project<DocumentStore>().get("user-data-develop", "phone"));
    PersistentStateData inCloud;
    static_cast<void>(fromJson(inCloud, document.fields["ItalyWorld"].text()));
    EXPECT_EQ(inCloud.level, level) << isRestarted;
  }
}

TEST_F(TwoDevices, ADeletedAccountComesBackFromNeitherDevice) {
  DeleteThePhonesAccountOnTheTablet();
  ExpectANewPlayerAndNoPhoneInTheCloud();  // nor is he the tablet's earlier guest
  Start("phone");
  ExpectANewPlayerAndNoPhoneInTheCloud();
}

TEST_F(TwoDevices, ADeletedAccountStaysAwayThoughNobodyCanSignIn) {
  Start("phone");
  game->Do("console add-gem 7");
  ASSERT_TRUE(finish(game->driver().world().DataSaver().QueueSaveDataToServer()));
  Project<AccountRegister>().erase("phone");  // on another device
  game->Do("sign-in {\"isSilent\": true}");
  game->Do("put-away 5");
  game->Do("run 2");
  EXPECT_EQ(game->Balance("HC"), 50);
  EXPECT_THAT(game->TakeFaults(), testing::Each(testing::HasSubstr("the user has been deleted")));
}

/// Nobody was signed in yet when he ordered it, so the order does not say to which account he belongs.
TEST_F(TwoDevices, WhatIsOrderedBeforeTheSignInWaitsForWhoHasOrderedIt) {
  LinkThePhoneAndPlayOnTheTablet();
  game->Do("quit");
  Start("third", {"sign-in {\"isSilent\": true}"});
  Order("gems-550", 60);
  game->Do("sign-in {\"isSilent\": false}");
  game->Do("run 6");
  ASSERT_EQ(Connect("ada"), LinkOutcome::Linked);
  game->Get<AccountLinking>().UnlinkFacebook();
  ASSERT_EQ(Connect("robin"), LinkOutcome::Switched);
  game->Do("run 70");
  EXPECT_FALSE(game->Get<StorePurchaseSystem>().IsPending("gems-550")) << "it is Ada's";
  game->Get<AccountLinking>().UnlinkFacebook();
  ASSERT_EQ(Connect("ada"), LinkOutcome::Switched);
  game->Do("run 4");
  EXPECT_TRUE(game->Get<StorePurchaseSystem>().IsPending("gems-550"));
}

/// An older version let the cloud replace the id in the midst of a session, and remembered nothing of the former one.
TEST_F(TwoDevices, WhatAUserHasOrderedIsHisWhateverIdHeHadThen) {
  Start("phone");
  const Subscription asking = Project<Store>().whenPricesAreReady([] {});
  game->Do("run 0.2");
  for (const char* user : {"phone", "tablet"}) {
    const std::string note = R"({"identifier": "gems-550", "player": "lost", "user": ")" + std::string(user) + "\"}";
    ASSERT_EQ(finish(Project<Store>().buy("gems-550", note)).verdict, StoreAnswer::Verdict::Approved);
  }
  Start("phone");
  game->Do("run 4");
  EXPECT_EQ(game->driver().world().Data().UniverseStateData->storePurchasesData.size(), 1u);
}

TEST_F(TwoDevices, WhatADeletedAccountHasOrderedGoesToNobody) {
  LinkThePhoneAndPlayOnTheTablet();
  Start("phone", {"documents {\"isSilent\": true}"});
  Order("gems-550");
  ASSERT_EQ(Project<Store>().unfinished().size(), 1u) << "the cloud has not heard of it";
  KillAndStart("tablet");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Switched);
  ASSERT_EQ(finish(game->Get<PlayerDataSystem>().DeleteAccount({})), PlayerDataSystem::Deletion::Done);
  Start("phone");
  game->Do("run 4");
  ExpectANewPlayerAndNoPhoneInTheCloud();
  EXPECT_THAT(game->driver().world().Data().UniverseStateData->storePurchasesData, testing::IsEmpty());
  EXPECT_THAT(Project<Store>().unfinished(), testing::IsEmpty());
}

TEST_F(TwoDevices, WhatIsApprovedAfterTheDeletionGoesToNobodyEither) {
  Start("phone");
  Order("gems-550", 15);
  ASSERT_EQ(finish(game->Get<PlayerDataSystem>().DeleteAccount({})), PlayerDataSystem::Deletion::Done);
  game->Do("run 22");
  EXPECT_FALSE(game->Shows("ordered-elsewhere")) << "he could not sign in to that account";
  EXPECT_THAT(game->driver().world().Data().UniverseStateData->storePurchasesData, testing::IsEmpty());
  EXPECT_THAT(Project<Store>().unfinished(), testing::IsEmpty());
}

TEST_F(TwoDevices, ADeviceHearsOfTheDeletionWhenItsNetworkReturns) {
  DeleteThePhonesAccountOnTheTablet();
  Start("phone", {"network off"});
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  game->Do("network wifi");
  game->Do("put-away 5");
  game->Do("run 2");
  ExpectANewPlayerAndNoPhoneInTheCloud();
}

TEST_F(TwoDevices, WhoBeganOfflineIsLinkedOnlyOnceTheCloudHasHisId) {
  Start("phone", {"network off"});
  game->Do("console add-gem 7");
  game->Do("documents {\"failure\": \"busy\"}");
  game->Do("network wifi");
  Task<LinkOutcome> attempt = game->Get<AccountLinking>().ConnectFacebook();
  game->Do("run 1");
  ASSERT_TRUE(attempt.isDone());
  EXPECT_EQ(finish(std::move(attempt)), LinkOutcome::Failed);

  game->Do("documents {\"failure\": \"\"}");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);
  KillAndStart("tablet");
  EXPECT_EQ(Connect("robin"), LinkOutcome::Switched);
  EXPECT_EQ(game->Balance("HC"), phoneGems);
}

/// The game was installed anew. The system gives back its account, but not before he has begun.
struct InstalledAnew : TwoDevices {
  void SetUp() override {
    Start("phone", {"network off"});  // so that his id is not the name of his account
    game->Do("console add-gem 7");
    game->Do("network wifi");
    game->Do("run 2");
    game->Do("put-away 60");
    game->Do("run 2");
  }
  void InstallAnew(std::vector<std::string> atStart) {
    game->Do("quit");
    game.reset();
    const fs::path phone = folder.path() / "now/phone", store = phone / "cloud/store.json";
    const std::string books = fs::exists(store) ? readStored(store).content : "{}";
    fs::remove_all(phone);
    fs::create_directories(store.parent_path());
    replaceFile(store, books, OnDisk::Now);
    Start("phone", std::move(atStart));
  }
};

TEST_F(InstalledAnew, TellsThePlayerOnceThoughTheCloudFallsSilentAgain) {
  InstallAnew({"network off", R"(documents {"delay": 4})"});
  game->Do("network wifi");
  game->Do("put-away 5");
  game->Do("run 2");
  game->Do(R"(documents {"isSilent": true})");  // when it has told him who he is, but not what he has
  game->Do("run 8");
  ASSERT_EQ(game->Signals("SessionReloadStarted").size(), 1u);
  Start("phone");
  game->Do("run 2");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  game->Tap("Body/Button");
  Start("phone");
  game->Do("run 2");
  EXPECT_FALSE(game->Sees("Body/Button"));
}

/// The cloud tells him who he is when he has played his restaurant under another id, and the game may die just then.
TEST_F(InstalledAnew, WhatWasPlayedWithoutANetworkFollowsThePlayerToHisId) {
  auto id = [this] { return Project<zeph::IZephIDManager>().ZephID(); };
  auto level = [this]() -> int& { return game->driver().world().Data().StateData->level; };
  const std::string own = id();
  InstallAnew({R"(documents {"delay": 1.3})"});
  ASSERT_EQ(game->Balance("HC"), phoneGems);
  ASSERT_NE(id(), own);
  Start("phone", {"network off"});
  game->Do("console add-gem 5");
  level() = 7;
  game->Do("console switch-world ItalyWorld");
  game->Do("run 2");
  level() = 4;

  watchesStart = true;
  Start("phone");
  while (id() != own) game->driver().host().loop().frame();
  watchesStart = false;
  KillAndStart("phone", {"network off"});
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(game->Balance("HC"), phoneGems + 5);
    EXPECT_EQ(level(), 4);
    Start("phone");
  }
  game->Do("console switch-world USWorld");
  game->Do("run 2");
  EXPECT_EQ(level(), 7);
}

struct ReturningPlayer : InstalledAnew, testing::WithParamInterface<const char*> {
  void SetUp() override {
    InstalledAnew::SetUp();
    InstallAnew({GetParam()});
  }
};
INSTANTIATE_TEST_SUITE_P(, ReturningPlayer,
                         testing::Values("network off", R"(sign-in {"isSilent": true})", R"(documents {"delay": 4})",
                                         R"(documents {"isSilent": true})"));

TEST_P(ReturningPlayer, GetsHisRestaurantAndWhatHeHasBoughtMeanwhile) {
  game->Do("run 1");
  for (const char* remedy : {"network wifi", R"(sign-in {"isSilent": false})", R"(documents {"isSilent": false})"})
    game->Do(remedy);
  game->Do("run 6");
  Order("gems-550", 2);
  game->Do("run 3");
  game->Do("put-away 5");  // when all is saved
  game->Do("run 30");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  EXPECT_TRUE(game->Get<StorePurchaseSystem>().IsPending("gems-550"));
  EXPECT_LE(game->Signals("SessionReloadStarted").size(), 1u);
  EXPECT_EQ(game->Text("Plate/Title"), "Good news!");
  EXPECT_THAT(game->Text("Body/Message"), testing::HasSubstr("You already have a restaurant"));
  game->Tap("Body/Button");
  Start("phone");
  game->Do("run 1");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  EXPECT_FALSE(game->Sees("Body/Button")) << "he has been told";
}

/// He would leave it for good, and nobody has asked him.
TEST_P(ReturningPlayer, EntersNoOtherAccountBeforeHisRestaurantHasCome) {
  Project<AccountRegister>().give(zeph::FacebookProviderID, "robin", "tablet");
  game->Do("run 2");
  for (const char* remedy : {"network wifi", R"(sign-in {"isSilent": false})", R"(documents {"isSilent": false})"})
    game->Do(remedy);
  Choose("robin").forget();
  game->Do("run 30");
  game->Do("put-away 5");
  game->Do("run 5");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
}

TEST_F(TwoDevices, TheSettingsLinkAndUnlinkByTouch) {
  Start("phone", {"network off"});
  game->Do("open Account");
  game->Do("run 1");
  game->Tap("Social/SignIn");
  EXPECT_EQ(game->Text("Account/Feedback/Notice"), "No internet connection");
  game->Do("network wifi");

  game->Tap("Social/SignIn");
  game->Tap("sam");
  EXPECT_EQ(game->Text("Account/Feedback/Notice"), "You were not signed in");
  game->Do("sign-in {\"delay\": 1.5}");
  game->Tap("Social/SignIn");
  game->Tap("robin");
  EXPECT_FALSE(game->Sees("Panel/Close")) << "while it is under way";
  game->Do("run 3");
  EXPECT_EQ(game->Text("Social/Linked/Text"), "Robin Baker");
  EXPECT_EQ(game->Get<LeaderboardAccessor>().LeaderboardData().name, "Robin Baker");
  EXPECT_THAT(game->TakeFaults(), testing::IsEmpty());

  game->Tap("Social/Linked/Unlink");
  game->Tap("Panel/Close");
  game->Do("open Account");
  game->Do("run 1");
  EXPECT_TRUE(game->Sees("Social/SignIn") && !game->Shows("Social/Linked"));
  game->Tap("Device/SignIn");
  game->Tap("ada");
  game->Do("run 2");
  EXPECT_TRUE(game->Shows("Device/Linked") && !game->Shows("Device/SignIn"));
}

TEST_F(TwoDevices, TheFirstTutorialLetsAPlayerFetchHisRestaurant) {
  Start("phone");
  game->Do("console add-gem 7");
  ASSERT_EQ(Connect("robin"), LinkOutcome::Linked);

  Start("tablet", {}, Tutorials::On);
  game->Do("run 4");
  game->Tap("SignIn/Buttons/Social");
  EXPECT_EQ(game->Text("robin/Outlook"), "Has a restaurant already");
  game->Tap("robin");
  game->Tap(replace);
  game->Do("run 4");
  EXPECT_EQ(game->Balance("HC"), phoneGems);
  EXPECT_FALSE(game->Shows("SignIn/Buttons/Social"));
}

TEST_F(TwoDevices, ARevokedDeviceAccountIsForgotten) {
  Start("phone", {"social {\"failsToStart\": true}"});  // which the game does without
  ASSERT_EQ(Connect("ada", true), LinkOutcome::Linked);
  EXPECT_EQ(Project<Preferences>().text("AppleUserId"), "ada");
  Project<DeviceLogin>().revoked()("gone");
  EXPECT_THAT(game->Signals("SessionReloadStarted"), testing::SizeIs(1));
  EXPECT_FALSE(Project<Preferences>().has("AppleUserId"));

  Project<Preferences>().set("AppleUserId", "sam");
  game->Restart();
  EXPECT_FALSE(Project<Preferences>().has("AppleUserId"));
}

}  // namespace
}  // namespace ladle::world
