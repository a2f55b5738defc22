#include "engine/gpu/buffer.hpp"

#include <algorithm>
#include <cstdint>

#include <SDL.h>
#include <epoxy/gl.h>

namespace ladle {

namespace {

unsigned makeBuffer() {
  unsigned id = 0;
  glGenBuffers(1, &id);
  return id;
}

unsigned makeVertexArray() {
  unsigned id = 0;
  glGenVertexArrays(1, &id);
  return id;
}

struct Layout {
  int parts;
  GLenum type;
  bool whole;
};

Layout layoutOf(VertexField::Type type) {
  using enum VertexField::Type;
  switch (type) {
    case Float1:
      return {1, GL_FLOAT, false};
    case Float2:
      return {2, GL_FLOAT, false};
    case Float3:
      return {3, GL_FLOAT, false};
    case Float4:
      return {4, GL_FLOAT, false};
    case Byte4:
      return {4, GL_UNSIGNED_BYTE, false};
    case SignedByte4:
      return {4, GL_BYTE, false};
    case Index4:
      return {4, GL_UNSIGNED_BYTE, true};
  }
  return {};
}

}  // namespace

void freeBuffer(unsigned id) {
  if (SDL_GL_GetCurrentContext()) glDeleteBuffers(1, &id);
}

void freeVertexArray(unsigned id) {
  if (SDL_GL_GetCurrentContext()) glDeleteVertexArrays(1, &id);
}

Buffer::Buffer(Use use) : id_(makeBuffer()), use_(use) {}

void Buffer::fillBytes(std::span<const std::byte> bytes) {
  // The copy target belongs to no vertex array, so filling disturbs none.
  glBindBuffer(GL_COPY_WRITE_BUFFER, id_);
  if (use_ == Use::Once) {
    glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(bytes.size()), bytes.data(), GL_STATIC_DRAW);
    return;
  }
  // Always the same size: the driver then hands out a recycled piece of memory instead of a new one.
  if (bytes.size() > room_) room_ = std::max(bytes.size(), room_ * 2);
  glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(room_), nullptr, GL_STREAM_DRAW);
  glBufferSubData(GL_COPY_WRITE_BUFFER, 0, GLsizeiptr(bytes.size()), bytes.data());
}

VertexArray::VertexArray() : id_(makeVertexArray()) {}

void VertexArray::attach(const Buffer& buffer, std::size_t recordSize, std::initializer_list<VertexField> fields,
                         Step step, std::size_t first) {
  bind();
  glBindBuffer(GL_ARRAY_BUFFER, buffer.id());
  for (const VertexField& field : fields) {
    auto [parts, type, whole] = layoutOf(field.type);
    auto place = reinterpret_cast<const void*>(first + field.offset);
    if (whole)
      glVertexAttribIPointer(field.location, parts, type, GLsizei(recordSize), place);
    else
      glVertexAttribPointer(field.location, parts, type, GL_TRUE, GLsizei(recordSize), place);
    const unsigned bit = 1u << field.location;
    if (attached_ & bit) continue;  // it only begins elsewhere now
    attached_ |= bit;
    glEnableVertexAttribArray(field.location);
    glVertexAttribDivisor(field.location, step == Step::PerInstance);
  }
}

void VertexArray::attachIndices(const Buffer& indices) {
  bind();
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.id());
  indexed_ = true;
}

void VertexArray::bind() const {
  glBindVertexArray(id_);
}

void VertexArray::draw(int count, int instances, int first) const {
  bind();
  if (indexed_)
    glDrawElementsInstanced(GL_TRIANGLES, count, GL_UNSIGNED_SHORT,
                            reinterpret_cast<const void*>(std::size_t(first) * sizeof(std::uint16_t)), instances);
  else
    glDrawArraysInstanced(GL_TRIANGLES, first, count, instances);
}

}  // namespace ladle
