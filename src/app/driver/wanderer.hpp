#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/forward.hpp"
#include "kernel/random.hpp"

namespace ladle {

class Driver;

/// A player without a plan, who does what no test has thought of. With bad luck he is also thrown into other worlds,
/// languages and events, and can rely on no service. The same seed and the same game give the same commands.
class Wanderer {
 public:
  enum class Luck : bool { Good, Bad };

  Wanderer(Driver& driver, std::uint64_t seed, Luck luck) : driver_(driver), random_(seed), luck_(luck) {}

  /// What to tell the driver.
  std::string next();
  // The same, for who wants more of them.
  std::string towardsAnotherWorld();
  std::string towardsAnotherAccount();

  /// Obeys it, and answers what is wrong: a refused command, logged errors, a screen that has kept the player from his
  /// restaurant for too long.
  std::vector<std::string> obey(const std::string& command);

 private:
  std::string change();
  std::string trouble();
  std::string remedy();
  std::string gift();
  std::string turn();
  bool mayCheat() const;
  bool isOtherFingerDown() const;
  std::string oneOf(std::initializer_list<const char*> all) { return all.begin()[random_.index(all.size())]; }
  std::string point(bool isAimed);
  /// Empty while he can still find his way.
  std::string captivity();

  Driver& driver_;
  Random random_;
  const Luck luck_;
  int stepsToAccount_ = 0;             // he wants another one for so long
  std::vector<std::string> remedies_;  // of the troubles that he has made
  int stepsFromHome_ = 0;
  double leftHome_ = 0;  // the time
};

}  // namespace ladle
