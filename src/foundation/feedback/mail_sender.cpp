#include "foundation/feedback/mail_sender.hpp"

#include "engine/device/device.hpp"

namespace ladle::zeph::inline util {

bool ZephMailSender::SendEmail(Device& device, std::string_view address, std::string_view subject,
                               std::string_view body) {
  return device.open("mailto:" + std::string(address) + "?subject=" + EscapeURL(subject) + "&body=" + EscapeURL(body));
}

std::string ZephMailSender::EscapeURL(std::string_view text) {
  constexpr std::string_view digits = "0123456789ABCDEF", marks = "-._~";
  std::string escaped;
  for (char c : text) {
    bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
    auto byte = static_cast<unsigned char>(c);
    if (isPlain || marks.find(c) != marks.npos)
      escaped += c;
    else
      (escaped += '%') += {digits[byte >> 4], digits[byte & 15]};
  }
  return escaped;
}

}  // namespace ladle::zeph::inline util
