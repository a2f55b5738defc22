/*
 * Checks how a player's id is stored, signed in, linked and passed on to the push service, and how
 * logs reach the cloud. The Online fixture starts a game on a temporary folder, lets it run for a
 * second and takes the services from the project's container. Tests wait for tasks with finish,
 * pass time with game.Do, and disturb a service through its line(), which can be silent, failing,
 * down or slow.
 */
#include <numeric>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "game/online/authentication/zeph_id_manager.hpp"
#include "game/online/authentication/zeph_id_store.hpp"
#include "game/online/push/push_initializer.hpp"
#include "game/startup/logs/cloud_log_sender.hpp"
#include "services/accounts/local_auth_service.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/documents/document_store.hpp"
#include "services/push/local_push_service.hpp"
#include "support/finish.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::zeph;
using namespace testing;

namespace {

/// A player who is signed in and has his id, and is asked for the version before there is any world.
struct Online : Test {
  Online() { game.Do("run 1"); }
  template <class T>
  T& get() {
    return game.driver().host().container().get<T>();
  }
  IAuthenticationManager& auth() { return get<IAuthenticationManager>(); }
  IZephIDManager& ids() { return get<IZephIDManager>(); }
  // Takes a JsonNode and not a string, so that a test can also store what is no id, such as the
  // number 7.
  void setRemoteId(JsonNode id) {
    JsonNode fields = JsonNode::object();
    fields.set("zeph-id", std::move(id));
    finish(get<DocumentStore>().set("zeph-ids", "headless", fields));
  }

  TemporaryFolder folder;
  // Declared after the folder, so that the path exists before the game starts and the game is gone
  // before its folder.
  RunningGame game{{.data = folder.path(), .watchesStart = true}};
};

TEST(PlayerId, OfAnOfflineStartIsNoPath) {
  Bytes uuid(16);
  // The bytes run from F0 to FF, which gives many slashes in Base64. F3 F4 F5 would be "8/T1"
  // there, while the id has "8(T1": a slash would split the id where it becomes part of a path.
  std::iota(uuid.begin(), uuid.end(), 0xF0);
  EXPECT_EQ(ZephIDManager::IdOf(uuid), "8PHy8(T19vf4+fr7(P3+(w==");
}

TEST_F(Online, AnIdCountsOnlyWithItsDigest) {
  auto& store = get<ZephIDStore>();
  finish(store.EraseZephID());
  EXPECT_FALSE(get<Preferences>().has("ZephID"));
  EXPECT_TRUE(finish(store.SaveZephID("AB12CD34EF")));
  EXPECT_EQ(get<Preferences>().text("ZephID"),
            R"({"data":["a97c027f6a119ff52b31b26378401caffc023adf18882c210d5fc441d083f284"]})");
  // A digest that does not fit makes the store refuse the id in its file. With no digest at all,
  // as after the removal below, the same id is accepted again.
  get<Preferences>().set("ZephID", R"({"data":["00"]})");
  EXPECT_EQ(finish(store.LoadZephID()), std::nullopt);
  get<Preferences>().remove("ZephID");
  EXPECT_EQ(finish(store.LoadZephID()), "AB12CD34EF");
}

TEST_F(Online, TheDigestIsThereBeforeTheFile) {
  auto& store = get<ZephIDStore>();
  // Loads again and again while the save is under way. Were the file replaced before its digest is
  // known, a load in between would find no match and return nullopt.
  for (Task<bool> saving = store.SaveZephID("other"); !saving.isDone();)
    EXPECT_THAT(finish(store.LoadZephID()), Optional(AnyOf("headless", "other")));
}

TEST_F(Online, TheCloudsIdWinsUnlessItIsNone) {
  const std::string digests = get<Preferences>().text("ZephID");
  // A number is no id, so the local one stays and is written over it in the cloud. The text "B"
  // further down is one, and replaces the local id in memory and in the store.
  setRemoteId(7);
  finish(ids().PushLocalZephID({}, "headless", "headless", WhoWaits::Start));
  EXPECT_EQ(ids().ZephID(), "headless");
  EXPECT_EQ(finish(get<DocumentStore>().get("zeph-ids", "headless")).fields["zeph-id"].text(), "headless");

  setRemoteId("B");
  finish(ids().PushLocalZephID({}, "headless", "headless", WhoWaits::Start));
  EXPECT_EQ(ids().ZephID(), "B");
  EXPECT_EQ(finish(get<ZephIDStore>().LoadZephID()), "B");
  // Other text of the same length: the new digest has taken the place of the old one and was not
  // added to it.
  EXPECT_THAT(get<Preferences>().text("ZephID"), AllOf(Ne(digests), SizeIs(digests.size())));
}

TEST_F(Online, OneAnonymousSignInAtATimeAndNotForEver) {
  get<LocalAuthService>().line().isSilent = true;
  Task<TaskResult> first = auth().SignInAnonymously({}, PushLocal::No);
  // The first sign-in still waits on the silent line, so a second is cancelled at once instead of
  // queued. The first gives up by itself, though not within the next 4.9 seconds.
  EXPECT_EQ(finish(auth().SignInAnonymously({}, PushLocal::No)), TaskResult::Cancel);
  game.Do("run 4.9");
  EXPECT_FALSE(first.isDone());
  EXPECT_EQ(finish(std::move(first)), TaskResult::Fail);
  get<LocalAuthService>().line().isSilent = false;
  EXPECT_EQ(finish(auth().SignInAnonymously({}, PushLocal::No)), TaskResult::Success);
}

TEST_F(Online, ALinkedIdentityBringsItsPlayerBack) {
  const AuthCredential ada = IAuthenticationManager::GenerateAppleCredential("ada", "nonce", "code");
  EXPECT_EQ(finish(auth().LinkCredential({}, ada)).result, TaskResult::Success);
  EXPECT_TRUE(auth().IsLinkedToApple() && !auth().IsLinkedToFacebook());

  // Makes another player, to whom "ada" cannot be linked, as she belongs to the first. The refusal
  // carries the credential with which to sign in as that first player.
  finish(auth().SignInAnonymously({}, PushLocal::No));
  EXPECT_NE(ids().ZephID(), "headless");
  LinkResult refused = finish(auth().LinkCredential({}, ada));
  ASSERT_TRUE(refused.result == TaskResult::Fail && refused.conflict);

  std::string told;
  auto listening = auth().OnAuthStateChange().add([&](UserId, UserId now, ForceDownload force) {
    if (force == ForceDownload::Yes) told = now.ZephId;
  });
  finish(auth().SignInWithWithCredential({}, refused.conflict->updatedCredential));
  EXPECT_EQ(told, "headless");
  EXPECT_EQ(finish(auth().UnlinkProvider({}, AppleProviderID)), TaskResult::Success);
  EXPECT_FALSE(auth().IsLinkedToApple());
}

TEST_F(Online, AnIdThatThePushServiceMissedIsOfferedAgain) {
  auto& service = get<LocalPushService>();
  // The first offer fails, and the check at the top of the second pass sees that nothing has
  // arrived. The second offer is checked after the loop.
  for (const char* failure : {"busy", ""}) {
    EXPECT_EQ(service.known().externalUserId, "");
    service.line().failure = failure;
    get<PushInitializer>().CheckUpdateExternalUserId();
    game.Do("run 0.1");
  }
  EXPECT_EQ(service.known().externalUserId, "headless");
  game.Do("notification 7");
  EXPECT_TRUE(get<PushInitializer>().OpenedFromNotification());
  EXPECT_FALSE(ZephPushInstaller::ShouldUsePush("My RealMe 8"));
}

TEST_F(Online, LogsWaitForTheRegionAndFailuresAreToldSparingly) {
  auto& sender = get<CloudLogSender>();
  auto send = [&] { return sender.SendLogFiles("ada", "monday", "a.log", "text", {}, UserIdFirst::Yes); };
  Task<TaskResult> early = send();
  game.Do("run 7");
  sender.ProvideRegionExternally("us-store/");
  EXPECT_EQ(finish(std::move(early)), TaskResult::Success);
  EXPECT_TRUE(std::filesystem::exists(folder.path() / "cloud/us-store/log-files/ada/monday/a.log"));

  get<CloudStorage>().line().isDown = true;
  // Of twelve failures in a row the first and the twelfth raise a fault, and the ten between them
  // are silent.
  for (int failure = 1; failure <= 12; ++failure) {
    EXPECT_EQ(finish(send()), TaskResult::Fail);
    EXPECT_EQ(game.TakeFaults().size(), failure == 1 || failure == 12 ? 1u : 0u) << failure;
  }
  // Assigns the whole line, so that isDown falls back to its default too. An answer this late
  // counts as cancelled, not as failed.
  get<CloudStorage>().line() = {.delay = 6.1};
  EXPECT_EQ(finish(send()), TaskResult::Cancel);
}

}  // namespace
