#pragma once
#include <string>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// The content "support.json".
struct SupportSettings {
  std::string privacyPolicyUrl, instagramUrl, facebookUrl, tiktokUrl;
  std::string accessCode;  // of the developers' panel; where it is empty, nothing opens that

  static SupportSettings Of(Content& content);
  DESCRIBED(SupportSettings);
};

}  // namespace ladle::world::inline ui
