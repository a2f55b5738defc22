/*
 * Shows one line of dialogue at a time: places the panel, types the text with a chattering voice,
 * then waits for a tap or for the line's end. Two cancel sources steer this. line_ lives as long
 * as the line and also follows the caller's token; click_ is cancelled by each tap that counts,
 * and replaced at once. Starting a line or ending the dialogue cancels both, which wakes whatever
 * the running line waits for.
 */
#include "game/tutorials/framework/dialogue_manager.hpp"

#include <algorithm>

#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/paint/markup.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/tutorials/framework/shade.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "kernel/clock.hpp"
#include "kernel/utf8.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline tutorials {
namespace {

constexpr std::string_view shownFlag = "active";
constexpr double slideSeconds = 0.66, tintSeconds = 0.5;
constexpr int stepsInSyllable = 3, melody[] = {1, 3, 0, 2, 1, 2, 0};  // notes of a voice that chatters

/// Behind the tag or the character that begins there.
std::size_t AfterStep(std::string_view text, std::size_t at) {
  // In "<b>Hi</b>" the steps end at 3, 4, 5 and 9. A '<' that no '>' follows counts as a plain
  // character. The index must lie inside the text.
  if (std::size_t end = text.find('>', at); text[at] == '<' && end != text.npos) return end + 1;
  utf8::next(text, at);
  return at;
}

int CharactersIn(std::string_view text) {
  int count = 0;
  for (const TextSpan& span : readMarkup(text)) {
    // An icon counts as one character, and so does a letter of several bytes.
    count += !span.icon.empty();
    for (std::size_t at = 0; at < span.text.size(); ++count) utf8::next(span.text, at);
  }
  return count;
}

double Now() {
  return Loop::current().clock().time();
}

}  // namespace

FIELDS(DialogueManager, animator_, speakerImage_, speakerFrame_, gradient_, speakerText_, dialoguePanel_, button_,
       screenButton_, continueMark_, skipByClickAudio_, voiceAudio_, cameraCenterProvider_, textSpeed_)
METHODS(DialogueManager, OnClick)

void DialogueManager::Inject(DialogueManagerWrapper& wrapper) {
  wrapper.RealInstance = this;
}

Task<> DialogueManager::StartSequence(CancelToken token, std::shared_ptr<const TutorialData> tutorialData,
                                      Dialogue dialogue) {
  // Read before EndLine(), because the old line may clear the flag as it finishes, and the panel
  // would then jump to its new place instead of sliding.
  const bool isShown = animator_->value(shownFlag) != 0;
  EndLine();
  line_ = CancelSource{token};
  // A copy, since EndLine() puts a new source into line_ and this task must still see its own as
  // cancelled.
  const CancelToken line = line_.token();

  PlacePanel(dialogue, isShown);
  ShowGradient(dialogue);
  ShowSpeaker(tutorialData.get(), dialogue);
  ShowText(dialogue);
  button_->setActive(true);
  screenButton_->setActive(dialogue.endWithClick);
  animator_->setBool(shownFlag, true);

  BlockClicks(dialogue.timeUntilSkipText);
  co_await Type(line, !dialogue.unskippable);
  if (!line.isCancelled()) {
    if (dialogue.endWithClick)
      co_await WaitForClick(dialogue.timeUntilEndDialogue);
    else
      co_await Completion<>().endedBy(line).quietly();
  }

  button_->setActive(false);
  screenButton_->setActive(false);
  if (dialogue.turnOffAnimationWithClick) animator_->setBool(shownFlag, false);
}

void DialogueManager::EndDialogue() {
  EndLine();
  ShowGradient({});
  animator_->setBool(shownFlag, false);
}

/// The line's task runs to its end inside this call, so it cannot tidy away what the next line shows.
void DialogueManager::EndLine() {
  // The line goes first: when the click then wakes WaitForClick(), it finds the line cancelled and
  // plays no sound.
  std::exchange(line_, CancelSource()).cancel();
  std::exchange(click_, CancelSource()).cancel();
}

void DialogueManager::SetCameraCenterState(bool state) {
  cameraCenterProvider_->setActive(state);
}

// What is seen

void DialogueManager::PlacePanel(const Dialogue& dialogue, bool slides) {
  // Taken from where the panel stands now, so a slide cut short goes on from there without a jump.
  const glm::vec2 from{dialoguePanel_->anchorMin().y, dialoguePanel_->anchorMax().y};
  const glm::vec2 to{dialogue.position, dialogue.position + dialogue.size};
  auto place = [this, from, to](float share) {
    glm::vec2 edges = glm::mix(from, to, share);
    dialoguePanel_->setAnchors({0, edges[0]}, {1, edges[1]});
  };
  sliding_.kill();
  if (slides)
    sliding_ = tweenValue(*this, 0, 1, slideSeconds, place).ease(Ease::OutSine);
  else
    place(1);
}

void DialogueManager::ShowGradient(const Dialogue& dialogue) {
  tinting_.kill();
  // Clears at once, without a tween; the next gradient then starts from clear, while one gradient
  // after another blends from colour to colour.
  if (!dialogue.useGradient) return gradient_->setColour(Shade::clear);
  auto tint = [this, from = gradient_->colour(), to = dialogue.gradientColor](float share) {
    gradient_->setColour(mix(from, to, share));
  };
  tinting_ = tweenValue(*this, 0, 1, tintSeconds, tint);
}

void DialogueManager::ShowSpeaker(const TutorialData* tutorial, const Dialogue& dialogue) {
  speakerFrame_->setActive(dialogue.useSpeaker);
  const SpeakerData* speaker = tutorial ? tutorial->Speaker(dialogue.speaker) : nullptr;
  speakerImage_->setPicture(speaker ? speaker->sprite : "");
}

void DialogueManager::ShowText(const Dialogue& dialogue) {
  // The key is used only if both table and key are given.
  if (dialogue.localizationTableName.empty() || dialogue.localizationKey.empty())
    speakerText_->setText(dialogue.text);
  else
    speakerText_->setKey(dialogue.localizationTableName + "/" + dialogue.localizationKey);
}

Task<> DialogueManager::Type(CancelToken line, bool isSkippable) {
  // Read back from the label, which holds the words for a key as well, so ShowText() must have run
  // before.
  const std::string text = speakerText_->text();
  // An unskippable line gets an empty token in place of the click's, so taps do not reach its
  // typing.
  CancelSource typing{line, isSkippable ? click_.token() : CancelToken()};
  int step = 0;
  for (std::size_t at = 0; at < text.size() && !typing.isCancelled(); ++step) {
    at = AfterStep(text, at);
    ShowTyped(text.substr(0, at));
    // A note on steps 0, 3, 6 and so on, tags included: 1, 3, 0 to begin with, and from step 21
    // the melody starts over.
    if (step % stepsInSyllable == 0)
      voiceAudio_->PlayNote(melody[std::size_t(step / stepsInSyllable) % std::size(melody)]);
    // A speed of 20 waits 0.05 seconds a step. The floor keeps a speed of zero from dividing by
    // zero.
    co_await seconds(1 / std::max(textSpeed_, 0.01f), typing.token()).quietly();
  }
  typed_ = text;
  // Lifts the limit on all ways out, so a typing cut short shows the whole line.
  speakerText_->setCharacters(std::numeric_limits<int>::max());
}

/// The label has the whole line from the start, so no word jumps to the next row while it grows.
void DialogueManager::ShowTyped(std::string text) {
  typed_ = std::move(text);
  speakerText_->setCharacters(CharactersIn(typed_));
}

// Taps

Task<> DialogueManager::WaitForClick(float blockedSeconds) {
  BlockClicks(blockedSeconds);
  continueMark_->setActive(true);
  const CancelToken line = line_.token();
  // The caller's token does not end this wait; a tap or EndLine() does.
  co_await Completion<>().endedBy(click_.token()).quietly();
  continueMark_->setActive(false);
  if (!line.isCancelled()) skipByClickAudio_->Play();
}

bool DialogueManager::WaitsForClick() const {
  return continueMark_->isOn();
}

void DialogueManager::BlockClicks(float seconds) {
  // Waits shorter than a hundredth of a second count as none.
  clicksAllowedAt_ = Now() + (seconds >= 0.01f ? seconds : 0);
}

void DialogueManager::OnClick() {
  // The new source is there before the old one wakes the line. The tap that finishes the typing is
  // thus spent, and WaitForClick() takes the new token and needs another tap.
  if (Now() >= clicksAllowedAt_) std::exchange(click_, CancelSource()).cancel();
}

Task<> DialogueManager::DialogueManagerWrapper::StartSequence(CancelToken token,
                                                              std::shared_ptr<const TutorialData> tutorialData,
                                                              Dialogue dialogue) {
  if (RealInstance) co_await RealInstance->StartSequence(token, tutorialData, dialogue).quietly();
}

}  // namespace ladle::world::inline tutorials
