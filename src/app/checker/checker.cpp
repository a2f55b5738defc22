#include "app/checker/checker.hpp"

#include <algorithm>

#include <unistd.h>

#include "app/checker/rules.hpp"
#include "app/host/host.hpp"
#include "engine/mesh/meshes.hpp"
#include "engine/motion/animation.hpp"
#include "engine/particles/particle_effect.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"

namespace ladle {
namespace {

/// What the game writes while it is checked, which nobody wants to keep.
struct Scratch {
  std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("copper-ladle-check-" + std::to_string(getpid()));
  Scratch() { std::filesystem::create_directories(folder); }
  ~Scratch() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }
};

/// Makes everything once that content describes; whatever is wrong with it goes to the console. No frame runs, since
/// most things only work in their places.
void checkAssets(Host& host) {
  for (auto& icon : host.icons().names()) host.icons().find(icon);
  Meshes meshes(host.content());
  for (auto& address : host.content().list("meshes")) meshes.get(address);
  for (auto& address : host.content().list("animations")) host.content().get<AnimatorController>(address);
  for (auto& address : host.content().list("effects")) host.content().get<ParticleEffect>(address);
  Scene& scene = host.stage().open("Check");
  for (auto& address : host.content().list("prefabs")) {
    Object& made = host.prefabs().make(address, scene);
    for (MeshView* view : made.getAllBelow<MeshView>())
      if (!view->mesh().empty()) meshes.get(view->mesh());
  }
}

}  // namespace

std::vector<std::string> checkContent(const std::vector<std::filesystem::path>& folders) {
  std::vector<std::string> told;
  auto listening = console::listen([&](console::Severity severity, std::string_view text) {
    if (severity != console::Severity::Info) told.emplace_back(text);
  });
  Scratch scratch;
  Host host(std::make_unique<VirtualClock>(), {scratch.folder, folders, 1, {}, {}});
  checkAssets(host);

  Rules rules(host.content());
  UniverseData universe = checkUniverse(rules);
  for (auto& address : host.content().list("data", "/ec.json"))
    checkWorld(rules, address.substr(5, address.size() - 5 - std::string_view("/ec.json").size()), universe);

  told.insert(told.end(), rules.faults().begin(), rules.faults().end());
  std::sort(told.begin(), told.end());
  told.erase(std::unique(told.begin(), told.end()), told.end());
  return told;
}

}  // namespace ladle
