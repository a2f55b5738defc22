/*
 * Lets the player choose a skin for one spot, with state_ deciding what is still allowed. Opening
 * fills the cells, sets the focus of the decoration mode and locks the camera. TryOn previews a
 * skin, while Buy and Wear lead to Apply, which closes the footer, waits, and then changes the
 * spot. Closing without a choice frees the camera and markers at once; after a choice ChangeFocus
 * does so later. Since Apply runs on past the close, it keeps its own copy of the data and the
 * sequence ID of its opening.
 */
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/skins/quor_skin_manager.hpp"
#include "game/decoration/ui/decoration_single_item_ui.hpp"
#include "game/decoration/ui/decoration_spot_indicator_ui.hpp"
#include "game/decoration/ui/decoration_spot_ui_manager.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// The skins of one spot, to try on, to buy and to select. The camera is held on the spot and the markers stay aside
/// until it closes, or, after a choice, until the spot has changed.
class DecorationFooterUI final : public UICanvasBase<DecorationFooterData>, public ISkinChooser {
 public:
  void TryOn(int skinIndex) override;
  bool Buy(int skinIndex) override;
  void Wear(int skinIndex) override;

 private:
  // Bought and Selected last from Apply until OnUIClosed. In both, further taps are ignored, and
  // the camera is not released by the close.
  enum class State { Closed, Choosing, Bought, Selected };
  DESCRIBED(DecorationFooterUI);
  void OnUIOpened(const DecorationFooterData& data) override;
  DecorationFooterData Sample() override;
  void OnUIClosed(bool) override;

  // Null when the spot's manager is not an IQuorSkinManager. Such a spot can still be changed, but
  // not previewed.
  IQuorSkinManager* Spot() const { return dynamic_cast<IQuorSkinManager*>(data_.SkinManager.get()); }
  void FillCells();
  void SyncCells();
  Task<> ShowOnSpot(int skinIndex, CancelToken token);
  void LookAtSpot(float zoom, float time);
  Task<> Apply(int skinIndex, State choice);
  void Report(const DecorationFooterData& data, int skinIndex, State choice, int opening);
  Task<> ChangeFocus(float delay, int opening);
  void Release();

  Ref<Label> spotName_;
  Ref<ImageView> spotIcon_;
  std::vector<Ref<DecorationSingleItemUI>> itemsContainer_;

  const DecorationAccessor* decorations_ = nullptr;
  DecorationModeUIManager* mode_ = nullptr;
  DecorationSpotUIManager* markers_ = nullptr;
  CameraManager* camera_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const CurrencyDefinitionAccessor* currencies_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  DecorationFooterData data_;
  State state_ = State::Closed;
  // The skin tapped last, or -1 before the first tap. A preview that is still waiting compares
  // itself with it to learn whether it is outdated.
  int tappedSkin_ = -1;
  WANTS(DecorationFooterUI, decorations_, mode_, maybe(markers_), camera_, canvases_, screens_, currencies_, saves_);
};

FIELDS_OF(DecorationFooterUI, CanvasUI, spotName_, spotIcon_, itemsContainer_)

// Open and closed

void DecorationFooterUI::OnUIOpened(const DecorationFooterData& data) {
  // Comes first, since FillCells and LookAtSpot read data_ and not the parameter.
  data_ = data;
  state_ = State::Choosing;
  tappedSkin_ = -1;
  const SkinCluster& cluster = data.ClusterData();
  spotName_->setKey("World/" + cluster.clusterName);
  spotIcon_->setIcon(cluster.clusterSprite);
  FillCells();
  mode_->SetFocus(true);
  LookAtSpot(data.ZoomSize * data.ZoomSizeCoeff, data.OpeningCameraAnimTime);
  whileOpen_ += mode_->RegisterToVisibilityChange([this](bool visibility) {
    if (!visibility) RequestClose(true);
  });
  Signals().fire(
      UIOpenAnalyticsEvent{"Visual_Open_DecorFooter", "WorldClickable", cluster.clusterName, ScreenSequenceID()});
}

DecorationFooterData DecorationFooterUI::Sample() {
  if (!markers_ || markers_->Spots().empty()) throw std::runtime_error("This world has no spot to decorate");
  return markers_->Spots().front()->FooterData();
}

void DecorationFooterUI::OnUIClosed(bool) {
  // Taking the state and setting Closed in one step makes a second close return below, so nothing
  // is released or reported twice.
  State ending = std::exchange(state_, State::Closed);
  if (ending == State::Closed) return;
  // After a choice the preview stops without animation, as Apply is about to change the spot
  // anyway.
  if (Spot()) Spot()->StopPreview(ending != State::Choosing);
  if (ending == State::Choosing) Release();
  const char* closeType = ending == State::Choosing ? "Button" : ending == State::Selected ? "Select" : "";
  auto open = std::chrono::floor<std::chrono::seconds>(TimeOpen());
  Signals().fire(UICloseAnalyticsEvent{"Visual_Closed_DecorFooter", closeType, data_.ClusterData().clusterName,
                                       ScreenSequenceID(), int(open.count())});
}

void DecorationFooterUI::FillCells() {
  auto cell = itemsContainer_.begin();
  // The index counts the skins of the cluster, not the cells, because the spot knows its skins by
  // it. With skins 0, 1 and 2, of which 1 is not shown in the UI, the second cell gets index 2.
  // Skins for which no cell is left are passed over.
  for (int index = 0; const SkinData* skin = data_.ClusterData().Skin(index); ++index) {
    if (!skin->showInUI || cell == itemsContainer_.end()) continue;
    (*cell)->object().setActive(true);
    whileOpen_ += (*cell++)->Initialize(*skin, index, *this);
  }
  for (; cell != itemsContainer_.end(); ++cell) (*cell)->object().setActive(false);
  SyncCells();
}

void DecorationFooterUI::SyncCells() {
  for (auto& cell : itemsContainer_)
    if (cell->object().isOn()) cell->SyncButtonStates(Spot() ? Spot()->LatestSetSkinIndex() : -1, tappedSkin_);
}

// The camera and the markers

void DecorationFooterUI::LookAtSpot(float zoom, float time) {
  // The last argument grows as the time shrinks: 1 second gives 6, half a second gives 12. The
  // time has to be above 0.
  camera_->CameraStableLock(*data_.ZoomPoint, zoom, std::nullopt, 6 / time);
}

Task<> DecorationFooterUI::ChangeFocus(float delay, int opening) {
  co_await seconds(delay);
  if (opening == ScreenSequenceID()) Release();  // or they belong to a later opening
}

void DecorationFooterUI::Release() {
  // The lock is lifted only while the camera still follows this spot, so that one taken for
  // another target stays.
  if (data_.ZoomPoint && camera_->IsCameraFollowing(*data_.ZoomPoint)) camera_->CameraLockDeactivated();
  mode_->SetFocus(false);
}

// Choosing

void DecorationFooterUI::TryOn(int skinIndex) {
  // The exchange stores the tap and compares it with the one before, so a second tap on the same
  // skin does nothing. Outside Choosing it is not reached, and tappedSkin_ stays as it was.
  if (state_ != State::Choosing || std::exchange(tappedSkin_, skinIndex) == skinIndex) return;
  SyncCells();
  if (!Spot()) return;
  ShowOnSpot(skinIndex, CloseCancellationToken()).forget();
  for (const Call& call : Spot()->Events().onSkinPreviewed) call();
}

/// The skins are loaded while the footer comes in, and a quick player may be faster.
Task<> DecorationFooterUI::ShowOnSpot(int skinIndex, CancelToken token) {
  // Asks Preview again until it answers true. The wait also ends when another skin is tapped:
  // after taps on 1 and then 2, the one for 1 finds tappedSkin_ at 2 and gives up without
  // previewing. The token ends it when the footer closes.
  co_await when([=, this] { return tappedSkin_ != skinIndex || !Spot() || Spot()->Preview(skinIndex, nullptr); },
                token);
}

bool DecorationFooterUI::Buy(int skinIndex) {
  // A tap after the choice answers true, and so leads neither to a second purchase nor to the
  // shop.
  if (state_ != State::Choosing) return true;
  // The price is checked before Unlock, so a skin out of reach never gets as far as payment. If
  // either says no, the shop opens instead. The index has to be that of a skin in the cluster.
  if (decorations_->CanAffordDecoration(data_.ClusterData().Skin(skinIndex)->skinID) &&
      data_.SkinManager->Unlock(skinIndex)) {
    Apply(skinIndex, State::Bought).forget();
    return true;
  }
  // The state is still Choosing here, so OnUIClosed ends the preview and releases the camera and
  // the markers.
  canvases_->CloseCanvas(CanvasIdentifier(), {.closedByFullscreen = true});
  canvases_->RequestCanvas(screens_->ShopUIIdentifier(),
                           ShopUIData{"Fast", currencies_->GetDefinedCurrency(DefinedCurrency::DecorationCurrency),
                                      OpenTrigger::Decoration});
  return false;
}

void DecorationFooterUI::Wear(int skinIndex) {
  if (state_ == State::Choosing) Apply(skinIndex, State::Selected).forget();
}

/// The footer makes way first, so that the player sees all of the change.
Task<> DecorationFooterUI::Apply(int skinIndex, State choice) {
  // Copied because data_ may describe another spot once the waits below are over.
  DecorationFooterData data = data_;
  int opening = ScreenSequenceID();
  // Set before RequestClose, so that OnUIClosed sees a choice and leaves the camera on the spot.
  state_ = choice;
  // Drops ZoomSizeCoeff from the zoom: with a size of 10 and a coefficient of 0.8, it goes from 8
  // to 10.
  LookAtSpot(data.ZoomSize, data.ClosingCameraAnimTime);
  RequestClose(true);
  co_await seconds(data.FooterCloseTime);

  // The animations may finish after the footer is gone, so the callback tests its Ref first. It
  // takes the delay and the opening by value, as they were at the time of the choice.
  SkinManager::Changing how{.onAnimationsFinished = [footer = Ref(this), delay = data.AnimWaitDelay, opening] {
    if (footer) footer->ChangeFocus(delay, opening).forget();
  }};
  bool hasChanged = false;
  try {
    hasChanged = co_await data.SkinManager->Change(skinIndex, std::move(how));
  } catch (const std::exception&) {  // the camera must come free
    console::report(std::current_exception(), "changing a skin");
  }
  // After a refusal or an exception the release starts from here instead of from the callback, and
  // with no delay. Nothing is saved or reported then.
  if (!hasChanged) co_return co_await ChangeFocus(0, opening);
  saves_->ForceSaveData(false, false).forget();
  Report(data, skinIndex, choice, opening);
}

void DecorationFooterUI::Report(const DecorationFooterData& data, int skinIndex, State choice, int opening) {
  bool isBought = choice == State::Bought;
  if (auto* spot = dynamic_cast<IQuorSkinManager*>(data.SkinManager.get()))
    for (const Call& call : isBought ? spot->Events().onSkinPurchased : spot->Events().onSkinChanged) call();
  const std::string& skinID = data.ClusterData().Skin(skinIndex)->skinID;
  CurrencyValue price = decorations_->PriceOfDecoration(skinID);
  // A purchase is sent as 1 and a selection as 2. The item joins both IDs, so cluster "table" and
  // skin "oak" give "table-oak"; the price joins amount and currency in the same way.
  Signals().fire(DecorationUsageEvent{isBought ? 1 : 2, data.ClusterData().clusterID + "-" + skinID,
                                      price.Amount().GetReadableName() + "-" + price.Identifier(), opening});
}

}  // namespace ladle::world::inline ui
