#pragma once
#include <string_view>

namespace ladle {

/// Somebody whom the stand-ins for the social sign-ins know.
struct InventedPerson {
  std::string_view id, name, email, icon;
  std::string_view photo;    // in the cloud, where the build lays "assets/photos"
  bool isLockedOut = false;  // nobody can sign in as him
};

inline constexpr InventedPerson inventedPeople[]{
    {"robin", "Robin Baker", "robin@mail.example", "AccountFox", "cloud://eu-store/photos/robin.png"},
    {"ada", "Ada Pepper", "ada@mail.example", "AccountCat", "cloud://eu-store/photos/ada.png"},
    {"kenji", "Kenji Mori", "kenji@mail.example", "AccountPanda", "cloud://eu-store/photos/kenji.png"},
    {"sam", "Sam Salt", "sam@mail.example", "AccountFrog", "", true},
};

}  // namespace ladle
