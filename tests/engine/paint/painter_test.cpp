/*
 * Checks the painter in two ways. Collecting counts quads and draw calls and looks up icons
 * without a graphics device; Drawing adds a window off screen and compares pixels of the finished
 * picture. Painting always runs from begin() through the shapes to draw(), and picture() wraps
 * these steps around the shapes of one case. Fonts, atlas and icons are shared by all that a test
 * paints, which is what lets many shapes go into one call.
 */
#include "engine/paint/painter.hpp"

#include <cstring>
#include <functional>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/content/spread.hpp"
#include "engine/gpu/window.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/paint/text.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "support/temporary_folder.hpp"

namespace ladle {
namespace {

const Colour red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1}, black{0, 0, 0}, white{1, 1, 1};

/// Works without a graphics device.
struct Collecting : testing::Test {
  // The order of these members matters: the atlas is built on the fonts, the icons on the atlas,
  // and the painter on both.
  Fonts fonts;
  Atlas atlas{fonts};
  Content content{assetFolders()};
  Icons icons{atlas, iconList(content)};
  Painter painter{atlas, icons};
  Collecting() {
    icons.setFiles([](std::string_view address) { return findAsset(assetFolders(), address); });
  }
};

struct Drawing : Collecting {
  std::unique_ptr<Window> window;
  void SetUp() override {
    try {
      window = std::make_unique<Window>("painter", glm::ivec2(64), Window::Kind::OffScreen);
    } catch (const std::runtime_error& error) {
      GTEST_SKIP() << error.what();
    }
  }

  /// What is painted on a black canvas of 64 x 64.
  Picture picture(const std::function<void(Painter&)>& paint) {
    painter.begin({64, 64});
    // Covers what the previous picture left in the window, so cases that share it do not see each
    // other.
    painter.box({{0, 0}, {64, 64}}, 0, {.fill = black});
    paint(painter);
    painter.draw(window->target());
    return window->target().read();
  }
};

TEST_F(Drawing, PutsEveryShapeWhereItBelongs) {
  // Two pixels wide and high: blue and white above red and green.
  Picture four({2, 2});
  // Rows count from the bottom: red and green fill row 0, blue and white row 1.
  for (int i = 0; const Colour& colour : {red, green, blue, white}) {
    std::uint32_t bytes = colour.packed();
    std::memcpy(four.pixel(i % 2, i / 2), &bytes, 4);
    ++i;
  }
  Sheet sheet(four);
  Image image(sheet);
  Image framed = image;  // all of it is border
  framed.border = {1, 1, 1, 1};
  const Rect all{{0, 0}, {64, 64}};

  struct Spot {
    int x, y;
    Colour colour;
  };
  struct Case {
    const char* name;
    std::function<void(Painter&)> paint;
    std::vector<Spot> spots;
  };
  // Spots count from the bottom left and were chosen just inside or outside an edge. A tint
  // multiplies: red leaves nothing of green and turns white to red. A partly filled image is cut,
  // not squeezed, so the top quarter begins at y 48 and is still blue on the left. A clockwise
  // fill starts at the top, so its first quarter is the upper right.
  const Case cases[] = {
      {"box, from the bottom left",
       [](Painter& p) { p.box({{8, 4}, {20, 10}}, 0, {.fill = red}); },
       {{8, 4, red}, {27, 13, red}, {7, 4, black}, {28, 13, black}, {8, 14, black}, {8, 59, black}}},
      {"round corners, outline outside, lip below",
       [](Painter& p) {
         // The upper corners have a radius of 16 and the lower ones are square, so (17, 46) lies
         // beyond even the outline while (17, 17) is filled. The lip takes the lowest 8 pixels of
         // the box, y from 16 to 24, and the outline adds 4 outside it.
         p.box({{16, 16}, {32, 32}}, 16, 0,
               {.fill = red, .lip = 8, .lipColour = blue, .outline = 4, .outlineColour = white});
       },
       {{17, 46, black},
        {32, 46, red},
        {32, 26, red},
        {32, 20, blue},
        {17, 17, blue},
        {13, 20, white},
        {11, 20, black}}},
      {"gradient and shadow",
       [](Painter& p) {
         // Red at the top runs into blue at the bottom. The shadow reaches 8 below the box, from y
         // 32 down to 24.
         p.box({{0, 32}, {64, 32}}, 0, {.fill = red, .fillBelow = blue, .shadow = 8, .shadowColour = green});
       },
       {{32, 63, red}, {32, 32, blue}, {32, 28, green}, {32, 20, black}}},
      {"bubble's tail",
       [](Painter& p) { p.bubble({{4, 24}, {56, 30}}, 4, {32, 8}, {.fill = red}); },
       {{32, 12, red}, {20, 12, black}, {32, 30, red}}},
      {"a quarter of a ring",
       [](Painter& p) { p.ring({32, 32}, 30, 10, red, 0, 90); },
       {{50, 50, red}, {14, 50, black}, {50, 14, black}, {32, 32, black}}},
      {"star",
       [](Painter& p) { p.star({32, 32}, 30, {.fill = red}); },
       {{32, 58, red}, {12, 54, black}, {32, 8, black}, {32, 32, red}}},
      {"turned and scaled about a moved origin",
       [](Painter& p) {
         // Each step works in the axes that the earlier ones left, so their order counts. The box
         // becomes 20 long, is turned anticlockwise to point upwards, and covers x from 28 to 32
         // and y from 32 to 52.
         p.move({32, 32});
         p.turn(90);
         p.scale({2, 1});
         p.box({{0, 0}, {10, 4}}, 0, {.fill = red});
       },
       {{30, 34, red}, {29, 50, red}, {34, 34, black}, {30, 54, black}}},
      {"clips within clips, with the corners of each",
       [&](Painter& p) {
         // What is seen lies in both clips, x from 8 to 40. The first one rounds the corners on
         // the left; the second is square, so (39, 1) stays red.
         p.clip({{8, 0}, {56, 64}}, 16);
         p.clip({{0, 0}, {40, 64}});
         p.box(all, 0, {.fill = red});
       },
       {{9, 1, black}, {9, 62, black}, {7, 32, black}, {9, 32, red}, {39, 1, red}, {39, 62, red}, {40, 32, black}}},
      {"what a scope set ends with it",
       [&](Painter& p) {
         {
           // If the clip or the fading outlived the scope, the box painted after it would not
           // reach the middle.
           Painter::Scope scope(p);
           p.clip({{0, 0}, {8, 8}});
           p.fade(0);
         }
         p.box(all, 0, {.fill = red});
       },
       {{32, 32, red}}},
      {"faded",
       [&](Painter& p) {
         p.fade(0.5f);
         p.box(all, 0, {.fill = white});
       },
       {{32, 32, Colour{0.5f, 0.5f, 0.5f}}}},
      {"image",
       [&](Painter& p) { p.image(image, all); },
       {{2, 2, red}, {61, 2, green}, {2, 61, blue}, {61, 61, white}}},
      {"tinted image",
       [&](Painter& p) { p.image(image, all, {.tint = red}); },
       {{2, 2, red}, {61, 2, black}, {61, 61, red}}},
      {"half an image",
       [&](Painter& p) { p.image(image, all, {.fill = ImageStyle::Fill::Top, .amount = 0.25f}); },
       {{2, 61, blue}, {2, 49, blue}, {2, 46, black}}},
      {"a quarter turn of an image",
       [&](Painter& p) { p.image(image, all, {.fill = ImageStyle::Fill::Clockwise, .amount = 0.25f}); },
       {{61, 61, white}, {61, 2, black}, {2, 2, black}, {2, 61, black}}},
      {"an image's borders keep their size",
       [&](Painter& p) {
         // In a square of 2 the four corners fill everything. In one of 32 they still take a
         // single pixel each, so red and white sit in the outermost pixels.
         p.image(framed, {{0, 0}, {2, 2}});
         p.image(framed, {{32, 32}, {32, 32}});
       },
       {{0, 0, red}, {1, 1, white}, {32, 32, red}, {63, 63, white}}},
  };
  for (const Case& c : cases) {
    Picture drawn = picture(c.paint);
    for (const Spot& spot : c.spots) {
      Colour colour = drawn.at(spot.x, spot.y);
      // The channel that is furthest off decides, with room for smoothing and rounding.
      float off = std::max(
          {std::abs(colour.r - spot.colour.r), std::abs(colour.g - spot.colour.g), std::abs(colour.b - spot.colour.b)});
      EXPECT_LT(off, 0.06f) << c.name << " at " << spot.x << ", " << spot.y << ": " << colour.text();
    }
  }
}

TEST_F(Drawing, WritesTextAsFarAsItIsSpoken) {
  TextLayout layout(fonts, "II", {.size = 60, .colour = red, .outline = 0.1f, .outlineColour = blue});
  // Counts the pixels of pure red with only the first characters written. Blended pixels at the
  // edges match neither colour. The outline has to come and go with the letters, so blue is there
  // exactly when red is.
  auto reds = [&](int characters) {
    Picture drawn = picture([&](Painter& p) { p.text(layout, {8, 0}, characters); });
    int count = 0, blues = 0;
    for (int i = 0; i < 64 * 64; ++i) {
      count += drawn.at(i % 64, i / 64) == red;
      blues += drawn.at(i % 64, i / 64) == blue;
    }
    EXPECT_EQ(count > 0, blues > 0);
    return count;
  };
  EXPECT_EQ(reds(0), 0);
  EXPECT_GT(reds(1), 300);
  // Two equal letters give about twice the red of one.
  EXPECT_NEAR(reds(2), 2 * reds(1), 60);
}

TEST_F(Collecting, NeedsOneCallForAWholeScreen) {
  Picture pixel({1, 1});
  Sheet own(pixel);
  painter.begin({1000, 1000});
  for (int i = 0; i < 5; ++i) {
    painter.icon("Coin", {100, 100}, 50, {.rim = 4});
    painter.text("Sharper knives", {{0, 0}, {500, 100}}, {});
    painter.box({{0, 0}, {10, 10}}, 0, {});
  }
  // Icons, text and plain boxes alternate here, yet all come from the one atlas, so nothing forces
  // a new call.
  EXPECT_EQ(painter.drawCalls(), 1);
  int before = painter.quads();
  painter.box({{2000, 0}, {10, 10}}, 0, {});
  // The box itself ends at x -2, but its outline of 5 reaches x 3 and can be seen. The box before
  // it lies wholly outside and adds no quad.
  painter.box({{-12, 0}, {10, 10}}, 0, {.outline = 5});
  EXPECT_EQ(painter.quads(), before + 1) << "only what can be seen is drawn";
  // This image lies on a sheet of its own, and changing the sheet costs a second call.
  painter.image(Image(own), {{0, 0}, {10, 10}});
  EXPECT_EQ(painter.drawCalls(), 2);
}

TEST_F(Collecting, AnIconChangedForTheWorseShowsACrossedBox) {
  // The reference is taken before the icon is defined anew and has to stay usable, with something
  // to show, after a definition that cannot be drawn.
  const Image& image = icons.find("Coin");
  icons.define("Coin", JsonNode::parse(R"("no emoji")"));
  EXPECT_NE(image.sheet, nullptr);
}

TEST_F(Drawing, AnIconOfALargePictureIsSmallAndKeepsItsShapeAndColour) {
  TemporaryFolder folder;
  Picture wide({1200, 600});
  const std::uint32_t halfRed = Colour{1, 0, 0, 0.5f}.packed();
  for (std::size_t i = 0; i < wide.bytes.size(); i += 4) std::memcpy(&wide.bytes[i], &halfRed, 4);
  writePng(folder.path() / "wide.png", wide);
  // Sends icon files to the temporary folder, and has to be set before the icon is looked up.
  icons.setFiles([&](std::string_view address) { return folder.path() / address; });
  icons.define("Wide", JsonNode::parse(R"("wide.png")"));

  EXPECT_LE(icons.find("Wide").size().x, 300);
  Picture seen = picture([](Painter& painter) { painter.icon("Wide", {32, 32}, 64); });
  // Half transparent red over black gives 0.5; counting the alpha twice would give 0.25. The
  // picture is twice as wide as high, so at 64 wide it covers y from 16 to 48 and leaves (32, 8)
  // black.
  EXPECT_NEAR(seen.at(4, 32).r, 0.5, 0.02);
  EXPECT_EQ(seen.at(32, 8).r, 0);
}

TEST_F(Collecting, FindsIconsAndReportsWhatIsWrong) {
  TemporaryFolder folder;
  auto list = folder.write("icons.json", R"({"Coin": "🪙", "Letter": "a", "Mix": [{"emoji": "🪙", "size": "big"}]})");
  std::vector<std::string> log;
  // Listens before the icons are made, since the bad size is already reported while the list is
  // read.
  auto ear = console::listen([&](console::Severity, std::string_view text) { log.emplace_back(text); });
  Icons own(atlas, list);
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("size")));
  log.clear();
  // A number finds an icon by its place in the list, counted from 0.
  EXPECT_EQ(own.find("0").part, own.find("Coin").part);
  EXPECT_TRUE(log.empty());
  for (int i = 0; i < 2; ++i)
    for (const char* name : {"Letter", "3", ""}) EXPECT_TRUE(own.find(name).sheet);
  EXPECT_EQ(log.size(), 3u) << "each is reported once";

  log.clear();
  for (const std::string& name : icons.names()) icons.find(name);
  EXPECT_GT(icons.names().size(), 60u);
  // The message is put together only when the check fails, and then the log has a first entry.
  EXPECT_TRUE(log.empty()) << log[0];
}

}  // namespace
}  // namespace ladle
