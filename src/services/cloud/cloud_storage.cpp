#include "services/cloud/cloud_storage.hpp"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "kernel/clock.hpp"
#include "kernel/service_failure.hpp"
#include "kernel/waits.hpp"

namespace ladle {

FIELDS(CloudStorage::Line, delay, bytesPerSecond, bytesUntilCut, isDown)

namespace {

constexpr std::string_view scheme = "cloud://";

}  // namespace

CloudStorage::CloudStorage(std::vector<std::filesystem::path> folders, const Device& device)
    : folders_(std::move(folders)), device_(device) {}

std::filesystem::path CloudStorage::find(std::string_view address) const {
  if (!isInnerPath(address)) throw std::invalid_argument('"' + std::string(address) + "\" is no address of a file");
  for (auto& folder : folders_)
    if (std::filesystem::is_regular_file(folder / address)) return folder / address;
  // With the origin "eu-store/", a missing "us-store/packs/a.json" is looked for as
  // "eu-store/packs/a.json". The new address begins with the origin, so this happens once at most.
  if (!address.starts_with(origin_)) return find(origin_ + std::string(address.substr(address.find('/') + 1)));
  throw ServiceFailure(*this, "the cloud has no " + std::string(address));
}

void CloudStorage::mustBeUp() const {
  if (line_.isDown || !device_.isOnline()) throw ServiceFailure(*this, "the cloud cannot be reached");
}

Task<std::string> CloudStorage::downloadAddress(std::string bucket, std::string address) {
  if (line_.delay > 0) co_await seconds(line_.delay, TimeKind::Real);
  mustBeUp();
  // The slash matters: without it the bucket "eu" would accept "eu-store/a.json".
  if (!address.starts_with(bucket + '/')) throw std::invalid_argument(address + " is not in " + bucket);
  // Called only for its exception when there is no such file.
  find(address);
  co_return std::string(scheme) + address;
}

/// How many of these bytes come through before the line is cut.
std::int64_t CloudStorage::pass(std::int64_t bytes) {
  if (line_.bytesUntilCut < 0) return bytes;
  // With 100 bytes left and 250 wanted, 100 pass and 0 remain. The caller sees that fewer came
  // than it wanted and calls cut().
  std::int64_t passing = std::min(bytes, line_.bytesUntilCut);
  line_.bytesUntilCut -= passing;
  return passing;
}

void CloudStorage::cut() {
  // Back to no limit before throwing, so the line breaks once and the next try can succeed.
  line_.bytesUntilCut = -1;
  throw ServiceFailure(*this, "the line was cut");
}

Task<> CloudStorage::fetch(std::string address, std::int64_t most, std::filesystem::path to,
                           std::function<void(std::int64_t)> received, CancelToken token) {
  if (line_.delay > 0) co_await seconds(line_.delay, TimeKind::Real, token);
  mustBeUp();
  if (!address.starts_with(scheme)) throw std::invalid_argument("nobody answers at " + address);
  // Opened at its end, so that tellg() gives the size.
  std::ifstream source(find(address.substr(scheme.size())), std::ios::binary | std::ios::ate);
  const std::int64_t size = source.tellg();
  if (size > most) throw std::runtime_error(address + " is too large");

  // Appending keeps what an earlier, broken fetch left in the file, and creates the file for
  // file_size() if there is none. With 300 of 1000 bytes there, reading goes on at 300; with all
  // 1000, the loop is skipped and received() is not called.
  std::ofstream target(to, std::ios::binary | std::ios::app);
  std::int64_t has = std::filesystem::file_size(to);
  source.seekg(has);
  std::string bytes;
  double allowed = 0;
  while (has < size) {
    // Fractions carry over to the next frame. At 100 bytes a second and frames of 0.016 seconds,
    // 1.6 allows 1 byte and leaves 0.6; the next frame has 2.2 and allows 2. Without this a slow
    // line might never move.
    allowed += line_.bytesPerSecond * Loop::current().clock().unscaledDelta();
    std::int64_t wanted = std::min(size - has, std::int64_t(allowed));
    allowed -= double(wanted);
    std::int64_t passing = pass(wanted);
    bytes.resize(std::size_t(passing));
    source.read(bytes.data(), passing);
    target.write(bytes.data(), passing);
    if (!source) throw std::runtime_error("cannot read " + address);
    // Flushed before received() is told, so the reported count is not ahead of what was handed to
    // the file.
    if (!target.flush()) throw std::system_error(errno, std::generic_category(), "cannot keep " + address);
    has += passing;
    received(has);
    // Only now, after the bytes that came through are written and counted, so that the next fetch
    // can resume behind them.
    if (passing < wanted) cut();
    if (has == size) co_return;
    co_await nextFrame(token);
    mustBeUp();
  }
}

Task<std::string> CloudStorage::download(std::string address, std::int64_t maxBytes, CancelToken token) {
  co_await seconds(line_.delay, TimeKind::Real, token);
  mustBeUp();
  std::ifstream source(find(address), std::ios::binary | std::ios::ate);
  const std::int64_t size = source.tellg();
  if (size > maxBytes) throw std::runtime_error(address + " is too large");
  // The whole transfer is one wait: 50 million bytes at 100e6 a second take half a second.
  co_await seconds(double(size) / line_.bytesPerSecond, TimeKind::Real, token);
  mustBeUp();
  // All or nothing, unlike fetch(): a cut uses up the allowance, but no part of the file is
  // returned.
  if (pass(size) < size) cut();
  std::string bytes(std::size_t(size), '\0');
  if (!source.seekg(0).read(bytes.data(), size)) throw std::runtime_error("cannot read " + address);
  co_return bytes;
}

Task<> CloudStorage::upload(std::string address, std::string bytes) {
  if (!isInnerPath(address)) throw std::invalid_argument('"' + address + "\" is no address of a file");
  co_await seconds(line_.delay + double(bytes.size()) / line_.bytesPerSecond, TimeKind::Real);
  mustBeUp();
  // The first folder is also the first that find() searches, so an upload hides files of the same
  // address in the others.
  auto file = folders_.front() / address;
  // A stream creates the file but not the folders above it.
  std::filesystem::create_directories(file.parent_path());
  std::ofstream stream(file, std::ios::binary);
  if (!(stream << bytes).flush()) throw std::runtime_error("the cloud cannot keep " + address);
}

}  // namespace ladle
