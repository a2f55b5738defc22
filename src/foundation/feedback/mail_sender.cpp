/*
 * Builds a mailto link and has the device open it.
 */
#include "foundation/feedback/mail_sender.hpp"

#include "engine/device/device.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline util {

bool ZephMailSender::SendEmail(Device& device, std::string_view address, std::string_view subject,
                               std::string_view body) {
  // Subject and body are escaped so that their own & can't start another field: A&B becomes A%26B.
  // The address goes in as it is.
  return device.open("mailto:" + std::string(address) + "?subject=" + EscapeURL(subject) + "&body=" + EscapeURL(body));
}

std::string ZephMailSender::EscapeURL(std::string_view text) {
  return percentEncoded(text);
}

}  // namespace ladle::zeph::inline util
