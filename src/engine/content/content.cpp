/*
 * Finds files by address in a row of folders, parses them as JSON and turns them into typed
 * records. get() asks document(), which asks text(), which asks file(); a null or empty answer at
 * one stage ends the ones after it. Parsed documents are kept until the folders change, records
 * only while somebody holds them. Problems go through complain(), so asking again for the same
 * broken content logs nothing new.
 */
#include "engine/content/content.hpp"

#include <algorithm>
#include <fstream>

#include "kernel/console.hpp"

namespace ladle {

bool isInnerPath(const std::filesystem::path& path) {
  // Goes by whole parts of the path: "a..b" passes, while "a/../b" is refused although it would
  // end up inside.
  return !path.empty() && !path.is_absolute() && std::find(path.begin(), path.end(), "..") == path.end();
}

Content::Content(std::vector<std::filesystem::path> folders) : folders_(std::move(folders)) {}

void Content::mount(std::filesystem::path folder) {
  folders_.push_back(std::move(folder));
  documents_.clear();
  ++version_;
}

void Content::unmount(const std::filesystem::path& folder) {
  std::erase(folders_, folder);
  documents_.clear();
  records_.clear();
  ++version_;
}

std::filesystem::path Content::file(std::string_view address) const {
  std::filesystem::path wanted(address);
  if (!isInnerPath(wanted)) return {};
  // The first folder that has the file wins, so an earlier folder hides the same address in later
  // ones.
  for (auto& folder : folders_) {
    std::error_code ignored;
    if (std::filesystem::is_regular_file(folder / wanted, ignored)) return folder / wanted;
  }
  return {};
}

std::optional<std::string> Content::text(std::string_view address) const {
  auto path = file(address);
  if (path.empty()) return std::nullopt;
  std::ifstream stream(path, std::ios::binary);
  std::string text(std::istreambuf_iterator<char>(stream), {});
  if (!stream.good() && !stream.eof()) return std::nullopt;
  return text;
}

const JsonNode* Content::document(std::string_view address) {
  auto known = documents_.find(address);
  if (known != documents_.end()) return known->second.get();
  std::unique_ptr<JsonNode> document;
  // References into a std::map outlast later insertions, so this one stays good while extend()
  // adds other documents. A failure stays as nullptr and is not tried again until the folders
  // change.
  auto& kept = documents_[std::string(address)];  // empty meanwhile, which ends a circle of extensions
  if (auto text = this->text(address)) {
    try {
      document = std::make_unique<JsonNode>(JsonNode::parse(*text, address));
      if (text->find(jsonExtends) != std::string::npos) extend(*document);
    } catch (const JsonError& error) {
      complain(error.what());
    }
  } else {
    complain("there is no \"" + std::string(address) + "\"");
  }
  kept = std::move(document);
  return kept.get();
}

void Content::extend(JsonNode& node) {
  for (JsonNode& item : node.items()) extend(item);
  const JsonNode* address = node.find(jsonExtends);
  if (!address) return;
  const JsonNode* base = document(address->text());
  if (!base || base->kind() != JsonNode::Kind::Object) {
    complain(address->place() + ": cannot extend \"" + std::string(address->text()) + "\"");
    base = nullptr;
  }
  node.remove(jsonExtends);
  if (!base) return;
  // Works on a copy, as the base is shared with others. A base {a: 1, b: 2} under {b: 3} gives {a:
  // 1, b: 3}.
  JsonNode whole = *base;
  mergeJson(whole, node);
  while (!node.items().empty()) node.remove(std::string(node.items().front().name()));  // it keeps its name and line
  for (const JsonNode& member : whole.items()) node.set(member.name(), member);
}

std::vector<std::string> Content::list(std::string_view folder, std::string_view ending) const {
  std::vector<std::string> found;
  for (auto& root : folders_) {
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator file(root / folder, error), end; !error && file != end;
         file.increment(error)) {
      std::string address = file->path().lexically_relative(root).generic_string();
      if (file->is_regular_file() && address.ends_with(ending)) found.push_back(address);
    }
  }
  std::sort(found.begin(), found.end());
  // The same address in two folders is one file to file(), so it is listed once; unique() needs
  // the sorting before it.
  found.erase(std::unique(found.begin(), found.end()), found.end());
  return found;
}

std::shared_ptr<const void> Content::get(std::string_view address, const std::type_info& type, Maker make) {
  auto& place = records_[{std::string(address), type}];
  if (auto record = place.lock()) return record;
  const JsonNode* node = document(address);
  if (!node) return nullptr;
  JsonProblems problems;
  auto record = make(*node, problems);
  for (auto& problem : problems) complain(problem);
  place = record;
  return record;
}

void Content::complain(const std::string& line) {
  if (std::find(told_.begin(), told_.end(), line) != told_.end()) return;
  told_.push_back(line);
  console::error(line);
}

}  // namespace ladle
