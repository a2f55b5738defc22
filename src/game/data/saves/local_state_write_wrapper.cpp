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
      logger_(logger),
      universePaths_(localDataHandlers.Names().GenerateSavePaths(userIdentifier, DataFileName::UNIVERSE_KEY)),
      worldPaths_(localDataHandlers.Names().GenerateSavePaths(userIdentifier, worldIdentifier)) {
  gathering_ = localDataHandlers.Gathering().add([this](const SavePaths& universe, auto& documents) {
    auto isOurs = [this](auto& document) { return document.paths.file == worldPaths_.file; };
    if (isGathering_ || !worldStateData_ || universe.file != universePaths_.file) return;
    if (std::ranges::any_of(documents, isOurs)) return;
    std::string world = toJson(*worldStateData_);
    if (worldIsUnsaved_ || world != worldStateDataSnapshot_) documents.push_back({worldPaths_, std::move(world)});
  });
  zeph::SystemTracker::TrackSystem(*this);
}

LocalStateWriteWrapper::~LocalStateWriteWrapper() = default;

Task<bool> LocalStateWriteWrapper::EnqueueWriteObject(const PersistentStateData* worldStateData,
                                                      const PersistentUniverseStateData& universeStateData,
                                                      CancelToken token) {
  token.throwIfCancelled();
  if (isDisposed_) co_return false;
  const long saveRequestId = ++lastSaveRequestId_;
  universeStateData_ = &universeStateData;
  if (worldStateData) {
    worldStateData_ = worldStateData;
    worldIsUnsaved_ = true;
  }
  if (alreadySaving_) {
    co_await when([=, this] { return !alreadySaving_ || saveRequestId != lastSaveRequestId_; }, token);
    if (saveRequestId != lastSaveRequestId_) throw DiscardedFromQueue();
  }
  co_return co_await WriteObject(std::move(token));
}

LocalStateWriteWrapper::Snapshot LocalStateWriteWrapper::TakeSnapshot() {
  lastWrittenId_ = lastSaveRequestId_;
  universeStateDataSnapshot_ = toJson(*universeStateData_);
  Snapshot snapshot{{{universePaths_, universeStateDataSnapshot_}}, std::exchange(worldIsUnsaved_, false)};
  if (snapshot.hasWorld) {
    worldStateDataSnapshot_ = toJson(*worldStateData_);
    snapshot.documents.push_back({worldPaths_, worldStateDataSnapshot_});
  }
  While gathering(isGathering_);
  localDataHandlers_.Gathering()(universePaths_, snapshot.documents);
  return snapshot;
}

Task<bool> LocalStateWriteWrapper::WriteObject(CancelToken token) {
  if (isDisposed_) co_return false;
  While saving(alreadySaving_);
  Snapshot snapshot = TakeSnapshot();
  auto isWithdrawn = std::make_shared<std::atomic<bool>>(false);
  auto written =
      co_await localDataHandlers_.Write(std::move(snapshot.documents), isWithdrawn).endedBy(std::move(token)).quietly();
  if (!written || !written->isInPlace) worldIsUnsaved_ |= snapshot.hasWorld;
  if (!written) {
    *isWithdrawn = true;
    co_return false;
  }
  lastUniverseWriteSuccess_ = written->each.front();
  if (snapshot.hasWorld) lastWorldWriteSuccess_ = written->each[1];
  if (!written->failure.empty()) logger_.W("Exception occurred while saving data to file " + written->failure);
  lastFailure_ = written->failure.empty() ? std::nullopt : std::optional(written->cause);
  co_return written->isInPlace;
}

void LocalStateWriteWrapper::RemoveTargetFile() {
  worldIsUnsaved_ = false;
  worldStateData_ = nullptr;  // nor does another world write it along
  lastFailure_.reset();
  lastWrittenId_ = lastSaveRequestId_;
  for (auto& paths : {worldPaths_, universePaths_}) localDataHandlers_.Remove(paths);
}

void LocalStateWriteWrapper::Dispose() {
  if (std::exchange(isDisposed_, true)) return;
  if (lastWrittenId_ != lastSaveRequestId_ || lastFailure_)
    localDataHandlers_.Write(TakeSnapshot().documents, std::make_shared<std::atomic<bool>>(false));
  gathering_.end();
  worldStateData_ = nullptr;
  universeStateData_ = nullptr;
}

zeph::UnitSystemData LocalStateWriteWrapper::GetSystemData() {
  using zeph::State;
  State universe = lastUniverseWriteSuccess_ ? State::Functional : State::Error;
  State world = lastWorldWriteSuccess_ ? State::Functional : State::Error;
  auto text = [](auto* state) { return state ? toJson(*state) : ""; };
  return zeph::UnitSystemData::Functional("Local State Write Wrapper",
                                          {{universe, "Universe State Data", text(universeStateData_), {}},
                                           {world, "World State Data", text(worldStateData_), {}},
                                           {universe, "Universe State Data Snapshot", universeStateDataSnapshot_, {}},
                                           {world, "World State Data Snapshot", worldStateDataSnapshot_, {}}});
}

}  // namespace ladle::inline data
