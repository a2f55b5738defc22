// The restaurant's economy with a menu of 60 recipes, all of them unlocked.
#include <filesystem>
#include <fstream>

#include <benchmark/benchmark.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/paint/painter.hpp"
#include "engine/ui/recycling_list.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"
#include "quiet_game.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

constexpr int recipeCount = 60;

// Holds the rewritten documents under content and the game's saves under saves. Every Game uses
// the same folder, so two of them must not live at once.
const std::filesystem::path folder = std::filesystem::temp_directory_path() / "copper-ladle-bench-menu";

/// Reads a block of the first restaurant, has it changed, and writes it where the game finds it first.
template <class Block, class Change>
void rewrite(const std::string& name, Change change) {
  Block block;
  // Reads from the usual folders and not from the rewritten ones, so changes don't pile up from
  // one Game to the next. Anything that fromJson returns counts as a failure and ends the program.
  if (!fromJson(block, *Content(assetFolders()).document(name)).empty()) std::abort();
  change(block);
  std::filesystem::create_directories((folder / "content" / name).parent_path());
  std::ofstream(folder / "content" / name) << toJson(block);
}

std::vector<std::filesystem::path> contentWithALongMenu() {
  // Takes the last Game's saves along with its documents, so each benchmark starts from the same
  // state.
  std::filesystem::remove_all(folder);
  std::vector<std::string> menu;
  rewrite<EconomicData>("data/USWorld/ec.json", [&](EconomicData& economy) {
    // Fills the menu up to 60 with copies of the first recipe, told apart by their index. With 20
    // recipes in the file, i runs from 20 to 59 and 40 copies are added; with 60 or more, none.
    for (int i = int(economy.recipes.size()); i < recipeCount; ++i) {
      economy.recipes.push_back(economy.recipes[0]);
      economy.recipes.back().identifier += std::to_string(i);
    }
    for (auto& recipe : economy.recipes) menu.push_back(recipe.identifier);
  });
  // The copies get the same identifiers as in the economy only while both lists start with the
  // same recipe and are equally long, as the suffix is counted from each list's own size.
  rewrite<VisualData>("data/USWorld/vi.json", [](VisualData& looks) {
    for (int i = int(looks.recipeVisualData.size()); i < recipeCount; ++i) {
      looks.recipeVisualData.push_back(looks.recipeVisualData[0]);
      looks.recipeVisualData.back().identifier += std::to_string(i);
    }
  });
  rewrite<PersistentStateData>("data/USWorld/in.json", [&](PersistentStateData& save) {
    save.persistentRecipeData.clear();
    for (auto& recipe : menu) save.persistentRecipeData.Add({.identifier = recipe, .isUnlocked = true});
  });
  auto folders = assetFolders();
  folders.insert(folders.begin(), folder / "content");
  return folders;
}

struct Game {
  Game() {
    while (!host.activeWorld()) host.loop().frame();
    // The pointers lead to the accessors of the world that is active now, so they must not be used
    // after that world is gone.
    for (auto& identifier : recipes().GetAllRecipeIdentifiers()) all.push_back(&recipes().Get(identifier));
    if (all.size() != recipeCount) std::abort();
  }
  Container& world() { return host.activeWorld()->World(); }
  RecipeContextAccessor& recipes() { return world().get<RecipeContextAccessor>(); }

  Host host{std::make_unique<VirtualClock>(),
            quietGame(folder / "saves", contentWithALongMenu(), Loop::Background::InStep)};
  std::vector<RecipeAccessor*> all;
};

/// What a card of the menu shows.
void read(const RecipeAccessor& recipe) {
  benchmark::DoNotOptimize(recipe.CurrentLevelState());
  benchmark::DoNotOptimize(recipe.GetNextThresholdState());
  benchmark::DoNotOptimize(recipe.GetFinalOrderPriceWithoutBoosts());
  benchmark::DoNotOptimize(recipe.NextFinalOrderPrice());
  benchmark::DoNotOptimize(recipe.GetCurrentUpgradePrice());
  benchmark::DoNotOptimize(recipe.UpgradeCanBeAfforded());
  benchmark::DoNotOptimize(recipe.TotalUpgradeablePrice());
  benchmark::DoNotOptimize(recipe.FinalOrderPriceOfMaxUpgradeableLevel());
}

}  // namespace

/// Every recipe rises by a level, and all that is shown of all of them is read again.
static void refreshAllPricesAfterALevelUp(benchmark::State& state) {
  Game game;
  auto& upgrades = game.world().get<IUpgradeController>();
  game.world().get<ICurrencyController>().ChangeCurrency({"SC", {1, 30}});
  for (auto _ : state) {
    state.PauseTiming();
    // Upgrades are done while the timing is paused, at a price of 0. A recipe at level 47 rises to
    // 48 and then stays there.
    for (auto* recipe : game.all)
      if (recipe->CurrentLevelState() < 48) upgrades.UpgradeRecipe(recipe->Identifier(), {"SC", 0}, 1);
    state.ResumeTiming();
    for (auto* recipe : game.all) read(*recipe);
  }
}
BENCHMARK(refreshAllPricesAfterALevelUp)->Unit(benchmark::kMicrosecond);

static void askTenThousandPrices(benchmark::State& state) {
  Game game;
  auto& recipes = game.recipes();
  // The index wraps round: with 60 identifiers, 10,000 questions make 166 full rounds and 40 more.
  // Each question includes finding the accessor by its identifier.
  auto& identifiers = recipes.GetAllRecipeIdentifiers();
  for (auto _ : state)
    for (std::size_t i = 0; i < 10'000; ++i)
      benchmark::DoNotOptimize(
          recipes.Get(identifiers[i % identifiers.size()]).GetFinalOrderPriceWithBoosts(VipPrice::No));
}
BENCHMARK(askTenThousandPrices)->Unit(benchmark::kMillisecond);

/// Guests pay a thousand times within a frame, while so many recipes are shown.
static void earnAThousandTimes(benchmark::State& state) {
  Game game;
  // Declared after game, so the listeners go before the recipes they read.
  Subscriptions listening;
  for (std::size_t i = 0; i < std::size_t(state.range(0)); ++i)
    listening += game.all[i]->RegisterToDataChange([&recipe = *game.all[i]](const std::string&) { read(recipe); });
  // No frame runs between the payments, so whatever the game puts off until the next frame is not
  // in the time.
  auto& currencies = game.world().get<ICurrencyController>();
  for (auto _ : state)
    for (int i = 0; i < 1000; ++i) currencies.ChangeCurrency({"SC", 1});
}
BENCHMARK(earnAThousandTimes)->Arg(0)->Arg(10)->Arg(60)->Unit(benchmark::kMillisecond);

/// A whole frame with the recipe menu open, without the graphics device. The list moves by a sixth of a row, and a coin
/// comes in; every 300 frames all are spent, so that what can be afforded keeps changing.
static void scrollRecipeMenu(benchmark::State& state) {
  Game game;
  Painter painter{game.host.atlas(), game.host.icons()};
  game.world().get<IUICanvasManager>().RequestCanvas("Menu", RecipeContextUIData{"Footer"});
  // Two frames for the menu to open: the next line uses the list without asking whether it is
  // there.
  game.host.loop().run(2);
  auto& list = *zeph::Registrator::Get("MenuScroll")->GetRegistratorComponent<RecyclingList>();
  auto& currencies = game.world().get<ICurrencyController>();
  currencies.ChangeCurrency({"SC", -200});
  for (int frame = 0; auto _ : state) {
    // Goes back to the top once the end is reached. With a range of 100, 0 is followed by 53, then
    // by a step to or past the end, then by 0.
    list.setOffset({0, list.offset().y < list.range().y ? list.offset().y + 53 : 0});
    // 299 frames bring a coin each and the 300th takes 299, so the purse returns to where it
    // began.
    currencies.ChangeCurrency({"SC", ++frame % 300 == 0 ? -299 : 1});
    game.host.loop().frame();
    game.host.interface().paint(painter);
  }
  state.counters["quads"] = painter.quads();
}
BENCHMARK(scrollRecipeMenu)->Unit(benchmark::kMicrosecond);
