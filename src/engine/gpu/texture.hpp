#pragma once
#include <memory>
#include <optional>

#include <glm/vec2.hpp>

#include "engine/gpu/handle.hpp"
#include "engine/gpu/picture.hpp"

namespace ladle {

void freeTexture(unsigned id);
void freeRenderBuffer(unsigned id);
void freeFrameBuffer(unsigned id);

/// A picture on the graphics device. (0, 0) is its bottom left corner, in pixels as in texture coordinates.
/// Beyond its edges the last pixels go on.
class Texture {
 public:
  /// Grey holds one byte a pixel, read as (1, 1, 1, grey): right for text and masks. Depth is read by comparing.
  enum class Format { Colour, Grey, Depth };
  enum class Filter { Sharp, Smooth, SmoothWithMipmaps };

  /// Starts out with the given pixels, laid out as for write(), or else empty: transparent black.
  explicit Texture(glm::ivec2 size, Format format = Format::Colour, Filter filter = Filter::Smooth,
                   const std::uint8_t* pixels = nullptr);
  explicit Texture(const Picture& picture, Filter filter = Filter::Smooth);

  glm::ivec2 size() const { return size_; }

  /// Overwrites a part with `size` pixels in this texture's format, rows from the bottom up. Mipmaps follow.
  void write(glm::ivec2 corner, glm::ivec2 size, const std::uint8_t* pixels);

  /// To texture unit `unit`, where a shader's sampler set to that number finds it.
  void bind(int unit) const;
  unsigned id() const { return id_; }

 private:
  GpuHandle<freeTexture> id_;
  glm::ivec2 size_;
  Format format_;
  Filter filter_;
};

/// Somewhere to draw: the screen itself or a frame buffer. A plain value that names it and owns nothing.
struct DrawTarget {
  unsigned id = 0;
  glm::ivec2 size{0, 0};

  /// Sends what is drawn from now on here, over the whole area.
  void bind() const;
  /// Binds it and fills it with a colour, its depth buffer with the greatest depth.
  void clear(const Colour& colour) const;
  /// Reads the pixels back. This waits until all drawing is done.
  Picture read() const;
};

/// A place to draw off the screen. What was drawn can be copied to another target, or used as a texture where there
/// is one.
class FrameBuffer {
 public:
  enum class Kind {
    Plain,     ///< a colour texture
    Scene,     ///< a colour texture and a depth buffer
    Smoothed,  ///< colour and depth with four samples a pixel, to be copied with copyTo()
    Depth,     ///< a depth texture alone, for shadows
  };

  FrameBuffer(glm::ivec2 size, Kind kind);

  DrawTarget target() const { return {id_, size_}; }
  glm::ivec2 size() const { return size_; }
  /// Not there for Kind::Smoothed.
  const Texture* texture() const { return texture_ ? &*texture_ : nullptr; }

  /// Fills the other target with this picture, shrunk or enlarged smoothly.
  void copyTo(const DrawTarget& other) const;

 private:
  void copyPixels(const DrawTarget& other) const;

  GpuHandle<freeFrameBuffer> id_;
  glm::ivec2 size_;
  std::optional<Texture> texture_;
  GpuHandle<freeRenderBuffer> colour_, depth_;
  std::unique_ptr<FrameBuffer> averaged_;
};

}  // namespace ladle
