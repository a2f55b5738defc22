#include "services/web/known_hosts.hpp"

#include <algorithm>
#include <memory>

#include <curl/curl.h>

#include "kernel/text.hpp"

namespace ladle {

/// It is taken apart by those who will fetch it, so that no odd way of writing means one host here and another there.
bool KnownHosts::have(const std::string& address) const {
  const std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
  if (curl_url_set(parts.get(), CURLUPART_URL, address.c_str(), CURLU_DISALLOW_USER) != CURLUE_OK) return false;
  auto part = [&](CURLUPart wanted) {
    char* text = nullptr;
    if (curl_url_get(parts.get(), wanted, &text, 0) != CURLUE_OK) return std::string();
    const std::unique_ptr<char, void (*)(void*)> owned(text, curl_free);
    return std::string(text);
  };
  const std::string host = part(CURLUPART_HOST);
  return part(CURLUPART_SCHEME) == "https" && part(CURLUPART_PORT).empty() &&
         std::ranges::any_of(names_, [&](auto& name) { return equalIgnoringCase(name, host); });
}

}  // namespace ladle
