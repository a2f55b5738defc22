/*
 * Lists the described fields of the font table and finds a language's row by a linear search for
 * its exact code.
 */
#include "game/localisation/locale_font_table.hpp"

#include <algorithm>

namespace ladle::inline localisation {

FIELDS(LocaleIdentifierFontPair, locale, fontName, bundleName, flagSprite, languageNameLocalizationKey)
FIELDS(LocaleFontTable, fontAddressesForLocales, defaultLocale)

const LocaleIdentifierFontPair* LocaleFontTable::Find(std::string_view locale) const {
  // The first match wins. The returned pointer leads into the vector and becomes invalid if the
  // rows change.
  auto row = std::ranges::find(fontAddressesForLocales, locale, &LocaleIdentifierFontPair::locale);
  return row == fontAddressesForLocales.end() ? nullptr : &*row;
}

}  // namespace ladle::inline localisation
