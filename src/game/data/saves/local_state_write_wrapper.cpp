#include "game/data/saves/local_state_write_wrapper.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "kernel/json.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::inline data {

struct LocalStateWriteWrapper::Snapshot {
  std::vector<LocalDataHandlers::Document> documents;
  bool hasWorld = false;
};

LocalStateWriteWrapper::LocalStateWriteWrapper(std::string_view userIdentifier, std::string_view worldIdentifier,
                                               LocalDataHandlers& localDataHandlers, zeph::IZephLogger& logger)
    : localDataHandlers_(localDataHandlers),
      _logger(logger),
      universePaths_(localDataHandlers.Names().GenerateSavePaths(userIdentifier, DataFileName::UNIVERSE_KEY)),
      worldPaths_(localDataHandlers.Names().GenerateSavePaths(userIdentifier, worldIdentifier)) {
  gathering_ = localDataHandlers.Gathering().add([this](const SavePaths& universe, auto& documents) {
    auto isOurs = [this](auto& document) { return document.paths.file == worldPaths_.file; };
    if (isGathering_ || !_worldStateData || universe.file != universePaths_.file) return;
    if (std::ranges::any_of(documents, isOurs)) return;
    std::string world = toJson(*_worldStateData);
    if (worldIsUnsaved_ || world != _worldStateDataSnapshot) documents.push_back({worldPaths_, std::move(world)});
  });
  zeph::SystemTracker::TrackSystem(*this);
}

LocalStateWriteWrapper::~LocalStateWriteWrapper() = default;

Task<bool> LocalStateWriteWrapper::EnqueueWriteObject(const PersistentStateData* worldStateData,
                                                      const PersistentUniverseStateData& universeStateData,
                                                      CancelToken token) {
  token.throwIfCancelled();
  if (isDisposed_) co_return false;
  const long saveRequestId = ++_lastSaveRequestId;
  _universeStateData = &universeStateData;
  if (worldStateData) {
    _worldStateData = worldStateData;
    worldIsUnsaved_ = true;
  }
  if (_alreadySaving) {
    co_await when([=, this] { return !_alreadySaving || saveRequestId != _lastSaveRequestId; }, token);
    if (saveRequestId != _lastSaveRequestId) throw DiscardedFromQueue();
  }
  co_return co_await WriteObject(std::move(token));
}

LocalStateWriteWrapper::Snapshot LocalStateWriteWrapper::TakeSnapshot() {
  lastWrittenId_ = _lastSaveRequestId;
  _universeStateDataSnapshot = toJson(*_universeStateData);
  Snapshot snapshot{{{universePaths_, _universeStateDataSnapshot}}, std::exchange(worldIsUnsaved_, false)};
  if (snapshot.hasWorld) {
    _worldStateDataSnapshot = toJson(*_worldStateData);
    snapshot.documents.push_back({worldPaths_, _worldStateDataSnapshot});
  }
  While gathering(isGathering_);
  localDataHandlers_.Gathering()(universePaths_, snapshot.documents);
  return snapshot;
}

Task<bool> LocalStateWriteWrapper::WriteObject(CancelToken token) {
  if (isDisposed_) co_return false;
  While saving(_alreadySaving);
  Snapshot snapshot = TakeSnapshot();
  auto isWithdrawn = std::make_shared<std::atomic<bool>>(false);
  auto written =
      co_await localDataHandlers_.Write(std::move(snapshot.documents), isWithdrawn).endedBy(std::move(token)).quietly();
  if (!written || !written->isInPlace) worldIsUnsaved_ |= snapshot.hasWorld;
  if (!written) {
    *isWithdrawn = true;
    co_return false;
  }
  _lastUniverseWriteSuccess = written->each.front();
  if (snapshot.hasWorld) _lastWorldWriteSuccess = written->each[1];
  if (!written->failure.empty()) _logger.W("Exception occurred while saving data to file " + written->failure);
  lastFailure_ = written->failure.empty() ? std::nullopt : std::optional(written->cause);
  co_return written->isInPlace;
}

void LocalStateWriteWrapper::RemoveTargetFile() {
  worldIsUnsaved_ = false;
  _worldStateData = nullptr;  // nor does another world write it along
  lastFailure_.reset();
  lastWrittenId_ = _lastSaveRequestId;
  for (auto& paths : {worldPaths_, universePaths_}) localDataHandlers_.Remove(paths);
}

void LocalStateWriteWrapper::Dispose() {
  if (std::exchange(isDisposed_, true)) return;
  if (lastWrittenId_ != _lastSaveRequestId || lastFailure_)
    localDataHandlers_.Write(TakeSnapshot().documents, std::make_shared<std::atomic<bool>>(false));
  gathering_.end();
  _worldStateData = nullptr;
  _universeStateData = nullptr;
}

zeph::UnitSystemData LocalStateWriteWrapper::GetSystemData() {
  using zeph::State;
  State universe = _lastUniverseWriteSuccess ? State::Functional : State::Error;
  State world = _lastWorldWriteSuccess ? State::Functional : State::Error;
  auto text = [](auto* state) { return state ? toJson(*state) : ""; };
  return zeph::UnitSystemData::Functional("Local State Write Wrapper",
                                          {{universe, "Universe State Data", text(_universeStateData), {}},
                                           {world, "World State Data", text(_worldStateData), {}},
                                           {universe, "Universe State Data Snapshot", _universeStateDataSnapshot, {}},
                                           {world, "World State Data Snapshot", _worldStateDataSnapshot, {}}});
}

}  // namespace ladle::inline data
