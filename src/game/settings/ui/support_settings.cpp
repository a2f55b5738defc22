#include "game/settings/ui/support_settings.hpp"

#include "engine/content/content.hpp"

namespace ladle::world::inline ui {

FIELDS(SupportSettings, privacyPolicyUrl, instagramUrl, facebookUrl, tiktokUrl, accessCodeDigest)

SupportSettings SupportSettings::Of(Content& content) {
  auto written = content.get<SupportSettings>("support.json");
  return written ? *written : SupportSettings();
}

}  // namespace ladle::world::inline ui
