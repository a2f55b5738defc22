#include "engine/bundles/bundle_shelf.hpp"

#include <algorithm>

#include "kernel/console.hpp"

namespace ladle {

constexpr const char* partEnding = ".part";

static std::pair<std::string, std::string> readName(const std::filesystem::path& folder) {
  const std::string text = folder.filename().string();
  const std::size_t dash = std::min(text.rfind('-'), text.size());
  return {text.substr(0, dash), text.substr(std::min(dash + 1, text.size()))};
}

BundleShelf::BundleShelf(std::filesystem::path cache, std::filesystem::path carried)
    : fetched_(cache / "bundles"), carried_(std::move(carried)) {}

std::filesystem::path BundleShelf::folderOf(const Bundle& bundle) const {
  return fetched_ / (bundle.name + "-" + bundle.hash);
}
std::filesystem::path BundleShelf::partOf(const Bundle& bundle) const {
  auto part = folderOf(bundle);
  part += partEnding;
  return part;
}

bool BundleShelf::isWhole(const std::filesystem::path& folder) const {
  auto [known, isNew] = isWhole_.try_emplace(folder);
  if (isNew) known->second = hashUnpacked(folder) == readName(folder).second;
  return known->second;
}

std::filesystem::path BundleShelf::carriedFile(const Bundle& bundle) const {
  auto file = carried_ / bundle.file;
  auto [hash, isNew] = carriedHashes_.try_emplace(file);
  if (isNew && std::filesystem::exists(file)) hash->second = hashFile(file);
  return hash->second == bundle.hash ? file : std::filesystem::path();
}

/// Unpacked, or as the program carries it.
std::filesystem::path BundleShelf::forerunnerOf(const Bundle& bundle) const {
  std::filesystem::path last;
  std::error_code none;  // before the first bundle
  for (auto& entry : std::filesystem::directory_iterator(fetched_, none)) {
    const std::filesystem::path& folder = entry.path();
    if (readName(folder).first != bundle.name || folder == folderOf(bundle) || !isWhole(folder)) continue;
    if (last.empty() || last_write_time(last) < last_write_time(folder)) last = folder;
  }
  const auto file = carried_ / bundle.file;
  return last.empty() && std::filesystem::exists(file) ? file : last;
}

std::filesystem::path BundleShelf::openForerunner(const Bundle& bundle) const {
  const std::filesystem::path found = forerunnerOf(bundle);
  if (found.empty() || is_directory(found)) return found;
  const std::filesystem::path folder = fetched_ / (bundle.name + "-" + hashFile(found));
  try {
    unpackBundle(found, folder);
  } catch (const std::exception& failure) {
    console::warn("bundles: the program's own " + bundle.file + " can't be unpacked: " + failure.what());
    return {};
  }
  return folder;
}

void BundleShelf::sweep(Parts parts) {
  auto removeAll = [this](std::string_view ending) {
    std::error_code ignored;
    std::vector<std::filesystem::path> left;
    for (auto& entry : std::filesystem::directory_iterator(fetched_, ignored))
      if (entry.path().extension() == ending) left.push_back(entry.path());
    for (auto& path : left) std::filesystem::remove_all(path, ignored);
  };
  removeAll(unfinishedBundle);
  if (parts == Parts::Remove) removeAll(partEnding);
}

void BundleShelf::clean(const std::vector<Bundle>& bundles, std::set<std::filesystem::path> inUse) {
  for (const Bundle& bundle : bundles) {
    inUse.insert({folderOf(bundle), partOf(bundle)});
    if (auto older = forerunnerOf(bundle); !older.empty() && !has(bundle)) inUse.insert(older);
  }
  std::vector<std::filesystem::path> old;
  std::error_code ignored;
  for (auto& entry : std::filesystem::directory_iterator(fetched_, ignored))
    if (!inUse.contains(entry.path())) old.push_back(entry.path());
  for (auto& path : old) std::filesystem::remove_all(path, ignored), isWhole_.erase(path);
}

void BundleShelf::clear() {
  forget();
  std::error_code ignored;  // what stays is only content
  std::filesystem::remove_all(fetched_, ignored);
}

}  // namespace ladle
