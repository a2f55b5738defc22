// Travelling between worlds, and what becomes of a world that cannot be opened.
#include <cstring>

#include <gmock/gmock.h>

#include "app/driver/keys.hpp"
#include "app/host/host.hpp"
#include "engine/device/device.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/sound/source.hpp"
#include "engine/world/path_walker.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/universe/world_download.hpp"
#include "game/universe/world_load_progress.hpp"
#include "game/world_core/events/world_change_events.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/interfaces/tutorial_toggle.hpp"
#include "kernel/completion.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "support/finish.hpp"
#include "support/memory.hpp"
#include "support/refused_file.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"

using namespace ladle;
using namespace ladle::universe;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Drives a running game by console commands to load, switch, unload and restart worlds, then
// checks the balances, saves, signals and screens that result. The fixture Universe writes altered
// content into its own folder, starts a game from it and closes and reopens the driver where
// content must change between two sessions. LoadProbe enters a world through that content; its
// steps are noted in this string, which shows their order, and one of them can be made to fail.
// Injection of a probe clears the string, so it tells of the latest load and not of the ones
// before.
std::string told;  // by the probe

/// Takes part in each step of its world's load, and fails in the one that its prefab names.
class LoadProbe final : public SceneInstaller, public IWorldDataFixer, public ISystemVersion, public IInitializable {
 public:
  INJECT(LoadProbe, (InitialLoaderRegistry & loaders, IWorldManager& world));
  void Install(Container& container) override {
    container.bindInstance(*this).as<IWorldDataFixer, ISystemVersion, IInitializable>().order(1000);
  }
  void FixData() override { Step("fix"); }
  void CheckVersion() override { Step("check"); }
  // Runs its extra work for any failing step that is named, not just for "initialize". With "B" or
  // "X" the flag is thus set and a save requested well before the load breaks, and the FailedLoad
  // tests can check that neither reaches the player's files.
  void Initialize() override {
    if (!failsAt_.empty()) {  // as a world does that pays a reward and saves
      world_->Data().UniverseStateData->isUserPayer = true;
      // Not awaited, so the save may still be under way when a later step throws.
      world_->DataSaver().AsyncSaveData().forget();
    }
    Step("initialize");
  }

 private:
  DESCRIBED(LoadProbe);
  // Loaders report their own letter as LoaderName, and that letter is what the expected errors
  // quote, as in "Loader Name: B".
  struct Loader final : IWorldInitialLoader {
    Loader(LoadProbe& probe, std::string name) : probe(probe), name(std::move(name)) {}
    std::string LoaderName() const override { return name; }
    void Load() override { probe.Step(name); }
    LoadProbe& probe;
    std::string name;
  };
  struct AsyncLoader final : IWorldAsyncInitialLoader {
    AsyncLoader(LoadProbe& probe, std::string name) : probe(probe), name(std::move(name)) {}
    std::string LoaderName() const override { return name; }
    Task<> Load(CancelToken token) override { return probe.Later(name, token); }
    LoadProbe& probe;
    std::string name;
  };
  // Notes the name before it may throw, so a failing step still appears in the record.
  void Step(const std::string& name) {
    told += name + " ";
    if (name == failsAt_) throw std::runtime_error("the probe fails");
  }
  // Leaves two marks, "X... " on setting out and "X " half a second later. Overlap can be read
  // from them: "X... Y... C B A X Y" means that both had begun before either ended, and that the
  // plain loaders ran in between.
  Task<> Later(std::string name, CancelToken token) {
    told += name + "... ";
    // Nothing completes this completion and the token is not handed to it, so a step such as
    // "Y..." hangs where the others throw. It stands for a loader that never answers.
    if (failsAt_ == name + "...") co_await Completion<>();
    co_await seconds(0.5, token);
    Step(name);
  }

  // Empty means that no step fails. Otherwise it is the exact name of a step, such as "fix" or
  // "B", or the name of an asynchronous loader with three dots to make it hang.
  std::string failsAt_;
  IWorldManager* world_ = nullptr;
  Loader a_{*this, "A"}, b_{*this, "B"}, c_{*this, "C"};
  AsyncLoader x_{*this, "X"}, y_{*this, "Y"};
};
FIELDS(LoadProbe, failsAt_)

void LoadProbe::Inject(InitialLoaderRegistry& loaders, IWorldManager& world) {
  // Without this a second load would append to the first, and the exact comparisons after a
  // restart would fail.
  told.clear();
  world_ = &world;
  // Added as A, B, C, while the order test expects C B A: the plain loaders run in reverse of
  // their adding.
  for (auto* loader : {&a_, &b_, &c_}) loaders.Add(*loader);
  for (auto* loader : {&x_, &y_}) loaders.Add(*loader);
}

struct Universe : testing::Test {
  // Replaces a game that is already there. The reference returned is to the object inside the
  // optional, so it holds until the next emplace.
  RunningGame& Start() {
    return running.emplace(Driver::Settings{.content = {content.path()}, .tutorials = Tutorials::Off});
  }
  // Two seconds are enough for a journey that succeeds. Arrival is not checked here, because some
  // tests switch to the world they are already in.
  void Switch(const std::string& world) {
    running->Do("console switch-world " + world);
    running->Do("run 2");
  }
  /// Leaves, and comes back to a game whose content or files have changed meanwhile.
  void RestartAfter(const std::function<void()>& change) {
    // The change happens while no session is open. The moment of closing is handed to open, so the
    // new session goes on from the time at which the old one ended.
    Utc left = running->driver().close();
    change();
    running->driver().open(left);
    running->Do("run 1");
  }
  // Starts from the document in the asset folders, not from an earlier altered copy. Changes to
  // one address therefore do not add up over several calls, and an empty map writes the plain
  // document back, which undoes a former change.
  void ChangeContent(const std::string& address, std::map<std::string, std::string> changes) {
    std::string text = toJson(*Content(assetFolders()).document(address));
    // The patterns must match the text as toJson writes it. The search goes on behind the inserted
    // text, so a replacement that contains its own pattern is not replaced again.
    for (auto& [from, to] : changes)
      for (auto at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    content.write(address, text);
  }
  SavePaths SaveOf(const std::string& world) {
    return running->Get<DataFileName>().GenerateSavePaths(running->driver().world().UserIdentifier(), world);
  }
  std::string Where() { return running->driver().world().WorldIdentifier(); }
  UniverseManager& Worlds() { return running->Get<UniverseManager>(); }
  const PersistentUniverseStateData& Shared() { return *running->driver().world().Data().UniverseStateData; }

  // Declared before the game, hence destroyed after it: the folder outlives the session that reads
  // from it.
  SecondWorld content;
  std::optional<RunningGame> running;
};

// Gems are shared by the worlds while gold belongs to one. The 7 gems on top of the starting 50
// must show as 57 in Italy, and the 5000 gold must stay behind in the first restaurant.
TEST_F(Universe, ASwitchKeepsEachWorldsOwnAndWhatTheyShare) {
  RunningGame& game = Start();
  game.Do("console add-gem 7");
  game.Do("signals");
  game.Do("console switch-world ItalyWorld");
  game.Do("console switch-world ItalyWorld");  // a second tap
  // Stops in mid-journey, when the new world is already loaded beside the old one but the player
  // has not moved yet.
  game.Do("run 0.4");
  EXPECT_TRUE(game.Shows("transition/Picture/Restaurants/ItalyWorld"));
  EXPECT_EQ(Worlds().GetLoadedWorldCount(), 2);
  ASSERT_EQ(Where(), "USWorld");
  game.Do("console add-gold 5000");  // earned on the way
  game.Do("run 2");

  std::vector<std::string> order;
  // Cuts the 14 characters of "Universe.World", so that "Universe.WorldSwitchRequested" becomes
  // "SwitchRequested". The list holds that one only once, although the switch was asked for twice.
  for (auto& signal : game.driver().takeSignals())
    if (signal.type.starts_with("Universe.World")) order.push_back(signal.type.substr(14));
  EXPECT_THAT(order, ElementsAre("ChangeStarted", "ChangeStarted", "ChangeProgressEvent", "ChangeProgressEvent",
                                 "ChangeProgressEvent", "ChangeProgressEvent", "SessionLoadedEvent", "SwitchRequested",
                                 "ActiveStateChangedEvent", "ActiveStateChangedEvent", "SessionUnloadedEvent"));
  EXPECT_FALSE(game.Shows("transition"));
  EXPECT_FALSE(game.Shows("Clouds"));
  EXPECT_EQ(Worlds().GetLoadedWorldCount(), 1);
  // Fewer than 1000 proves that the gold earned on the way was not carried along.
  EXPECT_LT(game.Balance("SC"), 1000);
  EXPECT_EQ(game.Balance("HC"), 57);

  game.Restart();
  ASSERT_EQ(Where(), "ItalyWorld");
  EXPECT_THAT(Shared().unlockedWorlds, ElementsAre("USWorld", "ItalyWorld"));
  Switch("USWorld");
  // The 200 of the start and the 5000 that were added while the other world was opening.
  EXPECT_GE(game.Balance("SC"), 5200);
  Switch("USWorld");  // where he is
  EXPECT_EQ(Where(), "USWorld");
  EXPECT_EQ(Worlds().GetLoadedWorldCount(), 1);
}

TEST_F(Universe, AWorldEarnsFromTheMomentInWhichItWasLeftThoughTheCloudIsSilent) {
  RunningGame& game = Start();
  game.Do(R"(documents {"isSilent": true})");
  Switch("ItalyWorld");
  // Taken just after arrival. Had the restaurant's log-out been stamped on the return instead, it
  // would lie about a minute later than this and the last check would fail.
  const Utc left = Loop::current().clock().utc();
  game.Do("run 60");
  Switch("USWorld");
  EXPECT_LE(game.driver().world().PreviousLoadLastLogOutTimeStamp().DateTime(), left);
}

TEST_F(Universe, WorldsStandApartEachOnItsOwnGround) {
  RunningGame& game = Start();
  game.Do("run 1");
  WorldManager& first = game.driver().world();
  UniverseManager& worlds = Worlds();
  ASSERT_TRUE(finish(worlds.LoadWorld("ItalyWorld")));
  game.Do("run 1");
  // Loaded but not entered: the driver's world is still the first, and this one is reached through
  // its session.
  WorldManager& second = *worlds.Find(worlds.SessionOf("ItalyWorld"));
  EXPECT_EQ(second.GetGlobalWorldCenter(), glm::vec3(200, 0, 0));
  EXPECT_EQ(second.WorldScene().roots().front()->position(), glm::vec3(200, 0, 0));
  auto &own = first.WorldScene().part<Ground>().grid(), &other = second.WorldScene().part<Ground>().grid();
  // Two walkable points of the first world. Moved by 200 along x they must be walkable in the
  // second, and unmoved they must not, which shows that its grid lies where its scene does.
  const glm::vec3 hall = own.nearestGround({0, 0, 1}), table = own.nearestGround({0, 0, 0});
  EXPECT_TRUE(other.isGround(hall + glm::vec3(200, 0, 0)) && other.isGround(table + glm::vec3(200, 0, 0)));
  EXPECT_FALSE(other.isGround(hall));
  for (auto& one : touchables(game.driver().host()))
    EXPECT_NE(&one.object->scene(), &second.WorldScene()) << "a world that he is not in cannot be touched";

  // Counts currency signals on the second world's own bus. Gold added in the first world must not
  // be heard there.
  int heard = 0;
  auto listening = second.World().signals().observe(
      [&](const AnySignal& signal) { heard += signal.name().ends_with("CurrencyChangedEvent"); });
  game.Do("console add-gold 50");
  EXPECT_EQ(heard, 0);
  listening.end();

  // Unloading the active world leaves none to stand in; "Universe" then takes its place and the
  // NoWorld screen shows until another is made active.
  finish(worlds.UnloadWorld("USWorld"));
  EXPECT_EQ(worlds.GetActiveWorld().worldIdentifier, "Universe");
  EXPECT_TRUE(game.Shows("NoWorld"));
  ASSERT_TRUE(finish(worlds.LoadWorld("USWorld")));
  worlds.SetActiveWorld("USWorld");
  EXPECT_FALSE(game.Shows("NoWorld"));
  EXPECT_EQ(game.driver().world().WorldIndex(), 0) << "the place that came free";
  // The 200 of the start and the 50 added above, read back from the save.
  EXPECT_GE(game.Balance("SC"), 250) << "it was saved before it went";
  // Goes up with each load and does not fall on unloading: the world was loaded at the start and
  // once more here, though one copy is open.
  EXPECT_EQ(worlds.GetWorldCount("USWorld"), 2);
}

TEST_F(Universe, TheStepsOfALoadHaveTheirOrder) {
  content.SetScene(R"({"LoadProbe": {}})");
  Start();
  Switch("ItalyWorld");
  EXPECT_EQ(told, "fix initialize X... Y... C B A X Y ");

  // One number turns from 40 to 41, so the content differs from that of the last session. The
  // check, absent from the first load, then runs between fix and initialize.
  RestartAfter([&] { ChangeContent("data/USWorld/ec.json", {{"[0,40,", "[0,41,"}}); });
  EXPECT_EQ(told, "fix check initialize X... Y... C B A X Y ") << "with new content";
}

// A step in the form that LoadProbe understands, and a part of the one error that its failure must
// leave.
struct Failure {
  const char *step, *report;
};
struct FailedLoad : Universe, testing::WithParamInterface<Failure> {
  // FailAt("B") writes {"LoadProbe": {"failsAt": "B"}}. An empty step keeps the probe in the scene
  // but lets its load succeed.
  void FailAt(const std::string& step) { content.SetScene(R"({"LoadProbe": {"failsAt": ")" + step + "\"}}"); }
};
// Errors thrown in fix or initialize carry code 129, those of the loaders 127 with the loader's
// name. The last argument names each case by its step up to the first dot, since test names may
// not contain dots: "Y..." becomes "Y".
INSTANTIATE_TEST_SUITE_P(Universe, FailedLoad,
                         testing::Values(Failure{"fix", "[129]"}, Failure{"initialize", "[129]"},
                                         Failure{"B",
                                                 "[127] Initial Loaders failed to load: ItalyWorld. Loader Name: B"},
                                         Failure{"X", "Loader Name: X"}, Failure{"Y...", "Loader Name: Y"}),
                         [](auto& info) { return std::string(info.param.step, std::strcspn(info.param.step, ".")); });

TEST_P(FailedLoad, LeavesThePlayerWhereHeIsAndHisSavesAsTheyWere) {
  FailAt(GetParam().step);
  RunningGame& game = Start();
  game.Do("console switch-world ItalyWorld");
  game.Do("run 0.4");
  game.Do("sleep 100");  // which notes the moment, also for what is opening
  game.Do("run 2");
  // A hanging loader throws nothing, so the journey ends only when the game gives up waiting; two
  // seconds are too short for that.
  if (std::string(GetParam().step).ends_with("...")) game.Do("run 60");
  EXPECT_THAT(game.driver().takeErrors(), ElementsAre(HasSubstr(GetParam().report)));
  EXPECT_EQ(Where(), "USWorld");
  EXPECT_EQ(Worlds().GetLoadedWorldCount(), 1);
  EXPECT_THAT(game.Signals("WorldSwitchRequested"), testing::IsEmpty());
  EXPECT_FALSE(game.Shows("transition") || game.Shows("Clouds"));
  // The probe asked for a save in Initialize, yet a world that did not open may leave no file.
  EXPECT_FALSE(std::filesystem::exists(SaveOf("ItalyWorld").file));

  game.Do("console add-gold 5000");
  game.Restart();
  EXPECT_EQ(Where(), "USWorld");
  EXPECT_GE(game.Balance("SC"), 5200) << "his world saves again";
  // The probe set this flag in the universe's data during the failed load. After a restart it must
  // be gone.
  EXPECT_FALSE(Shared().isUserPayer);
}

// Here the world opened well once and holds 5000 gold before its load begins to fail, so there is
// a save that could be harmed.
TEST_P(FailedLoad, LeadsToAnotherRestaurantAtAStartAndTakesNothing) {
  RunningGame& game = Start();
  Switch("ItalyWorld");
  game.Do("console add-gold 5000");
  RestartAfter([&] { FailAt(GetParam().step); });
  EXPECT_EQ(Where(), "USWorld");
  EXPECT_THAT(game.Text("Message"), HasSubstr("Nothing is lost"));
  game.Tap("Body/Button");

  // The world could open again now, but the game starts in the restaurant to which the failure
  // led.
  RestartAfter([&] { FailAt(""); });
  EXPECT_EQ(Where(), "USWorld");
  EXPECT_FALSE(Shared().isUserPayer);
  Switch("ItalyWorld");
  EXPECT_GE(game.Balance("SC"), 5200);
}

TEST_F(Universe, WhoPutsTheGameAwayWhileHisRestaurantOpensIsPaidForThatTime) {
  content.SetScene(R"({"LoadProbe": {}})");
  RunningGame& game = running.emplace(Driver::Settings{.content = {content.path()}, .build = BuildType::TestRelease});
  Switch("ItalyWorld");
  const double before = game.Balance("SC").ToFloat();
  // Emptied so that the first entry marks the beginning of the next load.
  told.clear();
  game.driver().settings().watchesStart = true;
  game.Restart();
  // Steps by tenths of a second until the probe has noted something, so the game is put away
  // inside the load. The bound of 100 steps ends the loop after ten seconds if no load begins.
  for (int tenths = 0; tenths < 100 && told.empty(); ++tenths) game.Do("run 0.1");
  game.Do("put-away 36000");
  game.Do("run 5");
  EXPECT_GT(game.Balance("SC").ToFloat(), before + 1000);
}

// Compares every case with one plain absence of 3600 seconds. Two absences of 1800, one before the
// start and one during it, must earn the same; a part lost or paid twice would miss by about half,
// far beyond the tenth allowed.
TEST_F(Universe, EachAbsenceIsPaidOnceAlsoIfItBeginsJustBeforeTheRestaurantOpens) {
  RunningGame& game = running.emplace(Driver::Settings{.build = BuildType::TestRelease});
  Host* host = nullptr;
  // The host is fetched again after each restart, since the loops below step it directly.
  auto startAfter = [&](int seconds) {
    game.Restart(seconds);
    host = &game.driver().host();
  };
  // Returns what came in since its previous call, after three more seconds of play. The balance is
  // kept inside the lambda, so the calls depend on their order, and the first one only sets the
  // starting point.
  auto earned = [&, last = zeph::BigNum()]() mutable {
    game.Do("run 3");
    const zeph::BigNum before = std::exchange(last, game.Balance("SC"));
    return (last - before).ToFloat();
  };
  earned();
  startAfter(3600);
  const double expected = earned();
  game.driver().settings().watchesStart = true;
  startAfter(0);
  int frames = 0;
  // Counts the frames of an undisturbed start, the measure for stopping just short of the opening
  // below.
  for (; !host->activeWorld(); ++frames) host->frame();
  earned();
  for (const std::string way : {"sleep", "put-away"}) {
    for (int last : {1, 2}) {
      startAfter(1800);
      // Steps all but the last one or two frames: of 10 frames with last = 2 it runs 8, and the
      // absence begins two frames before the world opens.
      for (int frame = last; frame < frames; ++frame) host->frame();
      game.Do(way + " 1800");
      EXPECT_NEAR(earned(), expected, expected / 10) << way << ' ' << last << " frames before it opens";
    }
  }
}

TEST_F(Universe, AnAbsenceThatBeginsInAJourneyIsPaidOnceAlsoIfALoginOutlastsBoth) {
  // Offers that are tried out come between a restaurant's save and its scene.
  ChangeContent("data/Universe/un.json", {{R"("shopOfferDatas":[])", R"("shopOfferDatas":[
      {"triggerIdentifier": "Weekend", "offerIdentifier": "Weekend"}])"}});
  RunningGame& game = Start();
  double expected = 0;
  // Moves the beginning of the absence through the first eight frames of the journey. The run with
  // 0 frames sets the amount that the others must match.
  for (int frames = 0; frames < 8; ++frames) {
    const zeph::BigNum before = game.Balance("SC");
    Switch("ItalyWorld");
    {
      // Counts as an errand of the reloader for as long as this block lasts, in place of a login
      // that is still running. It ends after the journey and the absence, and only then do the
      // last three seconds run.
      UnderWay::Mark login(game.Get<zeph::SessionReloader>().Errands());
      game.Do("console switch-world USWorld");
      for (int frame = 0; frame < frames; ++frame) game.driver().host().frame();
      game.Do("sleep 3600");
      game.Do("run 3");
    }
    game.Do("run 3");
    ASSERT_EQ(Where(), "USWorld");
    const double earned = (game.Balance("SC") - before).ToFloat();
    if (frames == 0) expected = earned;
    EXPECT_NEAR(earned, expected, expected / 10) << frames << " frames after he set out";
  }
}

TEST_F(Universe, WithoutARestaurantThatOpensAStartEndsInADialogAndKeepsAll) {
  RunningGame& game = Start();
  Switch("ItalyWorld");
  game.Do("console add-gold 5000");
  // The misspelt name is in the common content that both worlds use, so there is no other
  // restaurant to fall back on.
  RestartAfter([&] { ChangeContent("data/common/vi.json", {{"earning-truck", "earning-trck"}}); });
  EXPECT_EQ(game.Text("Body/Code"), "[Error Code 127]");
  EXPECT_THAT(game.driver().takeErrors(), testing::Contains(HasSubstr("There is no truck")));
  EXPECT_FALSE(game.driver().host().isPlaying());
  // Writes the document back unchanged. The failed start must not have altered which world was the
  // latest.
  RestartAfter([&] { ChangeContent("data/common/vi.json", {}); });
  EXPECT_EQ(Where(), "ItalyWorld");
  EXPECT_GE(game.Balance("SC"), 5200);
}

TEST_F(Universe, ASaveThatCannotBeReadKeepsNobodyFromHisOtherRestaurants) {
  RunningGame& game = Start();
  Switch("ItalyWorld");
  game.Do("console add-gold 5000");
  const SavePaths save = SaveOf("ItalyWorld");
  std::optional<RefusedFile> refused[2];
  // Both the save and its backup are refused; with the backup readable the world might still open.
  RestartAfter([&] { refused[0].emplace(save.file), refused[1].emplace(save.backup()); });
  EXPECT_EQ(Where(), "USWorld");
  // Plays on in the other restaurant while the files are still refused, so that anything written
  // to them meanwhile would show in the balance at the end.
  game.Do("run 30");
  for (auto& file : refused) file.reset();
  game.driver().takeErrors();
  game.Tap("Body/Button");
  Switch("ItalyWorld");
  EXPECT_GE(game.Balance("SC"), 5200);
}

TEST_F(Universe, AJourneyThatFailsLateLeavesTheRestaurantItsGems) {
  RunningGame& game = Start();
  const long before = std::stol(game.Text("Top/Counters/Gems/Value"));
  // A reward of 5 gems that waits in the shared data. If the broken journey paid it, the sums
  // below would be 805 above the start and not 800.
  game.driver().world().Data().UniverseStateData->pendingRewards.Add({{7, {CurrencyValue("HC", 5)}}});
  game.Do("console switch-world ItalyWorld");
  game.Do("run 0.5");
  game.Do("console add-gem 300");
  // Takes away the world that is being travelled to, half a second into the switch. The gems added
  // before and after it must both count.
  game.Do("console unload-world ItalyWorld");
  game.Do("run 5");
  game.Do("console add-gem 500");
  game.Do("run 3");
  EXPECT_EQ(Where(), "USWorld");
  // The counter on the screen and the balance in the data are checked apart, since a counter left
  // on the other world's data would stand still.
  EXPECT_EQ(game.Text("Top/Counters/Gems/Value"), std::to_string(before + 800));
  EXPECT_EQ(game.Balance("HC"), before + 800);
  EXPECT_EQ(Shared().pendingRewards.size(), 1u) << "it is still to be paid";
}

TEST_F(Universe, LeavingOrReloadingAtAnyMomentOfASwitchLosesNothing) {
  content.SetScene(R"({"LoadProbe": {}})");
  RunningGame& game = Start();
  game.Do("console add-gem 100");
  // The moments lie from the first frames of a switch to shortly before or after its end. Each
  // round travels to whichever world the last restart did not end in, and the gems must stay at 50
  // + 100.
  for (const char* seconds : {"0.02", "0.08", "0.2", "0.9", "0.96"}) {
    game.Do("console switch-world " + std::string(Where() == "USWorld" ? "ItalyWorld" : "USWorld"));
    game.Do("run " + std::string(seconds));
    game.Restart();
    EXPECT_EQ(game.Balance("HC"), 150);
  }
}

// The universe lists a MoonWorld in place of JapanWorld, but the folder has no files for it.
TEST(AWorldWithoutContent, IsNotEntered) {
  TemporaryFolder content;
  content.write("data/Universe/un.json",
                replaceAll(SecondWorld::Own("data/Universe/un.json"), "JapanWorld", "MoonWorld"));
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
  // Belongs to the first session. It is changed up to the restart below and not used after it.
  auto& state = *game.driver().world().Data().UniverseStateData;
  game.Get<world::WorldUnlockAccessor>().SwitchToWorld("MoonWorld").forget();
  game.Do("run 1");
  EXPECT_THAT(game.Text("Message"), HasSubstr("still being built"));
  game.Tap("Body/Button");
  EXPECT_EQ(game.driver().world().WorldIdentifier(), "USWorld");
  EXPECT_THAT(state.unlockedWorlds, ElementsAre("USWorld"));
  Object* music = game.driver().world().WorldScene().roots().at(0)->find("Audio/Music");
  // The refused journey must not have left the restaurant silent.
  EXPECT_TRUE(music && music->getBelow<zeph::ZephAudioSource>()->AudioSource().isHeard());

  state.latestWorld = "MoonWorld";  // listed, and played with a later version on another device
  state.unlockedWorlds.push_back("MoonWorld");
  game.Restart();
  game.Do("run 2");
  EXPECT_EQ(game.driver().world().WorldIdentifier(), "USWorld");
  EXPECT_FALSE(game.Shows("loading") || game.Shows("transition"));
}

TEST_F(Universe, NewContentWorksInTheFirstSessionThatHasIt) {
  RunningGame& game = Start();
  game.Do("console add-gold 1000");
  game.Do("run 1");
  RestartAfter([&] {
    for (std::string unit : {"ec", "in", "vi"}) {
      // The quotation marks belong to the pattern, so "PL2" does not also match the beginning of a
      // longer name. The three units are changed alike, because they refer to one another's names.
      ChangeContent("data/USWorld/" + unit + ".json", {{"\"PL2\"", "\"orchard\""}, {"\"STAR\"", "\"STARS\""}});
    }
  });
  game.Do("console purchase-product-line orchard");
  EXPECT_TRUE(game.Get<world::ProductLineContextAccessor>().Get("orchard").IsUnlocked());
  // The renamed currency is unknown to the old save and starts at nothing.
  EXPECT_EQ(game.Balance("STARS"), 0);
}

// At the restart PL2 and PL3 have been bought under their old names. The first must be owned as
// orchard, and the second must become ready as farm once its time has run.
TEST_F(Universe, LinesThatAreRenamedStayOwnedOrOnTheirWay) {
  RunningGame& game = Start();
  for (auto* operation : {"add-gold 100000", "purchase-product-line PL2", "purchase-product-line PL3"})
    game.Do(std::string("console ") + operation);
  RestartAfter([&] {
    for (std::string unit : {"ec", "in", "vi"})
      ChangeContent("data/USWorld/" + unit + ".json", {{"\"PL2\"", "\"orchard\""}, {"\"PL3\"", "\"farm\""}});
  });
  game.Do("run 31");
  EXPECT_TRUE(game.Get<world::ProductLineContextAccessor>().Get("orchard").IsUnlocked());
  EXPECT_TRUE(game.driver().world().Data().StateData->readyToUnlockHashedIdentifiers.Contains("farm@0"));
}

TEST_F(Universe, AnUnreadableTimerIsLeftOutAlone) {
  RunningGame& game = Start();
  for (auto* timer : {"first@9 600", "second@9 600"}) game.Do(std::string("console start-timer ") + timer);
  // Spoils the first entry alone, in memory; the restart then saves it and reads it back.
  game.driver().world().Data().StateData->persistentUnlockTimeData.at(0).completionTime.savedString = "soon";
  game.Restart();
  EXPECT_THAT(toJson(game.Do("console timers")),
              testing::AllOf(HasSubstr("second@9"), testing::Not(HasSubstr("first@9"))));
  game.Do("run 1");
}

TEST_F(Universe, ALongPauseBeginsTheGameAnewFromTheMomentHeLeft) {
  RunningGame& game = Start();
  game.Do("run 1");
  // Returns the moment just before the pause. The cast needs the virtual clock of the test's loop,
  // whose sleep moves time on without waiting.
  auto pause = [&](std::chrono::seconds time) {
    Host& host = game.driver().host();
    auto& clock = static_cast<VirtualClock&>(host.loop().clock());
    const TimeStamp left = clock.steadyUtc();
    host.pause(true);
    clock.sleep(time);
    host.pause(false);
    game.Do("run 3");
    return left;
  };
  using namespace std::chrono_literals;
  // One second under the limit: the session goes on, and its next save is stamped after the pause,
  // not before it.
  const TimeStamp first = pause(5min - 1s);
  EXPECT_THAT(game.Signals("SessionReloadStarted"), testing::IsEmpty());
  game.driver().world().DataSaver().AsyncSaveData().forget();
  EXPECT_GT(game.driver().world().Data().StateData->stateTimeStamp.DateTime(), first.DateTime() + 4min);

  // Five minutes exactly are enough for a reload, and the new session counts the absence from the
  // very moment at which the pause began.
  const TimeStamp left = pause(5min);
  EXPECT_EQ(game.Signals("SessionReloadStarted").size(), 1u);
  EXPECT_EQ(game.driver().world().PreviousLoadLastLogOutTimeStamp(), left);
}

TEST_F(Universe, TheOverlayTellsOfTheDownloadAndOfMobileData) {
  RunningGame& game = Start();
  auto& signals = game.Get<SignalBus>();
  // 25,400,000 bytes are 24.2 MB of 1,048,576 bytes, and 0.625 of them 15.1 MB. Fractions are not
  // shown, so the overlay says 15 MB of 24 MB and 62%.
  signals.fire(WorldChangeStarted{
      {.downloadedBytes = 1'000'000, .downloadedBundles = 1, .totalBytes = 25'400'000, .totalBundles = 3}});
  signals.fire(WorldChangeProgressEvent{0.625f});
  game.Do("run 0.5");
  EXPECT_THAT(game.Text("transition"),
              testing::AllOf(HasSubstr("Downloading"), HasSubstr("62%"), HasSubstr("15 MB of 24 MB")));
  EXPECT_FALSE(game.Shows("Notice"));
  game.Get<Device>().setReachability(Reachability::Mobile);
  game.Do("run 0.1");
  EXPECT_TRUE(game.Shows("Notice"));
  signals.fire(WorldChangeProgressEvent{1, WorldTransitionState::Scene});
  // A lower value that arrives late, after the download has reached 1.
  signals.fire(WorldChangeProgressEvent{0.3f});
  game.Do("run 0.1");
  EXPECT_FALSE(game.Shows("Notice"));
  EXPECT_THAT(game.Text("transition"), HasSubstr("100%")) << "it never falls";

  // All bundles are there already, so progress 1 in the Scene state opens the second part at 0%
  // and does not stand for a finished download.
  signals.fire(WorldChangeStarted{{.downloadedBundles = 1, .totalBundles = 1}});
  for (auto [progress, state, text] :
       {std::tuple(1.f, WorldTransitionState::Scene, " 0%"), std::tuple(0.3f, WorldTransitionState::Ignored, "30%"),
        std::tuple(0.7f, WorldTransitionState::Ignored, "70%")}) {
    signals.fire(WorldChangeProgressEvent{progress, state});
    game.Do("run 0.1");
    // The space put in front lets " 0%" match a text that begins with 0%, and keeps it from
    // matching the end of 100%.
    EXPECT_THAT(" " + game.Text("transition"), HasSubstr(text)) << "nothing had to be downloaded";
  }
}

/// Its downloads fail so often before one succeeds.
struct FlakyBundles final : IWorldBundlesManager {
  // The outcome is settled when the tracker is made, not when it is asked. With failures = 2 the
  // first and second call fail and the third succeeds.
  zeph::SharedTracker<> EnsureBundlesOfWorld(const std::string&, zeph::DownloadCallback) override {
    auto sampling = zeph::AssetProgressTracker<>::Finished();
    sampling.success = [succeeds = ++tries > failures] { return succeeds; };
    return makeOwned<zeph::AssetProgressTracker<>>(sampling);
  }
  bool WorldIsOnlyDownloaded(const std::string&) override { return false; }
  bool WorldIsFullyLoaded(const std::string&) override { return false; }
  int failures = 0, tries = 0;
};

TEST_F(Universe, ADownloadIsTriedThreeTimesUnlessThePlayerWaitsForHisStart) {
  RunningGame& game = Start();
  FlakyBundles bundles;
  // A child of the game's container that replaces the bundles manager alone. The bundles are
  // declared before it and so outlive it.
  Container own(&game.driver().container());
  own.bindInstance<IWorldBundlesManager>(bundles);
  // Resets the counters for each case. A null loading screen stands for a journey during play, a
  // real one for a player who waits for his start.
  auto bring = [&](int failures, ILoadingUISystem* loadingScreen) {
    bundles.failures = failures;
    bundles.tries = 0;
    WorldLoadProgress progress("USWorld", own.signals(), loadingScreen);
    finish(own.make<WorldDownload>()->Bring("USWorld", progress, {}));
  };
  bring(2, nullptr);
  // The last announcement comes after the second failure and before the third try, hence 2/3.
  EXPECT_EQ(game.Signals("WorldChangeStarted").back()["UserInformation"].text(),
            "Failed to download. Trying again. 2/3");
  EXPECT_THROW(bring(3, nullptr), WorldUnavailable);
  EXPECT_EQ(bundles.tries, 3);
  // With a loading screen a single failure is final.
  EXPECT_THROW(bring(1, &own.get<ILoadingUISystem>()), WorldUnavailable);
  EXPECT_EQ(bundles.tries, 1);
}

TEST_F(Universe, ADeveloperChoosesWhichTutorialsArePlayed) {
  RunningGame game({.tutorials = Tutorials::On});
  auto& preferences = game.Get<Preferences>();
  preferences.set("AUTOCOMPLETE_T_Upgrade", 1);
  Task<> choosing = game.Get<ITutorialToggle>().Begin("USWorld", {"T_Intro", "T_Upgrade"});
  game.Do("run 1");
  game.Tap("T_Upgrade/Played");
  EXPECT_EQ(preferences.integer("AUTOCOMPLETE_T_Intro", -1) + preferences.integer("AUTOCOMPLETE_T_Upgrade"), 0);
  game.Tap("Body/None");
  // None marks both tutorials for automatic completion, 1 + 1, so neither will be played.
  EXPECT_EQ(preferences.integer("AUTOCOMPLETE_T_Intro") + preferences.integer("AUTOCOMPLETE_T_Upgrade"), 2);
  // The choice is written at each tap, but whoever waits for it goes on only after Continue.
  EXPECT_FALSE(choosing.isDone());
  game.Tap("Body/Continue");
  EXPECT_TRUE(choosing.isDone());
}

TEST_F(Universe, TheDriverPassesTheChoiceOfTutorialsAtTheStartAndOnASwitch) {
  const std::string economy = SecondWorld::Own("data/USWorld/ec.json");
  JsonNode withTutorial = JsonNode::parse(economy);
  // Adds a tutorial only if the list is empty, so there is one to choose in either case.
  if (JsonNode& listed = *withTutorial.find("tutorials")->find("tutorialAddresses"); listed.items().empty())
    listed.add("T_Intro");
  for (std::string world : {"USWorld", "ItalyWorld"}) content.write("data/" + world + "/ec.json", toJson(withTutorial));
  RunningGame& game = running.emplace(Driver::Settings{.content = {content.path()}, .tutorials = Tutorials::On});
  ASSERT_TRUE(game.driver().host().isPlaying());
  Switch("ItalyWorld");
  EXPECT_EQ(Where(), "ItalyWorld");
  game.driver().takeErrors();  // whether the tutorials can be played is not asked here
}

TEST_F(Universe, FiftySwitchesLeaveNothingBehind) {
  RunningGame& game = Start();
  auto thereAndBack = [&] {
    for (const char* world : {"ItalyWorld", "USWorld"}) finish(Worlds().SwitchWorld(world));
  };
  auto rest = [&] {
    // Lets the last switch settle and empties the recorded signals and sounds, which would
    // otherwise count as growth.
    game.Do("run 2");
    game.driver().takeSignals();
    game.driver().takeSounds();
    return std::pair(toJson(game.Do("assets")), bytesInUse());
  };
  fillTheLogsPool(game.Get<zeph::IZephLogger>());
  // Thirty switches that are not measured. Pools and caches grow during these; the 25 round trips
  // after the first measurement make the fifty of the name.
  for (int i = 0; i < 15; ++i) thereAndBack();  // until all else that is kept for later use has filled
  const auto [assets, bytes] = rest();
  for (int i = 0; i < 25; ++i) thereAndBack();
  const auto [assetsAfter, bytesAfter] = rest();
  EXPECT_EQ(assetsAfter, assets);
  EXPECT_EQ(game.driver().host().stage().scenes().size(), 3u);
  RecordProperty("grown", int(bytesAfter - bytes));
  // Bytes may differ a little between two equal states, so they get a tolerance, while the list of
  // assets must be the same.
  EXPECT_LT(bytesAfter, bytes + memoryNoise);
}

}  // namespace
