#pragma once
#include <string>
#include <thread>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace ladle {

/// A web server on this machine that gives everybody the same answer, and remembers what it was asked.
class SmallServer {
 public:
  /// The answer from its first line on, "HTTP/1.0 200 OK\r\n\r\nHello". Empty: it never answers.
  explicit SmallServer(std::string answer) : answer_(std::move(answer)) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    socket_ = socket(AF_INET, SOCK_STREAM, 0);
    bind(socket_, reinterpret_cast<sockaddr*>(&place), size);
    listen(socket_, 8);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&place), &size);
    port_ = ntohs(place.sin_port);
    thread_ = std::thread([this] { serve(); });
  }
  ~SmallServer() {
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
  }
  SmallServer(const SmallServer&) = delete;
  SmallServer& operator=(const SmallServer&) = delete;

  std::string address() const { return "http://127.0.0.1:" + std::to_string(port_); }
  /// The first line of the last question; to be read once it has been answered.
  const std::string& asked() const { return asked_; }

 private:
  void serve() {
    for (int caller; (caller = accept(socket_, nullptr, nullptr)) >= 0; close(caller)) {
      std::string question;
      char bytes[1024];
      for (ssize_t count; question.find("\r\n\r\n") == std::string::npos && (count = recv(caller, bytes, 1024, 0)) > 0;)
        question.append(bytes, size_t(count));
      asked_ = question.substr(0, question.find("\r\n"));
      if (answer_.empty())
        while (recv(caller, bytes, 1024, 0) > 0) continue;
      send(caller, answer_.data(), answer_.size(), MSG_NOSIGNAL);
    }
  }

  std::string answer_, asked_;
  int socket_, port_;
  std::thread thread_;
};

}  // namespace ladle
