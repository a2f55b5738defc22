// The manager of a world's screens: it opens them by name with data of exactly the type they expect, closes others by
// rule while their callbacks close and open more, and holds back a queue of popups while a full screen is open.
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "kernel/clock.hpp"
#include "kernel/completion.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

using namespace ladle;

namespace {

// A static screen, such as the Hud, is shown while no other is open. The manager opens it when it
// is added and again whenever the last open screen closes, with a close function that does
// nothing.
struct IScreen {
  virtual ~IScreen() = default;
  virtual bool isStatic() const { return false; }
  virtual void opened(std::function<void()>) {}
  virtual void closed() {}
};
// The type of the data is part of the screen's type, which lets the manager check it with a cast
// at run time.
template <class Data>
struct IDataScreen : IScreen {
  virtual void openedWith(const Data& data, std::function<void()> close) = 0;
};

class ScreenManager {
 public:
  INJECTED(ScreenManager, ()) {}

  void add(std::string name, Ref<IScreen> screen) {
    // A name that is taken throws, and emplace leaves the first screen in place.
    if (!screens_.emplace(name, screen).second) throw std::logic_error("two screens are called " + name);
    if (screen->isStatic()) screen->opened([] {});
  }
  void request(const std::string& name) {
    // Looking the screen up first means that an unknown name throws before any open screen has
    // been closed.
    IScreen& screen = find(name);
    // This also enters the name in open_ before the screen opens, so a screen may call its close
    // function from within opened().
    clear(name);
    screen.opened(closer(name));
  }
  template <class Data>
  void request(const std::string& name, const Data& data) {
    // The data must match exactly: a double for a screen of int finds no IDataScreen<double> and
    // throws, with no conversion.
    auto* screen = dynamic_cast<IDataScreen<Data>*>(&find(name));
    if (!screen) throw std::invalid_argument("invalid data for " + name);
    clear(name);
    screen->openedWith(data, closer(name));
  }
  void close(const std::string& name) {
    // The name is taken out before any callback runs. A second close, be it from closed() or from
    // a timer that fires late, finds nothing and returns.
    if (!std::erase(open_, name)) return;
    // The static screens come back before the closed screen hears of it, hence "hud shop-closed"
    // in the test.
    if (open_.empty())
      for (auto& [other, screen] : screens_)
        if (screen && screen->isStatic()) screen->opened([] {});
    if (auto& screen = screens_[name]) screen->closed();
  }
  bool isAnyOpen() const { return !open_.empty(); }

 private:
  IScreen& find(const std::string& name) {
    // A Ref doesn't keep its screen alive and is empty once the screen is gone, so a destroyed
    // screen counts as unknown though its name stays in the map.
    auto found = screens_.find(name);
    if (found == screens_.end() || !found->second) throw std::invalid_argument("there is no screen " + name);
    return *found->second;
  }
  void clear(const std::string& name) {
    // The loop runs over a copy, because close() erases from open_ and its callbacks may open or
    // close more.
    auto open = open_;
    for (auto& other : open) close(other);
    open_.push_back(name);
  }
  std::function<void()> closer(const std::string& name) {
    // The name is copied but the manager is only pointed to, so it must outlive the functions it
    // hands out.
    return [this, name] { close(name); };
  }
  std::map<std::string, Ref<IScreen>> screens_;
  std::vector<std::string> open_;
};

std::string told;

struct Hud : Lifetime, IScreen {
  bool isStatic() const override { return true; }
  void opened(std::function<void()>) override { told += "hud "; }
};
struct Shop : Lifetime, IScreen {
  void opened(std::function<void()> close) override {
    told += "shop ";
    browse(std::move(close)).forget();
  }
  void closed() override { told += "shop-closed "; }
  Task<> browse(std::function<void()> close) {
    co_await seconds(2);
    close();
  }
};
struct Reward : Lifetime, IDataScreen<int> {
  std::function<void()> close;
  void openedWith(const int& coins, std::function<void()> closeIt) override {
    told += "reward" + std::to_string(coins) + " ";
    close = std::move(closeIt);
  }
  void closed() override { told += "reward-closed "; }
};
/// Shows one popup after the other, each when nothing else is open.
struct Popups : Lifetime {
  explicit Popups(ScreenManager& screens) : screens(screens) {}
  ScreenManager& screens;
  Task<> show(std::vector<int> rewards) {
    for (int coins : rewards) {
      // An opened reward makes isAnyOpen() true, so the next round waits here until it is closed.
      co_await nextFrameWhen([this] { return !screens.isAnyOpen(); });
      screens.request("reward", coins);
    }
  }
};

TEST(ScreenManagerShape, OpensClosesAndQueues) {
  Loop loop(std::make_unique<VirtualClock>());
  Container world;
  world.bind<ScreenManager>();
  auto& screens = world.get<ScreenManager>();
  auto hud = makeOwned<Hud>();
  auto shop = makeOwned<Shop>();
  auto reward = makeOwned<Reward>();
  screens.add("hud", Ref<IScreen>(hud.get()));
  screens.add("shop", Ref<IScreen>(shop.get()));
  screens.add("reward", Ref<IScreen>(reward.get()));
  EXPECT_THROW(screens.add("hud", Ref<IScreen>(hud.get())), std::logic_error);
  EXPECT_THROW(screens.request("reward", 2.5), std::invalid_argument);
  EXPECT_THROW(screens.request("map"), std::invalid_argument);
  EXPECT_EQ(told, "hud ");

  told.clear();
  auto popups = makeOwned<Popups>(screens);
  screens.request("shop");
  popups->show({5, 7}).forget();
  loop.run(1);
  EXPECT_EQ(told, "shop ");
  // The shop closes itself after 2 s, which brings back the hud. The queue sees that nothing is
  // open and shows the first reward, while 7 goes on waiting.
  loop.run(2);
  EXPECT_EQ(told, "shop hud shop-closed reward5 ");
  // Only this call closes the reward, and the 7 follows once the queue looks again.
  reward->close();
  loop.run(1);
  EXPECT_EQ(told, "shop hud shop-closed reward5 hud reward-closed reward7 ");
  shop.reset();
  EXPECT_THROW(screens.request("shop"), std::invalid_argument);
}

}  // namespace
