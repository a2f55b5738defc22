#include <ctime>
#include <memory>
#include <regex>

#include <benchmark/benchmark.h>

#include "app/host/host.hpp"
#include "app/host/warm_up.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/paint/painter.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/leaderboard/ui/leaderboard_list_adapter.hpp"
#include "game/presentation/canvases/canvas_manager.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/presentation/flights/flight_mono.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "quiet_game.hpp"
#include "services/publishing/top_lists.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

/// The head-up display alone, with four cards of missions, of which one calls to be claimed.
struct Display {
  explicit Display(std::vector<std::filesystem::path> content = assetFolders())
      : host(std::make_unique<VirtualClock>(), quietGame(folder.path(), std::move(content))) {
    host.content().get<TopLists>(TopLists::address)->write(folder.path() / "cloud/eu-store");
    while (!host.activeWorld()) host.loop().frame();
    auto& container = host.activeWorld()->World();
    auto& console = container.get<world::GameConsole>();
    console.Run({"enable-missions"});
    console.Run({"skip-missions", "12"});
    console.Run({"reach-mission", "0"});
    host.loop().run(1);
    container.get<world::UICanvasManager>().CloseAllCanvases(true);  // the next world is celebrated
    host.loop().run(3);
  }
  TemporaryFolder folder;
  Host host;
  Painter painter{host.atlas(), host.icons()};
};

/// The same with the panel of a product line open.
struct OpenPanel : Display {
  OpenPanel() {
    host.stage().get<world::UIOpenerButton>()->OpenLastProductLine();
    host.loop().run(1);
  }
};

/// Content in which the display has all of its buttons: screens that the world leaves out are the truck's.
struct AllButtons : TemporaryFolder {
  AllButtons() {
    const std::regex leftOut(
        R"re(("(Shop|Menu|Worlds|Leaderboard|Account|DailyReward|Manager|decorationFooterUI|Offer))re"
        R"re(", "prefabAddress": ")")re");
    const std::string address = "data/common/vi.json";
    write(address, std::regex_replace(*Content(folders).text(address), leftOut, "$1truck-earnings\""));
    folders.insert(folders.begin(), path());
  }
  std::vector<std::filesystem::path> folders = assetFolders();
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

/// A whole frame of the leaderboard, whose hundred rows pass at one a frame.
static void scrollLeaderboard(benchmark::State& state) {
  Display display;
  for (WarmUp warmUp(display.host); !warmUp.isDone(); display.host.loop().frame())
    while (warmUp.step()) continue;
  display.host.activeWorld()->World().get<world::UICanvasManager>().RequestSample("Leaderboard");
  display.host.loop().run(2);
  RecyclingList& list = display.host.stage().get<world::LeaderboardListAdapter>()->List();
  for (float offset = 0; auto _ : state) {
    offset = offset < list.range().y ? offset + 160 : 0;
    list.setOffset({0, offset});
    display.host.loop().frame();
    display.host.interface().paint(display.painter);
  }
  state.counters["rows"] = list.count();
}
BENCHMARK(scrollLeaderboard);

/// A whole frame of the world with its head-up display, all other screens closed, without the graphics device.
static void frameWithDisplay(benchmark::State& state) {
  Display display;
  for (auto _ : state) {
    display.host.loop().frame();
    display.host.interface().paint(display.painter);
  }
}
BENCHMARK(frameWithDisplay);

/// The same with every button, while coins leave and land so fast that 50 are in the air: 25 in each 18 frames, for 36
/// frames each.
static void frameWithFlights(benchmark::State& state) {
  AllButtons content;
  Display display(content.folders);
  for (auto* part : display.host.activeWorld()->WorldScene().getAll<world::OpenableUIElement>())
    part->SetVisualState(true, 0, true);
  auto& coins = *display.host.stage().get<world::FlightMono>();
  for (int frame = 0; auto _ : state) {
    if (frame++ % 18 == 0) coins.StartFlightWithData(25).forget();
    display.host.loop().frame();
    display.host.interface().paint(display.painter);
  }
  state.counters["quads"] = display.painter.quads();
}
BENCHMARK(frameWithFlights);

/// Opens every screen of the world in turn. The counters are the processor's milliseconds for the worst frame of each
/// one's opening, painting included: the first time and the last. As in the window, the warm-up comes before.
static void openEachScreen(benchmark::State& state) {
  Display display;
  auto& canvases = display.host.activeWorld()->World().get<world::UICanvasManager>();
  display.host.interface().paint(display.painter);
  auto milliseconds = [] {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
  };
  WarmUp warmUp(display.host);
  double& all = state.counters["warm-up"].value;
  double& worstStep = state.counters["warm-up's worst step"].value;
  for (; !warmUp.isDone(); display.host.loop().frame())
    for (bool isBusy = true; isBusy;) {
      const double began = milliseconds();
      isBusy = warmUp.step();
      worstStep = std::max(worstStep, milliseconds() - began);
      all += milliseconds() - began;
    }
  for (auto _ : state) {
    for (const std::string& screen : canvases.Identifiers()) {
      if (canvases.IsCanvasOpen(screen)) continue;
      double worst = 0;
      for (int frame = 0; frame < 30; ++frame) {
        double began = milliseconds();
        if (frame == 0) canvases.RequestSample(screen);
        display.host.loop().frame();
        display.host.interface().paint(display.painter);
        worst = std::max(worst, milliseconds() - began);
      }
      state.counters.try_emplace(screen + " first", worst);
      state.counters[screen] = worst;
      canvases.CloseAllCanvases(true);
      display.host.loop().run(0.5);
    }
  }
}
BENCHMARK(openEachScreen)->Iterations(3);
