#include "game/data/saves/user_data_access.hpp"

#include "engine/device/device.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "foundation/tasks/zeph_task.hpp"
#include "game/data/session_info.hpp"
#include "kernel/text.hpp"
#include "services/documents/collections.hpp"
#include "services/online/player_id.hpp"

namespace ladle::inline data {

using namespace zeph;

UserDataAccess::UserDataAccess(DocumentStore& store, const Device& device, IZephIDManager& zephidManager,
                               IZephLogger& logger, IErrorHandler& errorHandler, const SessionInfo& sessionInfo,
                               IAuthenticationManager& authenticationManager, SessionReloader* sessionReloader)
    : store_(store),
      device_(device),
      zephidManager_(zephidManager),
      logger_(logger),
      errorHandler_(errorHandler),
      sessionInfo_(sessionInfo),
      authenticationManager_(authenticationManager),
      collection_(sessionInfo.IsDevelopmentBuild() ? collections::developmentUserData : collections::userData) {
  authState_ = authenticationManager.OnAuthStateChange().add(
      [this](auto, auto, ForceDownload forceDownload) { HandleStateChange(forceDownload).forget(); });
  if (sessionReloader)
    reloading_ = sessionReloader->OnReloadSession().add([this] {
      std::exchange(session_, CancelSource()).cancel();
      patience_ = usualPatience;
    });
  SystemTracker::TrackSystem(*this);
}

// Reading

Task<std::optional<DocumentSnapshot>> UserDataAccess::Fetch(CancelToken token, std::string about) {
  CancelSource limit{token};
  const double patience = patience_;
  limit.cancelAfter(patience, TimeKind::Real);
  auto snapshot = co_await store_.get(collection_, userDocument_).endedBy(limit.token()).quietly();
  if (!snapshot) {
    logger_.I(std::string("Requesting user document ") + (token.isCancelled() ? "cancelled" : "timed out") + about);
    if (patience == mostPatience) patience_ = usualPatience;  // it is not slow but silent
  }
  co_return snapshot;
}

/// Several may ask at once. By what came first the game may have chosen a save, so a late answer does not replace it,
/// nor does one that never came.
void UserDataAccess::Keep(std::optional<DocumentSnapshot> snapshot) {
  if (snapshot && !IsSnapshotValid()) latestSnapshot_ = std::move(snapshot);
}

void UserDataAccess::Forget(const std::string& newUser) {
  userDocument_ = newUser;
  latestSnapshot_.reset();
  settledFields_.clear();
  written_ = JsonNode::object();
  seen_ = {};
}

Task<> UserDataAccess::SetupAccessForCurrentUser(CancelToken token, ForceDownload forceDownload) {
  attemptedInitialSetup_ = true;
  if (sessionInfo_.OfflineMode) {
    logger_.I("UserDataAccess: Skipping user data access because of offline mode.");
    co_return;
  }
  logger_.I("UserDataAccess: Setting up access for current users data.");
  if (!authenticationManager_.IsLoggedIn()) {
    logger_.I("User is not logged in.");
    Forget("");  // the last one's may be that of an account that was deleted
    co_return;
  }
  const std::string user = authenticationManager_.GetActiveUser()->userId;
  Forget(user);

  bool isAnswered = false;
  for (int attempt = 0; !isAnswered; ++attempt) {
    try {
      auto snapshot = co_await Fetch(token);
      if (token.isCancelled() || user != userDocument_) co_return;  // somebody else has signed in meanwhile
      Keep(std::move(snapshot));
      currentZephUser = user;
      isAnswered = latestSnapshot_.has_value();
      logger_.I(isAnswered ? "Snapshot fetched." : "Snapshot something wrong.");
      if (isAnswered) documentSource_ = "fetched";
    } catch (const std::exception& failure) {
      logger_.I("UserDataAccess: Failed to get user document: " + std::string(failure.what()));
    }
    if (isAnswered) break;
    if (forceDownload == ForceDownload::No) co_return;
    logger_.W("Getting user snapshot failed.");
    // A slow line would be too slow for the same limit every time.
    patience_ = attempt > 0 ? mostPatience : 3 * usualPatience;
    if (attempt > 0) co_await errorHandler_.AlertNoConnection().endedBy(token).quietly();
  }

  if (!latestSnapshot_->exists) {
    if (forceDownload == ForceDownload::Yes) co_return;
    logger_.I("UserDataAccess: User document did not exist. ");
    co_await CreateUserDocument(token);
  } else if (latestSnapshot_->fields["zeph-id"].text().empty() && zephidManager_.ZephIDValid()) {
    logger_.I("Updating zephid field");
    co_await UpdateField("zeph-id", zephidManager_.ZephID()).endedBy(token).quietly();
  }
}

Task<> UserDataAccess::CreateUserDocument(CancelToken token) {
  if (modificationLocked_) {
    logger_.W("UserDataAccess: Could not create user document because user data access has been locked.");
    co_return;
  }
  logger_.I("UserDataAccess: Creating user document.");
  JsonNode content = JsonNode::object();
  content.set("game-version", "null");
  content.set("zeph-id", zephidManager_.ZephID());
  std::string failure = "no answer";
  const double limit = patience_ > usualPatience ? patience_ : 1.5;
  try {
    if (co_await Limited(store_.create(collection_, userDocument_, content), limit, token)) failure.clear();
  } catch (const std::exception& error) {
    failure = error.what();
  }
  if (token.isCancelled()) co_return;
  if (!failure.empty()) {
    logger_.I("UserDataAccess: Did not create user document: " + failure);
    if (!IsSnapshotValid()) latestSnapshot_.reset();  // there may be one by now
    co_return;
  }
  logger_.I("UserDataAccess: Created user document.");
  latestSnapshot_ = {userDocument_, true, std::move(content)};
  documentSource_ = "created";
}

JsonNode UserDataAccess::GetField(const std::string& field) {
  if (IsSnapshotValid()) return latestSnapshot_->fields[field];
  logger_.W("Requested the field " + field +
            " of the user's document but the snapshot was inaccessible. Returning default value");
  return {};
}

Task<bool> UserDataAccess::ContainsField(std::string field) {
  if (!latestSnapshot_) {
    logger_.I("UserDataAccess: Latest Snapshot is null");
    co_await SetupAccessForCurrentUser({}, ForceDownload::No);
  }
  if (IsSnapshotValid()) co_return latestSnapshot_->fields.find(field);
  logger_.W("Requested the existence of the field " + field +
            " under user's document but the snapshot was inaccessible. Returning false");
  co_return false;
}

bool UserDataAccess::SettleField(const std::string& field) {
  if (latestSnapshot_) settledFields_.insert(field);
  return latestSnapshot_.has_value();
}

Task<std::optional<DocumentSnapshot>> UserDataAccess::FetchDocumentOf(std::string user, double patience) {
  CancelSource limit;
  limit.cancelAfter(patience, TimeKind::Real);
  try {
    co_return co_await store_.get(collection_, std::move(user)).endedBy(limit.token()).quietly();
  } catch (const std::exception& failure) {
    logger_.I("UserDataAccess: Failed to get user document: " + std::string(failure.what()));
  }
  co_return std::nullopt;
}

/// The player waits for it to sign in, and a slow line would be too slow for a short limit at every attempt.
Task<std::optional<JsonNode>> UserDataAccess::FetchFieldsOfUser(std::string user) {
  std::optional<DocumentSnapshot> document = co_await FetchDocumentOf(std::move(user), 10);
  if (!document) co_return std::nullopt;
  co_return std::move(document->fields);
}

Task<std::optional<JsonNode>> UserDataAccess::FetchChangesOfOtherDevices() {
  const std::optional<DocumentSnapshot> now = co_await FetchDocumentOf(userDocument_, 5);
  if (!now || !latestSnapshot_ || latestSnapshot_->id != now->id) co_return std::nullopt;
  seen_ = now->fields;
  JsonNode changes = JsonNode::object();
  for (const JsonNode& field : now->fields.items()) {
    auto isIn = [&](const JsonNode& known) { return known[field.name()].text() == field.text(); };
    if (!isIn(latestSnapshot_->fields) && !isIn(written_)) changes.set(field.name(), field);
  }
  co_return changes;
}

Task<JsonNode> UserDataAccess::GetFieldOfUser(std::string user, std::string field) {
  try {
    DocumentSnapshot snapshot = co_await store_.get(collection_, std::move(user));
    co_return snapshot.fields[field];
  } catch (const std::exception&) {
    errorHandler_.FromException(std::current_exception(),
                                {.crashMessage = "No network.", .errorCode = 114, .worldId = ""});
  }
  co_return JsonNode();
}

// Changing

Task<bool> UserDataAccess::Limited(Task<> change, double seconds, CancelToken token) {
  CancelSource limit{std::move(token)};
  limit.cancelAfter(seconds, TimeKind::Real);
  co_return co_await std::move(change).endedBy(limit.token()).quietly();
}

void UserDataAccess::WarnIfOnline(const std::string& text) const {
  if (device_.isOnline()) logger_.W("UserDataAccess: " + text);
}

Task<bool> UserDataAccess::UpdateField(std::string field, JsonNode value) {
  JsonNode fields = JsonNode::object();
  fields.set(field, std::move(value));
  return UpdateFields(std::move(fields), Unless::Never);
}

Task<bool> UserDataAccess::UpdateFields(JsonNode fields, Unless unless) {
  std::vector<std::string> names;
  for (auto& member : fields.items()) names.push_back(member.name());
  JsonNode expected = JsonNode::object();
  if (unless == Unless::ChangedSinceSeen)
    for (auto& name : names) expected.set(name, seen_[name]);
  const std::string field = join(names, ", ");  // for the log
  bool isNews = true;
  if (!device_.isOnline()) co_return false;
  if (!authenticationManager_.IsLoggedIn()) {
    logger_.I("UserDataAccess: Update field cancelled user is not signed in.");
    co_return false;
  }
  try {
    const std::string user = authenticationManager_.GetActiveUser()->userId;
    if (user != userDocument_) Forget(user);
    if (!IsSnapshotValid()) {
      logger_.I("Requesting user document: " + field);
      auto snapshot = co_await Fetch({}, ": " + field);
      if (user != userDocument_) co_return false;
      Keep(std::move(snapshot));
    }
    const char* refusal = !latestSnapshot_           ? "_latestSnapshot is null: "
                          : !latestSnapshot_->exists ? "_latestSnapshot does not exist: "
                          : modificationLocked_      ? "user data access has been locked: "
                                                     : nullptr;
    if (refusal) {
      WarnIfOnline("Could not save because " + (refusal + field));
      co_return false;
    }
    // With each guest comes a new score, all day long: what went well the last time is no news.
    isNews = confirmed_.erase(field) == 0;
    if (isNews) logger_.I("UserDataAccess: Update field requested: " + field);
    for (auto& member : fields.items()) written_.set(member.name(), member);
    if (!co_await Limited(store_.update(collection_, userDocument_, std::move(fields), std::move(expected)), 5)) {
      WarnIfOnline("Update field timeout.");
      co_return false;
    }
    if (latestSnapshot_ && user == userDocument_)
      for (const std::string& name : names) latestSnapshot_->fields.set(name, written_[name]);
  } catch (const DocumentChanged& change) {
    logger_.I(std::string("UserDataAccess: Another device was faster: ") + change.what());
    co_return false;
  } catch (const std::exception& failure) {
    logger_.E(failure.what() + ("Error Occurred When Saving to Server: " + field));
    co_return false;
  }
  if (isNews) logger_.I("UserDataAccess: Update field successful: " + field);
  confirmed_.insert(field);
  co_return true;
}

Task<bool> UserDataAccess::Remove(std::function<Task<>()> change, std::string what) {
  if (modificationLocked_)
    logger_.W("UserDataAccess: Could not remove user data because user data access has been locked.");
  if (modificationLocked_ || !IsSnapshotValid()) co_return false;
  try {
    if (co_await Limited(change(), 5)) co_return true;
    logger_.W("UserDataAccess (" + what + "): Update field timeout.");
  } catch (const std::exception& failure) {
    logger_.W("UserDataAccess (" + what + "): " + failure.what());
  }
  co_return false;
}

// What is to be removed is forgotten at once, so that a new session does not load it again.
Task<bool> UserDataAccess::RemoveFields(std::vector<std::string> fields) {
  auto remove = [=, this] {
    for (auto& field : fields) latestSnapshot_->fields.remove(field);
    return store_.removeFields(collection_, userDocument_, fields);
  };
  return Remove(remove, "RemoveField");
}
Task<bool> UserDataAccess::RemoveUserData() {
  auto remove = [this] {
    Forget(userDocument_);
    return store_.remove(collection_, userDocument_);
  };
  return Remove(remove, "RemoveUserData");
}

Task<> UserDataAccess::UpdateVersionNumber(std::string version) {
  if (modificationLocked_)
    logger_.W("UserDataAccess: Could not update version number because user data access has been locked.");
  else
    co_await UpdateField("game-version", std::move(version));
}

// Signing in

Task<> UserDataAccess::HandleStateChange(ForceDownload forceDownload) {
  struct Handling {
    explicit Handling(int& count) : count(count) { ++count; }
    ~Handling() { --count; }
    int& count;
  } handling(stateChanges_);
  const AuthUserInfo* user = authenticationManager_.GetActiveUser();
  // A score that was sent meanwhile may already have asked for his document, but has not let him in.
  bool isSameUser = user && currentZephUser == user->userId && latestSnapshot_ && latestSnapshot_->id == user->userId;
  if (user && !isSameUser && attemptedInitialSetup_)
    co_await SetupAccessForCurrentUser(session_.token(), forceDownload);
}

Task<> UserDataAccess::EnsureCurrentUser(std::string user, CancelToken token) {
  logger_.I("UserDataAccess: Ensuring user");
  auto isDecided = [&] { return currentZephUser == user || !stateChanges_; };  // nobody would let him in later
  co_await ZephTask::WaitUntil(isDecided, std::move(token)).quietly();
}

Task<> UserDataAccess::EnsureLoggedInUser(CancelToken token) {
  const AuthUserInfo* user = authenticationManager_.GetActiveUser();
  return EnsureCurrentUser(user ? user->userId : "", std::move(token));
}

Task<> UserDataAccess::WaitForStateChange(CancelToken token) {
  logger_.I("UserDataAccess: Waiting for state change.");
  if (co_await ZephTask::WaitUntil([this] { return !stateChanges_; }, std::move(token)).quietly())
    logger_.I("UserDataAccess: State changed.");
}

UnitSystemData UserDataAccess::GetSystemData() {
  return UnitSystemData::Functional(
      "UserDataAccess", {{latestSnapshot_ ? State::Functional : State::Error, "Snapshot Exists", documentSource_, {}},
                         {modificationLocked_ ? State::Off : State::Functional, "Modification Allowed", "", {}}});
}

}  // namespace ladle::inline data
