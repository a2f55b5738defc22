/*
 * Turns the parts of a bundle file's path into a download address from the cloud storage.
 * ConvertUrl builds the path, waits for the sign-in and then for the storage's answer, each with a
 * time limit. Failures after the bucket has been checked come back as an empty text, not as
 * exceptions.
 */
#include "foundation/assets/cloud_storage_bundle_hosting.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/device/device.hpp"
#include "kernel/waits.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/online/authentication.hpp"

namespace ladle::zeph::inline packs_loader {

FIELDS(CloudStorageBundleHosting, bucketUri_)

namespace {

constexpr std::size_t folderLength = 7;  // of the bundles' folder with the slashes around it

std::string JoinPath(std::initializer_list<std::string_view> parts) {
  std::string path;
  for (std::string_view part : parts) {
    // Adds a slash just where one is lacking: "a/", "" and "b" give "a/b".
    if (!path.empty() && !part.empty() && !path.ends_with('/')) path += '/';
    path += part;
  }
  std::ranges::replace(path, '\\', '/');
  return path;
}

}  // namespace

Task<std::string> CloudStorageBundleHosting::ConvertUrl(std::string buildTarget, std::string buildVersion,
                                                        std::string providedVersion, std::string filePath,
                                                        std::string bucketUri) {
  if (!bucketUri.empty()) bucketUri_ = std::move(bucketUri);
  if (bucketUri_.size() < folderLength) throw std::invalid_argument('"' + bucketUri_ + "\" names no bucket");
  // Of the 15 characters of "eu-store/packs/", 7 are cut off and leave "eu-store", while the
  // address keeps the folder. Both are worked out before the first wait, since another call may
  // change bucketUri_ meanwhile.
  std::string bucket = bucketUri_.substr(0, bucketUri_.size() - folderLength);
  std::string address = JoinPath({bucketUri_, buildVersion, providedVersion, buildTarget, filePath});

  CancelSource patience;
  patience.cancelAfter(device_.isOnline() ? 3 : 0.1, TimeKind::Real);
  auto isSignedIn = [this] { return authentication_.IsLoggedIn(); };
  if (!co_await nextFrameWhen(isSignedIn, patience.token()).quietly()) co_return "";

  auto request = storage_.downloadAddress(bucket, address);
  CancelSource limit;
  limit.cancelAfter(24, TimeKind::Real);
  // Ends early when the network goes, instead of sitting out the 24 seconds.
  co_await when([&] { return request.isDone() || !device_.isOnline(); }, limit.token()).quietly();
  if (!request.isDone()) co_return "";
  try {
    co_return co_await std::move(request);
  } catch (const std::exception&) {
    co_return "";
  }
}

}  // namespace ladle::zeph::inline packs_loader
