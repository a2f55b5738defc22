#pragma once
#include <string>
#include <string_view>

#include "engine/forward.hpp"

namespace ladle::zeph::inline util {

namespace ZephMailSender {

/// Opens a new mail in the player's own program. False when there is none.
bool SendEmail(Device& device, std::string_view address, std::string_view subject, std::string_view body);
/// For a part of a mail's address: all but letters, digits and "-._~" becomes %XX.
std::string EscapeURL(std::string_view text);

}  // namespace ZephMailSender

}  // namespace ladle::zeph::inline util
