#include "world_core/installers/access_rules.hpp"
#include "world_core/installers/world_installers.hpp"

namespace ladle::world {

FIELDS(AccessorInstaller)

void AccessorInstaller::Install(Container&) {}

}  // namespace ladle::world
