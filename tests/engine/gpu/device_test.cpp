#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>

#include <gtest/gtest.h>

#include "engine/gpu/buffer.hpp"
#include "engine/gpu/picture.hpp"
#include "engine/gpu/shader.hpp"
#include "engine/gpu/texture.hpp"
#include "engine/gpu/window.hpp"

using namespace ladle;

namespace {

class Device : public testing::Test {
 protected:
  void SetUp() override {
    try {
      window = std::make_unique<Window>("test", glm::ivec2{20, 10}, Window::Kind::OffScreen);
    } catch (const std::runtime_error& error) {
      GTEST_SKIP() << error.what();
    }
  }
  std::unique_ptr<Window> window;
};

std::vector<std::byte> contentsOf(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  std::string text{std::istreambuf_iterator<char>(in), {}};
  auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}

}  // namespace

TEST(Picture, SurvivesItsFile) {
  Picture picture({3, 2});
  for (std::size_t i = 0; i < picture.bytes.size(); ++i) picture.bytes[i] = std::uint8_t(i * 11);
  auto file = std::filesystem::path(testing::TempDir()) / "ladle_picture.png";
  writePng(file, picture);
  auto bytes = contentsOf(file);
  Picture back = readPng(bytes);
  EXPECT_EQ(back.size, picture.size);
  EXPECT_EQ(back.bytes, picture.bytes);

  bytes.resize(bytes.size() / 2);
  EXPECT_THROW(readPng(bytes), std::runtime_error);
  EXPECT_THROW(readPng({}), std::runtime_error);
  std::filesystem::remove(file);
  EXPECT_THROW(writePng(file / "nowhere.png", picture), std::runtime_error);
}

TEST_F(Device, DrawsInstancesOfTexturedTrianglesIntoTheRightPixels) {
  Shader shader("test",
                "layout(location = 0) in vec2 corner;\n"
                "layout(location = 1) in float shift;\n"
                "out vec2 uv;\n"
                "void main() { uv = corner; gl_Position = vec4(corner.x + shift - 1., corner.y * 2. - 1., 0, 1); }",
                "in vec2 uv; out vec4 colour; uniform sampler2D picture;\n"
                "void main() { colour = texture(picture, uv); }");
  Texture texture({2, 2}, Texture::Format::Colour, Texture::Filter::Sharp);
  const std::uint8_t red[] = {255, 0, 0, 255}, green[] = {0, 255, 0, 255};
  texture.write({0, 0}, {1, 1}, red);
  texture.write({1, 1}, {1, 1}, green);

  const glm::vec2 corners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
  const std::uint16_t indices[] = {0, 1, 2, 2, 1, 3};
  const float shifts[] = {0, 1};
  Buffer vertices, order, instances(Buffer::Use::EachFrame);
  vertices.fill(corners);
  order.fill(indices);
  instances.fill(shifts);
  VertexArray array;
  array.attach(vertices, sizeof(glm::vec2), {{0, VertexField::Type::Float2, 0}});
  array.attach(instances, sizeof(float), {{1, VertexField::Type::Float1, 0}}, VertexArray::Step::PerInstance);
  array.attachIndices(order);

  // Two squares side by side, each with red at its bottom left and green at its top right.
  for (auto kind : {FrameBuffer::Kind::Plain, FrameBuffer::Kind::Smoothed}) {
    FrameBuffer buffer({20, 10}, kind);
    buffer.target().clear({0, 0, 1, 1});
    shader.use();
    Shader::set(shader.uniform("picture"), 0);
    texture.bind(0);
    array.draw(6, 2);
    buffer.copyTo(window->target());
    Picture picture = window->target().read();
    ASSERT_EQ(picture.size, glm::ivec2(20, 10));
    for (int x : {0, 10}) {
      EXPECT_EQ(picture.at(x + 2, 2).text(), "#FF0000");
      EXPECT_EQ(picture.at(x + 7, 7).text(), "#00FF00");
      EXPECT_EQ(picture.at(x + 2, 7).text(), "#00000000");
    }
  }
}

TEST_F(Device, ShaderMistakesAreToldWithNameAndLine) {
  const char* vertex = "void main() { gl_Position = vec4(0); }";
  try {
    Shader("paint", vertex, "out vec4 colour;\nvoid main() {\n  colour = nothing;\n}");
    FAIL();
  } catch (const std::runtime_error& error) {
    std::string words = error.what();
    EXPECT_NE(words.find("\"paint\", fragment"), words.npos) << words;
    EXPECT_NE(words.find("0:3"), words.npos) << words;
    EXPECT_NE(words.find("nothing"), words.npos) << words;
  }
}

TEST(Window, SaysWhenThereIsNoDisplay) {
  if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) GTEST_SKIP() << "this machine has a display";
  try {
    Window window("test", {20, 10}, Window::Kind::OnScreen);
    GTEST_SKIP() << "this machine has a display";
  } catch (const std::runtime_error& error) {
    EXPECT_NE(std::string(error.what()).find("no display"), std::string::npos) << error.what();
  }
}

TEST_F(Device, ResizesAndOutlivesItsThings) {
  auto texture = std::make_unique<Texture>(glm::ivec2{4, 4});
  window->resize({30, 40});
  EXPECT_EQ(window->target().size, glm::ivec2(30, 40));
  window->target().clear({1, 0.5f, 0, 1});
  window->present();
  EXPECT_EQ(window->target().read().at(29, 39).text(), "#FF8000");
  window.reset();
  texture.reset();
}
