#pragma once
#include <string>

#include "kernel/describe.hpp"

namespace ladle::inline data {

/// The content "support.json".
struct SupportSettings {
  std::string termsOfServiceUrl, privacyPolicyUrl, instagramUrl, facebookUrl, tiktokUrl;
  std::string accessCodeDigest;  // of what opens the developers' panel, by SHA-256; where it is empty, nothing does
  DESCRIBED(SupportSettings);
};

}  // namespace ladle::inline data
