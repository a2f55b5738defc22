#include "foundation/manifests/loading_order.hpp"

#include "foundation/errors/component_exception.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"

namespace ladle::zeph::inline manifests {
namespace {

struct ManifestManagerException : ComponentException {
  explicit ManifestManagerException(std::string_view text) : ComponentException("ManifestManager", text, 149) {}
};

/// Another block's file in its place reads as well as its own, so the manifest must say that it is the one.
CachedManifestBlock readCached(const std::string& text, const ManifestBlockInfo& wanted) {
  CachedManifestBlock read;
  if (JsonProblems problems = fromJson(read, text); !problems.empty()) throw JsonError(problems.front());
  if (read.blockIdentifier != wanted.ManifestBlockIdentifier || read.blockVersion != wanted.ManifestBlockVersion)
    throw ManifestVersioningException("This is not the manifest " + wanted.ManifestBlockVersion);
  return CachedManifestBlock::CreateInstance(read.blockIdentifier, read.blockVersion, read.dataIdentities,
                                             read.dataVersions);
}

Task<ManifestLoadProgress> manifestFrom(const Lifetime&, IManifestLoader& loader, LoadSource source,
                                        ManifestBlockInfo info, const ManifestSchema& schema, CancelToken token) {
  try {
    token.throwIfCancelled();
    StringProgress text = co_await loader.LoadManifest(info, token).endedBy(token);
    if (!text.Successful()) co_return Progress(text);
    co_return ManifestLoadResult{
        IsExternal(source) ? schema.ManifestConverter->Convert(text.Result) : readCached(text.Result, info), source};
  } catch (...) {
    co_return Progress::Caught();
  }
}

Task<UnitDataLoadProgress> unitFrom(const Lifetime&, IUnitDataLoader& loader, LoadSource source, UnitDataInfo info,
                                    CancelToken token) {
  try {
    token.throwIfCancelled();
    StringProgress text = co_await loader.LoadUnitData(std::move(info), token).endedBy(token);
    if (!text.Successful()) co_return Progress(text);
    if (text.Result.empty()) co_return Progress::Error("Loaded unit data is null!");
    co_return UnitDataLoadResult{std::move(text.Result), source};
  } catch (...) {
    co_return Progress::Caught();
  }
}

/// Whether the next source should be tried; then the log says why.
bool hasFailed(const Progress& stage, IZephLogger& logger, const std::string& loading) {
  if (stage.State == LoadState::Error) logger.E(stage.ErrorMessage);
  if (stage.State == LoadState::Exception)
    logger.E("An exception was thrown while loading " + loading, {}, stage.ThrownException);
  return !stage.Successful() && !stage.IsCancelled();
}

}  // namespace

Task<ManifestLoadProgress> ManifestManager::LoadManifest(ManifestBlockInfo info, ManifestSchema schema,
                                                         CancelToken token) {
  if (schema.LocalManifestLoader->ManifestExists(info)) {
    logger_.I("Loading Cached Manifest");
    auto cached = co_await manifestFrom(*this, *schema.LocalManifestLoader, LoadSource::Local, info, schema, token);
    if (!hasFailed(cached, logger_, "local manifest.")) co_return cached;
  }
  if (schema.LocalBuildManifestLoader->ManifestExists(info)) {
    logger_.I("Loading Build Manifest");
    auto own =
        co_await manifestFrom(*this, *schema.LocalBuildManifestLoader, LoadSource::LocalBuild, info, schema, token);
    if (!hasFailed(own, logger_, "build local manifest.")) co_return own;
  }
  logger_.I("Loading Remote Manifest");
  auto remote = co_await manifestFrom(*this, *schema.RemoteManifestLoader, LoadSource::Remote, info, schema, token);
  if (remote.State == LoadState::Error) logger_.E(remote.ErrorMessage);
  if (remote.State == LoadState::Exception) {
    std::string report = "An exception was thrown while loading remote manifest.\n Message: " +
                         console::describe(remote.ThrownException);
    logger_.E(report, {}, std::make_exception_ptr(ManifestManagerException(report)));
  }
  co_return remote;
}

Task<UnitDataLoadProgress> UnitDataManager::LoadUnitData(UnitDataInfo info, ManifestSchema schema, CancelToken token) {
  if (schema.LocalUnitDataLoader->UnitDataExists(info)) {
    auto cached = co_await unitFrom(*this, *schema.LocalUnitDataLoader, LoadSource::Local, info, token);
    if (!hasFailed(cached, logger_, "local unit data: " + info.ToString())) co_return cached;
  }
  if (schema.LocalBuildUnitDataLoader->UnitDataExists(info)) {
    auto own = co_await unitFrom(*this, *schema.LocalBuildUnitDataLoader, LoadSource::LocalBuild, info, token);
    if (!hasFailed(own, logger_, "build local unit data: " + info.ToString())) co_return own;
  }
  co_return co_await unitFrom(*this, *schema.RemoteUnitDataLoader, LoadSource::Remote, info, token);
}

}  // namespace ladle::zeph::inline manifests
