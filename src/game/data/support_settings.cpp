#include "game/data/support_settings.hpp"

namespace ladle::inline data {

FIELDS(SupportSettings, termsOfServiceUrl, privacyPolicyUrl, instagramUrl, facebookUrl, tiktokUrl, accessCodeDigest)

}  // namespace ladle::inline data
