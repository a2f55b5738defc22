/*
 * Draws a single frame off screen in which twenty-one icons are needed for the first time, then
 * reads back the middle pixel to see that the first icon kept its own picture. The test is skipped
 * where no window can be made.
 */
#include "engine/view/screen.hpp"

#include <stdexcept>

#include <gtest/gtest.h>

#include "engine/content/content.hpp"
#include "engine/gpu/window.hpp"
#include "engine/input/input.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/interface.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

TEST(Screen, ShowsManyNewIconsInOneFrame) {
  std::unique_ptr<Window> window;
  try {
    window = std::make_unique<Window>("screen", glm::ivec2(64), Window::Kind::OffScreen);
  } catch (const std::runtime_error& error) {
    GTEST_SKIP() << error.what();
  }
  constexpr int count = 20;  // more than the first sheet has room for
  // The JSON object stays open here; its closing brace is added when the file is written.
  std::string list = R"({"Red": [{"emoji": "⬛", "colour": "#FF0000"}])";
  for (int i = 0; i < count; ++i)
    list += ", \"Other" + std::to_string(i) + R"(": [{"emoji": "⬛", "colour": "#0000FF"}])";
  TemporaryFolder folder;
  Content content({folder.path()});
  Atlas atlas(Fonts::shared());
  Icons icons(atlas, folder.write("icons.json", list + "}"));
  Loop loop(std::make_unique<VirtualClock>());
  Stage stage(loop, &content);
  stage.setScreen({64, 64});
  Input input(loop);
  Interface interface(stage, input);
  Scene& scene = stage.open("Room");
  scene.add("camera").add<Camera>();
  auto show = [&](const std::string& icon, const glm::vec3& at) {
    Object& object = scene.add(icon);
    object.setPosition(at);
    object.add<SpriteView>().setIcon(icon);
  };
  // Red stands in the middle, and the others at x = 3, so that none of them covers the pixel read
  // below.
  show("Red", {0, 0, 5});
  for (int i = 0; i < count; ++i) show("Other" + std::to_string(i), {3, 0, 5});

  Screen screen(content, atlas, icons, WorldRenderer::Smoothing::Samples);
  screen.draw(stage, interface, window->target());
  // The middle of a 64 by 64 target; blue here would mean that Red was drawn with a picture of the
  // others.
  Colour middle = window->target().read().at(32, 32);
  EXPECT_GT(middle.r, 0.9f);
  EXPECT_LT(middle.b, 0.1f);
}
