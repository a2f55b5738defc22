#pragma once

// The classes of waiters and cooks, for headers that only name them.

namespace ladle::world {
class Cook;
class CookAnimation;
class CookManager;
class CookPoint;
class CounterTop;
class Waiter;
class WaiterDispatcher;
class WaiterTable;
struct SadTutorialSolutions;
}  // namespace ladle::world
