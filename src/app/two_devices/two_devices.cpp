#include "app/two_devices/two_devices.hpp"

#include <algorithm>
#include <array>
#include <set>

#include "app/two_devices/played_device.hpp"
#include "kernel/random.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

namespace fs = std::filesystem;

constexpr int gemsAtFirst = 50, roundsBetweenReunions = 25;
constexpr const char* wellAgain[] = {"network wifi", R"(documents {"delay": 0.02, "isSilent": false, "failure": ""})"};

class Match {
 public:
  Match(const fs::path& folder, std::uint64_t seed, std::function<void(const std::string&)> faulty)
      : random_(seed),
        devices_{{{folder / "phone", folder / "cloud"}, {folder / "tablet", folder / "cloud"}}},
        faulty_(std::move(faulty)) {}

  TwoDevicesFigures run(int rounds) {
    guarded([this] { shareAccount(); });
    while (figures_.rounds < rounds && figures_.faults.empty()) {  // whatever follows one would only repeat it
      ++figures_.rounds;
      guarded([this] { play(devices_[random_.index(devices_.size())]); });
      if (figures_.rounds % roundsBetweenReunions == 0 || figures_.rounds == rounds) guarded([this] { reunite(); });
    }
    figures_.purchases = int(allPurchases().size());
    return std::move(figures_);
  }

 private:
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

  void shareAccount() {
    for (PlayedDevice& device : devices_) {
      start(device);
      if (!tell(device, "enter robin")["isDone"].truth()) complain("nobody was signed in");
      tell(device, "run 2");
      quit(device);
    }
  }

  void play(PlayedDevice& device) {
    if (!device.isOn()) {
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
    }
    look(device);
  }

  std::string next() {
    const int draw = random_.between(0, 99);
    if (draw < 15) return "pay " + std::string(random_.chance(0.5) ? "gems-100" : "gems-550");
    if (draw < 25) return "claim";
    if (draw < 42) return "console add-gem -" + toText(random_.between(1, 40));
    if (draw < 52) return "console add-gem " + toText(random_.between(1, 40));
    if (draw < 64) return random_.chance(0.5) ? "console switch-world ItalyWorld" : "console switch-world USWorld";
    if (draw < 72) return "put-away " + toText(random_.chance(0.8) ? 20 : 400);
    if (draw < 80) return trouble();
    if (draw < 86) return wellAgain[random_.index(std::size(wellAgain))];
    return "run " + toText(random_.between(1, 8));
  }
  std::string trouble() {
    const char* troubles[] = {"network off", R"(documents {"isSilent": true})", R"(documents {"failure": "busy"})",
                              R"(documents {"delay": 1})", R"(documents {"delay": 3})"};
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

  /// Each in turn has a good line, until the cloud and both have the same.
  void reunite() {
    ++figures_.reunions;
    std::int64_t furthest = 0;
    for (int visit = 0; visit < 4; ++visit) {
      PlayedDevice& device = devices_[visit % 2];
      if (device.isOn()) quit(device);  // one that has long been refused by the cloud would try again only in a minute
      start(device);
      for (const char* remedy : wellAgain) tell(device, remedy);
      tell(device, "run 3");
      tell(device, "put-away 20");
      tell(device, "run 3");
      const JsonNode seen = look(device);
      if (!seen["isPlaying"].truth()) complain("the game does not begin");
      furthest = std::max(furthest, seen["progress"].integer().value_or(0));
      if (visit >= 2) compare(seen, furthest);
      quit(device);
    }
  }
  void compare(const JsonNode& seen, std::int64_t furthest) {
    if (seen["progress"].integer().value_or(0) < furthest) complain("the copy that got further has lost");
    std::multiset<std::string> there;
    for (const JsonNode& purchase : seen["purchases"].items()) there.emplace(purchase.text());
    const std::set<std::string> paid = allPurchases();
    for (const std::string& purchase : paid)
      if (const auto times = there.count(purchase); times != 1)
        complain("the purchase " + purchase + " is there " + toText(int(times)) + " times");
  }

  Random random_;
  std::array<PlayedDevice, 2> devices_;
  std::function<void(const std::string&)> faulty_;
  TwoDevicesFigures figures_;
  std::string last_;
};

}  // namespace

TwoDevicesFigures playTwoDevices(const fs::path& folder, int rounds, std::uint64_t seed,
                                 std::function<void(const std::string&)> faulty) {
  return Match(folder, seed, std::move(faulty)).run(rounds);
}

}  // namespace ladle
