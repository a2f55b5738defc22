#pragma once

/// Where a player has documents. Deleting his account has to empty every one of them.
namespace ladle::collections {

constexpr const char* userData = "user-data";
constexpr const char* developmentUserData = "user-data-develop";
constexpr const char* playerIds = "zeph-ids";

}  // namespace ladle::collections
