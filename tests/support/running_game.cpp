/*
 * Plays a whole game through the text commands of a Driver and turns what goes wrong into test
 * failures. Commands go through Do(), or through Refused() where a refusal is expected, while
 * Sees(), Shows() and Balance() look straight into the driver's objects. Faults that a test takes
 * are kept in taken_, against which the destructor checks those that remain.
 */
#include "support/running_game.hpp"

#include <algorithm>

#include <gtest/gtest.h>

#include "app/driver/keys.hpp"
#include "engine/assets/asset_folders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle {

RunningGame::RunningGame(Driver::Settings settings) {
  if (settings.data.empty()) settings.data = data_.path();
  auto own = settings.cloud.empty() ? assetFolders() : std::vector{packedFolder() / "carried"};
  // The game's own folders go behind those of the settings, which therefore keep precedence.
  settings.content.insert(settings.content.end(), own.begin(), own.end());
  driver_ = std::make_unique<Driver>(std::move(settings));
}

RunningGame::~RunningGame() {
  // A copy, because TakeFaults() below appends to taken_ itself: compared with that, each fault
  // would count as expected.
  std::vector<std::string> expected = taken_;
  if (!driver_->isOver()) {
    Do("run 1");
    // A fault that begins with "logged: " fails the test even if the same text was taken before,
    // since it has been logged anew. Others are forgiven once taken.
    for (const std::string& fault : TakeFaults())
      if (fault.starts_with("logged: ") || !contains(expected, fault)) ADD_FAILURE() << fault;
    driver_->close();
  }
  // Errors left in the driver, such as those from closing, are not compared with taken_: each one
  // fails the test.
  for (const std::string& error : driver_->takeErrors()) ADD_FAILURE() << "logged: " << error;
}

JsonNode RunningGame::Do(const std::string& command) {
  JsonNode answer = JsonNode::parse(driver_->answer(command));
  if (!answer["ok"].truth()) ADD_FAILURE() << command << ": " << answer["error"].text();
  return answer;
}

std::string RunningGame::Refused(const std::string& command) {
  JsonNode answer = JsonNode::parse(driver_->answer(command));
  if (answer["ok"].truth()) ADD_FAILURE() << command << ": was not refused";
  return std::string(answer["error"].text());
}

void RunningGame::Tap(const std::string& key) {
  Do("tap " + key);
  Do("run 1");
}

void RunningGame::Restart(double secondsAway) {
  Do("away " + toText(secondsAway));
}

bool RunningGame::Sees(const std::string& key) {
  std::vector<Object*> objects;
  for (auto& one : touchables(driver_->host())) objects.push_back(one.object);
  return !meantBy(key, objects).empty();
}

bool RunningGame::Shows(const std::string& key) {
  return !meantBy(key, shownObjects(driver_->host())).empty();
}

std::string RunningGame::Text(const std::string& key) {
  return std::string(Do("text " + key)["text"].text());
}

zeph::BigNum RunningGame::Balance(const std::string& currency) {
  auto& data = driver_->world().Data();
  // The world's save is asked first, then the universe's; a currency in neither throws.
  auto found = data.StateData->persistentCurrencyData.Find(currency);
  if (!found) found = data.UniverseStateData->persistentCurrencyData.Find(currency);
  if (!found) throw std::invalid_argument("there is no currency \"" + currency + '"');
  return found->Amount();
}

std::vector<JsonNode> RunningGame::Signals(const std::string& type) {
  std::vector<JsonNode> all;
  JsonNode answer = Do("signals " + type);
  for (auto& signal : answer["signals"].items()) all.push_back(signal["fields"]);
  return all;
}

std::vector<std::string> RunningGame::TakeFaults() {
  std::vector<std::string> all;
  JsonNode answer = Do("faults");
  for (auto& fault : answer["faults"].items()) all.emplace_back(fault.text());
  taken_.insert(taken_.end(), all.begin(), all.end());
  return all;
}

}  // namespace ladle
