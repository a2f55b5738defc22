// The tutorials of the first world, from a new game. The long forms take minutes: run them with
// --gtest_also_run_disabled_tests after a change to a tutorial, best in the optimised flavour.
#include <filesystem>
#include <set>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/device/preferences.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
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

/// The short way through the hour.
struct Lesson {
  // Also the address by which Pending() and the console know the tutorial.
  std::string tutorial;
  std::vector<std::string> cause;  // operations of the console
  // How often the player follows the hand in it, as TapsIn() counts.
  int taps;
  // Buttons that are hidden before the lesson and shown after it.
  std::vector<std::string> opens;
};
// The order is the order of play, and tests rely on the places: 8 is T_Inspector and 9 is T_Map,
// after which the player is in the next world.
const std::vector<Lesson> lessons{
    {"INTRO_Tutorial_USWorld", {}, 3, {"Buttons/Menu"}},
    {"T_Grow", {}, 8, {"Buttons/Pantry", "Left/Mood"}},
    {"T_Goals", {"add-gold 900", "purchase-product lettuce", "purchase-recipe salad"}, 1, {"Cards/M1"}},
    {"T_Decorate", {"add-experience 120"}, 4, {"Corner/Decoration"}},
    {"T_Deck", {"add-gold 45000", "purchase-product-line PL3", "purchase-recipe cheeseburger"}, 3, {}},
    {"T_Boost", {"add-experience 180"}, 1, {"Header/Tickets"}},
    {"T_Gifts",
     {"add-gold 200000", "purchase-product dough"},
     3,
     {"Right/Daily", "Buttons/Shop", "Top/Counters/Coins/Plus"}},
    {"T_Mouse", {"add-gold 500000", "purchase-recipe pizza"}, 0, {}},
    {"T_Inspector", {"add-gold 5000000", "purchase-product egg"}, 1, {}},
    {"T_Map", {"skip-missions 12"}, 2, {"Buttons/Worlds"}},
};

struct Pupil : RunningGame {
  explicit Pupil(Driver::Settings settings = {}, Tutorials tutorials = Tutorials::On)
      : RunningGame(With(tutorials, std::move(settings))) {}
  // Static, because it runs for the base class before there is a Pupil. Its tutorials argument
  // replaces what the settings say.
  static Driver::Settings With(Tutorials tutorials, Driver::Settings settings) {
    settings.tutorials = tutorials;
    return settings;
  }

  std::vector<std::string> Pending() {
    // In another world the list would name that world's tutorials. Empty counts as done here,
    // which is how T_Map ends.
    if (driver().world().WorldIdentifier() != "USWorld") return {};  // the last one has led him away
    return Get<TutorialContextAccessor>().GetAllUncompleteTutorialAddresses();
  }
  /// The driver's player plays until it is complete.
  void PlayThrough(const std::string& tutorial, int patience, const std::string& choices = "travel=never") {
    constexpr int stint = 5;
    // Plays in stints of five seconds and looks after each whether the tutorial is done, so a
    // patience of 200 means 40 stints at most. A failure ends it early too, so that a broken game
    // does not use up the whole time.
    for (int second = 0; second < patience && contains(Pending(), tutorial) && !Test::HasFailure(); second += stint) {
      const JsonNode played = Do("play " + toText(stint) + " " + choices);
      for (auto& deed : played["deeds"].items()) ++deeds[std::string(deed["what"].text())];
    }
    EXPECT_THAT(Pending(), Not(Contains(tutorial)));
  }
  // Counts over the whole life of the Pupil, restarts included. A tutorial in which the hand was
  // not followed gives 0.
  int TapsIn(const std::string& tutorial) { return deeds[tutorial + ": follows the hand"]; }

  /// What takes time comes at once, and all is saved.
  void Cause(const Lesson& lesson) {
    for (const std::string& operation : lesson.cause) {
      Do("console " + operation);
      Do("put-away 200");
      Do("run 0.3");
      const JsonNode state = Do("state world");
      // Unlocks by console what the operation has made ready, so that the next operation finds it
      // open. The list is read after the short run above, which gives the game time to fill it.
      for (auto& key : state["state"]["readyToUnlockHashedIdentifiers"]["array"].items())
        Do("console unlock " + std::string(key.text()));
    }
    if (lesson.cause.empty()) return;
    Do("put-away 0");
    Do("run 0.3");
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

  // Looks at the end of a frame, when the step that the frame has reached stands.
  explicit PowerCuts(Pupil& game)
      : looking_(game.driver().host().loop().on(Phase::EndOfFrame, [this, &game] { Look(game); })) {}
  const std::vector<Cut>& All() const { return cuts_; }

 private:
  void Look(Pupil& game) {
    // Between two worlds there is no tutorial manager to ask.
    if (!game.driver().host().isPlaying()) return;
    const TutorialData* running = game.Get<TutorialStarter>().ActiveTutorial();
    const std::string& step = game.Get<TutorialManager>().CurrentStep();
    // The insertion fails for a step that was seen before, so a step that stays for many frames,
    // or comes back, is copied once.
    if (!running || !seen_.insert(running->identifier + step).second) return;
    cuts_.push_back({running->identifier, step, folder_.path() / toText(cuts_.size()), game.Get<Clock>().utc()});
    // Copies before saving. The copy therefore holds what was on the disk when the step began,
    // which is an earlier state than the running one, as after a real power cut.
    fs::copy(game.driver().settings().data, cuts_.back().data, fs::copy_options::recursive);
    // The game that starts from the copy gets its time from the Cut instead.
    fs::remove(cuts_.back().data / "driver-clock");
    game.driver().world().DataSaver().SaveDataToLocal({}).forget();
  }

  TemporaryFolder folder_;
  std::set<std::string> seen_;
  std::vector<Cut> cuts_;
  // Declared last, so that it is set up after the members that Look() uses and stops listening
  // before they go.
  Subscription looking_;
};

/// Plays a lesson, and then on from every so many of the power cuts in it.
void ExpectToGoOnAfterPowerCuts(std::size_t number, std::size_t every) {
  const std::string& tutorial = lessons[number].tutorial;
  auto first = std::make_unique<Pupil>();
  // Plays the lessons before it without copies, as the cuts are to lie in the one that is tested.
  for (std::size_t before = 0; before < number; ++before) {
    first->Cause(lessons[before]);
    first->PlayThrough(lessons[before].tutorial, 200);
  }
  first->Cause(lessons[number]);
  PowerCuts cuts(*first);
  first->PlayThrough(tutorial, 200);
  first = nullptr;
  // Fails if there are too few cuts, or the loop below could pass without having replayed one.
  ASSERT_GT(cuts.All().size(), every);
  // With every = 5 it takes the cuts 4, 9, 14 and so on, with 1 all of them. An even index starts
  // half an hour after the cut, an odd one at the very moment, so that both a short and a long
  // absence occur.
  for (std::size_t i = every - 1; i < cuts.All().size(); i += every) {
    const PowerCuts::Cut& cut = cuts.All()[i];
    SCOPED_TRACE(cut.tutorial + ", " + cut.step);
    Pupil game({.data = cut.data, .now = cut.time + std::chrono::minutes(i % 2 ? 0 : 30)});
    game.PlayThrough(tutorial, 400);
  }
}

void ExpectToGoOnBetweenRandomTouches(const std::string& last, int rounds, int seconds, int seed) {
  Pupil game({.seed = std::uint64_t(seed)});
  for (int round = 0; round < rounds && contains(game.Pending(), last) && !Test::HasFailure(); ++round) {
    // Every round touches differently but repeatably: seed 1 in round 3 wanders with 1003. With
    // fewer than 1000 rounds two seeds do not share a number.
    EXPECT_EQ(toJson(game.Do("wander 15 " + toText(seed * 1000 + round))["faults"]), "[]");
    game.Do("run 1");  // for the dialog after an error that the wanderer has raised
    while (game.Sees("crash/Panel/Body/Button")) game.Tap("crash/Panel/Body/Button");
    game.Do("run " + toText(seconds % 3));
    game.Do("play " + toText(seconds) + " tutorials=hasty travel=never");
  }
  // At the end he plays undisturbed. Whatever the touches have done, the tutorial must still be
  // possible to finish.
  game.PlayThrough(last, 600);
}

TEST(FirstHour, TheHandLeadsThroughAllTutorialsAndEachOpensItsOwn) {
  Pupil game;
  for (const Lesson& lesson : lessons) {
    SCOPED_TRACE(lesson.tutorial);
    for (auto& button : lesson.opens) EXPECT_FALSE(game.Shows(button)) << button;
    // The bool is used as a size: one such signal just before T_Inspector, and none before the
    // other lessons.
    EXPECT_THAT(game.Signals("EnableMouseEvent"), SizeIs(lesson.tutorial == "T_Inspector"));
    game.Cause(lesson);
    game.PlayThrough(lesson.tutorial, 200);
    // Stops the test at the first difference, since the later lessons build on what this one has
    // left.
    ASSERT_EQ(game.TapsIn(lesson.tutorial), lesson.taps);
    game.Do("run 1");
    for (auto& button : lesson.opens) EXPECT_TRUE(game.Shows(button)) << button;
    if (lesson.tutorial != "T_Deck") continue;
    EXPECT_TRUE(game.Get<DecorationAccessor>().IsDecorationUnlocked("tablesSunny"));
    EXPECT_TRUE(game.Get<RecipeContextAccessor>().Get("cheeseburger").IsOnDeck());
  }
  EXPECT_EQ(game.driver().world().WorldIdentifier(), "ItalyWorld");
}

TEST(FirstHour, HeMayGetAheadOrLeaveWhileHisFirstGuestEats) {
  Pupil game;
  game.Do("run 10");
  EXPECT_TRUE(game.Sees("Settings"));
  EXPECT_TRUE(game.Sees("Counters/Gems/Ask"));  // what he can buy by now may ask for some
  game.Do("run 14");
  // Buys ahead what the coming lesson is about, and lets an hour's worth be put away, while the
  // first lesson is still open.
  game.Do("console purchase-product-line PL2");
  game.Do("put-away 3600");
  game.PlayThrough("T_Grow", 90);
  // The first lesson was played along the way to T_Grow, and with no more taps than usual.
  EXPECT_EQ(game.TapsIn(lessons[0].tutorial), lessons[0].taps);
}

TEST(FirstHour, ThePlayerClosesWhatSomebodyHasOpenedInTheMidstOfALesson) {
  Pupil game;
  game.Do("run 4");
  // Opens a window that the lesson does not expect. The player has to close it before he can
  // follow the hand again.
  game.Tap("Buttons/Social");
  game.PlayThrough(lessons[0].tutorial, 60);
}

/// A game that has been played without tutorials, up to the cause of a lesson.
void PlayUntaught(const fs::path& data, std::size_t last) {
  Pupil game({.data = data}, Tutorials::Off);
  // A lesson without a name, for its cause alone. It brings purchases that are in no cause of the
  // table, before the others build on them.
  game.Cause({"", {"add-gold 140", "purchase-product-line PL2", "purchase-recipe soup"}, 0, {}});
  for (std::size_t number = 0; number <= last; ++number) game.Cause(lessons[number]);
  // Quits, so that the data is free for the game that the caller starts on the same folder.
  game.Do("quit");
}

TEST(FirstHour, WhatIsDueComesWithoutItsSignal) {
  TemporaryFolder data;
  // Up to T_Inspector, so the cause of T_Map has not been given.
  PlayUntaught(data.path(), 8);
  Pupil game({.data = data.path()});
  game.Do("run 2");
  EXPECT_THAT(game.Pending(), Not(Contains(lessons[0].tutorial)));
  // Waiting in the order of the table, without the first lesson, which counts as done, and without
  // T_Map, which is not yet due.
  EXPECT_EQ(game.Get<Preferences>().text("TutorialQueueKey_USWorld"),
            "T_Grow:T_Goals:T_Decorate:T_Deck:T_Boost:T_Gifts:T_Mouse:T_Inspector");
}

TEST(FirstHour, AllIsOpenForHimWhoHasOutgrownIt) {
  TemporaryFolder data;
  // With the cause of T_Map as well, nothing is left to teach, and all buttons must be there
  // although no lesson has opened them.
  PlayUntaught(data.path(), 9);
  Pupil game({.data = data.path()});
  EXPECT_THAT(game.Pending(), IsEmpty());
  game.Do("play 15 travel=never");  // through the popups
  EXPECT_TRUE(game.Shows("Buttons/Ranks"));
  for (const Lesson& lesson : lessons)
    for (auto& button : lesson.opens) EXPECT_TRUE(game.Shows(button)) << button;
}

TEST(FirstHour, LeavingBeforeTheFirstPresentDoesNotSkipIt) {
  Pupil game;
  for (const Lesson& lesson : lessons)
    if (lesson.tutorial != "T_Gifts") game.Do("console complete-tutorial " + lesson.tutorial);
  game.Restart();
  // Started and left after three seconds, before its first present. The second start must begin
  // with that present again: the daily one is open after half a minute, and the shop, which comes
  // later, is not.
  game.Do("console start-tutorial T_Gifts");
  game.Do("run 3");
  game.Restart();
  game.Do("console start-tutorial T_Gifts");
  game.Do("play 30");
  EXPECT_TRUE(game.Shows("Right/Daily"));
  EXPECT_FALSE(game.Shows("Buttons/Shop"));
}

/// A new session, in which only this lesson is still to come. The popups have been.
void LeaveOnly(const std::string& tutorial, Pupil& game) {
  for (const Lesson& lesson : lessons)
    if (lesson.tutorial != tutorial) game.Do("console complete-tutorial " + lesson.tutorial);
  // The tutorials completed by console are behind him when the new session starts, so their steps
  // do not get in the way.
  game.Restart();
  game.Do("run 4");
  game.Do("play 1 travel=never");
}

TEST(FirstHour, TheLessonAboutTheMenuTakesNoBetterDishOffIt) {
  Pupil game;
  LeaveOnly("T_Deck", game);
  PersistentStateData& state = *game.driver().world().Data().StateData;
  for (auto& recipe : state.persistentRecipeData) recipe.isUnlocked = true;
  // Four dishes without the cheeseburger that the lesson is about. As he has better ones on the
  // menu, the lesson must end without a tap, where the table has three.
  state.recipesAtDeck = {"pizza", "soup", "salad", "fries"};
  game.Do("console start-tutorial T_Deck");
  game.PlayThrough("T_Deck", 90, "tutorials=patient travel=never");
  EXPECT_EQ(game.TapsIn("T_Deck"), 0);
}

TEST(FirstHour, TheFirstTablesAreAPresentAlsoForHimWhoHasSavedAndOnlyOnce) {
  for (const bool isLeftAfterIt : {false, true}) {
    SCOPED_TRACE(isLeftAfterIt);
    Pupil game;
    LeaveOnly("T_Decorate", game);
    // Five of the currency are his own, so that a present on top of them can be told apart in the
    // balance.
    game.Do("console add-currency DT 5");
    game.Do("console start-tutorial T_Decorate");
    game.Do("run 25");
    game.Tap("Corner/Decoration");
    game.Do("run 5");
    if (isLeftAfterIt) {
      // Asks where the hand points and taps there, so that he leaves after this step and not
      // before it.
      const JsonNode hand = game.Do("tutorial");
      game.Do("tap " + toJson(hand["x"]) + " " + toJson(hand["y"]));
      game.Do("run 2");
    }
    game.Restart();
    if (!isLeftAfterIt) game.Do("console start-tutorial T_Decorate");
    game.PlayThrough("T_Decorate", 60);
    // Left before the tap, the lesson starts again, unlocks the tables and leaves him his own 5.
    // Left after it, he has 10, his own and the present, with the tables not yet unlocked; a
    // present given twice would show as more.
    EXPECT_EQ(game.Get<DecorationAccessor>().IsDecorationUnlocked("tablesSunny"), !isLeftAfterIt);
    EXPECT_EQ(game.Balance("DT"), isLeftAfterIt ? 10 : 5);
  }
}

TEST(FirstHour, TheMapMayBeClosedWhileTheHandPointsAtTheNextWorld) {
  Pupil game;
  LeaveOnly("T_Map", game);
  for (auto* command : {"console skip-missions 12", "run 4", "play 1 travel=never", "run 22"}) game.Do(command);
  game.Tap("Buttons/Worlds");
  game.Do("run 5");
  EXPECT_TRUE(game.Sees("ItalyWorld/Stage/Icon/Button"));
  EXPECT_EQ(game.Do("tutorial")["tutorial"].text(), "T_Map");
  game.Tap("Worlds/Content/Close");
  game.Do("run 2");
  // The answer names no tutorial: the hand is gone with the closed map, and the button to open it
  // again is in sight.
  EXPECT_EQ(toJson(game.Do("tutorial")), R"({"ok":true})");
  EXPECT_TRUE(game.Sees("Buttons/Worlds"));
}

TEST(FirstHour, TheBeachWaitsForTheLastTutorial) {
  Pupil game;
  game.Do("run 8");  // into the first rest, which lasts until the guests have paid
  for (auto* operation : {"trigger-event-world", "hurry-event-worlds", "hurry-event-worlds"}) {
    game.Do(std::string("console ") + operation);
    game.Do("run 2");
  }
  const std::string go = "EventWorldPopup/Panel/Body/Go";
  // The event has been started and hurried on, but its popup holds back while T_Map is to come.
  // Completing that one is the sole change before it appears.
  EXPECT_FALSE(game.Sees(go));
  game.Do("console complete-tutorial T_Map");
  game.Do("run 5");
  EXPECT_TRUE(game.Sees(go));
}

TEST(FirstHour, ItGoesOnAfterAPowerCut) {
  // The quick form, for the first lesson and each fifth cut. EachLesson does the same for the
  // whole table and every cut.
  ExpectToGoOnAfterPowerCuts(0, 5);
}

TEST(FirstHour, ItGoesOnBetweenRandomTouches) {
  // Ten rounds at the most and one second of play between the touches, up to the second lesson.
  ExpectToGoOnBetweenRandomTouches("T_Grow", 10, 1, 1);
}

TEST(FirstHour, DISABLED_ThePlayerIsLedToTheSecondWorld) {
  Pupil game;
  // No cause is given here, so he must earn what the lessons need by playing, with up to an hour
  // for it.
  game.PlayThrough("T_Inspector", 3600);
  EXPECT_THAT(game.Pending(), ElementsAre("T_Map"));
  game.PlayThrough("T_Map", 3600);
}

struct EachLesson : TestWithParam<std::size_t> {};
// The parameter is the place in lessons, so a lesson added to the table is tested without a change
// here.
INSTANTIATE_TEST_SUITE_P(FirstHour, EachLesson, Range(std::size_t(0), lessons.size()));

TEST_P(EachLesson, DISABLED_GoesOnAfterAPowerCutAtEveryStep) {
  ExpectToGoOnAfterPowerCuts(GetParam(), 1);
}

TEST(FirstHour, DISABLED_AllOfItGoesOnBetweenRandomTouches) {
  ExpectToGoOnBetweenRandomTouches("T_Map", 700, 11, 2);
}

}  // namespace
}  // namespace ladle::world
