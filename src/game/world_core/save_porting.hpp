#pragma once
#include "kernel/forward.hpp"

namespace ladle::universe {

/// Between a world's installers and its container's start. Runs every IWorldDataFixer now, while nothing is made that
/// could have read the save. For a save of another version, every ISystemVersion is checked before anything is
/// initialised. Throws what a fixer throws.
void MendSave(Container& world);

}  // namespace ladle::universe
