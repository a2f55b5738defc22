#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "foundation/manifests/forward.hpp"
#include "foundation/manifests/manifest_schema.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline manifests {

/// One block in one version: fetches its manifest and its units, and keeps their texts until they are released. What
/// was not in the device's cache is written there meanwhile; no fetch waits for that, and its failure is only logged.
class ManifestBlockManager final : public Lifetime {
 public:
  INJECTED(ManifestBlockManager, (ManifestBlockInfo info, ManifestSchema schema, ManifestManager& manifests,
                                  UnitDataManager& units, CacheManager& index, IZephLogger& logger));

  const std::string& ManifestIdentifier() const { return info_.ManifestBlockIdentifier; }
  const std::string& ManifestVersion() const { return info_.ManifestBlockVersion; }
  const ManifestSchema& Schema() const { return schema_; }

  /// An error while it is loaded.
  Task<ManifestLoadProgress> FetchManifest(CancelToken token);
  bool IsManifestLoaded() const { return manifest_.has_value(); }
  const CachedManifestBlock* Manifest() const { return manifest_ ? &manifest_->Manifest : nullptr; }
  LoadSource LatestManifestLoadSource() const { return manifest_ ? manifest_->Source : LoadSource::Unknown; }
  /// None without a manifest.
  std::vector<UnitDataInfo> GetUnitDataInfos() const;

  /// An error without a manifest that lists it. One that is loaded is answered at once.
  Task<UnitDataLoadProgress> FetchUnitData(CancelToken token, std::string unitDataIdentity);
  /// Side by side. Ends as the first of them that has failed.
  Task<UnitDataLoadProgresses> FetchAllUnitData(CancelToken token);
  /// Good until it is released.
  const std::string* GetLoadedUnitData(const std::string& dataIdentity) const;
  LoadSource GetLoadSourceForUnitData(const std::string& dataIdentity) const;
  /// Waits for the writes that are under way. False once something has come from the cloud and could not be stored.
  Task<bool> IsKeptOnDevice(CancelToken token);

  // Memory only: files stay.
  void ReleaseUnitData(const std::vector<std::string>& identities);
  void ReleaseUnitData() { texts_.clear(); }
  void ReleaseManifest() { manifest_.reset(); }
  void Release() { ReleaseUnitData(), ReleaseManifest(); }

 private:
  Task<> Keep(Task<bool> writing, LoadSource source);
  Task<bool> WriteManifest(CachedManifestBlock manifest, CancelToken token);
  Task<bool> WriteUnitData(UnitDataInfo unit, std::string text, CancelToken token);

  const ManifestBlockInfo info_;
  const ManifestSchema schema_;
  ManifestManager& manifests_;
  UnitDataManager& units_;
  CacheManager& index_;
  IZephLogger& logger_;

  std::optional<ManifestLoadResult> manifest_;
  std::map<std::string, std::string> texts_;
  std::map<std::string, LoadSource> sources_;
  int writesUnderWay_ = 0;
  bool hasLostAny_ = false;
};

}  // namespace ladle::zeph::inline manifests
