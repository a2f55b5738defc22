/*
 * Draws small worlds off screen and checks the colours of single pixels: sun and shadow, lamps,
 * tints, fading and sprites. A test fills the frame, and its first call of at() draws it and keeps
 * the picture for the calls that follow. What changes after that stays unseen until redraw() drops
 * the kept picture. Most expected values derive from two brightnesses, lit and dark, which follow
 * from the light that SetUp() gives the frame.
 */
#include <memory>
#include <stdexcept>

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

#include "engine/gpu/picture.hpp"
#include "engine/gpu/texture.hpp"
#include "engine/gpu/window.hpp"
#include "engine/gpu/world_frame.hpp"
#include "engine/gpu/world_renderer.hpp"
#include "engine/mesh/mesh.hpp"
#include "engine/mesh/mesh_recipe.hpp"
#include "engine/space/space.hpp"

using namespace ladle;

namespace {

// The problems are dropped here, so a part that cannot be built shows only in the picture or in
// the count of triangles.
Mesh make(MeshPart part, std::string surface = {}) {
  std::vector<std::string> problems;
  return buildMesh({{std::move(part)}, {}, 1, std::move(surface)}, nullptr, problems);
}

MeshPart box(const glm::vec3& size) {
  MeshPart part;
  part.size = size;
  return part;
}

/// A white floor seen straight from above, 10 units to each side, north up: a unit is 10 pixels.
class World : public testing::Test {
 protected:
  void SetUp() override {
    try {
      window = std::make_unique<Window>("test", glm::ivec2(200), Window::Kind::OffScreen);
    } catch (const std::runtime_error& error) {
      // Skipping from SetUp() also keeps the test's body from running, which would otherwise use a
      // renderer that is still null.
      GTEST_SKIP() << error.what();
    }
    renderer = std::make_unique<WorldRenderer>(WorldRenderer::Smoothing::Samples);
    frame.camera = {{0, 10, 0}, fromEuler({90, 0, 0}), {10, 10}};
    frame.light = {{1, 1, 0}, {0.4f, 0.4f, 0.4f}, {0.5f, 0.5f, 0.5f}};
    add(floor);
  }

  MeshInstance& add(const Mesh& mesh, const glm::vec3& at = {0, 0, 0}) {
    MeshInstance& instance = frame.meshes.emplace_back(mesh);
    instance.matrix[3] = at;
    return instance;
  }
  // The world's origin is pixel (100, 100), so at(-5, 0.8) reads pixel (50, 108).
  Colour at(float x, float z) {
    if (!drawn) {
      renderer->draw(frame, window->target());
      drawn.emplace(window->target().read());
    }
    return drawn->at(100 + int(x * 10), 100 + int(z * 10));
  }
  void redraw() { drawn.reset(); }

  static MeshPart floorPart() {
    MeshPart part = box({100, 1, 100});
    part.shape = MeshPart::Shape::Flat;
    part.sides = 4;
    return part;
  }

  std::unique_ptr<Window> window;
  std::unique_ptr<WorldRenderer> renderer;
  WorldFrame frame;
  std::optional<Picture> drawn;
  Mesh floor = make(floorPart()), cube = make(box({2, 2, 2}));
};

// The sun's direction {1, 1, 0} meets the level floor at 45 degrees, whose cosine is 0.7071: lit
// is 0.4 + 0.35, about 0.75. In shadow only the ambient 0.4 is left.
constexpr float lit = 0.4f + 0.5f * 0.7071f, dark = 0.4f, tolerance = 0.01f;

}  // namespace

TEST_F(World, TheSunLightsAndThrowsSoftShadows) {
  add(cube, {-3, 0, 0});
  EXPECT_NEAR(at(5, 0).r, lit, tolerance);
  EXPECT_NEAR(at(-3, 0).r, lit, tolerance) << "the cube's top";
  // The sun stands in the east, 45 degrees high: the cube, 2 high, reaches 2 units to the west.
  EXPECT_NEAR(at(-5, 0).r, dark, tolerance);
  // The cube spans z from -1 to 1 and so does its shadow: 0.8 is still dark, 1.5 is lit, and 1
  // lies on the soft edge.
  EXPECT_NEAR(at(-5, 0.8f).r, dark, tolerance);
  EXPECT_NEAR(at(-6.5f, 0).r, lit, tolerance);
  EXPECT_NEAR(at(-5, 1.5f).r, lit, tolerance);
  float edge = at(-5, 1).r;
  EXPECT_GT(edge, dark + 0.05f);
  EXPECT_LT(edge, lit - 0.05f);

  renderer = std::make_unique<WorldRenderer>(WorldRenderer::Smoothing::Off);
  redraw();
  EXPECT_NEAR(at(5, 0).r, lit, tolerance) << "also where a processor draws alone";
  EXPECT_NEAR(at(-5, 0).r, dark, tolerance);
}

TEST_F(World, LampsShineOnTheirRectangleWhenItIsDark) {
  // Red is 0.2 by day and 1 under a lamp, so a spot beyond the lamps has a fifth of lit, and one
  // halfway out has the mean, 0.6. Blue falls from 1 to 0.5 under the lamp, which shows that
  // lamplight replaces daylight instead of adding to it.
  frame.light.day = {0.2f, 0.2f, 1};
  frame.light.lamplight = {1, 1, 0.5f};
  frame.light.lamps = {{{-4, 3}, {4, 2}}, {{100, 100}, {1, 1}}};
  EXPECT_NEAR(at(-2.2f, 3.8f).r, lit, tolerance);
  EXPECT_NEAR(at(-2.2f, 3.8f).b, lit / 2, tolerance);
  EXPECT_NEAR(at(-4, 7.5f).r, lit / 5, tolerance);
  EXPECT_NEAR(at(2, 3).r, lit / 5, tolerance);
  EXPECT_NEAR(at(-4, 5.5f).r, lit * 0.6f, 0.03f) << "halfway out";
}

TEST_F(World, ObjectsHaveColoursOfTheirOwn) {
  MeshPart part = box({2, 2, 2});
  // Tints count from 1, so 2 means the second of the list, which an instance holds as tints[1].
  part.tint = 2;
  std::vector<std::string> problems;
  Mesh dress = buildMesh({{part}, {Colour{}, Colour{1, 0, 0, 1}}, 1, {}}, nullptr, problems);
  add(dress, {-6, 0, 0});
  add(dress, {-2, 0, 0}).tints[1] = Colour{0, 1, 0, 1}.packed();
  MeshInstance& night = add(dress, {2, 0, 0});
  night.colour = {0.5f, 0.5f, 0.5f, 1};
  add(dress, {6, 0, 0}).flash = {0, 0, 1, 1};
  // The step is 0 left of the mesh's own middle and 1 right of it. With values.y at 1 the left
  // half is green and the right half yellow.
  Mesh striped = make(box({2, 2, 2}), "colour.rgb = vec3(step(0., place.x), values.y, 0.);");
  add(striped, {6, 0, 6}).values.y = 1;
  EXPECT_EQ(at(-6, 0).text(), (Colour{lit, 0, 0, 1}.text()));
  EXPECT_EQ(at(-2, 0).text(), (Colour{0, lit, 0, 1}.text()));
  EXPECT_NEAR(at(2, 0).r, lit / 2, tolerance);
  EXPECT_EQ(at(6, 0).text(), "#0000FF");
  EXPECT_EQ(at(5.5f, 6).text(), (Colour{0, lit, 0, 1}.text()));
  EXPECT_EQ(at(6.5f, 6).text(), (Colour{lit, lit, 0, 1}.text()));
  // Two triangles for the floor, and twelve for each of the four dresses and the striped box.
  EXPECT_EQ(renderer->figures().triangles, 2 + 5 * 12);
}

TEST_F(World, FadedThingsShowWhatIsBehindButNotTheirOwnInside) {
  // Without sun and with full ambient light the colours stay as given, so the numbers below come
  // from blending alone.
  frame.light.sun = {0, 0, 0, 1};
  frame.light.ambient = {1, 1, 1, 1};
  frame.meshes.clear();
  frame.background = {0, 0, 0, 1};
  add(cube).colour = {1, 0, 0, 0.5f};
  SpriteInstance& above = frame.sprites.emplace_back();
  above.centre = {0.5f, 5, 0};
  above.face(frame.camera, {1, 1});
  above.colour = {0, 0, 1, 0.5f};
  SpriteInstance hidden = above;
  hidden.centre = {-0.5f, 1, 0};
  frame.sprites.push_back(hidden);
  // Half of red over black is 0.5; a second layer from the cube's far side would make it 0.75. The
  // sprite at height 1 is inside the cube and adds no blue, while the one at height 5 halves the
  // red again to 0.25.
  EXPECT_NEAR(at(-0.5f, 0).r, 0.5f, tolerance) << "one layer of the cube, and nothing from inside it";
  EXPECT_NEAR(at(-0.5f, 0).b, 0, tolerance);
  EXPECT_NEAR(at(0.5f, 0).r, 0.25f, tolerance);
  EXPECT_NEAR(at(0.5f, 0).b, 0.5f, tolerance);
}

TEST_F(World, SpritesShowTheirPartOfAPictureUpright) {
  Picture picture({2, 2});
  for (int i : {0, 1}) picture.pixel(1, i)[i] = picture.pixel(1, i)[3] = 255;  // right half: red below green
  Texture texture(picture, Texture::Filter::Sharp);
  SpriteInstance& sprite = frame.sprites.emplace_back();
  sprite.texture = &texture;
  // Starts at the middle of the picture, so the transparent left half is left out and the right
  // half fills the whole sprite.
  sprite.low = {0.5f, 0};
  sprite.centre = {0, 1, 0};
  sprite.face(frame.camera, {4, 4});
  EXPECT_EQ(at(-1.5f, -1).text(), "#FF0000");
  EXPECT_EQ(at(1.5f, 1).text(), "#00FF00");
  redraw();
  frame.sprites[0].face(frame.camera, {4, 4}, 90);
  EXPECT_EQ(at(-1, 1).text(), "#FF0000") << "turned clockwise, what was below is on the left";
}
