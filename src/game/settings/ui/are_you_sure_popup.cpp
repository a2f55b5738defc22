#include "engine/ui/button.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/settings/player_data_system.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

/// Asks before the account is deleted, and stays while that lasts.
class AreYouSureUIView final : public UICanvasBase<> {
 public:
  void YesButtonClicked() { Delete().forget(); }

 private:
  DESCRIBED(AreYouSureUIView);

  void OnDismissed() override {
    if (!playerData_->IsErasing()) RequestClose();
  }

  Task<> Delete() {
    using enum PlayerDataSystem::Deletion;
    yesButton_->setInteractable(false);
    keepButton_->setInteractable(false);
    const auto outcome = co_await playerData_->DeleteAccount(CloseCancellationToken());
    yesButton_->setInteractable(outcome != Done);
    keepButton_->setInteractable(outcome != Done);
    if (outcome != Offline && outcome != Failed) co_return;
    why_->Text().setKey(outcome == Offline ? "Common/connectToInternet" : "Settings/deleteFailed");
    why_->Float();
  }

  Ref<Button> yesButton_, keepButton_;
  Ref<FloatingText> why_;
  PlayerDataSystem* playerData_ = nullptr;
  WANTS(AreYouSureUIView, playerData_);
};

FIELDS_OF(AreYouSureUIView, CanvasUI, yesButton_, keepButton_, why_)
METHODS(AreYouSureUIView, YesButtonClicked)

}  // namespace ladle::world::inline ui
