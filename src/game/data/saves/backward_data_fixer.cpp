/*
 * Brings the JSON of the universe save into line with the content that the game has now; the text
 * of any other save is handed back unchanged. The content and the state of a new player are loaded
 * first, then the text is read into a record, repaired step by step and written out again. A load,
 * parse or repair that fails ends in an exception, so the caller never gets a half repaired text.
 */
#include "game/data/saves/backward_data_fixer.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "game/data/universe_data.hpp"
#include "kernel/contains.hpp"
#include "kernel/json.hpp"

namespace ladle::inline data {
namespace {

/// Keeps the saved items that the content still has, and adds those that it has since as new players get them.
template <class Record>
void ArrayMatcherFixer(const std::vector<std::string>& staticData, Records<Record>& stateData,
                       Records<Record>& initialData) {
  // Missing records are added before unknown ones are dropped. With content A and B and a save of
  // C and A, the list grows to C, A, B and ends as A, B.
  for (auto& identifier : staticData) {
    if (stateData.Find(identifier)) continue;
    auto initial = initialData.Find(identifier);
    if (!initial)
      throw std::runtime_error("BackwardsFixer : Looked for " + identifier +
                               " in initial data but couldn't find it even though it exists in static data.");
    stateData.Add(initial);
  }
  // The kept records stay in the order of the save, not in that of the content.
  Records<Record> known;
  for (std::size_t i = 0; i < stateData.size(); ++i)
    if (std::ranges::find(staticData, IdentifierOf(stateData[i])) != staticData.end()) known.Add(stateData.Share(i));
  stateData = std::move(known);
}

/// The thresholds that the content has now, in their order. Whoever surpassed one has surpassed all below it.
void FixThresholds(const EventWorldPassData& content, PersistentEventWorldData& world) {
  auto& saved = world.thresholds;
  CommonRecords<PersistentEventWorldPassThresholdData> fixed;
  // A copy is sorted, so the content keeps its own order. The pass from the top down below relies
  // on ascending thresholds.
  auto wanted = content.eventWorldThresholdDatas;
  std::ranges::sort(wanted, {}, &EventWorldThresholdData::threshold);
  for (auto& one : wanted) {
    // Steps are matched by their threshold value alone. One whose value has changed counts as new
    // and begins with nothing claimed.
    std::size_t i = 0;
    while (i < saved.size() && saved[i].threshold != one.threshold) ++i;
    if (i < saved.size())
      fixed.Add(saved.Share(i));
    else
      fixed.Add({.threshold = one.threshold});
  }
  bool isSurpassed = false;
  // Goes from the highest step down and carries the flag along: if of 10, 20 and 30 only 20 was
  // surpassed, 30 stays false and 10 becomes true. Testing i before it is decremented also makes
  // an empty list work.
  for (std::size_t i = fixed.size(); i-- > 0;) fixed[i].thresholdSurpassed = isSurpassed |= fixed[i].thresholdSurpassed;
  saved = std::move(fixed);
}

/// A world that is new since the save was made has the skins for him that everybody begins with.
void AddStartingDecorations(const PersistentUniverseStateData& initial, PersistentUniverseStateData& state) {
  auto addMissing = [](const std::vector<std::string>& from, std::vector<std::string>& to) {
    for (auto& one : from)
      if (!contains(to, one)) to.push_back(one);
  };
  addMissing(initial.persistentDecorationUnlockData, state.persistentDecorationUnlockData);
  addMissing(initial.persistentDecorationSpotUnlockData, state.persistentDecorationSpotUnlockData);
  auto& chosen = state.persistentDecorationPrefsData;
  // Compares only the cluster, so a skin that the player has chosen for it himself is not
  // replaced.
  for (auto& choice : initial.persistentDecorationPrefsData)
    if (std::ranges::count(chosen, choice.clusterID, &PersistentDecorationPrefsData::clusterID) == 0)
      chosen.Add(choice);
}

}  // namespace

BackwardDataFixer::BackwardDataFixer(zeph::IZephLogger& logger, IDataLoaderManager& dataLoaderManager)
    : logger_(logger), dataLoaderManager_(dataLoaderManager) {}

Task<std::string> BackwardDataFixer::FixStateData(std::string worldId, std::string worldStateJson, CancelToken token,
                                                  AppUpdated appUpdated, WithOverrides applyOverride) {
  if (worldId != DataFileName::UNIVERSE_KEY) co_return worldStateJson;
  co_return co_await FixUniversalStateData(std::move(worldStateJson), std::move(token), appUpdated, applyOverride);
}

// The text and the token are taken by value, because a coroutine can go on after its caller's
// variables are gone. The fixer itself must live until the task is done.
Task<std::string> BackwardDataFixer::FixUniversalStateData(std::string universalStateJson, CancelToken token,
                                                           AppUpdated appUpdated, WithOverrides applyOverride) {
  auto& loader = dataLoaderManager_.GetUniverseDataLoader();
  // Overrides can apply to the content only; the initial state is loaded without that choice.
  auto content = co_await loader.GetUniverseData(token, applyOverride == WithOverrides::Yes);
  auto initial = co_await loader.GetUniverseInitialData(token);
  auto missing = [](const char* what) {
    return std::runtime_error("BackwardsDataFixed: Can't fix universal state data without " + std::string(what) +
                              " which failed to load.");
  };
  if (!content.Success) throw missing("UniverseData");
  if (!initial.Success) throw missing("initial universe state data");
  token.throwIfCancelled();

  PersistentUniverseStateData state;
  try {
    // Problems with single fields are only logged and the repair goes on. A JsonError is logged
    // too, but then thrown on to the caller.
    for (auto& problem : fromJson(state, JsonNode::parse(universalStateJson)))
      logger_.W("PersistentDataLoader: " + problem);
  } catch (const JsonError&) {
    logger_.E("PersistentDataLoader: JSON failure occured for <b>'universalState'</b> while FromJson.", {},
              std::current_exception());
    throw;
  }

  // The flag is only ever set here, so one that an earlier update left in the save stays.
  if (appUpdated == AppUpdated::Yes && !state.eventWorldTriggerStartedBefore)
    state.shouldTriggerInitialEventDueToGameUpdate = true;
  try {
    ArrayMatcherFixer(content.Data->currencies, state.persistentCurrencyData, initial.Data->persistentCurrencyData);
  } catch (const std::runtime_error&) {
    // The nested exception keeps the inner message, which names the currency that was not found.
    std::throw_with_nested(std::runtime_error("BackwardsDataFixer: Failed to fix universal currency data."));
  }
  auto& worlds = content.Data->allWorldIdentifiers;
  // A world that the content no longer has gives way to the first one listed. The check for an
  // empty list has to come before front().
  if (!Find(worlds, state.latestWorld)) {
    if (worlds.empty()) throw std::runtime_error("BackwardsDataFixer: Failed to fix latest world data.");
    state.latestWorld = worlds.front().identifier;
  }
  for (auto& pass : content.Data->eventWorldPassData) {
    auto world = state.persistentEventWorldData.Find(pass.worldIdentifier);
    if (!world) {
      // The identifier has to be set before the next line, which finds the new record by it. Saved
      // event worlds that the content has dropped are left alone, unlike currencies.
      state.persistentEventWorldData.Add().worldIdentifier = pass.worldIdentifier;
      world = state.persistentEventWorldData.Find(pass.worldIdentifier);
    }
    FixThresholds(pass, *world);
  }
  AddStartingDecorations(*initial.Data, state);
  NoteOldPurchases(state);
  co_return toJson(state);
}

}  // namespace ladle::inline data
