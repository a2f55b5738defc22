#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ladle::player {

class Player;
struct Forecast;
struct Wish;

/// Which habits come first.
enum class Turn {
  Urgent,    // whatever is on the screen: an advertisement, a pointing hand
  Answer,    // a screen that wants more than to be closed
  Dismiss,   // any other screen. All later turns find the restaurant in plain view.
  Chore,     // what is to be had for a tap
  Shopping,  // what costs coins
  Leisure,   // when there is nothing else to do
};

/// What the player knows about one feature of the game. It lives as long as he plays, also from one world to the next,
/// so it keeps nothing of a world.
class Habit {
 public:
  virtual ~Habit() = default;
  /// False, and at once, if there is nothing to do. It may leave screens open.
  virtual bool act(Player& player) = 0;

  // For a feature that has a say in what he serves and buys
  virtual void addDemands(const Player&, Forecast&) const {}
  virtual void addWishes(Player&, const Forecast& /*present*/, std::vector<Wish>&) const {}
};

struct KnownHabit {
  std::string name;
  Turn turn;
  std::function<std::unique_ptr<Habit>(Player&)> make;
};
std::vector<KnownHabit>& knownHabits();

/// Teaches a habit by being there, so that no list has to name it. Its constructor may take the player.
///
///   const Learned<Tips> tips{"tips", Turn::Chore};
template <std::derived_from<Habit> T>
struct Learned {
  Learned(const char* name, Turn turn) {
    knownHabits().push_back({name, turn, [](Player& player) {
                               if constexpr (std::constructible_from<T, Player&>)
                                 return std::make_unique<T>(player);
                               else
                                 return std::make_unique<T>();
                             }});
  }
};

}  // namespace ladle::player
