// The life of a waiter, as hundreds of the game's characters live it: an endless loop of jobs that starts anew, inside
// a call of the old one, whenever somebody hands over another job.
#include <deque>
#include <string>

#include <gtest/gtest.h>

#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

using namespace ladle;

namespace {

class Waiter;

struct Dispatcher {
  std::deque<std::string> tables;
  std::vector<Ref<Waiter>> waiters;
  void callTable(std::string table);
  void offerTo(Waiter& waiter);
};

class Waiter : public Lifetime {
 public:
  Waiter(Dispatcher& dispatcher, std::string& told) : dispatcher_(dispatcher), told_(told) {
    dispatcher.waiters.emplace_back(*this);
    newJob_ = newJob.add(this, &Waiter::restart);
    restart();
  }
  bool isAvailable() const { return table_.empty(); }
  void assign(std::string table) {
    table_ = std::move(table);
    newJob();  // the running loop ends and the next one begins before this call returns
  }
  Event<> newJob;

 private:
  void restart() {
    run_.cancel();
    run_ = CancelSource{token()};
    live(run_.token()).forget();
  }

  Task<> live(CancelToken run) {
    while (true) {
      if (isAvailable()) {
        dispatcher_.offerTo(*this);
        if (run.isCancelled()) co_return;  // the offer was taken: a newer loop serves it
        told_ += "wait ";
        co_await nextFrameWhen([this] { return !isAvailable(); }, run);
      }
      told_ += "to " + table_ + " ";
      co_await walk(2, run);
      told_ += "order " + table_ + " ";
      co_await seconds(1, run);
      table_.clear();
    }
  }
  Task<> walk(double time, CancelToken run) { co_await seconds(time, run); }

  Dispatcher& dispatcher_;
  std::string& told_;
  std::string table_;
  CancelSource run_;
  Subscription newJob_;
};

void Dispatcher::callTable(std::string table) {
  tables.push_back(std::move(table));
  for (auto& waiter : waiters)
    if (waiter && waiter->isAvailable()) return offerTo(*waiter);
}
void Dispatcher::offerTo(Waiter& waiter) {
  if (tables.empty()) return;
  std::string next = std::move(tables.front());
  tables.pop_front();
  waiter.assign(std::move(next));
}

TEST(WaiterLoop, OnlyTheNewestRunActs) {
  Loop loop(std::make_unique<VirtualClock>());
  Dispatcher dispatcher;
  std::string told;
  auto waiter = makeOwned<Waiter>(dispatcher, told);
  loop.run(1);
  dispatcher.callTable("A");
  dispatcher.callTable("B");  // waits until he is free
  loop.run(10);
  EXPECT_EQ(told, "wait to A order A to B order B wait ");

  told.clear();
  dispatcher.callTable("C");
  loop.run(1);
  waiter.reset();  // on his way: nothing of his loop runs any more
  dispatcher.callTable("D");
  loop.run(10);
  EXPECT_EQ(told, "to C ");
  EXPECT_EQ(dispatcher.tables.size(), 1u);
}

}  // namespace
