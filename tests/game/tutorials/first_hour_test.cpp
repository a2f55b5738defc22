// The tutorials of the first world, from a new game. The long forms play the whole hour and take minutes: run them with
// --gtest_also_run_disabled_tests after a change to a tutorial, best in the optimised flavour.
#include <filesystem>
#include <set>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/decoration/decoration_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/framework/tutorial_manager.hpp"
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "game/tutorials/tutorial_accessor.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using namespace testing;
namespace fs = std::filesystem;

const std::string intro = "INTRO_Tutorial_USWorld";

struct Pupil : RunningGame {
  explicit Pupil(Driver::Settings settings = {}) : RunningGame(WithTutorials(std::move(settings))) {}
  static Driver::Settings WithTutorials(Driver::Settings settings) {
    settings.tutorials = Tutorials::On;
    return settings;
  }

  std::vector<std::string> Pending() {
    if (driver().world().WorldIdentifier() != "USWorld") return {};  // the last one has led him away
    return Get<TutorialContextAccessor>().GetAllUncompleteTutorialAddresses();
  }
  /// The driver's player plays until it is complete.
  void PlayThrough(const std::string& tutorial, int patience, const std::string& choices = "travel=never") {
    constexpr int stint = 5;
    for (int second = 0; second < patience && contains(Pending(), tutorial) && !Test::HasFailure(); second += stint) {
      const JsonNode played = Do("play " + toText(stint) + " " + choices);
      for (auto& deed : played["deeds"].items()) ++deeds[std::string(deed["what"].text())];
    }
    EXPECT_THAT(Pending(), Not(Contains(tutorial)));
  }
  int TapsIn(const std::string& tutorial) { return deeds[tutorial + ": follows the hand"]; }

  /// What takes time comes at once.
  void Obtain(const std::string& thing) {
    Do("console purchase-" + thing);
    Do("put-away 200");
    Do("run 0.5");
    const JsonNode state = Do("state world");
    for (auto& key : state["state"]["readyToUnlockHashedIdentifiers"]["array"].items())
      Do("console unlock " + std::string(key.text()));
  }

  std::map<std::string, int> deeds;
};

/// Keeps what a power cut would leave at every step in which a tutorial stays for a frame or more. The game is saved
/// after each, so that all its states are among them.
class PowerCuts {
 public:
  struct Cut {
    std::string tutorial, step;
    fs::path data;
    Utc time;
  };

  explicit PowerCuts(Pupil& game)
      : looking_(game.driver().host().loop().on(Phase::EndOfFrame, [this, &game] { Look(game); })) {}
  const std::vector<Cut>& All() const { return cuts_; }

 private:
  void Look(Pupil& game) {
    if (!game.driver().host().isPlaying()) return;
    const TutorialData* running = game.Get<TutorialStarter>().ActiveTutorial();
    const std::string& step = game.Get<TutorialManager>().CurrentStep();
    if (!running || !seen_.insert(running->identifier + step).second) return;
    cuts_.push_back({running->identifier, step, folder_.path() / toText(cuts_.size()), game.Get<Clock>().utc()});
    fs::copy(game.driver().settings().data, cuts_.back().data, fs::copy_options::recursive);
    fs::remove(cuts_.back().data / "driver-clock");
    game.driver().world().DataSaver().SaveDataToLocal({}).forget();
  }

  TemporaryFolder folder_;
  std::set<std::string> seen_;
  std::vector<Cut> cuts_;
  Subscription looking_;
};

/// Plays up to a tutorial's end, and then on from every so many of the power cuts.
void ExpectToGoOnAfterPowerCuts(const std::string& last, int patience, std::size_t every) {
  auto first = std::make_unique<Pupil>();
  PowerCuts cuts(*first);
  first->PlayThrough(last, patience);
  first = nullptr;
  ASSERT_GT(cuts.All().size(), 20u);
  for (std::size_t i = every - 1; i < cuts.All().size(); i += every) {
    const PowerCuts::Cut& cut = cuts.All()[i];
    SCOPED_TRACE(cut.tutorial + ", " + cut.step);
    Pupil game({.data = cut.data, .now = cut.time + std::chrono::minutes(i % 2 ? 0 : 30)});
    game.PlayThrough(cut.tutorial, 400);
  }
}

void ExpectToGoOnBetweenRandomTouches(const std::string& last, int rounds, int seconds, int seed) {
  Pupil game({.seed = std::uint64_t(seed)});
  for (int round = 0; round < rounds && contains(game.Pending(), last) && !Test::HasFailure(); ++round) {
    EXPECT_EQ(toJson(game.Do("wander 15 " + toText(seed * 1000 + round))["faults"]), "[]");
    if (game.Sees("crash/Panel/Body/Button")) game.Tap("crash/Panel/Body/Button");
    game.Do("run " + toText(seconds % 3));
    game.Do("play " + toText(seconds) + " tutorials=hasty travel=never");
  }
  game.PlayThrough(last, 600);
}

TEST(FirstHour, TheHandLeadsThroughAllTutorialsAndEachOpensItsOwn) {
  Pupil game;
  auto expectToOpen = [&](const std::string& tutorial, int taps, const std::vector<std::string>& buttons) {
    SCOPED_TRACE(tutorial);
    for (auto& button : buttons) EXPECT_FALSE(game.Shows(button)) << button;
    game.PlayThrough(tutorial, 200);
    EXPECT_EQ(game.TapsIn(tutorial), taps);
    game.Do("run 1");
    for (auto& button : buttons) EXPECT_TRUE(game.Shows(button)) << button;
  };
  EXPECT_FALSE(game.Shows("Buttons/Pantry") || game.Shows("Counters/Gems"));
  expectToOpen(intro, 3, {"Buttons/Menu"});
  expectToOpen("T_Grow", 8, {"Buttons/Pantry", "Left/Mood"});
  EXPECT_TRUE(game.Get<RecipeContextAccessor>().Get("soup").IsOnDeck());

  game.Do("console add-gold 900");
  expectToOpen("T_Goals", 1, {"Cards/M1"});

  game.Do("console add-experience 120");
  expectToOpen("T_Decorate", 4, {"Corner/Decoration"});
  EXPECT_TRUE(game.Get<DecorationAccessor>().IsDecorationUnlocked("tablesSunny"));

  game.Do("console add-gold 45000");
  game.Obtain("product-line PL3");
  game.Obtain("recipe cheeseburger");
  expectToOpen("T_Deck", 3, {});
  EXPECT_TRUE(game.Get<RecipeContextAccessor>().Get("cheeseburger").IsOnDeck());

  game.Do("console add-experience 180");
  expectToOpen("T_Boost", 1, {"Header/Tickets"});

  game.Do(R"(fire ProductUnlockedEvent {"ProductIdentifier": "dough"})");
  expectToOpen("T_Gifts", 3, {"Right/Daily", "Buttons/Shop", "Counters/Gems"});

  game.Do(R"(fire RecipeCookedEvent {"Identifier": "pizza"})");
  expectToOpen("T_Mouse", 0, {});
  EXPECT_THAT(game.Signals("EnableMouseEvent"), SizeIs(1));

  game.Do(R"(fire ProductUnlockedEvent {"ProductIdentifier": "egg"})");
  expectToOpen("T_Inspector", 1, {});
  EXPECT_THAT(game.Signals("EnableInspectorEvent"), SizeIs(1));

  EXPECT_FALSE(game.Shows("Buttons/Worlds"));
  game.Do("console skip-missions 12");
  expectToOpen("T_Map", 2, {});
}

TEST(FirstHour, ItGoesOnAfterAPowerCut) {
  ExpectToGoOnAfterPowerCuts("T_Grow", 200, 7);
}

TEST(FirstHour, ItGoesOnBetweenRandomTouches) {
  ExpectToGoOnBetweenRandomTouches("T_Grow", 10, 1, 1);
}

TEST(FirstHour, DISABLED_ThePlayerIsLedToTheSecondWorld) {
  Pupil game;
  game.PlayThrough("T_Inspector", 3600);
  EXPECT_THAT(game.Pending(), ElementsAre("T_Map"));
  game.PlayThrough("T_Map", 3600);
}

TEST(FirstHour, DISABLED_ItGoesOnAfterAPowerCutAtEveryStep) {
  ExpectToGoOnAfterPowerCuts("T_Map", 7200, 1);
}

TEST(FirstHour, DISABLED_AllOfItGoesOnBetweenRandomTouches) {
  ExpectToGoOnBetweenRandomTouches("T_Map", 700, 11, 2);
}

}  // namespace
}  // namespace ladle::world
