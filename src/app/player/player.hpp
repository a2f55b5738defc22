#pragma once
#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <vector>

#include "app/player/habit.hpp"
#include "app/player/hands.hpp"
#include "game/data/values/currency_value.hpp"
#include "kernel/random.hpp"

namespace ladle::player {

/// Plays the game as a sensible player does, by his habits: the first of them that finds something to do does it, and
/// then he looks round again. He reads whatever helps him to decide, but changes things only with his Hands.
class Player final : public Hands {
 public:
  /// How he is to play, for the habits that ask: {"boosts", "always"}.
  using Choices = std::map<std::string, std::string>;
  /// Times are seconds since he began.
  struct Purchase {
    double time = 0;
    std::string what;
    CurrencyValue price;
    int level = 0;  // of the restaurant
  };
  struct Deed {
    double time = 0;
    std::string what;
  };

  /// Throws for a choice that no habit asks for.
  Player(Host& host, Choices choices, std::uint64_t seed);

  /// And some more, to finish what he is doing and close what is open. Throws when he is stuck.
  void play(double seconds);
  const std::vector<Purchase>& purchases() const { return purchases_; }
  const std::vector<Deed>& deeds() const { return deeds_; }
  /// What did not work at the first attempt.
  const std::vector<std::string>& mishaps() const { return mishaps_; }

  // For habits
  /// From the container of the world that he is in.
  template <class T>
  T& get() const {
    return world().get<T>();
  }
  double now() const;
  /// His own, so that the game draws the same whatever he decides.
  Random& random() { return random_; }
  /// For a habit's constructor: which of the values he was told, else the first.
  std::string choice(const std::string& name, std::initializer_list<std::string> values);

  std::vector<const Habit*> habits() const;

  /// Such as an advertisement, in the midst of something else.
  void attendToWhatIsUrgent() { lookRound(Turn::Urgent); }
  /// Deals with all screens that are open.
  void clearTheView();
  /// With a button of the head-up display, such as "Footer/Buttons/Menu", unless he is there already.
  void open(const std::string& screen, const std::string& button);
  /// By the map. It ends with the world that he leaves.
  [[noreturn]] void travelTo(std::string destination);

  void noteBought(std::string what, const CurrencyValue& price);
  void noteDone(std::string what) { deeds_.push_back({now(), std::move(what)}); }
  [[noreturn]] void giveUp(const std::string& why) const;

 private:
  struct Practice {
    std::string name;
    Turn turn;
    std::unique_ptr<Habit> habit;
    int mishapsInARow = 0;
  };
  Container& world() const;
  /// Whether any habit up to that turn found something to do.
  bool lookRound(Turn last);
  bool follow(Practice& practice);

  const double begin_;
  Choices unasked_;
  Random random_;
  std::vector<Practice> practices_;
  std::vector<Purchase> purchases_;
  std::vector<Deed> deeds_;
  std::vector<std::string> mishaps_;
};

}  // namespace ladle::player
