/*
 * Binds the localisation services in two installers. The project's one reads the font table,
 * checks it and binds it together with the fallback fonts and the start's locale handler; the
 * other binds the services that work with them, so its classes rely on the first one's bindings.
 * DownloadPopup stands between the download manager and the real popup, which it creates on the
 * first request and then reuses.
 */
#include "game/localisation/localization_installers.hpp"

#include <stdexcept>

#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/stage.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/localisation/fallback_fonts.hpp"
#include "game/localisation/generic_download_ui.hpp"
#include "game/localisation/locale_font_download_manager.hpp"
#include "game/localisation/locale_font_handler_system.hpp"
#include "game/localisation/session_initialization_locale_handler.hpp"
#include "kernel/signals.hpp"

namespace ladle::inline localisation {

namespace {

/// Makes the popup when it is first wanted, which for most players is never, and takes it away with the session.
class DownloadPopup final : public IDownloadUI, public IDisposable {
 public:
  INJECTED(DownloadPopup, (Prefabs & prefabs, Stage& stage)) : prefabs_(prefabs), stage_(stage) {}
  void Dispose() override {
    // Without any request there has been no popup, hence the check.
    if (popup_) popup_->object().destroy();
  }

  void StartDownload(Request request) override {
    if (!popup_) popup_ = prefabs_.make("screens/download.json", stage_.lasting()).get<GenericDownloadUI>();
    popup_->StartDownload(std::move(request));
  }
  // Needs an earlier StartDownload, since popup_ is made there and is used here unchecked.
  Task<bool> WaitUntilDownloadComplete() override { return popup_->WaitUntilDownloadComplete(); }

 private:
  Prefabs& prefabs_;
  Stage& stage_;
  Ref<GenericDownloadUI> popup_;
};

}  // namespace

ProjectLocalizationInstaller::ProjectLocalizationInstaller(Content& content) {
  // Without this content the table keeps its defaults, no rows and "en", so every language counts
  // as needing no font.
  if (auto written = content.get<LocaleFontTable>("texts/fonts.json")) table_ = *written;
  // Find returns the first row with a code, so a repeated one gives another address than its own:
  // with the rows "ja", "ko", "ja" the third finds the first, and the constructor throws.
  for (const LocaleIdentifierFontPair& row : table_.fontAddressesForLocales)
    if (table_.Find(row.locale) != &row) throw std::invalid_argument("the language " + row.locale + " has two fonts");
}

void ProjectLocalizationInstaller::Install(Container& container) {
  container.signals().declare<LanguageDownloadAnalyticsEvent>(Audience::Optional);
  container.bindInstance<const LocaleFontTable>(table_);
  container.bind<FallbackFonts>();
  container.bind<SessionInitializationLocaleHandler>().andInterfaces();
}

void LocalizationInstaller::Install(Container& container) {
  // The class lives in an unnamed namespace, so other files can ask for it only as IDownloadUI.
  container.bind<DownloadPopup>().asInterfaces();
  container.bind<zeph::LocalizationUtils>().andInterfaces().atStart();
  container.bind<zeph::LocalizedTimeSpanToStringConverter>().andInterfaces().atStart();
  container.bind<LocaleFontHandlerSystem>().andInterfaces().atStart();
  container.bind<LocaleFontDownloadManager>().andInterfaces();
}

}  // namespace ladle::inline localisation
