#pragma once
#include <string>
#include <vector>

namespace ladle {

class Host;

/// What is wrong on the screen now, a line for each: "hud/Footer/Menu: the touch area is 80 x 96, under 96". What a
/// player cannot see or reach does not count: what is faded out, hidden by a mask, or behind something that catches
/// touches all over the screen.
std::vector<std::string> screenFaults(Host& host);

}  // namespace ladle
