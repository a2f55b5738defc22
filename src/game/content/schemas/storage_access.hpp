#pragma once
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "foundation/manifests/local_store.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/publishing/data_release.hpp"

/// The three places where manifests and units lie. None takes a name that would lead out of its folder, and a unit that
/// is cut, or another one, counts as a failure.
namespace ladle::versions {

/// The cloud's file storage. Gives up, as cancelled, after six seconds, and takes no file of more than 1 MiB.
class RemoteLoader final : public Lifetime, public zeph::IRemoteManifestLoader, public zeph::IRemoteUnitDataLoader {
 public:
  RemoteLoader(std::string bucketUri, CloudStorage& cloud, const Device& device, zeph::IZephLogger& logger)
      : bucketUri_(std::move(bucketUri)), cloud_(cloud), device_(device), logger_(logger) {}

  Task<zeph::StringProgress> LoadManifest(zeph::ManifestBlockInfo info, CancelToken token) override;
  Task<zeph::StringProgress> LoadUnitData(zeph::UnitDataInfo info, CancelToken token) override;

 private:
  Task<zeph::StringProgress> Download(std::string address, double timeLimit, CancelToken token);

  std::string bucketUri_;
  CloudStorage& cloud_;
  const Device& device_;
  zeph::IZephLogger& logger_;
};

/// The release that the program carries. Where its content has plain files of data, as in tests and while they are
/// being worked on, it packs them as the build would.
class BuildLoader final : public Lifetime, public zeph::ILocalManifestLoader, public zeph::ILocalUnitDataLoader {
 public:
  explicit BuildLoader(Content& content);

  /// The list that names this release.
  std::optional<std::string> ServerInfoText() const { return Text(DataLayout::serverInfo); }

  bool ManifestExists(const zeph::ManifestBlockInfo& info) override;
  Task<zeph::StringProgress> LoadManifest(zeph::ManifestBlockInfo info, CancelToken token) override;
  bool UnitDataExists(const zeph::UnitDataInfo& info) override;
  Task<zeph::StringProgress> LoadUnitData(zeph::UnitDataInfo info, CancelToken token) override;

 private:
  bool Has(const std::string& path) const;
  std::optional<std::string> Text(const std::string& path) const;
  zeph::StringProgress Load(const std::string& path) const;

  const Content& content_;
  DataRelease::Files packedNow_;
};

/// "manifest/<version>.manifest" in the data folder. A copy of what the program has may be lost.
class LocalManifestAccess final : public zeph::LocalManifestHandler {
 public:
  LocalManifestAccess(std::filesystem::path folder, std::string key, std::shared_ptr<BuildLoader> program)
      : LocalManifestHandler(std::move(folder), std::move(key)), program_(std::move(program)) {}

  bool ManifestExists(const zeph::ManifestBlockInfo& info) override;
  Task<zeph::GenericProgress> WriteManifest(zeph::ManifestBlockInfo info, std::string manifestBlock,
                                            CancelToken token) override;

 private:
  std::string GetManifestPath(const zeph::ManifestBlockInfo& info) const override;
  std::shared_ptr<BuildLoader> program_;
};

/// "vrs/<block>/<version>" in the data folder, likewise.
class LocalUnitDataAccess final : public zeph::LocalStore,
                                  public zeph::ILocalUnitDataLoader,
                                  public zeph::IUnitDataWriter {
 public:
  LocalUnitDataAccess(std::filesystem::path folder, std::string key, std::shared_ptr<BuildLoader> program)
      : LocalStore(std::move(folder), std::move(key)), program_(std::move(program)) {}

  bool UnitDataExists(const zeph::UnitDataInfo& info) override;
  Task<zeph::StringProgress> LoadUnitData(zeph::UnitDataInfo info, CancelToken token) override;
  Task<zeph::GenericProgress> WriteUnitData(zeph::UnitDataInfo info, std::string dataContent,
                                            CancelToken token) override;
  void DeleteUnitData(const zeph::UnitDataInfo& info) override;

 private:
  std::shared_ptr<BuildLoader> program_;
};

}  // namespace ladle::versions
