/*
 * Passes a skin index from a button on to the spot in skinManager_. Change and Unlock work with
 * any SkinManager, while Preview and StopPreview do nothing unless the spot is an IQuorSkinManager
 * too.
 */
#include "game/decoration/skins/quor_skin_manager.hpp"
#include "game/decoration/skins/skin_manager.hpp"
#include "game/presentation/development/development_script.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline development {

/// Lets buttons try the skins of a spot.
class SkinTester final : public DevelopmentScript {
 public:
  // Nobody waits for the task or sees its answer, and the empty Changing carries no callbacks.
  void Change(int index) { skinManager_->Change(index, {}).forget(); }
  void Unlock(int index) { skinManager_->Unlock(index); }
  void Preview(int index) {
    if (auto* spot = dynamic_cast<IQuorSkinManager*>(skinManager_.get())) spot->Preview(index, nullptr);
  }
  void StopPreview() {
    if (auto* spot = dynamic_cast<IQuorSkinManager*>(skinManager_.get())) spot->StopPreview(false);
  }

 private:
  DESCRIBED(SkinTester);
  Ref<SkinManager> skinManager_;
};

FIELDS(SkinTester, skinManager_)
METHODS(SkinTester, Change, Unlock, Preview, StopPreview)

}  // namespace ladle::world::inline development
