#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bundles/bundle_error_code.hpp"
#include "engine/bundles/bundle_files.hpp"

namespace ladle {

class BundleShelf;

struct BundleFailure : std::runtime_error {
  BundleFailure(BundleErrorCode code, const std::string& text) : std::runtime_error(text), code(code) {}
  BundleErrorCode code;
  bool isTheFiles = false;  // which would come no better at another try
};

/// The manifests that need no network: the program's own, and the last one that was fetched of each version. By a slip
/// of whoever has published it, or because it is over, one may name a group no more, or only a part of it. Who has the
/// rest goes on with it.
class BundleManifests {
 public:
  BundleManifests(std::filesystem::path cache, std::filesystem::path carried, const BundleShelf& shelf);

  /// Versions are called "BUILD/CONTENT", after the build of the program that they are for.
  void setVersion(std::function<std::string()> provider) { version_ = std::move(provider); }
  std::string version() const { return version_ ? version_() : ""; }

  /// Throws a BundleFailure when there is none, or none that can be used.
  static BundleManifest read(const std::filesystem::path& file);
  /// The program's own, which may be missing.
  const std::filesystem::path& carried() const { return carried_; }
  /// Where this version's is kept.
  std::filesystem::path kept() const;
  /// This version's of those that are kept, or else the latest.
  enum class Of { ThisBuild, AllBuilds };
  std::optional<BundleManifest> lastKept(Of builds) const;
  /// Removes all that are kept.
  void clear();

  /// Adds what the last one that is kept has beyond this one, as far as it was fetched. False when that is nothing.
  bool addFetched(BundleManifest& manifest, Of builds) const;
  /// The same for what the program carries.
  void addCarried(BundleManifest& manifest) const;

 private:
  std::filesystem::path cache_, carried_;
  const BundleShelf& shelf_;
  std::function<std::string()> version_;
};

}  // namespace ladle
