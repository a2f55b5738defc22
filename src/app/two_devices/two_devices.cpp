#include "app/two_devices/two_devices.hpp"

#include <algorithm>
#include <deque>
#include <set>

#include "app/two_devices/played_device.hpp"
#include "kernel/random.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

namespace fs = std::filesystem;

constexpr int gemsAtFirst = 50, roundsBetweenReunions = 25;
constexpr const char *person = "robin", *other = "ada";
constexpr const char* wellAgain[] = {"disk 0", "network wifi",
                                     R"(sign-in {"delay": 0.02, "isSilent": false, "failure": ""})",
                                     R"(documents {"delay": 0.02, "isSilent": false, "failure": ""})"};

class Match {
 public:
  Match(const fs::path& folder, std::uint64_t seed, int devices, std::function<void(const std::string&)> faulty)
      : folder_(folder), random_(seed), faulty_(std::move(faulty)) {
    devices_.emplace_back(folder / "phone", folder / "cloud");
    devices_.emplace_back(folder / "tablet", folder / "cloud");
    for (int i = 2; i < devices; ++i) devices_.emplace_back(folder / ("device-" + toText(i + 1)), folder / "cloud");
  }

  TwoDevicesFigures run(int rounds) {
    guarded([this] { shareAccount(); });
    while (figures_.rounds < rounds && figures_.faults.empty()) {  // whatever follows one would only repeat it
      if (figures_.rounds++ % roundsBetweenReunions == 0)          // nothing waits on the old one any more
        guarded([this] { renew(devices_[random_.index(devices_.size())]); });
      guarded([this] { play(devices_[random_.index(devices_.size())]); });
      if (figures_.rounds % roundsBetweenReunions == 0 || figures_.rounds == rounds) guarded([this] { reunite(); });
    }
    figures_.purchases = int(allPurchases().size());
    return std::move(figures_);
  }

 private:
  using Purchases = std::multiset<std::string>;  // by their receipts

  void guarded(const std::function<void()>& part) {
    try {
      part();
    } catch (const std::exception& failure) {
      complain(failure.what());
    }
  }
  void complain(const std::string& fault) {
    faulty_(figures_.faults.emplace_back("round " + toText(figures_.rounds) + ", " + last_ + ": " + fault));
  }

  JsonNode tell(PlayedDevice& device, const std::string& command) {
    last_ = device.data().filename().string() + ": " + command;
    return device.ask(command);
  }
  void start(PlayedDevice& device, const std::vector<std::string>& atStart = {}) {
    last_ = device.data().filename().string() + " starts";
    for (const std::string& trouble : atStart) last_ += " with " + trouble;
    ++figures_.starts;
    device.start(atStart, figures_.starts);
  }
  void quit(PlayedDevice& device) {
    tell(device, "quit");
    device.cut();
  }

  /// Once more where the game begins anew instead, since the cloud knows a restaurant of his.
  void enter(PlayedDevice& device, const std::string& account) {
    bool isIn = false;
    for (int attempt = 0; attempt < 2 && !isIn; ++attempt) {
      isIn = tell(device, "enter " + account)["isIn"].truth();
      tell(device, "run 2");
    }
    if (!isIn) complain("nobody was signed in");
  }
  /// The first one brings another account, which it leaves for that of all.
  void shareAccount() {
    start(devices_[0]);
    enter(devices_[0], other);
    quit(devices_[0]);
    for (std::size_t i = devices_.size(); i-- > 0;) {
      start(devices_[i]);
      enter(devices_[i], person);
      quit(devices_[i]);
    }
  }

  /// He has a new one. There he buys before he signs in, so he leaves that restaurant for good.
  void renew(PlayedDevice& device) {
    if (device.isOn()) quit(device);
    device.replaceBy(folder_ / ("new-" + toText(++figures_.newDevices)));
    start(device);
    tell(device, "pay gems-100 2");
  }

  /// He deletes the game and installs it again, perhaps twice. There he is a guest, to whom the system gives back his
  /// account as soon as it can. He may buy before that.
  void installAnew(PlayedDevice& device) {
    // What he has taken along from another account is known to this device alone until the cloud has it.
    if (device.isOn()) quit(device);
    start(device);
    for (const char* step : {"run 3", "put-away 20", "run 3"}) tell(device, step);
    for (int times = random_.between(1, 2); times > 0; --times) {
      if (device.isOn()) quit(device);
      device.installAnew();
      ++figures_.installations;
      start(device, random_.chance(0.3) ? std::vector<std::string>{} : std::vector{trouble()});
      if (random_.chance(0.5)) tell(device, "network wifi");
      if (random_.chance(0.7)) tell(device, "pay gems-100 " + toText(random_.between(0.f, 4.f)));
      if (random_.chance(0.5)) tell(device, wellAgain[random_.index(std::size(wellAgain))]);
    }
  }

  void play(PlayedDevice& device) {
    if (random_.chance(0.06)) {
      installAnew(device);
    } else if (!device.isOn()) {
      start(device, random_.chance(0.5) ? std::vector<std::string>{} : std::vector{trouble()});
    } else if (random_.chance(0.1)) {
      ++figures_.cuts;
      const std::string command = next();
      last_ = device.data().filename().string() + " is cut at " + command;
      device.askAndCut(command, random_.between(0.f, 0.3f));
      if (random_.chance(0.1)) loseSaves(device);
      return;
    } else if (random_.chance(0.06)) {
      return quit(device);
    } else {
      tell(device, next());
      if (random_.chance(0.5)) return;  // the next one may come in its midst
    }
    look(device);
  }

  std::string next() {
    const int draw = random_.between(0, 99);
    const std::string pack = random_.chance(0.5) ? "gems-100 " : "gems-550 ";
    if (draw < 18) return "pay " + pack + toText(random_.between(0.f, 2.f));
    if (draw < 25) return "claim";
    if (draw < 42) return "console add-gem -" + toText(random_.between(1, 40));
    if (draw < 52) return "console add-gem " + toText(random_.between(1, 40));
    if (draw < 64) return random_.chance(0.5) ? "console switch-world ItalyWorld" : "console switch-world USWorld";
    if (draw < 72) return (random_.chance(0.5) ? "put-away " : "sleep ") + toText(random_.chance(0.7) ? 20 : 4000);
    if (draw < 80) return trouble();
    if (draw < 86) return wellAgain[random_.index(std::size(wellAgain))];
    if (draw < 89) return "play " + toText(random_.between(5, 40));
    if (draw < 94) {
      isOtherPlayed_ = true;
      const char* account = random_.chance(0.5) ? person : other;
      if (random_.chance(0.3)) return std::string("enter ") + account;
      return "enter-while-paying " + toText(random_.between(0.f, 6.f)) + ' ' + pack + account;
    }
    if (draw < 96) return "set-clock-by " + toText(random_.between(-30, 30));
    if (draw < 98) return "disk " + toText(random_.chance(0.4) ? 0 : random_.between(1, 6));
    if (random_.chance(0.2)) return random_.chance(0.5) ? "minimise" : "restore";
    return "run " + toText(random_.between(1, 8));
  }
  std::string trouble() {
    const char* troubles[] = {"network off",
                              R"(sign-in {"isSilent": true})",
                              R"(sign-in {"failure": "busy"})",
                              R"(sign-in {"delay": 6})",
                              R"(documents {"isSilent": true})",
                              R"(documents {"failure": "busy"})",
                              R"(documents {"delay": 1})",
                              R"(documents {"delay": 3})",
                              R"(store {"seconds": 4})"};
    return troubles[random_.index(std::size(troubles))];
  }

  /// As after a new installation to which the system has given back its accounts.
  void loseSaves(PlayedDevice& device) {
    last_ += " and loses its saves";
    fs::remove_all(device.data() / "Saves");
  }

  JsonNode look(PlayedDevice& device) {
    const std::string before = last_;
    JsonNode seen = tell(device, "look");
    last_ = before;
    const int sum = int(seen["sum"].integer().value_or(gemsAtFirst));
    if (sum != gemsAtFirst) complain("gems and what they bought have changed by " + toText(sum - gemsAtFirst));
    return seen;
  }

  std::set<std::string> allPurchases() {
    std::set<std::string> all;
    for (PlayedDevice& device : devices_) all.insert(device.purchases().begin(), device.purchases().end());
    return all;
  }

  void reunite() {
    ++figures_.reunions;
    if (std::exchange(isOtherPlayed_, false)) others_ = reuniteIn(other);
    Purchases there = reuniteIn(person);
    there.insert(others_.begin(), others_.end());
    for (const std::string& purchase : allPurchases())
      if (const auto times = there.count(purchase); times != 1)
        complain("the purchase " + purchase + " is there " + toText(int(times)) + " times");
  }
  /// Each in turn has a good line, until the cloud and all have the same. Answers what this account has ever bought.
  Purchases reuniteIn(const std::string& account) {
    std::int64_t furthest = 0;
    Purchases known;
    for (std::size_t visit = 0; visit < 2 * devices_.size() - 1; ++visit) {
      PlayedDevice& device = devices_[visit % devices_.size()];
      if (device.isOn()) quit(device);  // one that has long been refused by the cloud would try again only in a minute
      start(device);
      for (const char* remedy : wellAgain) tell(device, remedy);
      tell(device, "run 3");
      enter(device, account);
      tell(device, "put-away 20");
      tell(device, "run 3");
      const JsonNode seen = look(device);
      if (!seen["isPlaying"].truth()) complain("the game does not begin");
      const std::int64_t progress = seen["progress"].integer().value_or(0);
      Purchases purchases;
      for (const JsonNode& purchase : seen["purchases"].items()) purchases.emplace(purchase.text());
      if (visit >= devices_.size()) {
        if (progress < furthest) complain("the copy that got further has lost");
        if (purchases != known) complain("the devices know of different purchases");
      }
      furthest = std::max(furthest, progress);
      known = std::move(purchases);
      quit(device);
    }
    return known;
  }

  fs::path folder_;
  Random random_;
  std::deque<PlayedDevice> devices_;
  std::function<void(const std::string&)> faulty_;
  TwoDevicesFigures figures_;
  std::string last_;
  bool isOtherPlayed_ = false;  // since the last reunion, or ordered in
  Purchases others_;            // of the other account
};

}  // namespace

TwoDevicesFigures playTwoDevices(const fs::path& folder, int rounds, std::uint64_t seed,
                                 std::function<void(const std::string&)> faulty, int devices) {
  return Match(folder, seed, devices, std::move(faulty)).run(rounds);
}

}  // namespace ladle
