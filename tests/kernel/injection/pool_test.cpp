/*
 * Checks that a pool reuses returned items, grows as configured and frees idle ones on request.
 */
#include "kernel/injection/pool.hpp"

#include <gtest/gtest.h>

using namespace ladle;

namespace {

struct Noodle {
  static inline int alive = 0;
  Noodle() { ++alive; }
  ~Noodle() { --alive; }
  void OnSpawned(int newLength) { length = newLength; }
  void OnDespawned() { length = 0; }
  int length = -1;
};
using Noodles = Pool<Noodle, int>;

TEST(Pool, LendsTheSameItemsAgainAndGrowsAsItIsTold) {
  Container container;
  container.bind<Noodles>().given(PoolSettings{.initialSize = 2, .maxIdle = 3, .growth = PoolSettings::Growth::Double});
  auto& noodles = container.get<Noodles>();
  Noodle& first = noodles.spawn(7);
  Noodle& second = noodles.spawn(8);
  EXPECT_EQ(first.length, 7);
  // Both initial items are lent, so this third spawn doubles the pool from 2 to 4.
  noodles.spawn(9);
  EXPECT_EQ(noodles.size(), 4u);
  EXPECT_EQ(noodles.active(), 3u);
  noodles.despawn(first);
  EXPECT_EQ(first.length, 0);
  // An item that is already idle cannot be returned again.
  EXPECT_THROW(noodles.despawn(first), std::logic_error);
  EXPECT_EQ(&noodles.spawn(1), &first);
  noodles.despawn(first);
  noodles.despawn(second);
  noodles.resize(0);
  // Of four noodles three were idle and are freed; the one spawned with 9 remains.
  EXPECT_EQ(Noodle::alive, 1) << "what is lent stays";
}

TEST(Pool, OneThatMayNotGrowSaysSo) {
  Noodle fromElsewhere;
  // The noodle lives on the stack, so the deleter must do nothing.
  Noodles noodles([&] { return std::shared_ptr<Noodle>(&fromElsewhere, [](auto*) {}); },
                  {.initialSize = 1, .growth = PoolSettings::Growth::None});
  noodles.spawn(1);
  EXPECT_THROW(noodles.spawn(2), std::length_error);
}

}  // namespace
