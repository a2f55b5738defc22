#pragma once
#include "foundation/forward.hpp"
#include "foundation/manifests/manifest_schema.hpp"
#include "kernel/injection/injected.hpp"

/// Both try the device's cache, then the program's own copy, then the cloud. What fails is logged and passed over; only
/// the cloud's failure is the answer. A cancellation ends it all. Neither writes anything.
namespace ladle::zeph::inline manifests {

class ManifestManager final : public Lifetime {
 public:
  INJECTED(ManifestManager, (IZephLogger & logger)) : logger_(logger) {}
  Task<ManifestLoadProgress> LoadManifest(ManifestBlockInfo info, ManifestSchema schema, CancelToken token);

 private:
  IZephLogger& logger_;
};

class UnitDataManager final : public Lifetime {
 public:
  INJECTED(UnitDataManager, (IZephLogger & logger)) : logger_(logger) {}
  Task<UnitDataLoadProgress> LoadUnitData(UnitDataInfo info, ManifestSchema schema, CancelToken token);

 private:
  IZephLogger& logger_;
};

}  // namespace ladle::zeph::inline manifests
