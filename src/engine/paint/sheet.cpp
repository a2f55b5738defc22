#include "engine/paint/sheet.hpp"

#include <algorithm>

#include "engine/gpu/texture.hpp"

namespace ladle {

Sheet::Sheet(glm::ivec2 size, Kind kind)
    : size_(size),
      kind_(kind),
      bytesPerPixel_(kind == Kind::Colour ? 4 : 1),
      bytes_(std::size_t(size.x) * std::size_t(size.y) * std::size_t(bytesPerPixel_)) {}

Sheet::Sheet(Picture picture) : size_(picture.size), kind_(Kind::Colour), bytesPerPixel_(4) {
  picture.premultiply();
  bytes_ = std::move(picture.bytes);
}

Sheet::Sheet(const Texture& drawn) : size_(drawn.size()), kind_(Kind::Colour), bytesPerPixel_(4), drawn_(&drawn) {}

Sheet::~Sheet() = default;

void Sheet::write(glm::ivec2 corner, glm::ivec2 size, const std::uint8_t* bytes) {
  std::size_t rowLength = std::size_t(size.x * bytesPerPixel_);
  for (int row = 0; row < size.y; ++row) {
    std::size_t start = std::size_t((corner.y + row) * size_.x + corner.x) * std::size_t(bytesPerPixel_);
    std::copy_n(bytes + std::size_t(row) * rowLength, rowLength, &bytes_[start]);
  }
  bool clean = changedFrom_ == changedTo_;
  changedFrom_ = clean ? corner.y : std::min(changedFrom_, corner.y);
  changedTo_ = clean ? corner.y + size.y : std::max(changedTo_, corner.y + size.y);
}

void Sheet::grow(int height) {
  size_.y = height;
  bytes_.reserve(std::size_t(size_.x * size_.x * bytesPerPixel_));  // room for a square, so that it is moved only once
  bytes_.resize(std::size_t(size_.x * size_.y * bytesPerPixel_));
  texture_.reset();
}

const Texture& Sheet::texture() {
  if (drawn_) return *drawn_;
  if (!texture_) {
    bool colour = kind_ == Kind::Colour;
    texture_ =
        std::make_unique<Texture>(size_, colour ? Texture::Format::Colour : Texture::Format::Grey,
                                  colour ? Texture::Filter::SmoothWithMipmaps : Texture::Filter::Smooth, bytes_.data());
  } else if (changedFrom_ < changedTo_) {
    std::size_t start = std::size_t(changedFrom_ * size_.x * bytesPerPixel_);
    texture_->write({0, changedFrom_}, {size_.x, changedTo_ - changedFrom_}, &bytes_[start]);
  }
  changedFrom_ = changedTo_ = 0;
  return *texture_;
}

}  // namespace ladle
