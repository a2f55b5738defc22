#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "foundation/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline error_handler {

/// A dialog over everything else that tells the player what went wrong. Its one button begins the game anew, opens the
/// store page of an outdated game, or just closes it.
///
/// There is one of each class, found by `stage.get<CrashUIManager>()`. It hides until it is opened and outlives all
/// sessions; a second one goes at once.
class CrashUI : public Component {
 public:
  /// These error codes have a button of their own.
  static constexpr int outdatedVersion = 116, plainAlert = -1;

  struct Custom {
    bool forceQuit = false;  // the button begins the game anew
    int errorCode = plainAlert;
    std::string message{}, buttonText{};
    std::string title{};  // unless it is bad news
  };

  /// The game cannot go on.
  void ActivateCrashUI(int errorCode, std::string errorMessage, std::string buttonKey = "CUI_Retry");
  void ActivateCustomCrashUI(const Custom& custom);
  Task<> WaitUntilClosed();
  /// It is open, and its button has not begun the game anew.
  bool IsWaitingForThePlayer() const { return interactable_ && object().isActive(); }

  INJECT(CrashUI,
         (Stage & stage, Device& device, StringTables& texts, IZephLogger& logger, SessionReloader* sessionReloader));

 protected:
  DESCRIBED(CrashUI);
  Label& Message() const { return *errorMessageField_; }
  Label& ButtonText() const { return *errorButtonText_; }
  int ErrorCode() const { return errorCode_; }
  /// Grows with each opening, for those who bring texts late.
  int Opening() const { return opening_; }
  std::string ButtonKey() const { return errorCode_ == outdatedVersion ? "CUI_Update" : buttonKey_; }

  StringTables* texts_ = nullptr;

 private:
  /// The dialog of this class that was there first.
  virtual CrashUI* Instance(Stage& stage) const = 0;
  virtual void SetTexts(std::string errorMessage) = 0;
  void created() override;
  void Show(bool isCrash, int errorCode);
  void QuitPressed();
  Task<> ReloadSession();

  Ref<Label> titleField_, errorCodeField_, errorMessageField_, errorButtonText_;
  Ref<Frame> frame_;

  Stage* stage_ = nullptr;
  Device* device_ = nullptr;
  IZephLogger* logger_ = nullptr;
  SessionReloader* sessionReloader_ = nullptr;
  Subscription reloading_;
  bool crash_ = false, interactable_ = false;
  int errorCode_ = 0, opening_ = 0;
  std::string buttonKey_;
};

/// The regular one. For a fatal error it shows the text that its table has for the code, in the player's language.
class CrashUIManager final : public CrashUI {
  DESCRIBED(CrashUIManager);
  CrashUI* Instance(Stage& stage) const override;
  void SetTexts(std::string errorMessage) override;
  Task<> SetLocalizableTextsAsync(std::string buttonKey);

  std::string crashLocalizationTableName_ = "Crash", commonLocalizationTableName_ = "Common";
};

/// The one of the boot scene. It waits for no text: what is not at hand in the player's language, it says in English.
class CrashUIDummyScript final : public CrashUI {
  DESCRIBED(CrashUIDummyScript);
  CrashUI* Instance(Stage& stage) const override;
  void SetTexts(std::string errorMessage) override;
};

}  // namespace ladle::zeph::inline error_handler
