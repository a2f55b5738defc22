#include "app/driver/wanderer.hpp"

#include <algorithm>
#include <iterator>
#include <utility>

#include <glm/common.hpp>

#include "app/driver/driver.hpp"
#include "app/host/finger.hpp"
#include "app/host/host.hpp"
#include "engine/device/preferences.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"
#include "services/online/player_id.hpp"

namespace ladle {
namespace {

constexpr const char* ownError = "Raised while wandering";

// Random touches leave any screen much sooner, and every wait for a service has ended by then.
constexpr int mostStepsFromHome = 400;
constexpr double longestFromHome = 180;

/// What the log calls an error and is none: the player has to be told when a service fails.
constexpr const char* expected[] = {ownError, "Please try again with a stable internet connection",
                                    "Error Occurred When Saving to Server", "CloudLogSender: Failed to push document",
                                    "completed unsuccessful",
                                    "The saves of the account that was signed in to are out of reach",
                                    // Only the console begins an event anew while the player looks at its page.
                                    "shouldn't have been opened with state SilentTimer"};

/// Ways in which a service can fail, each with what mends it.
constexpr std::pair<const char*, const char*> troubles[] = {
    {"network off", "network wifi"},
    {R"(store {"isSilent": true})", R"(store {"isSilent": false})"},
    {R"(store {"failure": "busy"})", R"(store {"failure": ""})"},
    {R"(store {"refuses": true})", R"(store {"refuses": false})"},
    {R"(store {"seconds": 40})", R"(store {"seconds": 0.6})"},
    {R"(ads {"isSilent": true})", R"(ads {"isSilent": false})"},
    {R"(ads {"hasNone": true})", R"(ads {"hasNone": false})"},
    {R"(ads {"failsToShow": true})", R"(ads {"failsToShow": false})"},
    {R"(ads {"delay": 20})", R"(ads {"delay": 0.02})"},
    {R"(cloud {"isDown": true})", R"(cloud {"isDown": false})"},
    {R"(cloud {"delay": 8})", R"(cloud {"delay": 0})"},
    {R"(cloud {"bytesPerSecond": 50000})", R"(cloud {"bytesPerSecond": 100000000})"},
    {R"(cloud {"bytesUntilCut": 10000})", R"(cloud {"bytesUntilCut": -1})"},
    {R"(documents {"isSilent": true})", R"(documents {"isSilent": false})"},
    {R"(documents {"failure": "busy"})", R"(documents {"failure": ""})"},
    {R"(documents {"delay": 6})", R"(documents {"delay": 0.02})"},
    {R"(sign-in {"isSilent": true})", R"(sign-in {"isSilent": false})"},
    {R"(sign-in {"failure": "busy"})", R"(sign-in {"failure": ""})"},
    {R"(sign-in {"delay": 12})", R"(sign-in {"delay": 0.02})"},
    {R"(social {"isSilent": true})", R"(social {"isSilent": false})"},
    {R"(social {"failure": "busy"})", R"(social {"failure": ""})"},
    {R"(remote-config {"isSilent": true})", R"(remote-config {"isSilent": false})"},
    {R"(geolocation {"isDown": true})", R"(geolocation {"isDown": false})"},
    {R"(push {"isSilent": true})", R"(push {"isSilent": false})"},
    {R"(analytics {"failure": "busy"})", R"(analytics {"failure": ""})"},
    {R"(attribution {"isSilent": true})", R"(attribution {"isSilent": false})"},
    // The next starts have it from their first moment.
    {"at-start network off", "at-start"},
    {R"(at-start documents {"isSilent": true})", "at-start"},
    {R"(at-start sign-in {"isSilent": true})", "at-start"},
    {R"(at-start cloud {"isDown": true})", "at-start"},
};

glm::vec2 middleOf(const Interface::Touchable& one) {
  return glm::round(one.corner + one.size / 2.f);
}
std::string inWords(glm::vec2 at) {
  return toText(int(at.x)) + " " + toText(int(at.y));
}

}  // namespace

std::string Wanderer::next() {
  if (stepsToAccount_ > 0 && stepsToAccount_--) return towardsAnotherAccount();
  if (isOtherFingerDown() && random_.chance(0.3))
    return random_.chance(0.5) ? "finger 1 up" : "finger 1 to " + point(false);
  int draw = random_.between(0, 999);
  auto inThousand = [&](int times) { return (draw -= times) < 0; };
  const bool isUnlucky = luck_ == Luck::Bad;
  // A silent cloud may rightly keep him out, but not once it answers again.
  if (stepsFromHome_ > mostStepsFromHome / 2 && !remedies_.empty()) return remedy();
  if (inThousand(isUnlucky ? 12 : 18)) return change();
  if (isUnlucky && inThousand(25)) return trouble();
  if (isUnlucky && inThousand(20) && mayCheat()) return turn();
  if (isUnlucky && inThousand(2)) stepsToAccount_ = 12;
  if (inThousand(15) && mayCheat()) return gift();
  if (inThousand(100)) return "run " + oneOf({"0.02", "0.1", "0.3", "0.5", "2", "6"});
  if (inThousand(40)) return "drag " + point(false) + " " + point(false) + " 0.1";
  if (inThousand(10)) return "pinch " + oneOf({"0.5", "2"});
  if (inThousand(10)) return "wheel " + point(false) + " " + oneOf({"-3", "3"});
  if (inThousand(20)) return "finger 1 down " + point(true);  // and stays while he does other things
  if (inThousand(20)) return "hold " + point(true) + " 0.8";
  return "tap " + point(!random_.chance(0.1));
}

bool Wanderer::isOtherFingerDown() const {
  return std::ranges::any_of(driver_.host().input().touches(),
                             [](const Touch& touch) { return touch.finger == 1 && touch.isDown(); });
}

std::string Wanderer::towardsAnotherWorld() {
  if (!mayCheat()) return next();
  return "console switch-world " + oneOf({"USWorld", "ItalyWorld", "JapanWorld", "PRWorld"});
}

/// The next touch of the way there.
std::string Wanderer::towardsAnotherAccount() {
  const auto all = touchables(driver_.host());
  auto at = [&](const char* place) {
    std::vector<Interface::Touchable> found;
    std::ranges::copy_if(all, std::back_inserter(found), [place](auto& one) {
      return one.isEnabled && one.object->path().find(place) != std::string::npos;
    });
    return found;
  };
  for (const char* step : {"/Panel/Body/Replace", "/People/", "/Social/SignIn", "/Social/Linked/Unlink"})
    if (const auto there = at(step); !there.empty())
      return "tap " + inWords(middleOf(there[random_.index(there.size())]));
  if (!at("/Screens/Account/").empty()) return "run 0.3";  // he is being signed in
  const auto settings = at("/Gear/Settings");
  return "tap " + (settings.empty() ? point(true) : inWords(middleOf(settings.front())));
}

/// The game is left, put away or stopped by an error.
std::string Wanderer::change() {
  switch (random_.between(0, 2)) {
    case 0:
      return "away " + oneOf({"0", "20", "600", "7200", "90000", "3000000"});
    case 1:
      return oneOf({"put-away ", "sleep "}) + oneOf({"0", "240", "7200"});  // the longest reloads
    default:
      return "error 1 " + std::string(ownError);  // some later touch finds "Try again"
  }
}

std::string Wanderer::trouble() {
  if (!remedies_.empty() && random_.chance(0.6)) return remedy();
  const auto& [trouble, remedy] = troubles[random_.index(std::size(troubles))];
  remedies_.emplace_back(remedy);
  return trouble;
}

std::string Wanderer::remedy() {
  std::swap(remedies_[random_.index(remedies_.size())], remedies_.back());
  std::string remedy = std::move(remedies_.back());
  remedies_.pop_back();
  return remedy;
}

/// What would take a player days, a friend, or money.
std::string Wanderer::gift() {
  return "console " +
         oneOf({"add-gold 5000", "add-gold 1000000000", "add-gem 50", "add-gem 500", "add-currency XP 100"});
}

/// Other worlds, events and languages, and whoever comes only now and then.
std::string Wanderer::turn() {
  if (random_.chance(0.2)) return towardsAnotherWorld();
  return "console " + oneOf({"trigger-event-world", "hurry-event-worlds", "set-locale en", "set-locale de",
                             "set-locale ja", "trigger-offer Starter", "trigger-offer NightShift",
                             "trigger-offer Weekend", "offer-boost Cook", "offer-boost Gourmet", "offer-boost Cutter",
                             "offer-boost Jukebox", "offer-boost VIP", "offer-boost Stock", "send-inspector",
                             "send-mouse", "skip-missions 1", "ask-for-review", "switch-decoration-mode"});
}

/// Not in a change of accounts, during which a player can touch nothing, and what he is leaving is no longer saved.
bool Wanderer::mayCheat() const {
  const auto* world = driver_.host().activeWorld();
  Container& project = driver_.host().container();
  return world && driver_.settings().build != BuildType::CustomerRelease &&
         !project.get<Preferences>().has(zeph::AccountSwitch::LeavingKey) &&
         world->UserIdentifier() == project.get<zeph::IZephIDManager>().ZephID();
}

/// Aimed at something that can be touched, or anywhere on the screen; never on the developers' own, whose buttons ask
/// for what cannot be had.
std::string Wanderer::point(bool isAimed) {
  const auto all = touchables(driver_.host());
  const glm::vec2 screen = driver_.host().stage().screen();
  for (;; isAimed = isAimed && random_.chance(0.9)) {
    glm::vec2 at = glm::round(screen * glm::vec2{random_.unit(), random_.unit()});
    if (isAimed && !all.empty()) at = middleOf(all[random_.index(all.size())]);
    auto isInTheWay = [at](const Interface::Touchable& one) {
      const std::string path = one.object->path();
      return glm::clamp(at, one.corner, one.corner + one.size) == at &&
             (path.find("/DebugUI/") != path.npos || path.find("/ClearData") != path.npos);
    };
    if (glm::clamp(at, {}, screen) == at && std::ranges::none_of(all, isInTheWay)) return inWords(at);
  }
}

std::vector<std::string> Wanderer::obey(const std::string& command) {
  std::vector<std::string> faults;
  if (JsonNode result = JsonNode::parse(driver_.answer(command)); !result["ok"].truth())
    faults.emplace_back(result["error"].text());
  for (auto& error : driver_.takeErrors()) {
    auto isIn = [&](const char* text) { return error.find(text) != error.npos; };
    if (std::ranges::none_of(expected, isIn)) faults.push_back(error);
  }
  if (driver_.isOver()) return faults;
  if (std::string fault = captivity(); !fault.empty()) faults.push_back(std::move(fault));
  return faults;
}

std::string Wanderer::captivity() {
  Host& host = driver_.host();
  const auto all = touchables(host);
  auto isOfHome = [](const Interface::Touchable& one) {
    return one.isEnabled && one.object->path().find("/InGame/") != std::string::npos;
  };
  const double now = host.loop().clock().unscaledTime();
  if (std::ranges::any_of(all, isOfHome) || now < leftHome_) {  // the clock begins anew with the game
    stepsFromHome_ = 0;
    leftHome_ = now;
  }
  if (++stepsFromHome_ < mostStepsFromHome || now < leftHome_ + longestFromHome) return "";
  stepsFromHome_ = 0;
  std::string fault = "no way out for " + toText(int(now - leftHome_)) + " seconds";
  for (auto& one : all) fault += ", " + one.object->path();
  return fault;
}

}  // namespace ladle
