#pragma once
#include <string>

#include "kernel/forward.hpp"

namespace ladle::world::inline tutorials {

class ITutorialDataAccess;

/// Counts a tutorial as played, so that all opens which waits for its start or its end.
void AutocompleteTutorial(const std::string& identifier, ITutorialDataAccess& marks, SignalBus& signals);

}  // namespace ladle::world::inline tutorials
