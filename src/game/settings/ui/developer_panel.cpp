#include "engine/controls/dropdown.hpp"
#include "engine/controls/text_field.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/button.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/crash_ui.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/online/review/user_review_prompter_system.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/settings/player_data_system.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// For developers and testers: does by a tap what a player would have to earn. Customers' builds load it for the
/// settings' access code.
class PurchaseUIView final : public UICanvasBase<> {
 public:
  void ToggleDebugCanvas() { ShowDebugCanvas(!debugPanel_->isOn()); }
  void ShowDebugCanvas(bool show);
  void ShowOtherDebugCanvas(bool show);

  void CompleteActiveMission() { missions_->DebugSetGoalReached(); }
  void StartEventWorld() { events_->DebugStartEventWorld(); }
  void UnlockWorld();
  void SwitchWorld() { worlds_->SwitchToWorld(selectedWorld_->chosen()).forget(); }
  void AddMoney() { economy_->Get(currencyIdentifier_->chosen()).AddCurrency(Amount(*currencyAmount_, *currencyE_)); }
  void AddReward();
  void OnToggleUserReview(bool enable) { review_->EnableReviewPrompter(enable); }
  void ShowUserReviewNow() { review_->OpenUserReviewUI().forget(); }
  void PauseGame(bool pause) { clock_->setScale(pause ? 0 : 1); }

  void EnableLoggerConsoleOutput(bool enable);
  void SendEmail() { Logger().SendLogs(); }
  void OpenCrashUI() { Ref(stage_->get<zeph::CrashUIManager>())->ActivateCrashUI(0, ""); }
  void ReloadSession() { reloader_->ReloadSession().forget(); }
  void ClearDataClicked() { playerData_->ClearDevice().forget(); }

 private:
  DESCRIBED(PurchaseUIView);
  static zeph::BigNum Amount(const TextField& mantissa, const TextField& exponent);
  Task<> SetWorldUnlockOptionsSoon();
  void SetWorldUnlockOptions();

  Ref<Object> debugPanel_, othersDebugPanel_;
  Ref<Toggle> loggerToggle_, pauseToggle_, reviewToggle_;
  Ref<Dropdown> currencyIdentifier_, rewardIdentifier_, selectedWorld_, worldsDropdown_;
  Ref<TextField> currencyAmount_, currencyE_, rewardAmount_, rewardE_;

  EconomyContextAccessor* economy_ = nullptr;
  WorldUnlockAccessor* worlds_ = nullptr;
  IRewardSystem* rewards_ = nullptr;
  MissionContextAccessor* missions_ = nullptr;
  EventWorldContextAccessor* events_ = nullptr;
  PlayerDataSystem* playerData_ = nullptr;
  UserReviewPrompterSystem* review_ = nullptr;
  zeph::SessionReloader* reloader_ = nullptr;
  Stage* stage_ = nullptr;
  Clock* clock_ = nullptr;
  WANTS(PurchaseUIView, economy_, worlds_, rewards_, missions_, events_, playerData_, review_, reloader_, stage_,
        clock_);
};

FIELDS_OF(PurchaseUIView, CanvasUI, debugPanel_, othersDebugPanel_, loggerToggle_, pauseToggle_, reviewToggle_,
          currencyIdentifier_, rewardIdentifier_, selectedWorld_, worldsDropdown_, currencyAmount_, currencyE_,
          rewardAmount_, rewardE_)
METHODS(PurchaseUIView, ToggleDebugCanvas, ShowDebugCanvas, ShowOtherDebugCanvas, CompleteActiveMission,
        StartEventWorld, UnlockWorld, SwitchWorld, AddMoney, AddReward, OnToggleUserReview, ShowUserReviewNow,
        PauseGame, EnableLoggerConsoleOutput, SendEmail, OpenCrashUI, ReloadSession, ClearDataClicked)

void PurchaseUIView::ShowDebugCanvas(bool show) {
  if (!show) othersDebugPanel_->setActive(false);
  debugPanel_->setActive(show);
  if (!show) return;
  loggerToggle_->setQuietly(Logger().IsConsoleLoggingEnabled());
  reviewToggle_->setQuietly(review_->IsPrompterEnabled());
  pauseToggle_->setQuietly(clock_->scale() == 0);
  currencyIdentifier_->setOptions(economy_->GetAllCurrencyIds());
  rewardIdentifier_->setOptions(economy_->GetAllCurrencyIds());
  std::vector<std::string> all;
  for (const WorldInfo& world : worlds_->GetAllWorlds()) all.push_back(world.identifier);
  selectedWorld_->setOptions(std::move(all));
}

void PurchaseUIView::ShowOtherDebugCanvas(bool show) {
  othersDebugPanel_->setActive(show);
  if (show) SetWorldUnlockOptions();
}

void PurchaseUIView::SetWorldUnlockOptions() {
  std::vector<std::string> locked;
  for (const WorldInfo& world : worlds_->GetAllWorlds())
    if (!worlds_->IsWorldUnlocked(world.identifier) && !worlds_->IsEventWorld(world.identifier))
      locked.push_back(world.identifier);
  worldsDropdown_->setOptions(std::move(locked));
}

void PurchaseUIView::UnlockWorld() {
  if (worldsDropdown_->chosen().empty()) return;
  worlds_->UnlockSpesificWorldForDebug(worldsDropdown_->chosen());
  SetWorldUnlockOptionsSoon().forget();
}

Task<> PurchaseUIView::SetWorldUnlockOptionsSoon() {
  co_await seconds(1, TimeKind::Real);
  SetWorldUnlockOptions();
}

/// An empty field counts as its placeholder reads.
zeph::BigNum PurchaseUIView::Amount(const TextField& mantissa, const TextField& exponent) {
  auto read = [](const TextField& field, const char* otherwise) {
    return field.text().empty() ? otherwise : field.text();
  };
  return zeph::BigNum::parse(read(mantissa, "1") + "e" + read(exponent, "0"));
}

/// It has no sequence, so it stays pending like a reward that was cut short, and the next start pays it.
void PurchaseUIView::AddReward() {
  Reward reward;
  reward.AddCurrency({rewardIdentifier_->chosen(), Amount(*rewardAmount_, *rewardE_)}).Regenerate(*clock_);
  rewards_->RecognizedRewardSequence({reward}).forget();
}

void PurchaseUIView::EnableLoggerConsoleOutput(bool enable) {
  if (!enable) Logger().I("Disabling Console Log");
  Logger().EnableConsoleLogs(enable);
  if (enable) Logger().I("Console Log Enabled");
}

}  // namespace ladle::world::inline ui
