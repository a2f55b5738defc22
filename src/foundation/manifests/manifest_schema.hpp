#pragma once
#include <memory>
#include <string>

#include "foundation/manifests/manifest.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline manifests {

class IManifestLoader {
 public:
  virtual ~IManifestLoader() = default;
  virtual Task<StringProgress> LoadManifest(ManifestBlockInfo info, CancelToken token) = 0;
};
class ILocalManifestLoader : public IManifestLoader {
 public:
  virtual bool ManifestExists(const ManifestBlockInfo& info) = 0;
};
class IRemoteManifestLoader : public IManifestLoader {};

class IManifestWriter {
 public:
  virtual ~IManifestWriter() = default;
  virtual Task<GenericProgress> WriteManifest(ManifestBlockInfo info, std::string manifestBlock, CancelToken token) = 0;
  virtual void DeleteManifest(const ManifestBlockInfo& info) = 0;
};

class IUnitDataLoader {
 public:
  virtual ~IUnitDataLoader() = default;
  virtual Task<StringProgress> LoadUnitData(UnitDataInfo info, CancelToken token) = 0;
};
class ILocalUnitDataLoader : public IUnitDataLoader {
 public:
  virtual bool UnitDataExists(const UnitDataInfo& info) = 0;
};
class IRemoteUnitDataLoader : public IUnitDataLoader {};

class IUnitDataWriter {
 public:
  virtual ~IUnitDataWriter() = default;
  virtual Task<GenericProgress> WriteUnitData(UnitDataInfo info, std::string dataContent, CancelToken token) = 0;
  virtual void DeleteUnitData(const UnitDataInfo& info) = 0;
};

/// Reads a manifest as it is published, and throws for one that is none.
class IExternalManifestConverter {
 public:
  virtual ~IExternalManifestConverter() = default;
  virtual CachedManifestBlock Convert(const std::string& externalData) const = 0;
};

/// Where one kind of block is kept: in the device's cache, in the program, and in the cloud. All roles must be filled,
/// and one handler may have several. It knows no version, so copies may serve any number of blocks.
struct ManifestSchema {
  std::shared_ptr<ILocalManifestLoader> LocalManifestLoader, LocalBuildManifestLoader;
  std::shared_ptr<IManifestWriter> ManifestWriter;
  std::shared_ptr<IRemoteManifestLoader> RemoteManifestLoader;
  std::shared_ptr<IExternalManifestConverter> ManifestConverter;
  std::shared_ptr<ILocalUnitDataLoader> LocalUnitDataLoader, LocalBuildUnitDataLoader;
  std::shared_ptr<IRemoteUnitDataLoader> RemoteUnitDataLoader;
  std::shared_ptr<IUnitDataWriter> UnitDataWriter;
};

}  // namespace ladle::zeph::inline manifests
