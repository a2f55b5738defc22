#include "services/publishing/data_layout.hpp"

#include <cstdio>
#include <stdexcept>

#include "engine/content/digest.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"

namespace ladle::DataLayout {
namespace {

constexpr std::size_t digestLength = 16;

std::string folderOf(Place place, std::string_view block) {
  return (place == Place::Cloud ? "World Data/" : "Data/") + plain(block) + "/";
}
const char* endingOf(Place place) {
  return place == Place::Cloud ? ".json" : "";
}

}  // namespace

std::span<const Unit> unitsOf(std::string_view block) {
  static constexpr Unit ofUniverse[] = {{"un", "staticDataVersion"}, {"unin", "initialDataVersion"}};
  static constexpr Unit ofWorlds[] = {
      {"ec", "economicVersion"}, {"vi", "visualVersion"}, {"in", "initialVersion"}, {"mi", "missionVersion"}};
  if (block == universe) return ofUniverse;
  return ofWorlds;
}

std::string manifestPath(Place place, std::string_view block, std::string_view version) {
  return folderOf(place, block) + plain(version) + ".manifest" + endingOf(place);
}

std::string unitPath(Place place, std::string_view block, std::string_view identity, std::string_view version) {
  return folderOf(place, block) + plain(identity) + "/" + plain(version) + endingOf(place);
}

bool isPlain(std::string_view name) {
  return !name.empty() && name != "." && !containsAny(name, {"/", "\\", "..", std::string_view("\0", 1)});
}

std::string plain(std::string_view name) {
  if (!isPlain(name)) throw std::invalid_argument('"' + std::string(name) + "\" cannot be part of a path");
  return std::string(name);
}

std::string versionOf(std::string_view name, std::string_view text) {
  char digest[digestLength + 1];
  std::snprintf(digest, sizeof digest, "%016llx", static_cast<unsigned long long>(digestOf(text)));
  return std::string(name) + "-" + digest;
}

bool isWhole(std::string_view identity, std::string_view version, std::string_view text) {
  if (version.starts_with(std::string(identity) + "-") && version.size() == identity.size() + 1 + digestLength)
    return version == versionOf(identity, text);
  try {
    return JsonNode::parse(text).kind() == JsonNode::Kind::Object;
  } catch (const JsonError&) {
    return false;
  }
}

}  // namespace ladle::DataLayout
