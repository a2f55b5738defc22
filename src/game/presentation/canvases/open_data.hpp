#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/forward.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/lifetime.hpp"

/// What the screens are opened with that the head-up display leads to. The data of all others lies beside them.
///
/// `OpenType` says where the player came from, such as "Footer"; screens put it into their analytics.
namespace ladle::world::inline ui {

struct OpenTypeOnlyUIData {
  std::string OpenType;
};

struct ProductLineContextData {
  std::string ProductLineIdentifier{};  // empty: the one that was shown last
  std::string OpenType{};
  std::string ProductIdentifier{};  // the row to show, if any
};

struct RecipeContextUIData {
  std::string OpenType;
  std::string RecipeIdentifier{};  // empty: the menu chooses
};

struct ShopUIData {
  std::string OpenType;
  std::string CurrencyIdentifier{};  // the section to scroll to
  world::OpenTrigger OpenTrigger = world::OpenTrigger::ShopUIButton;
  bool IsOpenedByHire = false, IsAdditive = false;
};

struct SagaMapContextData {
  std::string OpenType;
};

/// The places of the head-up display that the rewards fly to.
struct DailyRewardCanvasData {
  Ref<Rectangle> DecotPos{};
  Ref<CanvasGroup> BottomCanvas{};
  Ref<CanvasGroup> Tickets{};
  std::string OpenType = "Button";
};

struct SatisfactionPopupCanvasData {
  std::vector<std::pair<float, std::string>> Emojis;  // the icon for up to each threshold, the lowest first
};

}  // namespace ladle::world::inline ui
