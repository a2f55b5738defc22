#pragma once
#include <string_view>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "game/tutorials/framework/dialogue.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline tutorials {

class Shade;

/// The panel in which a speaker's line is typed out. A line that ends with a tap takes one anywhere on the screen; any
/// other only on the panel, so that the player can do what it says.
class DialogueManager final : public Component, public IDialogueManager {
 public:
  class DialogueManagerWrapper;
  INJECT(DialogueManager, (DialogueManagerWrapper & wrapper));

  Task<> StartSequence(CancelToken token, std::shared_ptr<const TutorialData> tutorialData, Dialogue dialogue) override;
  void EndDialogue() override;
  void SetCameraCenterState(bool state) override;
  /// Finishes the typing, or else the line.
  void OnClick();

  /// As far as it is typed, with its tags.
  const std::string& TypedText() const { return typed_; }
  bool WaitsForClick() const;

 private:
  DESCRIBED(DialogueManager);
  void EndLine();
  void PlacePanel(const Dialogue& dialogue, bool slides);
  void ShowGradient(const Dialogue& dialogue);
  void ShowSpeaker(const TutorialData* tutorial, const Dialogue& dialogue);
  void ShowText(const Dialogue& dialogue);
  Task<> Type(CancelToken line, bool isSkippable);
  void ShowTyped(std::string text);
  Task<> WaitForClick(float blockedSeconds);
  void BlockClicks(float seconds);

  Ref<Animator> animator_;  // "active" shows the panel
  Ref<ImageView> speakerImage_;
  Ref<Object> speakerFrame_;  // the portrait with what is behind it
  Ref<Shade> gradient_;
  Ref<Label> speakerText_;
  Ref<Rectangle> dialoguePanel_;
  Ref<Object> button_, screenButton_, continueMark_;
  Ref<zeph::ZephAudioPlayer> skipByClickAudio_, voiceAudio_;
  Ref<Object> cameraCenterProvider_;
  float textSpeed_ = 20;  // characters a second

  std::string typed_;
  CancelSource line_, click_;
  double clicksAllowedAt_ = 0;
  Tween sliding_, tinting_;
};

/// A world's container has this for good, while the canvas with the real one comes and goes.
class DialogueManager::DialogueManagerWrapper final : public IDialogueManager, public Lifetime {
 public:
  Task<> StartSequence(CancelToken token, std::shared_ptr<const TutorialData> tutorialData, Dialogue dialogue) override;
  void EndDialogue() override {
    if (RealInstance) RealInstance->EndDialogue();
  }
  void SetCameraCenterState(bool state) override {
    if (RealInstance) RealInstance->SetCameraCenterState(state);
  }

  Ref<DialogueManager> RealInstance;
};

}  // namespace ladle::world::inline tutorials
