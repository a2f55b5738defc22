/*
 * Shows one offer at a time and carries out its purchase. Opening stores the data in offer_, which
 * the later steps read: texts and icons, the level check, the price, the preview and the purchase
 * itself. A press either buys directly or hands over to the gem dialog, which calls back with the
 * two amounts to spend; both ways end in a sound and a request to close. Closing undoes what
 * opening set up, so it has to run while offer_ still holds the offer being closed.
 */
#include <algorithm>

#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/preview/previewer.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline ui {

/// Sells one waiter, cook, line or table, whose ghost stands in the restaurant meanwhile. Gems can make up for coins
/// that are missing. Whoever opens it may lock the camera on the place; it lets go when it closes.
class UnlockPopupUIView final : public UICanvasBase<UnlockPopupCanvasData>, public zeph::IRegistryIdentityProvider {
 public:
  INJECT(UnlockPopupUIView, (EconomyContextAccessor & economy, const CurrencyDefinitionAccessor& currencies,
                             WorkersContextAccessor& workers, ProductLineContextAccessor& lines,
                             VIPBoostAccessor& vipTable, TablesContextAccessor& tables, RecipeContextAccessor& recipes,
                             const IVisualAccessor& visuals, zeph::IPreviewer& previewer, CameraManager& camera));

  void PurchasePressed();
  /// By which tutorials know what is on offer: "W1", "C2", "T3", "PL2", "VIPTable".
  Task<std::string> GetIdentifier(CancelToken token) override;

 private:
  DESCRIBED(UnlockPopupUIView);
  void OnAwake() override;
  void OnUIOpened(const UnlockPopupCanvasData& data) override;
  void OnUIClosed(bool closedByFullscreen) override;
  UnlockPopupCanvasData Sample() override;

  void Describe();
  void WithholdBelowItsLevel();
  void ShowPrice();
  void SetPreview(bool isShown);
  // An offer priced in gems has no second currency to fall back on, so a player who is short of
  // gems gets no gem dialog.
  bool GemsCanHelp() const { return offer_.UnlockableCost.Identifier() != hcIdentifier_; }
  void Purchase();
  void InstantPurchasePressed(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);
  void OnPurchased();

  Ref<zeph::ZephAudioPlayer> unlockStaffAudioPlayer_, unlockObjectAudioPlayer_;
  Ref<MoneyButton> unlockButton_;
  Ref<Label> nameText_, descriptionText_, levelText_;
  Ref<zeph::AssetIcon> titleIcon_, lineIcon_;
  Ref<Object> pictures_;                      // a child for each type, by its name
  std::vector<Ref<zeph::AssetIcon>> dishes_;  // in them: what this restaurant began with
  Ref<HCSpendUI> hcSpendUI_;

  EconomyContextAccessor* economy_ = nullptr;
  WorkersContextAccessor* workers_ = nullptr;
  ProductLineContextAccessor* lines_ = nullptr;
  VIPBoostAccessor* vipTable_ = nullptr;
  TablesContextAccessor* tables_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  zeph::IPreviewer* previewer_ = nullptr;
  CameraManager* camera_ = nullptr;
  // Looked up once at injection, since the definitions accessor is not kept.
  std::string hcIdentifier_;

  // Keeps its value after closing. Whether something is on sale is told by isOffering_, not by
  // this field.
  UnlockPopupCanvasData offer_;
  // True from opening to closing. It makes closing take effect once per opening and drops presses
  // and gem callbacks that arrive afterwards.
  bool isOffering_ = false;
  bool isPaying_ = false;  // the button does not turn grey over what it has just taken
  Subscription sentToShop_;
};

FIELDS_OF(UnlockPopupUIView, CanvasUI, unlockStaffAudioPlayer_, unlockObjectAudioPlayer_, unlockButton_, nameText_,
          descriptionText_, levelText_, titleIcon_, lineIcon_, pictures_, dishes_, hcSpendUI_)
METHODS(UnlockPopupUIView, PurchasePressed)

using enum UnlockableType;

void UnlockPopupUIView::Inject(EconomyContextAccessor& economy, const CurrencyDefinitionAccessor& currencies,
                               WorkersContextAccessor& workers, ProductLineContextAccessor& lines,
                               VIPBoostAccessor& vipTable, TablesContextAccessor& tables,
                               RecipeContextAccessor& recipes, const IVisualAccessor& visuals,
                               zeph::IPreviewer& previewer, CameraManager& camera) {
  // Plain pointers to objects owned elsewhere, which must outlive this view. The methods below use
  // them without a null check, so injection has to come first.
  economy_ = &economy;
  workers_ = &workers;
  lines_ = &lines;
  vipTable_ = &vipTable;
  tables_ = &tables;
  recipes_ = &recipes;
  visuals_ = &visuals;
  previewer_ = &previewer;
  camera_ = &camera;
  hcIdentifier_ = currencies.GetDefinedCurrency(DefinedCurrency::HardCurrency);
}

// Opening and closing

void UnlockPopupUIView::OnAwake() {
  // When the gem dialog asks to be closed, the whole popup closes with it. The subscription is
  // held in a field so that it lasts as long as the view.
  sentToShop_ = hcSpendUI_->RequestClose().add([this] { RequestClose(); });
  for (auto& dish : dishes_) dish->SetIcon(recipes_->Get(0).IconAddress());
}

UnlockPopupCanvasData UnlockPopupUIView::Sample() {
  // The next table to buy is the one whose index equals the number unlocked, held to the last
  // index once they all are. With 10 tables, 4 unlocked gives index 4, and 10 unlocked gives 9
  // instead of 10.
  int next = std::min(tables_->GetUnlockedTableCount(), tables_->GetTableCount() - 1);
  return {Table, "", next, tables_->GetUnlockPrice(next)};
}

void UnlockPopupUIView::OnUIOpened(const UnlockPopupCanvasData& data) {
  // The popup can be opened for a new offer while the last one still shows. Ending that one first,
  // before offer_ is overwritten, takes away its own preview and reports its own type as closed.
  // On a first opening this does nothing.
  OnUIClosed(false);
  offer_ = data;
  isOffering_ = true;
  Signals().fire(UnlockPopupOpenedEvent{offer_.UnlockableType});
  Describe();
  WithholdBelowItsLevel();
  // Coins can arrive while the popup is open, so the price follows the balance of the currency
  // that the offer costs.
  whileOpen_ += economy_->Get(offer_.UnlockableCost.Identifier()).RegisterToDataChange([this](auto&) {
    if (!isPaying_) ShowPrice();
  });
  SetPreview(true);
}

void UnlockPopupUIView::OnUIClosed(bool) {
  // Clears the flag and tests its former value in one step, so a second call, or the one from
  // OnUIOpened with nothing open, returns before the camera, the preview or the signal is touched.
  if (!std::exchange(isOffering_, false)) return;
  hcSpendUI_->CloseUI();
  // Counterpart of the stable lock that ProductGuide puts on the place when it leads here.
  camera_->CameraLockDeactivated();
  SetPreview(false);
  Signals().fire(UnlockPopupClosedEvent{offer_.UnlockableType});
}

// What is on offer

void UnlockPopupUIView::Describe() {
  // Works for any visual data with a name and a description, both of which are keys below
  // "World/". The icon comes separately because most types use a fixed one.
  auto show = [this](const auto& looks, const std::string& icon) {
    nameText_->setKey("World/" + looks.name);
    descriptionText_->setKey("World/" + looks.description);
    titleIcon_->SetIcon(icon);
  };
  // Matches by name: a child of pictures_ must be called exactly like its enumerator, or it stays
  // hidden. Renaming either side breaks the link.
  for (auto& picture : pictures_->children()) picture->setActive(picture->name() == enumName(offer_.UnlockableType));
  switch (offer_.UnlockableType) {
    case Waiter:
      return show(visuals_->GetWaiterVisualData(), "Waiter");
    case Cook:
      return show(visuals_->GetCookVisualData(), "Cook");
    case Table:
      return show(visuals_->GetTableVisualData(), "Chair");
    case VIPTable:
      return show(visuals_->GetVIPTableVisualData(), "Crown");
    case ProductLineUnlock:
      // A line brings its own icon, which is used twice: in the title and in the picture for this
      // type.
      const ProductLineVisualData& line = lines_->Get(offer_.UnlockableIdentifier).VisualData();
      lineIcon_->SetIcon(line.iconAddress);
      return show(line, line.iconAddress);
  }
}

/// A mission can lead here before the restaurant itself offers the line.
void UnlockPopupUIView::WithholdBelowItsLevel() {
  // Null for the other types, which have no level to wait for here and therefore keep their
  // button.
  const auto* line = offer_.UnlockableType == ProductLineUnlock ? &lines_->Get(offer_.UnlockableIdentifier) : nullptr;
  const bool isEarly = line && !line->PrerequisitesFulfilled();
  // Button and level text exclude each other. Both are set on every opening, as the last offer may
  // have left them the other way round.
  unlockButton_->object().setActive(!isEarly);
  levelText_->object().setActive(isEarly);
  if (isEarly) levelText_->setKey("Recipes/ME_LevelFirst", {{"0", std::to_string(line->UnlockLevel())}});
}

void UnlockPopupUIView::ShowPrice() {
  const CurrencyValue& cost = offer_.UnlockableCost;
  bool isAffordable = economy_->CanAfford(cost);
  // The button gets both answers, whether the coins suffice and whether gems could fill the gap,
  // and the icon of the currency in which the price is given.
  unlockButton_->SetPrice(cost.Amount(), {isAffordable, GemsCanHelp()}, economy_->Get(cost.Identifier()).IconAddress());
  if (isAffordable) hcSpendUI_->CloseUI();  // no gems for what the coins have come in for
}

void UnlockPopupUIView::SetPreview(bool isShown) {
  // Preview names count differently: a line with index 2 is "PL3", a table with index 2 is
  // "table_2". Other types switch no preview here. Showing and hiding must see the same offer_, or
  // a preview would be left standing.
  int index = offer_.UnlockableIndex;
  if (offer_.UnlockableType == ProductLineUnlock) previewer_->SetToState("PL" + std::to_string(index + 1), isShown);
  if (offer_.UnlockableType == Table) previewer_->SetToState("table_" + std::to_string(index), isShown);
}

Task<std::string> UnlockPopupUIView::GetIdentifier(CancelToken) {
  UnlockableType type = offer_.UnlockableType;
  // A line already has a fitting identifier, and the VIP table has no number. They are dealt with
  // first because the last line would turn any remaining type into a "T" with its index, such as
  // "T3" for table index 3.
  if (type == ProductLineUnlock) co_return offer_.UnlockableIdentifier;
  if (type == VIPTable) co_return "VIPTable";
  co_return (type == Waiter ? "W" : type == Cook ? "C" : "T") + std::to_string(offer_.UnlockableIndex);
}

// Buying

void UnlockPopupUIView::PurchasePressed() {
  if (!isOffering_) return;
  // Affordability is asked anew at the press instead of being taken from the button's look.
  if (economy_->CanAfford(offer_.UnlockableCost)) {
    Purchase();
    OnPurchased();
  } else if (GemsCanHelp()) {
    auto spend = [this](const CurrencyValue& soft, const CurrencyValue& hard) {
      // The dialog calls this later, so the offer may have been closed since the press.
      if (!isOffering_) return;
      InstantPurchasePressed(soft, hard);
      OnPurchased();
    };
    // The dialog receives the full cost, not the missing part, and returns the soft and hard
    // amounts through the callback.
    hcSpendUI_->SetUp({offer_.UnlockableCost, HCSpendType::Unlock, spend, &unlockButton_->object()});
  }
}

void UnlockPopupUIView::Purchase() {
  // Holds isPaying_ until this method returns. Taking the money changes the balance, and the
  // subscription from OnUIOpened would otherwise redraw the price as unaffordable just as the
  // popup is about to close.
  While paying(isPaying_);
  int screen = ScreenSequenceID();
  switch (offer_.UnlockableType) {
    case Waiter:
      return workers_->AttemptWaiterPurchase(screen);
    case Cook:
      return workers_->AttemptCookPurchase(screen);
    case ProductLineUnlock:
      return lines_->Get(offer_.UnlockableIdentifier).AttemptUnlockProductLine(screen);
    case Table:
      return tables_->AttemptToPurchaseTable(offer_.UnlockableIndex, screen);
    case VIPTable:
      return vipTable_->AttemptUnlock(screen);
  }
}

void UnlockPopupUIView::InstantPurchasePressed(const CurrencyValue& soft, const CurrencyValue& hard) {
  // Same choice as in Purchase, but the accessors are given the split that the dialog worked out.
  // A new unlockable type needs a case in both, and in Describe.
  int screen = ScreenSequenceID();
  switch (offer_.UnlockableType) {
    case Waiter:
      return workers_->AttemptWaiterPurchaseWithHC(screen, soft, hard);
    case Cook:
      return workers_->AttemptCookPurchaseWithHC(screen, soft, hard);
    case ProductLineUnlock:
      return lines_->Get(offer_.UnlockableIdentifier).AttemptUnlockProductLineWithHC(screen, soft, hard);
    case Table:
      return tables_->AttemptToPurchaseTableWithHC(offer_.UnlockableIndex, screen, soft, hard);
    case VIPTable:
      return vipTable_->AttemptUnlockWithHC(screen, soft, hard);
  }
}

void UnlockPopupUIView::OnPurchased() {
  // Waiters and cooks share one sound, everything else has the other.
  bool isStaff = offer_.UnlockableType == Waiter || offer_.UnlockableType == Cook;
  (isStaff ? unlockStaffAudioPlayer_ : unlockObjectAudioPlayer_)->Play();
  RequestClose();
}

}  // namespace ladle::world::inline ui
