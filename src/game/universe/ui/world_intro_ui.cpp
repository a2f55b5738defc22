#include <string>
#include <vector>

#include "engine/paint/markup.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "game/data/session_info.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/service/customer_satisfaction_system.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/hud/satisfaction_face.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/tutorials/tutorial_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// A world's title card: how far the player has come in it and, until he has taken it, its opening gift.
///
/// As the intro it greets him in a world that is new to him. In the one where he learns the game it waits for a
/// tutorial: that opens its OpenableUIElement, or is over when he next comes. A second card opens only when he asks for
/// it, so the gift can be had whatever becomes of that tutorial.
class WorldIntroUI final : public UICanvasBase<> {
 public:
  INJECT(WorldIntroUI,
         (WorldUnlockAccessor & worlds, const WorkersContextAccessor& workers, RecipeContextAccessor& recipes,
          ProductContextAccessor& products, const TablesContextAccessor& tables, MissionSystemAccessor& missions,
          EconomyContextAccessor& economy, CustomerSatisfactionSystem& satisfaction, TutorialContextAccessor& tutorials,
          const SessionInfo& session, IDataSaveSystem& saves, IUICanvasManager& canvases, Invitations& invitations)) {
    worlds_ = &worlds;
    workers_ = &workers;
    recipes_ = &recipes;
    products_ = &products;
    tables_ = &tables;
    missions_ = &missions;
    economy_ = &economy;
    satisfaction_ = &satisfaction;
    tutorials_ = session.AreTutorialsOff() ? nullptr : &tutorials;
    saves_ = &saves;
    canvases_ = &canvases;
    invitations_ = &invitations;
  }
  bool OpensWhenRegistered() const override;
  void CloseUI();

 private:
  DESCRIBED(WorldIntroUI);
  void OnAwake() override;
  void OnUIOpened() override;
  void update() override { face_.Advance(); }
  void ShowWorld(const WorldInfo& world);
  void ShowSatisfaction();
  void ShowProgress();
  void ShowGift();
  /// None once it is taken.
  const CurrencyValue* Gift() const;

  Ref<Label> worldNameText_, currencySCText_, rewardText_, claimText_;
  Ref<ImageView> worldImage_, worldIcon_, emojiImage_;
  std::vector<std::string> emoji_;  // the lowest first
  Ref<FillBar> missionsFillBar_, recipesFillBar_, productsFillBar_, cooksFillBar_, waitressFillBar_, tablesFillBar_;
  Ref<Object> rewardObj_;
  Ref<Rectangle> panel_;
  float giftRoom_ = 0;  // by which the panel is lower without it
  Ref<SingleFlightManager> flightManager_;
  bool isWorldIntro_ = true;
  Ref<OpenableUIElement> openableUIElement_;
  std::string claimTextOK_, claimTextOKClaim_, worldNamesTableName_;
  std::string worldIdentifier_, tutorialIdentifier_;  // where it waits, and for what

  WorldUnlockAccessor* worlds_ = nullptr;
  const WorkersContextAccessor* workers_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  const TablesContextAccessor* tables_ = nullptr;
  MissionSystemAccessor* missions_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  CustomerSatisfactionSystem* satisfaction_ = nullptr;
  TutorialContextAccessor* tutorials_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  Invitations* invitations_ = nullptr;
  SatisfactionFace face_;
  Subscription listening_;
};

FIELDS_OF(WorldIntroUI, CanvasUI, worldNameText_, currencySCText_, rewardText_, claimText_, worldImage_, worldIcon_,
          emojiImage_, emoji_, missionsFillBar_, recipesFillBar_, productsFillBar_, cooksFillBar_, waitressFillBar_,
          tablesFillBar_, rewardObj_, panel_, giftRoom_, flightManager_, isWorldIntro_, openableUIElement_,
          claimTextOK_, claimTextOKClaim_, worldNamesTableName_, worldIdentifier_, tutorialIdentifier_)
METHODS(WorldIntroUI, CloseUI)

// When it comes

bool WorldIntroUI::OpensWhenRegistered() const {
  if (!isWorldIntro_ || worlds_->IsWorldUnlockedBefore() || !worlds_->HasWorld(worlds_->CurrentWorld())) return false;
  if (worlds_->CurrentWorld() != worldIdentifier_) return true;
  return tutorials_ && tutorials_->IsTutorialAddressValid(tutorialIdentifier_) &&
         tutorials_->Get(tutorialIdentifier_).Completed();
}

void WorldIntroUI::OnAwake() {
  if (!isWorldIntro_) return;
  listening_ = openableUIElement_->RegisterToStateChange([this](bool isOpen) {
    if (isOpen && canvases_->IsUILoadedBefore(CanvasIdentifier())) canvases_->RequestCanvas(CanvasIdentifier());
  });
}

// What it shows

void WorldIntroUI::OnUIOpened() {
  using namespace zeph::analytics;
  ShowWorld(worlds_->GetCurrentWorldInfo());
  ShowSatisfaction();
  ShowProgress();
  ShowGift();
  saves_->ForceSaveData(true, false).forget();
  Signals().fire(UIOpenAnalyticsEvent{JoinEventName(EventCategory::Visual, EventSubCategory::Open, EventName::IntroUI),
                                      "null", worlds_->IsWorldUnlockedBefore() ? "GO" : "CLAIM", ScreenSequenceID()});
}

void WorldIntroUI::ShowWorld(const WorldInfo& world) {
  worldNameText_->setKey(worldNamesTableName_ + "/" + world.prettyName);
  worldImage_->setPicture(world.introImageAddress);
  worldIcon_->setIcon(world.iconAddress);
  whileOpen_ += economy_->Get("SC").RegisterToDataChange(
      [this](auto&) { currencySCText_->setText(economy_->Get("SC").CurrentAmount().GetReadableName()); });
}

void WorldIntroUI::ShowSatisfaction() {
  SatisfactionFace::Emojis emojis;
  for (const std::string& icon : emoji_) emojis.emplace_back(float(emojis.size() + 1) / float(emoji_.size()), icon);
  face_.Begin(*emojiImage_, std::move(emojis), satisfaction_->Satisfaction());
  whileOpen_ += satisfaction_->SatisfactionUpdated().add([this](float value) { face_.SetTarget(value); });
}

void WorldIntroUI::ShowProgress() {
  auto show = [](FillBar& bar, int count, int all) {
    Ref(bar.object().getBelow<Label>())->setText(toText(count) + "/" + toText(all));
    bar.SetValue(all > 0 ? int(float(count) / float(all) * 100) : 0);
  };
  show(*missionsFillBar_, missions_->CompletedMissionCount(), missions_->TotalNumOfOverridenMissions());
  show(*recipesFillBar_, recipes_->GetUnlockedRecipeAmount(), int(recipes_->GetAllRecipeIdentifiers().size()));
  show(*productsFillBar_, products_->GetUnlockedProductAmount(), int(products_->GetAllProductIdentifiers().size()));
  show(*cooksFillBar_, workers_->GetOwnedCookCount(), workers_->GetMaximumCookCount());
  show(*waitressFillBar_, workers_->GetOwnedWaiterCount(), workers_->GetMaximumWaiterCount());
  show(*tablesFillBar_, tables_->GetUnlockedTableCount(), tables_->GetTableCount());
}

// The gift

const CurrencyValue* WorldIntroUI::Gift() const {
  const auto& values = worlds_->GetCurrentWorldInfo().worldOpenReward.currencyReward;
  return worlds_->IsWorldUnlockedBefore() || values.begin() == values.end() ? nullptr : &*values.begin();
}

void WorldIntroUI::ShowGift() {
  const CurrencyValue* gift = Gift();
  if (rewardObj_->isOn() != bool(gift))
    panel_->setSizeDelta(panel_->sizeDelta() + glm::vec2(0, gift ? giftRoom_ : -giftRoom_));
  rewardObj_->setActive(gift);
  claimText_->setKey(gift ? claimTextOKClaim_ : claimTextOK_);
  if (!gift) return;
  const std::string& icon = economy_->Get(gift->Identifier()).IconAddress();
  rewardText_->setText(iconTag(icon) + " " + gift->Amount().GetReadableName());
}

void WorldIntroUI::CloseUI() {
  const CurrencyValue* gift = Gift();
  worlds_->WorldOpenedForTheFirstTime();
  if (gift) {
    invitations_->NotePopup();  // first he may look round
    economy_->Get(gift->Identifier()).AddCurrency(gift->Amount());
    saves_->ForceSaveData(false, false).forget();
    flightManager_->QueueFlight(gift->Identifier(), gift->Amount(), Rectangle::of(claimText_->object()));
  }
  RequestClose();
}

}  // namespace ladle::world::inline ui
