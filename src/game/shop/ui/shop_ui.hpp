#pragma once
#include <map>
#include <string>
#include <vector>

#include "foundation/assets/asset_provider.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/shop/forward.hpp"
#include "game/shop/ui/purchased_items_data.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"

namespace ladle {
class ScrollView;
struct StoreAnswer;
}  // namespace ladle

namespace ladle::world::inline ui {

class ShopInfoBox;

/// The shop: one list with the offers, the packs of coins, and a section for each currency that money buys. Sections
/// are made while the world loads, and follow the game only while the shop is open, by way of UIOpened().
class ShopUI final : public UICanvasBase<ShopUIData>, public universe::IWorldInitialLoader {
 public:
  INJECT(ShopUI, (Owned<zeph::ITrackableAssetProvider> assets, const HCShopContextAccessor& shop,
                  StorePurchaseSystem& purchases, ITimeline& timeline, IUICanvasManager& canvases,
                  const CanvasUIsAccessor& screens, const ITutorialManager* tutorials, IDataSaveSystem& saves,
                  universe::InitialLoaderRegistry& loaders, EconomyContextAccessor& economy));

  std::string LoaderName() const override { return "ShopUI"; }
  void Load() override;

  /// "USD 12.99"
  static std::string GetCurrencyString(double price, const std::string& currencyCode);
  /// Seconds after which any screen that waits for the store says so, with the text of SlowKey.
  static constexpr double Patience = 30;
  static constexpr char SlowKey[] = "Shop/slow";
  /// Of the text that tells the player why nothing was sold.
  static std::string RefusalKey(const StoreAnswer& answer);

  // For its sections
  /// What is added to the subscriptions ends when the shop closes.
  Event<Subscriptions&>& UIOpened() { return opened_; }
  /// Info boxes are to close.
  Event<>& Scrolled() { return scrolled_; }
  void OnScrolled() { scrolled_(); }
  /// A currency, or "manager".
  void GoToItem(std::string currencyIdentifier);
  using CanvasUI::ScreenSequenceID;

  /// Lets the player wait for the store, and tells him if it says no: when he is back, if he has left.
  /// He waits for half a minute at most, the task for as long as it takes. True: the goods are pending.
  Task<bool> Pay(std::string costProductId, PersistentPendingPurchaseData goods);
  bool IsPurchasing() const { return payments_ > 0; }
  /// In place of the shop; if the player has left that, as soon as he is free. What was free also waits while
  /// IsPurchasing().
  Task<> ShowPurchasedItems(ShopPurchasedItemsUIData data);

  enum class Shown { AtOnce, OnClose };
  /// It has been added to the balance already, and is saved now.
  void FreeItemClaimed(const CurrencyValue& value, Shown shown);

  // Closing, with a ShopUIClosedEvent
  void CloseUI();
  void CloseUIAndRequestManagerUI();

 private:
  DESCRIBED(ShopUI);
  void OnAwake() override;
  void OnUIOpened(const ShopUIData& data) override;
  void OnUIClosed(bool closedByFullscreen) override;
  ShopUIData Sample() override { return {"Footer"}; }

  void LoadShopItems();
  template <class Section>
  Section& MakeSection(const std::string& currency, const std::string& address);
  Task<> CoverTheList(CancelToken untilAnswered);
  void Tell(std::string key);
  void ShowPayments();
  void ShowCollectedClaims();
  /// Once, to who has come from what he earned in his absence.
  void ReturnToEarnings();
  void OnCurrentShopProgressionComplete();

  Ref<ScrollView> scrollRect_;
  Ref<Object> shopItemsParent_, shopOffersManager_, waitingForShopPurchaseUI_;
  Ref<ShopInfoBox> notice_;
  Ref<Label> noticeText_;
  float duration_ = 0.35f;  // of a scroll

  Owned<zeph::ITrackableAssetProvider> assets_;
  const HCShopContextAccessor* shop_ = nullptr;
  StorePurchaseSystem* purchases_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const ITutorialManager* tutorials_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;

  std::map<std::string, Ref<Object>> sections_;
  std::vector<CurrencyValue> collectedClaims_;  // one sum for each currency
  ShopUIData latestUIOpenData_;
  RestaurantCover cover_;
  bool isOpenedByHire_ = false;
  int payments_ = 0;
  std::string untold_;  // the key of a notice that waits for the player
  Event<Subscriptions&> opened_;
  Event<> scrolled_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline ui
