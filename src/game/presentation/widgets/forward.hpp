/*
 * Names the widget classes for code that needs no full definition.
 */
#pragma once

namespace ladle::world::inline ui {
class FillBar;
class FloatingText;
class HapticPlayer;
class MiniPopup;
class MoneyButton;
class ProgressArea;
class RewardedAdButton;
class TwoSidedRotateable;
}  // namespace ladle::world::inline ui
