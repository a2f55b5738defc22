#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle::inline localisation {

/// A language that the program's own typefaces cannot write.
struct LocaleIdentifierFontPair {
  std::string locale;
  std::string fontName;    // also its address
  std::string bundleName;  // the group that has it
  std::string flagSprite;  // an icon
  std::string languageNameLocalizationKey;
  DESCRIBED(LocaleIdentifierFontPair);
};

/// The content "texts/fonts.json".
struct LocaleFontTable {
  std::vector<LocaleIdentifierFontPair> fontAddressesForLocales;
  std::string defaultLocale = "en";  // spoken while a font is missing, so it has no row

  /// None for a language that needs no font of its own.
  const LocaleIdentifierFontPair* Find(std::string_view locale) const;
  DESCRIBED(LocaleFontTable);
};

/// The preference by which the start tells the universe of the device's language: its code while its font is missing,
/// else the marker.
constexpr const char *DeviceLocaleKey = "DEVICE_LOCALE", *DeviceLocaleExistsString = "DEVICE_LOCALE_EXISTS";
/// The language that the player has chosen, which then counts as the device's.
constexpr const char* ChosenLocaleKey = "ChosenLocale";

}  // namespace ladle::inline localisation
