#pragma once
#include <array>
#include <cstdint>
#include <filesystem>
#include <string>

#include "kernel/injection/injected.hpp"
#include "kernel/json.hpp"
#include "services/online/authentication.hpp"

namespace ladle {

/// The cloud's file of accounts: which one each social identity belongs to, and their profiles.
///
///   {"apple.com": {"ada": "4f1c"}, "profiles": {"4f1c": {"displayName": "Ada"}}}
///
/// Several devices may share it, so each call looks whether it has changed. A change is there whole or not at all; one
/// that the disk refuses throws.
class AccountRegister {
 public:
  INJECTED(AccountRegister, (std::filesystem::path file)) : file_(std::move(file)) {}

  /// Empty for an identity that has no account.
  std::string ownerOf(std::string_view providerId, std::string_view identity) const;
  zeph::AuthUserInfo describe(std::string account) const;
  bool isClosed(std::string_view account) const;
  bool isErased(std::string_view account) const;

  void give(const std::string& providerId, const std::string& identity, const std::string& account);
  void release(const std::string& providerId, const std::string& identity);
  void setProfile(const std::string& account, const zeph::UserProfile& profile);
  /// Only its id is kept, so that nobody gets it again.
  void close(const std::string& account);
  /// Closes it at its owner's wish, which holds for his other devices too.
  void erase(const std::string& account);

 private:
  const JsonNode& read() const;
  /// A null value takes the entry away.
  void write(const std::string& section, const std::string& key, JsonNode value);

  /// The file's number, time and size.
  using Edition = std::array<std::uint64_t, 4>;
  std::filesystem::path file_;
  mutable Edition edition_{};
  mutable JsonNode all_ = JsonNode::object();  // as it was last read
  mutable bool isOutOfReach_ = false;          // it is there, but the device doesn't give it: then all_ is empty
};

}  // namespace ladle
