/*
 * Checks that pauses of the stage reach the registered callbacks in order, until their
 * subscription ends. The listener comes from a container that is bound to the stage, and it goes
 * when that container does.
 */
#include "foundation/scenes/application_event_listener.hpp"

#include <gtest/gtest.h>

#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

using namespace ladle;
using namespace ladle::zeph;

TEST(ApplicationEventListener, TellsPausesUntilUnsubscribed) {
  Loop loop(std::make_unique<VirtualClock>());
  Stage stage(loop);
  std::string told;
  {
    Container container;
    container.bindInstance(stage);
    container.install<WorldApplicationEventListenerInstaller>();
    container.start();
    stage.pause(true);  // nobody listens yet
    auto& listener = container.get<IApplicationEventListener>();
    auto a = listener.RegisterToApplicationPause([&](bool isPaused) { told += isPaused ? "a1" : "a0"; });
    auto b = listener.RegisterToApplicationPause([&](bool isPaused) { told += isPaused ? "b1" : "b0"; });
    stage.pause(false);
    // Only a's subscription ends, so the next pause adds just b1.
    a.end();
    stage.pause(true);
  }
  EXPECT_EQ(told, "a0b0b1");
  // The container has gone with its scope; after this frame no lasting object may be left on the
  // stage.
  loop.frame();
  EXPECT_TRUE(stage.lasting().roots().empty());
}
