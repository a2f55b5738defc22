#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/frame.hpp"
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

  /// There is no way back while it is under way.
  void LeaveTheChoice(bool isOpen) {
    for (const Ref<Button>& button : {yesButton_, keepButton_}) button->setInteractable(isOpen);
    need<Frame>(object()).setDismissible(isOpen);
  }

  Task<> Delete() {
    using enum PlayerDataSystem::Deletion;
    LeaveTheChoice(false);
    const auto outcome = co_await playerData_->DeleteAccount(CloseCancellationToken());
    LeaveTheChoice(outcome != Done);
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
