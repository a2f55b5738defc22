/*
 * Opens the kit's frames from their prefabs and checks how they open, close, answer and stack.
 * Taps go through the input as a finger's would, and a frame's progress is read from its way, 0
 * when closed and 1 when open. Opening and closing return tasks that yield true on arrival and
 * false when something else came between. The last tests count confetti pieces.
 */
#include "engine/ui/frame.hpp"

#include <optional>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/input/input.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "engine/ui/interface.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

using namespace ladle;

namespace {

/// Remembers what a frame answered.
struct Answer : Lifetime {
  // Starts waiting at once, so a task that is already done has its answer in arrived by the end of
  // this constructor. Until the task ends, arrived stays empty, which a test can tell from false.
  explicit Answer(Task<bool> task) { wait(std::move(task)).forget(); }
  Task<> wait(Task<bool> task) { arrived = co_await std::move(task); }
  std::optional<bool> arrived;
};

/// The kit's own frames, by touch.
struct Frames : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{assetFolders()};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Input input{loop};
  Interface interface{stage, input};
  Scene& scene = stage.open("Screens");

  Frame& make(const std::string& kind) { return *prefabs.make("screens/kit/" + kind + ".json", scene).get<Frame>(); }
  Frame& opened(const std::string& kind) {
    Frame& frame = make(kind);
    // Long enough for the opening to end and for the frame to heed taps.
    loop.run(1);
    return frame;
  }
  void tap(glm::vec2 pixel) {
    input.press(0, pixel);
    input.release(0, pixel);
    loop.run(0.05);
  }
  void tap(const Frame& frame, std::string_view part) { tap(Canvas::toScreen(*frame.object().find(part), {0, 0})); }
  // The upper edge of the screen in the middle, as a share of its size: {540, 1862} on a screen of
  // 1080 by 1920.
  void tapBeside() { tap(stage.screen() * glm::vec2(0.5f, 0.97f)); }
};

TEST_F(Frames, OnlyTheCloseButtonAndTheBackdropDismiss) {
  struct Case {
    const char *kind, *part;  // no part: beside the panel
    bool dismisses;
  };
  const Case cases[] = {{"popup", "Panel/Close", true}, {"popup", nullptr, true},
                        {"popup", "Panel/Body", false}, {"popup", "Panel/Plate", false},
                        {"sheet", "Panel/Close", true}, {"sheet", nullptr, false},
                        {"celebration", nullptr, true}, {"celebration", "Panel/Ribbon", true}};
  for (const Case& one : cases) {
    Frame& frame = opened(one.kind);
    one.part ? tap(frame, one.part) : tapBeside();
    loop.run(0.3);
    // A dismissed frame that has finished closing switches its object off.
    EXPECT_EQ(frame.object().isOn(), !one.dismisses) << one.kind << " " << (one.part ? one.part : "");
    frame.object().destroy();
  }
}

TEST_F(Frames, AListenerDecidesWhatComesOfADismissal) {
  Frame& frame = make("popup");
  int heard = 0;
  Subscription listening = frame.dismissed().add([&] { ++heard; });
  tapBeside();
  EXPECT_EQ(heard, 0) << "the tap that was meant for the restaurant";
  loop.run(1);
  tapBeside();
  EXPECT_EQ(heard, 1);
  // With a listener the frame does not close by itself; it reports the dismissal and leaves the
  // rest to the listener.
  EXPECT_TRUE(frame.isOpen());

  frame.setDismissible(false);
  tapBeside();
  EXPECT_EQ(heard, 1);
  EXPECT_FALSE(frame.object().find("Panel/Close")->isOn());
}

TEST_F(Frames, TurnsRoundWhereItIsAndTellsWhoWaited) {
  // A game that stands still must not hold up its frames: all that follows happens at a scale of
  // 0.
  loop.clock().setScale(0);
  Frame& frame = make("sheet");
  Answer opening(frame.open());
  loop.run(0.15);
  float way = frame.way();
  EXPECT_NEAR(way, 0.5, 0.1);

  Answer closing(frame.close());
  // Closing sets out from where the opening had got to, without a jump.
  EXPECT_EQ(frame.way(), way);
  loop.run(0.04);
  EXPECT_EQ(opening.arrived, false);
  EXPECT_LT(frame.way(), way);

  // The second call joins the opening under way instead of replacing it, so both are answered with
  // true.
  Answer again(frame.open()), twice(frame.open());
  loop.run(0.4);
  EXPECT_EQ(closing.arrived, false);
  EXPECT_EQ(again.arrived, true);
  EXPECT_EQ(twice.arrived, true);

  Answer last(frame.close());
  loop.run(0.1);
  EXPECT_EQ(last.arrived, std::nullopt);
  loop.run(0.2);
  EXPECT_EQ(last.arrived, true);
  EXPECT_FALSE(frame.object().isOn());
  // Already closed, the frame answers without a loop step.
  EXPECT_EQ(Answer(frame.close()).arrived, true);
}

TEST_F(Frames, SwitchedOffOnItsWayItBeginsAnew) {
  Frame& frame = opened("popup");
  Answer closing(frame.close());
  loop.frame();
  // Switching off breaks the closing off, so its waiter hears false. Switched on again, the frame
  // opens from 0 by itself.
  frame.object().setActive(false);
  loop.frame();
  EXPECT_EQ(closing.arrived, false);

  frame.object().setActive(true);
  EXPECT_EQ(frame.way(), 0);
  loop.run(1);
  EXPECT_EQ(frame.way(), 1);
}

TEST_F(Frames, TheLatestOfAnOrderLiesOnTop) {
  Frame &first = opened("popup"), &second = opened("popup");
  // Switching the first one off and on makes it the latest, so the tap beside reaches it and not
  // the second.
  first.object().setActive(false);
  first.object().setActive(true);
  loop.run(1);
  tapBeside();
  EXPECT_FALSE(first.isOpen());
  EXPECT_TRUE(second.isOpen());
}

TEST_F(Frames, ConfettiBurstsAtEachOpeningAndFallsUntilStopped) {
  Frame& frame = opened("celebration");
  auto& burst = *frame.object().find("Panel/Burst")->get<CanvasParticles>();
  auto& rain = *frame.object().find("Confetti")->get<CanvasParticles>();
  int pieces = burst.count();
  EXPECT_GT(pieces, 0);
  loop.run(30);
  EXPECT_EQ(burst.count(), 0);
  EXPECT_NEAR(rain.count(), 55, 10) << "eleven a second, for five seconds each";
  rain.stop();
  // Pieces last five seconds, so seven are enough for the last to go.
  loop.run(7);
  EXPECT_EQ(rain.count(), 0);

  frame.object().setActive(false);
  frame.open().forget();
  loop.run(1);
  EXPECT_EQ(burst.count(), pieces);
  // Bursts follow each other every 0.25 seconds and pile up, but the count must keep to the limit.
  for (int i = 0; i < 10; ++i) burst.play(), loop.run(0.1), loop.run(0.15);
  EXPECT_LE(burst.count(), CanvasParticles::most);
}

TEST_F(Frames, ConfettiFallsAsDenselyInAWindowTwiceAsWide) {
  // Twice the usual width at the same height, so twice the 55 pieces are due.
  stage.setScreen({2160, 1920});
  auto& rain = *opened("celebration").object().find("Confetti")->get<CanvasParticles>();
  loop.run(30);
  EXPECT_NEAR(rain.count(), 110, 15);
}

}  // namespace
