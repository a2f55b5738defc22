/*
 * Turns content files into typed assets. A request names a type, which picks the maker; a request
 * for any asset lets the file's folder pick it instead. Described records need no maker function
 * and are read directly.
 */
#include "engine/bundles/asset_makers.hpp"

#include <algorithm>

#include "kernel/class.hpp"
#include "kernel/console.hpp"

namespace ladle {

/// The innermost folder that has a kind decides.
const AssetMakers::Maker* AssetMakers::makerFor(std::string_view file) const {
  const Maker* found = nullptr;
  std::size_t innermost = 0;
  for (const Maker& maker : makers_) {
    // The slash in front lets a folder at the start of the path match too. In "/ui/icons/a.png",
    // "ui" is found at 0 and "icons" at 3, so "icons" wins. Of two makers for the same folder, the
    // first added stays.
    std::size_t place = ("/" + std::string(file)).rfind("/" + maker.folder + "/");
    if (place == std::string::npos || (found && place <= innermost)) continue;
    found = &maker;
    innermost = place;
  }
  return found;
}

bool AssetMakers::isOf(const AssetKind& kind, std::string_view file) const {
  const Maker* maker = makerFor(file);
  return maker && *maker->kind.type == *kind.type;
}

Assets AssetMakers::make(const AssetKind& kind, const AssetPlace& place) const {
  try {
    if (*kind.type == typeid(AnyAsset)) {
      const Maker* maker = makerFor(place.file);
      if (!maker) throw std::runtime_error("nobody knows what kind of asset \"" + place.file + "\" is");
      Assets made = make(maker->kind, place);
      // Each asset is wrapped together with its maker's type, which AnyAsset::as() compares with
      // the one asked for.
      for (auto& one : made) one = std::make_shared<AnyAsset>(one, *maker->kind.type);
      return made;
    }
    // Entries without a function stand for records; they are passed over here and read below.
    auto maker = std::ranges::find_if(makers_, [&](auto& one) { return one.make && *one.kind.type == *kind.type; });
    if (maker != makers_.end()) return maker->make(place);
    if (!kind.read) throw std::runtime_error("nobody makes assets of the type " + classOf(*kind.type).fullName);
    auto record = kind.read(content_, place.file);
    // A missing record gives an empty list, not a list with a null in it, since AddressableAssets
    // tells failure by empty().
    return record ? Assets{record} : Assets();
  } catch (const std::exception&) {
    console::report(std::current_exception(), "loading \"" + place.address + '"');
    return {};
  }
}

}  // namespace ladle
