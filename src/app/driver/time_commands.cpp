// Time passes, and the game ends and begins again.
#include <cmath>

#include <unistd.h>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

// The seconds pass inside the loop, and the answer's "now" is read after the run, so it is the
// clock's time at the end.
void run(Driver& driver, Words& words, JsonNode& answer) {
  Loop& loop = driver.host().loop();
  loop.run(words.seconds());
  answer.set("now", loop.clock().time());
}

// Rounds to the nearest microsecond instead of cutting, so 1.5 seconds become 1500000 and a
// product just under a whole number loses nothing.
std::chrono::microseconds absence(Words& words) {
  return std::chrono::microseconds(std::llround(words.seconds() * 1e6));
}

void away(Driver& driver, Words& words, JsonNode&) {
  // Read before the game is closed, so a time that cannot be read leaves it open.
  auto time = absence(words);
  // The closing answers a time, and the game opens again at that time plus the absence.
  driver.open(driver.close() + time);
}

void putAway(Driver& driver, Words& words, JsonNode&) {
  auto time = absence(words);
  Host& host = driver.host();
  host.pause(true);
  // This frame runs while paused and before the clock jumps; without it the game would meet the
  // pause and the return together.
  host.frame();
  driver.clock().sleep(time);
  host.pause(false);
  host.frame();
}

void sleep(Driver& driver, Words& words, JsonNode&) {
  driver.clock().sleep(absence(words));
  driver.host().frame();
}

void hide(Driver& driver, Words&, JsonNode&) {
  driver.host().setHidden(true);
}

void show(Driver& driver, Words&, JsonNode&) {
  driver.host().setHidden(false);
}

void setClock(Driver& driver, Words& words, JsonNode&) {
  const std::optional<Utc> now = parseDate(words.rest());
  if (!now) throw Command::Failure("a time is written as 2026-01-05 10:00:00");
  driver.setClock(*now);
}

void crash(Driver&, Words&, JsonNode&) {
  // Leaves at once with status 1: no destructors, exit handlers or flushing of buffers.
  _exit(1);
}

void quit(Driver& driver, Words&, JsonNode&) {
  driver.close();
}

const Commands commands{
    {"run", "SECONDS", run},     {"away", "SECONDS", away}, {"put-away", "SECONDS", putAway},
    {"sleep", "SECONDS", sleep}, {"minimise", "", hide},    {"restore", "", show},
    {"crash", "", crash},        {"quit", "", quit},        {"set-clock", "UTC", setClock},
};

}  // namespace
}  // namespace ladle
