/*
 * Plays the whole game with simulated taps, drags and console commands to test the map on which
 * the player travels between worlds. Each test starts a game, usually earns the second world,
 * opens the map and checks texts, visible objects, reported faults and the world he ends up in.
 * Restarts and a switched network show what is kept on the device and what has to be fetched. The
 * last tests leave the screen aside and call the loaders behind it, which read other worlds and
 * carry saves to and from the cloud.
 */
#include <optional>

#include <gmock/gmock.h>

#include "app/driver/keys.hpp"
#include "engine/device/preferences.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "foundation/tracking/ui_tracker.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "game/world_map/world_data_accessor.hpp"
#include "game/world_map/world_info_loader_accessor.hpp"
#include "kernel/loop.hpp"
#include "support/finish.hpp"
#include "support/popups.hpp"
#include "support/second_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;

// The game is held in an optional so that a test can first write changed files into the content
// folder. That folder is declared before the game and therefore outlives it.
struct WorldMap : Test {
  RunningGame& Start() { return Start({.content = {content.path()}}); }
  /// As a player has it: the later worlds are in the cloud only.
  RunningGame& StartPacked() {
    return Start({.content = {packedFolder() / "carried"}, .cloud = packedFolder() / "cloud"});
  }
  // All starts come through here: tutorials are off, and half a second passes before the test goes
  // on.
  RunningGame& Start(Driver::Settings settings) {
    settings.tutorials = Tutorials::Off;
    running.emplace(std::move(settings));
    running->Do("run 0.5");
    return *running;
  }
  // Writes a changed copy of a content file into the test's folder, replacing the first place
  // where the text occurs. If it doesn't occur, replace() throws, so a test can't go on with
  // unchanged content. Call it before Start(), which is given that folder.
  void Change(const std::string& address, const std::string& from, const std::string& to) {
    std::string text = SecondWorld::Own(address);
    content.write(address, text.replace(text.find(from), from.size(), to));
  }
  void CloseAll() { running->Get<IUICanvasManager>().CloseAllCanvases(true); }
  // Rewards are held back before the missions are skipped, and Arrive() then clears the popups
  // that follow, so the button for the map can be reached.
  void EarnTheNextWorld() {
    HoldBackRewards(*running);
    running->Do("console skip-missions 12");
    Arrive();
  }
  // One second is enough when there is nothing to celebrate; after a new unlocking the tests allow
  // four, as the map can't be closed until the animation is over.
  void Open(int seconds = 1) {
    running->Tap("Buttons/Worlds");
    running->Do("run " + std::to_string(seconds));
  }
  void Tap(const std::string& world) { running->Tap(world + "/Stage/Icon/Button"); }
  /// Until the restaurant is there, and the popups that greet the player are out of the way.
  void Arrive() {
    running->Do("run 3");
    // Closes twice with half a second between, so a popup that appears after the first one has
    // gone is caught too.
    for (int greeting = 0; greeting < 2; ++greeting) {
      CloseAll();
      running->Do("run 0.5");
    }
  }
  std::string Where() { return running->driver().world().WorldIdentifier(); }
  // A missing entry reads as 1, that is, nothing waits to be shown. Earning a world sets it to 0.
  int Seen() { return running->Get<Preferences>().integer("UnlockAnimationSeen", 1); }

  TemporaryFolder content;
  std::optional<RunningGame> running;
};

// Opens the map step by step instead of through Open(), to look at it before the clouds have gone:
// after 0.8 seconds there is no close button yet.
TEST_F(WorldMap, ShowsWhereThePlayerIsAndWhatIsLocked) {
  RunningGame& game = Start();
  game.Do("signals");
  game.Do("tap Buttons/Worlds");
  game.Do("run 0.8");
  EXPECT_FALSE(game.Sees("Content/Close")) << "while the clouds move";
  game.Do("run 1");
  EXPECT_EQ(game.Signals("UIOpenAnalyticsEvent").at(0)["Content"].text(), "USWorld ");
  EXPECT_THAT(game.Text("USWorld/Stage/Icon/Panel"), AllOf(HasSubstr("Sunny Diner"), HasSubstr("You are here")));
  // The land lies out of view at first and is marked by a pin. After two drags of 900 pixels its
  // name is shown instead.
  EXPECT_TRUE(game.Shows("Greeting/Pin"));
  EXPECT_FALSE(game.Shows("Greeting/Name") || game.Shows("ItalyWorld/Stage/Icon/Panel"));

  game.Do("drag 540 1500 540 600 0.5");
  game.Do("drag 540 1500 540 600 0.5");
  game.Do("run 1");
  EXPECT_EQ(game.Text("Greeting/Name"), "Sakura House");
  EXPECT_FALSE(game.Shows("Greeting/Pin"));
  // A tap on a locked world names the one that has to be finished before it.
  Tap("JapanWorld");
  EXPECT_EQ(game.Text("Place/Message"), "Finish Trattoria Mare first!");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  // Drags back by 290 pixels so that the house is cut by the lower edge. The message must still
  // have its centre more than 60 pixels above it.
  game.Do("drag 540 600 540 890 0.5");
  game.Do("run 1");
  game.Do("tap ItalyWorld/Stage/Icon/Button");
  Object& message = theOneMeantBy("Place/Message", shownObjects(game.driver().host()), "shown");
  EXPECT_GT(zeph::ScreenCenterOf(*Rectangle::of(message)).y, 60) << "half of the house lies below the screen";

  CloseAll();  // as another screen would
  game.Do("run 1");
  // After being closed from outside the map has to open again, and a tap on the world he is in
  // just leads back to the restaurant.
  Open();
  Tap("USWorld");
  game.Do("run 0.5");
  EXPECT_TRUE(game.Sees("Buttons/Worlds"));
}

TEST_F(WorldMap, ShowsAnUnlockingOnceAndLeadsThereAndBack) {
  RunningGame& game = Start();
  EarnTheNextWorld();
  // The unlocking is noted as unseen until the animation has run. During it the cup is shown and
  // the close button isn't; after 3 more seconds the entry is 1 and the next opening shows no cup.
  EXPECT_EQ(Seen(), 0);
  Open();
  EXPECT_TRUE(game.Shows("USWorld/Stage/Icon/Cup"));
  EXPECT_FALSE(game.Sees("Content/Close"));
  game.Do("run 3");
  EXPECT_EQ(Seen(), 1);
  game.Tap("Content/Close");
  game.Do("run 0.5");
  Open();
  EXPECT_FALSE(game.Shows("USWorld/Stage/Icon/Cup"));
  EXPECT_THAT(game.Text("ItalyWorld/Stage/Icon/Panel"), HasSubstr("New world!"));
  Tap("ItalyWorld");
  Arrive();
  ASSERT_EQ(Where(), "ItalyWorld");

  // Seen from the second world, the first lies out of view and is dragged into it by 600 pixels.
  Open();
  game.Do("drag 540 600 540 1200 0.5");
  game.Do("run 1");
  EXPECT_EQ(game.Text("USWorld/Stage/Icon/Panel/Left/Till"), "Open");
  // Ten hours away fill the till of the world he left. Without a manager nothing more comes in,
  // hence the +0 per minute.
  game.Restart(10 * 3600);
  Arrive();
  Open();
  game.Do("drag 540 600 540 1200 0.5");
  game.Do("run 1");
  EXPECT_THAT(game.Text("USWorld/Stage/Icon/Panel/Left/Till"), HasSubstr("Full!"));
  Tap("USWorld");
  EXPECT_THAT(game.Text("GoPopup"),
              AllOf(HasSubstr("Closed"), HasSubstr("without you +0/min"), HasSubstr("No manager")));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  // Declining the journey must leave the map usable, so the same world is tapped again before he
  // goes.
  game.Tap("GoPopup/Panel/Close");
  Tap("USWorld");
  game.Tap("Body/Go");
  game.Do("run 3");
  ASSERT_EQ(Where(), "USWorld");
  EXPECT_TRUE(game.Sees("Buttons/Collect")) << "it has gone on earning";
}

// He reaches the new world without the map, so there is nothing left to announce: opening it sets
// the entry to 1 without an animation, and it can be closed after the usual second.
TEST_F(WorldMap, StopsCallingWhoHasMovedOnWithoutIt) {
  RunningGame& game = Start();
  EarnTheNextWorld();
  game.Do("console switch-world ItalyWorld");
  Arrive();
  Open();
  EXPECT_EQ(Seen(), 1);
  EXPECT_TRUE(game.Sees("Content/Close"));
}

// Unlike a visit to the new world itself, a stay in the event world doesn't use up the
// announcement: the entry stays 0 for a later look at the map.
TEST_F(WorldMap, KeepsTheUnlockingForWhoLooksFromAnEvent) {
  RunningGame& game = Start();
  EarnTheNextWorld();
  game.Do("console switch-world PRWorld");
  Arrive();
  Open();
  EXPECT_TRUE(game.Sees("Content/Close"));
  EXPECT_EQ(Seen(), 0);
  EXPECT_TRUE(game.Shows("USWorld/Stage/Icon/Button/Tick"));
  EXPECT_FALSE(game.Shows("ItalyWorld/Stage/Icon/Button/Tick")) << "he has not been there";
}

TEST_F(WorldMap, NeedsANetworkForAWorldThatIsNotOnTheDevice) {
  RunningGame& game = StartPacked();
  // The network goes off before the world is earned, so it can't be fetched ahead.
  game.Do("network off");
  EarnTheNextWorld();
  Open(4);
  Tap("ItalyWorld");
  EXPECT_EQ(game.Signals("UIClickAnalyticsEvent").back()["Content"].text(), "ItalyWorld_off");
  EXPECT_THAT(game.Text("Place/Message"), HasSubstr("internet"));
  // The refused attempt must not stand in the way of a second one once there is a network.
  game.Do("network wifi");
  Tap("ItalyWorld");
  Arrive();
  EXPECT_EQ(Where(), "ItalyWorld");
}

TEST_F(WorldMap, NeedsNoneForOneThatWasFetchedAheadOrLeft) {
  RunningGame& game = StartPacked();
  EarnTheNextWorld();
  // Two seconds with a network let the new world be fetched ahead. From then on both directions of
  // the journey have to do without one.
  game.Do("run 2");
  game.Do("network off");
  Open(4);
  Tap("ItalyWorld");
  Arrive();
  ASSERT_EQ(Where(), "ItalyWorld");
  Open();
  game.Do("drag 540 600 540 1200 0.5");
  game.Do("run 1");
  Tap("USWorld");
  game.Tap("Body/Go");
  Arrive();
  EXPECT_EQ(Where(), "USWorld");

  // The command concerns the next start, so it has to come before Restart().
  game.Do("at-start network off");
  game.Restart();
  Open();
  Tap("ItalyWorld");
  game.Tap("Body/Go");
  Arrive();
  EXPECT_EQ(Where(), "ItalyWorld") << "nor does he who started without one";
}

TEST_F(WorldMap, CanBeUsedAgainAfterAJourneyThatFailed) {
  // Breaks off the scene file in the middle, so the journey fails after it has begun. The player
  // must stay where he was, and the layer that blocks touches during the journey must be gone.
  content.write("worlds/ItalyWorld/scene.json", "{\"cut");
  RunningGame& game = Start();
  EarnTheNextWorld();
  Open(4);
  Tap("ItalyWorld");
  game.Do("run 2");
  EXPECT_THAT(game.driver().takeErrors(), Not(IsEmpty()));
  EXPECT_EQ(Where(), "USWorld");
  EXPECT_FALSE(game.Shows("Worlds/Blocker"));
}

TEST_F(WorldMap, ClosesWhenItCannotOpen) {
  // Puts an amount of zero into the screen's description. The map reports it and closes again,
  // which leaves the restaurant's own buttons within reach.
  Change("screens/world-map.json", R"("uiType")", R"("zoomOutAmount": 0, "uiType")");
  RunningGame& game = Start();
  Open();
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("zoomOutAmount is too small")));
  EXPECT_TRUE(game.Sees("Buttons/Worlds"));
}

TEST_F(WorldMap, OpensThoughALandIsMissing) {
  // Points the list of lands to a file that doesn't exist. The fault is reported, but the rest of
  // the map opens and closes as usual.
  Change("data/Universe/un.json", "lands/town.json", "lands/atlantis.json");
  RunningGame& game = Start();
  Open();
  EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr("atlantis")));
  game.Tap("Content/Close");
  game.Do("run 0.5");
  EXPECT_TRUE(game.Sees("Buttons/Worlds"));
}

TEST_F(WorldMap, CountsTheHoursOfAManagerWhoLeavesEarlyAsTheyArePaid) {
  RunningGame& game = Start();
  // The manager's 180 minutes are 3 hours, of which just under a minute passes before the player
  // leaves. Of the 5 hours away 2:59 are therefore paid, not 5:00.
  game.Do("console hire-manager 180 8");
  EarnTheNextWorld();
  Open(4);
  Tap("ItalyWorld");
  Arrive();
  game.Restart(5 * 3600);
  Arrive();
  Open();
  game.Do("drag 540 600 540 1200 0.5");
  game.Do("run 1");
  Tap("USWorld");
  // The popup on the map and the income shown on arrival must agree on the hours, though they
  // write them differently.
  EXPECT_THAT(game.Text("GoPopup"), AllOf(HasSubstr("Closed"), HasSubstr("Earned for 02h 59m")));
  game.Tap("Body/Go");
  game.Do("run 3");
  EXPECT_THAT(game.Text("OfflineIncome"), HasSubstr("Earned for 2h 59m"));
}

TEST_F(WorldMap, HasAListAsItsAlternative) {
  // Exchanges the map for the list by its name in the data; the button that opens it stays the
  // same.
  Change("data/common/vi.json", "world-map", "world-list");
  RunningGame& game = Start();
  Open();
  EXPECT_TRUE(game.Shows("ItalyWorld/Signature") && game.Shows("JapanWorld/Lock"));
  // The next world shows neither a lock nor a way to go there until it is earned.
  EXPECT_FALSE(game.Shows("ItalyWorld/Lock") || game.Shows("ItalyWorld/Go") || game.Shows("USWorld/Tick"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  EarnTheNextWorld();
  Open();
  game.Tap("ItalyWorld/Go");
  EXPECT_EQ(game.Text("Body/Question"), "MOVING TO Trattoria Mare?");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Body/Go");
  Arrive();
  ASSERT_EQ(Where(), "ItalyWorld");
  Open();
  EXPECT_TRUE(game.Shows("USWorld/Tick"));
}

// Asking for a locked world yields null and two reported faults, not an exception.
TEST_F(WorldMap, ReadsOnlyUnlockedWorldsAndLeavesTheirSavesAlone) {
  RunningGame& game = Start();
  auto& worlds = game.Get<WorldInfoLoaderAccessor>();
  EXPECT_FALSE(finish(worlds.GetWorldDatas("ItalyWorld")));
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("locked world"), HasSubstr("couldn't get downloaded")));

  EarnTheNextWorld();
  game.Do("network off");
  const universe::DataForWorld* next = finish(worlds.GetWorldDatas("ItalyWorld"));
  ASSERT_TRUE(next && next->StateData && next->EconomicData);
  // The world has never been entered, so its state is a fresh one that must not contain the recipe
  // "burger".
  EXPECT_FALSE(next->StateData->persistentRecipeData.Find("burger"));
  EXPECT_THAT(*finish(worlds.GetAllWorldDatasDict()), SizeIs(2));
  const std::filesystem::path save =
      game.Get<DataFileName>().GenerateSavePaths(game.driver().world().UserIdentifier(), "ItalyWorld").file;
  // Reading must not leave a save behind. Comparing the start of each path also covers files with
  // an ending added, such as a backup.
  for (auto& file : std::filesystem::directory_iterator(save.parent_path()))
    EXPECT_THAT(file.path().string(), Not(StartsWith(save.string())));
}

// Makes the loader drop its data after each frame, while the world is being read and again while
// it is entered. Whoever reads must hold on to what he has received, since the loader no longer
// does.
TEST_F(WorldMap, ReadsAndEntersAWorldThoughOneThatEndsForgetsItMeanwhile) {
  RunningGame& game = StartPacked();
  auto& loader = game.Get<IDataLoaderManager>().GetWorldDataLoader("ItalyWorld");
  auto forgetting = [&](int frames) {
    for (int frame = 0; frame < frames; ++frame) {
      Loop::current().frame();
      loader.OffloadData();
    }
  };
  auto reading = game.Get<WorldDataAccessor>().LoadWorldDataAsync("ItalyWorld", {});
  forgetting(20);
  const universe::DataForWorld italy = finish(std::move(reading));
  EXPECT_TRUE(italy.EconomicData && italy.VisualData && italy.MissionData && italy.StateData);
  // With the reading finished, nothing keeps the manifest loaded.
  EXPECT_FALSE(loader.ManifestLoaded());

  game.Get<universe::IUniverseManager>().SwitchWorld("ItalyWorld").forget();
  forgetting(600);
  EXPECT_EQ(Where(), "ItalyWorld");
}

// Neither task is awaited: the session is replaced while the reading is under way, and the game
// must come up in the first world again.
TEST_F(WorldMap, LetsTheSessionEndWhileItReadsAWorld) {
  RunningGame& game = StartPacked();
  game.Get<WorldDataAccessor>().LoadWorldDataAsync("ItalyWorld", {}).forget();
  game.Get<zeph::SessionReloader>().ReloadSession().forget();
  game.Do("run 5");
  EXPECT_EQ(Where(), "USWorld");
}

TEST_F(WorldMap, CarriesSavesToAndFromALinkedAccount) {
  RunningGame& game = Start();
  const std::string player = game.driver().world().UserIdentifier();
  // A function rather than a pointer, because Restart() replaces the world and its saver; a stored
  // address would dangle.
  auto saver = [&] { return &game.driver().world().DataSaver(); };
  // An unlocked world that was never entered has nothing to upload, and the upload of the others
  // must cope with that.
  game.driver().world().Data().UniverseStateData->unlockedWorlds.push_back("ItalyWorld");  // has no save
  game.Do("console add-gold 5000");
  game.Do("console add-gem 7");
  ASSERT_TRUE(finish(saver()->QueueSaveDataToServer()));
  finish(game.Get<WorldInfoLoaderAccessor>().SaveAllWorldsToRemote(player, {}));
  game.Restart();

  game.Do("run 0.5");
  // Locked before the files are deleted, as a save by the running game would bring them back. The
  // backup goes too, so that it can't stand in for the file.
  saver()->Lock();
  const std::string file = game.Get<DataFileName>().GenerateSavePaths(player, "USWorld").file;
  for (const char* ending : {"", ".bak"}) std::filesystem::remove(file + ending);
  ASSERT_TRUE(finish(game.Get<IUserDataAccess>().RemoveFields({DataFileName::UNIVERSE_KEY})));
  finish(game.Get<WorldInfoLoaderAccessor>().LoadAndSaveDataAfterFacebookConnection(player, {}));
  // Without a network at the start the balances have to come from the device. The gold shows that
  // the world's save was fetched from the account; the 57 are the 7 gems added to the 50 he had,
  // kept although the account holds no universe.
  game.Do("at-start network off");
  game.Restart();
  EXPECT_GE(game.Balance("SC"), 5000);
  EXPECT_EQ(game.Balance("HC"), 57) << "the account had no universe, so the device's stays";
}

TEST_F(WorldMap, CarriesTheSaveOfAnEventWorldToo) {
  RunningGame& game = Start();
  const std::string player = game.driver().world().UserIdentifier();
  auto worlds = [&] { return &game.Get<WorldInfoLoaderAccessor>(); };
  game.Get<universe::IUniverseManager>().SwitchWorld("PRWorld").forget();  // the console would unlock it
  game.Do("run 3");
  game.Restart();
  game.Do("run 0.5");
  // The event world is not among the unlocked ones, so carrying the saves can't go by that list
  // alone.
  ASSERT_THAT(game.Get<const PersistentUniverseStateData>().unlockedWorlds, ElementsAre("USWorld"));
  ASSERT_TRUE(finish(game.Get<IUserDataAccess>().RemoveFields({"PRWorld"})));  // as if it was played offline
  finish(worlds()->SaveAllWorldsToRemote(player, {}));
  game.Restart();
  game.Do("run 0.5");
  EXPECT_TRUE(finish(game.Get<IUserDataAccess>().ContainsField("PRWorld")));

  const std::string file = game.Get<DataFileName>().GenerateSavePaths(player, "PRWorld").file;
  // The assertion also proves that a local save existed, so the file found after loading can only
  // be the one fetched from the cloud.
  ASSERT_TRUE(std::filesystem::remove(file));
  std::filesystem::remove(file + ".bak");
  finish(worlds()->LoadOtherWorldsFromRemote({}));
  EXPECT_TRUE(std::filesystem::exists(file));

  // Fetching after an account is linked must write the file even while the saver is locked.
  game.driver().world().DataSaver().Lock();  // as while an account is entered
  std::filesystem::remove(file);
  finish(worlds()->LoadAndSaveDataAfterFacebookConnection(player, {}));
  EXPECT_TRUE(std::filesystem::exists(file));
}

}  // namespace
}  // namespace ladle::world
