#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/data/tutorial_trigger_data.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
class TutorialContextAccessor;
}  // namespace accessors

inline namespace tutorials {

/// Keeps guests, boosts, the mouse, the inspector and parts of the interface away until their tutorials are done.
/// All is open where tutorials are off, and whatever waits for a tutorial that the world lacks. Nothing closes again.
class TutorialDependentSystemHandler final : public IUIElementGate, public IInitializable, public IDisposable {
 public:
  INJECTED(TutorialDependentSystemHandler,
           (TutorialTriggerData triggerData, TutorialContextAccessor& tutorials, CustomerSpawnLoopSystem& guests,
            BoostContextAccessor& boosts, SignalBus& signals, const SessionInfo* session));

  void Initialize() override;
  void Dispose() override { listening_.clear(); }
  bool TutorialsEnabled() const { return tutorialsEnabled_; }

  void RegisterUIElement(OpenableUIElement& element) override;
  bool IsHeldBack(const std::string& identifier) const override;
  /// Moves an element that still waits for its tutorial. It goes on waiting.
  void SetUIElementState(const std::string& identifier, bool active, bool force, float time);

 private:
  struct Gate {
    bool isUsed;
    std::string tutorial;
    std::function<void()> open;
  };
  struct UIElementMap {
    std::string TutorialIdentifier;
    bool onStart;
    Ref<OpenableUIElement> UIElement;
  };
  enum class Moment { Start, Completion };

  std::vector<Gate> Gates();
  bool IsAwaited(const std::string& tutorial) const;
  void OnTutorialComplete(const std::string& tutorial);
  void OpenElements(const std::string& tutorial, Moment moment);

  TutorialTriggerData triggerData_;
  TutorialContextAccessor& tutorials_;
  CustomerSpawnLoopSystem& guests_;
  BoostContextAccessor& boosts_;
  SignalBus& signals_;
  bool tutorialsEnabled_;
  std::vector<UIElementMap> uiElements_;  // those that wait
  Subscriptions listening_;
};

}  // namespace tutorials

}  // namespace ladle::world
