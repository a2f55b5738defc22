/*
 * Shows or hides objects, images, meshes, canvases, colliders and canvas groups, and silences a
 * sound, as the decoration mode comes and goes. The shared started method prepares the switcher,
 * applies the present visibility and then listens for changes, and each derived class supplies the
 * things to switch. All but the audio switcher turn the mode's visibility into shown or hidden
 * through IsShown.
 */
#include "game/decoration/ui/decoration_mode_visibility_switcher.hpp"

#include "engine/motion/tween.hpp"
#include "engine/scene/scene.hpp"
#include "engine/sound/source.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/world/box_collider.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "foundation/scenes/registrator_state_change_flagger.hpp"

namespace ladle::world::inline ui {

FIELDS(DecorationModeVisibilitySwitcher, parallelVisibilityWithDecorationMode_)

void DecorationModeVisibilitySwitcher::started() {
  // Without a decoration mode there is nothing to follow, and the things stay as the scene has
  // them.
  if (!mode_) return;
  // Has to come before the first switch, because the canvas group switcher collects here the
  // flaggers that the switch already notifies.
  OnPreStart();
  // Applied once by hand, so that the things fit the mode from the start and not only after its
  // next change.
  OnDecorationModeVisibilityChanged(mode_->Visibility());
  listening_ =
      mode_->RegisterToVisibilityChange([this](bool visibility) { OnDecorationModeVisibilityChanged(visibility); });
}

template <class T>
static void Show(const std::vector<Ref<T>>& things, bool isShown) {
  for (auto& thing : things) {
    if (!thing) continue;
    // Decided at compile time, so that a type needs only the one setter that is used for it.
    if constexpr (std::is_same_v<T, Object>)
      thing->setActive(isShown);
    else
      thing->setEnabled(isShown);
  }
}

class GameObjectDecorationModeVisibilitySwitcher final : public DecorationModeVisibilitySwitcher {
  DESCRIBED(GameObjectDecorationModeVisibilitySwitcher);
  void OnDecorationModeVisibilityChanged(bool visibility) override { Show(gameObjects_, IsShown(visibility)); }
  std::vector<Ref<Object>> gameObjects_;
};
FIELDS_OF(GameObjectDecorationModeVisibilitySwitcher, DecorationModeVisibilitySwitcher, gameObjects_)

class ImageDecorationModeVisibilitySwitcher final : public DecorationModeVisibilitySwitcher {
  DESCRIBED(ImageDecorationModeVisibilitySwitcher);
  void OnDecorationModeVisibilityChanged(bool visibility) override { Show(images_, IsShown(visibility)); }
  std::vector<Ref<ImageView>> images_;
};
FIELDS_OF(ImageDecorationModeVisibilitySwitcher, DecorationModeVisibilitySwitcher, images_)

class RendererDecorationModeVisibilitySwitcher final : public DecorationModeVisibilitySwitcher {
  DESCRIBED(RendererDecorationModeVisibilitySwitcher);
  void OnDecorationModeVisibilityChanged(bool visibility) override { Show(renderers_, IsShown(visibility)); }
  std::vector<Ref<MeshView>> renderers_;
};
FIELDS_OF(RendererDecorationModeVisibilitySwitcher, DecorationModeVisibilitySwitcher, renderers_)

class CanvasDecorationModeVisibilitySwitcher final : public DecorationModeVisibilitySwitcher {
  DESCRIBED(CanvasDecorationModeVisibilitySwitcher);
  void OnDecorationModeVisibilityChanged(bool visibility) override { Show(canvases_, IsShown(visibility)); }
  std::vector<Ref<Canvas>> canvases_;
};
FIELDS_OF(CanvasDecorationModeVisibilitySwitcher, DecorationModeVisibilitySwitcher, canvases_)

class ColliderDecorationModeVisibilitySwitcher final : public DecorationModeVisibilitySwitcher {
  DESCRIBED(ColliderDecorationModeVisibilitySwitcher);
  void OnDecorationModeVisibilityChanged(bool visibility) override { Show(colliders_, IsShown(visibility)); }
  std::vector<Ref<BoxCollider>> colliders_;
};
FIELDS_OF(ColliderDecorationModeVisibilitySwitcher, DecorationModeVisibilitySwitcher, colliders_)

class CanvasGroupDecorationModeVisibilitySwitcher final : public DecorationModeVisibilitySwitcher {
  DESCRIBED(CanvasGroupDecorationModeVisibilitySwitcher);
  void OnPreStart() override {
    // Collected once at the start, so flaggers that are added below this object later are not told
    // of changes.
    for (auto* flagger : object().getAllBelow<zeph::RegistratorStateChangeFlagger>())
      registratorFlaggers_.emplace_back(flagger);
  }
  void OnDecorationModeVisibilityChanged(bool visibility) override {
    bool isShown = IsShown(visibility);
    for (auto& group : canvasGroups_) {
      // Being interactable stands for the whole state of a group. One that already matches is
      // skipped, and keeps its alpha and its running tweens.
      if (!group || group->isInteractable() == isShown) continue;
      // A tween still running on the group could write over the values set below.
      scene().part<Tweens>().killAll(*group);
      group->setInteractable(isShown);
      group->setBlocksTouches(isShown);
      group->setAlpha(isShown ? 1 : 0);
    }
    // The flaggers get the visibility of the mode itself and not isShown, and they are told even
    // when every group was skipped.
    for (auto& flagger : registratorFlaggers_)
      if (flagger) flagger->ChangeRegistratorState(visibility);
  }
  std::vector<Ref<CanvasGroup>> canvasGroups_;
  std::vector<Ref<zeph::RegistratorStateChangeFlagger>> registratorFlaggers_;
};
FIELDS_OF(CanvasGroupDecorationModeVisibilitySwitcher, DecorationModeVisibilitySwitcher, canvasGroups_)

/// Is silent in the mode, whatever else it says.
class AudioDecorationModeVisibilitySwitcher final : public DecorationModeVisibilitySwitcher {
  DESCRIBED(AudioDecorationModeVisibilitySwitcher);
  void OnDecorationModeVisibilityChanged(bool visibility) override {
    // volume_ holds a value exactly while the source is silenced, so a repeated call ends here.
    // Otherwise a second silencing would store 0 as the source's own volume, and a second return
    // would read an empty optional.
    if (!audioSource_ || visibility == volume_.has_value()) return;
    SoundSource& source = audioSource_->AudioSource();
    if (visibility) volume_ = source.volume();
    // Coming back restores the stored volume and empties volume_ in one step: a source at 0.7 goes
    // to 0 when the mode starts, and to 0.7 again when it ends.
    source.setVolume(visibility ? 0 : *std::exchange(volume_, {}));
  }
  Ref<zeph::ZephAudioSource> audioSource_;
  std::optional<float> volume_;  // its own, while it is silenced
};
FIELDS_OF(AudioDecorationModeVisibilitySwitcher, DecorationModeVisibilitySwitcher, audioSource_)

}  // namespace ladle::world::inline ui
