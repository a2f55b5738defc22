// A player with a plan.
#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/player/player.hpp"

namespace ladle {
namespace {

// Plays for the given time with a Player set up from the words, and afterwards reports what it
// kept. The seconds must be read first, since every word that is left has to be a choice.
void play(Driver& driver, Words& words, JsonNode& answer) {
  const double time = words.seconds();
  player::Player::Choices choices;
  for (const std::string& word : words.all()) {
    // Only the first sign splits, so the value may hold others: "a=b=c" sets a to "b=c". Of two
    // choices with the same name the later one wins.
    const std::size_t equals = word.find('=');
    if (equals == word.npos) throw Command::Failure("what is \"" + word + "\"? A choice is written NAME=VALUE");
    choices[word.substr(0, equals)] = word.substr(equals + 1);
  }
  player::Player player(driver.host(), std::move(choices), driver.settings().seed);
  player.play(time);

  JsonNode purchases = JsonNode::list();
  for (auto& one : player.purchases()) {
    JsonNode purchase = JsonNode::object();
    // The cast drops the fraction: a purchase at 12.9 is listed under second 12.
    purchase.set("second", int(one.time));
    purchase.set("what", one.what);
    purchase.set("price", one.price.ToString());
    purchase.set("level", one.level);
    purchases.add(std::move(purchase));
  }
  answer.set("purchases", std::move(purchases));

  JsonNode deeds = JsonNode::list();
  for (auto& one : player.deeds()) {
    JsonNode deed = JsonNode::object();
    deed.set("second", int(one.time));
    deed.set("what", one.what);
    deeds.add(std::move(deed));
  }
  answer.set("deeds", std::move(deeds));
  answer.set("mishaps", listOf(player.mishaps()));
}

const Commands commands{{"play", "SECONDS [NAME=VALUE]...", play}};

}  // namespace
}  // namespace ladle
