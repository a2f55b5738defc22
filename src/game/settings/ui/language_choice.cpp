#include "game/settings/ui/language_choice.hpp"

#include <algorithm>

#include "engine/controls/dropdown.hpp"
#include "engine/device/preferences.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "foundation/logging/logger.hpp"
#include "game/localisation/locale_font_download_manager.hpp"
#include "game/localisation/locale_font_handler_system.hpp"
#include "kernel/class.hpp"

namespace ladle::inline localisation {

FIELDS(TMPDropdownLocaleHelper, dropdown_, mappedLocales_, tableKeys_)
METHODS(TMPDropdownLocaleHelper, SelectLocale, OnDownloadClicked)
FIELDS(SingleLocaleFontManager, downloadPanel_, labelText_)
METHODS(SingleLocaleFontManager, OnDownloadClicked)

void TMPDropdownLocaleHelper::created() {
  following_ = localization_->SubscribeOnLocaleChanged([this](const Locale&) { SetDropdownToCurrentLocale(); });
}

void TMPDropdownLocaleHelper::SetDropdownToCurrentLocale() {
  std::vector<std::string> names;
  for (const std::string& key : tableKeys_)
    names.push_back(localization_->GetTranslation("Universal Content Table", key));
  dropdown_->setOptions(std::move(names));
  SetAsCurrentLocale(localization_->GetCurrentLocale().code);
}

void TMPDropdownLocaleHelper::SetAsCurrentLocale(const std::string& locale) {
  auto found = std::ranges::find(mappedLocales_, locale);
  dropdown_->setQuietly(found == mappedLocales_.end() ? Dropdown::none : int(found - mappedLocales_.begin()));
}

void TMPDropdownLocaleHelper::SelectLocale(int index) {
  if (ShouldIBeSelectable(index)) return Choose(mappedLocales_.at(std::size_t(index)));
  SetAsCurrentLocale(localization_->GetCurrentLocale().code);
  OnDownloadClicked(index);
}

Task<> TMPDropdownLocaleHelper::DownloadLocaleAsync(int index) {
  dropdown_->close();  // it would lie over the question
  try {
    const std::string locale = mappedLocales_.at(std::size_t(index));
    if (co_await downloads_->DownloadFont(locale, IsInitialDownload::No)) Choose(locale);
  } catch (const std::exception& failure) {
    logger_->E(std::string("Exception at TMPDropdownLocaleHelper.DownloadLocaleAsync: ") + failure.what());
  }
}

void TMPDropdownLocaleHelper::Choose(const std::string& locale) {
  preferences_->set(ChosenLocaleKey, locale);
  localization_->SetCurrentLocale(locale);
}

bool TMPDropdownLocaleHelper::ShouldIBeSelectable(int index) const {
  const std::string& locale = mappedLocales_.at(std::size_t(index));
  return !fonts_->ShouldLocaleBeEnsured(locale) || downloads_->IsLocaleDownloaded(locale);
}

int TMPDropdownLocaleHelper::GetMyIdx(const std::string& label) const {
  const auto& options = dropdown_->options();
  auto found = std::ranges::find(options, label);
  if (found == options.end()) throw std::invalid_argument("no language is called " + label);
  return int(found - options.begin());
}

void SingleLocaleFontManager::created() {
  helper_ = object().getAbove<TMPDropdownLocaleHelper>();
  index_ = helper_->GetMyIdx(labelText_->text());
  SetSelectable(helper_->ShouldIBeSelectable(index_));
}

void SingleLocaleFontManager::SetSelectable(bool isSelectable) {
  downloadPanel_->setActive(!isSelectable);
}

}  // namespace ladle::inline localisation
