#include "game/online/authentication/facebook_access.hpp"

#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "kernel/clock.hpp"

namespace ladle::zeph::inline authentication {

Task<> FacebookAccess::InitializeFacebook() {
  login_.setGraphApiVersion("v12.0");
  if (login_.isInitialized()) {
    login_.activateApp();
    co_return logger_.I("FacebookAccess: Activated facebook app");
  }
  CancelSource limit;
  limit.cancelAfter(2, TimeKind::Real);  // the service may stop the game's time
  Task<> start = login_.initialize([&clock = clock_](bool isGameShown) { clock.setScale(isGameShown ? 1 : 0); });
  if (!co_await std::move(start).endedBy(limit.token()).quietly())
    co_return errorHandler_.FromException(
        std::make_exception_ptr(std::runtime_error("The operation has timed out.")),
        {.crashMessage = "Facebook could not initialize.", .errorCode = 132, .worldId = ""});
  if (!login_.isInitialized()) throw std::runtime_error("Facebook failed to initialize.");
  login_.activateApp();
  logger_.I("FacebookAccess: Initialized facebook");
}

Task<> FacebookAccess::LogIntoFacebook() {
  if (IsUserLoggedIntoFacebook()) co_return;
  std::vector<std::string> permissions{"public_profile", "email"};
  CancelSource attempt;  // whoever asked for it goes with his session
  const Subscription reloading = sessionReloader_.OnReloadSession().add([&] { attempt.cancel(); });
  co_await login_.logIn(std::move(permissions), attempt.token());
  const auto token = CurrentAccessToken();
  if (!token) co_return logger_.W("FacebookAccess: Failed to log in");
  logger_.I("FacebookAccess: Signed in with user id " + token->userId);
  for (const std::string& permission : token->permissions) logger_.I("With permission: " + permission);
  logger_.I("FacebookAccess: Logged in");
}

void ZephFacebookInstaller::Install(Container& container) {
  container.bind<FacebookAccess>().asInterfaces();
}

}  // namespace ladle::zeph::inline authentication
