// A player without a plan.
#include <fstream>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/driver/wanderer.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

// Luck is a template parameter so that both commands are plain functions with the signature the
// table wants.
template <Wanderer::Luck luck>
void wander(Driver& driver, Words& words, JsonNode& answer) {
  // STEPS has to be read before SEED, as the words are taken in turn.
  const int steps = saturate<int>(words.number("STEPS"));
  Wanderer wanderer(driver, saturate<int>(words.number("SEED")), luck);
  // Stays unopened when no file is named, and writing to it then does nothing.
  std::ofstream trail;
  if (!words.isEmpty()) trail.open(words.next("FILE"));
  std::vector<std::string> faults;
  // Zero or fewer steps do nothing and answer an empty list of faults.
  for (int step = 1; step <= steps && !driver.isOver(); ++step) {
    const std::string command = wanderer.next();
    trail << command << std::endl;  // before it can end the process
    for (const std::string& fault : wanderer.obey(command))
      faults.push_back("step " + toText(step) + ", " + command + ": " + fault);
  }
  answer.set("faults", listOf(faults));
}

const Commands commands{{"wander", "STEPS SEED [FILE]", wander<Wanderer::Luck::Good>},
                        {"torment", "STEPS SEED [FILE]", wander<Wanderer::Luck::Bad>}};

}  // namespace
}  // namespace ladle
