#pragma once
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "engine/assets/asset_folders.hpp"
#include "support/temporary_folder.hpp"

namespace ladle {

/// Content to lay over the game's own, in which the second world has the first one's numbers and looks, and a bare
/// room.
struct SecondWorld : TemporaryFolder {
  static constexpr const char* name = "ItalyWorld";

  enum class Intro { Seen, ToCome };

  explicit SecondWorld(Intro intro = Intro::Seen) {
    for (std::string unit : {"ec", "vi", "mi", "in"})
      write("data/ItalyWorld/" + unit + ".json", Own("data/USWorld/" + unit + ".json"));
    if (intro == Intro::Seen) {
      std::string save = Own("data/USWorld/in.json");
      write("data/ItalyWorld/in.json", save.insert(save.find('{') + 1, R"("worldOpenedBefore": true,)"));
    }
    for (std::string locale : {"en", "de", "ja"})
      write("texts/" + locale + "/ItalyWorld Table.json", Own("texts/" + locale + "/USWorld Table.json"));
    SetScene("{}");
  }

  /// The common restaurant, with an object of these components in it.
  void SetScene(const std::string& components) const {
    write("worlds/ItalyWorld/scene.json",
          R"({"extends": "scenes/restaurant.json", "children": {"Own": {"components": )" + components + "}}}");
  }

  /// The text of one of the game's own files.
  static std::string Own(const std::string& address) {
    for (auto& folder : assetFolders())
      if (std::ifstream file{folder / address}) return (std::ostringstream() << file.rdbuf()).str();
    throw std::runtime_error("the game has no " + address);
  }
};

}  // namespace ladle
