#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "foundation/forward.hpp"
#include "foundation/manifests/forward.hpp"
#include "foundation/manifests/manifest_schema.hpp"
#include "game/data/data_loaders.hpp"
#include "kernel/completion.hpp"

namespace ladle::versions {

class ManifestErrorReporter;

/// One block, bound to a version of it. Its manifest and each unit are fetched once, however many ask, and whoever
/// gives up waiting ends nothing for the others. What has failed is tried anew when it is asked for again.
class BaseDataLoader : public Lifetime {
 public:
  struct Services {
    zeph::ManifestedVersioningManager& blocks;
    ManifestErrorReporter& errors;
    zeph::IZephLogger& logger;
  };
  enum class ForceNewVersion : bool { No, Yes };

  const std::string& BlockIdentifier() const { return identifier_; }
  /// Empty while none is set.
  const std::string& Version() const { return version_; }
  bool IsInitialized() const { return block_ != nullptr; }
  bool IsVersionSet() const { return block_ && !version_.empty(); }

  /// Throws while it has one, unless forced; the block then stays in the version that it has.
  void SetVersion(std::string version, ForceNewVersion force = ForceNewVersion::No);
  void ClearVersion();
  /// Whether what has been fetched of it could be had again without a network.
  Task<bool> IsKeptOnDevice(CancelToken token);
  /// Deletes what the device has kept of the block's other versions.
  Task<> CleanUpOtherVersions(CancelToken token);

 protected:
  BaseDataLoader(std::string identifier, Services services, std::function<zeph::ManifestSchema()> getSchema);
  ~BaseDataLoader();

  bool HasManifest() const;
  Task<ManifestFetchResult> Fetch(CancelToken token, ManifestFailure failure);
  DataHold HoldBlock();
  void OffloadUnlessHeld();

  /// A record of the caller's own, which `postCreationAction` has seen first.
  template <class T>
  Task<DataRequestResult<T>> GetData(std::string identity, CancelToken token,
                                     std::function<void(T&)> postCreationAction) {
    auto record = std::make_shared<T>();
    std::optional<LoadSource> source = co_await FetchUnit(identity, std::move(token));
    if (!source || !Decode(identity, describe<T>(), record.get(), [&] { postCreationAction(*record); }))
      co_return DataRequestResult<T>::Fail();
    co_return DataRequestResult<T>::Succeed(*source, std::move(record));
  }

 private:
  /// How the fetch of the manifest or of a unit has ended, for all who wait for it.
  using SharedFetch = Completion<zeph::LoadState>;

  Task<std::optional<LoadSource>> FetchUnit(std::string identity, CancelToken token);
  Task<> ShareManifest(SharedFetch fetch);
  Task<> ShareUnit(std::string identity, SharedFetch fetch);
  void Offload();
  bool Decode(const std::string& identity, const Description& type, void* record, const std::function<void()>& then);

  const std::string identifier_;
  Services services_;
  std::function<zeph::ManifestSchema()> getSchema_;

  std::string version_;
  std::shared_ptr<zeph::ManifestBlockManager> block_;
  std::optional<SharedFetch> manifestFetch_;
  std::map<std::string, SharedFetch> unitFetches_;
  CancelSource offloaded_;
  std::weak_ptr<const void> hold_;  // which all who hold it share
  bool isUnwanted_ = false;         // it is offloaded when they let go
};

}  // namespace ladle::versions
