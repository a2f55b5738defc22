#pragma once
#include <filesystem>
#include <string_view>
#include <vector>

namespace ladle {

/// The folders that hold the game's content, in the order to look through them: what we wrote, then what the build
/// makes of it. Found from the running program's own place, so it may be started from anywhere. To try other content,
/// put its folder in front.
std::vector<std::filesystem::path> assetFolders();

/// What the build has packed of it: "carried" is the content that the program brings along, "cloud" stands in for the
/// servers that have the rest in bundles.
std::filesystem::path packedFolder();

/// The file of this name ("sounds/tap.json") in the first folder that has it; empty where none does.
std::filesystem::path findAsset(const std::vector<std::filesystem::path>& folders, std::string_view name);

}  // namespace ladle
