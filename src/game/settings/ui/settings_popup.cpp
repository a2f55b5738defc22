#include <optional>

#include "engine/content/content.hpp"
#include "engine/controls/text_field.hpp"
#include "engine/device/device.hpp"
#include "engine/paint/markup.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/feedback/feedback_manager.hpp"
#include "foundation/feedback/last_logs.hpp"
#include "foundation/files/crypto.hpp"
#include "game/data/content_version.hpp"
#include "game/data/session_info.hpp"
#include "game/data/support_settings.hpp"
#include "game/online/social/ui/account_blocks.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/settings/player_data_system.hpp"
#include "game/settings/ui/language_choice.hpp"
#include "game/settings/ui/settings_switches.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// The settings. Switches, language, sign-in and links are blocks with components of their own.
class SettingsPopupUIView final : public UICanvasBase<> {
 public:
  INJECT(SettingsPopupUIView,
         (IUICanvasManager & canvases, const CanvasUIsAccessor& screens, UILoader& loader, const SessionInfo& session,
          zeph::IAuthenticationManager& authentication, zeph::ZephFeedbackManager& feedback,
          PlayerDataSystem& playerData, Content& content, Device& device, const Clock& clock)) {
    canvases_ = &canvases;
    screens_ = &screens;
    loader_ = &loader;
    session_ = &session;
    authentication_ = &authentication;
    feedback_ = &feedback;
    playerData_ = &playerData;
    if (auto written = content.get<SupportSettings>("support.json")) support_ = *written;
    device_ = &device;
    clock_ = &clock;
  }

  void UserIdClicked();
  void VersionClicked() { Copy(session_->DeterminedVersion(), *versionCopied_); }
  void OpenDebugCanvas();
  void SendLogClicked();
  void DeleteAccountClicked() { canvases_->RequestCanvas(screens_->AreYouSureUIIdentifier()); }
  void ClearDataClicked() { playerData_->ClearDevice().forget(); }
  void OnPrivacyPolicyButtonClicked() { device_->open(support_.privacyPolicyUrl); }

 private:
  DESCRIBED(SettingsPopupUIView);
  static constexpr int DEBUG_OPEN_COUNT = 7;

  void OnAwake() override { deleteData_->setActive(session_->IsDevelopmentBuild()); }
  void OnUIOpened() override;
  void OnDismissed() override;
  void ShowUserId();
  void Copy(const std::string& text, FloatingText& copied);

  Ref<SettingsSwitches> switches_;
  Ref<AccountBlocks> account_;
  Ref<TMPDropdownLocaleHelper> dropdownHelper_;
  Ref<Object> loggedInStateParent_, deleteData_, openDebugCanvasObject_;
  Ref<Label> userIdField_, versionText_;
  Ref<FloatingText> userIdCopied_, versionCopied_, wrongCode_;
  Ref<TextField> debugPasswordInputField_;
  double bugReportButtonDisabledInSeconds_ = 60;

  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  UILoader* loader_ = nullptr;
  const SessionInfo* session_ = nullptr;
  zeph::IAuthenticationManager* authentication_ = nullptr;
  zeph::ZephFeedbackManager* feedback_ = nullptr;
  PlayerDataSystem* playerData_ = nullptr;
  SupportSettings support_;
  Device* device_ = nullptr;
  const Clock* clock_ = nullptr;

  std::string userId_;
  int countUserIdClicked_ = 0;
  std::optional<Utc> lastLogSent_;
};

FIELDS_OF(SettingsPopupUIView, CanvasUI, switches_, account_, dropdownHelper_, loggedInStateParent_, deleteData_,
          openDebugCanvasObject_, userIdField_, versionText_, userIdCopied_, versionCopied_, wrongCode_,
          debugPasswordInputField_, bugReportButtonDisabledInSeconds_)
METHODS(SettingsPopupUIView, UserIdClicked, VersionClicked, OpenDebugCanvas, SendLogClicked, DeleteAccountClicked,
        ClearDataClicked, OnPrivacyPolicyButtonClicked)

/// In two lines, or it would be too small to be read.
static std::string Readable(std::string version) {
  if (!ContentVersion::IsValid(version)) return version;
  version.insert(version.rfind('b'), " ");
  version.insert(version.find('d'), "<br>");
  return version;
}

void SettingsPopupUIView::OnUIOpened() {
  openDebugCanvasObject_->setActive(false);
  dropdownHelper_->SetDropdownToCurrentLocale();
  switches_->SetScreenID(ScreenSequenceID());
  account_->SetScreenID(ScreenSequenceID());
  versionText_->setArguments({{"0", Readable(session_->DeterminedVersion())}});
  ShowUserId();
  whileOpen_ += authentication_->OnAuthStateChange().add([this](auto...) { ShowUserId(); });
}

void SettingsPopupUIView::OnDismissed() {
  openDebugCanvasObject_->isOn() ? openDebugCanvasObject_->setActive(false) : RequestClose();
}

void SettingsPopupUIView::ShowUserId() {
  const zeph::AuthUserInfo* user = authentication_->GetActiveUser();
  userId_ = user ? user->userId : "";
  userIdField_->setArguments({{"0", withoutMarkup(userId_)}});
  loggedInStateParent_->setActive(user);
}

void SettingsPopupUIView::Copy(const std::string& text, FloatingText& copied) {
  device_->setClipboard(text);
  copied.Float();
}

void SettingsPopupUIView::UserIdClicked() {
  Copy(userId_, *userIdCopied_);
  if (++countUserIdClicked_ < DEBUG_OPEN_COUNT) return;
  openDebugCanvasObject_->setActive(true);
  debugPasswordInputField_->setText({});
  debugPasswordInputField_->focus();
}

void SettingsPopupUIView::OpenDebugCanvas() {
  const bool isRight = zeph::Crypto::Sha256Text(debugPasswordInputField_->text()) == support_.accessCodeDigest;
  Signals().fire(universe::UserTriedToOpenDebugCanvas{"Player_Open_DebugCanvas", isRight});
  debugPasswordInputField_->setText({});
  if (!isRight) return wrongCode_->Float();
  openDebugCanvasObject_->setActive(false);
  loader_->ShowDebugCanvas().forget();
}

void SettingsPopupUIView::SendLogClicked() {
  const Utc now = clock_->steadyUtc();
  if (!lastLogSent_ || now - *lastLogSent_ >= std::chrono::duration<double>(bugReportButtonDisabledInSeconds_)) {
    lastLogSent_ = now;
    feedback_->SendLogFiles(zeph::LogFolderAt(clock_->utc()), zeph::UserIdFirst::Yes).forget();
  }
  Signals().fire(UIClickAnalyticsEvent{"Visual_ClickUI_SettingsFeedback", "on", ScreenSequenceID()});
  canvases_->RequestCanvas(screens_->FeedbackPopupUIIdentifier());
}

}  // namespace ladle::world::inline ui
