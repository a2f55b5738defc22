#pragma once
#include <string_view>

namespace ladle::zeph::inline logging {

/// Where one is bound, it hears at once of each error that the game logs, on the thread that does. It must not log.
class IErrorWatch {
 public:
  virtual ~IErrorWatch() = default;
  virtual void OnError(std::string_view line) = 0;
};

}  // namespace ladle::zeph::inline logging
