/*
 * Loads one kind of content by identifier: first a version is set, then the manifest is fetched,
 * then single units, which Decode turns into records. Callers who want the same thing at once
 * share one fetch, and each can cancel its own wait without ending the fetch for the others.
 * Offload drops what was loaded and cancels the fetches under way; holds from HoldBlock can put
 * that off.
 */
#include "game/content/schemas/base_data_loader.hpp"

#include "foundation/logging/logger.hpp"
#include "foundation/manifests/manifested_versioning_manager.hpp"
#include "game/content/schemas/manifest_error_reporter.hpp"
#include "kernel/json.hpp"

namespace ladle::versions {

using zeph::LoadState;

BaseDataLoader::BaseDataLoader(std::string identifier, Services services,
                               std::function<zeph::ManifestSchema()> getSchema)
    : identifier_(std::move(identifier)), services_(services), getSchema_(std::move(getSchema)) {}

BaseDataLoader::~BaseDataLoader() = default;

void BaseDataLoader::SetVersion(std::string version, ForceNewVersion force) {
  if (block_ && force == ForceNewVersion::No)
    throw zeph::ManifestVersioningException("DataLoader is already initialized. Clear version first! Identifier: " +
                                            identifier_);
  version_ = std::move(version);
  // The manifest is defined only if the registry has no manager for this identifier yet.
  if (!services_.blocks.GetManagerForManifestBlock(identifier_))
    services_.blocks.DefineManifest({identifier_, version_}, getSchema_());
  block_ = services_.blocks.GetManagerForManifestBlock(identifier_);
}

void BaseDataLoader::ClearVersion() {
  if (!block_) return;
  // Emptied before Offload, which then skips Release, and whoever wakes up in there finds no
  // block.
  block_ = nullptr;
  version_.clear();
  services_.blocks.ReleaseManifestType(identifier_);
  Offload();
}

Task<bool> BaseDataLoader::IsKeptOnDevice(CancelToken token) {
  // The copy serves the suspended call, since ClearVersion may empty block_ meanwhile. Without a
  // block the answer is true.
  auto block = block_;
  if (!block) co_return true;
  co_return co_await block->IsKeptOnDevice(std::move(token));
}

Task<> BaseDataLoader::CleanUpOtherVersions(CancelToken token) {
  return services_.blocks.CleanUpOtherVersionsOfManifest(identifier_, std::move(token));
}

DataHold BaseDataLoader::HoldBlock() {
  DataHold hold = hold_.lock();
  if (hold) return hold;
  // The hold owns nothing; its deleter is the point. If OffloadUnlessHeld is called while two
  // callers hold, nothing goes until the second lets go. The loader may be gone by then, hence the
  // check.
  auto letGo = [loader = Ref(*this)](auto*) {
    if (loader && loader->isUnwanted_) loader->Offload();
  };
  hold_ = hold = DataHold(this, letGo);
  return hold;
}

void BaseDataLoader::OffloadUnlessHeld() {
  isUnwanted_ = true;
  if (hold_.expired()) Offload();
}

void BaseDataLoader::Offload() {
  isUnwanted_ = false;
  if (block_) block_->Release();
  manifestFetch_.reset();
  unitFetches_.clear();
  // The exchange puts a new source in place before the old one is cancelled, so a fetch begun by
  // someone who wakes up here is not cancelled at once.
  std::exchange(offloaded_, {}).cancel();  // last: those who wait go on in here
}

bool BaseDataLoader::HasManifest() const {
  return block_ && block_->IsManifestLoaded();
}

Task<ManifestFetchResult> BaseDataLoader::Fetch(CancelToken token, ManifestFailure failure) {
  if (!block_) throw zeph::ManifestVersioningException("DataLoader is not initialized! Identifier: " + identifier_);
  if (!HasManifest()) {
    // Taken before the wait, because Offload replaces the source; this token still tells whether
    // an Offload came in between.
    const CancelToken offloaded = offloaded_.token();
    // A fetch that has ended without leaving a manifest is not reused, so a later call tries
    // again.
    if (!manifestFetch_ || manifestFetch_->isDone()) ShareManifest(manifestFetch_.emplace()).forget();
    std::optional<LoadState> state = co_await manifestFetch_->endedBy(token).quietly();
    if (!state || token.isCancelled() || offloaded.isCancelled()) co_return ManifestFetchResult{};
    if (*state != LoadState::Successful) {
      services_.errors.Report({identifier_, version_}, *state, failure, this->token());
      co_return ManifestFetchResult{};
    }
  }
  co_return ManifestFetchResult{true, block_->LatestManifestLoadSource()};
}

// The fetch is passed by value, so its result can still be set after Offload has reset
// manifestFetch_.
Task<> BaseDataLoader::ShareManifest(SharedFetch fetch) {
  auto block = block_;
  fetch.set((co_await block->FetchManifest(offloaded_.token())).State);
}

Task<std::optional<LoadSource>> BaseDataLoader::FetchUnit(std::string identity, CancelToken token) {
  if (!block_) throw std::runtime_error("DataLoader can't get data without being initialized.");
  if (!HasManifest()) throw std::runtime_error("DataLoader can't get data before fetching the manifest");
  if (!block_->GetLoadedUnitData(identity)) {
    auto [fetch, isFirst] = unitFetches_.try_emplace(identity);
    if (isFirst || fetch->second.isDone()) ShareUnit(identity, fetch->second = {}).forget();
    std::optional<LoadState> state = co_await fetch->second.endedBy(token).quietly();
    // The state itself is not compared: what counts is whether the block, if still there, has the
    // unit now.
    if (!state || !block_ || !block_->GetLoadedUnitData(identity)) co_return std::nullopt;
  }
  co_return block_->GetLoadSourceForUnitData(identity);
}

Task<> BaseDataLoader::ShareUnit(std::string identity, SharedFetch fetch) {
  auto block = block_;
  zeph::UnitDataLoadProgress loaded = co_await block->FetchUnitData(offloaded_.token(), identity);
  // A cancelled load is no failure and is not logged, but its state is set all the same, so those
  // who wait go on.
  if (!loaded.Successful() && !loaded.IsCancelled())
    services_.logger.W(identity + " failed to cast. " + loaded.ErrorMessage, {}, loaded.ThrownException);
  fetch.set(loaded.State);
}

// The unit must be loaded already, as its data is dereferenced unchecked. Bad JSON gives false
// without calling `then`; problems with single fields are only logged, and `then` still runs.
bool BaseDataLoader::Decode(const std::string& identity, const Description& type, void* record,
                            const std::function<void()>& then) {
  try {
    // Only a name for messages: "menu" and "soup" give "data/menu/soup.json".
    const std::string file = "data/" + identifier_ + "/" + identity + ".json";
    const JsonNode document = JsonNode::parse(*block_->GetLoadedUnitData(identity), file);
    if (document.kind() != JsonNode::Kind::Object) throw JsonError(file + ": an object expected");
    for (const std::string& problem : fromJson(type, record, document)) services_.logger.E(problem);
  } catch (const JsonError& failure) {
    services_.logger.E("FromJson Exception at {0}.GetData: {1}", {identifier_, failure.what()},
                       std::current_exception());
    return false;
  }
  try {
    then();
    return true;
  } catch (const std::exception&) {
    services_.logger.W(identity + " failed to cast.", {}, std::current_exception());
    return false;
  }
}

}  // namespace ladle::versions
