#include "game/content/schemas/storage_access.hpp"

#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "foundation/logging/logger.hpp"
#include "services/cloud/cloud_storage.hpp"

namespace ladle::versions {
namespace {

using namespace zeph;
using DataLayout::isPlain, DataLayout::Place, DataLayout::plain;

constexpr double patience = 6, patienceOffline = 0.1;  // seconds
constexpr std::int64_t largestFile = 1 << 20;

bool isNamedPlainly(const ManifestBlockInfo& info) {
  return isPlain(info.ManifestBlockIdentifier) && isPlain(info.ManifestBlockVersion);
}
bool isNamedPlainly(const UnitDataInfo& info) {
  return isPlain(info.BlockIdentity) && isPlain(info.DataIdentity) && isPlain(info.DataVersion);
}

std::string pathOf(Place place, const ManifestBlockInfo& info) {
  return DataLayout::manifestPath(place, info.ManifestBlockIdentifier, info.ManifestBlockVersion);
}
std::string pathOf(Place place, const UnitDataInfo& info) {
  return DataLayout::unitPath(place, info.BlockIdentity, info.DataIdentity, info.DataVersion);
}
std::string cachePathOf(const UnitDataInfo& info) {
  return "vrs/" + plain(info.BlockIdentity) + "/" + plain(info.DataVersion);
}

StringProgress checked(StringProgress loaded, const UnitDataInfo& info) {
  if (!loaded.Successful() || DataLayout::isWhole(info.DataIdentity, info.DataVersion, loaded.Result)) return loaded;
  return Progress::Error(info.ToString() + " is damaged");
}

}  // namespace

// The cloud

Task<StringProgress> RemoteLoader::Download(std::string address, double timeLimit, CancelToken token) {
  CancelSource limit{token};
  limit.cancelAfter(timeLimit, TimeKind::Real);
  try {
    co_return co_await cloud_.download(std::move(address), largestFile, limit.token());
  } catch (...) {
    co_return Progress::Caught();
  }
}

Task<StringProgress> RemoteLoader::LoadManifest(ManifestBlockInfo info, CancelToken token) {
  std::string address;
  try {
    address = bucketUri_ + pathOf(Place::Cloud, info);
  } catch (const std::invalid_argument&) {
    logger_.E("Exception occured while getting Remote Manifest: " + info.ManifestBlockIdentifier + "/" +
              info.ManifestBlockVersion);
    co_return Progress::Caught();
  }
  logger_.I("Downloading Remote Manifest from path: " + address);
  co_return co_await Download(std::move(address), patience, std::move(token));
}

Task<StringProgress> RemoteLoader::LoadUnitData(UnitDataInfo info, CancelToken token) {
  if (!isNamedPlainly(info)) co_return Progress::Error(info.ToString() + " cannot be part of a path");
  const double timeLimit = device_.isOnline() ? patience : patienceOffline;
  co_return checked(co_await Download(bucketUri_ + pathOf(Place::Cloud, info), timeLimit, std::move(token)), info);
}

// The device's cache

bool LocalManifestAccess::ManifestExists(const ManifestBlockInfo& info) {
  return isNamedPlainly(info) && LocalManifestHandler::ManifestExists(info);
}

Task<GenericProgress> LocalManifestAccess::WriteManifest(ManifestBlockInfo info, std::string manifestBlock,
                                                         CancelToken token) {
  const OnDisk when = program_->ManifestExists(info) ? OnDisk::Soon : OnDisk::Now;
  return Write(GetManifestPath(info), std::move(manifestBlock), std::move(token), when);
}

std::string LocalManifestAccess::GetManifestPath(const ManifestBlockInfo& info) const {
  return "manifest/" + plain(info.ManifestBlockVersion) + ".manifest";
}

bool LocalUnitDataAccess::UnitDataExists(const UnitDataInfo& info) {
  return isNamedPlainly(info) && Has(cachePathOf(info));
}

Task<StringProgress> LocalUnitDataAccess::LoadUnitData(UnitDataInfo info, CancelToken) {
  co_return checked(Read(cachePathOf(info)), info);
}

Task<GenericProgress> LocalUnitDataAccess::WriteUnitData(UnitDataInfo info, std::string dataContent,
                                                         CancelToken token) {
  const OnDisk when = program_->UnitDataExists(info) ? OnDisk::Soon : OnDisk::Now;
  return Write(cachePathOf(info), std::move(dataContent), std::move(token), when);
}

void LocalUnitDataAccess::DeleteUnitData(const UnitDataInfo& info) {
  Delete(cachePathOf(info));
}

// The program's own copy

BuildLoader::BuildLoader(Content& content) : content_(content) {
  if (DataRelease::hasPlainFiles(content)) packedNow_ = DataRelease(content).files(Place::Build);
}

bool BuildLoader::Has(const std::string& path) const {
  return packedNow_.contains(path) || !content_.file(path).empty();
}

std::optional<std::string> BuildLoader::Text(const std::string& path) const {
  auto found = packedNow_.find(path);
  return found == packedNow_.end() ? content_.text(path) : found->second;
}

StringProgress BuildLoader::Load(const std::string& path) const {
  if (auto text = Text(path)) return std::move(*text);
  return Progress::Error("Couldn't find data under resources");
}

bool BuildLoader::ManifestExists(const ManifestBlockInfo& info) {
  return isNamedPlainly(info) && Has(pathOf(Place::Build, info));
}

Task<StringProgress> BuildLoader::LoadManifest(ManifestBlockInfo info, CancelToken) {
  co_return Load(pathOf(Place::Build, info));
}

bool BuildLoader::UnitDataExists(const UnitDataInfo& info) {
  return isNamedPlainly(info) && Has(pathOf(Place::Build, info));
}

Task<StringProgress> BuildLoader::LoadUnitData(UnitDataInfo info, CancelToken) {
  co_return Load(pathOf(Place::Build, info));
}

}  // namespace ladle::versions
