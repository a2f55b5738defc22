#pragma once

// The settled classes of the kernel, for headers that only name them.

namespace ladle {
struct Class;
class Clock;
class Container;
class Loop;
class Random;
class SignalBus;
class Value;
}  // namespace ladle
