#include "services/publishing/data_release.hpp"

#include <fstream>
#include <stdexcept>

#include "engine/content/content.hpp"
#include "engine/content/digest.hpp"
#include "kernel/text.hpp"

namespace ladle {

using namespace DataLayout;

static const JsonNode& needed(Content& content, const std::string& address) {
  if (const JsonNode* document = content.document(address)) return *document;
  throw std::runtime_error("without \"" + address + "\" there is no release");
}

DataRelease::DataRelease(Content& content) {
  const JsonNode& release = needed(content, "release.json");
  number_ = release["number"].text();
  structure_ = release["structure"].written();
  auto bundles = split(needed(content, "bundles.json")["version"].text(), '/');
  build_ = bundles.front();
  assetBundleKey_ = bundles.back();

  if (!content.file(serverInfo).empty()) {
    for (const JsonNode& packed : needed(content, serverInfo)["versions"].items()) {
      unpack(content, universe, packed["universeManifestVersion"].text());
      for (const JsonNode& world : packed["activeWorlds"].items())
        unpack(content, std::string(world["worldIdentifier"].text()), world["manifestVersion"].text());
    }
  }
  layOver(content);
}

void DataRelease::unpack(Content& content, const std::string& block, std::string_view manifestVersion) {
  const JsonNode& manifest = needed(content, manifestPath(Place::Build, block, manifestVersion));
  for (auto [identity, versionKey] : unitsOf(block))
    if (auto text = content.text(unitPath(Place::Build, block, identity, manifest[versionKey].text())))
      blocks_[block][identity] = std::move(*text);
}

bool DataRelease::hasPlainFiles(const Content& content) {
  return !content.list("data").empty();
}

void DataRelease::layOver(Content& content) {
  for (const std::filesystem::path address : content.list("data")) {
    if (isCommonFile(address.string())) continue;
    std::string text = content.text(address.string()).value_or("");
    if (text.find(jsonExtends) != std::string::npos) text = toJson(needed(content, address.string()));
    blocks_[address.parent_path().filename()][address.stem()] = std::move(text);
  }
}

JsonNode DataRelease::manifestOf(const std::string& block) const {
  JsonNode manifest;
  if (block != universe) manifest.set("worldIdentifier", block);
  manifest.set("manifestVersion", "");
  for (auto [identity, versionKey] : unitsOf(block)) {
    if (!blocks_.contains(block) || !blocks_.at(block).contains(identity))
      throw std::runtime_error("there is no \"data/" + block + "/" + identity + ".json\"");
    manifest.set(versionKey, versionOf(identity, blocks_.at(block).at(identity)));
  }
  manifest.set("manifestVersion", versionOf(block, toJson(manifest)));
  return manifest;
}

JsonNode DataRelease::entry() const {
  JsonNode worlds = JsonNode::list();
  for (auto& [block, units] : blocks_) {
    if (block == universe) continue;
    JsonNode world;
    world.set("worldIdentifier", block);
    world.set("manifestVersion", manifestOf(block)["manifestVersion"]);
    worlds.add(std::move(world));
  }
  JsonNode entry;
  entry.set("versionNumber", "");
  entry.set("universeManifestVersion", manifestOf(universe)["manifestVersion"]);
  entry.set("assetBundleKey", assetBundleKey_);
  entry.set("activeWorlds", std::move(worlds));
  const int contentNumber = int(digestOf(toJson(entry)) % 1'000'000'000);
  entry.set("versionNumber", number_ + "d" + structure_ + "." + toText(contentNumber) + "b" + build_);
  return entry;
}

DataRelease::Files DataRelease::files(Place place) const {
  Files all;
  for (auto& [block, units] : blocks_) {
    const JsonNode manifest = manifestOf(block);
    all[manifestPath(place, block, manifest["manifestVersion"].text())] = toJson(manifest);
    for (auto [identity, versionKey] : unitsOf(block))
      all[unitPath(place, block, identity, manifest[versionKey].text())] = units.at(identity);
  }
  if (place == Place::Build) all[serverInfo] = R"({"versions":[)" + toJson(entry()) + "]}";
  return all;
}

void DataRelease::write(Place place, const std::filesystem::path& folder) const {
  for (auto& [path, text] : files(place)) {
    std::filesystem::create_directories((folder / path).parent_path());
    if (!(std::ofstream(folder / path, std::ios::binary) << text).flush())
      throw std::runtime_error("cannot write " + (folder / path).string());
  }
}

}  // namespace ladle
