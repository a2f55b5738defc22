#pragma once
#include <cstddef>
#include <initializer_list>
#include <span>

#include "engine/gpu/handle.hpp"

namespace ladle {

void freeBuffer(unsigned id);
void freeVertexArray(unsigned id);

/// Bytes on the graphics device: vertices, indices or instances.
class Buffer {
 public:
  /// How often the contents change.
  enum class Use { Once, EachFrame };

  explicit Buffer(Use use = Use::Once);

  /// Replaces the contents by those of an array, vector or span. Drawing still under way keeps the old ones, so this
  /// never waits for the device.
  template <class Items>
  void fill(const Items& items) {
    fillBytes(std::as_bytes(std::span(items)));
  }
  void fillBytes(std::span<const std::byte> bytes);

  unsigned id() const { return id_; }

 private:
  GpuHandle<freeBuffer> id_;
  Use use_;
  std::size_t room_ = 0;
};

/// One input of a vertex shader, as it lies in a buffer's records.
struct VertexField {
  /// Byte4 is read as four numbers from 0 to 1, SignedByte4 from -1 to 1, Index4 as four whole numbers (uvec4).
  enum class Type { Float1, Float2, Float3, Float4, Byte4, SignedByte4, Index4 };
  unsigned location;
  Type type;
  std::size_t offset;
};

/// Where a draw call finds its vertices: which buffers, and what stands where in them.
class VertexArray {
 public:
  enum class Step { PerVertex, PerInstance };

  VertexArray();

  /// The buffers must live as long as this does. `first` skips that many bytes, to start at a later record. A field
  /// that is attached again keeps its step.
  void attach(const Buffer& buffer, std::size_t recordSize, std::initializer_list<VertexField> fields,
              Step step = Step::PerVertex, std::size_t first = 0);
  /// 16-bit indices.
  void attachIndices(const Buffer& indices);

  void bind() const;
  /// Draws triangles with the shader in use: `count` indices starting with `first`, or vertices where no indices are
  /// attached.
  void draw(int count, int instances = 1, int first = 0) const;

 private:
  GpuHandle<freeVertexArray> id_;
  unsigned attached_ = 0;  ///< a bit for each location
  bool indexed_ = false;
};

}  // namespace ladle
