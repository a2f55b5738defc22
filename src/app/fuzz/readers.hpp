#pragma once
#include <filesystem>
#include <span>
#include <string_view>
#include <vector>

namespace ladle {

/// One way in which something from outside comes into the game, as the game itself takes it. read() may refuse what it
/// is given, by any std::exception or a line in the log; everything else is a fault.
struct Reader {
  const char* name;
  enum class Form { Json, Bytes } form;
  void (*read)(std::string_view input);
  std::vector<const char*> examples;  // folders of the game's own content
  void (*writeExamples)(const std::filesystem::path& folder) = nullptr;
};

std::span<const Reader> readers();

}  // namespace ladle
