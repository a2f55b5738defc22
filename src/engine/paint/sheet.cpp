#include "engine/paint/sheet.hpp"

#include <algorithm>
#include <cstdlib>
#include <new>

#include <sys/mman.h>
#include <unistd.h>

#include "engine/gpu/texture.hpp"

namespace ladle {

namespace {

/// The system gives the memory when it is first written to, so rows that are never used cost nothing.
std::shared_ptr<std::uint8_t[]> emptyBytes(std::size_t count) {
  auto* bytes = static_cast<std::uint8_t*>(std::calloc(count, 1));
  if (!bytes) throw std::bad_alloc();
  return {bytes, std::free};
}

/// Asks for the memory of these bytes at once. Page by page, as pictures are written, it can take twenty times as long.
void prepare([[maybe_unused]] std::uint8_t* from, [[maybe_unused]] std::uint8_t* to) {
#ifdef MADV_POPULATE_WRITE
  const auto page = std::uintptr_t(sysconf(_SC_PAGESIZE)), start = std::uintptr_t(from) / page * page;
  madvise(reinterpret_cast<void*>(start), std::uintptr_t(to) - start, MADV_POPULATE_WRITE);  // older systems refuse
#endif
}

}  // namespace

Sheet::Sheet(int width, int height, Kind kind)
    : size_(width, 0),
      kind_(kind),
      bytesPerPixel_(kind == Kind::Colour ? 4 : 1),
      bytes_(emptyBytes(std::size_t(width) * std::size_t(width) * std::size_t(bytesPerPixel_))) {
  grow(height);
}

Sheet::Sheet(Picture picture) : size_(picture.size), kind_(Kind::Colour), bytesPerPixel_(4) {
  picture.premultiply();
  auto kept = std::make_shared<std::vector<std::uint8_t>>(std::move(picture.bytes));
  bytes_ = {kept, kept->data()};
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
  const std::size_t row = std::size_t(size_.x * bytesPerPixel_);
  prepare(&bytes_[row * std::size_t(size_.y)], &bytes_[row * std::size_t(height)]);
  size_.y = height;
  texture_.reset();
}

const Texture& Sheet::texture() {
  if (drawn_) return *drawn_;
  if (!texture_) {
    bool colour = kind_ == Kind::Colour;
    texture_ =
        std::make_unique<Texture>(size_, colour ? Texture::Format::Colour : Texture::Format::Grey,
                                  colour ? Texture::Filter::SmoothWithMipmaps : Texture::Filter::Smooth, bytes_.get());
  } else if (changedFrom_ < changedTo_) {
    std::size_t start = std::size_t(changedFrom_ * size_.x * bytesPerPixel_);
    texture_->write({0, changedFrom_}, {size_.x, changedTo_ - changedFrom_}, &bytes_[start]);
  }
  changedFrom_ = changedTo_ = 0;
  return *texture_;
}

}  // namespace ladle
