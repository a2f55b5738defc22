/*
 * Checks the universe's data and the state that a new player starts with, and returns the data it
 * has read. The universe comes first because the rest is measured against it: event worlds and
 * their passes must fit its worlds and currencies, and the starting state must have a balance, a
 * world and an event record for what it lists. If the universe cannot be read, the other checks
 * are left out.
 */
#include <algorithm>

#include "app/checker/rules.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

void checkStart(Rules& rules, const UniverseData& universe) {
  const std::string address = "data/Universe/unin.json";
  PersistentUniverseStateData start;
  if (!rules.read(start, address)) return;
  auto& text = rules.text(address);
  auto& balances = start.persistentCurrencyData;
  for (auto& currency : universe.currencies)
    rules.need(bool(balances.Find(currency)), partOf(text, "persistentCurrencyData"),
               "there is no balance of " + currency);
  // The loop above shows that no currency lacks a balance; equal sizes then leave no room for a
  // balance of anything else.
  rules.need(balances.size() == universe.currencies.size(), partOf(text, "persistentCurrencyData"),
             "balances are for the universe's currencies only, and one for each");

  auto& worlds = start.unlockedWorlds;
  rules.need(!worlds.empty(), partOf(text, "unlockedWorlds"), "a new player needs a world");
  for (auto& world : worlds)
    rules.need(Find(universe.allWorldIdentifiers, world), partOf(text, "unlockedWorlds"), "there is no world " + world);
  // A count of exactly one refuses a latestWorld that is not unlocked as well as one that is
  // listed twice.
  rules.need(std::count(worlds.begin(), worlds.end(), start.latestWorld) == 1, partOf(text, "latestWorld"),
             "latestWorld must be unlocked");

  for (auto event : {WeeklyEventType::CustomerRush, WeeklyEventType::CutRush, WeeklyEventType::CookRush,
                     WeeklyEventType::WeekendOffer})
    rules.need(bool(start.persistentWeeklyEventData.Find(event)), partOf(text, "persistentWeeklyEventData"),
               "there is no record of the weekly event " + std::string(enumName(event)));
  // Event worlds come from the data, so a new one there also needs a record in the starting state.
  for (auto& event : universe.eventWorldData)
    rules.need(bool(start.persistentEventWorldData.Find(event.worldId)), partOf(text, "persistentEventWorldData"),
               "there is no record of the event world " + event.worldId);
}

// Ties events to passes by the world's identifier: each event needs a known world and a pass. The
// passes are then checked on their own, whether or not an event uses them.
void checkEventWorlds(Rules& rules, const UniverseData& universe, const JsonNode& text) {
  for (auto& event : universe.eventWorldData) {
    rules.need(Find(universe.allWorldIdentifiers, event.worldId), partOf(text, "eventWorldData"),
               "there is no world " + event.worldId);
    rules.need(Find(universe.eventWorldPassData, event.worldId), partOf(text, "eventWorldPassData"),
               "without a pass the event of " + event.worldId + " never ends");
  }
  for (auto& pass : universe.eventWorldPassData) {
    int below = 0;
    for (auto& step : pass.eventWorldThresholdDatas) {
      // The exchange yields the previous threshold and stores this one. For 10, 20, 20 it compares
      // 10 > 0, 20 > 10 and 20 > 20, so the last fails; starting from 0 also makes the first one
      // positive.
      rules.need(step.threshold > std::exchange(below, step.threshold), partOf(text, "eventWorldPassData"),
                 "the thresholds of a pass rise");
      // The free and the paid reward of a step are held to the same rule.
      for (auto* reward : {&step.freeReward, &step.passReward})
        rules.need(reward->type == "Currency" && contains(universe.currencies, reward->currencyValue.Identifier()),
                   partOf(text, "eventWorldPassData"), "a pass can only pay the universe's currencies");
    }
  }
}

}  // namespace

UniverseData checkUniverse(Rules& rules) {
  const std::string address = "data/Universe/un.json";
  UniverseData universe;
  // The caller gets a universe even when reading fails, so it must not take the result as proof of
  // complete data.
  if (!rules.read(universe, address)) return universe;
  auto& text = rules.text(address);
  // Looks in the written JSON, since the object that was read has every member whether or not it
  // was written.
  for (auto& field : describe<UniverseData>().fields)
    rules.need(text.find(field.name), text, std::string(field.name) + " is missing");

  for (auto& currency : universe.currencies) rules.identifier(currency, partOf(text, "currencies"));
  auto& free = universe.shopFreeItemDatas;
  auto hasPrices = [&](auto& item) {
    // Equal lengths let each of the offlineHours have its own amount. With three hours, a record
    // with two amounts does not count.
    return item.currencyId == "SC" && item.rewardAmount.size() == free.offlineHours.size();
  };
  rules.need(std::any_of(free.freeItemDatas.begin(), free.freeItemDatas.end(), hasPrices),
             partOf(text, "shopFreeItemDatas"),
             "freeItemDatas has a record of SC, with a price for each of the offlineHours");
  auto worlds = text["allWorldIdentifiers"].items();
  rules.need(worlds.size() >= 2, partOf(text, "allWorldIdentifiers"),
             "there are at least two worlds, so that one comes next");
  for (std::size_t i = 0; i < worlds.size(); ++i) {
    // The JSON and the data are walked by one index, which relies on both listing the worlds in
    // the same order.
    auto& world = universe.allWorldIdentifiers[i];
    rules.identifier(world.identifier, worlds[i]);
    rules.need(world.identifier != "Universe", worlds[i], "no world may be called Universe: the universe's save is");
    // Compares addresses, not names: a lookup by name leads to one entry, so of two worlds with
    // the same name at least one is not the entry found.
    rules.need(Find(universe.allWorldIdentifiers, world.identifier) == &world, worlds[i],
               "there are two worlds called " + world.identifier);
    rules.icon(world.iconAddress, worlds[i]);
  }
  rules.need(universe.onPauseSessionTimeoutTimeInMinutes > 0, partOf(text, "onPauseSessionTimeoutTimeInMinutes"),
             "without a time every pause would end the session");

  auto& login = universe.dailyLoginData;
  // Sizes of 7 and 14 pass; 10 fails, and 0 needs its own test because it is divisible by 7 too.
  rules.need(!login.dailyRewards.empty() && login.dailyRewards.size() % 7 == 0, partOf(text, "dailyLoginData"),
             "dailyRewards are for whole weeks");
  rules.need(parseDate(login.claimTime).has_value(), partOf(text, "dailyLoginData"), "claimTime is no date");
  rules.need(!universe.eventTimerAbData.eventTimerData.empty(), partOf(text, "eventTimerAbData"),
             "eventTimerData must name a calendar");
  checkEventWorlds(rules, universe, text);
  checkStart(rules, universe);
  return universe;
}

}  // namespace ladle
