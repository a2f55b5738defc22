#pragma once
#include "app/synth/signal.hpp"

namespace ladle::synth {

/// Adds the echo of a small room, so much louder than the signal itself; it takes `seconds` to fade by 60 dB and
/// makes the signal longer by as much.
void addRoom(Signal& signal, double volume, double seconds);

}  // namespace ladle::synth
