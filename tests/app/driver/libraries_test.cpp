#include <gtest/gtest.h>

#include "flow/state_machine/state_machine.hpp"
#include "foundation/tasks/async_task_queue.hpp"
#include "support/running_game.hpp"

using namespace ladle;

TEST(Libraries, AnyPartOfAWorldGetsQueuesAndStateMachines) {
  struct Screen {
    INJECTED(Screen, (Owned<zeph::AsyncTaskQueue> queue, zeph::ZephStateMachineFactory machines))
        : hasBoth(queue && machines()) {}
    bool hasBoth;
  };
  RunningGame game;
  EXPECT_TRUE(game.driver().container().make<Screen>()->hasBoth);
}
