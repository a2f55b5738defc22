#include "foundation/recovery/crash_ui.hpp"

#include <stdexcept>

#include "engine/device/device.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline error_handler {

FIELDS(CrashUI, titleField_, errorCodeField_, errorMessageField_, errorButtonText_, frame_)
METHODS(CrashUI, QuitPressed)
FIELDS_OF(CrashUIManager, CrashUI, crashLocalizationTableName_, commonLocalizationTableName_)
FIELDS_OF(CrashUIDummyScript, CrashUI)
CLASS_NAME(CrashUIDummyScript, "SessionInitialization.CrashUIDummyScript")

void CrashUI::Inject(Stage& stage, Device& device, StringTables& texts, IZephLogger& logger,
                     SessionReloader* sessionReloader) {
  stage_ = &stage;
  device_ = &device;
  texts_ = &texts;
  logger_ = &logger;
  sessionReloader_ = sessionReloader;
  if (!sessionReloader) return;
  reloading_ = sessionReloader->OnReloadSession().add([this] {
    if (interactable_) object().setActive(false);  // its session goes; a reload by its own button hides it at the end
  });
}

void CrashUI::created() {
  if (Instance(*stage_) != this) return object().destroy();
  object().moveTo(stage_->lasting());
  if (!opening_) object().setActive(false);
}

// Opening

void CrashUI::Show(bool isCrash, int errorCode) {
  interactable_ = true;
  crash_ = isCrash;
  errorCode_ = errorCode;
  if (titleField_) titleField_->setKey("Common/crashTitle");  // without a network, an older content's dialog has none
  errorCodeField_->setText(errorCode == plainAlert ? "" : "[Error Code " + std::to_string(errorCode) + "]");
  ++opening_;
  frame_->open().forget();
}

void CrashUI::ActivateCrashUI(int errorCode, std::string errorMessage, std::string buttonKey) {
  Show(true, errorCode);
  buttonKey_ = std::move(buttonKey);
  SetTexts(std::move(errorMessage));
}

void CrashUI::ActivateCustomCrashUI(const Custom& custom) {
  Show(custom.forceQuit, custom.errorCode);
  if (titleField_ && !custom.title.empty()) titleField_->setText(custom.title);
  ButtonText().setText(custom.buttonText);
  Message().setText(custom.message);
}

Task<> CrashUI::WaitUntilClosed() {
  co_await nextFrameWhen([this] { return !object().isActive(); });
}

// The button

void CrashUI::QuitPressed() {
  if (!interactable_) return;
  if (errorCode_ == outdatedVersion) {
    device_->open(device_->storePage());
  } else if (errorCode_ == plainAlert) {
    frame_->close().forget();
  } else if (crash_) {
    interactable_ = false;
    ReloadSession().forget();
  }
}

Task<> CrashUI::ReloadSession() {
  if (!sessionReloader_) {
    logger_->I("Session Reloader is null");
    logger_->E("Reload Session Failed ", {}, std::make_exception_ptr(std::logic_error("nobody can reload the game")));
    co_return;
  }
  const int opening = opening_;
  bool isReloaded = co_await sessionReloader_->ReloadSession(token());
  if (opening != opening_) co_return;  // it tells of something new by now
  if (isReloaded)
    object().setActive(false);
  else
    interactable_ = true;  // there may be no game behind the dialog, so the player must be able to try again
}

// Texts

CrashUI* CrashUIManager::Instance(Stage& stage) const {
  return stage.get<CrashUIManager>();
}

void CrashUIManager::SetTexts(std::string errorMessage) {
  ButtonText().setText(ButtonKey());
  Message().setText(std::move(errorMessage));
  SetLocalizableTextsAsync(ButtonKey()).forget();
}

Task<> CrashUIManager::SetLocalizableTextsAsync(std::string buttonKey) {
  int opening = Opening();
  try {
    Locale locale = co_await texts_->localeWhenReady();
    std::string button = co_await texts_->textWhenReady(commonLocalizationTableName_, buttonKey, locale.code);
    if (opening != Opening()) co_return;
    ButtonText().setText(std::move(button));
    std::string code = std::to_string(ErrorCode());
    if (texts_->has(crashLocalizationTableName_, code))
      Message().setText(texts_->text(crashLocalizationTableName_, code, locale.code));
  } catch (const std::exception&) {
    console::error("Exception at CrashUIManager.SetLocalizableTextsAsync: " + console::trace(std::current_exception()));
  }
}

CrashUI* CrashUIDummyScript::Instance(Stage& stage) const {
  return stage.get<CrashUIDummyScript>();
}

void CrashUIDummyScript::SetTexts(std::string errorMessage) {
  auto translated = [this](const char* table, const std::string& key, std::string english) {
    return texts_->locale() != texts_->defaultLocale() && texts_->has(table, key) ? texts_->text(table, key) : english;
  };
  ButtonText().setText(translated("Common", ButtonKey(), ErrorCode() == outdatedVersion ? "UPDATE" : "RETRY"));
  Message().setText(translated("Crash", std::to_string(ErrorCode()), std::move(errorMessage)));
}

}  // namespace ladle::zeph::inline error_handler
