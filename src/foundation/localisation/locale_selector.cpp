/*
 * Hands the identifier that a button carries to the shared LocalizationUtils, which looks it up
 * and switches the language.
 */
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "kernel/class.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline localization {

/// Lets a button choose a language: "call": {"method": "SetSelectedLocale", "with": "de"}
class LocaleSelector final : public Component {
 public:
  void SetSelectedLocale(const std::string& localeIdentifier);

 private:
  DESCRIBED(LocaleSelector);
  LocalizationUtils* localization_ = nullptr;
  WANTS(LocaleSelector, localization_);
};

FIELDS(LocaleSelector)
METHODS(LocaleSelector, SetSelectedLocale)

void LocaleSelector::SetSelectedLocale(const std::string& localeIdentifier) {
  // localization_ must be set before the first call. An identifier that no locale has throws
  // std::runtime_error, and the language stays as it was.
  localization_->SetCurrentLocale(localeIdentifier);
}

}  // namespace ladle::zeph::inline localization
