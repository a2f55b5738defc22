#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace ladle {

/// Looks through the game's content for whatever would go wrong in play, mostly without a word. Each line names a file,
/// the place in it, and the rule that is broken there.
std::vector<std::string> checkContent(const std::vector<std::filesystem::path>& folders);

}  // namespace ladle
