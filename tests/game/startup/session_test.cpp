/*
 * Reloads a session on a virtual clock and compares the order in which things go and come with one
 * string. The container's Kitchen, the stage's Cook and the plan's callbacks append to told, and
 * the tests read it between frames of the loop, since a reload is spread over several of them.
 * SetUp brings the session into its universe and then clears told, so that a test reads what its
 * own calls have caused.
 */
#include "game/startup/session.hpp"

#include <gtest/gtest.h>

#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"

using namespace ladle;

namespace {

std::string told;

struct Kitchen final : IDisposable {
  ~Kitchen() override { told += "kitchen gone, "; }
  void Dispose() override { told += "kitchen closes, "; }
};

struct Cook final : Component {
  // The comma joins two steps: the line in told, and the pointer by which destroyed() knows that
  // the kitchen was injected.
  INJECT(Cook, (Kitchen & kitchen)) { told += "cook comes, ", kitchen_ = &kitchen; }
  void destroyed() override { told += kitchen_ ? "cook leaves, " : ""; }
  Kitchen* kitchen_ = nullptr;
};

struct SessionTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Container project;
  bool isBroken = false;
  // Declared last and so destroyed first, while the container, the stage and the loop behind it
  // still stand.
  Owned<Session> session = makeOwned<Session>(project, stage,
                                              Session::Plan{.openBoot = [this]() -> Scene& {
                                                              if (isBroken) throw std::runtime_error("no room");
                                                              return stage.open("Boot");
                                                            },
                                                            .installUniverse =
                                                                [this](Container& container) {
                                                                  container.bind<Kitchen>().andInterfaces();
                                                                  container.start();
                                                                  stage.open("Room").add("cook").add<Cook>();
                                                                },
                                                            .prepare = [] { told += "swept, "; },
                                                            .failed = [](auto) { told += "failed, "; }});

  void SetUp() override {
    session->begin();
    session->enterUniverse();
    loop.frame();
    told.clear();
  }
};

TEST_F(SessionTest, AReloadMakesEverythingAnewButWhatLasts) {
  Ref<Object> keeper = stage.lasting().add("keeper");
  Ref<Object> cook = stage.get<Cook>()->object();
  // Both calls come before the next frame, so one reload serves them: told names its steps once,
  // and both completions are done after it.
  Completion<> first = session->load(), second = session->load();
  EXPECT_TRUE(cook) << "whoever asks for it may be part of the session";
  loop.frame();
  EXPECT_EQ(told, "kitchen closes, cook leaves, kitchen gone, ") << "its tasks would look for the scene's objects";
  EXPECT_FALSE(first.isDone());
  loop.frame();
  EXPECT_EQ(told, "kitchen closes, cook leaves, kitchen gone, swept, ");
  EXPECT_TRUE(first.isDone() && second.isDone() && keeper && !cook);
  EXPECT_EQ(stage.scenes().size(), 2u);
}

TEST_F(SessionTest, AfterAFailedReloadTheNextOneMayHelp) {
  // openBoot throws from here on. The load completes nevertheless, after a call of failed, and the
  // session can load again.
  isBroken = true;
  Completion<> failed = session->load();
  loop.run(0.1);
  EXPECT_TRUE(failed.isDone());
  EXPECT_TRUE(told.ends_with("failed, "));
  EXPECT_EQ(stage.get<Cook>(), nullptr);
  isBroken = false;
  session->load();
  loop.run(0.1);
  session->enterUniverse();
  loop.frame();
  EXPECT_NE(stage.get<Cook>(), nullptr);
}

}  // namespace
