#pragma once
#include <deque>
#include <functional>
#include <string>

namespace ladle {

class Host;

/// Draws letters and icons and reads pictures before any screen asks for them, so that the first opening of a screen is
/// as quick as the later ones. A program with a window gives it what its frames have to spare; one without needs none.
/// It begins anew for another world, language or typeface.
class WarmUp {
 public:
  explicit WarmUp(Host& host) : host_(host) {}

  /// Makes one thing, which mostly takes about a millisecond. False when there is nothing to do before the next frame:
  /// all is made, or other threads are reading the next pictures.
  bool step();
  /// All is made.
  bool isDone() const { return steps_.empty() && plannedFor_ == now(); }

 private:
  /// What decides which things are needed.
  struct Circumstances {
    int content = -1;
    unsigned fonts = 0;
    std::string locale;
    const void* world = nullptr;
    bool operator==(const Circumstances&) const = default;
  };
  Circumstances now() const;

  void planLetters();
  void planIcons();
  void planPictures();

  Host& host_;
  Circumstances plannedFor_;
  std::deque<std::function<bool()>> steps_;  // each answers whether it is done; if not, it is tried again
};

}  // namespace ladle
