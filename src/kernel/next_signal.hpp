/*
 * Completes an awaitable with the first signal of this type that the bus delivers from now on.
 */
#pragma once
#include <memory>

#include "kernel/completion.hpp"
#include "kernel/signals.hpp"

namespace ladle {

/// For tasks: `LevelUpEvent event = co_await nextSignal<LevelUpEvent>(bus);`
template <class Signal>
Completion<Signal> nextSignal(SignalBus& bus) {
  Completion<Signal> next;
  // Shared, because the listener must end a subscription that it gets only once on() has returned.
  auto listening = std::make_shared<Subscription>();
  *listening = bus.on<Signal>([next, listening](const Signal& signal) mutable {
    listening->end();
    next.set(signal);
  });
  return next;
}

}  // namespace ladle
