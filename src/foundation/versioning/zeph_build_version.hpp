#pragma once
#include <optional>
#include <string>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline versioning {

/// One of the numbers in a program's version.
struct VersionDefinition {
  std::string name;
  bool hasFixedLength = false;
  int fixedLength = 0;  // digits
  int defaultValue = 0;
  bool resetNextOnChange = false;
  DESCRIBED(VersionDefinition);

  std::string SearchedString() const { return "{" + name + "}"; }
  std::string ToFixedString(long long value) const;
};

/// What the versions of a program look like, for those who make releases.
struct ZephBuildVersioningSettings {
  std::vector<VersionDefinition> definitions;  // the most significant first
  std::string schema;                          // "{major}.{minor}"; all else in it stands for itself
  DESCRIBED(ZephBuildVersioningSettings);

  /// No two have one name.
  bool ValidateDefinitions() const;
  /// What it lacks, if anything.
  std::optional<std::string> ValidateSchema() const;
};

/// Checks, begins and counts up such versions.
class ZephBuildVersion {
 public:
  explicit ZephBuildVersion(ZephBuildVersioningSettings settings) : settings_(std::move(settings)) {}

  bool IsVersionValid(const std::string& version) const { return Digits(version).has_value(); }
  std::string GetInitialVersion() const;
  /// Of the last number where none is named. One of fixed length carries over. What is no version stays as it is.
  std::string IncrementVersion(const std::string& version, const std::string& definitionName = {}) const;
  /// All its digits as one number, as stores want it; 0 where that is none.
  int CompressVersion(const std::string& version) const;

 private:
  /// Of each definition.
  std::optional<std::vector<std::string>> Digits(const std::string& version) const;
  void Increment(std::vector<long long>& values, std::size_t at) const;
  std::string Write(const std::vector<long long>& values) const;

  ZephBuildVersioningSettings settings_;
};

}  // namespace ladle::zeph::inline versioning
