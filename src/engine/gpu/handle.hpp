#pragma once
#include <utility>

namespace ladle {

/// The name of a thing on the graphics device, freed with its owner. It may outlive the screen: everything on the
/// device went with that, and freeing does nothing.
template <void (*free)(unsigned)>
class GpuHandle {
 public:
  explicit GpuHandle(unsigned id = 0) : id_(id) {}
  GpuHandle(GpuHandle&& other) noexcept : id_(std::exchange(other.id_, 0)) {}
  GpuHandle& operator=(GpuHandle&& other) noexcept {
    std::swap(id_, other.id_);
    return *this;
  }
  ~GpuHandle() {
    if (id_) free(id_);
  }
  operator unsigned() const { return id_; }

 private:
  unsigned id_;
};

}  // namespace ladle
