/*
 * Checks what events and the console promise when listeners come, leave, throw or destroy the
 * event in the middle of a call. A listener stays only as long as its Subscription, so the tests
 * hold these in locals even where they don't use them again.
 */
#include "kernel/event.hpp"

#include <optional>
#include <stdexcept>
#include <string>

#include <gtest/gtest.h>

#include "kernel/console.hpp"

using namespace ladle;

TEST(Event, ListenersComeLeaveAndThrowDuringACall) {
  console::setEcho(console::Echo::Off);
  std::string heard, logged;
  auto log = console::listen([&](auto, std::string_view text) { logged += text; });
  Event<int> event;
  Subscription second, late;
  auto first = event.add([&](int) {
    heard += "a";
    second.end();
    late = event.add([&](int) { heard += "late"; });
  });
  auto thrower = event.add([&](int) { throw std::runtime_error("broke"); });
  second = event.add([&](int) { heard += "b"; });
  auto last = event.add([&](int n) { heard += std::to_string(n); });
  auto early = event.add([&](int) { heard += "-"; }, -1);
  // The listener with order -1 goes first. Then "a" ends "b" before its turn and adds one that has
  // to wait for the next call, and the exception is logged without stopping the 7. Five remain:
  // early, first, thrower, last and late.
  event(7);
  EXPECT_EQ(heard, "-a7");
  EXPECT_EQ(logged, "while telling a listener: broke");
  EXPECT_EQ(event.count(), 5u);
  console::setEcho(console::Echo::All);
}

TEST(Event, MethodsLeaveByNameAndSubscriptionsOutliveTheEvent) {
  struct Counter {
    int n = 0;
    void count() { ++n; }
  } counter;
  std::optional<Event<>> event(std::in_place);
  auto one = event->add(&counter, &Counter::count);
  auto two = event->add(&counter, &Counter::count);
  // The method was added twice and one removal takes away one of them, so the next call counts
  // once. A null method matches nothing.
  event->remove(&counter, &Counter::count);
  event->remove(&counter, static_cast<void (Counter::*)()>(nullptr));
  (*event)();
  EXPECT_EQ(counter.n, 1);
  // This destroys the event during its own call. The counter before it has already run, giving 2,
  // and the listener after it must not run any more.
  auto breaker = event->add([&] { event.reset(); });
  auto never = event->add([&] { counter.n = 100; });
  (*event)();
  EXPECT_EQ(counter.n, 2);
  EXPECT_FALSE(two.isActive());
}

TEST(Console, AListenerThatAnotherEndsIsNotCalledAnyMore) {
  console::setEcho(console::Echo::Off);
  std::string heard;
  Subscription second;
  // The first listener ends the second while the same message is being told.
  auto first = console::listen([&](auto, auto) { second.end(); });
  second = console::listen([&](auto, std::string_view text) { heard += text; });
  console::info("soup");
  EXPECT_EQ(heard, "");
  console::setEcho(console::Echo::All);
}
