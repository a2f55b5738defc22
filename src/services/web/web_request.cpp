#include "services/web/web_request.hpp"

#include <optional>
#include <stdexcept>

#include <curl/curl.h>

namespace ladle {
namespace {

constexpr std::size_t longest = 1 << 20;

std::size_t receive(char* bytes, std::size_t, std::size_t count, void* to) {
  auto& text = *static_cast<std::string*>(to);
  if (text.size() + count > longest) return 0;  // which breaks off
  text.append(bytes, count);
  return count;
}

}  // namespace

struct WebRequest::Transfer {
  Transfer(const std::string& address, Moved moved) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw std::runtime_error(curl_easy_strerror(ready));
    lines = curl_multi_init();
    one = curl_easy_init();
    curl_easy_setopt(one, CURLOPT_URL, address.c_str());
    curl_easy_setopt(one, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(one, CURLOPT_FOLLOWLOCATION, moved == Moved::Follow ? 1L : 0L);
    curl_easy_setopt(one, CURLOPT_MAXREDIRS, 3L);
    curl_easy_setopt(one, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    curl_easy_setopt(one, CURLOPT_QUICK_EXIT, 1L);  // or to take it back would wait for a slow name server
    curl_easy_setopt(one, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(one, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(one, CURLOPT_ERRORBUFFER, reason);
    curl_easy_setopt(one, CURLOPT_WRITEFUNCTION, &receive);
    curl_easy_setopt(one, CURLOPT_WRITEDATA, &text);
    curl_multi_add_handle(lines, one);
  }
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;
  ~Transfer() {
    curl_multi_remove_handle(lines, one);
    curl_easy_cleanup(one);
    curl_multi_cleanup(lines);
  }

  void move() {
    int running = 0, waiting = 0;
    curl_multi_perform(lines, &running);
    while (CURLMsg* message = curl_multi_info_read(lines, &waiting))
      if (message->msg == CURLMSG_DONE) result = message->data.result;
  }

  CURLM* lines;
  CURL* one;
  std::string text;
  std::optional<CURLcode> result;
  char reason[CURL_ERROR_SIZE] = "";
};

WebRequest::WebRequest(const std::string& address, Moved moved)
    : transfer_(std::make_unique<Transfer>(address, moved)) {
  transfer_->move();
}
WebRequest::~WebRequest() = default;

bool WebRequest::isDone() {
  if (!transfer_->result) transfer_->move();
  return transfer_->result.has_value();
}

std::string WebRequest::answer() {
  if (!isDone()) throw std::logic_error("the web has not answered yet");
  if (CURLcode result = *transfer_->result; result != CURLE_OK)
    throw std::runtime_error(*transfer_->reason ? transfer_->reason : curl_easy_strerror(result));
  return std::move(transfer_->text);
}

std::string WebRequest::movedTo() const {
  const char* address = nullptr;
  curl_easy_getinfo(transfer_->one, CURLINFO_REDIRECT_URL, &address);
  return address ? address : "";
}

}  // namespace ladle
