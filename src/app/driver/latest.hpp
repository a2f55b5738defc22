#pragma once
#include <deque>
#include <utility>

namespace ladle {

/// What has happened since it was last asked for. Somebody may never ask, so it keeps only the last of it.
template <class T>
class Latest {
 public:
  static constexpr std::size_t room = 50'000;  // about an hour's signals

  void add(T one) {
    if (all_.size() == room) all_.pop_front();
    all_.push_back(std::move(one));
  }
  std::deque<T> take() { return std::exchange(all_, {}); }

 private:
  std::deque<T> all_;
};

}  // namespace ladle
