#pragma once
#include <string>
#include <vector>

#include "app/host/finger.hpp"

namespace ladle {

/// The objects that a player could see now, each before its children.
std::vector<Object*> shownObjects(Host& host);

/// Which of the objects a key may mean: those whose whole path it is, else those whose path ends with it, name by name.
std::vector<Object*> meantBy(const std::string& key, const std::vector<Object*>& objects);
/// The same where it must be one; throws otherwise, with the candidates. `kind` tells what the objects are: "to touch".
Object& theOneMeantBy(const std::string& key, const std::vector<Object*>& objects, const std::string& kind);

/// All that a player can read on it.
std::string textOf(const Object& object);

}  // namespace ladle
