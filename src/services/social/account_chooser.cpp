#include "services/social/account_chooser.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "kernel/completion.hpp"
#include "services/accounts/account_register.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/accounts/invented_people.hpp"

namespace ladle {

/// One person in the list.
class AccountChooserRow final : public Component {
 public:
  void show(const InventedPerson& person, const char* outlook) {
    object().setName(std::string(person.id));
    picture_->setIcon(std::string(person.icon));
    name_->setText(std::string(person.name));
    outlook_->setKey(outlook);
  }
  Event<>& clicked() { return button_->clicked(); }

 private:
  DESCRIBED(AccountChooserRow);
  Ref<Button> button_;
  Ref<ImageView> picture_;
  Ref<Label> name_, outlook_;
};

class AccountChooserScreen final : public Component {
 public:
  void setTitle(const char* key) { title_->setKey(key); }
  void add(Object& row, const InventedPerson& person, const char* outlook) {
    Ref<AccountChooserRow> view = row.get<AccountChooserRow>();
    view->show(person, outlook);
    listening_ += view->clicked().add([this, &person] { choice_.set(&person); });
  }
  Object& list() { return *list_; }

  /// Ends when it has gone; with nobody when it was dismissed.
  Task<const InventedPerson*> choose() {
    listening_ += frame_->dismissed().add([this] { choice_.set(nullptr); });
    const InventedPerson* person = co_await choice_;
    co_await frame_->close();
    co_return person;
  }

 private:
  DESCRIBED(AccountChooserScreen);
  Ref<Frame> frame_;
  Ref<Label> title_;
  Ref<Object> list_;
  Completion<const InventedPerson*> choice_;
  Subscriptions listening_;
};

FIELDS(AccountChooserRow, button_, picture_, name_, outlook_)
FIELDS(AccountChooserScreen, frame_, title_, list_)
FIELDS_OF(AccountChooser::Line, ServiceLine, failsToStart)

Task<AccountChooser::Answer> AccountChooser::ask(std::string providerId, CancelToken token) {
  if (screen_) co_return Answer{.failure = "another login is under way"};
  screen_ = prefabs_.make("screens/accounts/account-chooser.json", stage_.lasting());
  const InventedPerson* chosen = nullptr;
  if (Ref<AccountChooserScreen> screen = screen_->get<AccountChooserScreen>()) {
    screen->setTitle(providerId == zeph::AppleProviderID ? "Common/deviceAccount" : "Common/socialAccount");
    for (const InventedPerson& person : inventedPeople)
      screen->add(prefabs_.make("screens/accounts/parts/person.json", stage_.lasting(), &screen->list()), person,
                  outlookOf(providerId, person));
    chosen = (co_await screen->choose().endedBy(token).quietly()).value_or(nullptr);
  }
  if (screen_) screen_->destroy();
  if (!chosen) co_return Answer{};

  std::string failure = co_await reachService(std::move(token));
  if (failure.empty() && chosen->isLockedOut) failure = "this account is locked";
  co_return failure.empty() ? Answer{std::string(chosen->id)} : Answer{.failure = std::move(failure)};
}

Task<std::string> AccountChooser::reachService(CancelToken token) {
  CancelSource limit{std::move(token)};
  limit.cancelAfter(10, TimeKind::Real);
  try {
    const bool isAnswered = co_await cross(*this, line_, device_, "the login").endedBy(limit.token()).quietly();
    co_return isAnswered ? "" : "the login does not answer";
  } catch (const std::exception& failure) {
    co_return failure.what();
  }
}

const char* AccountChooser::outlookOf(const std::string& providerId, const InventedPerson& person) const {
  if (person.isLockedOut) return "Common/accountLocked";
  const AuthService::User* user = auth_.currentUser();
  const std::string owner = accounts_.ownerOf(providerId, person.id);
  if (!owner.empty() && user && user->userId == owner) return "Common/accountIsThis";
  if (!owner.empty()) return user && !user->providers.empty() ? "Common/accountChanges" : "Common/accountHasOther";
  return user && user->FindProvider(providerId) ? "Common/accountBeginsAnew" : "Common/accountIsFree";
}

}  // namespace ladle
