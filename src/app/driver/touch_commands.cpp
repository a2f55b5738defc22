// The player's fingers.
#include <algorithm>
#include <cmath>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/driver/keys.hpp"
#include "app/host/host.hpp"

namespace ladle {
namespace {

void see(Driver& driver, Words&, JsonNode& answer) {
  JsonNode items = JsonNode::list();
  for (auto& one : touchables(driver.host())) {
    JsonNode item = JsonNode::object();
    item.set("key", one.object->path());
    item.set("text", textOf(*one.object));
    JsonNode rect = JsonNode::list();
    // Left, top or bottom corner first, then the size, as whole numbers: a corner at 10.6 is told
    // as 11.
    for (float value : {one.corner.x, one.corner.y, one.size.x, one.size.y}) rect.add(int(std::lround(value)));
    item.set("rect", std::move(rect));
    item.set("enabled", one.isEnabled);
    items.add(std::move(item));
  }
  answer.set("items", std::move(items));
}

/// Two numbers are a point of the screen. Anything else is a key, whose names may have blanks and numbers.
glm::vec2 place(Host& host, const std::string& where) {
  if (where.empty()) throw Command::Failure("missing: KEY or X Y");
  // Works on a copy of the text, so a failed attempt costs nothing. "120 300" is a point, while "2
  // Eggs" has a number and then none, and falls through to be looked up whole as a key.
  if (Words point(where); point.isAtNumber()) {
    double x = point.number("X");
    if (point.isAtNumber()) return {x, point.number("Y")};
  }
  auto all = touchables(host);
  std::vector<Object*> objects;
  for (auto& one : all) objects.push_back(one.object);
  // The chosen object is found again by its address to get at its rectangle. It has to be one of
  // those handed over, since the result is used without a look at the end of the list.
  auto meant = std::ranges::find(all, &theOneMeantBy(where, objects, "to touch"), &Interface::Touchable::object);
  // The middle of the rectangle: a corner at (100, 200) with a size of (80, 40) gives (140, 220).
  return meant->corner + meant->size / 2.f;
}

void tap(Driver& driver, Words& words, JsonNode&) {
  pressAt(driver.host(), place(driver.host(), words.rest()));
}

void hold(Driver& driver, Words& words, JsonNode&) {
  std::string line = words.rest();
  // Splits at the last blank, because a key may contain blanks itself: "Big Pot 0.8" holds "Big
  // Pot" for 0.8 seconds, and "120 300 2" holds the point 120 300 for two.
  std::size_t last = line.rfind(' ');
  if (last == line.npos) throw Command::Failure("missing: KEY or SECONDS");
  double time = Words(line.substr(last)).seconds();
  pressAt(driver.host(), place(driver.host(), line.substr(0, last)), time);
}

void drag(Driver& driver, Words& words, JsonNode&) {
  // Braces evaluate from left to right, which the reading of the words relies on. Parentheses
  // would leave the order open and could swap X and Y.
  glm::vec2 from{words.number("X"), words.number("Y")}, to{words.number("X2"), words.number("Y2")};
  dragAlong(driver.host(), from, to, words.seconds());
}

/// Puts a finger down, moves or lifts it, and lets no time pass: what follows may happen meanwhile.
void finger(Driver& driver, Words& words, JsonNode&) {
  Input& input = driver.host().input();
  int finger = int(words.number("NUMBER"));
  std::string what = words.next("down, to or up");
  // Handled before the search below, since a finger that goes down need not be among the touches
  // yet.
  if (what == "down") return input.press(finger, place(driver.host(), words.rest()));
  auto touch = std::ranges::find(input.touches(), finger, &Touch::finger);
  // Moving and lifting need a finger that is down. This comes before the check of the word, so an
  // unknown word for an absent finger is answered with this failure.
  if (touch == input.touches().end() || !touch->isDown()) throw Command::Failure("this finger is not on the screen");
  // Lifts where the finger last was, so the lifting adds no movement.
  if (what == "up") return input.release(finger, touch->position);
  if (what != "to") throw Command::Failure("a finger goes down, to or up");
  double x = words.number("X");
  input.move(finger, {x, words.number("Y")});
}

void pinch(Driver& driver, Words& words, JsonNode&) {
  double factor = words.number("FACTOR");
  if (factor < 0.01 || factor > 100) throw Command::Failure("FACTOR lies between 0.01 and 100");
  Host& host = driver.host();
  host.input().pinch(host.stage().screen() / 2.f, float(factor));
  auto isPinching = [&] { return std::ranges::count(host.input().touches(), Input::pinching, &Touch::finger) > 0; };
  // At least one frame runs before the first check, and the command returns once no touch carries
  // the pinching finger's number.
  do host.loop().frame();
  while (isPinching());  // other fingers may stay
}

void wheel(Driver& driver, Words& words, JsonNode&) {
  glm::vec2 at{words.number("X"), words.number("Y")};
  driver.host().turnWheel(at, {0, words.number("NOTCHES")});
  driver.host().loop().frame();
}

const Commands commands{
    {"see", "", see},
    {"tap", "KEY | X Y", tap},
    {"hold", "KEY SECONDS | X Y SECONDS", hold},
    {"drag", "X Y X2 Y2 SECONDS", drag},
    {"finger", "NUMBER down KEY | NUMBER down X Y | NUMBER to X Y | NUMBER up", finger},
    {"pinch", "FACTOR", pinch},
    {"wheel", "X Y NOTCHES", wheel},
};

}  // namespace
}  // namespace ladle
