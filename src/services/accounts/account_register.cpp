/*
 * Keeps the accounts in one JSON file of sections: one for each provider, from identity to account
 * id, and three for profiles, closed and erased accounts. Queries go through read(), which parses
 * the file again only when its stat data differ from the last ones. Changes go through write(),
 * which reads first, alters one entry and replaces the whole file. What read() returns is the
 * cached document itself, so a reference into it must not be kept across another call that reads.
 */
#include "services/accounts/account_register.hpp"

#include <sys/stat.h>

#include "kernel/console.hpp"
#include "kernel/replace_file.hpp"
#include "kernel/stored_file.hpp"
#include "services/accounts/invented_people.hpp"

namespace ladle {
namespace {

constexpr const char *profiles = "profiles", *closed = "closed", *erased = "erased";

zeph::UserProfile profileOf(const std::string& identity) {
  // An identity that is none of these people gets its own id as display name, with no email and no
  // photo.
  for (const InventedPerson& person : inventedPeople)
    if (person.id == identity) return {std::string(person.name), std::string(person.email), std::string(person.photo)};
  return {identity};
}

}  // namespace

std::string AccountRegister::ownerOf(std::string_view providerId, std::string_view identity) const {
  return std::string(read()[providerId][identity].text());
}

zeph::AuthUserInfo AccountRegister::describe(std::string account) const {
  const JsonNode& all = read();
  const JsonNode& kept = all[profiles][account];
  auto text = [&](const char* field) { return std::string(kept[field].text()); };
  zeph::AuthUserInfo user{std::move(account), {text("displayName"), text("email"), text("photoUrl")}};
  // Accounts don't list their identities, so they are found by searching the sections for the
  // account's id. With "apple.com": {"ada": "4f1c"}, describing "4f1c" gives the provider
  // "apple.com" with the user id "ada".
  for (const JsonNode& provider : all.items())
    for (const JsonNode& identity : provider.items())
      if (identity.text() == user.userId)
        user.providers.push_back({provider.name(), identity.name(), profileOf(identity.name())});
  // Without a display name of its own, the account shows the whole profile of the provider found
  // last. back() needs at least one provider, hence the test for an anonymous user.
  if (user.profile.displayName.empty() && !user.IsAnonymous()) user.profile = user.providers.back().profile;
  return user;
}

void AccountRegister::give(const std::string& providerId, const std::string& identity, const std::string& account) {
  write(providerId, identity, account);
}

void AccountRegister::release(const std::string& providerId, const std::string& identity) {
  write(providerId, identity, {});
}

void AccountRegister::setProfile(const std::string& account, const zeph::UserProfile& profile) {
  JsonNode fields = JsonNode::object();
  fields.set("displayName", profile.displayName);
  fields.set("email", profile.email);
  fields.set("photoUrl", profile.photoUrl);
  write(profiles, account, std::move(fields));
}

bool AccountRegister::isClosed(std::string_view account) const {
  return read()[closed][account].truth();
}

bool AccountRegister::isErased(std::string_view account) const {
  return read()[erased][account].truth();
}

void AccountRegister::erase(const std::string& account) {
  close(account);
  // Marked last, so an account counts as erased only after closing has gone through without a
  // throw.
  write(erased, account, true);
}

void AccountRegister::close(const std::string& account) {
  // Marked first: if a later write throws, the id is already barred from being given out again.
  write(closed, account, true);
  // The list belongs to a copy that lives as long as the loop, so release() may make the file be
  // read again meanwhile.
  for (const zeph::ProviderEntry& identity : describe(account).providers) release(identity.providerId, identity.userId);
  write(profiles, account, {});
}

/// Each change makes a new file, so its number and time tell whether it is still the one that was read.
const JsonNode& AccountRegister::read() const {
  struct stat now{};
  const bool isThere = stat(file_.c_str(), &now) == 0;
  const Edition edition{now.st_ino, std::uint64_t(now.st_mtim.tv_sec), std::uint64_t(now.st_mtim.tv_nsec),
                        std::uint64_t(now.st_size)};
  // A missing file is never answered from the cache; each call looks for it again.
  if (isThere && edition == edition_) return all_;
  // Taken before the content is read. If the file is replaced in between, the edition kept is the
  // older one, and the next call reads again.
  edition_ = edition;
  all_ = {};
  const StoredFile file = readStored(file_);
  try {
    if (file.isWhole()) all_ = JsonNode::parse(file.content, file_.string());
  } catch (const JsonError& failure) {
    console::warn(failure.what());
    putAside(file_);
  }
  isOutOfReach_ = file.state == StoredFile::State::Refused;
  if (isOutOfReach_) edition_ = {};  // it is asked for again
  // Lookups and write() count on an object here, also when the file was missing, unreadable or
  // held some other kind of JSON.
  if (all_.kind() != JsonNode::Kind::Object) all_ = JsonNode::object();
  return all_;
}

void AccountRegister::write(const std::string& section, const std::string& key, JsonNode value) {
  // Works on a copy and leaves the cache alone. If replacing the file throws, the cache still
  // shows what was last read; otherwise the next read() finds the new file.
  JsonNode all = read();
  // The document is empty in this state, so writing it back would wipe out all other accounts.
  if (isOutOfReach_) throw std::runtime_error("the accounts in " + file_.string() + " can't be read now");
  JsonNode entries = all[section].kind() == JsonNode::Kind::Object ? all[section] : JsonNode::object();
  if (value.kind() == JsonNode::Kind::Null)
    entries.remove(key);
  else
    entries.set(key, std::move(value));
  all.set(section, std::move(entries));

  makeFolderOf(file_);
  replaceFile(file_, toJson(all, JsonStyle::Pretty) + '\n', OnDisk::Now);
}

}  // namespace ladle
