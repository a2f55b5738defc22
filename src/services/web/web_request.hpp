#pragma once
#include <memory>
#include <string>

namespace ladle {

/// A question to a service outside, under way from the moment it is made. To destroy it is to take it back.
class Request {
 public:
  virtual ~Request() = default;
  /// To be asked again and again; never waits.
  virtual bool isDone() = 0;
  /// Once it is done: what came back. Throws when that is no answer.
  virtual std::string answer() = 0;
};

/// Fetches a page of the web, of 1 MB at most. Pages that the server reports as errors count as no answer. It
/// follows a page that has moved, but only to "https".
class WebRequest final : public Request {
 public:
  explicit WebRequest(const std::string& address);
  ~WebRequest() override;
  bool isDone() override;
  std::string answer() override;

 private:
  struct Transfer;
  std::unique_ptr<Transfer> transfer_;
};

}  // namespace ladle
