/*
 * Names four classes so that headers can refer to them undefined.
 */
#pragma once

namespace ladle::world {
class PassUnlockTimerButtonWorldUI;
class UnlockableWorldUIArrow;
class UnlockableWorldUIShowerView;
class UnlockTimerWorldUIManager;
}  // namespace ladle::world
