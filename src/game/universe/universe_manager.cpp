#include "game/universe/universe_manager.hpp"

#include <algorithm>

#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/universe/world_change_clouds.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/online/analytics.hpp"
#include "services/online/player_id.hpp"

namespace ladle::universe {

UniverseManager::UniverseManager(WorldManagerFactory makeWorld, Lazy<WorldChangeClouds> clouds,
                                 IDataLoaderManager& loaders, const zeph::IZephIDManager& player,
                                 Preferences& preferences, StringTables& texts, SignalBus& signals,
                                 zeph::IAnalyticsManager& analytics, zeph::IErrorHandler& errors,
                                 zeph::ZephCrashReporting& crashKeys, zeph::IZephLogger& logger)
    : makeWorld_(makeWorld),
      clouds_(clouds),
      loaders_(loaders),
      player_(player),
      preferences_(preferences),
      texts_(texts),
      signals_(signals),
      analytics_(analytics),
      errors_(errors),
      crashKeys_(crashKeys),
      logger_(logger) {
  initialVersion_ = signals.on<InitialVersionSet>([this](const InitialVersionSet& event) {
    if (state_) state_->initialVersion = event.InitialVersion;
    logger_.I("Initial Version for current user is: " + event.InitialVersion);
  });
}

UniverseManager::~UniverseManager() = default;

void UniverseManager::TakeUserData(std::shared_ptr<PersistentUniverseStateData> state) {
  state_ = std::move(state);
  stateOwner_ = player_.ZephID();
}

void UniverseManager::OffloadUserData() {
  state_ = nullptr;
  partingSavers_.clear();  // they would bring it back
}

// Coming and going

Task<> UniverseManager::SwitchWorld(WorldSessionIdentifier newWorld) {
  const std::string& name = newWorld.worldIdentifier;
  Ref<WorldManager> old = ActiveWorld();
  if (!old || old->Identifier() == newWorld || isSwitching_) {
    logger_.W("UniverseManager: no switch to {0}: {1}", {name, isSwitching_ ? "another is under way"
                                                               : old        ? "the player is there"
                                                                            : "no world is active"});
    co_return;
  }
  if (!HasContent(name)) {
    logger_.W("UniverseManager: no switch to {0}: this version has no such world", {name});
    co_return co_await errors_.Alert(texts_.text("Universal UI Table", "WT_notOpen"),
                                     texts_.text("Universal UI Table", "WT_stay"));
  }

  While switching(isSwitching_);
  const WorldSessionIdentifier oldWorld = old->Identifier();
  Task<bool> saved = old->DataSaver().SaveDataToLocal();
  old->DataSaver().LockLocal();
  co_await std::move(saved).endedBy(lifetime_.token());
  if (old) old->DataSaver().QueueSaveDataToServer().forget();

  if (!FindPlayable(newWorld) && !co_await LoadWorld(newWorld, false)) {
    if (old) old->DataSaver().UnlockLocal();
    co_return;
  }
  signals_.fire(WorldSwitchRequested{name, oldWorld.worldIdentifier});
  SetActiveWorld(newWorld);
  co_await UnloadWorld(oldWorld);
}

Task<bool> UniverseManager::LoadWorld(WorldSessionIdentifier identifier, bool isInitialLoad) {
  const LoadResult result = co_await TryToLoadWorld(std::move(identifier), isInitialLoad);
  if (result.failure) ReportJourney(errors_, *result.failure);
  co_return result.isPlayable;
}

Task<UniverseManager::LoadResult> UniverseManager::TryToLoadWorld(WorldSessionIdentifier identifier,
                                                                  bool isInitialLoad) {
  const std::string& name = identifier.worldIdentifier;
  ++openedCounts_[name];
  if (Find(identifier)) {
    logger_.E("UniverseManager: attempted to load a world that was already loaded " + name);
    co_return LoadResult{};
  }
  crashKeys_.SetWorldKey(name);
  partingSavers_.erase(name);  // the world will save something newer
  WorldManager& world = *worlds_.emplace_back(Alive{makeWorld_(indices_.GetNext(), identifier, state_)}).world;
  logger_.I("Universe: Loading World");

  using enum WorldManager::Behind;
  const auto behind = isInitialLoad && state_ && state_->latestWorld == name ? LoadingScreen : Overlay;
  // It may take things out of the universe's save that only its own first save will have.
  for (auto& [left, saver] : partingSavers_) saver->Lock();
  const bool isLoaded = co_await world.Load(lifetime_.token(), behind);
  if (lifetime_.isCancelled()) co_return LoadResult{};
  for (auto& [left, saver] : partingSavers_) saver->Unlock();
  if (WorldManager* active = ActiveWorld()) Name(active->WorldIdentifier());
  if (behind == Overlay) {
    // Who enters his newest world is not kept waiting by an advertisement.
    bool isOlder = state_ && !state_->unlockedWorlds.empty() && state_->unlockedWorlds.back() != name;
    clouds_->Open(WorldChangeClouds::Advertise(isLoaded && isSwitching_ && isOlder)).forget();
  }
  if (!isLoaded) {
    LoadResult failed{.failure = world.Failure()};
    co_await Drop(world);
    co_return failed;
  }
  preferences_.set(MostRecentLoadedWorld, name);
  co_return LoadResult{.isPlayable = true};
}

Task<> UniverseManager::ReloadWorld(WorldSessionIdentifier world) {
  if (Find(world)) co_await UnloadWorld(world);
  co_await LoadWorld(world, false);
}

Task<> UniverseManager::UnloadWorld(WorldSessionIdentifier identifier) {
  if (!Find(identifier)) {
    logger_.E("UniverseManager: attempted to unload a world that was not already loaded " + identifier.worldIdentifier);
    co_return;
  }
  WorldManager* world = FindPlayable(identifier);
  if (!world) {  // whoever loads or unloads it sees it out
    Ref<WorldManager> going = Find(identifier);
    going->Cancel();
    co_return co_await when([going] { return !going; }, lifetime_.token());
  }

  // The world stops in the same frame, so this is all that it has. It earns from this moment, also if the cloud takes
  // its save only much later.
  world->DataSaver().UnlockLocal();
  Task<bool> saved = world->DataSaver().SaveDataToLocal();
  world->DataSaver().SetLockSaveTimeStamp(true);
  world->DataSaver().QueueSaveDataToServer().forget();
  co_await Drop(*world, std::move(saved));
}

Task<> UniverseManager::Drop(WorldManager& world, std::optional<Task<bool>> lastSave) {
  auto isIt = [&world](const Alive& one) { return one.world.get() == &world; };
  std::ranges::find_if(worlds_, isIt)->isLeaving = true;
  co_await world.Unload();
  if (lastSave) {
    co_await std::move(*lastSave).quietly();
    if (state_) partingSavers_[world.WorldIdentifier()] = world.TakeSaver();
  }
  indices_.Return(world.WorldIndex());
  std::erase_if(worlds_, isIt);
}

void UniverseManager::SetActiveWorld(const WorldSessionIdentifier& identifier) {
  WorldManager* world = FindPlayable(identifier);
  if (!world || world->IsActive()) return;
  if (WorldManager* other = ActiveWorld()) other->SetActive(false);
  Name(identifier.worldIdentifier);
  world->SetActive(true);
  if (identifier.userIdentifier != player_.ZephID() || !state_) return;

  auto isThis = [&](const auto& event) { return event.worldIdentifier == identifier.worldIdentifier; };
  if (std::ranges::none_of(state_->persistentEventWorldData, isThis)) state_->latestWorld = identifier.worldIdentifier;
  world->DataSaver().UnlockLocal();
  world->DataSaver().AsyncSaveData({.forceToServer = true}).forget();
}

void UniverseManager::Name(const std::string& world) {
  zeph::Registrator::ActiveGlobalIdentity = world;
  analytics_.SetWorldIdentifier(world);
  crashKeys_.SetWorldKey(world);
}

// What there is

bool UniverseManager::HasContent(const std::string& world) const {
  return std::ranges::count(loaders_.GetAllWorldIdentifiers(), world) > 0;
}

bool UniverseManager::IsLoadingAWorld() const {
  return std::ranges::any_of(worlds_, [](const Alive& one) { return !one.world->LoadingComplete(); });
}

WorldManager* UniverseManager::ActiveWorld() const {
  for (auto& [world, isLeaving] : worlds_)
    if (world->IsActive()) return world.get();
  return nullptr;
}

WorldManager* UniverseManager::Find(const WorldSessionIdentifier& identifier) const {
  for (auto& [world, isLeaving] : worlds_)
    if (world->Identifier() == identifier) return world.get();
  return nullptr;
}

WorldManager* UniverseManager::FindPlayable(const WorldSessionIdentifier& identifier) const {
  for (auto& [world, isLeaving] : worlds_)
    if (world->Identifier() == identifier && world->LoadingComplete() && !isLeaving) return world.get();
  return nullptr;
}

/// While the device changes to another account, a world still shares the universe of the player who is leaving.
WorldSessionIdentifier UniverseManager::SessionOf(std::string world) const {
  return {std::move(world), state_ ? stateOwner_ : player_.ZephID()};
}

WorldSessionIdentifier UniverseManager::GetActiveWorld() const {
  const WorldManager* world = ActiveWorld();
  return world ? world->Identifier() : SessionOf("Universe");
}

int UniverseManager::GetWorldCount(const std::string& world) const {
  auto found = openedCounts_.find(world);
  return found == openedCounts_.end() ? 0 : found->second;
}

/// Also of a world that is opening: its first save may come between the player's return and the reload.
void UniverseManager::SaveTimeStamp() {
  for (auto& [world, isLeaving] : worlds_)
    if (world->HasScene()) world->DataSaver().SaveTimeStamp();
}

void UniverseManager::SetLockSaveTimeStamp(bool locked) {
  for (auto& [world, isLeaving] : worlds_)
    if (world->HasScene()) world->DataSaver().SetLockSaveTimeStamp(locked);
}

}  // namespace ladle::universe
