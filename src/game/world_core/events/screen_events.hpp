#pragma once
#include <glm/vec3.hpp>

#include "engine/forward.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/values/currency_value.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {
class SagaMapWorldInfoSmallUI;
}

/// What happens on the screens: panels and prompts, the shop, decorations, the world map and event worlds.
namespace ladle::world::inline events {

// Screens that open and close

enum class UIType { Footer, FullScreen, Popup, Static };
ENUM(UIType, Footer, FullScreen, Popup, Static)
/// What an unlock popup is about. Saved keys use UnlockType instead, whose numbers differ.
enum class UnlockableType { Waiter, Cook, ProductLineUnlock, Table, VIPTable };
ENUM(UnlockableType, Waiter, Cook, ProductLineUnlock, Table, VIPTable)
/// What has opened the shop.
enum class OpenTrigger {
  ShopUIButton,
  PassUnlockTimer,
  InstantUpgrade,
  OfferPopup,
  OfferPopupRevenueBoost,
  Decoration,
  Manager
};
ENUM(OpenTrigger, ShopUIButton, PassUnlockTimer, InstantUpgrade, OfferPopup, OfferPopupRevenueBoost, Decoration,
     Manager)

struct OnUIScreenOpened {
  std::string Identifier;
  UIType Type{};
  DESCRIBED(OnUIScreenOpened);
};
struct OnUIScreenClosed {
  UIType Type{};
  std::string Identifier;
  DESCRIBED(OnUIScreenClosed);
};
struct ProductlineUIOpenedEvent {};
struct SuccessfulProductUnlockClosed {};
struct UnlockPopupOpenedEvent {
  world::UnlockableType UnlockableType{};
  DESCRIBED(UnlockPopupOpenedEvent);
};
struct UnlockPopupClosedEvent {
  world::UnlockableType UnlockableType{};
  DESCRIBED(UnlockPopupClosedEvent);
};
struct ShopUIOpenedEvent {
  world::OpenTrigger OpenTrigger{};
  DESCRIBED(ShopUIOpenedEvent);
};
struct ShopUIClosedEvent {
  world::OpenTrigger OpenTrigger{};
  DESCRIBED(ShopUIClosedEvent);
};
struct ShopPurchasedItemsUIClosedEvent {};

// What is asked of them

/// Something was asked for that needs a connection.
struct NoInternetPromptRequiredEvent {};
/// The player has switched vibration.
struct HapticPrefEvent {
  bool Enabled = false;
  DESCRIBED(HapticPrefEvent);
};
/// A recipe that is new shall come on the menu.
struct RecipeToDeckRequested {
  std::string RecipeIdentifier;
  DESCRIBED(RecipeToDeckRequested);
};
/// Decoration money flies from this place of the screen to its counter.
struct DTAreaCalled {
  ladle::CurrencyValue CurrencyValue;
  Rectangle* RectTransform = nullptr;
  DESCRIBED(DTAreaCalled);
};
/// The decoration spot that is open shall close.
struct FocusForceClose {};
struct DecorationSwitching {
  bool Open = false;
  DESCRIBED(DecorationSwitching);
};
struct DecorationStatusEvent {
  bool IsOpen = false;
  DESCRIBED(DecorationStatusEvent);
};

// The shop

enum class ShopOfferState { NotOffered = 10, Offered = 20, TimedOut = 30, IsPurchased = 35, IsActive = 40, Over = 50 };
ENUM(ShopOfferState, NotOffered, Offered, TimedOut, IsPurchased, IsActive, Over)
enum class ShopItemType { Single, Bundle, Offer };
ENUM(ShopItemType, Single, Bundle, Offer)
struct ShopOfferStateChangedEvent {
  std::string Identifier;
  ShopOfferState OldState{}, NewState{};
  DESCRIBED(ShopOfferStateChangedEvent);
};
/// The offer's contents have been handed out.
struct ShopOfferRealizedEvent {
  std::string Identifier;
  DESCRIBED(ShopOfferRealizedEvent);
};
struct ShopPurchaseEvent {
  std::string Identifier;
  bool IsDiscounted = false;
  float Price = 0;
  std::string Currency;
  world::ShopItemType ShopItemType{};
  DESCRIBED(ShopPurchaseEvent);
};

// The world map

struct SagaMapOpeningAnimationCompletedEvent {};
struct SagaMapWorldClickedEvent {
  std::string worldIdentifier;
  SagaMapWorldInfoSmallUI* WorldInfoUI = nullptr;
  DESCRIBED(SagaMapWorldClickedEvent);
};
struct SagaMapFinishedWorldClickedEvent {
  glm::vec3 Position{};
  DESCRIBED(SagaMapFinishedWorldClickedEvent);
};
struct SagaMapLockedWorldClickedEvent {
  glm::vec3 Position{};
  std::string worldIdentifier;
  DESCRIBED(SagaMapLockedWorldClickedEvent);
};
struct SagaMapCloseClickedEvent {};
struct SagaMapWorldUnlockAnimationCompletedEvent {};
struct SagaMapWorldFinishAnimationCompletedEvent {};

// Event worlds and their pass

enum class EventPassRewardGroup { Free = 0, Pass = 10 };
ENUM(EventPassRewardGroup, Free, Pass)
struct EventPassPurchasedEvent {
  std::string WorldId;
  DESCRIBED(EventPassPurchasedEvent);
};
struct EventPassThresholdSurpassedEvent {
  std::string WorldId;
  int Idx = 0, Threshold = 0;
  DESCRIBED(EventPassThresholdSurpassedEvent);
};
struct EventPassRewardClaimedEvent {
  std::string WorldId;
  int Idx = 0, Threshold = 0;
  EventPassRewardGroup RewardGroup{};
  DESCRIBED(EventPassRewardClaimedEvent);
};
struct EventWorldStateChangedEvent {
  std::string WorldId;
  EventWorldState State{};
  std::string TriggerId;
  DESCRIBED(EventWorldStateChangedEvent);
};
struct EventWorldEventOverEvent {
  std::string WorldId;
  DESCRIBED(EventWorldEventOverEvent);
};
struct TriggerEventWorldDueToAppUpdateEvent {
  DESCRIBED(TriggerEventWorldDueToAppUpdateEvent);
};

}  // namespace ladle::world::inline events
