/*
 * Tests a pool that lends out objects and takes them back, with callbacks for making, destroying,
 * switching on and switching off. Bubbles write their number and each event into a log, so its
 * text shows the order of the calls. The cases cover a pool that owns its objects, one that refers
 * to objects owned elsewhere, and use from two threads.
 */
#include "foundation/collections/pool.hpp"

#include <optional>
#include <string>
#include <thread>

#include <gtest/gtest.h>

#include "kernel/lifetime.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

// Keeps a reference to the log, which therefore has to outlive the bubbles and the pool.
struct Bubble : Lifetime, IPoolable {
  explicit Bubble(std::string& log, int number) : log(log), number(number) {}
  void OnDespawn() override { say("despawn"); }
  void OnSpawn() override { say("spawn"); }
  void say(const char* what) { log += what + std::to_string(number) + ' '; }
  std::string& log;
  int number;
};

}  // namespace

TEST(Pool, TakesTheLastOneFirstAndGrowsByOne) {
  std::string log;
  int made = 0;
  auto say = [](const char* what) { return [what](Bubble& bubble) { bubble.say(what); }; };
  // Optional, so that the pool can be destroyed in mid-test while the log is still there to be
  // read.
  std::optional<Pool<Bubble>> pool;
  pool.emplace(1, [&] { return std::make_unique<Bubble>(log, ++made); }, say("destroy"), say("on"), say("off"));
  Bubble& first = pool->GetInstance();
  Bubble& second = pool->GetInstance();
  // Bubble 1 was made in advance and switched off. The second request finds the pool empty and
  // makes one more, which is switched off too before it is spawned and switched on.
  EXPECT_EQ(log, "off1 spawn1 on1 off2 spawn2 on2 ");
  EXPECT_TRUE(pool->ReturnInstance(second));
  EXPECT_TRUE(pool->ReturnInstance(first));
  // Already returned, so it is refused; otherwise the same bubble could be lent out twice.
  EXPECT_FALSE(pool->ReturnInstance(first));
  EXPECT_EQ(&pool->GetInstance(), &first);
  EXPECT_EQ(pool->InstanceCount(), 2);

  log.clear();
  // Destroys the bubble that is lent out as well as the one at rest, so first and second must not
  // be used from here on. The pool itself still works and makes number 3.
  pool->Clean();
  EXPECT_EQ(log, "destroy2 destroy1 ");
  EXPECT_EQ(pool->InstanceCount(), 0);
  pool->GetInstance();
  log.clear();
  pool.reset();
  EXPECT_EQ(log, "destroy3 ");
}

TEST(Pool, ForgetsWhatItsOwnerHasDestroyed) {
  std::string log;
  std::vector<Owned<Bubble>> scene;
  auto nothing = [](Bubble&) {};
  // The size is read before the new bubble is added, so the numbers start at 0.
  auto generate = [&] { return Ref<Bubble>(*scene.emplace_back(makeOwned<Bubble>(log, int(scene.size())))); };
  Pool<Bubble, Ref<Bubble>> pool(2, generate, [](Bubble& bubble) { bubble.say("destroy"); }, nothing, nothing);
  Bubble* taken = &pool.GetInstance();
  EXPECT_EQ(taken, scene[1].get());
  // Destroys both bubbles behind the pool's back. The next request must pass over the dead one at
  // rest and make another, numbered 0 because the scene is empty; Clean then has one bubble to
  // destroy.
  scene.clear();
  EXPECT_EQ(pool.GetInstance().number, 0) << "a new one";
  log.clear();
  pool.Clean();
  EXPECT_EQ(log, "destroy0 ");
}

TEST(Pool, ServesSeveralThreads) {
  struct Message : IPoolable {
    void OnDespawn() override { isInUse = false; }
    void OnSpawn() override { isInUse = true; }
    bool isInUse = false;
  };
  auto nothing = [](Message&) {};
  Pool<Message> pool(0, [] { return std::make_unique<Message>(); }, nothing, nothing, nothing);
  auto work = [&] {
    // A thread holds at most one message at a time, so two threads never need more than two. There
    // may be fewer if they do not overlap.
    for (int i = 0; i < 2000; ++i) EXPECT_TRUE(pool.ReturnInstance(pool.GetInstance()));
  };
  std::thread other(work);
  work();
  other.join();
  EXPECT_LE(pool.InstanceCount(), 2);
}
