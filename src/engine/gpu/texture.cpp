#include "engine/gpu/texture.hpp"

#include <algorithm>
#include <stdexcept>
#include <string>

#include <SDL.h>
#include <epoxy/gl.h>

namespace ladle {

namespace {

unsigned makeTexture() {
  unsigned id = 0;
  glGenTextures(1, &id);
  return id;
}

unsigned makeFrameBuffer() {
  unsigned id = 0;
  glGenFramebuffers(1, &id);
  return id;
}

struct Pixels {
  GLenum stored, format, type;
};

Pixels pixelsOf(Texture::Format format) {
  switch (format) {
    case Texture::Format::Colour:
      return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case Texture::Format::Grey:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case Texture::Format::Depth:
      return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT};
  }
  return {};
}

constexpr int smoothedSamples = 4;

unsigned makeRenderBuffer(GLenum format, glm::ivec2 size, int samples) {
  unsigned id = 0;
  glGenRenderbuffers(1, &id);
  glBindRenderbuffer(GL_RENDERBUFFER, id);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.x, size.y);
  return id;
}

}  // namespace

void freeTexture(unsigned id) {
  if (SDL_GL_GetCurrentContext()) glDeleteTextures(1, &id);
}

void freeRenderBuffer(unsigned id) {
  if (SDL_GL_GetCurrentContext()) glDeleteRenderbuffers(1, &id);
}

void freeFrameBuffer(unsigned id) {
  if (SDL_GL_GetCurrentContext()) glDeleteFramebuffers(1, &id);
}

Texture::Texture(glm::ivec2 size, Format format, Filter filter, const std::uint8_t* pixels)
    : id_(makeTexture()), size_(size), format_(format), filter_(filter) {
  bind(0);
  auto [stored, layout, type] = pixelsOf(format);
  // A mipmapped texture gets its whole chain at once, the others exactly one level.
  int levels = 1;
  if (filter == Filter::SmoothWithMipmaps)
    for (int side = std::max(size.x, size.y); side > 1; side /= 2) ++levels;
  glTexStorage2D(GL_TEXTURE_2D, levels, stored, size.x, size.y);
  auto set = [](GLenum name, GLenum value) { glTexParameteri(GL_TEXTURE_2D, name, GLint(value)); };
  set(GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  set(GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  GLenum near = filter == Filter::Sharp ? GL_NEAREST : GL_LINEAR;
  set(GL_TEXTURE_MAG_FILTER, near);
  set(GL_TEXTURE_MIN_FILTER, filter == Filter::SmoothWithMipmaps ? GL_LINEAR_MIPMAP_LINEAR : near);
  if (format == Format::Grey) {
    for (GLenum part : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B}) set(part, GL_ONE);
    set(GL_TEXTURE_SWIZZLE_A, GL_RED);
  }
  if (format == Format::Depth) {
    // Shaders compare with it (sampler2DShadow) and get a share of light from the nearest four pixels.
    set(GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    return;
  }
  std::vector<std::uint8_t> empty(pixels ? 0 : std::size_t(size.x) * size.y * (format == Format::Colour ? 4 : 1));
  write({0, 0}, size, pixels ? pixels : empty.data());
}

Texture::Texture(const Picture& picture, Filter filter)
    : Texture(picture.size, Format::Colour, filter, picture.bytes.data()) {}

void Texture::write(glm::ivec2 corner, glm::ivec2 size, const std::uint8_t* pixels) {
  auto [stored, layout, type] = pixelsOf(format_);
  bind(0);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, size.x, size.y, layout, type, pixels);
  if (filter_ == Filter::SmoothWithMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::bind(int unit) const {
  glActiveTexture(GL_TEXTURE0 + GLenum(unit));
  glBindTexture(GL_TEXTURE_2D, id_);
}

void DrawTarget::bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, id);
  glViewport(0, 0, size.x, size.y);
}

void DrawTarget::clear(const Colour& colour) const {
  bind();
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glClearColor(colour.r, colour.g, colour.b, colour.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

Picture DrawTarget::read() const {
  Picture picture(size);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, id);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.bytes.data());
  return picture;
}

FrameBuffer::FrameBuffer(glm::ivec2 size, Kind kind) : id_(makeFrameBuffer()), size_(size) {
  glBindFramebuffer(GL_FRAMEBUFFER, id_);
  auto attachTexture = [&](Texture::Format format, GLenum place) {
    texture_.emplace(size, format);
    glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, texture_->id(), 0);
  };
  auto attachBuffer = [&](GLenum format, GLenum place, int samples) {
    unsigned id = makeRenderBuffer(format, size, samples);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, id);
    return GpuHandle<freeRenderBuffer>(id);
  };
  switch (kind) {
    case Kind::Plain:
      attachTexture(Texture::Format::Colour, GL_COLOR_ATTACHMENT0);
      break;
    case Kind::Scene:
      attachTexture(Texture::Format::Colour, GL_COLOR_ATTACHMENT0);
      depth_ = attachBuffer(GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, 0);
      break;
    case Kind::Smoothed:
      colour_ = attachBuffer(GL_RGBA8, GL_COLOR_ATTACHMENT0, smoothedSamples);
      depth_ = attachBuffer(GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, smoothedSamples);
      averaged_ = std::make_unique<FrameBuffer>(size, Kind::Plain);
      glBindFramebuffer(GL_FRAMEBUFFER, id_);
      break;
    case Kind::Depth:
      attachTexture(Texture::Format::Depth, GL_DEPTH_ATTACHMENT);
      break;
  }
  if (GLenum state = glCheckFramebufferStatus(GL_FRAMEBUFFER); state != GL_FRAMEBUFFER_COMPLETE)
    throw std::runtime_error("no frame buffer of " + std::to_string(size.x) + " x " + std::to_string(size.y) +
                             " pixels: the device answered " + std::to_string(state));
}

void FrameBuffer::copyTo(const DrawTarget& other) const {
  if (averaged_) {
    // Samples can only be averaged into a buffer of the same size and format, which a window need not have.
    copyPixels(averaged_->target());
    averaged_->copyPixels(other);
    return;
  }
  copyPixels(other);
}

void FrameBuffer::copyPixels(const DrawTarget& other) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, id_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.id);
  glBlitFramebuffer(0, 0, size_.x, size_.y, 0, 0, other.size.x, other.size.y, GL_COLOR_BUFFER_BIT,
                    size_ == other.size ? GL_NEAREST : GL_LINEAR);
}

}  // namespace ladle
