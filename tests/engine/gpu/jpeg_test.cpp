#include "engine/gpu/jpeg.hpp"

#include <gtest/gtest.h>

#include "support/jpeg_file.hpp"

namespace ladle {
namespace {

Picture read(const std::string& file) {
  return readJpeg(std::as_bytes(std::span(file)), 64);
}

TEST(Jpeg, IsReadFromTheBottomUp) {
  const Picture picture = read(jpegFile(64, 16));
  EXPECT_EQ(picture.size, glm::ivec2(64, 16));
  EXPECT_EQ(picture.at(3, 0), Colour(0, 0, 0, 1));
  EXPECT_EQ(picture.at(3, 15), Colour(1, 1, 1, 1));
}

TEST(Jpeg, ThatIsTooLargeOrCutOffIsRefused) {
  EXPECT_THROW(read(jpegFile(8, 65)), std::runtime_error);
  const std::string whole = jpegFile(64, 64);
  for (std::size_t length = 0; length < whole.size() - 2; ++length)
    EXPECT_THROW(read(whole.substr(0, length)), std::runtime_error) << length;
}

}  // namespace
}  // namespace ladle
