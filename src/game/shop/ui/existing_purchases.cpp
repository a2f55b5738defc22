#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/scene/stage.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/purchased_items_data.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

inline namespace systems {

/// Hands out what was ordered before this world was loaded, whenever the store approves it: the first purchase on its
/// screen, the others at once. What he ordered in another account waits there, and he is told so.
class ExistingPurchasedShopItemsSystem final : public Lifetime, public IInitializable {
 public:
  INJECTED(ExistingPurchasedShopItemsSystem,
           (StorePurchaseSystem & purchases, const HCShopContextAccessor& shop, const ShopMappingAccessor& mapping,
            IBoughtOffers* offers, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
            const ITutorialManager* tutorials, const universe::IWorldManager& world, Prefabs& prefabs, Stage& stage))
      : purchases_(purchases),
        shop_(shop),
        mapping_(mapping),
        offers_(offers),
        canvases_(canvases),
        screens_(screens),
        tutorials_(tutorials),
        world_(world),
        prefabs_(prefabs),
        stage_(stage) {}

  void Initialize() override { HandOut().forget(); }

 private:
  Task<> HandOut() {
    co_await when([this] { return world_.LoadingComplete() && world_.IsActive(); });
    TakeOver().forget();
    while (true) {
      hasNews_ = false;
      co_await RequestPopupOfPendingPurchasedShopItems();
      co_await TellWhatWaitsElsewhere();
      co_await when([this] { return hasNews_; });
    }
  }

  /// Whatever the player is looking at, or an offer that he has paid for would be sold to him again.
  Task<> TakeOver() {
    while (true) {
      purchases_.TakeOverReceipts();
      hasNews_ = true;
      co_await when([this] { return purchases_.HasNewReceipts(); });  // the store may think for hours
    }
  }

  Task<> TellWhatWaitsElsewhere() {
    const std::string receipt = purchases_.NewsForAnother();
    if (receipt.empty()) co_return;
    co_await FreeMoment();
    struct Shown {
      Ref<Object> popup;
      ~Shown() {
        if (popup) popup->destroy();
      }
    } shown{prefabs_.make("screens/shop/ordered-elsewhere.json", stage_.lasting())};
    purchases_.NoteAsTold(receipt);
    co_await when([&] { return !shown.popup || !shown.popup->isOn(); });
  }

  Task<> FreeMoment() {
    co_await seconds(1);
    do {
      co_await when([this] { return HasRoom(); });
      co_await seconds(1);
    } while (!HasRoom());
  }

  Task<> RequestPopupOfPendingPurchasedShopItems() {
    if (Pending().empty()) co_return;

    co_await FreeMoment();
    const auto pending = Pending();  // an offer's own popup may have come first
    if (pending.empty()) co_return;
    canvases_.RequestCanvas(screens_.ShopPurchasedItemsUIIdentifier(),
                            ShopPurchasedItemsUIData{pending[0].identifier, pending[0].isOffer});
    for (std::size_t i = 1; i < pending.size(); ++i) purchases_.Claim(pending[i].identifier);
  }

  std::vector<PersistentPendingPurchaseData> Pending() const {
    std::vector<PersistentPendingPurchaseData> pending = shop_.GetPendingPurchasedItems();
    std::erase_if(pending, [this](auto& purchase) { return !IsClaimedHere(purchase); });
    return pending;
  }

  /// What this world does not know waits for one that does.
  bool IsClaimedHere(const PersistentPendingPurchaseData& purchase) const {
    if (!mapping_.HasProductId(purchase.identifier)) return false;
    return !(purchase.isOffer && offers_ && offers_->IsManagerOffer(purchase.offerID));
  }

  bool HasRoom() const {
    const bool isInShop = canvases_.IsCanvasOpen(screens_.ShopUIIdentifier()) && !canvases_.IsDecorationModeActive();
    return IsPlayerFree(canvases_, tutorials_, world_) || (isInShop && world_.IsActive());
  }

  StorePurchaseSystem& purchases_;
  const HCShopContextAccessor& shop_;
  const ShopMappingAccessor& mapping_;
  IBoughtOffers* offers_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  const universe::IWorldManager& world_;
  Prefabs& prefabs_;
  Stage& stage_;
  bool hasNews_ = false;
};

}  // namespace systems

inline namespace installers {

class ExistingPurchasesInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<ExistingPurchasedShopItemsSystem>().asInterfaces().atStart();
  }

 private:
  DESCRIBED(ExistingPurchasesInstaller);
};

FIELDS(ExistingPurchasesInstaller)

}  // namespace installers

}  // namespace ladle::world
