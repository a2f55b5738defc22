#include "engine/gpu/picture.hpp"

#include <fstream>
#include <stdexcept>
#include <system_error>

#include <png.h>

namespace ladle {

namespace {

// PNG rows run from the top down; a negative stride lets the library turn them round.
int rowStride(const Picture& picture) {
  return -picture.size.x * 4;
}

}  // namespace

Colour Picture::at(int x, int y) const {
  const std::uint8_t* p = pixel(x, y);
  return {p[0] / 255.f, p[1] / 255.f, p[2] / 255.f, p[3] / 255.f};
}

void Picture::premultiply() {
  for (std::size_t i = 0; i < bytes.size(); i += 4) {
    if (bytes[i + 3] == 255) continue;
    for (std::size_t part = i; part < i + 3; ++part)
      bytes[part] = std::uint8_t((bytes[part] * bytes[i + 3] + 127) / 255);
  }
}

void writePng(const std::filesystem::path& file, const Picture& picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = png_uint_32(picture.size.x);
  image.height = png_uint_32(picture.size.y);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  if (png_image_write_to_file(&image, file.c_str(), 0, picture.bytes.data(), rowStride(picture), nullptr)) return;
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
  throw std::runtime_error("cannot write " + file.string() + ": " + image.message);
}

Picture readPng(std::span<const std::byte> file) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size()))
    throw std::runtime_error(std::string("not a PNG picture: ") + image.message);
  constexpr png_uint_32 most = 8192;  // a few bytes can claim gigabytes
  if (image.width > most || image.height > most) {
    png_image_free(&image);
    throw std::runtime_error("a PNG picture of more than 8,192 pixels a side");
  }
  image.format = PNG_FORMAT_RGBA;
  Picture picture({int(image.width), int(image.height)});
  if (!png_image_finish_read(&image, nullptr, picture.bytes.data(), rowStride(picture), nullptr))
    throw std::runtime_error(std::string("broken PNG picture: ") + image.message);
  return picture;
}

Picture readPngFile(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream) throw std::runtime_error("there is no such file");
  const std::string bytes(std::istreambuf_iterator<char>(stream), {});
  return readPng(std::as_bytes(std::span(bytes)));
}

}  // namespace ladle
