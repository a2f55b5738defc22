#pragma once

namespace ladle {

/// Keeps a flag set as long as it lives. In a task that is until the task ends, however that comes about.
class [[nodiscard]] While {
 public:
  explicit While(bool& flag) : flag_(flag) { flag_ = true; }
  ~While() { flag_ = false; }
  While(const While&) = delete;
  While& operator=(const While&) = delete;

 private:
  bool& flag_;
};

}  // namespace ladle
