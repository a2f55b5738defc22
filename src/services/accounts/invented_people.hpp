#pragma once
#include <string_view>

namespace ladle {

/// Somebody whom the stand-ins for the social sign-ins know.
struct InventedPerson {
  std::string_view id, name, email, icon;
  bool isLockedOut = false;  // nobody can sign in as him
};

inline constexpr InventedPerson inventedPeople[]{
    {"robin", "Robin Baker", "robin@mail.example", "AccountFox"},
    {"ada", "Ada Pepper", "ada@mail.example", "AccountCat"},
    {"kenji", "Kenji Mori", "kenji@mail.example", "AccountPanda"},
    {"sam", "Sam Salt", "sam@mail.example", "AccountFrog", true},
};

}  // namespace ladle
