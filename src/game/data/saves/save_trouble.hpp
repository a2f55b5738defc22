#pragma once
#include <functional>
#include <optional>
#include <system_error>

#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::inline data {

/// Whether the device refuses saves, and why. There is one for the whole game, so that the player is told once, however
/// many saves fail in however many worlds.
class SaveTrouble {
 public:
  enum class Reason { DiskFull, ReadOnly, Other };
  friend ENUM(Reason, DiskFull, ReadOnly, Other);

  void Report(std::error_code cause);
  /// A save is on the disk again.
  void End();

  bool IsOn() const { return isOn_; }
  /// Until the player has read it. A popup that goes unread with its world or session has told him nothing.
  std::optional<Reason> Untold() const { return untold_; }
  void NoteTold() { untold_.reset(); }
  /// Calls back when it has begun or ended.
  Subscription RegisterToChange(std::function<void()> callback) { return changed_.add(std::move(callback)); }

 private:
  bool isOn_ = false;
  std::optional<Reason> untold_;
  Event<> changed_;
};

}  // namespace ladle::inline data
