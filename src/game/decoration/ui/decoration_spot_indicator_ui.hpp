#pragma once
#include <string>
#include <vector>

#include "engine/motion/tween.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/decoration/ui/decoration_footer_data.hpp"
#include "game/decoration/ui/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {
class IClosingWorld;
}

namespace ladle::world::inline ui {

/// The marker over a spot in the decoration mode. It opens the spot when the restaurant reaches its level, also outside
/// the mode; a tap then leads to its skins.
class DecorationSpotIndicatorUI final : public ClickableUIOpener, public zeph::IRegistryIdentityProvider {
 public:
  const std::string& ClusterId() const { return boundSkinManager_->Cluster().clusterID; }
  Task<std::string> GetIdentifier(CancelToken) override { co_return ClusterId(); }
  DecorationFooterData FooterData() const;

  /// Shows it as its spot is now; nothing outside the mode.
  void Initialize();
  void CloseSpot();
  Tween CloseSpotAnimated();
  /// With the focus it is put aside. While a tutorial has locked the focus, only those follow that it has marked.
  void OnFocusChanged(bool focus);
  void MarkAsOpenableAtTutorial(bool isOpenable) { openableAtTutorial_ = isOpenable; }
  /// Hops now and then, until the mode ends.
  Task<> PopAnimationProcess(float delay, CancelToken token);

  void OverrideZoomValues(Object& zoomPoint, float zoomSize);
  /// Opens the footer.
  void DecorationSpotClicked();

 private:
  DESCRIBED(DecorationSpotIndicatorUI);
  void started() override;
  void OnObjectClicked() override;
  bool IsLocked() const;
  bool HasSomethingToBuy() const;
  void CheckIfUnlockable();
  void Refresh();
  void FloatLevelText();
  void ReleaseSpot();

  Ref<SkinManager> boundSkinManager_;
  Ref<Object> spriteParent_;  // all that is seen; it grows and shrinks
  Ref<Object> hopper_;
  Ref<ImageView> pin_, icon_;
  std::string defaultPin_, sheenPin_, lockedPin_;
  Colour lockedTint_;  // without any alpha, a locked spot has no marker
  Ref<Object> padlock_, sheen_, notification_, inspectionIndicator_;
  Ref<FloatingText> levelText_;
  std::string decoFirstKey_, decoSecondKey_;  // for a spot that no level opens, and one with a {levelRequirement}
  float timeBetweenPops_ = 2.5f, popPower_ = 22, popDuration_ = 0.4f;
  Ease popEase_ = Ease::Linear;
  Ref<Object> zoomPoint_;
  float zoomSizeCoeff_ = 1, zoomSize_ = 10;
  float openingCameraAnimTime_ = 1, closingCameraAnimTime_ = 1, animationWaitDelay_ = 0.5f, footerCloseTime_ = 0.3f;

  DecorationAccessor* decorations_ = nullptr;
  UnlockAccessor* unlocks_ = nullptr;
  const InspectorAccessor* inspector_ = nullptr;
  DecorationModeUIManager* mode_ = nullptr;
  DecorationSpotUIManager* markers_ = nullptr;
  const IClosingWorld* world_ = nullptr;
  SignalBus* signals_ = nullptr;
  bool isShown_ = false;  // no longer while it shrinks
  bool openableAtTutorial_ = false;
  bool boundClicked_ = false;  // its tap has given its spot the focus
  Subscriptions listening_;
  WANTS(DecorationSpotIndicatorUI, decorations_, unlocks_, inspector_, mode_, maybe(markers_), maybe(world_), signals_);
};

}  // namespace ladle::world::inline ui
