#include "game/shop/ui/shop_ui.hpp"

#include <algorithm>

#include "engine/prefab/prefab.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/scroller.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/coin_section.hpp"
#include "game/shop/ui/currency_section.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(ShopUI, CanvasUI, scrollRect_, shopItemsParent_, shopOffersManager_, waitingForShopPurchaseUI_, notice_,
          noticeText_, duration_)
METHODS(ShopUI, GoToItem, CloseUI)

constexpr float awningHeight = 66;  // as far as it hangs over the list

struct ShopUIException final : zeph::ComponentException {
  ShopUIException(std::string_view message, int errorCode) : ComponentException("ShopUI", message, errorCode) {}
};

void ShopUI::Inject(Owned<zeph::ITrackableAssetProvider> assets, const HCShopContextAccessor& shop,
                    StorePurchaseSystem& purchases, ITimeline& timeline, IUICanvasManager& canvases,
                    const CanvasUIsAccessor& screens, const ITutorialManager* tutorials, IDataSaveSystem& saves,
                    universe::InitialLoaderRegistry& loaders, EconomyContextAccessor& economy) {
  assets_ = std::move(assets);
  economy_ = &economy;
  shop_ = &shop;
  purchases_ = &purchases;
  cover_ = RestaurantCover(timeline);
  canvases_ = &canvases;
  screens_ = &screens;
  tutorials_ = tutorials;
  saves_ = &saves;
  loaders.Add(*this);
}

std::string ShopUI::GetCurrencyString(double price, const std::string& currencyCode) {
  return currencyCode + " " + toText(price, 2);
}

std::string ShopUI::RefusalKey(const StoreAnswer& answer) {
  return answer.verdict == StoreAnswer::Verdict::Refused ? "Shop/refused" : "Shop/unreachable";
}

// Its sections

void ShopUI::OnAwake() {
  sections_["manager"] = shopOffersManager_;
  listening_ += scrollRect_->dragStarted().add([this] { OnScrolled(); });
  listening_ += Signals().on<ShopPurchasedItemsUIClosedEvent>([this] { OnCurrentShopProgressionComplete(); });
}

void ShopUI::Load() {
  try {
    LoadShopItems();
  } catch (const std::exception&) {  // one can play with half a shop
    const std::string what = "Exception at ShopUI.LoadShopItems: " + console::describe(std::current_exception());
    Logger().E(what, {}, std::make_exception_ptr(ShopUIException(what, 138)));
  }
}

void ShopUI::LoadShopItems() {
  MakeSection<ShopUIShopSCItemsHolder>("SC", shop_->GetFreeSCItemHolderAddress()).Setup(*this);

  std::vector<std::string> currencies;  // in the order of their first packs
  std::map<std::string, std::vector<const HCShopItemAccessor*>> packs;
  for (auto& item : shop_->GetAllShopItemAccessors()) {
    const std::string currency = item->RewardValue().Identifier();
    if (!packs.contains(currency)) currencies.push_back(currency);
    packs[currency].push_back(item.get());
  }
  for (const std::string& currency : currencies) {
    const std::string address = shop_->GetItemHolderAddress(int(packs[currency].size()), currency);
    MakeSection<ShopUIShopItemsHolder>(currency, address).Setup(currency, *this, packs[currency]);
  }
}

template <class Section>
Section& ShopUI::MakeSection(const std::string& currency, const std::string& address) {
  auto prefab = assets_->Load<Prefab>(address);
  if (!prefab) throw std::runtime_error("there is no layout " + address);
  Object& section = prefab->make(scene(), shopItemsParent_.get(), [&](Object& made) { made.setName(currency); });
  if (!section.get<Section>()) throw std::runtime_error(address + " is no layout for " + currency);
  sections_[currency] = section;
  return need<Section>(section);
}

void ShopUI::GoToItem(std::string currencyIdentifier) {
  auto found = sections_.find(currencyIdentifier);
  if (found == sections_.end()) return Logger().W("The shop has no section for {0}", {currencyIdentifier});
  auto topOf = [this](const Object& part) { return need<Rectangle>(part).rectIn(object()).end().y; };
  const float below = found->second->isOn() ? topOf(*shopItemsParent_) - topOf(*found->second) : 0;
  OnScrolled();
  scrollRect_->scrollTo({0, std::clamp(below - awningHeight, 0.f, scrollRect_->range().y)}, duration_);
}

// Opening and closing

void ShopUI::OnUIOpened(const ShopUIData& data) {
  latestUIOpenData_ = data;
  isOpenedByHire_ |= data.IsOpenedByHire;
  cover_.Open();
  Signals().fire(ShopUIOpenedEvent{data.OpenTrigger});
  ShowPayments();
  opened_(whileOpen_);
  if (!data.CurrencyIdentifier.empty()) GoToItem(data.CurrencyIdentifier);
}

void ShopUI::OnUIClosed(bool) {
  if (!cover_.IsOpen()) return;
  cover_.Close();
  if (!collectedClaims_.empty())
    ShowCollectedClaims();
  else if (!canvases_->IsMakingRoom())  // or what comes in its place leads back first
    ReturnToEarnings();
}

void ShopUI::ReturnToEarnings() {
  if (std::exchange(isOpenedByHire_, false)) canvases_->RequestCanvas(screens_->OfflineIncomeUIIdentifier());
}

void ShopUI::CloseUI() {
  RequestClose();
  OnCurrentShopProgressionComplete();
}

void ShopUI::CloseUIAndRequestManagerUI() {
  const bool leadsBack = isOpenedByHire_;
  CloseUI();
  if (!leadsBack) canvases_->RequestCanvas(screens_->ManagerClaimPopupUIIdentifier(), CanvasOpenType::Additive);
}

void ShopUI::OnCurrentShopProgressionComplete() {
  Signals().fire(ShopUIClosedEvent{latestUIOpenData_.OpenTrigger});
}

// What the player gets

Task<bool> ShopUI::Pay(std::string costProductId, PersistentPendingPurchaseData goods) {
  if (purchases_->IsBeingPaid(goods)) {  // he is not to pay twice for want of an answer
    Tell(SlowKey);
    co_return false;
  }
  notice_->Close();
  CancelSource waiting;
  CoverTheList(waiting.token()).forget();
  const StoreAnswer answer = co_await purchases_->Buy(std::move(costProductId), std::move(goods));
  waiting.cancel();
  const bool isPaid = answer.verdict == StoreAnswer::Verdict::Approved;
  if (untold_ == SlowKey) untold_.clear();
  if (!isPaid) Tell(RefusalKey(answer));
  co_return isPaid;
}

Task<> ShopUI::CoverTheList(CancelToken untilAnswered) {
  ++payments_;
  ShowPayments();
  if (co_await seconds(Patience, TimeKind::Real, untilAnswered).quietly()) untold_ = SlowKey;
  --payments_;
  ShowPayments();
}

void ShopUI::Tell(std::string key) {
  untold_ = std::move(key);
  ShowPayments();
}

void ShopUI::ShowPayments() {
  waitingForShopPurchaseUI_->setActive(IsPurchasing());
  if (!cover_.IsOpen() || untold_.empty()) return;
  noticeText_->setKey(std::exchange(untold_, {}));
  notice_->Open();
}

Task<> ShopUI::ShowPurchasedItems(ShopPurchasedItemsUIData data) {
  const bool staysOverOthers = cover_.IsOpen() && latestUIOpenData_.IsAdditive;
  auto isFree = [this] { return IsPlayerFree(*canvases_, tutorials_); };
  auto isItsTurn = [=, this, wasFree = data.productId.empty()] { return isFree() && !(wasFree && IsPurchasing()); };
  if (!cover_.IsOpen()) co_await nextFrameWhen(isItsTurn);
  canvases_->RequestCanvas(screens_->ShopPurchasedItemsUIIdentifier(), std::move(data),
                           staysOverOthers ? CanvasOpenType::Additive : CanvasOpenType::Default);
  if (staysOverOthers) CloseUI();
  if (!isOpenedByHire_) co_return;
  co_await nextFrameWhen(isFree);
  ReturnToEarnings();
}

void ShopUI::FreeItemClaimed(const CurrencyValue& value, Shown shown) {
  auto sum = std::ranges::find(collectedClaims_, value.Identifier(), &CurrencyValue::Identifier);
  if (sum == collectedClaims_.end())
    sum = collectedClaims_.insert(sum, value);
  else
    *sum = *sum + value;
  economy_->Get(sum->Identifier()).HoldBack(sum->Amount());  // the counters rise once, when he claims it
  saves_->ForceSaveData(false, false).forget();              // he may have sat through an advertisement for it
  if (shown == Shown::AtOnce || !cover_.IsOpen()) ShowCollectedClaims();
}

void ShopUI::ShowCollectedClaims() {
  ShowPurchasedItems({.currenciesToClaim = std::exchange(collectedClaims_, {})}).forget();
}

}  // namespace ladle::world::inline ui
