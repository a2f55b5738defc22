/*
 * Serves one manifest block in one version: loads its manifest, then the units listed there, and
 * holds the results in memory. FetchManifest has to succeed first, because the unit fetches look
 * up their versions in manifest_. A fetched unit leaves its text in texts_ and its source in
 * sources_. Results from an external source also go to Keep, which tracks the remote ones in
 * writesUnderWay_ and hasLostAny_, the two fields from which IsKeptOnDevice answers.
 */
#include "foundation/manifests/manifest_block_manager.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "foundation/manifests/cache_manager.hpp"
#include "foundation/manifests/loading_order.hpp"
#include "kernel/json.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline manifests {

ManifestBlockManager::ManifestBlockManager(ManifestBlockInfo info, ManifestSchema schema, ManifestManager& manifests,
                                           UnitDataManager& units, CacheManager& index, IZephLogger& logger)
    : info_(std::move(info)),
      schema_(std::move(schema)),
      manifests_(manifests),
      units_(units),
      index_(index),
      logger_(logger) {}

Task<ManifestLoadProgress> ManifestBlockManager::FetchManifest(CancelToken token) {
  if (manifest_) co_return Progress::Error("Manifest is already loaded");
  ManifestLoadProgress loaded = co_await manifests_.LoadManifest(info_, schema_, token);
  if (!loaded.Successful()) co_return loaded;
  manifest_ = loaded.Result;
  // The write gets its own copy of the manifest, so releasing manifest_ meanwhile does not touch
  // it.
  if (IsExternal(manifest_->Source)) Keep(WriteManifest(manifest_->Manifest, token), manifest_->Source).forget();
  // The index learns of this version whatever source it came from; ManifestedVersioningManager
  // later finds old versions by it.
  index_.AddManifest(ManifestIdentifier(), ManifestVersion()).forget();
  co_return loaded;
}

std::vector<UnitDataInfo> ManifestBlockManager::GetUnitDataInfos() const {
  return manifest_ ? manifest_->Manifest.Units() : std::vector<UnitDataInfo>();
}

// The identity is taken by value because the coroutine still reads it after the await, when the
// caller's string may be gone.
Task<UnitDataLoadProgress> ManifestBlockManager::FetchUnitData(CancelToken token, std::string unitDataIdentity) {
  if (!manifest_) co_return Progress::Error("Can't fetch unit data without a manifest");
  // texts_ alone decides what counts as loaded, so a released unit is loaded anew.
  if (auto* text = GetLoadedUnitData(unitDataIdentity)) co_return UnitDataLoadResult{*text, sources_[unitDataIdentity]};
  const auto listed = GetUnitDataInfos();
  auto found = std::ranges::find(listed, unitDataIdentity, &UnitDataInfo::DataIdentity);
  if (found == listed.end()) co_return Progress::Error("The manifest has no unit " + unitDataIdentity);

  const UnitDataInfo unit{ManifestIdentifier(), unitDataIdentity, found->DataVersion};
  UnitDataLoadProgress loaded = co_await units_.LoadUnitData(unit, schema_, token);
  if (!loaded.Successful()) co_return loaded;
  texts_[unitDataIdentity] = loaded.Result.UnitDataContent;
  sources_[unitDataIdentity] = loaded.Result.Source;
  logger_.I("ManifestedVersionManager: Loaded unit data -- {0}", {unit.ToString()});
  if (IsExternal(loaded.Result.Source))
    Keep(WriteUnitData(unit, loaded.Result.UnitDataContent, token), loaded.Result.Source).forget();
  co_return loaded;
}

Task<UnitDataLoadProgresses> ManifestBlockManager::FetchAllUnitData(CancelToken token) {
  if (!manifest_) co_return Progress::Error("Manifest not loaded");
  std::vector<Task<UnitDataLoadProgress>> fetches;
  for (auto& unit : GetUnitDataInfos()) fetches.push_back(FetchUnitData(token, unit.DataIdentity));
  std::vector<UnitDataLoadProgress> all;
  // Awaits every fetch before judging a result. The failure that is passed on is the first in the
  // manifest's order, not in time: if the third unit fails early and the second one later, the
  // second's is returned.
  for (auto& fetch : fetches) all.push_back(co_await std::move(fetch));
  // A cancelled token outranks the results, even if all of them succeeded.
  if (token.isCancelled()) co_return Progress::Cancel();
  for (auto& one : all)
    if (!one.Successful()) co_return Progress(one);
  co_return all;
}

const std::string* ManifestBlockManager::GetLoadedUnitData(const std::string& dataIdentity) const {
  auto found = texts_.find(dataIdentity);
  return found == texts_.end() ? nullptr : &found->second;
}

LoadSource ManifestBlockManager::GetLoadSourceForUnitData(const std::string& dataIdentity) const {
  auto found = sources_.find(dataIdentity);
  return found == sources_.end() ? LoadSource::Unknown : found->second;
}

// sources_ keeps its entries, so GetLoadSourceForUnitData still answers for a released unit.
void ManifestBlockManager::ReleaseUnitData(const std::vector<std::string>& identities) {
  for (auto& identity : identities) texts_.erase(identity);
}

Task<bool> ManifestBlockManager::IsKeptOnDevice(CancelToken token) {
  co_await when([this] { return writesUnderWay_ == 0; }, token);
  co_return !hasLostAny_;
}

Task<> ManifestBlockManager::Keep(Task<bool> writing, LoadSource source) {
  const bool counts = source == LoadSource::Remote;  // the rest lies in the program
  writesUnderWay_ += counts;
  const std::optional<bool> isWritten = co_await std::move(writing).quietly();
  // An empty result counts as not written. The loss is noted before the count drops, so that
  // whoever waits for zero already sees it.
  if (counts && !isWritten.value_or(false)) hasLostAny_ = true;
  writesUnderWay_ -= counts;
}

Task<bool> ManifestBlockManager::WriteManifest(CachedManifestBlock manifest, CancelToken token) {
  // The cache answers only with what was asked for, whatever the published one calls itself.
  manifest.blockIdentifier = ManifestIdentifier();
  manifest.blockVersion = ManifestVersion();
  GenericProgress written = co_await schema_.ManifestWriter->WriteManifest(info_, toJson(manifest), token);
  // A cancelled write is not logged, yet its false still makes Keep count a remote manifest as
  // lost.
  if (!written.Successful() && !written.IsCancelled())
    logger_.E("WriteManifest: " + written.ErrorMessage, {}, written.ThrownException);
  co_return written.Successful();
}

Task<bool> ManifestBlockManager::WriteUnitData(UnitDataInfo unit, std::string text, CancelToken token) {
  GenericProgress written = co_await schema_.UnitDataWriter->WriteUnitData(unit, std::move(text), token);
  // After a cancel nothing is logged, but a write that got through all the same is still reported
  // as a success.
  if (token.isCancelled()) co_return written.Successful();
  if (written.Successful())
    logger_.I("WriteUnitData: Saved to local successfully -- {0}", {unit.ToString()});
  else if (written.IsCancelled())
    logger_.W("WriteUnitData: Cancelled -- {0}", {unit.ToString()});
  else if (written.State == LoadState::Error)
    logger_.E("WriteUnitData: Encountered an error -- " + written.ErrorMessage);
  else
    logger_.E("WriteUnitData: Threw an exception -- {0} ", {unit.ToString()}, written.ThrownException);
  co_return written.Successful();
}

}  // namespace ladle::zeph::inline manifests
