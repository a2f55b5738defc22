/*
 * Keeps a player busy for a given time by asking his habits, again and again, whether they have
 * something to do. play enters a world and calls lookRound, which goes through the practices in
 * order and stops at the first that acts. follow turns a Mishap into a note and a later try,
 * WorldLeft rises to play, which enters the next world, and the error from giveUp ends it all.
 */
#include "app/player/player.hpp"

#include <algorithm>
#include <tuple>

#include "game/universe/world_manager.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_map/ui/saga_map_icon_mono.hpp"
#include "kernel/text.hpp"

namespace ladle::player {
namespace {

constexpr int mostMishapsInARow = 12, mostScreensInARow = 60;

}  // namespace

// The list is built at the first call, so it is ready for static objects in other files, whatever
// order they are initialised in.
std::vector<KnownHabit>& knownHabits() {
  static std::vector<KnownHabit> all;
  return all;
}

Player::Player(Host& host, Choices choices, std::uint64_t seed)
    : Hands(host), begin_(host.loop().clock().unscaledTime()), unasked_(std::move(choices)), random_(seed) {
  // Turn and then name fix the order, which lookRound relies on for precedence; registration order
  // has no say.
  std::ranges::sort(knownHabits(), {}, [](const KnownHabit& one) { return std::tie(one.turn, one.name); });
  // Habits take their choices out of unasked_ while they are made, so whatever is left afterwards
  // was asked for by none, such as a misspelt name.
  for (auto& known : knownHabits()) practices_.push_back({known.name, known.turn, known.make(*this)});
  if (!unasked_.empty()) throw std::invalid_argument("the player has no choice \"" + unasked_.begin()->first + '"');
}

void Player::play(double seconds) {
  for (const double end = now() + seconds;;) {
    if (!enterWorld()) giveUp("no world opens");
    try {
      // Inside the try, so if the world ends while he clears the view, he enters the next one and
      // clears that.
      if (now() >= end) return clearTheView();
      if (!lookRound(Turn::Leisure)) wait(1);
    } catch (const WorldLeft&) {
      continue;
    }
  }
}

bool Player::lookRound(Turn last) {
  return std::ranges::any_of(practices_, [&](Practice& one) { return one.turn <= last && follow(one); });
}

bool Player::follow(Practice& practice) {
  try {
    const bool hasActed = practice.habit->act(*this);
    practice.mishapsInARow = 0;
    if (hasActed) wait(0.1);
    return hasActed;
  } catch (const Mishap& mishap) {
    const std::string what = practice.name + ": " + mishap.what();
    // giveUp throws a plain runtime_error, not a Mishap, so it leaves follow and is not counted as
    // one more mishap.
    if (++practice.mishapsInARow == mostMishapsInARow) giveUp(what);
    const Object* screen = uppermost();
    mishaps_.push_back("second " + toText(int(now())) + ", " + what + (screen ? ", and saw " + screen->name() : ""));
    wait(1);
    // A mishap counts as having acted, so the next round starts again with the most pressing
    // habit.
    return true;
  }
}

std::vector<const Habit*> Player::habits() const {
  std::vector<const Habit*> all;
  for (auto& one : practices_) all.push_back(one.habit.get());
  return all;
}

void Player::clearTheView() {
  for (int screens = 0; lookRound(Turn::Dismiss); ++screens)
    if (screens == mostScreensInARow) giveUp("screens keep coming");
}

void Player::open(const std::string& screen, const std::string& button) {
  // Must come before clearTheView, which would close the very screen that is wanted.
  if (isUppermost(screen)) return;
  clearTheView();
  tap("InGame/" + button);
  expect(button + " to open " + screen, [&] { return isUppermost(screen) && canTap(screen); });
}

std::string Player::choice(const std::string& name, std::initializer_list<std::string> values) {
  // Extracting removes the entry, which is how the constructor knows what nobody asked for.
  // Without an entry the first value is the default.
  const auto told = unasked_.extract(name);
  if (!told) return *values.begin();
  if (!std::ranges::count(values, told.mapped()))
    throw std::invalid_argument(name + " may be " + join(std::vector(values), " or "));
  return told.mapped();
}

void Player::travelTo(std::string destination) {
  // Looked up anew at each call; it gives null while the icon is not there, which canTap accepts.
  auto house = [&]() -> Object* {
    for (auto* icon : all<world::SagaMapIconMono>())
      if (icon->WorldId() == destination) return icon->object().find("Button");
    return nullptr;
  };
  tap("InGame/Footer/Buttons/Worlds");
  expect(destination + " on the map", [&] { return canTap(house()); }, 15);
  // Noted before the tap, because WorldLeft may be thrown from any wait after it.
  noteDone("travel to " + destination);
  tap(*house());
  const std::string go = "Worlds/GoPopup/Panel/Body/Go";
  if (waitUntil([&] { return canTap(go); }, 1)) tap(go);
  // Arriving shows itself as WorldLeft from this wait, caught in play; the Mishap below is reached
  // only if the world stays.
  wait(60);  // which ends with this world
  throw Mishap("expected to arrive in " + destination);
}

void Player::noteBought(std::string what, const CurrencyValue& price) {
  purchases_.push_back({now(), std::move(what), price, get<world::LevelAccessor>().Level()});
}

void Player::giveUp(const std::string& why) const {
  const Object* screen = uppermost();
  throw std::runtime_error("the player is stuck at second " + toText(int(now())) +
                           (screen ? ", before the screen " + screen->name() : "") + ": " + why);
}

double Player::now() const {
  return host_.loop().clock().unscaledTime() - begin_;
}

Container& Player::world() const {
  if (!host_.activeWorld()) throw WorldLeft();
  return host_.activeWorld()->World();
}

}  // namespace ladle::player
