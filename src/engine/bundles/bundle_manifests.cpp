/*
 * Keeps track of manifests on disk and fills gaps in a new one from older ones. Kept files are
 * named after the version, which lets lastKept() prefer this version, then the newest that fits.
 * addFetched() and addCarried() share one merge: a bundle comes back only if the new manifest
 * lacks it and its files are here. The shelf is held by reference and must outlive this.
 */
#include "engine/bundles/bundle_manifests.hpp"

#include <algorithm>

#include "engine/bundles/bundle_shelf.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/stored_file.hpp"

namespace ladle {
namespace {

using Bundle = BundleManifest::Bundle;

constexpr std::string_view start = "bundles-";  // of the names of those that are kept: "bundles-BUILD-CONTENT.json"

/// A group that is gone stays as it was, since programs ask for it by its name. From one that is there, only what lies
/// nowhere else now is missing.
bool isMissing(const Bundle& bundle, const std::vector<Bundle>& now) {
  if (std::ranges::count(now, bundle.group, &Bundle::group) == 0) return true;
  if (std::ranges::count(now, bundle.name, &Bundle::name) > 0) return false;
  // One address that has moved to another bundle is enough for the old bundle to count as
  // replaced. A bundle without addresses is missing as soon as its name is gone.
  return std::ranges::none_of(bundle.addresses, [&](auto& address) {
    auto isIt = [&](auto& other) { return other.first == address.first; };
    return std::ranges::any_of(now, [&](auto& other) { return std::ranges::any_of(other.addresses, isIt); });
  });
}

bool addMissing(BundleManifest& manifest, const std::vector<Bundle>& known,
                const std::function<bool(const Bundle&)>& isHere) {
  // Collected first and added afterwards, since isMissing() looks at the manifest. If a lost group
  // had bundles a and b and a were added at once, the group would seem to be there and b would be
  // judged by its addresses.
  std::vector<Bundle> missing;
  std::ranges::copy_if(known, std::back_inserter(missing),
                       [&](auto& bundle) { return isMissing(bundle, manifest.bundles) && isHere(bundle); });
  for (const Bundle& bundle : missing)
    console::warn("bundles: the manifest has lost " + bundle.name + ", which is here");
  manifest.bundles.insert(manifest.bundles.end(), missing.begin(), missing.end());
  return !missing.empty();
}

}  // namespace

BundleManifests::BundleManifests(std::filesystem::path cache, std::filesystem::path carried, const BundleShelf& shelf)
    : cache_(std::move(cache)), carried_(std::move(carried) / "manifest.json"), shelf_(shelf) {}

// A file that is absent or not whole counts as not found; one that is whole but malformed, with
// unsound names or sizes or without bundles, is a parse error. Of several problems the first is
// reported.
BundleManifest BundleManifests::read(const std::filesystem::path& file) {
  const StoredFile stored = readStored(file);
  if (!stored.isWhole())
    throw BundleFailure(BundleErrorCode::ManifestNotFound,
                        "there is no " + file.filename().string() + " " + stored.why);
  BundleManifest manifest;
  JsonProblems problems = fromJson(manifest, stored.content, file.filename().string());
  for (const std::string& problem : manifest.prepare()) problems.push_back(problem);
  if (manifest.bundles.empty()) problems.push_back(file.filename().string() + " names no bundles");
  if (!problems.empty()) throw BundleFailure(BundleErrorCode::ManifestParseError, problems.front());
  return manifest;
}

std::filesystem::path BundleManifests::kept() const {
  std::string name = version();
  // A slash would make a folder of the build: "12/3" is kept as "bundles-12-3.json".
  std::ranges::replace(name, '/', '-');
  return cache_ / (std::string(start) + name + ".json");
}

std::optional<BundleManifest> BundleManifests::lastKept(Of builds) const {
  const std::filesystem::path own = kept();
  const std::string name = own.filename().string();
  // For this build the search starts behind "bundles-", so "bundles-12-3.json" gives the prefix
  // "bundles-12-". The dash at its end keeps build 12 from taking files of build 123. For all
  // builds the first dash is found and the prefix is "bundles-". Without a dash, the whole name is
  // the prefix.
  const std::size_t end = name.find('-', builds == Of::ThisBuild ? start.size() : 0);
  const std::string named = name.substr(0, std::min(end, name.size()) + 1);
  std::vector<std::filesystem::path> files;
  std::error_code none;
  // With an error code, a cache folder that does not exist yields no entries instead of an
  // exception.
  for (auto& entry : std::filesystem::directory_iterator(cache_, none))
    if (entry.path().extension() == ".json" && entry.path().filename().string().starts_with(named))
      files.push_back(entry.path());
  // In descending order true comes before false, so this version's own file leads however old it
  // is; the others follow, newest first.
  std::ranges::sort(files, std::greater(),
                    [&](auto& file) { return std::pair(file == own, std::filesystem::last_write_time(file, none)); });
  for (auto& file : files) {
    try {
      // The first that can be read is the answer. A damaged one costs a warning, and the next is
      // tried.
      return read(file);
    } catch (const BundleFailure& failure) {
      console::warn(std::string("bundles: ") + failure.what());
    }
  }
  return {};
}

void BundleManifests::clear() {
  std::error_code ignored;
  // Goes by the start of the name alone, so the manifests of all builds are removed and other
  // files in the cache stay.
  for (auto& entry : std::filesystem::directory_iterator(cache_, ignored))
    if (entry.path().filename().string().starts_with(start)) std::filesystem::remove(entry, ignored);
}

bool BundleManifests::addFetched(BundleManifest& manifest, Of builds) const {
  const auto last = lastKept(builds);
  // Only bundles that the shelf has are added; naming others would promise content that is not
  // here.
  return last && addMissing(manifest, last->bundles, [this](auto& bundle) { return shelf_.has(bundle); });
}

void BundleManifests::addCarried(BundleManifest& manifest) const {
  try {
    addMissing(manifest, read(carried_).bundles, [this](auto& bundle) { return !shelf_.carriedFile(bundle).empty(); });
  } catch (const BundleFailure&) {  // it carries none
  }
}

}  // namespace ladle
