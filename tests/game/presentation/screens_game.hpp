#pragma once
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/scene/object.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "support/running_game.hpp"

namespace ladle {

/// Content in which screens of the first world have these prefabs, by their identifiers. An empty one is left out.
struct ScreensContent {
  explicit ScreensContent(const std::map<std::string, std::string>& prefabs) {
    std::stringstream read;
    read << std::ifstream(Content(assetFolders()).file("data/common/vi.json")).rdbuf();
    std::string looks = read.str();
    for (auto& [identifier, prefab] : prefabs) {
      std::string address = prefab.empty() ? "" : "test-" + identifier;
      if (!prefab.empty()) folder.write("screens/" + address + ".json", prefab);
      std::string record = '"' + identifier + R"(", "prefabAddress": ")";
      looks = std::regex_replace(looks, std::regex(record + R"([^"]*)"), record + address,
                                 std::regex_constants::format_first_only);
    }
    folder.write("data/common/vi.json", looks);
  }
  TemporaryFolder folder;
};

/// A running game with them.
struct ScreensGame : ScreensContent, RunningGame {
  explicit ScreensGame(const std::map<std::string, std::string>& prefabs = {})
      : ScreensContent(prefabs), RunningGame({.content = {folder.path()}, .tutorials = Tutorials::Off}) {
    Do("run 1");
  }
  world::IUICanvasManager& Canvases() { return Get<world::IUICanvasManager>(); }
  /// The component of that class on a screen or below it.
  template <class T>
  T& On(const std::string& screen) {
    for (T* one : Get<world::UILoader>().object().getAllBelow<T>())
      if ((one->object().path() + "/").find("/" + screen + "/") != std::string::npos) return *one;
    throw std::logic_error("there is none on " + screen);
  }
};

/// A kit's frame with a component, and perhaps more children. The class PlainScreen does nothing of its own.
inline std::string Framed(const std::string& frame, const std::string& component = R"("PlainScreen": {})",
                          const std::string& children = "") {
  return R"({"extends": "screens/kit/)" + frame + R"(.json", "components": {)" + component + R"(}, "children": {)" +
         children + "}}";
}

}  // namespace ladle
