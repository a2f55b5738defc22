#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/localisation/locale_font_table.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::inline localisation {

class FallbackFonts;
class LocaleFontDownloadManager;

/// Decides in which language the game begins, and from then on sees to it that the font of the player's language is
/// asked first. Whoever selects a language lets the LocaleFontDownloadManager bring its font before.
class LocaleFontHandlerSystem final : public Lifetime, public IDisposable {
 public:
  INJECTED(LocaleFontHandlerSystem, (const LocaleFontTable& table, FallbackFonts& fonts,
                                     LocaleFontDownloadManager& downloads, zeph::LocalizationUtils& localization,
                                     const Preferences& preferences, const Device& device, zeph::IZephLogger& logger));
  void Dispose() override;

  /// Behind the loading screen; may wait for the player's answer. A failure is only logged.
  Task<> Load();
  bool ShouldLocaleBeEnsured(const std::string& locale) const { return table_.Find(locale); }

 private:
  Task<> BringFont(std::string locale);
  void OnLocaleChanged(const std::string& locale);
  Task<> AddFallbackFont(std::string fontName, std::string locale);

  const LocaleFontTable& table_;
  FallbackFonts& fonts_;
  LocaleFontDownloadManager& downloads_;
  zeph::LocalizationUtils& localization_;
  const Preferences& preferences_;
  const Device& device_;
  zeph::IZephLogger& logger_;
  std::string currentLocale_;  // whose font was last put in front
  Subscription listening_;
  CancelSource disposal_;
};

}  // namespace ladle::inline localisation
