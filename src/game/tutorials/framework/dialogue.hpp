#pragma once
#include <memory>
#include <string>

#include "kernel/colour.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline tutorials {

struct TutorialData;

/// One line, and how it is shown.
struct Dialogue {
  bool useSpeaker = false;
  std::string speaker{};
  std::string text{};  // unless both of these are given:
  std::string localizationTableName{}, localizationKey{};
  bool unskippable = false;  // a tap does not finish the typing
  bool endWithClick = false;
  bool turnOffAnimationWithClick = false;  // the panel goes with the line's end
  bool useGradient = false;
  Colour gradientColor{0, 0, 0, 0};
  float position = 0, size = 0.25f;  // the panel's lower edge and height, in shares of the screen's height
  // For so many seconds after the typing's start, and after its end, taps count for nothing.
  float timeUntilSkipText = 0, timeUntilEndDialogue = 0;
};

/// Speaks to the player. While there is no tutorial canvas, a line ends at once.
class IDialogueManager {
 public:
  virtual ~IDialogueManager() = default;
  /// Ends the line before, and slides the panel to this one's place. The line ends with a tap if it wants one, else
  /// with the token, and always with EndDialogue(). Never throws a cancellation.
  virtual Task<> StartSequence(CancelToken token, std::shared_ptr<const TutorialData> tutorialData,
                               Dialogue dialogue) = 0;
  /// Takes the panel away too.
  virtual void EndDialogue() = 0;
  /// Whether the camera shows its targets in the part of the screen that the panel leaves free.
  virtual void SetCameraCenterState(bool state) = 0;
};

}  // namespace ladle::world::inline tutorials
