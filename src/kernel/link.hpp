#pragma once
#include <utility>

namespace ladle {

/// A place in a ring. Being in a list costs no memory of the list's own, leaving it needs no search, and whatever is
/// destroyed leaves by itself. A list's head is a Link that stands for nothing.
class Link {
 public:
  Link() = default;
  Link(const Link&) = delete;
  Link& operator=(const Link&) = delete;
  ~Link() { unlink(); }

  bool isAlone() const { return next_ == this; }
  Link* next() const { return next_; }

  void unlink() {
    previous_->next_ = next_;
    next_->previous_ = previous_;
    previous_ = next_ = this;
  }
  /// Leaves the list it is in and stands right before `other`; before a head means last.
  void standBefore(Link& other) {
    unlink();
    previous_ = other.previous_;
    next_ = &other;
    other.previous_->next_ = this;
    other.previous_ = this;
  }

 private:
  Link *previous_ = this, *next_ = this;
};

}  // namespace ladle
