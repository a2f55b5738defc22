/*
 * Measures collecting the quads of a full screen and, apart from it, laying out text. Studio holds
 * the fonts, atlas, icons and painter, and Panel lays out its three texts once, when it is made.
 * So paintScreen times only begin and paint, while layOutText makes a new layout in each round.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/paint/look.hpp"

using namespace ladle;

namespace {

// The members after the fonts are built from those above them, so their order must stay.
struct Studio {
  Fonts fonts;
  Atlas atlas{fonts};
  Icons icons{atlas, findAsset(assetFolders(), "icons.json")};
  Painter painter{atlas, icons};
};

/// A panel with ten upgrades on it: about what is on the screen when there is most to read.
class Panel {
 public:
  explicit Panel(Fonts& fonts)
      : name_(fonts, "Sharper knives", look::onPaper(36), {440, 50}),
        change_(fonts, "12 <color=#74CF46><b>→</b></color> <color=#3F9430>15</color>", look::onPaper(36), {440, 50}),
        price_(fonts, "1.25K", look::onColour(46), {200, 118}) {}

  void paint(Painter& painter) const {
    painter.box({{0, 0}, {1080, 1920}}, 0, look::plate(look::paper));
    for (int i = 0; i < 10; ++i) {
      Painter::Scope scope(painter);
      // Rows are 184 apart and 170 high, which leaves 14 between them. The places run from 1700
      // down to 44, each counted from the panel's origin, so the scope has to undo the move of the
      // row before.
      painter.move({24, 1700 - 184 * i});
      painter.clip({{0, -10}, {1032, 190}}, 30);
      painter.box({{0, 0}, {1032, 170}}, 30, look::row());
      painter.box({{18, 22}, {128, 128}}, 28, {.fill = look::chip});
      painter.icon("Knife", {82, 86}, 100, {.shadow = 5});
      painter.text(name_, {168, 110});
      painter.text(change_, {168, 64});
      look::bar(painter, {{168, 20}, {440, 24}}, 0.3f);
      painter.box({{732, 26}, {280, 118}}, 30, look::button(look::buy));
      painter.icon("Coin", {788, 90}, 68, {.rim = 4, .shadow = 4});
      painter.text(price_, {812, 28});
    }
  }

 private:
  TextLayout name_, change_, price_;
};

}  // namespace

/// Collecting a full screen whose texts are laid out already; an item is one quad.
static void paintScreen(benchmark::State& state) {
  Studio studio;
  Panel panel(studio.fonts);
  for (auto _ : state) {
    studio.painter.begin({1080, 1920});
    panel.paint(studio.painter);
  }
  // Each round paints the same, so the quads of the last one times the rounds give the total.
  state.SetItemsProcessed(state.iterations() * studio.painter.quads());
}
BENCHMARK(paintScreen);

static void layOutText(benchmark::State& state) {
  Fonts fonts;
  TextStyle style = look::onPaper(36);
  style.wrap = TextStyle::Wrap::Words;
  style.smallest = state.range() ? 10.f : 0.f;
  for (auto _ : state)
    benchmark::DoNotOptimize(
        TextLayout(fonts, "Guests wait at most a minute for a table, then they leave.", style, {400, 100}));
}
BENCHMARK(layOutText)->ArgName("shrinks")->Arg(0)->Arg(1);
