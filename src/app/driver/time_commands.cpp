// Time passes, and the game ends and begins again.
#include <cmath>

#include <unistd.h>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"

namespace ladle {
namespace {

void run(Driver& driver, Words& words, JsonNode& answer) {
  Loop& loop = driver.host().loop();
  loop.run(words.seconds());
  answer.set("now", loop.clock().time());
}

void away(Driver& driver, Words& words, JsonNode&) {
  auto time = std::chrono::microseconds(std::llround(words.seconds() * 1e6));
  driver.open(driver.close() + time);
}

void crash(Driver&, Words&, JsonNode&) {
  _exit(1);
}

void quit(Driver& driver, Words&, JsonNode&) {
  driver.close();
}

const Commands commands{
    {"run", "SECONDS", run},
    {"away", "SECONDS", away},
    {"crash", "", crash},
    {"quit", "", quit},
};

}  // namespace
}  // namespace ladle
