#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline ui {

/// Counts down to a product or recipe that is paid for and takes its time. Its object is on only then.
class UnlockCountdown final : public Component {
 public:
  /// Answers whether this one is on its way.
  bool Follow(UnlockType type, const std::string& identifier);

 private:
  DESCRIBED(UnlockCountdown);
  void disabled() override { counting_ = {}; }

  Ref<Label> text_;

  const UnlockTimerAccessor* timers_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  Subscription counting_;
  WANTS(UnlockCountdown, timers_, times_);
};

}  // namespace ladle::world::inline ui
