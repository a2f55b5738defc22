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

/// Fetches a page of the web, of 1 MB at most. Pages that the server reports as errors count as no answer.
class WebRequest final : public Request {
 public:
  /// A page that has moved is followed, but only to "https"; or else movedTo() tells where, for those who choose.
  enum class Moved { Follow, Tell };
  explicit WebRequest(const std::string& address, Moved moved = Moved::Follow);
  ~WebRequest() override;
  bool isDone() override;
  std::string answer() override;
  /// Once it is done. Most often empty.
  std::string movedTo() const;

 private:
  struct Transfer;
  std::unique_ptr<Transfer> transfer_;
};

}  // namespace ladle
