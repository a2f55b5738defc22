#pragma once
#include <string>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

class AccountRegister;
struct InventedPerson;

/// What the stand-ins for the logins show in place of a provider's own screen: the invented people, each with what
/// would come of choosing him.
class AccountChooser final : public Lifetime {
 public:
  struct Line : ServiceLine {
    bool failsToStart = false;  // the social network's login never becomes available
    DESCRIBED(Line);
  };
  /// Both are empty when the player has declined.
  struct Answer {
    std::string identity{}, failure{};
  };

  INJECTED(AccountChooser, (const AccountRegister& accounts, const AuthService& auth, const Device& device,
                            Prefabs& prefabs, Stage& stage))
      : accounts_(accounts), auth_(auth), device_(device), prefabs_(prefabs), stage_(stage) {}

  Line& line() { return line_; }

  /// Covers the screen at once. The token takes it away, as if the player had declined.
  Task<Answer> ask(std::string providerId, CancelToken token);
  /// Empty, or why the service has not answered; it waits ten seconds at most.
  Task<std::string> reachService(CancelToken token);

 private:
  /// The key of a text.
  const char* outlookOf(const std::string& providerId, const InventedPerson& person) const;

  const AccountRegister& accounts_;
  const AuthService& auth_;
  const Device& device_;
  Prefabs& prefabs_;
  Stage& stage_;
  Line line_;
  Ref<Object> screen_;
};

}  // namespace ladle
