#pragma once

namespace ladle {

/// From now on the system refuses one in so many calls by which this process writes files, whoever makes them:
/// sometimes for lack of room, sometimes for no reason. 0 makes it obedient again.
void refuseOneIn(int calls);

}  // namespace ladle
