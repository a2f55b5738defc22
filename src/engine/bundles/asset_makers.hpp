#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/content/content.hpp"

namespace ladle {

/// The type that an asset is asked for as, for code that hands assets on.
struct AssetKind {
  const std::type_info* type;
  /// For described records, which are read from their file as they are. Everything else needs a maker.
  std::shared_ptr<const void> (*read)(Content& content, std::string_view file);
};

template <class T>
AssetKind assetKind() {
  if constexpr (detail::Tables::has<T>)
    return {&typeid(T), [](Content& content, std::string_view file) -> std::shared_ptr<const void> {
              return content.get<T>(file);
            }};
  else
    return {&typeid(T), nullptr};
}

/// For those who load whatever lies at an address.
class AnyAsset {
 public:
  AnyAsset(std::shared_ptr<const void> asset, const std::type_info& type) : asset_(std::move(asset)), type_(type) {}
  template <class T>
  explicit AnyAsset(std::shared_ptr<const T> asset) : AnyAsset(std::move(asset), typeid(T)) {}

  /// Throws std::bad_cast when it is no T.
  template <class T>
  std::shared_ptr<const T> as() const {
    if (type_ != typeid(T)) throw std::bad_cast();
    return std::static_pointer_cast<const T>(asset_);
  }

 private:
  std::shared_ptr<const void> asset_;
  const std::type_info& type_;
};

/// A text as it stands in its file.
struct TextAsset {
  std::string text;
};

/// An asset first, then what else lies in its file, such as the single sprites of an atlas.
using Assets = std::vector<std::shared_ptr<const void>>;

/// Where an asset comes from: the name it is asked for by, and its file in the content.
struct AssetPlace {
  std::string address, file;
};

/// Makes assets of their files.
class AssetMakers {
 public:
  explicit AssetMakers(Content& content) : content_(content) {}

  /// Files below any folder of this name are taken for a T where nobody says what they are. `make` may throw.
  template <class T>
  void add(std::string folder, std::function<std::vector<std::shared_ptr<const T>>(const AssetPlace&)> make) {
    makers_.push_back({std::move(folder), assetKind<T>(), [make](const AssetPlace& place) {
                         auto made = make(place);
                         return Assets(made.begin(), made.end());
                       }});
  }
  /// The same for described records.
  template <class T>
  void addRecords(std::string folder) {
    makers_.push_back({std::move(folder), assetKind<T>(), nullptr});
  }

  /// Logs what is wrong. Empty when there is no such asset.
  Assets make(const AssetKind& kind, const AssetPlace& place) const;
  /// Whether the file lies in a folder of that kind.
  bool isOf(const AssetKind& kind, std::string_view file) const;

 private:
  struct Maker {
    std::string folder;
    AssetKind kind;
    std::function<Assets(const AssetPlace&)> make;  // none for records
  };
  const Maker* makerFor(std::string_view file) const;

  Content& content_;
  std::vector<Maker> makers_;
};

}  // namespace ladle
