#include <memory>

#include <benchmark/benchmark.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/paint/painter.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "kernel/clock.hpp"

using namespace ladle;

namespace {

/// The head-up display and the panel of a product line, open.
struct OpenPanel {
  OpenPanel() {
    while (!host.activeWorld()) host.loop().frame();
    host.stage().get<world::UIOpenerButton>()->OpenLastProductLine();
    host.loop().run(1);
  }
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "copper-ladle-bench";
  Host host{std::make_unique<VirtualClock>(), {folder, assetFolders(), 1, {}, {}}};
  Painter painter{host.atlas(), host.icons()};
};

}  // namespace

/// What the main thread does for a frame's interface; an item is one quad.
static void paintOpenPanel(benchmark::State& state) {
  OpenPanel panel;
  for (auto _ : state) panel.host.interface().paint(panel.painter);
  state.SetItemsProcessed(state.iterations() * panel.painter.quads());
}
BENCHMARK(paintOpenPanel);

/// A frame of a list of so many items that moves by a quarter of a row.
static void scrollList(benchmark::State& state) {
  OpenPanel panel;
  auto& list = *panel.host.stage().get<RecyclingList>();
  list.setRows({});
  list.setItems(int(state.range()));
  float offset = 0;
  for (auto _ : state) {
    offset = offset < list.range().y ? offset + 46 : 0;
    list.setOffset({0, offset});
    panel.host.interface().paint(panel.painter);
  }
}
BENCHMARK(scrollList)->Arg(50)->Arg(10'000);
