// A player without a plan, who does what no test has thought of.
#include <algorithm>
#include <fstream>

#include <glm/common.hpp>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/driver/keys.hpp"
#include "app/host/host.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

constexpr const char* ownError = "Raised while wandering";

/// Thinks of commands. The same seed and the same game give the same ones.
class Wanderer {
 public:
  Wanderer(Driver& driver, std::uint64_t seed) : driver_(driver), random_(seed) {}

  std::string next() {
    int draw = random_.between(0, 999);
    auto inThousand = [&](int times) { return (draw -= times) < 0; };
    if (inThousand(6)) return "away " + oneOf({"0", "20", "600", "7200", "90000", "3000000"});
    if (inThousand(6)) return "error 1 " + std::string(ownError);         // some later touch finds "Try again"
    if (inThousand(6)) return "put-away " + oneOf({"0", "600", "7200"});  // the longest reloads
    if (inThousand(15) && mayCheat()) return "console " + oneOf({"add-gold 5000", "add-gem 50", "add-currency XP 100"});
    if (inThousand(100)) return "run " + oneOf({"0.02", "0.1", "0.3", "0.5", "2"});
    if (inThousand(40)) return "drag " + anywhere() + " " + anywhere() + " 0.1";
    if (inThousand(10)) return "pinch " + oneOf({"0.5", "2"});
    if (inThousand(10)) return "wheel " + anywhere() + " " + oneOf({"-3", "3"});
    if (inThousand(20)) return "hold " + onSomething() + " 0.8";
    return "tap " + (inThousand(100) ? anywhere() : onSomething());
  }

 private:
  bool mayCheat() const {
    return driver_.host().activeWorld() && driver_.settings().build != BuildType::CustomerRelease;
  }
  std::string oneOf(std::initializer_list<const char*> all) { return all.begin()[random_.index(all.size())]; }
  std::string anywhere() { return point(false); }
  std::string onSomething() { return point(true); }

  /// Never on the developers' screen, whose buttons ask for what cannot be had.
  std::string point(bool isAimed) {
    const auto all = touchables(driver_.host());
    for (;; isAimed = isAimed && random_.chance(0.9)) {
      glm::vec2 at = driver_.host().stage().screen() * glm::vec2{random_.unit(), random_.unit()};
      if (isAimed && !all.empty()) {
        auto& one = all[random_.index(all.size())];
        at = one.corner + one.size / 2.f;
      }
      at = glm::round(at);
      auto isInTheWay = [at](const Interface::Touchable& one) {
        return glm::clamp(at, one.corner, one.corner + one.size) == at &&
               one.object->path().find("/DebugUI/") != std::string::npos;
      };
      if (std::ranges::none_of(all, isInTheWay)) return toText(int(at.x)) + " " + toText(int(at.y));
    }
  }

  Driver& driver_;
  Random random_;
};

void wander(Driver& driver, Words& words, JsonNode& answer) {
  const int steps = saturate<int>(words.number("STEPS"));
  Wanderer wanderer(driver, saturate<int>(words.number("SEED")));
  std::ofstream trail;
  if (!words.isEmpty()) trail.open(words.next("FILE"));
  std::vector<std::string> faults;
  for (int step = 1; step <= steps; ++step) {
    const std::string command = wanderer.next();
    trail << command << std::endl;  // before it can end the process
    auto note = [&](std::string_view fault) {
      faults.push_back("step " + toText(step) + ", " + command + ": " + std::string(fault));
    };
    if (JsonNode result = JsonNode::parse(driver.answer(command)); !result["ok"].truth()) note(result["error"].text());
    for (auto& error : driver.takeErrors())
      if (error.find(ownError) == error.npos) note(error);
    if (driver.isOver()) break;
  }
  answer.set("faults", listOf(faults));
}

const Commands commands{{"wander", "STEPS SEED [FILE]", wander}};

}  // namespace
}  // namespace ladle
