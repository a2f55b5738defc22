#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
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

}  // namespace ladle::zeph::inline localization
