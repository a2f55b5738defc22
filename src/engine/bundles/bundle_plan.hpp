#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "kernel/describe.hpp"
#include "kernel/json.hpp"

namespace ladle {

class Content;

/// What "bundles.json" of the content says of them all.
struct BundleRelease {
  std::string bucket, version;       // where in the cloud they are
  std::vector<std::string> carried;  // groups that the program brings along
  JsonNode groups;                   // see planBundles()
  DESCRIBED(BundleRelease);
};

/// A file that reaches the device in a bundle.
struct BundledFile {
  std::string group, bundle, file;
  std::string address;  // what it is asked for by; empty for what only comes along with others
};

/// Reads which files of the content go into which bundle of which group, the "groups" of "bundles.json":
///
///   "USWorld": {                         // a group: its bundles are fetched together
///     "kitchen": {                       // a bundle: one file in the cloud
///       "prefabs/kitchen/": "",          // prefabs/kitchen/stove.json is found as "stove",
///       "sounds/": "sounds/",            // sounds/tap.wav as "sounds/tap",
///       "meshes/kitchen/": null,         // and these only by others' references
///       "icons/us.json": "ShopIcons"     // a single file
///     }
///   }
///
/// The longest name that fits a file decides. What nothing fits is carried by the program itself and left out here.
/// Throws when two files would have one address.
std::vector<BundledFile> planBundles(const Content& content, const JsonNode& plan);

/// A drawing never reaches the device, only the picture that the build makes of it.
bool isDrawing(std::string_view file);

}  // namespace ladle
