#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/paint/sheet.hpp"

namespace ladle {

class Atlas;
class JsonNode;

/// The game's small pictures by name: "Coin", "Burger", "Lock". They are made of colour emoji and pictures as a JSON
/// file says, each drawn when first asked for.
class Icons {
 public:
  /// What is wrong with the list is logged; the icons that could be read are there.
  Icons(Atlas& atlas, const std::filesystem::path& list);
  Icons(Atlas& atlas, const JsonNode& list);
  ~Icons();

  /// Tells where the pictures that icons name by their addresses lie.
  using Files = std::function<std::filesystem::path(std::string_view address)>;
  void setFiles(Files files) { files_ = std::move(files); }

  /// A number finds the n-th icon of the list, counted from 0. What is not there shows a crossed box, and is logged
  /// once. The reference is good as long as this object.
  const Image& find(std::string_view name);
  /// Whether to find() it in this frame. If not, another thread is drawing it, as it can where no emoji are needed.
  bool isReady(std::string_view name);
  /// Adds an icon described as in the list, or changes it. The name of another stands for the same picture.
  void define(const std::string& name, const JsonNode& how);
  /// In the list's order.
  std::vector<std::string> names() const;

 private:
  struct Icon;
  struct Drawing;
  Icon read(std::string name, const JsonNode& how) const;
  Image imageOf(std::string_view name, const Icon* icon);
  Image draw(const Icon& icon);
  std::filesystem::path fileOf(const std::string& address) const;
  Picture load(const std::string& address) const;

  Atlas& atlas_;
  Files files_;
  std::vector<Icon> icons_;
  std::map<std::string, Image, std::less<>> drawn_;
  std::map<std::string, Drawing, std::less<>> drawings_;  // of other threads, until find() takes them
};

}  // namespace ladle
