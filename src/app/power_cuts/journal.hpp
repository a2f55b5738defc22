#pragma once
#include <atomic>
#include <string>

#include "app/power_cuts/belongings.hpp"
#include "app/power_cuts/power_cuts.hpp"

namespace ladle {

/// What the game tells while it lives, in memory that outlives it.
class Journal {
 public:
  /// After each frame. The first one after a cut or a change of accounts compares what the player has with what he had.
  void note(const Belongings& now);
  /// Cuts off what does not fit.
  void complain(const std::string& fault);

  std::atomic<long> frames = 0;
  std::atomic<bool> hasCompared = false;             // since the last start
  std::atomic<long> midsts[int(Midst::Count)] = {};  // frames that were in the midst of something
  std::atomic<long> steps = 0;
  std::atomic<long> clock = 0;  // which goes on without power
  Payments payments;

  int strangers = 0;
  long mostLost = 0;  // frames
  char faults[1 << 16] = "";

 private:
  struct Moment {
    long lastFrame = 0;
    char player[64] = "", world[32] = "", everywhere[8000] = "", here[8000] = "";
  };
  static constexpr long room = 1024;

  void compare(const Belongings& now);
  void add(const Belongings& now, const std::string& world, const std::string& here);
  const Moment* last(const std::string& player, const std::string& world) const;
  Moment& at(long number) { return moments_[number % room]; }
  const Moment& at(long number) const { return moments_[number % room]; }
  long first() const { return count_ > room ? count_ - room : 0; }

  long count_ = 0;
  Moment moments_[room];
};

}  // namespace ladle
