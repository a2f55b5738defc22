#pragma once
#include <string>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// The content "support.json".
struct SupportSettings {
  std::string privacyPolicyUrl, instagramUrl, facebookUrl, tiktokUrl;
  std::string accessCodeDigest;  // of what opens the developers' panel, by SHA-256; where it is empty, nothing does

  static SupportSettings Of(Content& content);
  DESCRIBED(SupportSettings);
};

}  // namespace ladle::world::inline ui
