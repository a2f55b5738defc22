#pragma once
#include <optional>
#include <string>

#include "engine/device/string_tables.hpp"
#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/localisation/locale_font_table.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::inline localisation {

class FallbackFonts;

/// Keeps the start readable for a player whose language needs a font from a bundle: it speaks the default language
/// until that font is loaded. Nothing here stops the game. It belongs to the project, so that a font that is on its way
/// arrives although the start has ended.
class SessionInitializationLocaleHandler final : public Lifetime, public IDisposable {
 public:
  INJECTED(SessionInitializationLocaleHandler,
           (const LocaleFontTable& table, StringTables& texts, FallbackFonts& fonts, Preferences& preferences,
            zeph::IAssetProvider& assets, zeph::IZephLogger& logger));
  void Dispose() override { disposal_.cancel(); }

  /// The start's first step.
  Task<> SwitchToDefaultLocaleIfDeviceLocaleShouldBeLoaded();
  /// Once there are bundles: goes back to the device's language if its font is here, else leaves word for the
  /// LocaleFontHandlerSystem, which asks the player.
  void LoadDeviceLocaleIfDownloaded();

  /// What the player has chosen or his device speaks, from the first step on.
  const std::string& DeviceLocale() const { return deviceLocale_; }
  /// None if this is disposed before the texts are ready.
  Task<std::optional<Locale>> GetCurrentLocaleAsync();
  void SetCurrentLocale(const std::string& locale) { texts_.select(locale); }

 private:
  Task<> LoadDownloadedFont(LocaleIdentifierFontPair row);

  const LocaleFontTable& table_;
  StringTables& texts_;
  FallbackFonts& fonts_;
  Preferences& preferences_;
  zeph::IAssetProvider& assets_;
  zeph::IZephLogger& logger_;
  std::string deviceLocale_;
  bool isDefaultBorrowed_ = false;  // the player has not got his language back, and was not asked either
  CancelSource disposal_;
};

}  // namespace ladle::inline localisation
