/*
 * Tests how screens open, replace each other and close, and that the head-up display comes back
 * afterwards. The fixture starts a game with small made-up screens and writes each opening and
 * closing into one list, which lets the tests check the order as well as the result. Screens leave
 * with a motion, so most checks of what is shown first let time pass. Later tests cover the data
 * of a screen, the queue that waits for a free moment, and screens that are loaded on demand.
 */
#include <gmock/gmock.h>

#include "engine/input/input.hpp"
#include "engine/ui/frame.hpp"
#include "foundation/tasks/async_task_queue.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/presentation/screens_game.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

class PlainScreen final : public UICanvasBase<> {
  DESCRIBED(PlainScreen);
};
FIELDS_OF(PlainScreen, CanvasUI)

class TextScreen final : public UICanvasBase<std::string> {
 public:
  // The three lists grow together, one entry for each opening that succeeds, so the same index
  // means the same opening.
  std::vector<std::string> given;
  std::vector<int> numbers;
  std::vector<CancelToken> tokens;

 private:
  DESCRIBED(TextScreen);
  // This text stands in when the screen is opened by command without data of its own.
  std::string Sample() override { return "sample"; }
  void OnUIOpened(const std::string& text) override {
    // Throws before anything is noted, so a failed opening leaves the lists equally long.
    if (text == "broken") throw std::runtime_error(text);
    given.push_back(text);
    numbers.push_back(ScreenSequenceID());
    tokens.push_back(CloseCancellationToken());
  }
};
FIELDS_OF(TextScreen, CanvasUI)

namespace {

using namespace testing;
using enum CanvasOpenType;

/// Two popups, a full screen and one that wants a text. "Worlds" is left out.
struct Canvases : Test, ScreensGame {
  Canvases()
      : ScreensGame({{"Account", Framed("popup")},
                     {"Offer", Framed("popup")},
                     {"Missions", Framed("page", R"("PlainScreen": {"uiType": "FullScreen"})")},
                     {"Unlock", Framed("popup", R"("TextScreen": {})")},
                     {"OfflineEarning", Framed("popup")},
                     {"Worlds", ""}}) {
    // Writes "+" for opened and "-" for closed, in the order of the events. Names ending in
    // "DebugUI" are dropped, as they would disturb the exact comparisons.
    auto note = [this](const std::string& what) {
      if (!what.ends_with("DebugUI")) told.push_back(what);
    };
    listening += Get<SignalBus>().on<OnUIScreenOpened>([note](auto& event) { note("+" + event.Identifier); });
    listening += Get<SignalBus>().on<OnUIScreenClosed>([note](auto& event) { note("-" + event.Identifier); });
  }
  // All three parts must be there, so a display that has come back only in part is noticed.
  bool IsHudThere() { return Sees("Pantry") && Shows("InGame/Footer") && Shows("InGame/Top"); }

  IUICanvasManager& canvases = ScreensGame::Canvases();
  std::vector<std::string> told;
  Subscriptions listening;
};

TEST_F(Canvases, ClearingClosesWhatIsOpenInItsOrder) {
  canvases.RequestCanvas("Account", Additive);
  canvases.RequestCanvas("Offer");
  // The first request gives "+Account" and "-InGame". The second is not additive and clears first:
  // the display returns, Account closes, and only then does Offer open.
  EXPECT_THAT(told, ElementsAre("+Account", "-InGame", "+InGame", "-Account", "+Offer"));
  EXPECT_TRUE(canvases.IsAnyPopupOpen());
  Do("run 1");
  EXPECT_FALSE(Shows("Account"));
  Tap("Offer/Panel/Close");
  EXPECT_FALSE(canvases.IsAnyPopupOpen());
}

TEST_F(Canvases, TheHeadUpDisplayAlwaysReturns) {
  // The routes mix popups and full screens in both orders, and one asks for the same page twice.
  const std::vector<std::string> routes[] = {
      {"Account"}, {"Account", "Offer"}, {"Account", "Missions"}, {"Missions", "Account"}, {"Missions", "Missions"}};
  for (auto& route : routes) {
    for (bool isByButton : {true, false}) {
      // Each request replaces the screen before it, so the close button of the last one is enough
      // to end the route.
      for (auto& screen : route) canvases.RequestCanvas(screen);
      Do("run 1");
      EXPECT_FALSE(Shows("InGame/Footer")) << PrintToString(route);
      isByButton ? Tap(route.back() + "/Panel/Close") : canvases.CloseAllCanvases(false);
      Do("run 1");
      EXPECT_TRUE(IsHudThere()) << PrintToString(route) << isByButton;
    }
  }
  // With nothing open, closing everything must not take the display away.
  canvases.CloseAllCanvases(false);
  Do("run 1");
  EXPECT_TRUE(IsHudThere());
}

TEST_F(Canvases, OnlyAFullScreenHidesTheCounters) {
  canvases.RequestCanvas("Account");
  Do("run 1");
  EXPECT_TRUE(Shows("InGame/Top"));
  canvases.RequestCanvas("Missions");
  Do("run 1");
  EXPECT_FALSE(Shows("InGame/Top"));
  // The popup replaces the page, and with it goes the reason for hiding the counters.
  canvases.RequestCanvas("Account");
  Do("run 1");
  EXPECT_TRUE(Shows("InGame/Top"));
}

TEST_F(Canvases, HastyFingersOpenAndCloseOnce) {
  // Gives the centre as whole pixels in the form "x y", from the first item whose key ends as
  // asked, or an empty text if there is none.
  auto middleOf = [this](const std::string& key) {
    JsonNode seen = Do("see");
    for (auto& item : seen["items"].items()) {
      if (!std::string(item["key"].text()).ends_with(key)) continue;
      auto at = [&](std::size_t i) { return item["rect"].items()[i].number(); };
      return std::to_string(int(at(0) + at(2) / 2)) + " " + std::to_string(int(at(1) + at(3) / 2));
    }
    return std::string();
  };
  auto tapThrice = [&](const std::string& key) {
    // The point is taken once, before the first tap. The later taps hit the same spot even if the
    // button is already leaving, as with real fingers.
    std::string point = middleOf(key);
    for (int i = 0; i < 3; ++i) Do("tap " + point);
    Do("run 1");
  };
  tapThrice("Pantry");
  EXPECT_THAT(told, ElementsAre("-InGame", "+ProductLine"));
  tapThrice("Panel/Close");
  // The list is never emptied, so it still begins with the first two entries; three taps have
  // added just one closing.
  EXPECT_THAT(told, ElementsAre("-InGame", "+ProductLine", "+InGame", "-ProductLine"));
  EXPECT_TRUE(IsHudThere());
}

TEST_F(Canvases, OneThatIsReopenedWhileItLeavesStays) {
  // Once before any time has passed since the closing, and once in the middle of the motion.
  for (const char* meanwhile : {"run 0", "run 0.07"}) {
    canvases.RequestCanvas("Account");
    Do("run 1");
    canvases.CloseCanvas("Account");
    Do(meanwhile);
    EXPECT_TRUE(Shows("Account")) << "it leaves with its motion";
    canvases.RequestCanvas("Account");
    // Long enough for the old closing motion to have ended. It must not take the reopened screen
    // with it, or there would be no button to tap.
    Do("run 1");
    Tap("Account/Panel/Close");
    EXPECT_FALSE(Shows("Account"));
    EXPECT_TRUE(IsHudThere());
  }
}

TEST_F(Canvases, EachOpeningHasItsDataNumberAndToken) {
  auto& screen = On<TextScreen>("Unlock");
  Do("open Unlock");
  // Asking again for an open screen counts as a new opening: it gets the new text and the next
  // number, and the token of the first opening is cancelled.
  canvases.RequestCanvas("Unlock", std::string("again"), Additive);
  EXPECT_THAT(screen.given, ElementsAre("sample", "again"));
  EXPECT_EQ(screen.numbers[1], screen.numbers[0] + 1);
  EXPECT_TRUE(screen.tokens[0].isCancelled());
  EXPECT_FALSE(screen.tokens[1].isCancelled());
  EXPECT_THAT(toJson(Do("screens")), HasSubstr(R"({"id":"Unlock","open":true})"));
  screen.RequestClose();
  EXPECT_TRUE(screen.tokens[1].isCancelled());
}

TEST_F(Canvases, AWrongRequestChangesNothing) {
  EXPECT_THROW(canvases.RequestCanvas("Unlock", 5), std::invalid_argument);
  EXPECT_THROW(canvases.RequestCanvas("Unlock"), std::invalid_argument);
  EXPECT_THROW(canvases.RequestCanvas("Account", std::string()), std::invalid_argument);
  EXPECT_THROW(canvases.RequestCanvas("Nowhere"), std::invalid_argument);
  // All four requests throw, but only two faults are recorded.
  EXPECT_THAT(TakeFaults(), ElementsAre(HasSubstr("invalid data type"), HasSubstr("invalid type of canvas")));
  // This one neither throws nor opens anything, so the list of events is still empty after five
  // requests.
  canvases.RequestCanvas("Worlds", 5);
  EXPECT_THAT(told, IsEmpty());
  EXPECT_THROW(canvases.RequestCanvas("Unlock", std::string("broken")), std::runtime_error);
  Do("run 1");
  EXPECT_TRUE(IsHudThere()) << "a screen that fails to open is closed";
}

// Adds one when the queue reaches it, so the number shows whether the queue has moved on. The
// pointer must stay valid until then.
Task<> Count(Lifetime&, int* runs) {
  ++*runs;
  co_return;
}

TEST_F(Canvases, QueuedPopupsWaitForFullScreensAndTheCounter) {
  int runs = 0;
  auto& page = On<PlainScreen>("Missions");
  auto enqueue = [&] {
    canvases.AsyncTaskQueue().Enqueue([&](CancelToken) { return Count(page, &runs); });
    Do("run 0.2");
  };
  for (int round = 0; round < 2; ++round) {
    canvases.RequestCanvas("Missions");
    enqueue();
    // The page is already open and must not be counted a second time, or the single closing would
    // not free the queue.
    canvases.RequestCanvas("Missions");
    Do("run 0.2");
    EXPECT_EQ(runs, round);
    page.RequestClose();
    // A count lowered twice would stand at -1. The page of the next round would raise it only to
    // 0, and its task would run too early.
    page.RequestClose();  // it must not count twice
    Do("run 0.2");
    EXPECT_EQ(runs, round + 1);
  }
  canvases.DisableRequestCounter() = 1;
  // The counter is a plain number behind a reference, so UpdateState is called after each change
  // to make it take effect.
  canvases.UpdateState();
  enqueue();
  EXPECT_EQ(runs, 2);
  canvases.DisableRequestCounter() = 0;
  canvases.UpdateState();
  Do("run 0.2");
  EXPECT_EQ(runs, 3);
}

TEST_F(Canvases, NothingOpensByItselfUnderAFinger) {
  EXPECT_TRUE(IsPlayerFree(canvases, nullptr));
  Get<Input>().press(0, {500, 900});
  // The press and the release each get a moment of game time before the question is asked again.
  Do("run 0.1");
  EXPECT_FALSE(IsPlayerFree(canvases, nullptr));
  Get<Input>().release(0, {500, 900});
  Do("run 0.1");
  EXPECT_TRUE(IsPlayerFree(canvases, nullptr));
}

TEST_F(Canvases, ASeldomScreenComesAndGoesOnDemand) {
  auto& loader = Get<UILoader>();
  // The second round shows that unloading leaves nothing behind that would prevent or fake another
  // loading.
  for (int round = 0; round < 2; ++round) {
    EXPECT_FALSE(loader.IsUILoadedBefore("OfflineEarning"));
    // Nobody waits for the task; the second that follows gives it time to finish before the screen
    // is opened.
    loader.LoadUI({}, "OfflineEarning").forget();
    Do("run 1");
    Do("open OfflineEarning");
    Do("run 1");
    EXPECT_TRUE(Sees("OfflineEarning/Panel/Close"));
    // The screen is still open here. Unloading has to close it, bring the display back and release
    // its assets as well.
    loader.UnloadUI("OfflineEarning");
    Do("run 1");
    EXPECT_TRUE(IsHudThere());
    EXPECT_THAT(toJson(Do("assets")), Not(HasSubstr("test-OfflineEarning")));
  }
}

}  // namespace
}  // namespace ladle::world::inline ui
