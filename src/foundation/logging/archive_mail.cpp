/*
 * Builds the text of one multipart mail: headers, the body as the first part, one part for each
 * file in the order given, and the closing border. The contents are base64, so whatever bytes a
 * log holds, they cannot be taken for a border. Nothing is sent or stored here.
 */
#include "foundation/logging/archive_mail.hpp"

#include <ctime>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "foundation/logging/logger_config.hpp"

namespace ladle::zeph::inline logging {
namespace {

// The header names the boundary as "=_archive". Two dashes go before it at each use, and two more
// behind it close the mail.
constexpr const char* border = "--=_archive\r\n";

/// In lines that are short enough for a mail.
std::string encoded(BytesView content) {
  std::string all = Crypto::ToBase64(content), lines = "Content-Transfer-Encoding: base64\r\n\r\n";
  // 200 characters become lines of 76, 76 and 48, as substr cuts the last one short by itself.
  for (std::size_t i = 0; i < all.size(); i += 76) lines += all.substr(i, 76) + "\r\n";
  return lines;
}

std::string dateOf(std::chrono::sys_time<std::chrono::nanoseconds> moment) {
  std::time_t seconds = std::chrono::floor<std::chrono::seconds>(moment).time_since_epoch().count();
  std::tm utc{};
  gmtime_r(&seconds, &utc);
  char text[40];
  // The quotes are part of the result, because the date holds blanks and a comma and stands as a
  // header parameter.
  std::strftime(text, sizeof text, "\"%a, %d %b %Y %H:%M:%S +0000\"", &utc);
  return text;
}

std::string attachment(const std::string& file) {
  FileTimes times = FileUtil::TimesOf(file);
  return border + std::string("Content-Type: application/octet-stream\r\n") +
         "Content-Disposition: attachment; filename=\"" + FileUtil::GetNameFromPath(file) + "\";\r\n" +
         " creation-date=" + dateOf(times.created) + ";\r\n modification-date=" + dateOf(times.written) +
         ";\r\n read-date=" + dateOf(times.accessed) + "\r\n" + encoded(FileUtil::Read(file));
}

}  // namespace

std::string ArchiveMail(const LoggerConfig& config, const std::vector<std::string>& files) {
  std::string mail = "From: " + config.senderEmailAdress + "\r\nTo: " + config.recevierEmail +
                     "\r\nSubject: =?UTF-8?B?" + Crypto::ToBase64(AsBytes(config.emailSubject)) +
                     "?=\r\nMIME-Version: 1.0\r\nContent-Type: multipart/mixed; boundary=\"=_archive\"\r\n\r\n" +
                     border + "Content-Type: text/plain; charset=utf-8\r\n" + encoded(AsBytes(config.emailBody));
  for (auto& file : files) mail += attachment(file);
  return mail + "--=_archive--\r\n";
}

}  // namespace ladle::zeph::inline logging
