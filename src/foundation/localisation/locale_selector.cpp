#include "foundation/localisation/locale_selector.hpp"

#include "foundation/localisation/localization_utils.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline localization {

FIELDS(LocaleSelector)
METHODS(LocaleSelector, SetSelectedLocale)

void LocaleSelector::SetSelectedLocale(const std::string& localeIdentifier) {
  localization_->SetCurrentLocale(localeIdentifier);
}

}  // namespace ladle::zeph::inline localization
