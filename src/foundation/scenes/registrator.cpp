/*
 * Keeps file-wide tables of registrators by key: fixed keys stand in a map under key and identity,
 * dynamic ones in a list whose keys are worked out afresh at each look-up, with a second map that
 * remembers recent finds. At its start a registrator sets its authored key, unless SetKey came
 * first for a fixed one. SetKey lets one change run at a time, and Apply takes the old entry out,
 * awaits the identifier and enters the new key. Get tries the fixed keys before the dynamic ones.
 */
#include "foundation/scenes/registrator.hpp"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>
#include <vector>

#include "kernel/completion.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline util {

FIELDS(Registrator, key_, useIdentityProvider_, dynamicIdentity_, provider_)

namespace {

constexpr const char* placeholder = "{id}";

/// Entries leave with their registrators; one whose object is marked for destruction reads as empty already.
std::map<std::string, Ref<Registrator>, std::less<>> SavedRegistrators, RecentDynamicRegistrators;
std::vector<Ref<Registrator>> DynamicRegistrators;

// The key "shop" with the identity "w1" becomes "shop@w1"; without an identity it stays "shop".
std::string Combined(std::string_view key, std::string_view identity) {
  std::string combined(key);
  if (!identity.empty()) (combined += '@') += identity;
  return combined;
}

Registrator* Find(const std::map<std::string, Ref<Registrator>, std::less<>>& registry, std::string_view combined) {
  auto found = registry.find(combined);
  return found == registry.end() ? nullptr : found->second.get();
}

void MustHavePlaceholder(const std::string& key) {
  if (key.find(placeholder) == key.npos) {
    throw std::invalid_argument("This registrator must have {id} in its key if it wants to use an identity provider.");
  }
}

}  // namespace

struct Registrator::Change {
  std::string key;
  Completion<> done;
};

Registrator::~Registrator() {
  auto isGone = [](auto& entry) { return !entry.second; };  // so reads this one too, by now
  std::erase_if(SavedRegistrators, isGone);
  std::erase_if(RecentDynamicRegistrators, isGone);
  std::erase_if(DynamicRegistrators, [](auto& one) { return !one; });
}

// Look-ups

bool Registrator::KeyExists(std::string_view key, std::string_view identity) {
  if (key.empty()) return false;
  std::string combined = Combined(key, identity);
  return Find(SavedRegistrators, combined) ||
         std::ranges::any_of(DynamicRegistrators, [key](auto& one) { return one && one->GetDynamicKey() == key; });
}

Registrator* Registrator::Get(std::string_view key, std::string_view identity) {
  std::string combined = Combined(key, identity);
  if (Registrator* saved = Find(SavedRegistrators, combined)) return saved;

  auto isShown = [&](const Registrator* one) {
    return one && !one->isHidden_ && !key.empty() && one->GetDynamicKey() == key;
  };
  // A remembered find counts only while it still shows this key and is not hidden; otherwise it is
  // forgotten and the whole list is searched.
  if (auto recent = RecentDynamicRegistrators.find(combined); recent != RecentDynamicRegistrators.end()) {
    if (isShown(recent->second.get())) return recent->second.get();
    RecentDynamicRegistrators.erase(recent);
  }
  auto found = std::ranges::find_if(DynamicRegistrators, [&](auto& one) { return isShown(one.get()); });
  if (found == DynamicRegistrators.end()) {
    console::warn("Key not found! '" + combined + "'");
    return nullptr;
  }
  RecentDynamicRegistrators[combined] = *found;
  return found->get();
}

// Registration

void Registrator::Register(std::string_view identity, Registrator& registrator) {
  // The index makes an empty entry for a new key. One held by a living registrator is left alone,
  // so the first comer keeps the key.
  Ref<Registrator>& entry = SavedRegistrators[Combined(registrator.runtimeKey_, identity)];
  if (!entry) entry = registrator;
}

void Registrator::Unregister(std::string_view identity, Registrator& registrator) {
  auto entry = SavedRegistrators.find(Combined(registrator.runtimeKey_, identity));
  // Another registrator may hold the key, having come first; its entry must stay.
  if (entry != SavedRegistrators.end() && entry->second == &registrator) SavedRegistrators.erase(entry);
}

void Registrator::RegisterDynamic(Registrator& registrator) {
  if (std::ranges::find(DynamicRegistrators, &registrator) != DynamicRegistrators.end()) return;
  DynamicRegistrators.push_back(registrator);
  std::string key = registrator.GetDynamicKey();
  // Without a key yet it stays in the list, where Get can find it later, but is not remembered as
  // a recent find.
  if (key.empty()) return;
  Ref<Registrator>& recent = RecentDynamicRegistrators[Combined(key, registrator.identity_)];
  if (!recent) recent = registrator;
}

void Registrator::UnregisterDynamic(Registrator& registrator) {
  std::erase(DynamicRegistrators, &registrator);
  std::erase_if(RecentDynamicRegistrators, [&](auto& entry) { return entry.second == &registrator; });
}

// Keys

void Registrator::SetProvider(Object* provider) {
  provider_ = provider;
  useIdentityProvider_ = provider;
}

std::string Registrator::GetDynamicKey() const {
  if (!IsDynamic() || !dynamicProvider_) return {};
  return replaceAll(runtimeKey_, placeholder, dynamicProvider_->GetIdentifier());
}

void Registrator::Inject(Named<std::string*, "RegistratorGlobalIdentity"> identity) {
  if (identity.value) identity_ = *identity.value;
}

void Registrator::started() {
  Start().forget();
}

Task<> Registrator::Start() {
  if (useIdentityProvider_ && provider_) dynamicProvider_ = provider_->get<IDynamicRegistryIdentityProvider>();
  if (IsDynamic()) {
    // For a dynamic one SetKey only checks and stores the pattern, so it has to be entered
    // separately.
    co_await SetKey(key_);
    RegisterDynamic(*this);
  } else if (!isStartKeySkipped_) {
    co_await SetKey(key_);
  }
}

/// One change at a time. While the identifier is awaited, only the latest of the others waits for its turn.
Task<> Registrator::SetKey(std::string newKey) {
  if (newKey.empty()) co_return;
  if (IsDynamic()) {
    MustHavePlaceholder(newKey);
    runtimeKey_ = std::move(newKey);
    co_return;
  }
  // Tells Start, if it has yet to run, not to put the authored key over this one.
  isStartKeySkipped_ = true;
  if (isChanging_) {
    // The change that waited until now is replaced; its caller goes on without an error, though
    // its key was never applied.
    if (pending_) pending_->done.set();
    // The local copy keeps the change alive once pending_ lets go of it.
    auto change = pending_ = std::make_shared<Change>(std::move(newKey));
    co_await change->done;
    co_return;
  }

  isChanging_ = true;
  std::exception_ptr failure;
  try {
    co_await Apply(std::move(newKey));
  } catch (const std::exception&) {
    // Kept until the waiting changes are done, so that one failure does not leave isChanging_ set
    // and later calls waiting for ever.
    failure = std::current_exception();
  }
  while (auto change = std::exchange(pending_, nullptr)) {
    try {
      co_await Apply(change->key);
      change->done.set();
    } catch (const std::exception&) {
      change->done.fail(std::current_exception());
    }
  }
  isChanging_ = false;
  if (failure) std::rethrow_exception(failure);
}

/// Under neither key while the identifier is awaited. If none comes, the old key is in force again.
Task<> Registrator::Apply(std::string newKey) {
  // Must come before runtimeKey_ changes, since the old entry is found by it.
  Unregister(identity_, *this);
  std::exception_ptr failure;
  try {
    if (useIdentityProvider_) {
      MustHavePlaceholder(newKey);
      if (!provider_) throw std::invalid_argument("This registrator must have a provider");
      auto* provider = provider_->get<IRegistryIdentityProvider>();
      if (!provider) throw std::invalid_argument("This registrator must have a VALID provider");
      auto identifier = co_await provider->GetIdentifier(token()).quietly();
      // With "row_{id}" and the identifier "7" the key becomes "row_7"; without an identifier the
      // old key is put back.
      newKey = identifier ? replaceAll(newKey, placeholder, *identifier) : runtimeKey_;
    }
    runtimeKey_ = std::move(newKey);
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  // Reached after a failure too, when runtimeKey_ still holds the old key. An empty one, as before
  // the first change, is not entered.
  if (!runtimeKey_.empty()) Register(identity_, *this);
  if (failure) std::rethrow_exception(failure);
}

}  // namespace ladle::zeph::inline util
