/*
 * Reads, begins and counts up version texts that follow a schema such as "{major}.{minor}". Digits
 * matches a version against the schema and yields one text per definition, or nothing where it
 * does not fit; Write goes the other way. IncrementVersion turns the digits into numbers, lets
 * Increment change them and writes them back, so these lists must keep the order of the
 * definitions.
 */
#include "foundation/versioning/zeph_build_version.hpp"

#include <algorithm>
#include <set>

#include "kernel/text.hpp"

namespace ladle::zeph::inline versioning {

FIELDS(VersionDefinition, name, hasFixedLength, fixedLength, defaultValue, resetNextOnChange)
FIELDS(ZephBuildVersioningSettings, definitions, schema)

std::string VersionDefinition::ToFixedString(long long value) const {
  std::string digits = std::to_string(value);
  // At a fixed length of 3, 7 becomes "007"; 1234 is longer already and stays whole.
  if (hasFixedLength && int(digits.size()) < fixedLength) digits.insert(0, fixedLength - digits.size(), '0');
  return digits;
}

bool ZephBuildVersioningSettings::ValidateDefinitions() const {
  std::set<std::string> names;
  return std::ranges::all_of(definitions, [&](auto& one) { return names.insert(one.name).second; });
}

std::optional<std::string> ZephBuildVersioningSettings::ValidateSchema() const {
  std::string missing;
  for (auto& one : definitions)
    if (schema.find(one.SearchedString()) == schema.npos) missing += "\t - " + one.SearchedString() + "\n";
  if (missing.empty() && !schema.empty()) return std::nullopt;
  return "The schema must contain the following:\n" + missing;
}

std::optional<std::vector<std::string>> ZephBuildVersion::Digits(const std::string& version) const {
  auto& definitions = settings_.definitions;
  std::vector<std::string> digits(definitions.size());
  std::string_view schema = settings_.schema, rest = version;
  while (!schema.empty()) {
    auto number =
        std::ranges::find_if(definitions, [&](auto& one) { return schema.starts_with(one.SearchedString()); });
    if (number == definitions.end()) {
      // Any other character must stand in the version as it is. starts_with is false on an empty
      // rest, so remove_prefix has something to remove.
      if (!rest.starts_with(schema.front())) return std::nullopt;
      schema.remove_prefix(1), rest.remove_prefix(1);
      continue;
    }
    const std::size_t there = std::min(rest.find_first_not_of("0123456789"), rest.size());
    // Without a fixed length a leading 0 is the whole number, so "01" leaves a 1 that the schema
    // must account for; otherwise the whole run of digits is taken.
    const std::size_t length = number->hasFixedLength ? number->fixedLength : rest.starts_with('0') ? 1 : there;
    if (length == 0 || length > there) return std::nullopt;
    digits[number - definitions.begin()] = rest.substr(0, length);
    schema.remove_prefix(number->SearchedString().size()), rest.remove_prefix(length);
  }
  return rest.empty() ? std::optional(digits) : std::nullopt;
}

std::string ZephBuildVersion::Write(const std::vector<long long>& values) const {
  std::string version = settings_.schema;
  for (auto value = values.begin(); auto& one : settings_.definitions)
    version = replaceAll(version, one.SearchedString(), one.ToFixedString(*value++));
  return version;
}

std::string ZephBuildVersion::GetInitialVersion() const {
  std::vector<long long> values;
  for (auto& one : settings_.definitions) values.push_back(one.defaultValue);
  return Write(values);
}

void ZephBuildVersion::Increment(std::vector<long long>& values, std::size_t at) const {
  if (at >= values.size()) return;
  auto& definitions = settings_.definitions;
  long long value = values[at] + 1;
  // With a fixed length of 2, the 99 of 1.99 would become 100: the number before it goes up and
  // this one turns 0, giving 2.00. The first number has none before it and just wraps to 0.
  if (definitions[at].hasFixedLength && int(std::to_string(value).size()) > definitions[at].fixedLength) {
    if (at > 0) Increment(values, at - 1);
    value = 0;
  }
  // The reset passes on while each number in turn has resetNextOnChange: 1.4.7 becomes 2.0.0 if
  // the first two have it, 2.0.7 if just the first has.
  for (auto next = at + 1; next < values.size() && definitions[next - 1].resetNextOnChange; ++next) values[next] = 0;
  values[at] = value;
}

std::string ZephBuildVersion::IncrementVersion(const std::string& version, const std::string& definitionName) const {
  auto digits = Digits(version);
  if (!digits) return version;
  std::vector<long long> values;
  for (auto& text : *digits) {
    auto value = fromText<int>(text);
    if (!value) return version;
    values.push_back(*value);
  }
  auto& definitions = settings_.definitions;
  std::size_t named = std::ranges::find(definitions, definitionName, &VersionDefinition::name) - definitions.begin();
  // An unknown name gives the index past the end, and with no definitions size() - 1 wraps to a
  // huge one; Increment ignores both.
  Increment(values, definitionName.empty() ? values.size() - 1 : named);
  return Write(values);
}

int ZephBuildVersion::CompressVersion(const std::string& version) const {
  auto digits = Digits(version);
  // "1.0002" is joined to "10002" and gives 10002; a number too large for an int gives 0.
  return digits ? fromText<int>(join(*digits, "")).value_or(0) : 0;
}

}  // namespace ladle::zeph::inline versioning
